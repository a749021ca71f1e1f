import { Injectable, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { ModalController } from '@frame/ui/overlays';
import { SelectorMode, type OptionSelectorConfiguration } from './selector-configuration';

/** Opens the selection as a page, however few options there are. */
@Injectable({ providedIn: 'root' })
export class SelectionModalService {
  private readonly modals = inject(ModalController);
  private readonly translation = inject(TranslationService);

  async show(config: OptionSelectorConfiguration): Promise<void> {
    const component =
      config.mode === SelectorMode.MULTI_SELECT
        ? (await import('./multi-select.page')).SelectionMultiModal
        : (await import('./single-select.page')).SelectionSingleModal;
    const modal = await this.modals.create({
      component,
      componentProps: { config },
      cssClass: 'tmb-filter',
      htmlAttributes: { 'aria-label': this.translation.fromLocalizedStringInstant(config.title) },
    });
    await modal.present();
  }
}
