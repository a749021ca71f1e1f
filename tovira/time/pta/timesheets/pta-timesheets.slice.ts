/*
 * Holds the actions, state and selectors of the employee and team timesheet screens. Loads put a
 * loading state into their part of the store, and the matching success or failure action replaces
 * it. Writes only join a list of pending ones: the reducers don't change a timesheet for them, so
 * new figures appear once it is loaded again. Outcomes carry the write itself, which is how it is
 * found and taken off the list. Requests about attestations have outcomes of their own and stay
 * out of that list.
 */
import { withPayload } from '@frame/contracts';
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { createAction, createReducer, createSelector, on, type Action } from '@ngrx/store';
import { loadingFor, noPages, withPage, type Paged } from '@tovira/core/state/paged';
import type { ValidationResponse } from '@tovira/ui/forms/validation-issues';
import type { SeenHours } from '../../seen-hours';
import { selectPtaTimesheetsState } from '../../store/time.selectors';
import type { PtaEmployeeLookup, PtaTeam } from '../pta-api';
import { ptaLookupsReducer } from './pta-lookups.slice';
import {
  ptaTimesheetId,
  type PtaCodeSummary,
  type PtaEmployeeTimesheet,
  type PtaSeenDays,
  type PtaTimesheetParams,
} from './pta-timesheet-status';
import {
  selectPtaTransactionTypeEntities,
  selectPtaTransactionTypes,
  selectPtaTransactionTypesLoaded,
} from './pta-timesheet-tables.slice';
import type * as Api from './pta-timesheets-api';

/**
 * `withPayload` with its type filled in, for failures that carry nothing but the error. It still
 * has to be called for each action.
 */
const withError = withPayload<{ error: unknown }>;

/**
 * Also makes this the current timesheet, so a load for any other purpose changes which one reloads
 * after a write.
 */
export const LoadPtaEmployeeTimesheet = createAction(
  '[PTA Timesheets] Load Employee Timesheet',
  withPayload<PtaTimesheetParams>(),
);
/**
 * `params` repeats the request, because the timesheet's own period may come from the server's
 * answer. Stored under its own id, it could miss the entry that is waiting as loading.
 */
export const LoadPtaEmployeeTimesheetSuccess = createAction(
  '[PTA Timesheets] Load Employee Timesheet Success',
  withPayload<{ params: PtaTimesheetParams; timesheet: PtaEmployeeTimesheet }>(),
);
export const LoadPtaEmployeeTimesheetFail = createAction(
  '[PTA Timesheets] Load Employee Timesheet Fail',
  withPayload<{ params: PtaTimesheetParams; error: unknown }>(),
);
export const LoadPtaCodeSummary = createAction('[PTA Timesheets] Load Code Summary', withPayload<PtaTimesheetParams>());
export const LoadPtaCodeSummarySuccess = createAction(
  '[PTA Timesheets] Load Code Summary Success',
  withPayload<{ codeSummary: PtaCodeSummary }>(),
);
export const LoadPtaCodeSummaryFail = createAction('[PTA Timesheets] Load Code Summary Fail', withError());

/**
 * Tells which list the loaded rows are part of. The reducer keeps it beside them, and "load more"
 * continues it.
 */
export interface PtaTeamTimesheetsQuery {
  teamName: string;
  startDate: string;
  endDate: string;
  /** Only the authorized days, or only the others. */
  authStatus: boolean | null;
}

export const LoadPtaManagedTeams = createAction('[PTA Team Timesheets] Load Teams');
export const LoadPtaManagedTeamsSuccess = createAction(
  '[PTA Team Timesheets] Load Teams Success',
  withPayload<{ teams: PtaTeam[] }>(),
);
export const LoadPtaManagedTeamsFail = createAction('[PTA Team Timesheets] Load Teams Fail', withError());
/**
 * Only stores the choice. The rows and their query stay as they are until `LoadPtaTeamTimesheets`
 * comes.
 */
export const SetPtaTeamTimesheetFilters = createAction(
  '[PTA Team Timesheets] Set Filters',
  withPayload<PtaTeamTimesheetsState['currentFilters']>(),
);
/** From the first row on: `max` of them, or a page. */
export const LoadPtaTeamTimesheets = createAction(
  '[PTA Team Timesheets] Load',
  withPayload<{ query: PtaTeamTimesheetsQuery; max?: number }>(),
);
/**
 * Has no payload, because the query and the position to go on from are already in the state.
 */
