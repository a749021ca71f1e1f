/*
 * Holds the state for swapping shifts: the substitutes found by a search, the values offered for a
 * filter, the schedules of single employees and one swap loaded by its id. Each load action has a
 * success and a fail action that end it. Schedules are stored by employee and range, so several
 * can be under way at once, while the filter values have one place and take only the answer to the
 * newest request. Posting a swap or a decision changes nothing here; its outcome is known only
 * from the actions.
 */
import { withPayload } from '@frame/contracts';
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { createAction, createReducer, createSelector, on, type Action } from '@ngrx/store';
import { loadingFor, noPages, withPage, type Paged } from '@tovira/core/state/paged';
import type { ValidationResponse } from '@tovira/ui/forms/validation-issues';
import { selectPtaState } from '../../store/time.selectors';
import type { PtaNamedRecord, PtaPage } from '../pta-api';
import { toPage } from '../pta-page';
import type {
  PtaEmployeeSchedule,
  PtaFilterLookup,
  PtaShiftSwap,
  PtaShiftSwapDecision,
  PtaShiftSwapRequest,
  PtaShiftSwapScheduleQuery,
  PtaSubstituteEmployee,
  PtaSubstituteSearch,
} from './pta-scheduling-api';

export type PtaValidationResponse = ValidationResponse;

/**
 * Fixes the payload type without calling withPayload, so each action that uses it has to call
 * `withError()`.
 */
const withError = withPayload<{ error: unknown }>;

/**
 * The success and fail actions repeat this query, because withSchedule needs it to find the entry
 * that they belong to.
 */
export const LoadShiftSwapSchedule = createAction(
  '[PTA Shift Swap] Load Schedule',
  withPayload<PtaShiftSwapScheduleQuery>(),
);
export const LoadShiftSwapScheduleSuccess = createAction(
  '[PTA Shift Swap] Load Schedule Success',
  withPayload<PtaShiftSwapScheduleQuery & { schedule: PtaEmployeeSchedule[] }>(),
);
export const LoadShiftSwapScheduleFail = createAction(
  '[PTA Shift Swap] Load Schedule Fail',
  withPayload<PtaShiftSwapScheduleQuery & { error: unknown }>(),
);
export const ReloadSubstituteEmployees = createAction(
  '[PTA Shift Swap] Reload Substitute Employees',
  withPayload<PtaSubstituteSearch>(),
);
/**
 * The reducer doesn't read this search and only marks the list as loading. It should equal that of
 * the last reload, since the page goes into the same list.
 */
export const LoadMoreSubstituteEmployees = createAction(
  '[PTA Shift Swap] Load More Substitute Employees',
  withPayload<PtaSubstituteSearch>(),
);
export const LoadSubstituteEmployeesSuccess = createAction(
  '[PTA Shift Swap] Load Substitute Employees Success',
  withPayload<{ page: PtaPage<PtaSubstituteEmployee> }>(),
);
export const LoadSubstituteEmployeesFail = createAction('[PTA Shift Swap] Load Substitute Employees Fail', withError());
export const LoadFilterOptions = createAction('[PTA Shift Swap] Load Filter Options', withPayload<PtaFilterLookup>());
export const LoadFilterOptionsSuccess = createAction(
  '[PTA Shift Swap] Load Filter Options Success',
  withPayload<PtaFilterLookup & { filterOptions: PtaNamedRecord[] }>(),
);
export const LoadFilterOptionsFail = createAction(
  '[PTA Shift Swap] Load Filter Options Fail',
  withPayload<PtaFilterLookup & { error: unknown }>(),
);
export const PostShiftSwap = createAction('[PTA Shift Swap] Post', withPayload<{ shiftSwap: PtaShiftSwapRequest }>());
export const PostShiftSwapSuccess = createAction(
  '[PTA Shift Swap] Post Success',
  withPayload<{ write: Action; response: PtaValidationResponse }>(),
);
export const PostShiftSwapFail = createAction(
  '[PTA Shift Swap] Post Fail',
  withPayload<{ write: Action; error: unknown }>(),
);
/**
 * Puts back the initial null. LoadShiftSwapById starts from the swap that is already there, so
 * reset first if a former one must not show.
 */
