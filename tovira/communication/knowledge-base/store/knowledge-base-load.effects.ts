/*
 * Turns actions into calls to the HR help services and their results into store updates. Page
 * actions fan out into load actions once the feature flag is on, and effects further down pick
 * these up. Most of those effects only pair an address in the store with the call that fills it;
 * the helper from `injectLoads` does the rest for single records, first pages and next pages.
 * `PageLoaded` actions in turn start loads that depend on the rows. Held records and settings are
 * looked up first where a repeated load would be needless.
 */
import { Injectable, inject } from '@angular/core';
import { FeatureFlagsService } from '@frame/feature-flags';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { AnalyticsNavPushPage } from '@tovira/core/state';
import { exhaustMap, filter, map, merge, mergeMap, switchMap, take, type Observable } from 'rxjs';
import {
  HrsdArticlesService,
  HrsdCategoriesService,
  HrsdClientService,
  HrsdDatasetService,
  HrsdFormsService,
  HrsdRequestDraftService,
  HrsdRequestsService,
} from '../hrsd-api.services';
import { CLOSED_GROUP, EMBED, OPEN_GROUP, PAGE_SIZE, type ArticleFilters } from '../knowledge-base-api';
import { articlesList, requestsList, type ArticlesQuery, type ListRows } from './knowledge-base-addresses';
import { injectLoads } from './knowledge-base-loads';
import * as Hrsd from './knowledge-base.actions';
import { knowledgeBaseFeature } from './knowledge-base.slice';

/**
 * One large page instead of the usual size, for places that want the categories at once. Beyond
 * 100, the rest still has to come through `LoadMoreCategories`.
 */
export const ALL_CATEGORIES = { perPage: 100 };
const FIRST_PAGE = { perPage: PAGE_SIZE, embed: EMBED };

/**
 * Only builds the actions; nothing loads until they are dispatched. Being a function, it gives
 * each caller a new array.
 */
export const loadRequestLists = () => [
  Hrsd.LoadRequests({ ...FIRST_PAGE, status: OPEN_GROUP }),
  Hrsd.LoadRequests({ ...FIRST_PAGE, status: CLOSED_GROUP }),
  Hrsd.LoadDrafts(FIRST_PAGE),
];

/**
 * The details, the form and the comments are separate loads that can arrive in any order or fail
 * on their own. The detail page therefore waits for the form before it shows the request.
 */
export const loadRequest = (id: string, status?: string | null) => [
  Hrsd.LoadRequestDetail({ id, embed: EMBED, status }),
  Hrsd.LoadRequestFormDefinition({ id }),
  Hrsd.LoadRequestComments({ requestId: id, perPage: PAGE_SIZE }),
];

function filtersOf(query: ArticlesQuery): ArticleFilters {
  // `isRelatedArticles` only decides which list in the store receives the rows. It is taken out
  // here so that the service gets nothing but real filters.
  const { isRelatedArticles: _, ...filters } = query;
  return filters;
}

/**
 * Loads HR help's lists and records. Pages show a failure in place of the list or record, with a button to try again.
 */
