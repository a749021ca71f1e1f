import { Injectable, inject, makeEnvironmentProviders } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { holdsUserData } from '@frame/state';
import { Actions, createEffect, ofType, provideEffects } from '@ngrx/effects';
import { Store, provideState } from '@ngrx/store';
import { EMPTY, switchMap, timer } from 'rxjs';
import { injectSettle } from '../state/settle';
import { ContentSearchActions, contentSearchFeature } from './content-search.slice';
import { CONTENT_SEARCH_PATH, type ContentHit } from './search-api';

/** In ms. */
const SEARCH_DEBOUNCE = 200;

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

@Injectable()
export class ContentSearchEffects {
  private readonly actions = inject(Actions);
  private readonly gateway = inject(GatewayClient);
  private readonly settle = injectSettle();

  readonly search$ = createEffect(() =>
    this.actions.pipe(
      ofType(ContentSearchActions.searchContent),
      switchMap(({ query, contentBoxId }) => {
        if (!query) return EMPTY;
        return this.settle(
          timer(SEARCH_DEBOUNCE).pipe(
            switchMap(() => this.gateway.get<ContentHit[]>(CONTENT_SEARCH_PATH, { query: { query, contentBoxId } })),
          ),
          hits => ContentSearchActions.searchContentSuccess({ hits }),
          () => ContentSearchActions.searchContentFailed(),
        );
      }),
    ),
  );
}

export const provideContentSearch = () =>
  makeEnvironmentProviders([
    provideState(contentSearchFeature),
    holdsUserData(contentSearchFeature.name),
    provideEffects(ContentSearchEffects),
  ]);
