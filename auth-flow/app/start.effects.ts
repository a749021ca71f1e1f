import { Injectable, inject } from '@angular/core';
import { AuthActions, LumenoStorageKey, NavPopToRoot, pageWindow, runningInLumeno } from '@frame/contracts';
import { StateSyncService } from '@frame/state';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { BiometricsService, authFeature } from '@session/auth';
import { persistedNamePaths } from '@session/auth/auth.slice';
import { LumenoCommonHelperService } from '@shell/common/client';
import {
  catchError,
  combineLatest,
  filter,
  map,
  of,
  retry,
  shareReplay,
  switchMap,
  take,
  tap,
  type Observable,
} from 'rxjs';
import { AuthFlowRoute } from '../login/auth-flow-route';

/** How often the shell is asked. Each request waits for some seconds. */
const SHELL_TRIES = 5;
/** If the app starts on one of these pages, it stays there. */
const OWN_WAY = [AuthFlowRoute.OAuthCallback, AuthFlowRoute.AuthNCallback, AuthFlowRoute.PostLogon, AuthFlowRoute.Home];

/**
 * Skips the login page if the user is still signed in, after a check by fingerprint or face if they have chosen it.
 * Otherwise, empties the last user's record.
 */
@Injectable()
export class StartEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly biometrics = inject(BiometricsService);
  private readonly lumenoCommonHelperService = inject(LumenoCommonHelperService);
  private readonly stateSync = inject(StateSyncService);
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly page = inject(pageWindow);
  private readonly isEnrolled$ = this.isEnrolled().pipe(shareReplay(1));

  constructor() {
    // The shell is asked while the app reads its stored state. Later, the router would have begun to load the login page.
    if (this.runningInLumeno) this.isEnrolled$.subscribe();
    // Inside the shell, the app always starts on its first page: the user may have to unlock it.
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
      // The next page, while the phone is being asked. If its file fails to load, it is requested again.
      tap(() => void import('../post-logon/post-logon.component').catch(() => undefined)),
      switchMap(() => combineLatest([this.isEnrolled$, this.biometrics.isAvailable()]).pipe(take(1))),
      map(([isEnrolled, isAvailable]) => {
        if (!isEnrolled) return NavPopToRoot();
        if (isAvailable) return AuthActions.LocalAuthByBiometric();
        // The biometric is locked after too many tries, or no longer set up. Only the password is left.
        this.biometrics.withdrawEnrollment();
        return AuthActions.Logout();
      }),
    ),
  );

  /** Inside the shell, deletes what the product app has stored for the user who has signed out. */
  readonly emptyRecordAfterSignOut$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.NoSessionAfterRestore),
        tap(() => void this.stateSync.replaceRecord(persistedNamePaths)),
      ),
    { dispatch: false },
  );

  private goesItsOwnWay(): boolean {
    return OWN_WAY.some(route => this.page.location.hash.startsWith(`#/${route}`));
  }

  /** Whether the user unlocks the app by fingerprint or face. If the shell doesn't answer, assume so. */
  private isEnrolled(): Observable<boolean> {
    if (!this.runningInLumeno) return this.store.select(authFeature.selectIsEnrolledInLocalAuth);
    return this.lumenoCommonHelperService.getUserData<boolean>(LumenoStorageKey.LOCAL_AUTH_ENABLED).pipe(
      // The shell answers slowly while the phone is starting all its web views.
      retry(SHELL_TRIES - 1),
      map(isEnabled => isEnabled === true),
      catchError(() => of(true)),
    );
  }
}
