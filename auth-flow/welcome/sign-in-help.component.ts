import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import { DialogHeaderComponent } from '@frame/ui/dialog-header.component';
import { IonContent } from '@ionic/angular/ion-content';

/** What to try when signing in fails, as the content of a modal. */
@Component({
  selector: 'pla-sign-in-help',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DialogHeaderComponent, IonContent, TranslatePipe],
  template: `
    <pla-dialog-header heading="mobile.login.troubleSigningIn" />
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
export class SignInHelpComponent {}
