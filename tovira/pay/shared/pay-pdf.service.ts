/*
 * Requests the document if the source has no value yet, then opens the modal without waiting for
 * it, as the modal follows the same stream. The modal's code is imported at the first use.
 */
import { inject, Injectable } from '@angular/core';
import { injectRememberPage } from '@frame/navigation/inject-page';
import { ModalController, oneAtATime } from '@frame/ui/overlays';
import { firstValueFrom } from 'rxjs';
import type { PayPdf } from './pay-pdf-modal.component';

/** Shows a pay document in a modal, and loads it if necessary. */
@Injectable({ providedIn: 'root' })
export class PayPdfService {
  private readonly modals = inject(ModalController);
  private readonly rememberPage = injectRememberPage();

  readonly show = oneAtATime(async (pdf: PayPdf) => {
    // Has to come before the first `await`: the check after the import compares with this page and
    // opens nothing if the user has left it.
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
