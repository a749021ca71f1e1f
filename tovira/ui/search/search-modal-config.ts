import type { LocalizedString } from '@frame/contracts';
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
