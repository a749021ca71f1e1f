/*
 * Holds the state of the article search: the hits, whether a request is running or has failed, and
 * the latest queries that led to a selection. A searchContent action resets the outcome, and a
 * success or failure action then completes it.
 */
import { createAction, createFeature, createReducer, createSelector, on, props } from '@ngrx/store';
import type { ContentHit } from './search-api';

/**
 * The list is newest first and without duplicates: with a, b, c, d, e stored, selecting a hit for
 * c gives c, a, b, d, e, and a hit for f gives f, a, b, c, d.
 */
const RECENT_SEARCHES = 5;

export const NewsInfoSearchResultType = { CONTENTBOX: 'CONTENTBOX', ITEM: 'ITEM' } as const;

export const ContentSearchActions = {
  searchContent: createAction(
    '[News and Information] Search Content',
    props<{ query: string; contentBoxId?: string }>(),
  ),
  searchContentSuccess: createAction('[News and Information] Search Content success', props<{ hits: ContentHit[] }>()),
  searchContentFailed: createAction('[News and Information] Search Content items failed'),
  searchContentItemSelected: createAction(
    '[News and Information] Search Content item selected',
    props<{ hit: ContentHit; query: string }>(),
  ),
  clear: createAction('[News and Information] Clear News and Information Shared'),
};

const initialState = {
  searchResults: { results: [] as ContentHit[], recentSearches: [] as string[], error: false, loading: false },
};
type State = typeof initialState;

/**
 * Copies the nested object, so fields left out of a change keep their values, such as
 * recentSearches during a search.
 */
const withResults = ({ searchResults }: State, change: Partial<State['searchResults']>): State => ({
  searchResults: { ...searchResults, ...change },
});

/**
 * An empty query must not set loading, because the effect sends no request for it and no later
 * action would reset the flag. A failure needn't empty the results, as searchContent has already
 * done so.
 */
export const contentSearchFeature = createFeature({
  name: 'news-information-shared',
  reducer: createReducer(
    initialState,
    on(ContentSearchActions.searchContent, (state, { query }) =>
      withResults(state, { results: [], error: false, loading: !!query }),
    ),
    on(ContentSearchActions.searchContentSuccess, (state, { hits }) =>
      withResults(state, { results: hits, loading: false }),
    ),
    on(ContentSearchActions.searchContentFailed, state => withResults(state, { error: true, loading: false })),
    on(ContentSearchActions.searchContentItemSelected, (state, { query }) =>
      withResults(state, {
        recentSearches: [...new Set([query, ...state.searchResults.recentSearches])].slice(0, RECENT_SEARCHES),
      }),
    ),
    on(ContentSearchActions.clear, () => initialState),
  ),
  extraSelectors: ({ selectSearchResults }) => ({
    selectResults: createSelector(selectSearchResults, ({ results }) => results),
    selectRecentSearches: createSelector(selectSearchResults, ({ recentSearches }) => recentSearches),
    selectLoading: createSelector(selectSearchResults, ({ loading }) => loading),
    selectError: createSelector(selectSearchResults, ({ error }) => error),
  }),
});
