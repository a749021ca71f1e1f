import { Injectable, inject } from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { tap } from 'rxjs';
import { AppReady, PendoAddTimeProductsTrackingUrlParams, type TimeProducts } from '../state/app.actions';
import { PendoService } from './pendo.service';

const TIME_PRODUCTS: (keyof TimeProducts)[] = ['core', 'vaq', 'ptm', 'pta'];

/** The analytics service's names for the time products, in the same order as above. */
export const TIME_PRODUCT_TRACKING_NAMES = ['core-time', 'vaq-time', 'ptm-time', 'pta-time'];

@Injectable()
export class AnalyticsEffects {
  private readonly actions = inject(Actions);
  private readonly pendoService = inject(PendoService);
  private readonly navigation = inject(NavigationDataService);

  readonly initializePendoOnAppReady$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AppReady),
        tap(() => this.pendoService.initialize()),
      ),
    { dispatch: false },
  );

  /** The analytics service distinguishes pages by URL, and all time products use the same URLs. */
  readonly addTimeProductUrlPram$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(PendoAddTimeProductsTrackingUrlParams),
        tap(({ payload }) => {
          const timeProduct = TIME_PRODUCT_TRACKING_NAMES.filter((_name, index) => payload[TIME_PRODUCTS[index]]).at(
            -1,
          );
          if (timeProduct) this.navigation.replaceQueryParams({ timeProduct }, false);
        }),
      ),
    { dispatch: false },
  );
}