export const LoadMorePtaTeamTimesheets = createAction('[PTA Team Timesheets] Load More');
export const LoadPtaTeamTimesheetsSuccess = createAction(
  '[PTA Team Timesheets] Load Success',
  withPayload<{
    /**
     * Zero marks the first page of a query; a higher index adds to the rows that are there.
     */
    index: number;
    /** Counts the server's rows, including those without time, which are not shown. */
    nextIndex: number;
    /**
     * If false, the position for a next page is stored as null, whatever `nextIndex` says.
     */
    hasMore: boolean;
    timesheets: PtaEmployeeTimesheet[];
    employees: PtaEmployeeLookup[];
  }>(),
);
export const LoadPtaTeamTimesheetsFail = createAction(
  '[PTA Team Timesheets] Load Fail',
  withPayload<{ index: number; error: unknown }>(),
);

/** For `queueWrites`: changes of one employee's timesheets wait for each other. */
export const ptaTimesheetsOf = (empName: string) => `pta timesheets ${empName}`;

/** The work day of a change, which is read again right before it is sent. */
export interface PtaChangedDay {
  empName: string;
  /** "YYYY-MM-DD" */
  day: string;
}

// Each of these writes ends in `PtaTimesheetWriteSuccess` or `PtaTimesheetWriteFail`. A form that sent it stays open
// after a failure and shows the reason. `shown` is what the user has changed, as they saw it.
export const SavePtaClocks = createAction(
  '[PTA Timesheets] Save Clocks',
  withPayload<PtaChangedDay & { clocks: Api.PtaClockList; shown: Api.PtaClockList }>(),
);
/** Without `shown`, the last elapsed time is a new one. */
export const SavePtaElapsedTimes = createAction(
  '[PTA Timesheets] Save Elapsed Times',
  withPayload<
    PtaChangedDay & {
      workSummaryId: number;
      elapsedTimes: Api.PtaElapsedTimeRequest;
      shown?: Api.PtaElapsedTime;
    }
  >(),
);
/**
 * `detail.id` is null for a new entry, which has no `shown` either, as the user hasn't seen an
 * earlier form of it.
 */
export const SavePtaDetail = createAction(
  '[PTA Timesheets] Save Detail',
  withPayload<PtaChangedDay & { detail: Api.PtaDetailRequest; shown?: Api.PtaDetail }>(),
);
export const DeletePtaEntry = createAction(
  '[PTA Timesheets] Delete Entry',
  withPayload<PtaChangedDay & Api.PtaEntryReference>(),
);
/**
 * Names only the work summary. Unlike the changes that extend `PtaChangedDay`, it has no employee
 * or day with which the timesheet could be read again.
 */
export const SetPtaAbsent = createAction(
  '[PTA Timesheets] Set Absent',
  withPayload<{ workSummaryId: number; timecodeName: string | null }>(),
);
export const SetPtaPartialAbsent = createAction(
  '[PTA Timesheets] Set Partial Absent',
  withPayload<PtaChangedDay & { partialAbsentDto: Api.PtaPartialAbsentRequest }>(),
);
export const UpdatePtaWorkSummaryComments = createAction(
  '[PTA Timesheets] Update Comments',
  withPayload<PtaChangedDay & { comments: string; shown: Api.PtaWorkSummary }>(),
);
/**
 * `seen` has the minutes as they were on the page, so they can be compared with the hours at the
 * time of sending.
 */
export const SubmitPtaWeeklyTimesheet = createAction(
  '[PTA Timesheets] Submit Weekly Timesheet',
  withPayload<{ ptaWeeklyTimesheetSubmitDto: Api.PtaWeeklyTimesheetSubmitRequest; seen: PtaSeenDays }>(),
);
export const AuthorizePtaWorkSummaries = createAction(
  '[PTA Timesheets] Authorize Work Summaries',
  withPayload<
    PtaSeenDays & {
      authorized: boolean;
      workSummaryIds: number[];
      /** Whether the user wanted all days, but some have errors or warnings. */
      leavesOut?: boolean;
    }
  >(),
);
/** `seen` has the minutes that the list shows, by `empName`. */
export const AuthorizePtaTeam = createAction(
  '[PTA Team Timesheets] Authorize Team',
  withPayload<{ query: PtaTeamTimesheetsQuery; authorized: boolean; seen: SeenHours }>(),
);
/** Both outcomes contain the write, so that the form that sent it recognises its own. */
export const PtaTimesheetWriteSuccess = createAction(
  '[PTA Timesheets] Write Success',
  withPayload<{ write: Action }>(),
);
/**
 * Also takes the write off the pending list. A failed change isn't kept there for another try.
 */
