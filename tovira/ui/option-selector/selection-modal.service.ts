/*
 * Loads the page that fits the configured mode on demand, wraps it in a modal and presents it. The
 * check for the current page is asked after the import and handed on once the modal exists,
 * because both steps take time in which the user may have moved on.
 */
import { Injectable, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { injectRememberPage } from '@frame/navigation/inject-page';
import { ModalController, closeUnseenUnless } from '@frame/ui/overlays';
import { SelectorMode, type OptionSelectorConfiguration } from './selector-configuration';

/** Opens the selection as a page, however few options there are. */
@Injectable({ providedIn: 'root' })
export class SelectionModalService {
  private readonly modals = inject(ModalController);
  private readonly translation = inject(TranslationService);
  private readonly rememberPage = injectRememberPage();

  async show(config: OptionSelectorConfiguration): Promise<void> {
    // Has to be taken before the first `await`, so that it refers to the page from which the
    // selection was requested.
    const isPageShown = this.rememberPage();
    const component =
      config.mode === SelectorMode.MULTI_SELECT
        ? (await import('./multi-select.page')).SelectionMultiModal
        : (await import('./single-select.page')).SelectionSingleModal;
    if (!isPageShown()) return;
    const modal = await this.modals.create({
      component,
      componentProps: { config },
      cssClass: 'tmb-filter',
      htmlAttributes: { 'aria-label': this.translation.fromLocalizedStringInstant(config.title) },
    });
    closeUnseenUnless(isPageShown, modal);
    await modal.present();
  }
}
