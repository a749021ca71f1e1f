import { inject, Injectable } from '@angular/core';
import { injectRememberPage } from '@frame/navigation/inject-page';
import type { Loadable } from '@frame/state/loadable';
import { ModalController, oneAtATime } from '@frame/ui/overlays';
import type { DateValue } from '@tovira/ui';
import { firstValueFrom, type Observable } from 'rxjs';

export interface PayPdf {
  title: string;
  date?: DateValue;
  /** Emits the current value at once. */
  pdf$: Observable<Loadable<ArrayBuffer | null>>;
  /** Requests the PDF. Also called to try again, if the last one can't be displayed. */
  load(): void;
}

/** Shows a pay document in a modal, and loads it if necessary. */
@Injectable({ providedIn: 'root' })
export class PayPdfService {
  private readonly modals = inject(ModalController);
  private readonly rememberPage = injectRememberPage();

  readonly show = oneAtATime(async (pdf: PayPdf) => {
    const isPageShown = this.rememberPage();
    if (!(await firstValueFrom(pdf.pdf$)).value) pdf.load();
    const { PayPdfModalComponent } = await import('./pay-pdf-modal.component');
    if (!isPageShown()) return;
    const htmlAttributes = { 'aria-label': pdf.title };
    const modal = await this.modals.create({
      component: PayPdfModalComponent,
      componentProps: { pdf },
      cssClass: 'fullscreen-modal',
      htmlAttributes,
    });
    await modal.present();
  });
}