export const PtaTimesheetWriteFail = createAction(
  '[PTA Timesheets] Write Fail',
  withPayload<{ write: Action; error: unknown }>(),
);

/**
 * The reducer spreads this list to learn what counts as pending. A new write has to be added here,
 * or it never shows up in `pendingWrites`. `as const` keeps the creators' own types, which `on`
 * needs.
 */
export const ptaTimesheetWrites = [
  SavePtaClocks,
  SavePtaElapsedTimes,
  SavePtaDetail,
  DeletePtaEntry,
  SetPtaAbsent,
  SetPtaPartialAbsent,
  UpdatePtaWorkSummaryComments,
  SubmitPtaWeeklyTimesheet,
  AuthorizePtaWorkSummaries,
  AuthorizePtaTeam,
] as const;

/** Without `seen`, it is sent whatever the hours are by now. */
export const SubmitPtaTimeApprovals = createAction(
  '[PTA Timesheets] Submit Time Approvals',
  withPayload<{ attestApprovals: Api.PtaTimeApprovals; seen?: PtaSeenDays }>(),
);
/**
 * Like `SubmitPtaTimeApprovals`, this is missing from `ptaTimesheetWrites` because it ends in one
 * of the two attest outcomes below, and only the write outcomes clear the pending list.
 */
export const SendPtaAttestReply = createAction(
  '[PTA Timesheets] Send Attest Reply',
  withPayload<{ sendWorkmailDto: Api.PtaSendWorkmailRequest }>(),
);
/**
 * Besides the request it carries the response, since the server may answer with messages for the
 * user even if the request itself went through.
 */
export const PtaAttestRequestSuccess = createAction(
  '[PTA Timesheets] Attest Request Success',
  withPayload<{ write: Action; response: ValidationResponse }>(),
);
export const PtaAttestRequestFail = createAction(
  '[PTA Timesheets] Attest Request Fail',
  withPayload<{ write: Action; error: unknown }>(),
);

interface PtaEmployeeTimesheetsState {
  /**
   * The keys come from `ptaTimesheetId`, so the same employee with another period is another
   * entry. Undefined means that it was never requested.
   */
  byId: Record<string, Loadable<PtaEmployeeTimesheet | null> | undefined>;
  /** The timesheet that was requested last. It reloads after a write. */
  current: PtaTimesheetParams | null;
  /** The changes that are being saved. */
  pendingWrites: readonly Action[];
}

const NO_TIMESHEET = notLoaded<PtaEmployeeTimesheet | null>(null);

/**
 * Replaces one entry and keeps the objects of all others. Reducers go through this, so that the
 * key is made in the same way for each of them.
 */
const withTimesheet = (
  state: PtaEmployeeTimesheetsState,
  params: PtaTimesheetParams,
  timesheet: typeof NO_TIMESHEET,
) => ({
  ...state,
  byId: { ...state.byId, [ptaTimesheetId(params)]: timesheet },
});

/**
 * An answer is filed under its own `params` and leaves `current` alone, so a late one can't take
 * the place of a timesheet requested since. Loading and failing start from the entry so far.
 * Pending writes are compared by identity: with A and B pending, the outcome of A leaves B, even
 * if both have the same content. So an outcome must carry the very action that was dispatched; a
 * copy would match nothing and stay pending.
 */
const employeeTimesheets = createReducer<PtaEmployeeTimesheetsState>(
  { byId: {}, current: null, pendingWrites: [] },
  on(LoadPtaEmployeeTimesheet, (state, { payload }) =>
    withTimesheet(
      { ...state, current: payload },
      payload,
      loading(state.byId[ptaTimesheetId(payload)] ?? NO_TIMESHEET),
    ),
  ),
  on(LoadPtaEmployeeTimesheetSuccess, (state, { payload }) =>
    withTimesheet(state, payload.params, loaded(payload.timesheet)),
  ),
  on(LoadPtaEmployeeTimesheetFail, (state, { payload }) =>
    withTimesheet(
      state,
      payload.params,
      failed(state.byId[ptaTimesheetId(payload.params)] ?? NO_TIMESHEET, payload.error),
    ),
  ),
  on(...ptaTimesheetWrites, (state, write) => ({ ...state, pendingWrites: [...state.pendingWrites, write] })),
  on(PtaTimesheetWriteSuccess, PtaTimesheetWriteFail, (state, { payload }) => ({
    ...state,
    pendingWrites: state.pendingWrites.filter(one => one !== payload.write),
  })),
);

