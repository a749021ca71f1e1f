/*
 * Detects which biometric check the device offers and asks the user to pass it, through the
 * matching plug-in or, when mocked, through an alert. Detection starts with the first subscriber
 * and runs again after a `LocalAuthByBiometricFailure`; the queries and `verify` share its
 * results. Failures come back from `verify` as results, with plug-in codes reduced to
 * `BiometricErrors`. When Android can't use its stored key, the enrolment is withdrawn before the
 * key is deleted.
 */
import { Injectable, inject } from '@angular/core';
import {
  AuthActions,
  LoggerService,
  LumenoStorageKey,
  environment,
  pageWindow,
  runningInLumeno,
} from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { LanguageService, TranslationService } from '@frame/language';
import { AlertController } from '@frame/ui/overlays';
import { Platform } from '@ionic/angular/platform';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import type { PhoneWindow } from '@plugins/phone-plugins';
import { LumenoCommonHelperService } from '@shell/common/client';
import { filter, firstValueFrom, map, shareReplay, startWith, switchMap, type Observable } from 'rxjs';

export enum BiometricTypes {
  /** Simulated, for development. */
  MOCK = 'MOCK',
  TOUCH_ID = 'TOUCH_ID',
  FACE_ID = 'FACE_ID',
  ANDROID_FINGERPRINT = 'ANDROID_FINGERPRINT',
  /**
   * Stands for every case without a usable check: a browser, an unsupported device, missing
   * hardware, no enrolled finger, or a detection that failed.
   */
  NONE = 'NONE',
}

export enum BiometricErrors {
  /** By the user or the system. */
  FINGERPRINT_CANCELLED = 'FINGERPRINT_CANCELLED',
  /** The biometric did not match. */
  FINGERPRINT_FAILED = 'FINGERPRINT_FAILED',
  /** On iOS: unavailable or locked out. */
  TOUCHID_NOT_AVAILABLE = 'TOUCHID_NOT_AVAILABLE',
  /**
   * The fallback for reasons that `normalizeRawError` has no case for.
   */
  FINGERPRINT_ERROR = 'FINGERPRINT_ERROR',
}

interface BiometricVerification {
  /** `NONE` if no verification was started. */
  biometricType: BiometricTypes;
  success: boolean;
  /** One of `BiometricErrors` after a failed verification, the original error if none was started. */
  error?: unknown;
}

/** The phone stores the key that a fingerprint unlocks under this id. */
const FINGERPRINT_CLIENT_ID = 'tovira-sign-in';

/**
 * `NONE` has no entry, so `getSuccessMessage` emits nothing for it and goes on waiting for a
 * usable type.
 */
const SUCCESS_MESSAGES: Partial<Record<BiometricTypes, string>> = {
  [BiometricTypes.MOCK]: 'mobile.authentication.successIOS',
  [BiometricTypes.TOUCH_ID]: 'mobile.authentication.successIOS',
  [BiometricTypes.FACE_ID]: 'mobile.authentication.successIOS.faceid',
  [BiometricTypes.ANDROID_FINGERPRINT]: 'mobile.authentication.successAndroid',
};

/** Finds out whether the phone has a fingerprint or face check, and runs it. */
@Injectable({ providedIn: 'root' })
export class BiometricsService {
  private readonly platform = inject(Platform);
  private readonly device = inject(DeviceDetailsService);
  private readonly environment = inject(environment);
  private readonly logger = inject(LoggerService);
  private readonly translation = inject(TranslationService);
  private readonly language = inject(LanguageService);
  private readonly alertController = inject(AlertController);
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly lumenoCommonHelperService = inject(LumenoCommonHelperService);
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly page = inject<Window & PhoneWindow>(pageWindow);

  /** Replays all results, oldest first: `take(1)` gives the first one found, the last value is the current one. */
  private readonly biometricType$ = this.detectBiometricType().pipe(shareReplay({ refCount: false }));

  isAvailable(): Observable<boolean> {
    return this.getBiometricType().pipe(map(type => type !== BiometricTypes.NONE));
  }

  /** @param refresh true: asks the phone again instead of using its last answer */
  getBiometricType(refresh = false): Observable<BiometricTypes> {
    // A refreshed detection is a stream of its own. Its result doesn't enter the shared replay, so
    // other callers won't see it. Both streams stay open for later failures, so a caller who wants
    // a single answer has to take just one.
    return refresh ? this.detectBiometricType() : this.biometricType$;
  }

  /** The message after the user has turned on the fingerprint or face check. */
  getSuccessMessage(): Observable<string> {
    return this.getBiometricType().pipe(
      map(type => SUCCESS_MESSAGES[type]),
      filter(key => key !== undefined),
      switchMap(key => this.translation.get(key)),
    );
  }

