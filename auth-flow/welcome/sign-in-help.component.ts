import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ZuvButton, ZuvIcon } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { ModalController } from '@frame/ui/overlays';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';

/** What to try when signing in fails, as the content of a modal. */
@Component({
  selector: 'pla-sign-in-help',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButtons, IonContent, IonHeader, IonTitle, IonToolbar, TranslatePipe, ZuvButton, ZuvIcon],
  template: `
    <ion-header>
      <ion-toolbar color="primary">
        <ion-title role="heading" aria-level="1">
          <span>{{ 'mobile.login.troubleSigningIn' | translate }}</span>
        </ion-title>
        <ion-buttons slot="end">
          <zuv-button
            iconOnly
            isDark
            emphasis="low"
            [attr.aria-label]="'pellora.CloseButton' | translate"
            (click)="dismiss()">
            <zuv-icon slot="icon-only" name="close-sharp" isDark aria-hidden="true" />
          </zuv-button>
        </ion-buttons>
      </ion-toolbar>
    </ion-header>
    <ion-content>
      <section>
        <h2 class="zuv_sys_text_heading_xs_onLight">{{ 'mobile.login.helpMessage' | translate }}</h2>
      </section>
      <section>
        <ol class="zuv_sys_text_copy_md_normal_onLight">
          <li>{{ 'mobile.login.helpStepOne' | translate }}</li>
          <li>{{ 'mobile.login.helpStepTwo' | translate }}</li>
          <li>{{ 'mobile.login.helpStepThree' | translate }}</li>
        </ol>
      </section>
    </ion-content>
  `,
  styleUrl: './help.css',
})
export class SignInHelpComponent {
  private readonly modalController = inject(ModalController);

  protected dismiss(): void {
    void this.modalController.dismiss();
  }
}
