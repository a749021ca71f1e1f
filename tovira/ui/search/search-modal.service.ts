import { Injectable, inject } from '@angular/core';
import type { LocalizedString } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { ModalController } from '@frame/ui/overlays';
import type { Observable } from 'rxjs';

/** What the search modal shows of a hit. */
export interface SearchModalHit {
  title: string;
  subtitle?: string | null;
  icon?: string | null;
}

export interface SearchModalConfig<Hit extends SearchModalHit = SearchModalHit> {
  /** Asks for the hits of a text, which then come through `searchResults`. */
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
  /** Offered while the field is empty. */
  recentSearches?: Observable<readonly string[]>;
  placeHolder?: LocalizedString;
}

/** A search over the whole screen that ends with the choice of one hit. */
@Injectable({ providedIn: 'root' })
export class SearchModalService {
  private readonly modals = inject(ModalController);
  private readonly translation = inject(TranslationService);
  private isOpen = false;

  /** Resolves when the modal has closed. */
  async show<Hit extends SearchModalHit>(config: SearchModalConfig<Hit>, animated = true): Promise<void> {
    if (this.isOpen) return;
    this.isOpen = true;
    try {
      const { SearchModalComponent } = await import('./search-modal.component');
      const modal = await this.modals.create({
        component: SearchModalComponent,
        componentProps: { config },
        animated,
        htmlAttributes: { 'aria-label': this.translation.instant('pellora.Search') },
      });
      const dismissal = modal.onDidDismiss<Hit>();
      await modal.present();
      const { data } = await dismissal;
      if (data) config.onSelect(data);
    } finally {
      this.isOpen = false;
    }
  }
}
