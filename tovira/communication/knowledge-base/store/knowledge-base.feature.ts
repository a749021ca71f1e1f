/*
 * Holds HR help's state and offers the selectors that pages read it through. Lists and records lie
 * in two maps under text keys, and the same key functions serve the reducer and the selectors, so
 * a load and the page waiting for it must build the key from equal values. The reports of the load
 * effects move an entry from loading to loaded or failed. Rows of category and article lists are
 * also filed as single records, which lets a detail page show something before its own load ends.
 * Uploads, search text and recent searches sit beside the maps as plain fields.
 */
import { createFeature, createReducer, createSelector, on } from '@ngrx/store';
import { withEntry, type ByKey } from '@tovira/core/state/by-key';
import { failed, loading } from '@tovira/core/state/loadable';
import { noPages, withPage, type Paged } from '@tovira/core/state/paged';
import {
  OPEN_GROUP,
  RequestStatus,
  type Article,
  type Attachment,
  type Category,
  type DatasetLevel,
  type DatasetValue,
  type Draft,
  type HelpRequest,
  type RequestComment,
  type RequestForm,
  type SearchResult,
} from '../knowledge-base-api';
import * as Hrsd from './knowledge-base.actions';

/** `next` is the gateway's cursor. */
export type PagedList<T = unknown> = Paged<T, string>;

/**
 * `value` is null until the first load succeeds. It can be present together with `loading` or
 * `error`, since a reload or its failure keeps the old value.
 */
export interface Loaded<T = unknown> {
  value: T | null;
  loading: boolean;
  error: boolean;
}

/** Where each list and record lies. Those of one request or category have their own place, so none shows under another's name. */
export const Key = {
  categories: 'categories',
  drafts: 'drafts',
  datasetValues: 'datasetValues',
  search: 'search',
  // The order of the statuses counts: the same two statuses swapped give another key, and so
  // another list.
  requests: (group: readonly RequestStatus[]) => `requests ${group.join()}`,
  comments: (requestId: string) => `comments ${requestId}`,
  // Ids 3 and 5 give `articles related to 3,5` or `articles of 3,5`. Without ids the key ends in
  // the word `undefined`, which is still a stable key. `withEntities` relies on the prefix
  // `articles `.
  articles: ({ categoriesIds, isRelatedArticles }: Hrsd.ArticlesQuery) =>
    `articles ${isRelatedArticles ? 'related to' : 'of'} ${categoriesIds?.join()}`,
  forms: (slug: string, isDefault: boolean) => `forms ${isDefault ? 'default' : 'other'} ${slug}`,

  currentForm: 'currentForm',
  category: (id: string) => `category ${id}`,
  article: (id: string) => `article ${id}`,
  form: (id: string) => `form ${id}`,
  request: (id: string) => `request ${id}`,
  requestForm: (id: string) => `requestForm ${id}`,
  draft: (id: string) => `draft ${id}`,
  dataset: (id: string) => `dataset ${id}`,
};

interface KnowledgeBaseState {
  settings: unknown;
  lists: ByKey<PagedList>;
  records: Record<string, Loaded | undefined>;
  uploadedFiles: Attachment[];
  /**
   * A count, not a flag, because several uploads can run at once and the first to finish must not
   * end the loading state.
   */
  uploadsUnderWay: number;
  searchText: string;
  recentSearches: string[];
}

/**
 * With `a, b` stored, searching for `b` gives `b, a`: the new query goes first and the set drops
 * its older copy. The sixth distinct query pushes out the oldest.
 */
const RECENT_SEARCHES = 5;
/**
 * What hasn't been asked for counts as loading, so a page doesn't show an empty list before its
 * first request is sent. `NO_RECORD` does the same for records.
 */
const NOT_ASKED: PagedList<never> = loading(noPages());
const NO_RECORD: Loaded<never> = { value: null, loading: true, error: false };

