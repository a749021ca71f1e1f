/*
 * Holds the loaded opportunities together with the criteria they were requested for. The reducer's
 * main concern is `list.next`, the offset of the next page: null means that none may be requested,
 * and the effects rely on that. A narrowing discards the list, a reload blocks further pages, and
 * success or failure sets the offset anew.
 */
import { withPayload } from '@frame/contracts';
import { failed, loading } from '@frame/state/loadable';
import { createAction, createFeature, createReducer, createSelector, on } from '@ngrx/store';
import { noPages, withPage, type Paged } from '@tovira/core/state/paged';
import { OpportunityStatus, type Opportunity } from './opportunities-api';

interface OpportunityCriteria {
  status: OpportunityStatus;
  query: string;
  filters: string[];
}

/**
 * Serves as initial state, as default of the service and as payload that resets all three
 * criteria.
 */
export const ALL_OPPORTUNITIES: OpportunityCriteria = { status: OpportunityStatus.All, query: '', filters: [] };

export const LoadOpportunities = createAction('[Opportunities] Load');
export const ReloadOpportunities = createAction('[Opportunities] Reload');
/**
 * Carries just the criteria that change: `{ status }` keeps the query and the filters.
 */
export const NarrowOpportunities = createAction(
  '[Opportunities Page] Narrow',
  withPayload<Partial<OpportunityCriteria>>(),
);
/**
 * `next` is null after the last page; `isFirst` marks the answer to a request at offset 0.
 */
export const LoadOpportunitiesSuccess = createAction(
  '[Opportunities API] Load Success',
  withPayload<{ rows: Opportunity[]; next: number | null; isFirst: boolean }>(),
);
export const LoadOpportunitiesFail = createAction('[Opportunities API] Load Fail', withPayload<{ error: unknown }>());

interface OpportunitiesState {
  list: Paged<Opportunity>;
  criteria: OpportunityCriteria;
}

/**
 * `LoadOpportunities` without a `next` leaves the state alone, because the effect sends no request
 * then and nothing would end the loading. After a failed further page, `next` stays, so the same
 * page can be tried again. After a failed reload, it is the number of rows held, say 30, or null
 * if there are none.
 */
export const opportunitiesFeature = createFeature({
  name: 'opportunities',
  reducer: createReducer<OpportunitiesState>(
    { list: noPages(), criteria: ALL_OPPORTUNITIES },
    on(LoadOpportunities, state => (state.list.next ? { ...state, list: loading(state.list) } : state)),
    // While the list reloads, no further page may be added to it.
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

/** How many opportunities have loaded. @public */
export const getOpportunitiesTotal = createSelector(opportunitiesFeature.selectList, ({ value }) => value.length);
/** Whether there are more opportunities to load. @public */
export const getOpportunitiesHasMore = createSelector(opportunitiesFeature.selectList, ({ next }) => next !== null);
