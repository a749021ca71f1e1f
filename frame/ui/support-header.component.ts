import { CUSTOM_ELEMENTS_SCHEMA, Component, output } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';

/** The header of the support modal. */
@Component({
  selector: 'pla-support-header',
  imports: [IonButtons, IonHeader, IonTitle, IonToolbar, TranslatePipe],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-title role="heading" aria-level="1">
          <span>{{ 'mobile.support.support' | translate }}</span>
        </ion-title>
        <ion-buttons slot="end">
          <zuv-button
            icon-only
            emphasis="low"
            [attr.aria-label]="'pellora.CloseButton' | translate"
            (click)="dismissed.emit()">
            <zuv-icon slot="icon-only" name="close" aria-hidden="true" />
          </zuv-button>
        </ion-buttons>
      </ion-toolbar>
    </ion-header>
  `,
})
export class SupportHeaderComponent {
  /** The user wants to close the view. */
  readonly dismissed = output();
}
