import { Injectable, inject } from '@angular/core';
import type { LocalizedString } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { injectRememberPage } from '@frame/navigation/inject-page';
import { ModalController, oneAtATime } from '@frame/ui/overlays';
import type { Observable } from 'rxjs';

/** A search result in the search modal. */
export interface SearchModalHit {
  title: string;
  subtitle?: string | null;
  icon?: string | null;
}

export interface SearchModalConfig<Hit extends SearchModalHit = SearchModalHit> {
  /** Starts the search for a text. The results are then emitted by `searchResults`. */
  onSearch(text: string): void;
  searchResults: {
    items(): Observable<readonly Hit[]>;
    loading(): Observable<boolean>;
    hasMore(): Observable<boolean>;
    error(): Observable<unknown>;
    loadMore(): unknown;
    refreshData(): unknown;
  };
  /** Called once the modal has closed. */
  onSelect(hit: Hit): void;
  /** Shown while the field is empty. */
  recentSearches?: Observable<readonly string[]>;
  placeHolder?: LocalizedString;
}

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
