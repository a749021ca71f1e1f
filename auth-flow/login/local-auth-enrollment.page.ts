/*
 * Offers biometric unlock and closes the page once a choice is on record. On init it picks the
 * texts for the device's biometric type and starts to listen for the choice. The methods for
 * enabling and skipping don't close the page: they dispatch an action or write user data, and the
 * page closes when that choice comes back through the store, the action stream or the watched
 * data. Both methods and the listener branch on runningInLumeno, and must keep doing so in the
 * same way, or a choice would be written where nobody listens.
 */
import { Component, DestroyRef, Input, inject, signal, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ZuvButton } from '@bindings/generated/elements';
import { AuthActions, LumenoStorageKey, runningInLumeno } from '@frame/contracts';
import { TranslatePipe, TranslationService } from '@frame/language';
import { ModalController } from '@frame/ui/overlays';
import { IonContent } from '@ionic/angular/ion-content';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { AuthDataService, BiometricTypes, BiometricsService } from '@session/auth';
import { BiometricsIconComponent } from '@session/auth/biometrics-icon.component';
import { LumenoCommonHelperService } from '@shell/common/client';
import { filter, merge, skip, take, type Observable } from 'rxjs';

interface Texts {
  title: string;
  heading: string;
  description: string;
  reminder: string;
  later: string;
}

const TOUCH_ID: Texts = {
  title: 'mobile.authentication.touchId',
  heading: 'mobile.authentication.signIn',
  description: 'mobile.authentication.saveTime',
  reminder: 'mobile.authentication.reminderContent',
  later: 'mobile.authentication.settingInstruction',
};
/**
 * A type without an entry yields undefined, which leaves the page without texts.
 */
const TEXTS: Partial<Record<BiometricTypes, Texts>> = {
  [BiometricTypes.MOCK]: TOUCH_ID,
  [BiometricTypes.TOUCH_ID]: TOUCH_ID,
  [BiometricTypes.FACE_ID]: {
    title: 'mobile.authentication.faceId',
    heading: 'mobile.authentication.signInFaceId',
    description: 'mobile.authentication.saveTimeFaceId',
    reminder: '',
    later: 'mobile.authentication.settingInstruction.faceid',
  },
  [BiometricTypes.ANDROID_FINGERPRINT]: {
    title: 'mobile.authentication.fingerprint',
    heading: 'mobile.authentication.signInAndroid',
    description: 'mobile.authentication.saveTimeAndroid',
    reminder: 'mobile.authentication.reminderContent',
    later: 'mobile.authentication.settingInstructionAndroid',
  },
};

/** Offers to unlock the app by fingerprint or face from now on. Closes once the user has chosen. */
@Component({
  selector: 'pla-local-auth-enrollment',
  imports: [BiometricsIconComponent, IonContent, TranslatePipe, ZuvButton],
  templateUrl: './local-auth-enrollment.page.html',
  styleUrl: './local-auth-enrollment.page.css',
})
export class LocalAuthEnrollmentPage implements OnInit {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly auth = inject(AuthDataService);
  private readonly biometrics = inject(BiometricsService);
  private readonly lumenoCommonHelperService = inject(LumenoCommonHelperService);
  private readonly modalController = inject(ModalController);
  private readonly translation = inject(TranslationService);
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly destroyRef = inject(DestroyRef);

  /** Set by a wizard, which closes the page when this emits. */
  @Input() dismiss$?: { next(value?: unknown): void };

  /**
   * Undefined until the biometric type has arrived.
   */
  protected readonly texts = signal<Texts | undefined>(undefined);

  ngOnInit(): void {
    // Only the first type counts, so the texts don't change while the user reads them.
    this.biometrics
      .getBiometricType()
      .pipe(take(1))
      .subscribe(type => this.texts.set(TEXTS[type]));
    // One choice closes the page once. The DestroyRef is passed in because ngOnInit runs outside
    // an injection context.
    this.userHasChosen()
      .pipe(take(1), takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.close());
  }

  /**
   * Inside the shell the user is verified first, and the outcome is stored as a strict boolean. A
   * failed check stores false, which userHasChosen filters out, so the page stays open for another
   * try or a skip. Outside the shell the page waits for the enrollment state to become true.
   */
  async enableBiometricAuth(): Promise<void> {
    if (!this.runningInLumeno) return this.store.dispatch(AuthActions.EnableBiometricAuth());
    const { success } = await this.biometrics.verify(this.translation.instant('mobile.reauth.confirmNow'));
    this.lumenoCommonHelperService.setUserData({ key: LumenoStorageKey.LOCAL_AUTH_ENABLED, value: success === true });
  }

  skipEnrollment(): void {
    if (this.runningInLumeno) {
      this.lumenoCommonHelperService.setUserData({ key: LumenoStorageKey.LOCAL_AUTH_SKIPPED, value: true });
    } else {
      this.store.dispatch(AuthActions.SkipBiometricEnrollment());
    }
  }

  /**
   * Emits when the user has enabled or skipped. Outside the shell there is no skip(1), so an
   * enrollment that is already true on subscribing closes the page as well.
   */
  private userHasChosen(): Observable<unknown> {
    if (!this.runningInLumeno) {
      return merge(
        this.auth.getIsEnrolledInLocalAuth().pipe(filter(Boolean)),
        this.actions.pipe(ofType(AuthActions.SkipBiometricEnrollment)),
      );
    }
    // The first value is the user's previous choice.
    const changesToTrue = (key: string) =>
      this.lumenoCommonHelperService.watchUserData<boolean>(key).pipe(skip(1), filter(Boolean));
    return merge(
      changesToTrue(LumenoStorageKey.LOCAL_AUTH_ENABLED),
      changesToTrue(LumenoStorageKey.LOCAL_AUTH_SKIPPED),
    );
  }

  /**
   * A wizard owns the page if it has set dismiss$; otherwise the page was opened as a modal and
   * dismisses itself.
   */
  private close(): void {
    if (this.dismiss$) this.dismiss$.next();
    else void this.modalController.dismiss();
  }
}
