/*
 * Keeps the discovery document in the store in step with the current company. From
 * AuthStateRestored on, the issuer that the company needs is compared with the one the store
 * holds, and a difference dispatches a load or a clear. The reducer records the issuer as soon as
 * a load is dispatched, so the comparison then comes out equal and the loop ends. Companies with
 * the AuthN service are left out of both the comparison and the loading.
 */
import { Injectable, inject } from '@angular/core';
import { AuthActions, TenantActions, currentTenant$ } from '@frame/contracts';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import {
  asapScheduler,
  catchError,
  combineLatest,
  debounceTime,
  distinctUntilChanged,
  filter,
  map,
  of,
  switchMap,
  takeUntil,
  withLatestFrom,
} from 'rxjs';
import {
  ClearOpenIdConfig,
  LoadOpenIdConfig,
  LoadOpenIdConfigFailure,
  LoadOpenIdConfigSuccess,
  openIdConfigFeature,
} from './open-id-config.slice';
import { OpenIdConfigService } from './open-id-config.service';

/** Loads the discovery document of the current company's identity server. */
@Injectable()
export class OpenIdConfigEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly openIdConfig = inject(OpenIdConfigService);
  private readonly isAuthN$ = inject(currentTenant$).pipe(
    map(tenant => tenant?.authN === true),
    distinctUntilChanged(),
  );

  /**
   * If the company's issuer is A and the store holds null, A is loaded. If there is no company any
   * more and the store still holds A, the state is cleared.
   */
  readonly maintainOpenIdConfigState$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.AuthStateRestored),
      switchMap(() =>
        combineLatest([
          this.openIdConfig.currentTenantIssuerUri$,
          this.store.select(openIdConfigFeature.selectIssuerUri),
          this.isAuthN$,
        ]),
      ),
      // After a change of company, the three streams emit one after another.
      debounceTime(0, asapScheduler),
      filter(([issuerUri, heldIssuerUri, isAuthN]) => !isAuthN && issuerUri !== heldIssuerUri),
      map(([issuerUri]) => (issuerUri ? LoadOpenIdConfig({ issuerUri }) : ClearOpenIdConfig())),
    ),
  );

  /**
   * Clears for AuthN companies as well, which the comparison above skips. As the held issuer goes
   * too, choosing the same company again loads its document anew.
   */
  readonly refreshOpenIdConfig$ = createEffect(() =>
    this.actions.pipe(
      ofType(TenantActions.ClearTenant),
      map(() => ClearOpenIdConfig()),
    ),
  );

  readonly loadOpenIdConfig$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadOpenIdConfig),
      withLatestFrom(this.isAuthN$),
      filter(([, isAuthN]) => !isAuthN),
      switchMap(([{ payload }]) => {
        const { issuerUri } = payload;
        // A newer load replaces a running one through switchMap. A clear has to stop it through
        // takeUntil, or a late answer would put the old document back into the cleared state.
        return this.openIdConfig.getOpenIdConfig(issuerUri).pipe(
          map(values => LoadOpenIdConfigSuccess({ issuerUri, values })),
          catchError((error: unknown) => of(LoadOpenIdConfigFailure({ issuerUri, error }))),
          takeUntil(this.actions.pipe(ofType(ClearOpenIdConfig))),
        );
      }),
    ),
  );
}
