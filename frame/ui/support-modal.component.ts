import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { ModalController } from './overlays';
import { SupportDetailsComponent } from './support-details.component';
import { SupportHeaderComponent } from './support-header.component';

/** The support view as a modal. */
@Component({
  selector: 'pla-support-modal',
  imports: [IonContent, SupportDetailsComponent, SupportHeaderComponent],
  template: `
    <pla-support-header (dismissed)="dismiss()" />
    <ion-content><pla-support-details /></ion-content>
  `,
})
export class SupportModalComponent {
  private readonly modalController = inject(ModalController);

  dismiss(): void {
    void this.modalController.dismiss();
  }
}
