/*
 * Keeps lists, single records, uploads and searches as NgRx state, and derives from it what the
 * pages read. Lists and records are held first by kind and then by key, so the same three page
 * actions and three record actions serve every kind. A request marks its entry as loading, and the
 * answer then fills or fails that entry. Selectors fall back on shared constants for a key that
 * has no entry, so a page sees "loading" even before its first action arrives.
 */
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { createFeature, createReducer, createSelector, on } from '@ngrx/store';
import { withEntry, type ByKey } from '@tovira/core/state/by-key';
import { noPages, withPage, type Paged } from '@tovira/core/state/paged';
import { OPEN_GROUP, RequestStatus, type Attachment, type RequestForm } from '../knowledge-base-api';
import type { ListAddress, ListRows, RecordAddress, RecordValues } from './knowledge-base-addresses';
import * as Hrsd from './knowledge-base.actions';

/** `next` is the gateway's cursor. */
export type PagedList<Row = unknown> = Paged<Row, string>;
/**
 * Null stands for no value, and can occur with `loading` false, as for a category without a
 * default form.
 */
export type LoadableRecord<T = unknown> = Loadable<T | null>;

interface KnowledgeBaseState {
  settings: unknown;
  /**
   * By kind, then by key: the articles of category "7" are at `lists.articles['7']`. Kinds with a
   * single list use the key `ONLY`.
   */
  lists: { [List in keyof ListRows]: ByKey<PagedList<ListRows[List]>> };
  records: { [Name in keyof RecordValues]: ByKey<LoadableRecord<RecordValues[Name]>> };
  uploadedFiles: Attachment[];
  /**
   * A count and not a flag, because uploads can overlap: with two begun and one finished it is 1,
   * so `getUploadFileLoading` still gives true.
   */
  uploadsUnderWay: number;
  searchText: string;
  recentSearches: string[];
}

const RECENT_SEARCHES = 5;
/** Pages show the placeholder from the start, as they load what they lack when they open. */
const NOT_ASKED: PagedList<never> = loading(noPages());
/**
 * Selectors return this same object for each missing key, so an absent record doesn't look changed
 * when other state changes.
 */
const NO_RECORD: LoadableRecord<never> = loading(notLoaded(null));

/**
 * Every kind needs its empty object here, because the selectors and `listAt` look up a key in it
 * without checking that the kind exists.
 */
const initialState: KnowledgeBaseState = {
  settings: null,
  lists: {
    categories: {},
    defaultForms: {},
    otherForms: {},
    articles: {},
    relatedArticles: {},
    requests: {},
    drafts: {},
    comments: {},
    datasetValues: {},
    searchResults: {},
  },
  records: {
    category: {},
    article: {},
    form: {},
    request: {},
    requestForm: {},
    draft: {},
    dataset: {},
    currentForm: {},
  },
  uploadedFiles: [],
  uploadsUnderWay: 0,
  searchText: '',
  recentSearches: [],
};

/** The key where a list or record is the only one of its kind. */
const ONLY = '';

/**
 * Gives undefined for a list without an entry, where `getList` gives `NOT_ASKED`. So a caller can
 * tell a list that was never requested from one that is under way.
 */
export const listAt = (lists: KnowledgeBaseState['lists'], { list, key = ONLY }: ListAddress): PagedList | undefined =>
  lists[list][key];

/**
 * Replaces one entry and copies only the objects on the way to it. The other lists keep their
 * identity, so their selectors still return the same reference.
 */
const withList = (
  state: KnowledgeBaseState,
  { list, key = ONLY }: ListAddress,
  change: (list: PagedList) => PagedList,
): KnowledgeBaseState => ({
  ...state,
  lists: { ...state.lists, [list]: withEntry<PagedList>(state.lists[list], key, NOT_ASKED, change) },
});

/**
 * The counterpart of `withList` for single records, with `NO_RECORD` as the entry to start from.
 */
const withRecord = (
  state: KnowledgeBaseState,
  { record, key = ONLY }: RecordAddress,
  change: (record: LoadableRecord) => LoadableRecord,
): KnowledgeBaseState => ({
  ...state,
  records: { ...state.records, [record]: withEntry<LoadableRecord>(state.records[record], key, NO_RECORD, change) },
});

/** Search results have no id of their own. */
const keyOf = (row: unknown) => (row as { id?: string }).id ?? row;

/**
 * Kinds left out here don't touch the records. Both article kinds fill `article`, so `getArticle`
 * finds an article whichever list brought it.
 */
