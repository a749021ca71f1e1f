/*
 * Keeps the user's ptm time off in the store: the summary, the selected plan, the pages of
 * requests, one request in detail and the work days of a date range. Each of the loads has an
 * action that starts it and one each for success and failure, and the reducers only record how far
 * it has come; they don't call the server. Components read the result through the selectors at the
 * end, which start from the ptm part of the time state.
 */
import { withPayload } from '@frame/contracts';
import { failed, loaded, loading, notLoaded } from '@frame/state/loadable';
import { combineReducers, createAction, createReducer, createSelector, on, type Action } from '@ngrx/store';
import { noPages, withPage } from '@tovira/core/state/paged';
import type { ItemPage } from '../../item-page';
import { selectPtmState } from '../../store/time.selectors';
import type { PtmNewTimeOffRequest, PtmTimeOffRequest, PtmTimeOffSummary, PtmWorkDay } from './ptm-time-off-api';

/**
 * Fixes the payload type once for the Fail actions below. It still has to be called for each
 * action.
 */
const withError = withPayload<{ error: unknown }>;

export const LoadPtmTimeOffSummary = createAction('[PTM Time Off] Load Summary');
export const LoadPtmTimeOffSummarySuccess = createAction(
  '[PTM Time Off] Load Summary Success',
  withPayload<PtmTimeOffSummary>(),
);
export const LoadPtmTimeOffSummaryFail = createAction('[PTM Time Off] Load Summary Fail', withError());
/**
 * The selection is kept by pay code id and stays until another plan is selected; loading the
 * summary again doesn't reset it.
 */
export const PtmPlanSelected = createAction('[PTM Time Off] Plan Selected', withPayload<{ payCodeId: number }>());
export const LoadPtmRequests = createAction('[PTM Time Off] Load Requests', withPayload<{ page: number }>());
/**
 * The page number travels with the rows because the reducer needs it to tell the first page from a
 * later one and to work out the next.
 */
export const LoadPtmRequestsSuccess = createAction(
  '[PTM Time Off] Load Requests Success',
  withPayload<ItemPage<PtmTimeOffRequest> & { page: number }>(),
);
export const LoadPtmRequestsFail = createAction('[PTM Time Off] Load Requests Fail', withError());
export const LoadPtmRequestDetail = createAction('[PTM Time Off] Load Request Detail', withPayload<{ id: string }>());
export const LoadPtmRequestDetailSuccess = createAction(
  '[PTM Time Off] Load Request Detail Success',
  withPayload<PtmTimeOffRequest>(),
);
export const LoadPtmRequestDetailFail = createAction('[PTM Time Off] Load Request Detail Fail', withError());
export const LoadPtmWorkDays = createAction(
  '[PTM Time Off] Load Work Days',
  withPayload<{ startDate: string; endDate: string }>(),
);
export const LoadPtmWorkDaysSuccess = createAction(
  '[PTM Time Off] Load Work Days Success',
  withPayload<PtmWorkDay[]>(),
);
export const LoadPtmWorkDaysFail = createAction('[PTM Time Off] Load Work Days Fail', withError());
export const ClearPtmWorkDays = createAction('[PTM Time Off] Clear Work Days');
export const SubmitPtmRequest = createAction('[PTM Time Off] Submit Request', withPayload<PtmNewTimeOffRequest>());
/**
 * None of the reducers below handles the submit actions, so a new request gets into the list only
 * when a page of requests is loaded again.
 */
export const SubmitPtmRequestSuccess = createAction(
  '[PTM Time Off] Submit Request Success',
  withPayload<{ write: Action }>(),
);
export const SubmitPtmRequestFail = createAction(
  '[PTM Time Off] Submit Request Fail',
  withPayload<{ write: Action; error: unknown }>(),
);

/**
 * Both the initial state and the one that a clear or a new load goes back to. The value is an
 * empty list, so readers needn't check for null.
 */
const noDays = notLoaded<PtmWorkDay[]>([]);
const noRequest = notLoaded<PtmTimeOffRequest | null>(null);

/**
 * The pages of requests grow by `next`: page 2 with more to come gives 3, and the last page gives
 * null. Page 1 is marked as the first, and rows are told apart by their id. The detail compares
 * ids as text, since the action carries a string while the server may send a number; for another
 * request it starts from noRequest, so that the previous one isn't shown under the new id. Work
 * days also start empty on each load, as those of another range would be wrong.
 */
export const ptmTimeOffReducer = combineReducers({
  summary: createReducer(
    notLoaded<PtmTimeOffSummary | null>(null),
    on(LoadPtmTimeOffSummary, state => loading(state)),
    on(LoadPtmTimeOffSummarySuccess, (_state, { payload }) => loaded<PtmTimeOffSummary | null>(payload)),
    on(LoadPtmTimeOffSummaryFail, (state, { payload }) => failed(state, payload.error)),
  ),
  selectedPayCodeId: createReducer(
    null as number | null,
    on(PtmPlanSelected, (_id, { payload }) => payload.payCodeId),
  ),
  requests: createReducer(
    noPages<PtmTimeOffRequest>(),
    on(LoadPtmRequests, state => loading(state)),
    on(LoadPtmRequestsSuccess, (state, { payload: { items, hasMore, page } }) =>
      withPage(state, { rows: items, next: hasMore ? page + 1 : null, isFirst: page === 1 }, ({ id }) => id),
    ),
    on(LoadPtmRequestsFail, (state, { payload }) => failed(state, payload.error)),
  ),
  requestDetail: createReducer(
    noRequest,
    on(LoadPtmRequestDetail, (state, { payload }) => loading(`${state.value?.id}` === payload.id ? state : noRequest)),
    on(LoadPtmRequestDetailSuccess, (_state, { payload }) => loaded<PtmTimeOffRequest | null>(payload)),
    on(LoadPtmRequestDetailFail, (state, { payload }) => failed(state, payload.error)),
  ),
  workDays: createReducer(
    noDays,
    on(ClearPtmWorkDays, () => noDays),
    on(LoadPtmWorkDays, () => loading(noDays)),
    on(LoadPtmWorkDaysSuccess, (_state, { payload }) => loaded(payload)),
    on(LoadPtmWorkDaysFail, (state, { payload }) => failed(state, payload.error)),
  ),
});

export const selectPtmTimeOff = createSelector(selectPtmState, ({ timeOff }) => timeOff);
export const selectPtmSummaryState = createSelector(selectPtmTimeOff, ({ summary }) => summary);
/**
 * Null until a summary has been loaded, so callers must cope without a policy.
 */
export const PtmPolicyRuleSelector = createSelector(selectPtmSummaryState, ({ value }) => value?.policyRule ?? null);
export const selectPtmRequests = createSelector(selectPtmTimeOff, ({ requests }) => requests);
export const selectPtmRequestDetail = createSelector(selectPtmTimeOff, ({ requestDetail }) => requestDetail);
export const selectPtmWorkDays = createSelector(selectPtmTimeOff, ({ workDays }) => workDays);
