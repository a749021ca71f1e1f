/*
 * Holds the state of a manager's view of team requests: counts, lists by name, the open request,
 * balances, and the ids still being decided. Loads mark their part as loading and keep what is
 * already there if it answers the same question; their answers then replace or extend it.
 * Decisions only touch `deciding` here: the effects dispatch new loads to bring the rows up to
 * date. The selectors at the end are the way to read each part.
 */
import { withPayload } from '@frame/contracts';
import { failed, loaded, loading, notLoaded } from '@frame/state/loadable';
import { combineReducers, createAction, createReducer, createSelector, on, type Action } from '@ngrx/store';
import { noPages, withPage, type Paged } from '@tovira/core/state/paged';
import { emptyTable, rowsOf, upsert } from '@tovira/core/state/table';
import type { ItemPage } from '../../item-page';
import { selectPtmState } from '../../store/time.selectors';
import type {
  PtmBalance,
  PtmDecision,
  PtmRequestKind,
  PtmTeamRequest,
  PtmTeamRequestCounts,
  PtmTeamRequestDetail,
} from '../ptm/ptm-time-off-api';

export const LoadPtmAccrualBalance = createAction(
  '[PTM Team Time Off] Load Current Accrual Balance',
  withPayload<{ empId: number }>(),
);
/**
 * The rows carry their own `empId`, so the payload doesn't have to say whose balances were asked
 * for.
 */
export const LoadPtmAccrualBalanceSuccess = createAction(
  '[PTM Team Time Off] Load Current Accrual Balance Success',
  withPayload<PtmBalance[]>(),
);
export const LoadPtmAccrualBalanceFail = createAction(
  '[PTM Team Time Off] Load Current Accrual Balance Fail',
  withPayload<unknown>(),
);
export const LoadPtmPendingRequestCount = createAction('[PTM Team Time Off] Load Pending Request Count');
export const LoadPtmPendingRequestCountSuccess = createAction(
  '[PTM Team Time Off] Load Pending Request Count Success',
  withPayload<PtmTeamRequestCounts>(),
);
/**
 * No reducer here handles this action, so the counts from the last successful load stay.
 */
export const LoadPtmPendingRequestCountFail = createAction(
  '[PTM Team Time Off] Load Pending Request Count Fail',
  withPayload<unknown>(),
);

/** The overview has one list for each kind of request. "list" is the page of a single kind, with search and paging. */
export type PtmTeamListName = PtmRequestKind | 'list';

export interface PtmTeamListQuery {
  /**
   * Where the answer is stored. It is separate from `type`, since "list" can show any kind.
   */
  list: PtmTeamListName;
  type: PtmRequestKind;
  /** Filters by a part of the employee's name. */
  name: string;
  /**
   * Counts from 1; page 1 is treated as the start of the list.
   */
  page: number;
}

export const LoadPtmTeamRequests = createAction('[PTM Team Time Off] Load Requests', withPayload<PtmTeamListQuery>());
export const LoadPtmTeamRequestsSuccess = createAction(
  '[PTM Team Time Off] Load Requests Success',
  withPayload<PtmTeamListQuery & ItemPage<PtmTeamRequest>>(),
);
export const LoadPtmTeamRequestsFail = createAction(
  '[PTM Team Time Off] Load Requests Fail',
  withPayload<{ list: PtmTeamListName; error: unknown }>(),
);
/**
 * The id is a string here but a number in the loaded request. Both the reducer and the effects
 * convert the number before they compare or dispatch.
 */
export const LoadPtmTeamRequest = createAction('[PTM Team Time Off] Load Request', withPayload<{ id: string }>());
export const LoadPtmTeamRequestSuccess = createAction(
  '[PTM Team Time Off] Load Request Success',
  withPayload<PtmTeamRequestDetail>(),
);
export const LoadPtmTeamRequestFail = createAction('[PTM Team Time Off] Load Request Fail', withPayload<unknown>());

/** `about` names the employee and the dates of a single request. */
type Answer = PtmDecision & { write: Action; about?: string };

/**
 * Its ids stay in `deciding` until a success or failure with the same `requestIds` arrives, so
 * each decision must be answered by one of the two.
 */
export const ApprovePtmRequests = createAction('[PTM Team Time Off] Approve Requests', withPayload<PtmDecision>());
export const ApprovePtmRequestsSuccess = createAction(
  '[PTM Team Time Off] Approve Requests Success',
  withPayload<Answer>(),
);
export const ApprovePtmRequestsFail = createAction(
  '[PTM Team Time Off] Approve Requests Fail',
  withPayload<Answer & { error: unknown }>(),
);
export const DenyPtmRequests = createAction('[PTM Team Time Off] Deny Requests', withPayload<PtmDecision>());
export const DenyPtmRequestsSuccess = createAction('[PTM Team Time Off] Deny Requests Success', withPayload<Answer>());
export const DenyPtmRequestsFail = createAction(
  '[PTM Team Time Off] Deny Requests Fail',
  withPayload<Answer & { error: unknown }>(),
);

/**
 * The kind and the name filter are stored next to the rows, because the reload after a decision
 * rebuilds its query from them.
 */
interface PtmTeamList extends Paged<PtmTeamRequest> {
  type: PtmRequestKind;
  name: string;
}

