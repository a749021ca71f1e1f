import { Injectable, inject } from '@angular/core';
import { AuthActions, LumenoStorageKey, NavPopToRoot, pageWindow, runningInLumeno } from '@frame/contracts';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { LumenoCommonHelperService } from '@shell/common/client';
import { catchError, combineLatest, filter, map, of, switchMap, take, type Observable } from 'rxjs';
import { BiometricsService, authFeature } from '../auth';
import { AuthFlowRoute } from '../login/auth-flow-route';

/** Starts on these pages stay there. */
const OWN_WAY = [AuthFlowRoute.OAuthCallback, AuthFlowRoute.AuthNCallback, AuthFlowRoute.PostLogon, AuthFlowRoute.Home];

/** Leads a user who is still signed in past the login page. */
@Injectable()
export class StartEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly biometrics = inject(BiometricsService);
  private readonly lumenoCommonHelperService = inject(LumenoCommonHelperService);
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly page = inject(pageWindow);

  constructor() {
    // Inside the shell everybody comes in at the front door, where the phone may have to recognise him first.
    const { hash, pathname } = this.page.location;
    if (this.runningInLumeno && hash.startsWith(`#/${AuthFlowRoute.Home}`)) {
      this.page.history.replaceState(null, '', pathname);
    }
  }

  readonly openForSignedInUser$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.AuthStateRestored),
      take(1),
      filter(({ payload }) => payload.isLoggedIn && !this.goesItsOwnWay()),
      switchMap(() => this.mustUnlock()),
      map(mustUnlock => (mustUnlock ? AuthActions.LocalAuthByBiometric() : NavPopToRoot())),
    ),
  );

  private goesItsOwnWay(): boolean {
    return OWN_WAY.some(route => this.page.location.hash.startsWith(`#/${route}`));
  }

  /** Whether the user has chosen to show who he is by the phone's biometrics. */
  private mustUnlock(): Observable<boolean> {
    const isEnrolled = this.runningInLumeno
      ? this.lumenoCommonHelperService.getUserData<boolean>(LumenoStorageKey.LOCAL_AUTH_ENABLED)
      : this.store.select(authFeature.selectIsEnrolledInLocalAuth);
    return combineLatest([isEnrolled, this.biometrics.isAvailable()]).pipe(
      take(1),
      map(([enrolled, available]) => enrolled === true && available),
      catchError(() => of(false)),
    );
  }
}
