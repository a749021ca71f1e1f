/*
 * Decides whether the unlock by fingerprint or face can be offered, and asks for the password
 * where it can't. The refresh token, the device's security and its biometrics are combined into
 * one flag that lives as long as the service; the user's own setting is added per subscription.
 * Inside the shell, the token and the setting come from data shared between web views, outside it
 * from the store. The public dialog methods differ in their text and end in one private method,
 * which uses a session storage key to keep a second dialog from opening.
 */
import { DestroyRef, Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { LoggerService, LumenoStorageKey, pageSession, runningInLumeno, type TokenEntry } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { SecureStorageService } from '@frame/storage';
import { AlertController } from '@frame/ui/overlays';
import { ShellDialogService } from '@frame/ui/shell-dialog.service';
import { Store, type Action } from '@ngrx/store';
import { LumenoCommonHelperService } from '@shell/common/client';
import {
  BehaviorSubject,
  catchError,
  combineLatest,
  concatWith,
  defer,
  distinctUntilChanged,
  from,
  map,
  of,
  type Observable,
} from 'rxjs';
import { LocalAuthMethod, SessionTiming } from './auth-constants';
import { authFeature } from './auth.slice';
import { BiometricsService } from './biometrics.service';
import { LumenoTokensService } from './lumeno-tokens.service';
import { hasValue, isExpired } from './token-entry';

/** Session storage key that is set while a password dialog is open. */
const DIALOG_FLAG = 'tov.passwordRequiredDialog';

/** Whether the user can unlock the app by fingerprint or face, and the dialogs if they need their password instead. */
@Injectable({ providedIn: 'root' })
export class LocalAuthService {
  private readonly store = inject(Store);
  private readonly logger = inject(LoggerService);
  private readonly translation = inject(TranslationService);
  private readonly alertController = inject(AlertController);
  private readonly shellDialog = inject(ShellDialogService);
  private readonly secureStorage = inject(SecureStorageService);
  private readonly biometrics = inject(BiometricsService);
  private readonly lumenoCommonHelperService = inject(LumenoCommonHelperService);
  private readonly lumenoTokens = inject(LumenoTokensService);
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly session = inject(pageSession);
  /**
   * Read at the moment a dialog is requested, so that the warning about an open form appears only
   * for a user who is still signed in.
   */
  private readonly isLoggedIn = this.store.selectSignal(authFeature.selectIsLoggedIn);

  /**
   * False until all three inputs have given a value, so the unlock isn't offered while they are
   * still being read.
   */
  private readonly available = new BehaviorSubject(false);

  constructor() {
    // The key may be left from before a reload, which has closed the dialog.
    this.session.removeItem(DIALOG_FLAG);
    // A new value of one input decides again with the latest of the others. The subject itself is
    // the subscriber, so it completes when the service is destroyed.
    combineLatest([this.refreshToken(), this.isSecureDevice(), this.biometrics.isAvailable()])
      .pipe(
        map(inputs => this.decide(...inputs)),
        takeUntilDestroyed(inject(DestroyRef)),
      )
      .subscribe(this.available);
  }

  isAvailable(): Observable<boolean> {
    return this.available.pipe(distinctUntilChanged());
  }

  /**
   * Inside the shell, `settings()` gives BIOMETRIC as the method in each case, so there the
   * enrolment decides.
   */
  canLoginWithBiometrics(): Observable<boolean> {
    return combineLatest([this.isAvailable(), this.settings()]).pipe(
      map(
        ([isAvailable, { enrolledInLocalAuth, localAuthMethod }]) =>
          isAvailable && enrolledInLocalAuth && localAuthMethod === LocalAuthMethod.BIOMETRIC,
      ),
      distinctUntilChanged(),
    );
  }

  /** Whether the user unlocks the app by fingerprint or face: the current value, and every change. */
  settings(): Observable<{ enrolledInLocalAuth: boolean; localAuthMethod: LocalAuthMethod | null }> {
    if (!this.runningInLumeno) return this.store.select(authFeature.selectLocalAuth);
    const key = LumenoStorageKey.LOCAL_AUTH_ENABLED;
    // The error is caught before `concatWith`, so a failed read counts as off and the watch still
    // follows. Only a value of exactly `true` turns the unlock on; null or another type counts as
    // off.
    return this.lumenoCommonHelperService.getUserData<boolean>(key).pipe(
      catchError(() => of(false)),
      // Not the watch alone: its first value may be old, and without an answer from the shell there would be none.
      concatWith(this.lumenoCommonHelperService.watchUserData<boolean>(key)),
      map(isEnabled => ({ enrolledInLocalAuth: isEnabled === true, localAuthMethod: LocalAuthMethod.BIOMETRIC })),
    );
  }

  /**
   * Counts whole days, rounded down: a lifetime just short of 30 days is shown as 29.
   */
  showPasswordRequiredDueToExpiredRefreshToken(tokenLifetime: number, action?: Action): void {
    const days = Math.trunc(tokenLifetime / SessionTiming.DAY);
    const message = this.translation.instant('mobile.login.refreshTokenMessage', { tokenLifetime: days });
    void this.presentPasswordRequireDialog(message, action);
  }

  showPasswordRequiredDueToRevokedRefreshToken(action?: Action): void {
    void this.presentPasswordRequireDialog(this.translation.instant('mobile.login.refreshTokenRevokedMessage'), action);
  }

  showPasswordRequiredDialog(action?: Action): void {
    void this.presentPasswordRequireDialog(this.translation.instant('mobile.login.refreshTokenFallback'), action);
  }

  /**
   * While a dialog is open, a further request is dropped together with its action. An action is
   * dispatched only after OK; cancelling or a failed alert discards it.
   */
  private async presentPasswordRequireDialog(reason: string, action?: Action): Promise<void> {
    if (this.session.getItem(DIALOG_FLAG)) return;
    // If a session ends, so does an open form.
    const message = this.isLoggedIn()
      ? this.translation.instant('mobile.session.checkForm', { message: reason })
      : reason;
    const close = () => this.session.removeItem(DIALOG_FLAG);
    // Set before the dialog opens, so that two requests at once don't open two.
    this.session.setItem(DIALOG_FLAG, 'true');
    const cancel = this.translation.instant('pellora.Cancel');
    const ok = this.translation.instant('pellora.OK');
    // The key is removed before the dispatch, so that a dialog requested in response to the action
    // can open.
    const confirm = () => {
      close();
      if (action) this.store.dispatch(action);
    };
    if (this.shellDialog.isNeededAfterSignOut) {
      return (await this.shellDialog.ask(message, ok, cancel)) ? confirm() : close();
    }
    try {
      const alert = await this.alertController.create({
        header: this.translation.instant('mobile.login.passwordRequired'),
        message,
        backdropDismiss: false,
        // Alerts without this class are closed on the way to the login page.
        cssClass: 'logout-alert',
        buttons: [
          { text: cancel, role: 'cancel', handler: close },
          { text: ok, handler: confirm },
        ],
      });
      await alert.present();
    } catch (error) {
      // Without this, the key would stay set after a failure and block later dialogs.
      close();
      this.logger.error('LocalAuth: could not ask for the password', { error });
    }
  }

  private refreshToken(): Observable<TokenEntry | null | undefined> {
    return this.runningInLumeno
      ? this.lumenoTokens.watch().pipe(map(tokens => tokens?.refreshToken))
      : this.store.select(authFeature.selectRefreshToken);
  }

  /**
   * Inside the shell, the device counts as secure without a check. Outside, a failed check counts
   * as insecure; `defer` turns even a synchronous exception into that case.
   */
  private isSecureDevice(): Observable<boolean> {
    if (this.runningInLumeno) return of(true);
    return defer(() => from(this.secureStorage.isSecureDevice())).pipe(catchError(() => of(false)));
  }

  /**
   * The first reason that fails is the one logged: an expired token on an insecure device logs the
   * expiry alone. A missing token gives false without a log entry.
   */
  private decide(refreshToken: TokenEntry | null | undefined, isSecure: boolean, hasBiometrics: boolean): boolean {
    if (!hasValue(refreshToken)) return false;
    if (isExpired(refreshToken)) {
      this.logger.info('LocalAuth: Not available, refresh token has expired.');
      return false;
    }
    if (!isSecure) {
      this.logger.info('LocalAuth: Not available, unsecure device detected.');
      return false;
    }
    if (!hasBiometrics) this.logger.info('LocalAuth: Not available, no biometrics hardware detected.');
    return hasBiometrics;
  }
}
