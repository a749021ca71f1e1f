import { Injectable, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { injectRememberPage } from '@frame/navigation/inject-page';
import { ModalController, oneAtATime } from '@frame/ui/overlays';
import type { SearchModalConfig, SearchModalHit } from './search-modal-config';

/** A full-screen search that closes when the user selects a result. */
@Injectable({ providedIn: 'root' })
export class SearchModalService {
  private readonly modals = inject(ModalController);
  private readonly translation = inject(TranslationService);
  private readonly rememberPage = injectRememberPage();

  /** Resolves when the modal has closed. */
  readonly show = oneAtATime(async <Hit extends SearchModalHit>(config: SearchModalConfig<Hit>, animated = true) => {
    const isPageShown = this.rememberPage();
    const { SearchModalComponent } = await import('./search-modal.component');
    if (!isPageShown()) return;
    const modal = await this.modals.create({
      component: SearchModalComponent,
      componentProps: { config },
      animated,
      htmlAttributes: { 'aria-label': this.translation.instant('pellora.Search') },
    });
    const dismissal = modal.onDidDismiss<Hit>();
    await modal.present();
    const { data } = await dismissal;
    // The user may have left the page while the modal was closing, and the result may open another one.
    if (data && isPageShown()) config.onSelect(data);
  });
}
