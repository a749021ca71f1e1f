/*
 * Dispatches a fixed geolocation feature token whenever a finished navigation ends on the usage
 * page.
 */
import { Injectable, inject } from '@angular/core';
import { PagesService, type AppRouterState } from '@frame/navigation';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { ROUTER_NAVIGATED, type RouterNavigatedAction } from '@ngrx/router-store';
import { SetGeolocationFeature } from '@tovira/time';
import { filter, map } from 'rxjs';

@Injectable()
export class GeolocationPlaygroundEffects {
  /**
   * Built once, when the service is created, so PlaygroundPage must be registered by then.
   * Matching by prefix also accepts a query string after the path.
   */
  private readonly usageUrl = `/${inject(PagesService).getPageByPageName('PlaygroundPage')!.route}/geolocation/usage`;

  readonly initGeolocationPage$ = createEffect(() =>
    inject(Actions).pipe(
      ofType<RouterNavigatedAction<AppRouterState>>(ROUTER_NAVIGATED),
      filter(({ payload }) => payload.routerState.url.startsWith(this.usageUrl)),
      map(() => SetGeolocationFeature({ forFeatureToken: 'pellora.TimeClockTitle' })),
    ),
  );
}