  /** Asks the user for their fingerprint or face. Never rejects. Only `success: true` means that it was the user's. */
  async verify(message: string): Promise<BiometricVerification> {
    try {
      // Subscribing starts the detection if nobody has asked for the type before, so the first
      // call may wait here for the phone.
      const type = await firstValueFrom(this.biometricType$);
      switch (type) {
        case BiometricTypes.MOCK:
          // The `await` in these returns matters: without it, a rejection would bypass the `catch`
          // below and reach the caller.
          return await this.verifyMock(message);
        case BiometricTypes.ANDROID_FINGERPRINT:
          return await this.verifyAndroid(message);
        case BiometricTypes.FACE_ID:
        case BiometricTypes.TOUCH_ID:
          return await this.verifyIos(message, type);
        default:
          // Ends in the `catch` below, which returns this text unchanged as `error`, with the type
          // `NONE`.
          throw this.device.isCordova() ? 'Unsupported device.' : 'Biometrics unavailable on browser.';
      }
    } catch (error) {
      this.logger.info(`BiometricsService: Failed biometric verification :: ${reasonText(error)}`);
      return { biometricType: BiometricTypes.NONE, success: false, error };
    }
  }

  /**
   * Turns the unlocking by fingerprint or face off, until the user accepts the offer again. If they are signed out, also
   * deletes the refresh token that was kept for the next unlock: only the password is left.
   */
  withdrawEnrollment(): void {
    // The enrolment is kept in Lumeno's user data there and in the store elsewhere, so each needs
    // its own way to turn it off.
    if (this.runningInLumeno) {
      this.lumenoCommonHelperService.setUserData({ key: LumenoStorageKey.LOCAL_AUTH_ENABLED, value: false });
    } else {
      this.store.dispatch(AuthActions.ClearLocalAuthEnrollment());
    }
    this.store.dispatch(AuthActions.DiscardAuthTokens({ keepRefreshToken: false }));
  }

  private detectBiometricType(): Observable<BiometricTypes> {
    // `startWith` triggers the first detection without waiting for a failure. If another failure
    // arrives while a detection is running, `switchMap` drops the running one, so an older answer
    // can't come after a newer one.
    return this.actions.pipe(
      ofType(AuthActions.LocalAuthByBiometricFailure),
      startWith(null),
      switchMap(() => this.determineBiometricType()),
    );
  }

  private async determineBiometricType(): Promise<BiometricTypes> {
    try {
      // Cordova plug-ins can't be used before the platform is ready.
      await this.platform.ready();
      // Comes before the device checks, so that the mock also works in a desktop browser.
      if (this.environment.mockBiometrics) {
        this.logger.debug('BiometricsService: Mocking biometrics, forcing isAvailable() to true.');
        return BiometricTypes.MOCK;
      }
      if (!this.device.isCordova()) return BiometricTypes.NONE;
      if (this.device.isAndroid()) {
        return (await this.isAndroidBiometricsAvailable()) ? BiometricTypes.ANDROID_FINGERPRINT : BiometricTypes.NONE;
      }
      if (this.device.isIOS()) return await this.determineIosType();
      this.logger.warn('BiometricsService: Unsupported device.');
    } catch (error) {
      this.logger.warn(`BiometricsService: Uncaught exception in determineBiometricType() :: ${reasonText(error)}`);
    }
    // Reached by unsupported devices and after a caught error. As detection doesn't reject, the
    // shared stream survives and can detect again later.
    return BiometricTypes.NONE;
  }

  private async determineIosType(): Promise<BiometricTypes> {
    try {
      // If the plug-in is missing, the getter throws inside the promise's callback. This rejects
      // the promise, so it ends as `NONE` like a refusal by the plug-in.
      const kind = await new Promise<string>((found, failed) => this.touchId.isAvailable(found, failed));
      // Any answer other than 'face' counts as Touch ID, even one that isn't known here.
      return kind === 'face' ? BiometricTypes.FACE_ID : BiometricTypes.TOUCH_ID;
    } catch (error) {
      this.logger.info(`BiometricsService: TouchID/FaceID not available on this iOS device :: ${reasonText(error)}`);
      return BiometricTypes.NONE;
    }
  }

  private async isAndroidBiometricsAvailable(): Promise<boolean> {
    try {
      // The type argument is derived from the plug-in: the first parameter of `isAvailable` is the
      // success callback, and the first parameter of that callback is the result.
      const { isAvailable, isHardwareDetected, hasEnrolledFingerprints } = await new Promise<
        Parameters<Parameters<typeof this.fingerprint.isAvailable>[0]>[0]
      >((found, failed) => this.fingerprint.isAvailable(found, failed));
      // Each unmet condition gets its own log line, so one detection can write up to three.
      if (!isAvailable) this.logger.info('BiometricsService: Android fingerprint is not available.');
      if (!isHardwareDetected) this.logger.info('BiometricsService: Android fingerprint hardware was not detected.');
      if (!hasEnrolledFingerprints) {
        this.logger.info('BiometricsService: Android fingerprint has no enrolled fingerprints.');
      }
      // All three must hold: a phone with a working sensor but no enrolled finger gives false.
      return isAvailable && isHardwareDetected && hasEnrolledFingerprints;
    } catch (error) {
      this.logger.info(`BiometricsService: Android fingerprint caught an error :: ${reasonText(error)}`);
      return false;
    }
  }