const NO_CODE_SUMMARY = notLoaded<PtaCodeSummary | null>(null);

/**
 * There is room for one summary only. Loading starts from the empty one and not from the state, so
 * that the codes of another employee or period aren't shown meanwhile.
 */
const codeSummary = createReducer(
  NO_CODE_SUMMARY,
  on(LoadPtaCodeSummary, () => loading(NO_CODE_SUMMARY)),
  on(LoadPtaCodeSummarySuccess, (_state, { payload }) => loaded(payload.codeSummary)),
  on(LoadPtaCodeSummaryFail, (state, { payload }) => failed(state, payload.error)),
);

/**
 * `currentFilters` is what the user has chosen, `query` is what was last requested. They may
 * differ until the next load.
 */
interface PtaTeamTimesheetsState {
  currentFilters: { teamName: string | null };
  teams: Loadable<PtaTeam[]>;
  /** The query that `rows` belong to. */
  query: PtaTeamTimesheetsQuery | null;
  /**
   * Only the timesheets that passed the service's filter, so their number can be lower than
   * `serverRows`.
   */
  rows: Paged<PtaEmployeeTimesheet>;
  /** The number of server rows that they were filtered from. */
  serverRows: number;
}

/**
 * Say the first page reads 50 server rows, of which 30 have time: 30 rows are added, `next` and
 * `serverRows` are 50. If the second page reads the last 20, `next` becomes null and `serverRows`
 * 70. Rows are identified by `empName`. A new query is passed to `loadingFor` with the old rows,
 * while "load more" keeps the query. A failure leaves `serverRows` at the last success.
 */
const teamTimesheets = createReducer<PtaTeamTimesheetsState>(
  { currentFilters: { teamName: null }, teams: notLoaded([]), query: null, rows: noPages(), serverRows: 0 },
  on(LoadPtaManagedTeams, state => ({ ...state, teams: loading(state.teams) })),
  on(LoadPtaManagedTeamsSuccess, (state, { payload }) => ({ ...state, teams: loaded(payload.teams) })),
  on(LoadPtaManagedTeamsFail, (state, { payload }) => ({ ...state, teams: failed(state.teams, payload.error) })),
  on(SetPtaTeamTimesheetFilters, (state, { payload }) => ({ ...state, currentFilters: payload })),
  on(LoadPtaTeamTimesheets, (state, { payload: { query } }) => ({
    ...state,
    query,
    rows: loadingFor(state.rows, query),
  })),
  on(LoadMorePtaTeamTimesheets, state => ({ ...state, rows: loading(state.rows) })),
  on(LoadPtaTeamTimesheetsSuccess, (state, { payload: { index, nextIndex, hasMore, timesheets } }) => ({
    ...state,
    rows: withPage(
      state.rows,
      { rows: timesheets, next: hasMore ? nextIndex : null, isFirst: index === 0 },
      ({ empName }) => empName,
    ),
    serverRows: nextIndex,
  })),
  on(LoadPtaTeamTimesheetsFail, (state, { payload }) => ({ ...state, rows: failed(state.rows, payload.error) })),
);

/** What the timesheet screens keep in `time.pta.timesheets`, beside the tables that they share with the clock. */
export const ptaTimesheetsReducers = { employeeTimesheets, teamTimesheets, codeSummary, lookups: ptaLookupsReducer };

/**
 * This and the next two read the state by the keys of `ptaTimesheetsReducers`, so a key renamed
 * there has to change here too.
 */
export const selectPtaEmployeeTimesheets = createSelector(selectPtaTimesheetsState, state => state.employeeTimesheets);
export const selectPtaTeamTimesheets = createSelector(selectPtaTimesheetsState, state => state.teamTimesheets);
export const selectPtaCodeSummary = createSelector(selectPtaTimesheetsState, state => state.codeSummary);

/**
 * Bundles the base selector with those of the shared transaction types, so that users of this
 * object needn't import the tables' slice.
 */
export const ptaTimesheetsSelectors = {
  selectPtaTimesheetsState,
  selectPtaTransactionTypes,
  selectPtaTransactionTypeEntities,
  selectPtaTransactionTypesLoaded,
};