export const ResetShiftSwapById = createAction('[PTA Shift Swap] Reset By Id');
export const LoadShiftSwapById = createAction('[PTA Shift Swap] Load By Id', withPayload<{ busObjId: number }>());
export const LoadShiftSwapByIdSuccess = createAction(
  '[PTA Shift Swap] Load By Id Success',
  withPayload<{ shiftSwap: PtaShiftSwap }>(),
);
export const LoadShiftSwapByIdFail = createAction('[PTA Shift Swap] Load By Id Fail', withError());
/**
 * `isApproval` stands beside the request because `branch` is a mere string that doesn't tell
 * whether it approves or denies.
 */
export const PostShiftSwapDecision = createAction(
  '[PTA Shift Swap] Post Decision',
  withPayload<{ decisionRequest: PtaShiftSwapDecision; isApproval: boolean }>(),
);
/**
 * `write` is typed as a plain Action, so the id is given separately for those who need to know
 * which swap was decided.
 */
export const PostShiftSwapDecisionSuccess = createAction(
  '[PTA Shift Swap] Post Decision Success',
  withPayload<{ write: Action; response: PtaValidationResponse; busObjId: number }>(),
);
export const PostShiftSwapDecisionFail = createAction(
  '[PTA Shift Swap] Post Decision Fail',
  withPayload<{ write: Action; error: unknown; busObjId: number }>(),
);

/**
 * With neither field set, the schedule is still loading. Each action replaces the whole entry, so
 * an old error doesn't outlive a new load.
 */
interface ScheduleEntry {
  schedule?: PtaEmployeeSchedule[];
  error?: unknown;
}

export interface PtaShiftSwapState {
  substitutes: Paged<PtaSubstituteEmployee>;
  /**
   * `request` is the lookup asked for last, against which isNewest checks each answer.
   */
  filterOptions: Loadable<PtaNamedRecord[]> & { request?: PtaFilterLookup };
  /** By `empName`, then by range. */
  schedules: Record<string, Record<string, ScheduleEntry | undefined> | undefined>;
  shiftSwapById: Loadable<PtaShiftSwap | null>;
}

const initialState: PtaShiftSwapState = {
  substitutes: noPages(),
  filterOptions: notLoaded([]),
  schedules: {},
  shiftSwapById: notLoaded(null),
};

/**
 * Takes the query out of the payload and stores the rest as the entry. For employee 'E1' from
 * "03/05/2031" to "03/11/2031" that is `schedules['E1']['03/05/2031-03/11/2031']`: `{}` on
 * loading, then `{ schedule }` or `{ error }`. Other ranges and employees keep their entries.
 */
const withSchedule = (
  state: PtaShiftSwapState,
  { empName, startDate, endDate, ...entry }: PtaShiftSwapScheduleQuery & ScheduleEntry,
): PtaShiftSwapState => ({
  ...state,
  schedules: { ...state.schedules, [empName]: { ...state.schedules[empName], [`${startDate}-${endDate}`]: entry } },
});

/** The responses to lookups may come in any order. */
const isNewest = ({ filterOptions: { request } }: PtaShiftSwapState, answered: PtaFilterLookup) =>
  request?.filterType === answered.filterType &&
  request.searchTokens === answered.searchTokens &&
  request.workDate === answered.workDate;

/**
 * A new filter lookup starts from the initial options, so values of another filter or search don't
 * linger. If "a" and then "ab" are looked up, `request` holds "ab"; a late answer to "a" fails
 * isNewest and returns the same state object, so nothing is notified.
 */
