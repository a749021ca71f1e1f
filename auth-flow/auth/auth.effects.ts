/*
 * Leads a session from one step to the next: restore, sign-in, biometric unlock, token refresh and
 * sign-out. Most effects hear an action and answer with another, so the flow runs through actions
 * rather than calls. A sign-out goes from `Logout` to `RevokeAccessToken`, whose listeners read
 * the tokens before `DiscardAuthTokens` is sent. Refreshes meet in `refreshAccessToken$`, where
 * `isLoginWaiting` tells whether a user waits to come in. `runningInLumeno` decides where tokens
 * are written and who finishes an unlock.
 */
import { Injectable, InjectionToken, inject, type Type } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import {
  AuthActions,
  LoggerService,
  LumenoStorageKey,
  NavDismissAllOverlays,
  NavPopToLogin,
  NavPopToRoot,
  REDIRECT_STATE_KEY,
  ShowToast,
  TenantActions,
  ToastType,
  apiBaseUrl$,
  onAppIsReady$,
  pageSession,
  runningInLumeno,
  type RedirectState,
  type TokenResponse,
} from '@frame/contracts';
import { FeatureFlagsService } from '@frame/feature-flags';
import { TranslationService } from '@frame/language';
import { NavigationDataService } from '@frame/navigation';
import { StateSyncService } from '@frame/state';
import { FileSystemService } from '@frame/storage';
import { AppLoadingService, DialogService, WizardService } from '@frame/ui';
import { AlertController, ModalController } from '@frame/ui/overlays';
import { ShellDialogService } from '@frame/ui/shell-dialog.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { EventBusService, LumenoCommonHelperService } from '@shell/common/client';
import { FireEvents } from '@shell/common/constants';
import {
  EMPTY,
  asapScheduler,
  catchError,
  combineLatest,
  concatMap,
  defer,
  delay,
  exhaustMap,
  filter,
  finalize,
  first,
  map,
  merge,
  observeOn,
  of,
  switchMap,
  take,
  takeUntil,
  tap,
  type Observable,
} from 'rxjs';
import { AuthErrorKind, GatewayRefreshTokenError, SessionTiming } from './auth-constants';
import { authFeature } from './auth.reducer';
import { BiometricTypes, BiometricsService } from './biometrics.service';
import { LocalAuthService } from './local-auth.service';
import { LumenoTokensService } from './lumeno-tokens.service';
import { OidcService } from './oidc.service';
import { refreshTokenErrorOf } from './refresh-token-error';
import { SessionManagementService } from './session-management.service';
import { hasValue, isExpired, isUsable } from './token-entry';
import { TokenRenewalService } from './token-renewal.service';

/** The page that offers biometric unlock after a sign-in; without one nothing is offered. */
export const localAuthEnrollmentPage = new InjectionToken<() => Promise<Type<unknown>>>('localAuthEnrollmentPage');

/**
 * `attemptPostLoginModalSequence$` presents its steps under this name and
 * `enableBiometricAuthSuccess$` watches the same name, so the two must go on sharing it.
 */
const POST_LOGIN_WIZARD = 'postLoginWizard';

/**
 * Months count from 0 in `Date.UTC`, so 11 is December. Until this moment, midnight in UTC, the
 * welcome dialog is held back.
 */
const REBRAND_DATE = Date.UTC(2020, 11, 8);
/** The dialog of a refused request opens when the way to the login page has begun. */
const TIMED_OUT_DIALOG_DELAY = 250;

/**
 * A kind without an entry, such as `AccountLocked`, gets the general text `mobile.login.authError`
 * in `showAuthErrorMessage`.
 */
const ERROR_TEXTS: Partial<Record<string, string>> = {
  [AuthErrorKind.AccountOnHold]: 'mobile.login.accountOnHoldErrorMessage',
  [AuthErrorKind.NoAccess]: 'mobile.login.noAccessErrorMessage',
};

/** Carries a session from the app's start over its sign-ins and refreshes to its end. */
@Injectable()
export class AuthEffects {
  private readonly actions = inject(Actions);
  private readonly oidcService = inject(OidcService);
  private readonly store = inject(Store);
  private readonly logger = inject(LoggerService);
  private readonly sessionManagement = inject(SessionManagementService);
  private readonly localAuthService = inject(LocalAuthService);
  private readonly biometricsService = inject(BiometricsService);
  private readonly translation = inject(TranslationService);
  private readonly alertController = inject(AlertController);
  private readonly shellDialog = inject(ShellDialogService);
  private readonly modalController = inject(ModalController);
  private readonly wizardService = inject(WizardService);
  private readonly featureFlags = inject(FeatureFlagsService);
  private readonly fileSystem = inject(FileSystemService);
  private readonly appLoading = inject(AppLoadingService);
  private readonly navigation = inject(NavigationDataService);
  private readonly dialogService = inject(DialogService);
  private readonly lumenoCommonHelperService = inject(LumenoCommonHelperService);
  private readonly lumenoTokens = inject(LumenoTokensService);
  private readonly tokenRenewal = inject(TokenRenewalService);
  private readonly eventBusService = inject(EventBusService);
  private readonly stateSync = inject(StateSyncService);
  private readonly appIsReady$ = inject(onAppIsReady$);
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly enrollmentPage = inject(localAuthEnrollmentPage, { optional: true });
  private readonly session = inject(pageSession);