@Injectable()
export class KnowledgeBaseLoadEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly flags = inject(FeatureFlagsService);
  private readonly settle = injectSettle();
  private readonly loads = injectLoads();
  private readonly hrsdClientService = inject(HrsdClientService);
  private readonly hrsdCategoriesService = inject(HrsdCategoriesService);
  private readonly hrsdArticlesService = inject(HrsdArticlesService);
  private readonly hrsdFormsService = inject(HrsdFormsService);
  private readonly hrsdDatasetService = inject(HrsdDatasetService);
  private readonly hrsdRequestsService = inject(HrsdRequestsService);
  private readonly hrsdRequestDraftService = inject(HrsdRequestDraftService);
  /**
   * Signals rather than streams, so that a filter can look at the current state at the moment an
   * action passes, without subscribing to later changes.
   */
  private readonly records = this.store.selectSignal(knowledgeBaseFeature.selectRecords);
  /**
   * Once there are settings, `LoadClientSettings` is filtered out. Pages can thus dispatch it on
   * each entry without causing another call.
   */
  private readonly settings = this.store.selectSignal(knowledgeBaseFeature.selectSettings);

  // Pages

  readonly loadKnowledgeBasePage$ = createEffect(() =>
    this.actions.pipe(
      ofType(Hrsd.LandingPageEntered),
      switchMap(() =>
        this.whenOffered([
          Hrsd.LoadClientSettings(),
          Hrsd.LoadCategories(ALL_CATEGORIES),
          Hrsd.LoadRequests({ ...FIRST_PAGE, status: OPEN_GROUP }),
          Hrsd.LoadDrafts(FIRST_PAGE),
        ]),
      ),
    ),
  );

  /**
   * The articles are loaded on each entry, but the category's own record only if it isn't held
   * yet. `switchMap` drops an entry that is still waiting for the flag when the user moves on to
   * another category.
   */
  readonly loadKnowledgeBaseCategoryPage$ = createEffect(() =>
    this.loads
      .payloadsOf(Hrsd.CategoryPageEntered)
      .pipe(
        switchMap(({ categoryId }) =>
          this.whenOffered([
            Hrsd.LoadArticles({ perPage: PAGE_SIZE, categoriesIds: [categoryId] }),
            Hrsd.LoadClientSettings(),
            Hrsd.LoadCategories(ALL_CATEGORIES),
            ...(this.holds('category', categoryId) ? [] : [Hrsd.LoadCategoryDetail({ categoryId })]),
          ]),
        ),
      ),
  );

  /**
   * An article that is already held isn't fetched again, so coming back to it shows the stored
   * copy. With a held article, only the settings action is dispatched.
   */
  readonly loadKnowledgeBaseArticlePage$ = createEffect(() =>
    this.loads
      .payloadsOf(Hrsd.ArticlePageEntered)
      .pipe(
        switchMap(({ articleId: id }) =>
          this.whenOffered([
            Hrsd.LoadClientSettings(),
            ...(this.holds('article', id) ? [] : [Hrsd.LoadArticle({ id })]),
          ]),
        ),
      ),
  );

  /**
   * Fills the three lists of the requests page in one go, in the same way as other callers of
   * `loadRequestLists` would.
   */
  readonly loadKnowledgeBaseRequestsPage$ = createEffect(() =>
    this.actions.pipe(
      ofType(Hrsd.RequestsPageEntered),
      switchMap(() => this.whenOffered(loadRequestLists())),
    ),
  );

  /**
   * Reloads the request on each entry without looking at what is held, since its status and
   * comments can change between visits.
   */
  readonly loadKnowledgeBaseRequestDetailPage$ = createEffect(() =>
    this.loads
      .payloadsOf(Hrsd.RequestDetailPageEntered)
      .pipe(switchMap(({ requestId, status }) => this.whenOffered(loadRequest(requestId, status)))),
  );

  // Loads that follow other loads

  readonly loadCategoryDetailsForArticles$ = createEffect(() =>
    this.loadedPages('articles', 'relatedArticles').pipe(
      mergeMap(articles => [...new Set(articles.flatMap(({ categories_ids = [] }) => categories_ids))]),
      filter(categoryId => !this.holds('category', categoryId)),
      map(categoryId => Hrsd.LoadCategoryDetail({ categoryId })),
    ),
  );

  /**
   * Only the first default form gets its details. `slice(0, 1)` also covers a category without
   * one: it gives an empty array, and nothing is dispatched.
   */
  readonly loadDefaultFormDetails$ = createEffect(() =>
    this.loadedPages('defaultForms').pipe(
      mergeMap(forms => forms.slice(0, 1).map(({ id }) => Hrsd.LoadFormDetails({ formId: id }))),
    ),
  );

  /**
   * Reports to analytics per loaded page of categories, not per visit to the page that shows them.
   */
  readonly trackCategories$ = createEffect(() =>
    this.loadedPages('categories').pipe(map(() => AnalyticsNavPushPage({ name: 'Mobile HRSD - Categories Loaded' }))),
  );

  // Records

  readonly loadClientSettings$ = createEffect(() =>
    this.actions.pipe(
      ofType(Hrsd.LoadClientSettings),
      filter(() => !this.settings()),
      exhaustMap(() =>
        this.settle(
          this.hrsdClientService.getClientSettings(),
          settings => Hrsd.LoadClientSettingsSuccess({ settings }),
          error => Hrsd.LoadClientSettingsFail({ error }),
          'Unable to load the client settings for current session',
        ),
      ),
    ),
  );

  /**
   * The callback returns a pair: where the record goes, and the call that fetches it. The key must
   * be the id that readers look up, here the same one that `holds` checks.
   */
  readonly loadCategoryDetail$ = createEffect(() =>
    this.loads.record(this.loads.payloadsOf(Hrsd.LoadCategoryDetail), ({ categoryId }) => [
      { record: 'category', key: categoryId },
      this.hrsdCategoriesService.getCategoryDetail(categoryId),
    ]),
  );

  readonly loadArticle$ = createEffect(() =>
    this.loads.record(this.loads.payloadsOf(Hrsd.LoadArticle), ({ id }) => [
      { record: 'article', key: id },
      this.hrsdArticlesService.getArticle(id),
    ]),
  );

  /**
   * Fills the `form` record by form id. This is the blank form, as opposed to `requestForm`, which
   * belongs to one request.
   */
  readonly loadFormDetails$ = createEffect(() =>
    this.loads.record(this.loads.payloadsOf(Hrsd.LoadFormDetails), ({ formId }) => [
      { record: 'form', key: formId },
      this.hrsdFormsService.getFormDetails(formId),
    ]),
  );

  readonly loadRequestDetail$ = createEffect(() =>
    this.loads.record(this.loads.payloadsOf(Hrsd.LoadRequestDetail), ({ id, embed }) => [
      { record: 'request', key: id },
      this.hrsdRequestsService.getRequest(id, embed),
    ]),
  );

  /**
   * Keyed by the request's id, not by the form's, because the detail page knows only the former.
   * It doesn't clash with the `request` record under the same id, as the two are different kinds
   * of record.
   */
  readonly loadRequestFormDefinition$ = createEffect(() =>
    this.loads.record(this.loads.payloadsOf(Hrsd.LoadRequestFormDefinition), ({ id }) => [
      { record: 'requestForm', key: id },
      this.hrsdRequestsService.getRequestForm(id),
    ]),
  );

  readonly loadDraftDetails$ = createEffect(() =>
    this.loads.record(this.loads.payloadsOf(Hrsd.LoadDraftDetails), ({ draftId, embed }) => [
      { record: 'draft', key: draftId },
      this.hrsdRequestDraftService.getDraft(draftId, embed),
    ]),
  );

  /**
   * The whole levels of a dataset are one record; the values to choose from are a list and load
   * separately, page by page.
   */
  readonly loadDatasetDetail$ = createEffect(() =>
    this.loads.record(this.loads.payloadsOf(Hrsd.LoadDatasetDetail), ({ datasetId }) => [
      { record: 'dataset', key: datasetId },
      this.hrsdDatasetService.getDatasetDetail(datasetId),
    ]),
  );

  /**
   * One effect for both, so that a newer load cancels the older: a late draft must not fill in the form of a request.
   */
  readonly loadCurrentRequestForm$ = createEffect(() =>
    this.loads.record(
      merge(
        this.loads
          .payloadsOf(Hrsd.LoadDraftForm)
          .pipe(map(({ draftId, embed }) => this.hrsdRequestDraftService.getDraftForm(draftId, embed))),
        this.loads
          .payloadsOf(Hrsd.LoadRequestForEditing)
          .pipe(map(({ request }) => this.hrsdRequestsService.getRequestForm(request.id))),
      ),
      form$ => [{ record: 'currentForm' }, form$],
    ),
  );

  // First pages

  readonly loadCategories$ = createEffect(() =>
    this.loads.firstPage(Hrsd.LoadCategories, ({ perPage }) => [
      { list: 'categories' },
      this.hrsdCategoriesService.getCategories(perPage),
    ]),
  );

  /**
   * The flag does two jobs: it picks the list in the store and is passed on as a filter to the
   * service. Default and other forms of a category can thus load side by side without overwriting
   * each other.
   */
  readonly loadCategoryForms$ = createEffect(() =>
    this.loads.firstPage(Hrsd.LoadCategoryForms, ({ categoryId, isDefault }) => [
      { list: isDefault ? 'defaultForms' : 'otherForms', key: categoryId },
      this.hrsdFormsService.getForms(categoryId, isDefault),
    ]),
  );

  /**
   * The address is derived from the query itself. Category ids "a" and "b" give the key "a,b", so
   * the same ids in another order would name another list.
   */
  readonly loadArticles$ = createEffect(() =>
    this.loads.firstPage(Hrsd.LoadArticles, query => [
      articlesList(query),
      this.hrsdArticlesService.getArticles(query.perPage, filtersOf(query)),
    ]),
  );

  /**
   * One effect serves both groups, as the status array determines the key. The `null` stands where
   * later pages pass their cursor.
   */
  readonly loadRequests$ = createEffect(() =>
    this.loads.firstPage(Hrsd.LoadRequests, ({ perPage, status, embed }) => [
      requestsList(status),
      this.hrsdRequestsService.getRequests(perPage, null, status, embed),
    ]),
  );

  readonly loadDrafts$ = createEffect(() =>
    this.loads.firstPage(Hrsd.LoadDrafts, ({ perPage, embed }) => [
      { list: 'drafts' },
      this.hrsdRequestDraftService.getDrafts(perPage, null, embed),
    ]),
  );

  /**
   * Comments are kept per request, so a late answer for one request can't turn up in the
   * conversation of another.
   */
  readonly loadRequestComments$ = createEffect(() =>
    this.loads.firstPage(Hrsd.LoadRequestComments, ({ perPage, requestId }) => [
      { list: 'comments', key: requestId },
      this.hrsdRequestsService.getRequestComments(perPage, requestId),
    ]),
  );

  /**
   * There is one list without a key for all selects, so it holds the values of a single select at
   * a time. `dimensionId` narrows the call but isn't part of the address.
   */
  readonly loadDatasetValues$ = createEffect(() =>
    this.loads.firstPage(Hrsd.LoadDatasetValues, ({ perPage, datasetId, dimensionId }) => [
      { list: 'datasetValues' },
      this.hrsdDatasetService.getDatasetValues(perPage, datasetId, dimensionId),
    ]),
  );

  /**
   * Results share one list whatever the search text, and there is no effect for a next page of
   * them here.
   */
  readonly search$ = createEffect(() =>
    this.loads.firstPage(Hrsd.Search, ({ languageCode, searchText }) => [
      { list: 'searchResults' },
      this.hrsdArticlesService.search(languageCode, searchText),
    ]),
  );

  // Further pages

  readonly loadMoreDatasetValues$ = createEffect(() =>
    this.loads.nextPage(
      Hrsd.LoadMoreDatasetValues,
      'Unable to load more dataset values',
      () => ({ list: 'datasetValues' }),
      ({ perPage, datasetId, dimensionId }, cursor) =>
        this.hrsdDatasetService.getDatasetValues(perPage, datasetId, dimensionId, cursor),
    ),
  );

  /**
   * The function for the address is separate from the one for the call, because the cursor belongs
   * to the list that the address names and must be known before the call is made. The text
   * describes the failure.
   */
  readonly loadMoreDrafts$ = createEffect(() =>
    this.loads.nextPage(
      Hrsd.LoadMoreDrafts,
      'Unable to load more request drafts',
      () => ({ list: 'drafts' }),
      ({ perPage, embed }, cursor) => this.hrsdRequestDraftService.getDrafts(perPage, cursor, embed),
    ),
  );

  /**
   * The group is fixed in both functions, since the action carries none. They must agree: a cursor
   * from the open list is only meaningful for a call with the same statuses.
   */
  readonly loadMoreOpenRequests$ = createEffect(() =>
    this.loads.nextPage(
      Hrsd.LoadMoreOpenRequests,
      'Unable to load more open requests',
      () => requestsList(OPEN_GROUP),
      ({ perPage, embed }, cursor) => this.hrsdRequestsService.getRequests(perPage, cursor, OPEN_GROUP, embed),
    ),
  );

  /**
   * Kept apart from the open requests so that each list continues from its own cursor.
   */
  readonly loadMoreClosedRequests$ = createEffect(() =>
    this.loads.nextPage(
      Hrsd.LoadMoreClosedRequests,
      'Unable to load more closed requests',
      () => requestsList(CLOSED_GROUP),
      ({ perPage, embed }, cursor) => this.hrsdRequestsService.getRequests(perPage, cursor, CLOSED_GROUP, embed),
    ),
  );

  /**
   * Here the address depends on the action, because there is a list of comments for each request;
   * the cursor comes from that request's list.
   */
  readonly loadMoreRequestComments$ = createEffect(() =>
    this.loads.nextPage(
      Hrsd.LoadMoreRequestComments,
      'Unable to load more request comments',
      ({ requestId }) => ({ list: 'comments', key: requestId }),
      ({ perPage, requestId }, cursor) => this.hrsdRequestsService.getRequestComments(perPage, requestId, cursor),
    ),
  );

  /**
   * `articlesList` is passed as it is, so the action must carry the same category ids and the same
   * related flag as the first load. Otherwise it would name a different list, with a different
   * cursor.
   */
  readonly loadMoreArticles$ = createEffect(() =>
    this.loads.nextPage(
      Hrsd.LoadMoreArticles,
      'Unable to load more articles for the employee',
      articlesList,
      (query, cursor) => this.hrsdArticlesService.getArticles(PAGE_SIZE, filtersOf(query), cursor),
    ),
  );

  /**
   * Takes the page size from the action, so a caller should stay with the size of the first page,
   * such as the 100 of `ALL_CATEGORIES`.
   */
  readonly loadMoreCategories$ = createEffect(() =>
    this.loads.nextPage(
      Hrsd.LoadMoreCategories,
      'Unable to load more categories',
      () => ({ list: 'categories' }),
      ({ perPage }, cursor) => this.hrsdCategoriesService.getCategories(perPage, cursor),
    ),
  );

  /** A page that is opened by its URL can start before the feature flags have been loaded. */
  private whenOffered(loads: Action[]): Observable<Action> {
    // Waits until the flag is on and then emits the loads one after another. `take(1)` ends the
    // wait: without it, a flag that is reported again would repeat the loads. If the flag stays
    // off, nothing is loaded.
    return this.flags.isOn('HRSD_HR_HELP').pipe(
      filter(Boolean),
      take(1),
      mergeMap(() => loads),
    );
  }

  private holds(record: 'category' | 'article', id: string): boolean {
    // An entry without a value counts as not held, so a record whose load has failed is tried
    // again on the next occasion. For articles in categories 1, 2 and 2, 3, the ids 1, 2 and 3 are
    // each checked once.
    return !!this.records()[record][id]?.value;
  }

  private loadedPages<List extends keyof ListRows>(...names: List[]): Observable<ListRows[List][]> {
    // Filters by the list's name, after which the cast ties the rows to that name. The compiler
    // can't check this link, so it relies on `PageLoaded` carrying rows that fit its `list`.
    return this.loads.payloadsOf(Hrsd.PageLoaded).pipe(
      filter(({ list }) => (names as string[]).includes(list)),
      map(({ rows }) => rows as ListRows[List][]),
    );
  }
}
