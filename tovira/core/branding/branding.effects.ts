/*
 * Keeps the branding up to date with the server that the app talks to. `renew$` turns a new base
 * URL or an entered access code into a load action, and `load$` answers that action with a request
 * whose result goes to the store.
 */
import { Injectable, InjectionToken, inject } from '@angular/core';
import { apiBaseUrl$ } from '@frame/contracts';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { catchError, distinctUntilChanged, filter, map, merge, of, switchMap, type Observable } from 'rxjs';
import { LoadCustomBranding, LoadCustomBrandingFail, LoadCustomBrandingSuccess } from './branding.slice';
import { customBrandingApi } from './branding-api.service';

/** Emits each time the user has entered a company's access code. */
export const accessCodeChangeEvent = new InjectionToken<Observable<unknown>>('accessCodeChangeEvent');

@Injectable()
export class BrandingEffects {
  /**
   * `createEffect` calls its function at once, so these fields have to stay above the effects.
   */
  private readonly actions = inject(Actions);
  private readonly api = inject(customBrandingApi);
  private readonly accessCodeChangeEvent = inject(accessCodeChangeEvent);
  private readonly apiBaseUrl$ = inject(apiBaseUrl$);

  /**
   * Only a repeated URL is skipped; entering the same access code again loads again.
   */
  readonly renew$ = createEffect(() =>
    merge(this.apiBaseUrl$.pipe(filter(Boolean), distinctUntilChanged()), this.accessCodeChangeEvent).pipe(
      map(() => LoadCustomBranding()),
    ),
  );

  readonly load$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadCustomBranding),
      switchMap(() =>
        // Without `injectSettle`, which ignores the response after a sign-out: the sign-in shows the branding, too.
        this.api.getCustomBranding().pipe(
          map(branding => LoadCustomBrandingSuccess(branding)),
          catchError((error: unknown) => of(LoadCustomBrandingFail(error))),
        ),
      ),
    ),
  );
}
