/*
 * Keeps a switch in step with the stored enrolment for biometric sign-in and carries out the
 * user's changes to it. Inside Lumeno the state lives in the shell's user data, elsewhere in the
 * auth service and the store. Switching on opens the enrolment page, and the result is read back
 * afterwards; switching off only records the choice.
 */
import { Injectable, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { AuthActions, LumenoStorageKey, runningInLumeno } from '@frame/contracts';
import { ModalController } from '@frame/ui/overlays';
import { TitleService } from '@frame/ui/title.service';
import { Store } from '@ngrx/store';
import { AuthDataService } from '@session/auth/auth-data.service';
import { localAuthEnrollmentPage } from '@session/auth/auth.effects';
import { BiometricTypes, BiometricsService } from '@session/auth/biometrics.service';
import { LumenoCommonHelperService } from '@shell/common/client';
import { defer, firstValueFrom, map, type Observable } from 'rxjs';

/** Gives the shell time to store a value before the enrolment page reads it, in ms. */
const ENROLLMENT_DELAY = 280;

const BIOMETRIC_LABELS: Partial<Record<BiometricTypes, string>> = {
  [BiometricTypes.FACE_ID]: 'mobile.authentication.faceId',
  [BiometricTypes.ANDROID_FINGERPRINT]: 'mobile.authentication.fingerprint',
};

/** The switch for signing in with face or fingerprint. Provided by the settings page. */
@Injectable()
export class BiometricSettingService {
  private readonly store = inject(Store);
  private readonly auth = inject(AuthDataService);
  private readonly shellData = inject(LumenoCommonHelperService);
  private readonly modalController = inject(ModalController);
  private readonly titleService = inject(TitleService);
  private readonly loadEnrollmentPage = inject(localAuthEnrollmentPage);
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly type = toSignal(inject(BiometricsService).getBiometricType(), { initialValue: BiometricTypes.NONE });
  /**
   * defer picks the source anew for each subscription, so the constructor's lasting subscription
   * and the single reads in the methods share one definition. map(Boolean) turns a value that was
   * never stored into false.
   */
  private readonly isEnrolledInBiometricAuth$: Observable<boolean> = defer(() =>
    this.runningInLumeno
      ? this.shellData.watchUserData<boolean>(LumenoStorageKey.LOCAL_AUTH_ENABLED).pipe(map(Boolean))
      : this.auth.getIsEnrolledInLocalAuth(),
  );

  readonly isAvailable = computed(() => this.type() !== BiometricTypes.NONE);
  /**
   * Types without an entry in the labels, including NONE, fall back to the Touch ID text, so check
   * isAvailable before showing the title.
   */
  readonly titleKey = computed(() => BIOMETRIC_LABELS[this.type()] ?? 'mobile.authentication.touchId');
  readonly isEnabled = signal(false);

  constructor() {
    this.isEnrolledInBiometricAuth$.pipe(takeUntilDestroyed()).subscribe(isEnrolled => this.isEnabled.set(isEnrolled));
  }

  async switchTo(checked: boolean): Promise<void> {
    // Set before the first await, so the signal matches the user's tap while the stored value is
    // being read.
    this.isEnabled.set(checked);
    // Ends here if the stored state already agrees, so a repeated call neither opens the enrolment
    // page nor writes anything.
    if (checked === (await firstValueFrom(this.isEnrolledInBiometricAuth$))) return;
    if (checked) {
      if (this.runningInLumeno) {
        // Withdraws an earlier refusal before the enrolment page opens; switching off sets the
        // same key to true.
        this.shellData.setUserData({ key: LumenoStorageKey.LOCAL_AUTH_SKIPPED, value: false });
        await new Promise(resolve => setTimeout(resolve, ENROLLMENT_DELAY));
      }
      await this.presentLocalAuthEnrollmentPage();
    } else if (this.runningInLumeno) {
      // Both keys are written: the first ends the enrolment that isEnabled follows, the second
      // records that the user declined.
      this.shellData.setUserData({ key: LumenoStorageKey.LOCAL_AUTH_ENABLED, value: false });
      this.shellData.setUserData({ key: LumenoStorageKey.LOCAL_AUTH_SKIPPED, value: true });
    } else {
      this.store.dispatch(AuthActions.SkipBiometricEnrollment());
    }
  }

  private async presentLocalAuthEnrollmentPage(): Promise<void> {
    // The page's component is loaded only at this point, and a tap on the backdrop can't close the
    // modal.
    const modal = await this.modalController.create({
      component: await this.loadEnrollmentPage(),
      backdropDismiss: false,
      animated: false,
    });
    await modal.present();
    this.titleService.setTitleByKey('mobile.authentication.touchId');
    // Waits until the modal has closed; otherwise the settings title would return and the
    // enrolment be read while the user is still deciding.
    await modal.onDidDismiss();
    this.titleService.setTitleByKey('pellora.Settings');
    // The user may leave without enrolling. The switch was set to true at the start, so a stored
    // false has to turn it back here.
    this.isEnabled.set(await firstValueFrom(this.isEnrolledInBiometricAuth$));
  }
}
