import { Injectable, inject } from '@angular/core';
import {
  AuthActions,
  LoggerService,
  NavDismissAllOverlays,
  NavPopToLogin,
  REDIRECT_STATE_KEY,
  SenderName,
  appSenderName,
  onAppIsReady$,
  pageSession,
  runningInLumeno,
} from '@frame/contracts';
import { FeatureFlagsService } from '@frame/feature-flags';
import { FileSystemService } from '@frame/storage';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { EventBusService, LumenoCommonHelperService } from '@shell/common/client';
import { FireEvents } from '@shell/common/constants';
import {
  asapScheduler,
  catchError,
  concatMap,
  delay,
  filter,
  first,
  map,
  merge,
  mergeMap,
  observeOn,
  of,
  switchMap,
  take,
  tap,
} from 'rxjs';
import { authFeature } from './auth.slice';
import { EndSessionService } from './end-session.service';
import { LocalAuthService } from './local-auth.service';
import { isRenewalRefused, refreshTokenErrorOf } from './refresh-token-error';
import { SessionManagementService } from './session-management.service';
import { hasValue } from './token-entry';

/** The dialog after a refused request opens this much later, when the app is on its way to the login page. In ms. */
const TIMED_OUT_DIALOG_DELAY = 250;

/** Each reason to end a session dispatches `Logout`, and `authLogout$` then signs the user out. */
@Injectable()
export class SignOutEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly logger = inject(LoggerService);
  private readonly sessionManagement = inject(SessionManagementService);
  private readonly endSession = inject(EndSessionService);
  private readonly localAuth = inject(LocalAuthService);
  private readonly featureFlags = inject(FeatureFlagsService);
  private readonly fileSystem = inject(FileSystemService);
  private readonly lumenoCommonHelperService = inject(LumenoCommonHelperService);
  private readonly eventBusService = inject(EventBusService);
  private readonly appIsReady$ = inject(onAppIsReady$);
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly isSignInApp = inject(appSenderName) === SenderName.ZUV_AUTH_FLOW;
  private readonly session = inject(pageSession);

  private readonly state = this.store.selectSignal(authFeature.selectAuthState);

  /** A server has refused to renew the tokens. After an outage, users stay signed in. */
  readonly endSessionWithoutRefresh$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.RefreshAccessTokenFailure),
      filter(({ payload }) => this.state().isLoggedIn && isRenewalRefused(payload)),
      map(() => AuthActions.Logout()),
    ),
  );

  readonly handleAccessibilityTimeoutGrace$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.SessionTimeoutWarning),
        tap(() => {
          this.logger.info('User idle timeout warning occurred.');
          void this.sessionManagement.presentSessionCloseToTimeOutDialog();
        }),
      ),
    { dispatch: false },
  );

  readonly handleSessionTimeout$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.SessionTimedOut, AuthActions.UnauthorizedRequestDetected),
      filter(action => action.type === AuthActions.SessionTimedOut.type || this.concernsThisSession(action)),
      map(({ type }) => {
        // Searches of the log may rely on this text, also for refused tokens. The context tells them apart.
        this.logger.info('User idle timeout occurred.', { context: type });
        return AuthActions.Logout();
      }),
    ),
  );

  readonly handleUnauthorizeSessionTimeout$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.UnauthorizedRequestDetected),
        filter(action => this.concernsThisSession(action)),
        delay(TIMED_OUT_DIALOG_DELAY),
        tap(() => void this.sessionManagement.presentSessionTimedOutDialog()),
      ),
    { dispatch: false },
  );

  readonly loginSuccessDismissSessionTimeout$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.LumenoBiometricAuthSuccess),
        tap(() => this.sessionManagement.hideSessionTimedOutAlert()),
      ),
    { dispatch: false },
  );

  readonly hearLumenoSignOut$ = createEffect(() =>
    this.eventBusService.fromMessage(FireEvents.SIGNOUT).pipe(map(() => AuthActions.ExternalLogout())),
  );

  readonly externalLogout$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.ExternalLogout),
      // A page that has just been opened doesn't know yet whether a user is signed in.
      switchMap(() => this.store.select(authFeature.selectKnownIsLoggedIn).pipe(first(isKnown => isKnown !== null))),
      filter(Boolean),
      map(() => AuthActions.Logout({ external: true })),
    ),
  );

  /**
   * What signing out does in an app, one step after another. Stores and caches with the user's data empty themselves on
   * `Logout`; session/README.md lists what is stored on the device.
   */
  readonly authLogout$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.Logout),
      mergeMap(({ payload }) => {
        this.fileSystem.clearCacheDirectory();
        this.featureFlags.clearEmployeeFeatureFlags();
        if (this.runningInLumeno) {
          // First the tokens: once the shell hears of the sign-out, it may close this web view.
          this.endSession.clearTokensInLumeno(this.state().tokens.refreshToken);
          if (!payload?.external) {
            this.lumenoCommonHelperService.signOut();
            if (!this.isSignInApp) this.eventBusService.postMessageWithoutResponse(FireEvents.GO_TO_AUTHFLOW);
          }
        }
        const endAtServers = AuthActions.RevokeAccessToken();
        // At the start of a page with expired tokens, the guard of the page opens the login, and remembers the address.
        if (payload?.restoreAuthComplete && !this.runningInLumeno) return [endAtServers];
        this.session.removeItem(REDIRECT_STATE_KEY);
        return [NavDismissAllOverlays(), NavPopToLogin(), endAtServers];
      }),
    ),
  );

  /** Shortly after a sign-in, the hidden sign-in app may be the only one that has heard of the timeout. */
  readonly returnToSignIn$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.SessionTimedOut),
        filter(() => this.runningInLumeno && this.isSignInApp),
        // The shell must hear of the sign-out first.
        observeOn(asapScheduler),
        tap(() => this.eventBusService.postMessageWithoutResponse(FireEvents.GO_TO_AUTHFLOW)),
      ),
    { dispatch: false },
  );

  readonly revokeAccessToken$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.RevokeAccessToken),
      map(() => this.state().tokens.accessToken),
      filter(hasValue),
      map(({ value }) => AuthActions.RevokeAuthToken({ authToken: value })),
    ),
  );

  readonly revokeAuthToken$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.RevokeAuthToken),
      concatMap(({ payload: { authToken } }) => this.endSession.revokeAccessToken(authToken)),
      map(isRevoked => (isRevoked ? AuthActions.RevokeAuthTokenSuccess() : AuthActions.RevokeAuthTokenFailure())),
    ),
  );

  readonly triggerEndIdentitySession$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.RevokeAccessToken),
      switchMap(() => {
        const gatewayUrl = this.endSession.gatewayUrl();
        const idToken = this.state().tokens.idToken?.value;
        return gatewayUrl && idToken ? [AuthActions.EndIdentitySession(idToken, gatewayUrl)] : [];
      }),
    ),
  );

  readonly endIdentitySession$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.EndIdentitySession),
      concatMap(({ idToken, gatewayUrl }) =>
        this.endSession.endIdentitySession(idToken, gatewayUrl).pipe(
          map(() => AuthActions.EndIdentitySessionSuccess({ idToken })),
          catchError((error: unknown) => {
            this.logger.error('AuthEffects.endIdentitySession Error trying to end identity session', { error });
            return of(AuthActions.EndIdentitySessionFailure({ idToken }));
          }),
        ),
      ),
    ),
  );

  /** The other effects on `RevokeAccessToken` still read the tokens: NgRx queues this action until all have run. */
  readonly discardAuthTokens$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.RevokeAccessToken),
      switchMap(() => this.localAuth.settings().pipe(take(1))),
      map(({ enrolledInLocalAuth }) => AuthActions.DiscardAuthTokens({ keepRefreshToken: enrolledInLocalAuth })),
    ),
  );

  /** Deletes the tokens in the shell, too: with a refused refresh token, it would offer an unlock that fails. */
  readonly discardTokensInLumeno$ = createEffect(
    () =>
      merge(
        this.actions.pipe(ofType(AuthActions.DiscardAuthTokens)),
        this.actions.pipe(
          ofType(AuthActions.RefreshAccessTokenFailure),
          filter(({ payload }) => refreshTokenErrorOf(payload) !== null),
        ),
        // After a refused sign-in, this makes the next one ask for a password, even if the app is started again.
        this.actions.pipe(
          ofType(AuthActions.LoginFailure),
          filter(() => this.isSignInApp && this.state().userLoggedOut),
        ),
      ).pipe(
        filter(() => this.runningInLumeno && !this.state().isLoggedIn),
        tap(() => this.endSession.clearTokensInLumeno(this.state().tokens.refreshToken)),
      ),
    { dispatch: false },
  );

  /** Deletes opened documents of a session that has ended without a sign-out in this app. */
  readonly clearFileSystemCache$ = createEffect(
    () =>
      merge(
        this.actions.pipe(ofType(AuthActions.NoSessionAfterRestore)),
        this.appIsReady$.pipe(filter(Boolean), take(1)),
      ).pipe(tap(() => this.fileSystem.clearCacheDirectory())),
    { dispatch: false },
  );

  /**
   * A request of an earlier session may be refused late, when the user has signed out, unlocked the app or got a new
   * token.
   */
  private concernsThisSession({ payload }: ReturnType<typeof AuthActions.UnauthorizedRequestDetected>): boolean {
    const { isLoggedIn, tokens } = this.state();
    return isLoggedIn && (!payload || payload.authorization === `Bearer ${tokens.accessToken?.value}`);
  }
}
