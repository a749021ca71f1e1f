import { Injectable, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { ContentSearchActions, contentSearchFeature } from './content-search.slice';

/** Searches the news and information pages, for the global search and for the search on those pages. */
@Injectable({ providedIn: 'root' })
export class ContentSearchService {
  private readonly store = inject(Store);

  /** An empty query clears the results. @param contentBoxId limits the search to one content box */
  getSearchConfig(contentBoxId?: string) {
    return {
      onSearch: (query: string) =>
        this.store.dispatch(ContentSearchActions.searchContent({ query: query.trim(), contentBoxId })),
      searchResults: {
        items: () => this.store.select(contentSearchFeature.selectResults),
        loading: () => this.store.select(contentSearchFeature.selectLoading),
        error: () => this.store.select(contentSearchFeature.selectError),
      },
    };
  }
}
