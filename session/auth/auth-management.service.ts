import { Injectable, inject } from '@angular/core';
import { AuthActions, pageWindow } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { firstValueFrom, map, merge, take } from 'rxjs';
import { SessionTiming } from './auth-constants';
import { BiometricErrors, BiometricsService } from './biometrics.service';
import { LocalAuthService } from './local-auth.service';
import { ReauthenticationWindow } from './reauthentication-window.service';

const DEFAULT_SECONDS = SessionTiming.HIGH_RISK_AUTHENTICATION / SessionTiming.SECOND;

/** After how long users must confirm their identity again for sensitive data. */
@Injectable({ providedIn: 'root' })
export class HighRiskFeatureConfigurationService {
  highRiskTimeToAuthRequiredInSeconds = DEFAULT_SECONDS;

  reset(): void {
    this.highRiskTimeToAuthRequiredInSeconds = DEFAULT_SECONDS;
  }
}

/** Runs sensitive tasks only after the user has confirmed their identity. */
@Injectable({ providedIn: 'root' })
export class AuthManagementService {
  private readonly page = inject(pageWindow);
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly configuration = inject(HighRiskFeatureConfigurationService);
  private readonly localAuthService = inject(LocalAuthService);
  private readonly biometrics = inject(BiometricsService);
  private readonly translation = inject(TranslationService);
  private readonly dialogs = inject(DialogService);
  private readonly window = inject(ReauthenticationWindow);

  private authenticatedAt: number | null = null;
  /** What runs once the user has confirmed their identity. */
  private task?: () => void;

  constructor() {
    this.actions.pipe(ofType(AuthActions.Logout)).subscribe(() => (this.authenticatedAt = null));
  }

  /** Whether the user has just confirmed their identity, so that sensitive tasks run without a question. */
  hasConfirmedIdentity(): boolean {
    const validFor = this.configuration.highRiskTimeToAuthRequiredInSeconds * SessionTiming.SECOND;
    const age = Date.now() - (this.authenticatedAt ?? -Infinity);
    // Negative if the clock has been set back since.
    return age >= 0 && age < validFor;
  }

  /**
   * Runs the task once the user has confirmed their identity, otherwise never. If the user asks for another one in the
   * meantime, only that one runs.
   *
   * @param isExpected whether the page has already told the user that they must confirm their identity. If so, call this
   *   while the tap is handled: in a browser it opens a window.
   */
  performHighRiskTask(task: () => void, isExpected = false): void {
    if (this.hasConfirmedIdentity()) return task();
    const isAsking = !!this.task;
    this.task = task;
    if (isAsking) return this.window.bringToFront();
    if (isExpected) this.window.reserve();
    void this.runAfterSignIn(isExpected);
  }

  private async runAfterSignIn(isExpected: boolean): Promise<void> {
    let task: (() => void) | undefined;
    try {
      if (!(await this.authenticate(isExpected))) return;
      this.authenticatedAt = Date.now();
      task = this.task;
    } finally {
      this.task = undefined;
      this.window.close();
    }
    task?.();
  }

  private async authenticate(isExpected: boolean): Promise<boolean> {
    this.store.dispatch(AuthActions.UserInitiateReauthentication());
    if (await firstValueFrom(this.localAuthService.canLoginWithBiometrics())) {
      const { success, error } = await this.biometrics.verify(this.translation.instant('mobile.reauth.confirmNow'));
      if (success === true || error !== BiometricErrors.TOUCHID_NOT_AVAILABLE) {
        this.store.dispatch(AuthActions.ReauthenticationAttemptCompleted());
        return success === true;
      }
    }
    const question = {
      header: 'mobile.reauth.confirmNow',
      confirm: 'pellora.Continue',
      onConfirm: () => this.window.reserve(),
    };
    if (!isExpected && !(await this.dialogs.confirm(question))) {
      this.store.dispatch(AuthActions.ReauthenticationAttemptCompleted());
      return false;
    }
    const outcome = firstValueFrom(
      merge(
        this.actions.pipe(
          ofType(AuthActions.LoginSuccess),
          map(() => true),
        ),
        this.actions.pipe(
          ofType(
            AuthActions.IdentityBrowserClosed,
            AuthActions.BrowserSignInFailure,
            AuthActions.ReauthenticationAttemptCompleted,
            AuthActions.Logout,
          ),
          map(() => false),
        ),
      ).pipe(take(1)),
    );
    // Without a connection, the sign-in page would stay empty. The failure tells the user why.
    const isOnline = this.page.navigator.onLine;
    this.store.dispatch(
      isOnline ? AuthActions.ReauthenticationBrowserSignIn() : AuthActions.BrowserSignInFailure({ message: 'offline' }),
    );
    const isUser = await outcome;
    if (!isUser) this.store.dispatch(AuthActions.ReauthenticationAttemptCompleted());
    return isUser;
  }
}
