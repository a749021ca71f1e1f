/*
 * Turns the outcome of a sign-in or a token renewal into what the user meets next: a page, a
 * message, or the offers that follow a sign-in. A success runs as a chain of actions, each picked
 * up by the next effect: `LoginSuccess`, `FreshLoginCompleted`, then
 * `AttemptPostLoginModalSequence` once the feature flags are loaded. A re-authentication leaves
 * that chain at its first step, and in Lumeno it ends at `FreshLoginCompleted`. Failures meet in
 * one effect, which picks the text and then either goes to the login page or leaves the user where
 * they are. Decisions rest on the auth state as it is when an action arrives, after the reducers
 * have handled that action.
 */
import { Injectable, InjectionToken, inject, type Type } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import {
  AuthActions,
  LoggerService,
  NavPopToLogin,
  NavPopToRoot,
  apiBaseUrl$,
  runningInLumeno,
} from '@frame/contracts';
import { FeatureFlagsService } from '@frame/feature-flags';
import { TranslationService } from '@frame/language';
import { DialogService, WizardService } from '@frame/ui';
import { AlertController, ModalController } from '@frame/ui/overlays';
import { ShellDialogService } from '@frame/ui/shell-dialog.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { combineLatest, concatMap, filter, map, switchMap, take, tap } from 'rxjs';
import {
  AuthErrorKind,
  GatewayRefreshTokenError,
  POST_LOGIN_WIZARD,
  SessionTiming,
  SignInProblem,
} from './auth-constants';
import { failureKind } from './auth-browser-flow.effects';
import { authFeature } from './auth.slice';
import { EnterAppService } from './enter-app.service';
import { LocalAuthService } from './local-auth.service';
import { isRenewalRefused, refreshTokenErrorOf } from './refresh-token-error';
import { SessionManagementService } from './session-management.service';

/** The page that offers biometric unlock after a sign-in. Without this page, nothing is offered. */
export const localAuthEnrollmentPage = new InjectionToken<() => Promise<Type<unknown>>>('localAuthEnrollmentPage');

/**
 * Months count from zero here, so 11 is December. The value is in milliseconds at midnight UTC and
 * can be compared with `Date.now()` directly.
 */
const REBRAND_DATE = Date.UTC(2020, 11, 8);

/**
 * `Partial` makes a lookup possibly undefined, which forces the fallback in
 * `showAuthErrorMessage`. `AccountLocked`, for example, has no entry and ends in the general text.
 */
const ERROR_TEXTS: Partial<Record<string, string>> = {
  [AuthErrorKind.AccountOnHold]: 'mobile.login.accountOnHoldErrorMessage',
  [AuthErrorKind.NoAccess]: 'mobile.login.noAccessErrorMessage',
  [SignInProblem.AnotherUser]: 'mobile.login.anotherUser',
  [SignInProblem.PasswordSkipped]: 'mobile.login.refreshTokenFallback',
  [SignInProblem.StorageBlocked]: 'mobile.login.storageBlocked',
  [SignInProblem.NotStored]: 'mobile.login.notStored',
};

/**
 * What follows a sign-in, successful or not. `AuthBrowserFlowEffects` leads to it, `TokenEffects`, `UnlockEffects` and
 * `SignOutEffects` have the rest of the session.
 */