const initialState: KnowledgeBaseState = {
  settings: null,
  lists: {},
  records: {},
  uploadedFiles: [],
  uploadsUnderWay: 0,
  searchText: '',
  recentSearches: [],
};

const withList = (
  state: KnowledgeBaseState,
  key: string,
  change: (list: PagedList) => PagedList,
): KnowledgeBaseState => ({ ...state, lists: withEntry(state.lists, key, NOT_ASKED, change) });

/**
 * Merges `change` into the entry, so fields it leaves out keep their value. `RecordLoaded` can
 * omit `error` because `RecordRequested` has already cleared it.
 */
const withRecord = (state: KnowledgeBaseState, key: string, change: Partial<Loaded>): KnowledgeBaseState => ({
  ...state,
  records: { ...state.records, [key]: { ...(state.records[key] ?? NO_RECORD), ...change } },
});

/** Search results have no id of their own. */
const keyOf = (row: unknown) => (row as { id?: string }).id ?? row;

/** Categories and articles of a list are also known by their ids. */
function withEntities(state: KnowledgeBaseState, key: string, items: readonly unknown[]): KnowledgeBaseState {
  // The space in the prefix is part of the key format. Other lists return the state untouched, so
  // their rows needn't have an id. For the two kinds that match, the row replaces the whole
  // record, including a fuller one loaded before.
  const recordKey = key === Key.categories ? Key.category : key.startsWith('articles ') ? Key.article : null;
  if (!recordKey) return state;
  const entries = (items as { id: string }[]).map(value => [
    recordKey(value.id),
    { value, loading: false, error: false },
  ]);
  return { ...state, records: { ...state.records, ...Object.fromEntries(entries) } };
}

/**
 * Requesting a first page sets `next` to null. As `nextPage` sends nothing without a cursor, a
 * further page can't be asked for with the old cursor while the list starts afresh. A further page
 * keeps the cursor while it loads. `PageLoaded` files the rows as records and as a list in one
 * step, so no selector sees one without the other.
 */