export const shiftSwapReducer = createReducer(
  initialState,
  // Loading clears the entry, because the side-by-side view shows the first schedule that it finds there.
  on(LoadShiftSwapSchedule, LoadShiftSwapScheduleSuccess, LoadShiftSwapScheduleFail, (state, { payload }) =>
    withSchedule(state, payload),
  ),

  on(ReloadSubstituteEmployees, (state, { payload }) => ({
    ...state,
    substitutes: loadingFor(state.substitutes, payload),
  })),
  on(LoadMoreSubstituteEmployees, state => ({
    ...state,
    substitutes: loading(state.substitutes),
  })),
  on(LoadSubstituteEmployeesSuccess, (state, { payload }) => ({
    ...state,
    substitutes: withPage(state.substitutes, toPage(payload.page), ({ empName }) => empName),
  })),
  on(LoadSubstituteEmployeesFail, (state, { payload }) => ({
    ...state,
    substitutes: failed(state.substitutes, payload.error),
  })),

  on(LoadFilterOptions, (state, { payload }) => ({
    ...state,
    filterOptions: { ...loading(initialState.filterOptions), request: payload },
  })),
  on(LoadFilterOptionsSuccess, (state, { payload }) =>
    isNewest(state, payload)
      ? { ...state, filterOptions: { ...state.filterOptions, ...loaded(payload.filterOptions) } }
      : state,
  ),
  on(LoadFilterOptionsFail, (state, { payload }) =>
    isNewest(state, payload) ? { ...state, filterOptions: failed(state.filterOptions, payload.error) } : state,
  ),

  on(ResetShiftSwapById, state => ({ ...state, shiftSwapById: initialState.shiftSwapById })),
  on(LoadShiftSwapById, state => ({ ...state, shiftSwapById: loading(state.shiftSwapById) })),
  on(LoadShiftSwapByIdSuccess, (state, { payload }) => ({ ...state, shiftSwapById: loaded(payload.shiftSwap) })),
  on(LoadShiftSwapByIdFail, (state, { payload }) => ({
    ...state,
    shiftSwapById: failed(state.shiftSwapById, payload.error),
  })),
);

/**
 * Also used by the schedule lists while their module loads. This module must therefore not import
 * from that one, or the selector could be missing when createSelector needs it.
 */
export const selectPtaScheduling = createSelector(selectPtaState, ({ scheduling }) => scheduling);
export const selectShiftSwapSchedules = createSelector(selectPtaScheduling, state => state.shiftSwapSchedules);

export const selectSubstitutes = createSelector(selectShiftSwapSchedules, ({ substitutes }) => substitutes);
export const selectSubstituteEmployees = createSelector(selectSubstitutes, ({ value }) => value);
export const selectSubstituteEmployeesLoading = createSelector(selectSubstitutes, state => state.loading);
/** Whether the substitutes have loaded. @public */
export const selectSubstituteEmployeesLoaded = createSelector(selectSubstitutes, state => state.loaded);
/**
 * `next` is null when no further page is left.
 */
export const selectSubstituteEmployeesHasMore = createSelector(selectSubstitutes, ({ next }) => next !== null);
export const selectSubstituteEmployeesError = createSelector(selectSubstitutes, ({ error }) => error);

const selectLookup = createSelector(selectShiftSwapSchedules, ({ filterOptions }) => filterOptions);
export const selectFilterOptions = createSelector(selectLookup, ({ value }) => value);
export const selectFilterOptionsLoading = createSelector(selectLookup, state => state.loading);
export const selectFilterOptionsError = createSelector(selectLookup, ({ error }) => error);

export const selectShiftSwapById = createSelector(selectShiftSwapSchedules, ({ shiftSwapById }) => shiftSwapById);

/**
 * Builds the same key as withSchedule, and the two must change together. Dates are compared as
 * text, so the same day written in another format finds no entry.
 */
const entryOf = (state: object, { empName, startDate, endDate }: PtaShiftSwapScheduleQuery) =>
  selectShiftSwapSchedules(state).schedules[empName]?.[`${startDate}-${endDate}`];

/** Null for an incomplete query, undefined until the schedule is loaded. */
export const selectShiftSwapSchedule =
  () =>
  (state: object, { empName, startDate, endDate }: Partial<PtaShiftSwapScheduleQuery> = {}) =>
    empName && startDate && endDate ? entryOf(state, { empName, startDate, endDate })?.schedule : null;

/**
 * Undefined while loading and after a success, as well as for a query that was never loaded.
 */
export const selectShiftSwapScheduleError = (query: PtaShiftSwapScheduleQuery) => (state: object) =>
  entryOf(state, query)?.error;
