/*
 * Keeps the searched list of opportunities in an NgRx feature and fetches it page by page.
 * Entering the list page or narrowing the criteria leads to a reload, while a plain load asks for
 * the page after the ones already held. The reducer runs before the effects see an action, so the
 * load effect reads criteria and next offset that are already up to date. The answer comes back as
 * a success or fail action, which the reducer merges into the list.
 */
import { Injectable, inject } from '@angular/core';
import { environment, withPayload } from '@frame/contracts';
import { GatewayClient } from '@frame/http';
import { navigatedToPage } from '@frame/navigation';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, createAction, createFeature, createReducer, createSelector, on } from '@ngrx/store';
import { injectSettle } from '@tovira/core/state/settle';
import { failed, loading } from '@tovira/core/state/loadable';
import { noPages, withPage, type Paged } from '@tovira/core/state/paged';
import { filter, map, switchMap, type Observable } from 'rxjs';
import {
  OPPORTUNITIES_SEARCH_PATH,
  OpportunityStatus,
  type Opportunity,
  type OpportunitySearch,
} from './opportunities-api';

export interface OpportunityCriteria {
  status: OpportunityStatus;
  query: string;
  filters: string[];
}

/**
 * Serves both as the criteria of the initial state and as the default of the service call.
 */
const ALL: OpportunityCriteria = { status: OpportunityStatus.All, query: '', filters: [] };

export const LoadOpportunities = createAction('[Opportunities] Load');
export const ReloadOpportunities = createAction('[Opportunities] Reload');
/**
 * The payload is merged over the current criteria, so { query: 'nurse' } keeps the status and
 * filters. A given filters array replaces the old one as a whole.
 */
export const NarrowOpportunities = createAction(
  '[Opportunities Page] Narrow',
  withPayload<Partial<OpportunityCriteria>>(),
);
const LoadOpportunitiesSuccess = createAction(
  '[Opportunities API] Load Success',
  withPayload<{ rows: Opportunity[]; next: number | null; isFirst: boolean }>(),
);
const LoadOpportunitiesFail = createAction('[Opportunities API] Load Fail', withPayload<{ error: unknown }>());

interface OpportunitiesState {
  list: Paged<Opportunity>;
  criteria: OpportunityCriteria;
}

/**
 * After a failure the offset must not stay null while rows are held, or the user could not ask for
 * more. A failed reload over 30 held rows gets next = 30, a failed further page keeps the offset
 * it had, and a failure with no rows leaves null. A load without a next offset returns the same
 * state, because the effect sends no request that could end a loading state.
 */
export const opportunitiesFeature = createFeature({
  name: 'opportunities',
  reducer: createReducer<OpportunitiesState>(
    { list: noPages(), criteria: ALL },
    on(LoadOpportunities, state => (state.list.next ? { ...state, list: loading(state.list) } : state)),
    // No further page may join a list that is loaded anew.
    on(ReloadOpportunities, state => ({ ...state, list: { ...loading(state.list), next: null } })),
    on(NarrowOpportunities, (state, { payload }) => ({
      list: noPages(),
      criteria: { ...state.criteria, ...payload },
    })),
    on(LoadOpportunitiesSuccess, (state, { payload }) => ({
      ...state,
      list: withPage(state.list, payload, ({ id }) => id),
    })),
    on(LoadOpportunitiesFail, (state, { payload: { error } }) => ({
      ...state,
      list: { ...failed(state.list, error), next: state.list.next ?? (state.list.value.length || null) },
    })),
  ),
});

export const getOpportunitiesTotal = createSelector(opportunitiesFeature.selectList, ({ value }) => value.length);
/**
 * False during a reload as well, since the reducer clears the offset until the answer is in.
 */
export const getOpportunitiesHasMore = createSelector(opportunitiesFeature.selectList, ({ next }) => next !== null);

@Injectable({ providedIn: 'root' })
export class OpportunitiesService {
  private readonly gateway = inject(GatewayClient);
  readonly pageSize = inject(environment).defaultPageSize ?? 30;

  getOpportunities(top: number, skip = this.pageSize, { status, query, filters } = ALL): Observable<Opportunity[]> {
    const search: OpportunitySearch = {
      search_locale: 'en_US',
      top: String(top),
      skip: String(skip),
      'opportunity-search': query,
      'sharing-filter': status,
      filters,
    };
    return this.gateway.post(OPPORTUNITIES_SEARCH_PATH, search);
  }
}

@Injectable()
export class OpportunitiesEffects {
  private readonly actions = inject(Actions);
  private readonly opportunitiesService = inject(OpportunitiesService);
  private readonly state = inject(Store).selectSignal(opportunitiesFeature.selectOpportunitiesState);
  private readonly settle = injectSettle();

  readonly navigatedToOpportunities$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('OpportunitiesListPage'),
      map(() => ReloadOpportunities()),
    ),
  );

  /**
   * The new criteria are in the state before this reload is dispatched, so the request is made
   * with them.
   */
  readonly narrow$ = createEffect(() =>
    this.actions.pipe(
      ofType(NarrowOpportunities),
      map(() => ReloadOpportunities()),
    ),
  );

  /**
   * A reload starts at 0 and a load at the stored offset. The filter tests for null rather than
   * for a falsy value, so that 0 passes. It stands before switchMap, so a load that comes during a
   * reload is dropped without cancelling it; a request that does pass replaces the one in flight.
   */
  readonly load$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadOpportunities, ReloadOpportunities),
      map(({ type }) => (type === ReloadOpportunities.type ? 0 : this.state().list.next)),
      filter(skip => skip !== null),
      switchMap(skip => {
        const { pageSize } = this.opportunitiesService;
        // A full page suggests that more rows follow: with a page size of 30, 30 rows at skip 30
        // give next = 60, and 12 rows give null. If the last page happens to be full, one more
        // request brings no rows and ends the list.
        return this.settle(
          this.opportunitiesService.getOpportunities(pageSize, skip, this.state().criteria),
          rows =>
            LoadOpportunitiesSuccess({
              rows,
              next: rows.length === pageSize ? skip + pageSize : null,
              isFirst: skip === 0,
            }),
          error => LoadOpportunitiesFail({ error }),
        );
      }),
    ),
  );
}
