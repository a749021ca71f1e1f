/*
 * Shows the ways to sign in and turns each press into an action; the sign-in itself runs
 * elsewhere. With biometrics available there is a biometric button and a password button,
 * otherwise a single sign-in button. In that second case a help button joins it 1000 ms after the
 * identity server's browser has opened: only true passes the filter, so closing the browser
 * neither withdraws the help nor stops it from appearing.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ZuvButton } from '@bindings/generated/elements';
import { AuthActions } from '@frame/contracts';
import { TranslatePipe, TranslationService } from '@frame/language';
import { ModalController, oneAtATime } from '@frame/ui/overlays';
import { Store } from '@ngrx/store';
import { AuthDataService, BiometricTypes, BiometricsService, LocalAuthService } from '@session/auth';
import { BiometricsIconComponent } from '@session/auth/biometrics-icon.component';
import { delay, filter, map } from 'rxjs';
import { ZuvButtonAriaDirective } from '../ui/button-aria.directive';

/**
 * A type that is missing here gets the general sign-in label where the map is read.
 */
const BIOMETRIC_LABELS: Partial<Record<BiometricTypes, string>> = {
  [BiometricTypes.MOCK]: 'mobile.login.signInWithTouchID',
  [BiometricTypes.TOUCH_ID]: 'mobile.login.signInWithTouchID',
  [BiometricTypes.FACE_ID]: 'mobile.login.signInWithFaceID',
  [BiometricTypes.ANDROID_FINGERPRINT]: 'mobile.login.signInWithFingerprint',
};
/** Help with the identity server's page is offered this much later, in milliseconds. */
const HELP_DELAY = 1000;

/** Lets the user sign in at their company's identity server, or by fingerprint or face. */
@Component({
  selector: 'pla-pellora-oidc-login',
  imports: [BiometricsIconComponent, TranslatePipe, ZuvButton, ZuvButtonAriaDirective],
  template: `
    @if (canLoginWithBiometrics()) {
      <zuv-button expand size="large" (click)="loginWithBiometricsClicked()">
        <span class="biometrics">
          <pla-biometrics-icon color="white" size="xs" />
          {{ biometricLoginLabel() | translate }}
        </span>
      </zuv-button>
      <zuv-button expand emphasis="low" (click)="signInClicked()">
        {{ 'mobile.login.signInWithPassword' | translate }}
      </zuv-button>
    } @else {
      <zuv-button expand size="large" data-automation="sign-in-button" (click)="signInClicked()">
        {{ 'pellora.SignIn' | translate }}
      </zuv-button>
      @if (isIdentityBrowserOpened()) {
        <zuv-button expand emphasis="low" (click)="signInHelp()">
          {{ 'mobile.login.troubleSigningIn' | translate }}
        </zuv-button>
      }
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 12px;
    }
    .biometrics {
      display: inline-flex;
      align-items: center;
      gap: var(--zuv_ref_spacing_08);
    }
  `,
})
export class OidcLoginComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly modalController = inject(ModalController);
  private readonly translation = inject(TranslationService);

  /**
   * Undefined until the service answers, which the template treats like false: the plain sign-in
   * button comes first and may be replaced.
   */
  protected readonly canLoginWithBiometrics = toSignal(inject(LocalAuthService).canLoginWithBiometrics());
  /**
   * The fallback covers types without a label of their own. Before the type arrives the label is
   * undefined.
   */
  protected readonly biometricLoginLabel = toSignal(
    inject(BiometricsService)
      .getBiometricType()
      .pipe(map(type => BIOMETRIC_LABELS[type] ?? 'pellora.SignIn')),
  );
  /** Stays true, so that the help is still offered later. */
  protected readonly isIdentityBrowserOpened = toSignal(
    inject(AuthDataService).getIsIdentityBrowserOpened().pipe(filter(Boolean), delay(HELP_DELAY)),
  );

  /**
   * Runs once for each instance, before its buttons are rendered, so this action precedes those of
   * the buttons.
   */
  ngOnInit(): void {
    this.store.dispatch(AuthActions.BrowserLoginContainerInit());
  }

  /**
   * Serves both the password button and the plain sign-in button.
   */
  signInClicked(): void {
    this.store.dispatch(AuthActions.InitiateBrowserSignIn());
  }

  loginWithBiometricsClicked(): void {
    this.store.dispatch(AuthActions.LoginWithBiometricsClicked());
  }

  /**
   * Written as an arrow function, so that this still means the component when the wrapper calls
   * it. The promise settles once the modal is shown, not when it is closed.
   */
  readonly signInHelp = oneAtATime(async () => {
    // Loads the help on the first press only; later presses reuse the loaded module.
    const { SignInHelpComponent } = await import('../welcome/sign-in-help.component');
    // Gives the dialog an accessible name, with the same text as the button that opens it.
    const htmlAttributes = { 'aria-label': this.translation.instant('mobile.login.troubleSigningIn') };
    const modal = await this.modalController.create({ component: SignInHelpComponent, htmlAttributes });
    await modal.present();
  });
}
