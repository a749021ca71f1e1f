import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { DialogHeaderComponent } from './dialog-header.component';
import { SupportDetailsComponent } from './support-details.component';

/** The support view as a modal. */
@Component({
  selector: 'pla-support-modal',
  imports: [DialogHeaderComponent, IonContent, SupportDetailsComponent],
  template: `
    <pla-dialog-header heading="mobile.support.support" />
    <ion-content><pla-support-details /></ion-content>
  `,
})
export class SupportModalComponent {}