  private async verifyMock(message: string): Promise<BiometricVerification> {
    const alert = await this.alertController.create({
      header: 'Mock Biometric Challenge',
      message,
      buttons: [
        { text: 'Cancel', role: 'cancel' },
        { text: 'Invalid Finger', role: 'invalid' },
        { text: 'Valid Finger', role: 'valid' },
      ],
    });
    await alert.present();
    const { role } = await alert.onDidDismiss();
    const biometricType = BiometricTypes.MOCK;
    if (role === 'valid') return { biometricType, success: true };
    // Any way of closing the alert other than its two finger buttons counts as cancelled.
    const error = role === 'invalid' ? BiometricErrors.FINGERPRINT_FAILED : BiometricErrors.FINGERPRINT_CANCELLED;
    return { biometricType, success: false, error };
  }

  private async verifyAndroid(message: string): Promise<BiometricVerification> {
    const biometricType = BiometricTypes.ANDROID_FINGERPRINT;
    // Read outside the `try`, so a missing plug-in reaches the `catch` in `verify` and is reported
    // as `NONE`, since no check was started.
    const plugin = this.fingerprint;
    try {
      // What the plug-in passes to `verified` isn't used. The outcome is which of the two
      // callbacks it calls.
      await new Promise((verified, failed) =>
        plugin.encrypt(
          {
            clientId: FINGERPRINT_CLIENT_ID,
            disableBackup: true,
            dialogMessage: message,
            locale: this.language.getCurrentLanguage(),
          },
          verified,
          failed,
        ),
      );
      return { biometricType, success: true };
    } catch (reason) {
      this.logger.info(`BiometricsService: Could not verify fingerprint on Android :: ${reasonText(reason)}`);
      // Compares with the plug-in's own constant if it has one, otherwise with the plain name. The
      // `await` holds the result back until the attempt to delete the key has ended.
      if (reason === (plugin.errors?.INIT_CIPHER_FAILED ?? 'INIT_CIPHER_FAILED')) await this.clearFingerprint();
      // A failed cipher has no case of its own there, so 'INIT_CIPHER_FAILED' comes back as
      // `FINGERPRINT_ERROR`.
      return { biometricType, success: false, error: this.normalizeRawError(reason) };
    }
  }

  /** Deletes the stored key, which can't be used after the phone's fingerprints have changed. */
  private async clearFingerprint(): Promise<void> {
    this.logger.warn('BiometricsService: caught INIT_CIPHER_FAILED, clearing fingerprint.');
    // Done before the deletion, so that unlocking is already being turned off if the key can't be
    // deleted.
    this.withdrawEnrollment();
    // `finished` serves as both callbacks, so a failed deletion also resolves and the failed
    // verification can still be returned.
    await new Promise(finished =>
      this.fingerprint.delete({ clientId: FINGERPRINT_CLIENT_ID, username: null }, finished, finished),
    );
  }

  private async verifyIos(message: string, biometricType: BiometricTypes): Promise<BiometricVerification> {
    try {
      await new Promise<void>((verified, failed) =>
        this.touchId.verifyFingerprintWithCustomPasswordFallbackAndEnterPasswordLabel(
          message || ' ',
          '',
          verified,
          failed,
        ),
      );
      return { biometricType, success: true };
    } catch (reason) {
      this.logger.info(`BiometricsService: Could not verify fingerprint on iOS :: ${reasonText(reason)}`);
      return { biometricType, success: false, error: this.normalizeRawError(reason) };
    }
  }

  /**
   * Reduces the codes of both plug-ins to one set. `switch` compares strictly: the number -1 gives
   * `FINGERPRINT_FAILED`, while the text '-1' matches no case and gives `FINGERPRINT_ERROR`.
   */
  private normalizeRawError(reason: unknown): BiometricErrors {
    // Doesn't use the `fingerprint` getter, which would throw on iOS for lack of the Android
    // plug-in. Without that plug-in, the names after `??` serve as the cases.
    const android = this.page.FingerprintAuth?.errors;
    switch (reason) {
      case -2:
      case -128:
      case -4:
      case android?.FINGERPRINT_CANCELLED ?? 'FINGERPRINT_CANCELLED':
        return BiometricErrors.FINGERPRINT_CANCELLED;
      case -1:
      case android?.FINGERPRINT_ERROR ?? 'FINGERPRINT_ERROR':
        return BiometricErrors.FINGERPRINT_FAILED;
      case -8:
      case -6:
        return BiometricErrors.TOUCHID_NOT_AVAILABLE;
      default:
        return BiometricErrors.FINGERPRINT_ERROR;
    }
  }

  /**
   * Looked up at each use, because Cordova adds plug-ins to the window only while the app starts.
   * Throws instead of returning undefined, and the callers' `catch` turns that into a result.
   */
  private get touchId() {
    const plugin = this.page.plugins?.touchid;
    if (!plugin) throw new Error('The phone has no Touch ID plug-in.');
    return plugin;
  }

  private get fingerprint() {
    const plugin = this.page.FingerprintAuth;
    if (!plugin) throw new Error('The phone has no fingerprint plug-in.');
    return plugin;
  }
}

/** The JSON of an error is empty, so use its message. */
const reasonText = (reason: unknown) => JSON.stringify(reason instanceof Error ? reason.message : reason);
