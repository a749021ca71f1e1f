/*
 * Fits the shared content search to the news and opens what the user picks. The launcher shows a
 * modal with a configuration from the search service; a chosen hit comes back through a callback,
 * and its type decides which selection is dispatched. Navigation then follows from that action.
 * The scope is passed down from the header button to the search, so that label and results concern
 * the same content box.
 */
import { Injectable, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import {
  ContentSearchActions,
  NewsInfoSearchResultType,
  contentSearchFeature,
} from '@tovira/core/search/content-search.slice';
import { ContentSearchService } from '@tovira/core/search/content-search.service';
import type { ContentHit } from '@tovira/core/search/search-api';
import { SearchModalService, type AppBarAction, type SearchModalConfig } from '@tovira/ui';
import { of } from 'rxjs';
import { NewsActions } from './news.slice';

/** The content box to search in; all of them without one. */
type NewsSearchScope = string | undefined;

const labelOf = (scope: NewsSearchScope) => (scope ? 'mobile.news.searchCategory' : 'mobile.news.search');

@Injectable({ providedIn: 'root' })
export class NewsInformationSearchService {
  private readonly store = inject(Store);
  private readonly content = inject(ContentSearchService);

  /**
   * Wraps the shared configuration so that the query is remembered, and reports a chosen hit
   * through onResult without knowing how it is opened.
   */
  getSearchConfig(
    scope: NewsSearchScope,
    onResult: (id: string, type: ContentHit['type']) => void,
  ): SearchModalConfig<ContentHit> {
    const { onSearch, searchResults } = this.content.getSearchConfig(scope);
    // Belongs to this one configuration, so a newly opened search starts without the query of an
    // earlier one.
    let lastText = '';
    const searchAgain = () => onSearch(lastText);
    return {
      // The text is stored before the search starts, so a refresh repeats exactly this query.
      onSearch: text => onSearch((lastText = text)),
      // All hits come at once.
      searchResults: { ...searchResults, hasMore: () => of(false), loadMore: searchAgain, refreshData: searchAgain },
      // The selection is recorded with the query that led to it before onResult goes on to open
      // the hit.
      onSelect: hit => {
        this.store.dispatch(ContentSearchActions.searchContentItemSelected({ hit, query: lastText }));
        onResult(hit.id, hit.type);
      },
      recentSearches: this.store.select(contentSearchFeature.selectRecentSearches),
      placeHolder: { translationKey: labelOf(scope) },
    };
  }
}

@Injectable({ providedIn: 'root' })
export class NewsInformationSearchLauncher {
  private readonly store = inject(Store);
  private readonly niSearchSrv = inject(NewsInformationSearchService);
  private readonly searchModal = inject(SearchModalService);

  showSearch(scope?: NewsSearchScope): void {
    void this.searchModal.show(this.niSearchSrv.getSearchConfig(scope, (id, type) => this.openSearchResult(id, type)));
  }

  /**
   * Anything but a content box is opened as an item. A box keeps its id as text, while an item's
   * id becomes a number: "42" selects item 42.
   */
  openSearchResult(id: string, type: ContentHit['type']): void {
    this.store.dispatch(
      type === NewsInfoSearchResultType.CONTENTBOX
        ? NewsActions.selectContentBox({ contentBoxId: id })
        : NewsActions.selectItem({ itemId: Number(id) }),
    );
  }

  /** The header's button that opens the search. */
  searchAction(scope?: NewsSearchScope): AppBarAction {
    return {
      icon: 'search',
      description: { translationKey: labelOf(scope) },
      isPrimary: true,
      // The scope is fixed when the action is built, but the search configuration is created anew
      // on each click.
      handler: () => this.showSearch(scope),
    };
  }
}
