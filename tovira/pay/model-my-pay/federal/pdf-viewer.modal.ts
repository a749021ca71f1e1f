/*
 * Shows a W-4 PDF in a modal with a title and a close button.
 * ModelMyPayPost2020FederalStateFormComponent loads this class with a dynamic import when it is
 * needed and passes the title key and the bytes as componentProps. An empty buffer never reaches
 * the viewer as a source: it becomes null and switches on the error state.
 */
import { Component, inject, Input } from '@angular/core';
import { ModalController } from '@frame/ui/overlays';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { PlaSharedModule } from '@tovira/ui';
import { PdfViewerComponent } from '@tovira/ui/pdf-viewer';

@Component({
  selector: 'pla-model-my-pay-pdf-viewer',
  imports: [IonButton, IonButtons, IonToolbar, PdfViewerComponent, PlaSharedModule],
  template: `
    <ion-header>
      <ion-toolbar color="primary">
        <ion-buttons slot="start">
          <ion-button [attr.aria-label]="'pellora.CloseButton' | translate" (click)="cancel()"
            ><zuv-icon slot="icon-only" name="close" color="currentColor"
          /></ion-button>
        </ion-buttons>
        <ion-title role="heading" aria-level="1">
          <span>{{ pdfTitle | translate }}</span>
        </ion-title>
      </ion-toolbar>
    </ion-header>
    <pla-pdf-viewer
      errorLabel="mobile.pdf.pdfError"
      [pdfSource]="pdfArray.byteLength ? pdfArray : null"
      [error]="!pdfArray.byteLength" />
  `,
})
export class ModelMyPayPdfViewerModal {
  private readonly modals = inject(ModalController);

  /** A translation key. */
  @Input({ required: true }) pdfTitle!: string;
  /** Empty when it could not be loaded. */
  @Input({ required: true }) pdfArray!: ArrayBuffer;

  /**
   * Closes without returning data to the opener. The promise is deliberately not awaited, as
   * nothing here depends on the modal being gone.
   */
  cancel(): void {
    void this.modals.dismiss();
  }
}