const RECORDS_IN_LISTS: Partial<Record<keyof ListRows, keyof RecordValues>> = {
  categories: 'category',
  articles: 'article',
  relatedArticles: 'article',
};

/** Categories and articles of a list are complete, so they needn't be loaded one by one. */
function withRecordsOf(state: KnowledgeBaseState, list: keyof ListRows, rows: readonly unknown[]): KnowledgeBaseState {
  const record = RECORDS_IN_LISTS[list];
  if (!record) return state;
  // Rows are wrapped as loaded and spread last below, so a row replaces an older record with the
  // same id, even one that had failed.
  const entries = (rows as { id: string }[]).map(row => [row.id, loaded(row)]);
  return {
    ...state,
    records: { ...state.records, [record]: { ...state.records[record], ...Object.fromEntries(entries) } },
  };
}

/**
 * On `PageLoaded`, the rows go into the records first, and the list is then changed in that new
 * state, so both arrive in one update. A first page clears the cursor when it is requested.
 * Loading a draft or a request for editing empties `currentForm`, so the previous form isn't shown
 * meanwhile. A new search text empties the results at once. Recent searches keep the newest first:
 * "a" added to ["b", "a"] gives ["a", "b"], since a Set keeps the first of equal entries. Empty
 * queries are dropped before the cut to five.
 */
export const knowledgeBaseFeature = createFeature({
  name: 'knowledgeBase',
  reducer: createReducer(
    initialState,
    on(Hrsd.LoadClientSettingsSuccess, (state, { payload }): KnowledgeBaseState => ({ ...state, ...payload })),

    on(Hrsd.PageRequested, (state, { payload }) =>
      withList(state, payload, list => ({ ...loading(list), next: payload.isFirst ? null : list.next })),
    ),
    on(Hrsd.PageLoaded, (state, { payload }) =>
      withList(withRecordsOf(state, payload.list, payload.rows), payload, list => withPage(list, payload, keyOf)),
    ),
    on(Hrsd.PageFailed, (state, { payload }) => withList(state, payload, list => failed(list, payload.error))),
    on(Hrsd.LoadDatasetValues, state => withList(state, { list: 'datasetValues' }, () => NOT_ASKED)),

    on(Hrsd.RecordRequested, (state, { payload }) => withRecord(state, payload, loading)),
    on(Hrsd.RecordLoaded, (state, { payload }) => withRecord(state, payload, () => loaded(payload.value))),
    on(Hrsd.RecordFailed, (state, { payload }) => withRecord(state, payload, record => failed(record, payload.error))),
    on(Hrsd.LoadDraftForm, Hrsd.LoadRequestForEditing, state =>
      withRecord(state, { record: 'currentForm' }, () => NO_RECORD),
    ),

    on(Hrsd.SearchTextChanged, (state, { payload }) =>
      withList({ ...state, ...payload }, { list: 'searchResults' }, list => ({ ...list, value: [] })),
    ),
    on(Hrsd.AddRecentSearch, (state, { payload: { query } }): KnowledgeBaseState => ({
      ...state,
      recentSearches: [...new Set([query, ...state.recentSearches])].filter(Boolean).slice(0, RECENT_SEARCHES),
    })),

    on(Hrsd.ResetUploadedFiles, (state): KnowledgeBaseState => ({ ...state, uploadedFiles: [], uploadsUnderWay: 0 })),
    on(Hrsd.UploadFile, (state): KnowledgeBaseState => ({ ...state, uploadsUnderWay: state.uploadsUnderWay + 1 })),
    on(Hrsd.UploadFileSuccess, (state, { payload }): KnowledgeBaseState => ({
      ...state,
      uploadedFiles: [...state.uploadedFiles, payload],
      uploadsUnderWay: state.uploadsUnderWay - 1,
    })),
    on(Hrsd.UploadFileFail, (state): KnowledgeBaseState => ({ ...state, uploadsUnderWay: state.uploadsUnderWay - 1 })),
    on(Hrsd.RemoveUploadedFile, (state, { payload }): KnowledgeBaseState => ({
      ...state,
      uploadedFiles: state.uploadedFiles.filter(({ id }) => id !== payload.id),
    })),
  ),
});

const { selectLists, selectRecords } = knowledgeBaseFeature;

/**
 * Each call makes a new selector with its own memory, so keep the result and reuse it.
 */
const getList = <List extends keyof ListRows>(list: List, key = ONLY) =>
  createSelector(selectLists, (lists): PagedList<ListRows[List]> => lists[list][key] ?? NOT_ASKED);