  /**
   * The current gateway address, undefined until `apiBaseUrl$` has emitted. Without one,
   * `preAuthCheck$` and `refresh` do nothing. The sign-out effects read `lastGatewayUrl` instead.
   */
  private readonly gatewayUrl = toSignal(inject(apiBaseUrl$));
  /** A cleared company's gateway still has to end the session. */
  private readonly lastGatewayUrl = toSignal(inject(apiBaseUrl$).pipe(filter(Boolean)));
  /**
   * NgRx runs the reducers before it hands an action to the effects, so an effect that reads this
   * finds the changes of that very action. `storeTokensInLumeno$` relies on it: it writes the
   * tokens from here, not from the action.
   */
  private readonly state = this.store.selectSignal(authFeature.selectAuthState);
  /** Whether somebody waits for the refresh under way in order to come in. */
  private isLoginWaiting = false;

  // Start

  readonly appStateRestored$ = createEffect(() =>
    this.stateSync.stateRestored$.pipe(map(() => AuthActions.RestoreAuthState())),
  );

  /**
   * Ends in one of three ways. No access token: nobody is signed in. An expired access token or an
   * unusable ID token: `Logout`, so that the leftovers are revoked and discarded as in any
   * sign-out. Both usable: the session goes on. An access token that is still good doesn't help if
   * the ID token has run out.
   */
  readonly restoreAuthState$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.RestoreAuthState),
      switchMap(() => this.fetchMissingTokens()),
      map(({ accessToken, idToken }) => {
        if (!hasValue(accessToken)) return AuthActions.AuthStateRestored({ isLoggedIn: false });
        if (isExpired(accessToken)) {
          this.logger.info('restoreAuthState$: accessToken was not valid or has expired.');
        } else if (!isUsable(idToken)) {
          this.logger.info('restoreAuthState$: idToken was not valid or has expired.');
        } else {
          return AuthActions.AuthStateRestored({ isLoggedIn: true });
        }
        // The flag makes `authLogoutCompletesStateRestore$` report the end of the restore. Without
        // it, whoever waits for `AuthStateRestored` would wait on after this sign-out.
        return AuthActions.Logout({ restoreAuthComplete: true });
      }),
    ),
  );

  /**
   * An ordinary `Logout` has no such flag and must not pass: it would report a second restore in
   * the middle of a running app.
   */
  readonly authLogoutCompletesStateRestore$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.Logout),
      filter(({ payload }) => payload?.restoreAuthComplete === true),
      map(() => AuthActions.AuthStateRestored({ isLoggedIn: false })),
    ),
  );

  /**
   * A start without tokens and a start with expired ones both arrive here, the latter by way of
   * `Logout`. `clearFileSystemCache$` is one of the listeners to the resulting action.
   */
  readonly restoreAuthStateComplete$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.AuthStateRestored),
      filter(({ payload }) => !payload.isLoggedIn),
      map(() => AuthActions.NoSessionAfterRestore()),
    ),
  );

  /**
   * These flags are asked of the gateway's side before anybody is known, so the check needs an
   * address and is skipped for a user who is already signed in.
   */
  readonly preAuthCheck$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.PreAuthCheck),
        filter(() => Boolean(this.gatewayUrl()) && !this.state().isLoggedIn),
        tap(() => this.featureFlags.loadPreLoginFeatureFlags()),
      ),
    { dispatch: false },
  );

  // Tokens

  readonly updateAuthTokenFromLumeno$ = createEffect(() =>
    defer(() => (this.runningInLumeno ? this.lumenoTokens.watch() : EMPTY)).pipe(
      filter(Boolean),
      map(stored =>
        AuthActions.AuthTokensFromLumeno({ response: this.tokenRenewal.responseOf(stored), currentTime: Date.now() }),
      ),
    ),
  );

  /** The other web views and the next refresh live on what stands there. */
  readonly storeTokensInLumeno$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.AuthTokensIssued, AuthActions.RefreshAccessTokenSuccess),
        filter(() => this.runningInLumeno),
        tap(() => this.lumenoTokens.write(this.state().tokens)),
      ),
    { dispatch: false },
  );

  /** At once: a page that is reloaded now must not come back with a token that no longer counts. */
  readonly storeTokensOnDevice$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.AuthTokensIssued, AuthActions.RefreshAccessTokenSuccess, AuthActions.DiscardAuthTokens),
        filter(() => !this.runningInLumeno),
        tap(() => void this.stateSync.storeChanges()),
      ),
    { dispatch: false },
  );

  /**
   * Sends no `isLogin`, so the refresh runs without the loading indicator and its success doesn't
   * count as an unlock, unless a login joins it on the way.
   */
  readonly keepSessionAlive$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.KeepSessionAlive),
      map(() => AuthActions.RefreshAccessToken()),
    ),
  );

  /**
   * The flag is set ahead of `exhaustMap`, so even a request that gets dropped there leaves its
   * mark. Example: `KeepSessionAlive` has started a refresh, and the user unlocks meanwhile with
   * `isLogin: true`. No second request goes out, but the answer to the first carries `isLogin:
   * true` and lets him in. `finalize` resets the flag on success, failure and cancellation alike,
   * so the next silent refresh isn't taken for a login.
   */
  readonly refreshAccessToken$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.RefreshAccessToken),
      tap(({ payload }) => (this.isLoginWaiting ||= payload?.isLogin === true)),
      // A refresh token counts only once: whoever asks meanwhile gets the answer to the request under way.
      exhaustMap(() => this.refresh().pipe(finalize(() => (this.isLoginWaiting = false)))),
      // Whoever finds the new token expired, too, must not ask while this request still counts as under way.
      observeOn(asapScheduler),
    ),
  );

  /**
   * The second half of an unlock whose tokens had run out: `localAuthByBiometricSuccess$` asked
   * for the refresh, and the same `finishUnlock` follows as with tokens that were still usable.
   */
  readonly loginByRefreshTokenSuccess$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.RefreshAccessTokenSuccess),
      filter(({ payload }) => payload.isLogin),
      switchMap(() => this.finishUnlock('AuthEffects.loginByRefreshTokenSuccess$.loadPostLoginFeatureFlags')),
    ),
  );

  /** Without a way to new tokens a session cannot go on. */
  readonly endSessionWithoutRefresh$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.RefreshAccessTokenFailure),
      filter(() => this.state().isLoggedIn),
      map(() => AuthActions.Logout()),
    ),
  );

  // Sign-in

  readonly loginSuccess$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.LoginSuccess),
      switchMap((): Action[] => {
        this.sessionManagement.hideSessionTimedOutAlert();
        // A user who only confirmed who he is stays on his page, so this branch neither navigates
        // nor starts the sequence for a fresh login.
        if (this.state().isReauthenticating) {
          return [AuthActions.LoginSuccessFollowUp(), AuthActions.ReauthenticationAttemptCompleted()];
        }
        // Navigates right here, before the actions below are dispatched. `NavPopToRoot` is added
        // only if no wanted page was opened; otherwise it would lead the user away from that page.
        const isPageOpen = this.openWantedPage();
        return [
          AuthActions.LoginSuccessFollowUp(),
          AuthActions.FreshLoginCompleted(),
          ...(isPageOpen ? [] : [NavPopToRoot()]),
        ];
      }),
    ),
  );

  /** What the user may see is known only now; then he is asked how he wants to sign in from now on. */
  readonly freshLoginCompleted$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.FreshLoginCompleted),
      filter(() => !this.runningInLumeno),
      switchMap(() => this.loadFlags('AuthEffects.freshLoginCompleted$.loadPostLoginFeatureFlags')),
      switchMap(result =>
        result.type === AuthActions.PostLoginFeatureFlagsLoaded.type
          ? [result, AuthActions.AttemptPostLoginModalSequence()]
          : [result],
      ),
    ),
  );

  /**
   * Must stand above `loginFail$`: `createEffect` calls its function at once, while the fields are
   * still being set up in order, and would otherwise find undefined here.
   */
  private readonly loginFailures$ = merge(
    this.actions.pipe(ofType(AuthActions.LoginFailure, AuthActions.RefreshAccessTokenFailure)),
    this.featureFlags.onPostLoginFeatureFlagsLoadFailure(),
  );

  /**
   * Picks the message first, then the way on. A refresh token that the gateway refused gets a
   * dialog asking for the password, with separate ones for expired and revoked tokens. Other
   * failures get an alert with a text for their kind. All lead to the login page, except a failed
   * reauthentication.
   */
  readonly loginFail$ = createEffect(() =>
    this.loginFailures$.pipe(
      map(failure => {
        this.logger.info('AuthEffects: login failed', { context: failure.type });
        // Only a failed refresh can carry a refresh token error. For a failed login or failed
        // feature flags this is null, and the last branch shows the alert.
        const refused =
          failure.type === AuthActions.RefreshAccessTokenFailure.type ? refreshTokenErrorOf(failure.payload) : null;
        if (refused === GatewayRefreshTokenError.EXPIRED_REFRESH_TOKEN_ERROR) {
          this.localAuthService.showPasswordRequiredDueToExpiredRefreshToken(SessionTiming.REFRESH_TOKEN_LIFETIME);
        } else if (refused === GatewayRefreshTokenError.INVALID_REFRESH_TOKEN_ERROR) {
          this.localAuthService.showPasswordRequiredDueToRevokedRefreshToken();
        } else if (refused) {
          this.localAuthService.showPasswordRequiredDialog();
        } else {
          // `endSessionWithoutRefresh$` sends `Logout` on the same failure. NgRx queues that
          // action until the current one has gone through, so the user still counts as signed in
          // here and the message can say that his input was not sent.
          const endsSession = failure.type === AuthActions.RefreshAccessTokenFailure.type && this.state().isLoggedIn;
          this.showAuthErrorMessage((failure.payload as { message?: string } | undefined)?.message, endsSession);
        }
        // Whoever could not confirm who he is stays signed in where he was.
        const isReauthentication = failure.type === AuthActions.LoginFailure.type && this.state().isReauthenticating;
        return isReauthentication ? AuthActions.ReauthenticationAttemptCompleted() : NavPopToLogin();
      }),
    ),
  );

  /**
   * Passes no kind, so the general text appears. Unlike `loginFail$`, it sends no navigation: the
   * user stays where he is.
   */
  readonly browserSignInFailure$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.BrowserSignInFailure),
        tap(() => this.showAuthErrorMessage()),
      ),
    { dispatch: false },
  );

  readonly showSecurityUpdateMessage$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.ShowSecurityUpdateMessage),
        tap(() => this.dialogService.show(this.translation.instant('mobile.login.securityUpdate'))),
      ),
    { dispatch: false },
  );

  // Biometric unlock

  readonly loginWithBiometricsClicked$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.LoginWithBiometricsClicked),
      map(() => AuthActions.LocalAuthByBiometric()),
    ),
  );

  /**
   * While a prompt is open, further requests are dropped, so two prompts never overlap from here.
   * Only the first answer about the biometric type counts; if it is `NONE`, the request ends
   * without any action, neither success nor failure.
   */
  readonly localAuthByBiometric$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.LocalAuthByBiometric),
      exhaustMap(() =>
        this.biometricsService.getBiometricType().pipe(
          take(1),
          filter(type => type !== BiometricTypes.NONE),
          switchMap(async biometricType => {
            const prompt =
              biometricType === BiometricTypes.FACE_ID
                ? ''
                : this.translation.instant('mobile.authentication.scanFingerprint');
            const { success } = await this.biometricsService.verify(prompt);
            // Only an explicit `true` unlocks. A missing or other value counts as a failure, and
            // the failure carries the type along for `displayIosBiometricFailMessage$`.
            return success === true
              ? AuthActions.LocalAuthByBiometricSuccess()
              : AuthActions.LocalAuthByBiometricFailure({ biometricType });
          }),
        ),
      ),
    ),
  );

  /**
   * Tells a lock-out from a single failed try by asking for the type again afterwards. If Face ID
   * failed and the answer is now `NONE`, the user reads that Face ID is not available. If it is
   * still Face ID, nothing is shown and he may try again. Types other than Face ID and Touch ID
   * are left out.
   */
  readonly displayIosBiometricFailMessage$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.LocalAuthByBiometricFailure),
        map(({ payload }) => payload.biometricType),
        filter(failedType => failedType === BiometricTypes.FACE_ID || failedType === BiometricTypes.TOUCH_ID),
        switchMap(failedType =>
          this.biometricsService.getBiometricType(true).pipe(
            take(1),
            filter(type => type === BiometricTypes.NONE),
            tap(() => {
              this.logger.info('AuthEffects: Detected biometric lock-out on iOS, displaying message.');
              const name =
                failedType === BiometricTypes.FACE_ID
                  ? 'mobile.authentication.faceId'
                  : 'mobile.authentication.touchId';
              const biometric = this.translation.instant(name);
              this.dialogService.show(
                this.translation.instant('mobile.authentication.biometricNotAvailable', { biometric }),
              );
            }),
          ),
        ),
      ),
    { dispatch: false },
  );

  /**
   * A successful scan proves who the user is but doesn't give him tokens. If the access token or
   * the ID token is no longer usable, both come from a refresh marked as login, and
   * `loginByRefreshTokenSuccess$` finishes the unlock. If the access token has minutes left but
   * the ID token has expired, it is a refresh all the same.
   */
  readonly localAuthByBiometricSuccess$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.LocalAuthByBiometricSuccess),
      switchMap((): Observable<Action> => {
        this.sessionManagement.hideSessionTimedOutAlert();
        const { accessToken, idToken } = this.state().tokens;
        // After a sign-out there is none: that is no session either.
        if (!isUsable(accessToken)) {
          this.logger.info('localAuthByBiometricSuccess$: accessToken is expired, calling refresh access token.');
          return of(AuthActions.RefreshAccessToken({ isLogin: true }));
        }
        if (!isUsable(idToken)) {
          this.logger.info('localAuthByBiometricSuccess$: idToken is expired, calling refresh access token');
          return of(AuthActions.RefreshAccessToken({ isLogin: true }));
        }
        this.logger.info('localAuthByBiometricSuccess$: accessToken and idToken are still valid.');
        return this.finishUnlock('AuthEffects.localAuthByBiometricSuccess$.loadPostLoginFeatureFlags');
      }),
    ),
  );

  /** Outside the shell nobody else leads the user from the login page into the app. */
  readonly openPageAfterUnlock$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.LocalAuthByBiometricSuccess),
      filter(() => !this.runningInLumeno),
      switchMap(() =>
        this.actions.pipe(
          ofType(AuthActions.PostLoginFeatureFlagsLoaded),
          take(1),
          takeUntil(this.actions.pipe(ofType(AuthActions.RefreshAccessTokenFailure, AuthActions.Logout))),
        ),
      ),
      filter(() => !this.openWantedPage()),
      map(() => NavPopToRoot()),
    ),
  );

  /**
   * Enabling asks for one scan first, so that nobody but the owner of the biometric can turn it
   * on. Taps during the scan are dropped. `enableBiometricAuthSuccess$` takes over after a
   * success.
   */
  readonly enableBiometricAuth$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.EnableBiometricAuth),
      exhaustMap(() => this.biometricsService.verify(this.translation.instant('mobile.reauth.confirmNow'))),
      map(({ success }) =>
        success === true ? AuthActions.EnableBiometricAuthSuccess() : AuthActions.EnableBiometricAuthFailure(),
      ),
    ),
  );

  /**
   * The enrolment may happen inside the wizard, so the toast waits until the wizard is no longer
   * presented. If none is open, the first status is already false and the toast follows at once.
   */
  readonly enableBiometricAuthSuccess$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.EnableBiometricAuthSuccess),
      switchMap(() =>
        this.wizardService.getWizardPresentedStatus(POST_LOGIN_WIZARD).pipe(
          first(isPresented => !isPresented),
          switchMap(() => this.biometricsService.getSuccessMessage()),
          take(1),
        ),
      ),
      map(message => ShowToast({ id: 'ENABLE_BIOMETRIC_AUTH_SUCCESS', message, type: ToastType.Success })),
    ),
  );

  // After sign-in

  readonly attemptPostLoginModalSequence$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.AttemptPostLoginModalSequence),
        filter(() => !this.runningInLumeno),
        switchMap(() =>
          combineLatest([
            this.localAuthService.isAvailable(),
            this.featureFlags.isOn('QA_AUTOMATION'),
            this.featureFlags.isOn('ZUV_POST_REBRAND_WELCOME_MODAL'),
          ]).pipe(take(1)),
        ),
        concatMap(async ([isAvailable, isAutomated, isWelcomeOn]) => {
          // Read once, after the flags have answered. `offerWelcome` may run much later, at the
          // end of the wizard, and then still uses this `rebrandWelcomeShown`.
          const { localAuth, rebrandWelcomeShown } = this.state();
          const offerWelcome = () =>
            void this.presentZUVRebrandWarningWelcomeModal(
              isAutomated,
              Date.now() < REBRAND_DATE,
              rebrandWelcomeShown,
              isWelcomeOn,
            );
          // Having skipped the offer counts as a choice just like having accepted it, so neither
          // user is asked again.
          const hasChosen = localAuth.enrolledInLocalAuth || localAuth.skippedLocalAuthEnrollment;
          // The page is loaded only if it will be offered. The result is undefined if the unlock
          // isn't available, the user has chosen already, or the app provides no enrolment page.
          const component = isAvailable && !hasChosen ? await this.enrollmentPage?.() : undefined;
          // The welcome dialog comes exactly once per run: right now if there is no enrolment
          // step, otherwise through `afterAll`, so that the two don't cover each other.
          if (!component) offerWelcome();
          const steps = component ? [{ component, step: 1, callbacks: { afterAll: offerWelcome } }] : [];
          await this.wizardService.present(POST_LOGIN_WIZARD, steps);
        }),
      ),
    { dispatch: false },
  );

  // End of the session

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

  /**
   * For a refused request, `handleUnauthorizeSessionTimeout$` must still find the user signed in.
   * It does, since NgRx queues this `Logout` until the current action has reached its listeners.
   */
  readonly handleSessionTimeout$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.SessionTimedOut, AuthActions.UnauthorizedRequestDetected),
      map(() => {
        this.logger.info('User idle timeout occurred.');
        return AuthActions.Logout();
      }),
    ),
  );

  /**
   * The sign-in is checked before the delay, not after it: 250 ms later the `Logout` from
   * `handleSessionTimeout$` has long been handled, and the dialog would never open.
   */
  readonly handleUnauthorizeSessionTimeout$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.UnauthorizedRequestDetected),
        // Whoever is signed out already has been told why; requests of his session may still come back refused.
        filter(() => this.state().isLoggedIn),
        delay(TIMED_OUT_DIALOG_DELAY),
        tap(() => void this.sessionManagement.presentSessionTimedOutDialog()),
      ),
    { dispatch: false },
  );

  /**
   * `finishUnlock` sends this action inside the shell, after a direct unlock as well as after a
   * refresh.
   */
  readonly loginSuccessDismissSessionTimeout$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.LumenoBiometricAuthSuccess),
        tap(() => this.sessionManagement.hideSessionTimedOutAlert()),
      ),
    { dispatch: false },
  );

  /**
   * Goes through `ExternalLogout` instead of straight to `Logout`, because `externalLogout$` first
   * has to find out whether there is a session to end.
   */
  readonly hearLumenoSignOut$ = createEffect(() =>
    this.eventBusService.fromMessage(FireEvents.SIGNOUT).pipe(map(() => AuthActions.ExternalLogout())),
  );

  /**
   * Waits for the first answer other than null. A user who turns out to be signed out needs no
   * `Logout`. The `external` mark keeps `authLogout$` from sending the sign-out back to the shell
   * it came from.
   */
  readonly externalLogout$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.ExternalLogout),
      // A page that has only just been opened has yet to find out whose it is.
      switchMap(() => this.store.select(authFeature.selectKnownIsLoggedIn).pipe(first(isKnown => isKnown !== null))),
      filter(Boolean),
      map(() => AuthActions.Logout({ external: true })),
    ),
  );

  /** Before the shell hears of the sign-out: it may then close this web view. */
  readonly clearTokensInLumeno$ = createEffect(
    () =>
      merge(
        this.actions.pipe(ofType(AuthActions.Logout, AuthActions.DiscardAuthTokens)),
        // The store has dropped the refused token: with it the user would only be offered to fail again.
        this.actions.pipe(
          ofType(AuthActions.RefreshAccessTokenFailure),
          filter(({ payload }) => refreshTokenErrorOf(payload) !== null),
        ),
      ).pipe(
        filter(() => this.runningInLumeno && !this.state().isLoggedIn),
        tap(() => {
          // Runs at `Logout` and again at `DiscardAuthTokens`. The refresh token is taken from the
          // store each time, so the second run writes whatever the store has kept: the token if
          // the user may unlock again, otherwise what is left in its place.
          const { refreshToken } = this.state().tokens;
          this.lumenoTokens.write({ accessToken: null, refreshToken, idToken: null });
        }),
      ),
    { dispatch: false },
  );

  readonly authLogout$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.Logout),
      switchMap(({ payload }) => {
        // The wanted page belongs to the user who is leaving. If it stayed, `openWantedPage` would
        // open it for whoever signs in next in this page session.
        this.session.removeItem(REDIRECT_STATE_KEY);
        // `clearTokensInLumeno$` is declared above this effect and so hears `Logout` first; the
        // tokens are written before this call. Keep that order when moving effects.
        if (this.runningInLumeno && !payload?.external) this.lumenoCommonHelperService.signOut();
        return [NavDismissAllOverlays(), NavPopToLogin()];
      }),
    ),
  );

  /**
   * One action starts three effects: `revokeAccessToken$`, `triggerEndIdentitySession$` and
   * `discardAuthTokens$`. The store must therefore still hold the tokens after `Logout`; they may
   * go only with `DiscardAuthTokens`.
   */
  readonly revokeAccessTokenOnLogout$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.Logout),
      map(() => AuthActions.RevokeAccessToken()),
    ),
  );

  /**
   * Copies the token's value into the next action, so the request no longer depends on the store,
   * which may be emptied before it goes out. Without a token the chain ends here.
   */
  readonly revokeAccessToken$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.RevokeAccessToken),
      map(() => this.state().tokens.accessToken),
      filter(hasValue),
      map(({ value }) => AuthActions.RevokeAuthToken({ authToken: value })),
    ),
  );

  /**
   * Revocations run one after another and none is cancelled by the next. Without a token or an
   * address there is no request, and then neither the success nor the failure action follows.
   */
  readonly revokeAuthToken$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.RevokeAuthToken),
      concatMap(({ payload: { authToken } }) => {
        const gatewayUrl = this.lastGatewayUrl();
        return authToken && gatewayUrl ? this.oidcService.revokeAuthToken(gatewayUrl, authToken) : EMPTY;
      }),
      map(isRevoked => (isRevoked ? AuthActions.RevokeAuthTokenSuccess() : AuthActions.RevokeAuthTokenFailure())),
    ),
  );

  /**
   * Puts both the ID token and the address into the action, for the same reason as
   * `revokeAccessToken$`. If either is missing, there is no identity session that could be ended
   * from here.
   */
  readonly triggerEndIdentitySession$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.RevokeAccessToken),
      switchMap(() => {
        const gatewayUrl = this.lastGatewayUrl();
        const idToken = this.state().tokens.idToken?.value;
        return gatewayUrl && idToken ? of(AuthActions.EndIdentitySession(idToken, gatewayUrl)) : EMPTY;
      }),
    ),
  );

  /**
   * The error is caught inside `concatMap`, so it ends only this one request. Caught further out,
   * it would complete the effect, and later sign-outs would no longer end their identity sessions.
   */
  readonly endIdentitySession$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.EndIdentitySession),
      concatMap(({ idToken, gatewayUrl }) =>
        this.oidcService.endIdentitySession(gatewayUrl, idToken).pipe(
          map(() => AuthActions.EndIdentitySessionSuccess({ idToken })),
          catchError((error: unknown) => {
            this.logger.error('AuthEffects.endIdentitySession Error trying to end identity session', { error });
            return of(AuthActions.EndIdentitySessionFailure({ idToken }));
          }),
        ),
      ),
    ),
  );

  /** The effects above have read the tokens in this very step. */
  readonly discardAuthTokens$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.RevokeAccessToken),
      switchMap(() => this.canUnlockAgain()),
      map(keepRefreshToken => AuthActions.DiscardAuthTokens({ keepRefreshToken })),
    ),
  );

  /**
   * Besides each sign-out and each start without a session, the cache is emptied once when the app
   * is ready, so a user who is still signed in also starts with an empty one.
   */
  readonly clearFileSystemCache$ = createEffect(
    () =>
      merge(
        this.actions.pipe(ofType(AuthActions.Logout, AuthActions.NoSessionAfterRestore)),
        this.appIsReady$.pipe(filter(Boolean), take(1)),
      ).pipe(tap(() => this.fileSystem.clearCacheDirectory())),
    { dispatch: false },
  );

  /**
   * Flags of an employee must not carry over to whoever signs in next on the same page.
   */
  readonly onLogout$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.Logout),
        tap(() => this.featureFlags.clearEmployeeFeatureFlags()),
      ),
    { dispatch: false },
  );

  /** @param kind an `AuthErrorKind` text */
  showAuthErrorMessage(kind?: string, endsSession = false): void {
    // An unknown kind and a missing one both fall back to the general text. With `NoAccess` the
    // reason is `mobile.login.noAccessErrorMessage`.
    const reason = this.translation.instant((kind && ERROR_TEXTS[kind]) || 'mobile.login.authError');
    // If the failure also ends a session, the reason is set into a longer text, which tells the
    // user that his form was not sent.
    const message = endsSession ? this.translation.instant('mobile.session.formNotSent', { message: reason }) : reason;
    const ok = this.translation.instant('pellora.OK');
    // The shell shows the message where its own dialog is needed; the alert below is then skipped,
    // so the user doesn't get it twice.
    if (this.shellDialog.isNeededAfterSignOut) return void this.shellDialog.ask(message, ok);
    void this.alertController
      .create({ message, cssClass: 'logout-alert', buttons: [{ text: ok, role: 'cancel' }] })
      .then(alert => alert.present());
  }

  /**
   * The callers pass four booleans by position, so their order matters. The dialog opens only for
   * `false, false, false, true`: no automated run, the date reached, not shown before, and the
   * feature on.
   */
  async presentZUVRebrandWarningWelcomeModal(
    isAutomated: boolean,
    isBeforeDate: boolean,
    isShown: boolean,
    isOn: boolean,
  ): Promise<void> {
    const log = (message: string) =>
      this.logger.debug(`AuthEffects presentZUVRebrandWarningWelcomeModal(): ${message}`);
    if (!isOn) {
      return log('ZUV_POST_REBRAND_WELCOME_MODAL feature flag is false so not displaying rebrand modal');
    }
    if (isAutomated || isBeforeDate || isShown) return;
    log('Presenting ZUV Rebrand Welcome Modal');
    // Loaded only now, so users who don't get the dialog don't load its code.
    const { RebrandWelcomeComponent } = await import('./rebrand-welcome.component');
    const modal = await this.modalController.create({
      component: RebrandWelcomeComponent,
      cssClass: 'rebrand-modal',
      backdropDismiss: true,
    });
    await modal.present();
    // The dialog is marked as shown once it has been closed. If the app ends while it is open, the
    // mark is not set.
    await modal.onDidDismiss();
    log('Dismissing ZUV Rebrand Welcome Modal');
    this.store.dispatch(AuthActions.RebrandWelcomeShown());
  }

  /** The record of a user of the AuthN service is not among the values that the app restores by itself. */
  private fetchMissingTokens() {
    const { tokens } = this.state();
    // Having a value is enough, even an expired one: `restoreAuthState$` judges it afterwards and
    // signs the user out properly.
    if (!this.runningInLumeno || hasValue(tokens.accessToken)) return of(tokens);
    return this.lumenoTokens.readAuthN().pipe(
      tap(stored => {
        if (!stored) return;
        // The first requests go out as soon as the user counts as signed in.
        const response = this.tokenRenewal.responseOf(stored);
        // Dispatched before the tokens are passed on, so the store holds them when
        // `AuthStateRestored` follows. If no record is found, the store's own tokens go on, and
        // the user counts as signed out.
        this.store.dispatch(AuthActions.AuthTokensFromLumeno({ response, currentTime: Date.now() }));
      }),
      map(stored => stored ?? tokens),
    );
  }

  /**
   * Turns a renewal into exactly one success or failure action, with two exceptions that end
   * silently: there is no gateway address, or the company is cleared while the request runs, whose
   * answer would then belong to the wrong company.
   */
  private refresh(): Observable<Action> {
    const gatewayUrl = this.gatewayUrl();
    if (!gatewayUrl) return EMPTY;
    const answer = this.tokenRenewal.renew(gatewayUrl, this.state()).pipe(
      map((response): TokenResponse => {
        // An empty answer is treated like a failed request: the error reaches `catchError` below
        // and becomes `RefreshAccessTokenFailure`.
        if (!response) throw new Error('Did not receive authorization token.');
        return response;
      }),
    );
    // Taken at the start, as the loading indicator can only be wrapped around the request now. The
    // `isLogin` of the success is read later, when the answer arrives, to include a login that has
    // joined since.
    const isWaitedFor = this.isLoginWaiting;
    return (isWaitedFor ? this.appLoading.watchObservable(answer, 'AuthEffects.refreshAccessToken$') : answer).pipe(
      map(response =>
        AuthActions.RefreshAccessTokenSuccess({
          response,
          currentTime: Date.now(),
          isLogin: this.isLoginWaiting,
        }),
      ),
      catchError((error: unknown) => {
        this.logger.warn('Error in auth by refresh-token', { error });
        return of(AuthActions.RefreshAccessTokenFailure(error));
      }),
      takeUntil(this.actions.pipe(ofType(TenantActions.ClearTenant))),
    );
  }

  /**
   * Inside the shell the unlock is only reported. Outside it, the flags are loaded, and
   * `openPageAfterUnlock$` waits for them before it opens a page.
   */
  private finishUnlock(name: string): Observable<Action> {
    return this.runningInLumeno ? of(AuthActions.LumenoBiometricAuthSuccess()) : this.loadFlags(name);
  }

  /**
   * A failure comes out as an action, not as an error, so the calling effects live on.
   * `freshLoginCompleted$` tells the two apart by type and goes on only after
   * `PostLoginFeatureFlagsLoaded`; `loginFail$` handles the other.
   */
  private loadFlags(name: string) {
    return this.appLoading.watchObservable(this.featureFlags.loadPostLoginFeatureFlags(), name).pipe(
      map(() => AuthActions.PostLoginFeatureFlagsLoaded()),
      catchError((error: unknown) => of(AuthActions.PostLoginFeatureFlagsFailure(error))),
      // Neither the answer nor its failure concerns anybody who has left.
      takeUntil(this.actions.pipe(ofType(AuthActions.Logout))),
    );
  }

  /** Opens the page that the user wanted before he had to sign in; false when there is none. */
  private openWantedPage(): boolean {
    // The entry is removed only after its page has been opened. One that can't be used is left in
    // place, and `authLogout$` removes it at the next sign-out.
    const text = this.session.getItem(REDIRECT_STATE_KEY);
    if (!text) return false;
    let wanted: Partial<RedirectState> | null;
    try {
      wanted = JSON.parse(text) as Partial<RedirectState> | null;
    } catch (error) {
      this.logger.warn(`Error parsing the redirect state from "${text}"`, { error });
      return false;
    }
    // The text `null` is valid JSON and gives null, hence the `?.`. A page that has no route in
    // this app counts as no wanted page, and the caller opens the root page instead.
    if (!wanted?.component || !this.navigation.getRoute(wanted.component)) return false;
    this.navigation.setRootPage(wanted.component, { params: wanted.params });
    this.session.removeItem(REDIRECT_STATE_KEY);
    return true;
  }

  /**
   * Decides whether the refresh token outlives the sign-out, since a later unlock needs it to get
   * new tokens. Inside the shell, a missing answer or an error counts as no, so in doubt the token
   * is dropped and the user signs in by password.
   */
  private canUnlockAgain(): Observable<boolean> {
    if (!this.runningInLumeno) return of(this.state().localAuth.enrolledInLocalAuth);
    return this.lumenoCommonHelperService.getUserData<boolean>(LumenoStorageKey.LOCAL_AUTH_ENABLED).pipe(
      map(isEnabled => isEnabled === true),
      catchError(() => of(false)),
    );
  }
}
