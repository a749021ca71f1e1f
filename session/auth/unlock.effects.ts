/*
 * Checks the user's fingerprint or face, then decides by the tokens in the store whether the app
 * opens at once or after a refresh. The result of the check is itself an action: a failure may
 * lead to a message about a lock-out, while a success goes to `finishUnlock`, either directly or
 * by way of `RefreshAccessToken` and its success. Outside the shell, another effect meanwhile
 * waits for the feature flags before it opens a page. Turning the feature on is a separate path
 * with its own check and a toast at the end.
 */
import { Injectable, inject } from '@angular/core';
import { AuthActions, LoggerService, NavPopToRoot, ShowToast, ToastType, runningInLumeno } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { DialogService, WizardService } from '@frame/ui';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { exhaustMap, filter, first, map, of, switchMap, take, takeUntil, tap, type Observable } from 'rxjs';
import { POST_LOGIN_WIZARD } from './auth-constants';
import { authFeature } from './auth.slice';
import { BiometricTypes, BiometricsService } from './biometrics.service';
import { EnterAppService } from './enter-app.service';
import { SessionManagementService } from './session-management.service';
import { isUsable } from './token-entry';

/** Unlocks the app by fingerprint or face instead of the password, and turns this on. */
@Injectable()
export class UnlockEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly logger = inject(LoggerService);
  private readonly biometricsService = inject(BiometricsService);
  private readonly sessionManagement = inject(SessionManagementService);
  private readonly translation = inject(TranslationService);
  private readonly dialogService = inject(DialogService);
  private readonly wizardService = inject(WizardService);
  private readonly enterApp = inject(EnterAppService);
  private readonly runningInLumeno = inject(runningInLumeno);

  /**
   * Read when an action arrives, so the decision rests on the tokens of that moment.
   */
  private readonly state = this.store.selectSignal(authFeature.selectAuthState);

  readonly loginWithBiometricsClicked$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.LoginWithBiometricsClicked),
      map(() => AuthActions.LocalAuthByBiometric()),
    ),
  );

  /**
   * `exhaustMap` ignores further requests while a prompt is open. `take(1)` is needed with it: if
   * the type's stream stayed open, later attempts would be blocked. With type `NONE` the attempt
   * ends without a result action.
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
            // Anything but a literal `true` counts as a failure. The type goes along because the
            // lock-out message depends on it.
            return success === true
              ? AuthActions.LocalAuthByBiometricSuccess()
              : AuthActions.LocalAuthByBiometricFailure({ biometricType });
          }),
        ),
      ),
    ),
  );

  /**
   * A failed attempt alone shows nothing. The type is asked for again, and only if it is now
   * `NONE`, although Face ID or Touch ID was offered a moment ago, does the message appear.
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
              // Named after the type that failed, since the fresh answer is `NONE` here.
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

  readonly localAuthByBiometricSuccess$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.LocalAuthByBiometricSuccess),
      switchMap((): Observable<Action> => {
        // Before the branches, so that the alert also goes away while a refresh is still running.
        this.sessionManagement.hideSessionTimedOutAlert();
        const { accessToken, idToken } = this.state().tokens;
        // After a sign-out there is no access token.
        if (!isUsable(accessToken)) {
          this.logger.info('localAuthByBiometricSuccess$: accessToken is expired, calling refresh access token.');
          // `isLogin` is what resumes the unlock: `TokenEffects` copies it into
          // `RefreshAccessTokenSuccess`, where `loginByRefreshTokenSuccess$` looks for it.
          return of(AuthActions.RefreshAccessToken({ isLogin: true }));
        }
        // Checked separately, as the two tokens can expire at different times: an access token
        // with ten minutes left doesn't help if the id token ran out a minute ago.
        if (!isUsable(idToken)) {
          this.logger.info('localAuthByBiometricSuccess$: idToken is expired, calling refresh access token');
          return of(AuthActions.RefreshAccessToken({ isLogin: true }));
        }
        this.logger.info('localAuthByBiometricSuccess$: accessToken and idToken are still valid.');
        return this.finishUnlock('AuthEffects.localAuthByBiometricSuccess$.loadPostLoginFeatureFlags');
      }),
    ),
  );

  /**
   * Refreshes in the background carry no `isLogin` and must not unlock anything. If one is already
   * running when the user unlocks, `TokenEffects` marks its result as a login, so the unlock still
   * finishes here without a second request.
   */
  readonly loginByRefreshTokenSuccess$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.RefreshAccessTokenSuccess),
      filter(({ payload }) => payload.isLogin),
      switchMap(() => this.finishUnlock('AuthEffects.loginByRefreshTokenSuccess$.loadPostLoginFeatureFlags')),
    ),
  );

  /** Inside the shell, the sign-in app opens the first page. */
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
      filter(() => !this.enterApp.openWantedPage()),
      map(() => NavPopToRoot()),
    ),
  );

  /**
   * The user must pass the check once before it can replace the password. Further requests are
   * ignored while the prompt is open.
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
   * Holds the toast back until the wizard is no longer presented. If it isn't open, the message
   * follows at once.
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

  /**
   * Both ways to unlock end here, with valid tokens in the store. Inside the shell, one action
   * reports the success and `name` isn't used. Outside it, the feature flags are loaded, and
   * `openPageAfterUnlock$` waits for `PostLoginFeatureFlagsLoaded` before it opens a page.
   */
  private finishUnlock(name: string): Observable<Action> {
    return this.runningInLumeno ? of(AuthActions.LumenoBiometricAuthSuccess()) : this.enterApp.loadFeatureFlags(name);
  }
}
