import type { HttpResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { LoggerService } from '@frame/contracts';
import { FeatureFlagsService } from '@frame/feature-flags';
import { requiredBody } from '@frame/http';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { injectSettle } from '@tovira/core/state/settle';
import { AnalyticsNavPushPage } from '@tovira/core/state';
import {
  exhaustMap,
  filter,
  groupBy,
  map,
  merge,
  mergeMap,
  startWith,
  switchMap,
  take,
  takeUntil,
  type Observable,
} from 'rxjs';
import {
  HrsdArticlesService,
  HrsdCategoriesService,
  HrsdClientService,
  HrsdDatasetService,
  HrsdFormsService,
  HrsdRequestDraftService,
  HrsdRequestsService,
} from '../hrsd-api.services';
import {
  CLOSED_GROUP,
  EMBED,
  NEXT_CURSOR,
  OPEN_GROUP,
  PAGE_SIZE,
  type Article,
  type ArticleFilters,
  type RequestForm,
} from '../knowledge-base-api';
import * as Hrsd from './knowledge-base.actions';
import { Key, knowledgeBaseFeature } from './knowledge-base.feature';

type Trigger<Payload> = { type: string } & ((payload: never) => { payload: Payload });
type PageAnswer = Observable<HttpResponse<unknown[]>>;

export const ALL_CATEGORIES = { perPage: 100 };
const FIRST_PAGE = { perPage: PAGE_SIZE, embed: EMBED };

export const loadRequestLists = () => [
  Hrsd.LoadRequests({ ...FIRST_PAGE, status: OPEN_GROUP }),
  Hrsd.LoadRequests({ ...FIRST_PAGE, status: CLOSED_GROUP }),
  Hrsd.LoadDrafts(FIRST_PAGE),
];

export const loadRequest = (id: string, status?: string | null) => [
  Hrsd.LoadRequestDetail({ id, embed: EMBED, status }),
  Hrsd.LoadRequestFormDefinition({ id }),
  Hrsd.LoadRequestComments({ requestId: id, perPage: PAGE_SIZE }),
];

function filtersOf(query: Hrsd.ArticlesQuery): ArticleFilters {
  const { isRelatedArticles: _, ...filters } = query;
  return filters;
}

/** All that HR help reads. A failure shows in the place of the list or record, with another try. */
@Injectable()
export class KnowledgeBaseLoadEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly flags = inject(FeatureFlagsService);
  private readonly logger = inject(LoggerService);
  private readonly settle = injectSettle();
  private readonly hrsdClientService = inject(HrsdClientService);
  private readonly hrsdCategoriesService = inject(HrsdCategoriesService);
  private readonly hrsdArticlesService = inject(HrsdArticlesService);
  private readonly hrsdFormsService = inject(HrsdFormsService);
  private readonly hrsdDatasetService = inject(HrsdDatasetService);
  private readonly hrsdRequestsService = inject(HrsdRequestsService);
  private readonly hrsdRequestDraftService = inject(HrsdRequestDraftService);
  private readonly lists = this.store.selectSignal(knowledgeBaseFeature.selectLists);
  private readonly records = this.store.selectSignal(knowledgeBaseFeature.selectRecords);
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

  readonly loadKnowledgeBaseCategoryPage$ = createEffect(() =>
    this.payloadsOf(Hrsd.CategoryPageEntered).pipe(
      switchMap(({ categoryId }) =>
        this.whenOffered([
          Hrsd.LoadArticles({ perPage: PAGE_SIZE, categoriesIds: [categoryId] }),
          Hrsd.LoadClientSettings(),
          Hrsd.LoadCategories(ALL_CATEGORIES),
          ...(this.holds(Key.category(categoryId)) ? [] : [Hrsd.LoadCategoryDetail({ categoryId })]),
        ]),
      ),
    ),
  );

  readonly loadKnowledgeBaseArticlePage$ = createEffect(() =>
    this.payloadsOf(Hrsd.ArticlePageEntered).pipe(
      switchMap(({ articleId: id }) =>
        this.whenOffered([
          Hrsd.LoadClientSettings(),
          ...(this.holds(Key.article(id)) ? [] : [Hrsd.LoadArticle({ id })]),
        ]),
      ),
    ),
  );

  readonly loadKnowledgeBaseRequestsPage$ = createEffect(() =>
    this.actions.pipe(
      ofType(Hrsd.RequestsPageEntered),
      switchMap(() => this.whenOffered(loadRequestLists())),
    ),
  );

  readonly loadKnowledgeBaseRequestDetailPage$ = createEffect(() =>
    this.payloadsOf(Hrsd.RequestDetailPageEntered).pipe(
      switchMap(({ requestId, status }) => this.whenOffered(loadRequest(requestId, status))),
    ),
  );

  // What follows from an answer

  readonly loadCategoryDetailsForArticles$ = createEffect(() =>
    this.loadedPages<Article>('articles ').pipe(
      mergeMap(articles => [...new Set(articles.flatMap(({ categories_ids }) => categories_ids))]),
      filter(categoryId => !this.holds(Key.category(categoryId))),
      map(categoryId => Hrsd.LoadCategoryDetail({ categoryId })),
    ),
  );

  readonly loadDefaultFormDetails$ = createEffect(() =>
    this.loadedPages<RequestForm>(Key.forms('', true)).pipe(
      mergeMap(forms => forms.slice(0, 1).map(({ id }) => Hrsd.LoadFormDetails({ formId: id }))),
    ),
  );

  readonly trackCategories$ = createEffect(() =>
    this.loadedPages(Key.categories).pipe(map(() => AnalyticsNavPushPage({ name: 'Mobile HRSD - Categories Loaded' }))),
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
          error => {
            this.logger.info('Unable to load the client settings for current session', { context: { error } });
            return Hrsd.LoadClientSettingsFail({ error });
          },
        ),
      ),
    ),
  );

  readonly loadCategoryDetail$ = createEffect(() =>
    this.record(this.payloadsOf(Hrsd.LoadCategoryDetail), ({ categoryId }) => [
      Key.category(categoryId),
      this.hrsdCategoriesService.getCategoryDetail(categoryId),
    ]),
  );

  readonly loadArticle$ = createEffect(() =>
    this.record(this.payloadsOf(Hrsd.LoadArticle), ({ id }) => [
      Key.article(id),
      this.hrsdArticlesService.getArticle(id),
    ]),
  );

  readonly loadFormDetails$ = createEffect(() =>
    this.record(this.payloadsOf(Hrsd.LoadFormDetails), ({ formId }) => [
      Key.form(formId),
      this.hrsdFormsService.getFormDetails(formId),
    ]),
  );

  readonly loadRequestDetail$ = createEffect(() =>
    this.record(this.payloadsOf(Hrsd.LoadRequestDetail), ({ id, embed }) => [
      Key.request(id),
      this.hrsdRequestsService.getRequest(id, embed),
    ]),
  );

  readonly loadRequestFormDefinition$ = createEffect(() =>
    this.record(this.payloadsOf(Hrsd.LoadRequestFormDefinition), ({ id }) => [
      Key.requestForm(id),
      this.hrsdRequestsService.getRequestForm(id),
    ]),
  );

  readonly loadDraftDetails$ = createEffect(() =>
    this.record(this.payloadsOf(Hrsd.LoadDraftDetails), ({ draftId, embed }) => [
      Key.draft(draftId),
      this.hrsdRequestDraftService.getDraft(draftId, embed),
    ]),
  );

  readonly loadDatasetDetail$ = createEffect(() =>
    this.record(this.payloadsOf(Hrsd.LoadDatasetDetail), ({ datasetId }) => [
      Key.dataset(datasetId),
      this.hrsdDatasetService.getDatasetDetail(datasetId),
    ]),
  );

  /** One stream for both: a late draft must not fill the form of a request. */
  readonly loadCurrentRequestForm$ = createEffect(() =>
    this.record(
      merge(
        this.payloadsOf(Hrsd.LoadDraftForm).pipe(
          map(({ draftId, embed }) => this.hrsdRequestDraftService.getDraftForm(draftId, embed)),
        ),
        this.payloadsOf(Hrsd.LoadRequestForEditing).pipe(
          map(({ request }) => this.hrsdRequestsService.getRequestForm(request.id)),
        ),
      ),
      form$ => [Key.currentForm, form$],
    ),
  );

  // First pages

  readonly loadCategories$ = createEffect(() =>
    this.firstPage(Hrsd.LoadCategories, ({ perPage }) => [
      Key.categories,
      this.hrsdCategoriesService.getCategories(perPage),
    ]),
  );

  readonly loadCategoryForms$ = createEffect(() =>
    this.firstPage(Hrsd.LoadCategoryForms, ({ categoryId, isDefault }) => [
      Key.forms(categoryId, isDefault),
      this.hrsdFormsService.getForms(categoryId, isDefault),
    ]),
  );

  readonly loadArticles$ = createEffect(() =>
    this.firstPage(Hrsd.LoadArticles, query => [
      Key.articles(query),
      this.hrsdArticlesService.getArticles(query.perPage, filtersOf(query)),
    ]),
  );

  readonly loadRequests$ = createEffect(() =>
    this.firstPage(Hrsd.LoadRequests, ({ perPage, status, embed }) => [
      Key.requests(status),
      this.hrsdRequestsService.getRequests(perPage, null, status, embed),
    ]),
  );

  readonly loadDrafts$ = createEffect(() =>
    this.firstPage(Hrsd.LoadDrafts, ({ perPage, embed }) => [
      Key.drafts,
      this.hrsdRequestDraftService.getDrafts(perPage, null, embed),
    ]),
  );

  readonly loadRequestComments$ = createEffect(() =>
    this.firstPage(Hrsd.LoadRequestComments, ({ perPage, requestId }) => [
      Key.comments(requestId),
      this.hrsdRequestsService.getRequestComments(perPage, requestId),
    ]),
  );

  readonly loadDatasetValues$ = createEffect(() =>
    this.firstPage(Hrsd.LoadDatasetValues, ({ perPage, datasetId, dimensionId }) => [
      Key.datasetValues,
      this.hrsdDatasetService.getDatasetValues(perPage, datasetId, dimensionId),
    ]),
  );

  readonly search$ = createEffect(() =>
    this.firstPage(Hrsd.Search, ({ languageCode, searchText }) => [
      Key.search,
      this.hrsdArticlesService.search(languageCode, searchText),
    ]),
  );

  // Further pages

  readonly loadMoreDatasetValues$ = createEffect(() =>
    this.nextPage(
      Hrsd.LoadMoreDatasetValues,
      'Unable to load more dataset values',
      () => Key.datasetValues,
      ({ perPage, datasetId, dimensionId }, cursor) =>
        this.hrsdDatasetService.getDatasetValues(perPage, datasetId, dimensionId, cursor),
    ),
  );

  readonly loadMoreDrafts$ = createEffect(() =>
    this.nextPage(
      Hrsd.LoadMoreDrafts,
      'Unable to load more request drafts',
      () => Key.drafts,
      ({ perPage, embed }, cursor) => this.hrsdRequestDraftService.getDrafts(perPage, cursor, embed),
    ),
  );

  readonly loadMoreOpenRequests$ = createEffect(() =>
    this.nextPage(
      Hrsd.LoadMoreOpenRequests,
      'Unable to load more open requests',
      () => Key.requests(OPEN_GROUP),
      ({ perPage, embed }, cursor) => this.hrsdRequestsService.getRequests(perPage, cursor, OPEN_GROUP, embed),
    ),
  );

  readonly loadMoreClosedRequests$ = createEffect(() =>
    this.nextPage(
      Hrsd.LoadMoreClosedRequests,
      'Unable to load more closed requests',
      () => Key.requests(CLOSED_GROUP),
      ({ perPage, embed }, cursor) => this.hrsdRequestsService.getRequests(perPage, cursor, CLOSED_GROUP, embed),
    ),
  );

  readonly loadMoreRequestComments$ = createEffect(() =>
    this.nextPage(
      Hrsd.LoadMoreRequestComments,
      'Unable to load more request comments',
      ({ requestId }) => Key.comments(requestId),
      ({ perPage, requestId }, cursor) => this.hrsdRequestsService.getRequestComments(perPage, requestId, cursor),
    ),
  );

  readonly loadMoreArticles$ = createEffect(() =>
    this.nextPage(
      Hrsd.LoadMoreArticles,
      'Unable to load more articles for the employee',
      Key.articles,
      (query, cursor) => this.hrsdArticlesService.getArticles(PAGE_SIZE, filtersOf(query), cursor),
    ),
  );

  readonly loadMoreCategories$ = createEffect(() =>
    this.nextPage(
      Hrsd.LoadMoreCategories,
      'Unable to load more categories',
      () => Key.categories,
      ({ perPage }, cursor) => this.hrsdCategoriesService.getCategories(perPage, cursor),
    ),
  );

  private payloadsOf<Payload>(trigger: Trigger<Payload>): Observable<Payload> {
    return this.actions.pipe(
      ofType<Action & { payload: Payload }>(trigger.type),
      map(({ payload }) => payload),
    );
  }

  /** A page that is opened by its address may be there before the flags are. */
  private whenOffered(loads: Action[]): Observable<Action> {
    return this.flags.isOn('HRSD_HR_HELP').pipe(
      filter(Boolean),
      take(1),
      mergeMap(() => loads),
    );
  }

  private holds(key: string): boolean {
    return !!this.records()[key]?.value;
  }

  private loadedPages<T>(keyStart: string): Observable<T[]> {
    return this.payloadsOf(Hrsd.PageLoaded).pipe(
      filter(({ key }) => key.startsWith(keyStart)),
      map(({ rows }) => rows as T[]),
    );
  }

  private record<Payload>(asked$: Observable<Payload>, plan: (payload: Payload) => [string, Observable<unknown>]) {
    return newestOfEachKey(asked$.pipe(map(plan)), (key, answer$) =>
      this.settle(
        answer$,
        value => Hrsd.RecordLoaded({ key, value }),
        error => Hrsd.RecordFailed({ key, error }),
      ).pipe(startWith(Hrsd.RecordRequested({ key }))),
    );
  }

  private firstPage<Payload>(trigger: Trigger<Payload>, plan: (payload: Payload) => [string, PageAnswer]) {
    return newestOfEachKey(this.payloadsOf(trigger).pipe(map(plan)), (key, answer$) => this.page(key, answer$));
  }

  private nextPage<Payload>(
    trigger: Trigger<Payload>,
    failure: string,
    keyOf: (payload: Payload) => string,
    ask: (payload: Payload, cursor: string) => PageAnswer,
  ): Observable<Action> {
    const plans$ = this.payloadsOf(trigger).pipe(
      mergeMap((payload): [string, PageAnswer][] => {
        const cursor = this.lists()[keyOf(payload)]?.next;
        return cursor ? [[keyOf(payload), ask(payload, cursor)]] : [];
      }),
    );
    return newestOfEachKey(plans$, (key, answer$) => {
      // Behind a fresh first page, this one would leave a gap or doubles.
      const restarts$ = this.payloadsOf(Hrsd.PageRequested).pipe(filter(page => page.key === key && page.isFirst));
      return this.page(key, answer$, failure).pipe(takeUntil(restarts$));
    });
  }

  /** @param failure what a further page logs when it fails; a first page has none */
  private page(key: string, answer$: PageAnswer, failure?: string): Observable<Action> {
    const isFirst = !failure;
    return this.settle(
      answer$,
      answer => Hrsd.PageLoaded({ key, isFirst, rows: requiredBody(answer), next: answer.headers.get(NEXT_CURSOR) }),
      error => {
        if (failure) this.logger.info(failure, { context: { error } });
        return Hrsd.PageFailed({ key, error });
      },
    ).pipe(startWith(Hrsd.PageRequested({ key, isFirst })));
  }
}

/** A newer load of one list or record replaces the older; different ones run side by side. */
function newestOfEachKey<Answer>(
  plans$: Observable<[string, Answer]>,
  run: (key: string, answer: Answer) => Observable<Action>,
): Observable<Action> {
  return plans$.pipe(
    groupBy(([key]) => key),
    mergeMap(ofKey$ => ofKey$.pipe(switchMap(plan => run(...plan)))),
  );
}