/**
 * Stands for a list that hasn't been requested. It counts as loading, so a page doesn't take it
 * for an empty result before its first load. Its `type` and `name` are only placeholders, which
 * each load overwrites.
 */
const NO_LIST: PtmTeamList = loading({ ...noPages(), type: 'new', name: '' });
const noRequest = notLoaded<PtmTeamRequestDetail | null>(null);

/**
 * With more rows to come, page 2 sets `next` to 3; without, `next` is null. In `detail`, a load of
 * the id already held keeps the value, so a reload, even a failed one, leaves the request
 * readable; another id starts from `noRequest`. Balances are keyed by employee and pay code, as in
 * "1_2", so two employees with the same pay code don't overwrite each other.
 */
export const ptmTeamTimeOffReducer = combineReducers({
  counts: createReducer(
    null as PtmTeamRequestCounts | null,
    on(LoadPtmPendingRequestCountSuccess, (_counts, { payload }) => payload),
  ),
  lists: createReducer<Partial<Record<PtmTeamListName, PtmTeamList>>>(
    {},
    on(LoadPtmTeamRequests, (lists, { payload: { list, type, name } }) => {
      const before = lists[list];
      // Same kind and same name filter means a reload or a further page, so the rows stay
      // meanwhile. A change of either, say from "Ber" to "Berg", starts again from no rows, since
      // the old ones answer another question.
      const kept = before?.type === type && before.name === name ? before : NO_LIST;
      return { ...lists, [list]: loading({ ...kept, type, name }) };
    }),
    on(LoadPtmTeamRequestsSuccess, (lists, { payload: { list, type, name, page, items, hasMore } }) => ({
      ...lists,
      [list]: withPage(
        { ...(lists[list] ?? NO_LIST), type, name },
        { rows: items, next: hasMore ? page + 1 : null, isFirst: page === 1 },
        ({ id }) => id,
      ),
    })),
    on(LoadPtmTeamRequestsFail, (lists, { payload: { list, error } }) => ({
      ...lists,
      [list]: failed(lists[list] ?? NO_LIST, error),
    })),
  ),
  detail: createReducer(
    noRequest,
    on(LoadPtmTeamRequest, (state, { payload }) => loading(`${state.value?.id}` === payload.id ? state : noRequest)),
    on(LoadPtmTeamRequestSuccess, (_state, { payload }) => loaded<PtmTeamRequestDetail | null>(payload)),
    on(LoadPtmTeamRequestFail, (state, { payload }) => failed(state, payload)),
  ),
  balances: createReducer(
    { ...emptyTable<PtmBalance>(), loading: false, error: null as unknown },
    on(LoadPtmAccrualBalance, state => ({ ...state, loading: true, error: null })),
    on(LoadPtmAccrualBalanceSuccess, (state, { payload }) =>
      upsert({ ...state, loading: false }, payload, ({ empId, payCodeId }): string => `${empId}_${payCodeId}`),
    ),
    on(LoadPtmAccrualBalanceFail, (state, { payload }) => ({ ...state, loading: false, error: payload })),
  ),
  /** The requests whose decision hasn't been answered yet. */
  deciding: createReducer<readonly number[]>(
    [],
    on(ApprovePtmRequests, DenyPtmRequests, (ids, { payload }) => [...ids, ...payload.requestIds]),
    on(
      ApprovePtmRequestsSuccess,
      ApprovePtmRequestsFail,
      DenyPtmRequestsSuccess,
      DenyPtmRequestsFail,
      (ids, { payload }) => ids.filter(id => !payload.requestIds.includes(id)),
    ),
  ),
});

/**
 * Relies on the reducer above being registered as `teamTimeOff` in the PTM state.
 */
const selectTeamTimeOff = createSelector(selectPtmState, ({ teamTimeOff }) => teamTimeOff);

/**
 * Null until the first counts arrive. The pending count below turns that into 0, so use this
 * selector to tell "none" from "not known yet".
 */
export const selectPtmTeamCounts = createSelector(selectTeamTimeOff, ({ counts }) => counts);
/** The number of requests that the manager has to decide on. */
export const selectPtmPendingRequestCount = createSelector(selectPtmTeamCounts, counts =>
  counts ? counts.new + counts.modifiedPending + counts.cancelPending : 0,
);
/**
 * Each call makes a new selector with its own memory, so keep the result instead of calling this
 * on every read.
 */
export const selectPtmTeamList = (list: PtmTeamListName) =>
  createSelector(selectTeamTimeOff, ({ lists }) => lists[list] ?? NO_LIST);
export const selectPtmTeamRequestDetail = createSelector(selectTeamTimeOff, ({ detail }) => detail);
export const selectPtmTeamBalancesState = createSelector(selectTeamTimeOff, ({ balances }) => balances);
/**
 * Can hold rows of several employees, as earlier ones aren't cleared when another request is
 * opened. Readers have to pick by `empId`.
 */
export const selectPtmTeamBalances = createSelector(selectPtmTeamBalancesState, table =>
  rowsOf<PtmBalance, string>(table),
);
/**
 * Contains only lists that have been requested, which limits the reload after a decision to those.
 */
export const selectPtmTeamLists = createSelector(selectTeamTimeOff, ({ lists }) => lists);
export const selectPtmDeciding = createSelector(selectTeamTimeOff, ({ deciding }) => deciding);