export const knowledgeBaseFeature = createFeature({
  name: 'knowledgeBase',
  reducer: createReducer(
    initialState,
    on(Hrsd.LoadClientSettingsSuccess, (state, { payload }): KnowledgeBaseState => ({ ...state, ...payload })),

    on(Hrsd.PageRequested, (state, { payload: { key, isFirst } }) =>
      withList(state, key, list => ({ ...loading(list), next: isFirst ? null : list.next })),
    ),
    on(Hrsd.PageLoaded, (state, { payload: { key, ...page } }) =>
      withList(withEntities(state, key, page.rows), key, list => withPage(list, page, keyOf)),
    ),
    on(Hrsd.PageFailed, (state, { payload: { key, error } }) => withList(state, key, list => failed(list, error))),
    on(Hrsd.LoadDatasetValues, state => withList(state, Key.datasetValues, () => NOT_ASKED)),

    on(Hrsd.RecordRequested, (state, { payload }) => withRecord(state, payload.key, { loading: true, error: false })),
    on(Hrsd.RecordLoaded, (state, { payload: { key, value } }) => withRecord(state, key, { value, loading: false })),
    on(Hrsd.RecordFailed, (state, { payload }) => withRecord(state, payload.key, { loading: false, error: true })),
    on(Hrsd.LoadDraftForm, Hrsd.LoadRequestForEditing, state => withRecord(state, Key.currentForm, NO_RECORD)),

    on(Hrsd.SearchTextChanged, (state, { payload }) =>
      withList({ ...state, ...payload }, Key.search, list => ({ ...list, value: [] })),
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
 * Each call builds a new selector with its own memory, so callers with a changing key should keep
 * the result and not call this on every read. `T` is only a cast: the key decides what the rows
 * really are.
 */
export const getList = <T>(key: string) =>
  createSelector(selectLists, lists => (lists[key] ?? NOT_ASKED) as PagedList<T>);
const getRecord = <T>(key: string) =>
  createSelector(selectRecords, records => (records[key] ?? NO_RECORD) as Loaded<T>);

export const getCategories = getList<Category>(Key.categories);
export const getCategory = (id: string) => getRecord<Category>(Key.category(id));
/**
 * Tells whether the list of categories is loading, not a single category.
 */
export const getCategoryLoading = createSelector(getCategories, ({ loading }) => loading);
/**
 * Ids without a loaded record are skipped, as `flatMap` flattens the empty array away. If only the
 * second of two ids is loaded, the result has one category.
 */
export const getCategoryByIds = (ids: readonly string[]) =>
  createSelector(selectRecords, records => ids.flatMap(id => (records[Key.category(id)]?.value as Category) ?? []));
export const getCategoryForms = (slug: string, isDefault: boolean) => getList<RequestForm>(Key.forms(slug, isDefault));

export const getArticle = (id: string) => getRecord<Article>(Key.article(id));
export const getArticles = (query: Hrsd.ArticlesQuery) => getList<Article>(Key.articles(query));
/**
 * Finds the list only if `categoryIds` has the same order as in the load. The article itself is
 * left out, so the result can be empty though the list has a row.
 */
export const getRelatedArticlesForArticleByAssociatedCategoryIds = (props: {
  categoryIds: string[];
  articleId: string;
}) =>
  createSelector(getArticles({ categoriesIds: props.categoryIds, isRelatedArticles: true }), list => ({
    ...list,
    value: list.value.filter(({ id }) => id !== props.articleId),
  }));

export const getRequestFormDetailsByFormId = (id: string) => getRecord<RequestForm>(Key.form(id));
/** A request that is being edited, or a draft that is being resumed. */
export const currentRequestForm = getRecord<RequestForm>(Key.currentForm);

export const getRequests = (group: readonly RequestStatus[]) => getList<HelpRequest>(Key.requests(group));
export const getDrafts = getList<Draft>(Key.drafts);
export const getRequest = (id: string) => getRecord<HelpRequest>(Key.request(id));
/**
 * Kept apart from the records of `getRequestFormDetailsByFormId`, so equal ids don't collide.
 */
export const getRequestForm = (id: string) => getRecord<RequestForm>(Key.requestForm(id));
export const getComments = (requestId: string) => getList<RequestComment>(Key.comments(requestId));

/**
 * Gives drafts and open requests one shape. Drafts get their status from the selector, which sets
 * `DRAFT` over whatever the row holds.
 */
export interface LandingItem {
  requestId: string;
  formId: string;
  name: string | null;
  status: RequestStatus;
}

/** What the user has begun or waits for, drafts first. */
export const getLandingItems = createSelector(getDrafts, getRequests(OPEN_GROUP), (drafts, open) => ({
  loading: drafts.loading || open.loading,
  error: drafts.error || open.error,
  items: [...drafts.value.map(draft => ({ ...draft, status: RequestStatus.DRAFT })), ...open.value].map(
    ({ id, form_id, name, status }): LandingItem => ({ requestId: id, formId: form_id, name, status }),
  ),
}));

export const getDatasetDetailById = (id: string) => getRecord<DatasetLevel[]>(Key.dataset(id));
const getDatasetList = getList<DatasetValue>(Key.datasetValues);
export const getDatasetValues = createSelector(getDatasetList, ({ value }) => value);
export const getDatasetValuesLoading = createSelector(getDatasetList, ({ loading }) => loading);
/**
 * False while a first page loads, because its request has set `next` to null.
 */
export const getDatasetValuesHasMore = createSelector(getDatasetList, ({ next }) => next !== null);
export const getDatasetValuesError = createSelector(getDatasetList, ({ error }) => error);

export const getUploadedFiles = knowledgeBaseFeature.selectUploadedFiles;
export const getUploadFileLoading = createSelector(knowledgeBaseFeature.selectUploadsUnderWay, count => count > 0);

export const getSearchResults = getList<SearchResult>(Key.search);
