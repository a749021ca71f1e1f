import { CUSTOM_ELEMENTS_SCHEMA, Component } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import { IonContent } from '@ionic/angular/ion-content';

/** Shown while the identity server's answer is exchanged for the user's tokens. */
@Component({
  selector: 'pla-oauth-callback',
  imports: [IonContent, TranslatePipe],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  host: { class: 'no-auth-page' },
  template: `
    <ion-content>
      <div role="status" [attr.aria-label]="'mobile.login.signingIn' | translate">
        <zuv-progress-circular indeterminate />
      </div>
    </ion-content>
  `,
  styles: `
    div {
      display: flex;
      align-items: center;
      justify-content: center;
      height: 100%;
    }
  `,
})
export class OauthCallbackPage {}
