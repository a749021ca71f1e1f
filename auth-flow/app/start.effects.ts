import { Injectable, inject } from '@angular/core';
import { AuthActions, LumenoStorageKey, NavPopToRoot, pageWindow, runningInLumeno } from '@frame/contracts';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { LumenoCommonHelperService } from '@shell/common/client';
import { catchError, combineLatest, filter, map, of, retry, switchMap, take, type Observable } from 'rxjs';
import { BiometricsService, authFeature } from '../auth';
import { AuthFlowRoute } from '../login/auth-flow-route';

/** Times that the shell is asked, each for some seconds. */
const SHELL_TRIES = 5;
/** Starts on these pages stay there. */
const OWN_WAY = [AuthFlowRoute.OAuthCallback, AuthFlowRoute.AuthNCallback, AuthFlowRoute.PostLogon, AuthFlowRoute.Home];

/** Leads a user who is still signed in past the login page; one who unlocks the app by his biometric does that first. */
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
      switchMap(() => combineLatest([this.isEnrolled(), this.biometrics.isAvailable()]).pipe(take(1))),
      map(([isEnrolled, isAvailable]) => {
        if (!isEnrolled) return NavPopToRoot();
        if (isAvailable) return AuthActions.LocalAuthByBiometric();
        // Locked after too many tries, or removed from the phone: then only the password is left.
        this.biometrics.withdrawEnrollment();
        return AuthActions.Logout();
      }),
    ),
  );

  private goesItsOwnWay(): boolean {
    return OWN_WAY.some(route => this.page.location.hash.startsWith(`#/${route}`));
  }

  /** Whether the user has chosen to show who he is by the phone's biometrics. When nobody can tell, he has. */
  private isEnrolled(): Observable<boolean> {
    if (!this.runningInLumeno) return this.store.select(authFeature.selectIsEnrolledInLocalAuth);
    return this.lumenoCommonHelperService.getUserData<boolean>(LumenoStorageKey.LOCAL_AUTH_ENABLED).pipe(
      // A phone that starts all its web views at once is slow to answer.
      retry(SHELL_TRIES - 1),
      map(isEnabled => isEnabled === true),
      catchError(() => of(true)),
    );
  }
}
