import { CUSTOM_ELEMENTS_SCHEMA, Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { ModalController } from './overlays';

/** The header of a modal that only displays something: a button that closes it, and its title. */
@Component({
  selector: 'pla-dialog-header',
  imports: [IonButton, IonButtons, IonHeader, IonTitle, IonToolbar, TranslatePipe],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  template: `
    <ion-header>
      <ion-toolbar color="primary">
        <ion-buttons slot="start">
          <ion-button
            data-automation="close-button"
            [attr.aria-label]="'pellora.CloseButton' | translate"
            (click)="dismiss()">
            <zuv-icon slot="icon-only" name="close" color="currentColor" />
          </ion-button>
        </ion-buttons>
        <ion-title role="heading" aria-level="1" [attr.data-automation]="titleAutomation()">
          <span>{{ heading() | translate }}</span>
        </ion-title>
      </ion-toolbar>
    </ion-header>
  `,
  // The header is laid out as a direct part of the modal.
  styles: ':host { display: contents; }',
})
export class DialogHeaderComponent {
  private readonly modalController = inject(ModalController);

  /** The translation key of the title. */
  readonly heading = input.required<string>();
  readonly titleAutomation = input<string>();

  protected dismiss(): void {
    void this.modalController.dismiss();
  }
}