const getRecord = <Name extends keyof RecordValues>(record: Name, key = ONLY) =>
  createSelector(selectRecords, (records): LoadableRecord<RecordValues[Name]> => records[record][key] ?? NO_RECORD);

export const getCategories = getList('categories');
/** Whether the categories are loading. @public */
export const getCategoryLoading = createSelector(getCategories, ({ loading }) => loading);
export const getCategory = (id: string) => getRecord('category', id);
/**
 * Follows the order of `ids` and leaves out categories without a value: for a, b and c with b not
 * loaded, it gives a and c.
 */
export const getCategoryByIds = (ids: readonly string[]) =>
  createSelector(selectRecords, ({ category }) => ids.flatMap(id => category[id]?.value ?? []));
export const getCategoryForms = (slug: string, isDefault: boolean) =>
  getList(isDefault ? 'defaultForms' : 'otherForms', slug);

export const getArticle = (id: string) => getRecord('article', id);
export const getArticles = (categoryId: string) => getList('articles', categoryId);
/**
 * The key is the ids joined by commas, "3,5" for 3 and 5, so the list must be loaded with the same
 * ids in the same order. The article itself is taken out here and not in the store, so articles
 * with the same categories can share one list.
 */
export const getRelatedArticlesForArticleByAssociatedCategoryIds = (props: {
  categoryIds: string[];
  articleId: string;
}) =>
  createSelector(getList('relatedArticles', props.categoryIds.join()), list => ({
    ...list,
    value: list.value.filter(({ id }) => String(id) !== props.articleId),
  }));

export const getRequestFormDetailsByFormId = (id: string) => getRecord('form', id);
/** A category's default form with its questions. Null if it has none. */
export const getDefaultForm = (slug: string) =>
  createSelector(getCategoryForms(slug, true), selectRecords, (forms, { form }): LoadableRecord<RequestForm> => {
    // The list gives only the id; the questions come from the `form` records, which a list of
    // forms doesn't fill. Without a first form, the list's own loading and error states are passed
    // on, so null means "none" only once the list has loaded.
    const first = forms.value.at(0);
    return first ? (form[first.id] ?? NO_RECORD) : { ...forms, value: null };
  });
export const currentRequestForm = getRecord('currentForm');

/** None while the draft is loading: the store has those of the last time. */
export const getDraftFiles = (id: string) =>
  createSelector(getRecord('draft', id), ({ loading, value }) => (loading ? undefined : value?.attachments));
/**
 * The order of the statuses is part of the key, so the same group in another order is another
 * list.
 */
export const getRequests = (group: readonly RequestStatus[]) => getList('requests', group.join());
export const getDrafts = getList('drafts');
export const getRequest = (id: string) => getRecord('request', id);
export const getRequestForm = (id: string) => getRecord('requestForm', id);
export const getComments = (requestId: string) => getList('comments', requestId);

/**
 * The common shape of drafts and open requests. A draft's id also goes into `requestId`, so
 * `status` is what tells them apart.
 */
export interface LandingItem {
  requestId: string;
  name?: string;
  status: RequestStatus;
}

/** What the user has begun or waits for, drafts first. */
export const getLandingItems = createSelector(getDrafts, getRequests(OPEN_GROUP), (drafts, open) => ({
  loading: drafts.loading || open.loading,
  error: drafts.error || open.error,
  items: [...drafts.value.map(draft => ({ ...draft, status: RequestStatus.DRAFT })), ...open.value].map(
    ({ id, name, status }): LandingItem => ({ requestId: id, name, status }),
  ),
}));

export const getDatasetDetailById = (id: string) => getRecord('dataset', id);
/**
 * There is one list for all datasets, so `LoadDatasetValues` puts it back to `NOT_ASKED` before
 * the values of another one come in.
 */
const getDatasetList = getList('datasetValues');
export const getDatasetValues = createSelector(getDatasetList, ({ value }) => value);
export const getDatasetValuesLoading = createSelector(getDatasetList, ({ loading }) => loading);
/**
 * A null cursor means that no page follows. It is also null while a first page is loading, so this
 * is false then.
 */
export const getDatasetValuesHasMore = createSelector(getDatasetList, ({ next }) => next !== null);
export const getDatasetValuesError = createSelector(getDatasetList, ({ error }) => error);

export const getUploadedFiles = knowledgeBaseFeature.selectUploadedFiles;
export const getUploadFileLoading = createSelector(knowledgeBaseFeature.selectUploadsUnderWay, count => count > 0);

export const getSearchResults = getList('searchResults');
