import { inject, Injectable } from '@angular/core';
import { ModalController } from '@frame/ui/overlays';
import type { DateValue } from '@tovira/ui';
import type { Observable } from 'rxjs';

export interface PayPdf {
  title: string;
  date?: DateValue;
  /** Gives its current value at once. */
  pdf$: Observable<{ content?: ArrayBuffer | null; failed: boolean }>;
  retry(): void;
}

/** Shows a pay document in a modal. The caller starts its load. */
@Injectable({ providedIn: 'root' })
export class PayPdfService {
  private readonly modals = inject(ModalController);
  private isOpening = false;

  async show(pdf: PayPdf): Promise<void> {
    if (this.isOpening) return;
    this.isOpening = true;
    try {
      const { PayPdfModalComponent } = await import('./pay-pdf-modal.component');
      const htmlAttributes = { 'aria-label': pdf.title };
      const modal = await this.modals.create({
        component: PayPdfModalComponent,
        componentProps: { pdf },
        htmlAttributes,
      });
      await modal.present();
    } finally {
      this.isOpening = false;
    }
  }
}