@Injectable()
export class AuthEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly logger = inject(LoggerService);
  private readonly sessionManagement = inject(SessionManagementService);
  private readonly localAuthService = inject(LocalAuthService);
  private readonly translation = inject(TranslationService);
  private readonly alertController = inject(AlertController);
  private readonly shellDialog = inject(ShellDialogService);
  private readonly modalController = inject(ModalController);
  private readonly wizardService = inject(WizardService);
  private readonly featureFlags = inject(FeatureFlagsService);
  private readonly dialogService = inject(DialogService);
  private readonly enterApp = inject(EnterAppService);
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly enrollmentPage = inject(localAuthEnrollmentPage, { optional: true });

  /**
   * Undefined until the address has been emitted for the first time, which is why `preAuthCheck$`
   * tests it.
   */
  private readonly gatewayUrl = toSignal(inject(apiBaseUrl$));
  private readonly state = this.store.selectSignal(authFeature.selectAuthState);

  /**
   * A check that comes too early or during a session is dropped, not postponed. `dispatch: false`
   * is essential: the stream passes `PreAuthCheck` on, and dispatching it again would start an
   * endless loop.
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

  readonly loginSuccess$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.LoginSuccess),
      switchMap((): Action[] => {
        this.sessionManagement.hideSessionTimedOutAlert();
        // Neither navigation nor `FreshLoginCompleted` follows here, so the user keeps their page
        // and gets no offers. `AuthManagementService` also listens for
        // `ReauthenticationAttemptCompleted` as a negative answer, but takes only the first one,
        // and `LoginSuccess` has come before it.
        if (this.state().isReauthenticating) {
          return [AuthActions.LoginSuccessFollowUp(), AuthActions.ReauthenticationAttemptCompleted()];
        }
        // Only one navigation may take place: if this call has opened a page, `NavPopToRoot` is
        // left out.
        const isPageOpen = this.enterApp.openWantedPage();
        return [
          AuthActions.LoginSuccessFollowUp(),
          AuthActions.FreshLoginCompleted(),
          ...(isPageOpen ? [] : [NavPopToRoot()]),
        ];
      }),
    ),
  );

  /** Loads what the user may see, then offers them to unlock the app by fingerprint or face from now on. */
  readonly freshLoginCompleted$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.FreshLoginCompleted),
      filter(() => !this.runningInLumeno),
      switchMap(() => this.enterApp.loadFeatureFlags('AuthEffects.freshLoginCompleted$.loadPostLoginFeatureFlags')),
      switchMap(result =>
        result.type === AuthActions.PostLoginFeatureFlagsLoaded.type
          ? [result, AuthActions.AttemptPostLoginModalSequence()]
          : [result],
      ),
    ),
  );

  readonly loginFail$ = createEffect(() =>
    this.actions.pipe(
      ofType(
        AuthActions.LoginFailure,
        AuthActions.RefreshAccessTokenFailure,
        // Not the failure of the feature flags itself: a user who is in the app already stays there with the stored ones.
        AuthActions.PostLoginFeatureFlagsFailure,
      ),
      filter(failure => !this.isOutageDuringSession(failure)),
      map(failure => {
        this.logger.info('AuthEffects: login failed', { context: failure.type });
        // Only a failed renewal is searched for a refresh token problem. With null, the other two
        // failures fall through to the last branch.
        const refused =
          failure.type === AuthActions.RefreshAccessTokenFailure.type ? refreshTokenErrorOf(failure.payload) : null;
        if (refused === GatewayRefreshTokenError.EXPIRED_REFRESH_TOKEN_ERROR) {
          this.localAuthService.showPasswordRequiredDueToExpiredRefreshToken(SessionTiming.REFRESH_TOKEN_LIFETIME);
        } else if (refused === GatewayRefreshTokenError.INVALID_REFRESH_TOKEN_ERROR) {
          this.localAuthService.showPasswordRequiredDueToRevokedRefreshToken();
        } else if (refused) {
          this.localAuthService.showPasswordRequiredDialog();
        } else {
          // Outages during a session have been filtered out above, so a signed-in user whose
          // renewal fails gets here only if it was refused. Their message then gets the additional
          // text for a session that ends.
          const endsSession = failure.type === AuthActions.RefreshAccessTokenFailure.type && this.state().isLoggedIn;
          // The payload may be absent, and destructuring undefined would throw. The message serves
          // only as a key for `ERROR_TEXTS` and isn't shown itself.
          const { message } = (failure.payload ?? {}) as { message?: string };
          this.showAuthErrorMessage(failureKind(failure.payload) ?? message, endsSession);
        }
        // After a failed re-authentication the user stays signed in, on the same page.
        const isReauthentication = failure.type === AuthActions.LoginFailure.type && this.state().isReauthenticating;
        // `AuthManagementService` doesn't listen for `LoginFailure`. Without
        // `ReauthenticationAttemptCompleted` it would keep waiting, and its pending task would
        // never be cleared.
        return isReauthentication ? AuthActions.ReauthenticationAttemptCompleted() : NavPopToLogin();
      }),
    ),
  );

  /**
   * Shows the message without navigating. During a re-authentication, `AuthManagementService`
   * reacts to the same action and ends the attempt.
   */
  readonly browserSignInFailure$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.BrowserSignInFailure),
        tap(({ payload }) => this.showAuthErrorMessage(payload.message)),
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

  /**
   * `combineLatest` waits until all three sources have answered, and `take(1)` keeps a later
   * change of a flag from starting the sequence again.
   */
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
          const { localAuth, rebrandWelcomeShown } = this.state();
          const offerWelcome = () =>
            void this.presentZUVRebrandWarningWelcomeModal(
              isAutomated,
              Date.now() < REBRAND_DATE,
              rebrandWelcomeShown,
              isWelcomeOn,
            );
          // Either choice counts, so a user who has skipped the enrolment isn't asked again.
          const hasChosen = localAuth.enrolledInLocalAuth || localAuth.skippedLocalAuthEnrollment;
          // The page is loaded only if it will be offered. Without a provider the injected value
          // is null, and the result is undefined.
          const component = isAvailable && !hasChosen ? await this.enrollmentPage?.() : undefined;
          // The welcome follows at once if there is no enrolment page, otherwise through
          // `afterAll`, so that the two don't compete for the screen.
          if (!component) offerWelcome();
          const steps = component ? [{ component, step: 1, callbacks: { afterAll: offerWelcome } }] : [];
          await this.wizardService.present(POST_LOGIN_WIZARD, steps);
        }),
      ),
    { dispatch: false },
  );

  /** The user stays on the page, where the request that needed a new token fails. */
  private isOutageDuringSession({ type, payload }: { type: string; payload?: unknown }): boolean {
    return type === AuthActions.RefreshAccessTokenFailure.type && this.state().isLoggedIn && !isRenewalRefused(payload);
  }

  /** @param kind an `AuthErrorKind` or `SignInProblem`; others have the general message */
  showAuthErrorMessage(kind?: string, endsSession = false): void {
    const reason = this.translation.instant((kind && ERROR_TEXTS[kind]) || 'mobile.login.authError');
    const message = endsSession ? this.translation.instant('mobile.session.checkForm', { message: reason }) : reason;
    const ok = this.translation.instant('pellora.OK');
    // Returns early so that the message appears in one place only, the shell's dialog or the
    // page's alert.
    if (this.shellDialog.isNeededAfterSignOut) return void this.shellDialog.ask(message, ok);
    void this.alertController
      .create({ message, cssClass: 'logout-alert', buttons: [{ text: ok, role: 'cancel' }] })
      .then(alert => alert.present());
  }

  /**
   * Resolves once the modal is closed, or at once if it isn't due. The flag, the date and the
   * earlier showing must all allow it, and automated runs never see it.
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
    // Imported on demand, so the component's code is loaded only for users who get to see it.
    const { RebrandWelcomeComponent } = await import('./rebrand-welcome.component');
    const modal = await this.modalController.create({
      component: RebrandWelcomeComponent,
      cssClass: 'rebrand-modal',
      backdropDismiss: true,
    });
    await modal.present();
    await modal.onDidDismiss();
    log('Dismissing ZUV Rebrand Welcome Modal');
    // Comes after the dismissal, so a user who quits the app with the modal open isn't reported as
    // having seen it.
    this.store.dispatch(AuthActions.RebrandWelcomeShown());
  }
}
