/*
 * Holds the one timesheet that is open, together with the changes to any timesheet that are still
 * being saved. `ShowPtmTimesheet` sets whose timesheet and which day are wanted, a load action
 * marks it as loading, and the success, fail or no-load action settles it. Each write action joins
 * `pendingWrites` when dispatched and leaves when an end action brings the same action object
 * back. The selectors combine both parts, so that the page knows whether its hours can be relied
 * on.
 */
import { withPayload } from '@frame/contracts';
import { failed, isCurrent, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { createAction, createReducer, createSelector, on, type Action } from '@ngrx/store';
import type { SeenHours } from '../../seen-hours';
import { selectPtmState } from '../../store/time.selectors';
import { selectMyEmpId } from '../settings/ptm-settings.slice';
import type {
  PtmApprovalRequest,
  PtmDayPart,
  PtmEntryKey,
  PtmEntryRequest,
  PtmNotesRequest,
  PtmSubmitRequest,
  PtmTimesheet,
  PtmTimesheetKey,
} from './ptm-timesheets-api';

/** Whose timesheet to open (null for the user's own), and a day of its period. */
export interface PtmTimesheetOpening {
  empId: number | null;
  currentDay: string;
}

export const ShowPtmTimesheet = createAction('[PTM Timesheets] Show Timesheet', withPayload<PtmTimesheetOpening>());
export const RefreshPtmTimesheet = createAction('[PTM Timesheets] Refresh Timesheet');
export const LoadPtmMyTimesheet = createAction('[PTM Timesheets] Load My Timesheet', withPayload<{ date: string }>());
export const LoadPtmEmployeeTimesheet = createAction(
  '[PTM Timesheets] Load Employee Timesheet',
  withPayload<PtmTimesheetKey>(),
);
/**
 * Settles an opening without a timesheet: the reducer marks it as denied and as loaded with null,
 * so it doesn't count as still waiting.
 */
export const NoPtmTimesheetLoad = createAction('[PTM Timesheets] No Timesheet Load');
export const LoadPtmTimesheetSuccess = createAction(
  '[PTM Timesheets] Load Timesheet Success',
  withPayload<PtmTimesheet>(),
);
export const LoadPtmTimesheetFail = createAction(
  '[PTM Timesheets] Load Timesheet Fail',
  withPayload<{ error: unknown }>(),
);

/** `shown` is the entry with which the form opened; a new one has none. */
export type PtmEntryChange = PtmEntryRequest & { shown?: PtmDayPart };
export const SavePtmTimeEntry = createAction('[PTM Timesheets] Save Time Entry', withPayload<PtmEntryChange>());
export type PtmNotesChange = PtmNotesRequest & { shown: PtmDayPart };
export const SavePtmEntryNotes = createAction('[PTM Timesheets] Save Entry Notes', withPayload<PtmNotesChange>());
/** `otherIds` are those of the day's other entries, as the user has seen them. */
export type PtmEntryDeletion = PtmEntryKey & { otherIds: string[] };
export const DeletePtmTimeEntry = createAction('[PTM Timesheets] Delete Time Entry', withPayload<PtmEntryDeletion>());
export const SubmitPtmTimesheet = createAction(
  '[PTM Timesheets] Submit Timesheet',
  withPayload<PtmSubmitRequest & { seen: SeenHours }>(),
);
/**
 * Counts as a write, unlike `ShowPtmTimesheet`, which only sets what is on screen.
 */
export const OpenPtmTimesheet = createAction('[PTM Timesheets] Open Timesheet', withPayload<PtmTimesheetKey>());
/** Both outcomes contain the change, so that the form that sent it recognises its own. */
export const ChangePtmTimesheetSuccess = createAction(
  '[PTM Timesheets] Change Timesheet Success',
  withPayload<{ write: Action }>(),
);
export const ChangePtmTimesheetFail = createAction(
  '[PTM Timesheets] Change Timesheet Fail',
  withPayload<{ write: Action; error: unknown }>(),
);

/** `seen` is what the page shows, by `empId`. */
export const ApprovePtmTimesheets = createAction(
  '[PTM Timesheets] Approve',
  withPayload<PtmApprovalRequest & { seen: Record<number, SeenHours> }>(),
);
export const ApprovePtmTimesheetsSuccess = createAction(
  '[PTM Timesheets] Approve Success',
  withPayload<{ write: Action }>(),
);
export const ApprovePtmTimesheetsFail = createAction(
  '[PTM Timesheets] Approve Fail',
  withPayload<{ write: Action; error: unknown }>(),
);
export const ApprovePtmTimesheetsFailWithDesc = createAction(
  '[PTM Timesheets] Approve Fail With Description',
  withPayload<{ write: Action; description: string }>(),
);

/**
 * The actions that end a write. Each must carry the dispatched action itself as `write`, because
 * the reducer removes it by identity: an equal copy would match nothing, and the write would stay
 * pending.
 */
export const PTM_TIMESHEET_WRITE_ENDS = [
  ChangePtmTimesheetSuccess,
  ChangePtmTimesheetFail,
  ApprovePtmTimesheetsSuccess,
  ApprovePtmTimesheetsFail,
  ApprovePtmTimesheetsFailWithDesc,
] as const;

/**
 * The actions that count as pending from their dispatch. A new kind of write belongs in this list,
 * and its payload needs either `empId` and `date` or a `timesheets` list of such pairs, because
 * `getPtmPendingWrite` finds the timesheet by them. An action that is missing here would not make
 * the timesheet busy.
 */
const PTM_TIMESHEET_WRITES = [
  SavePtmTimeEntry,
  SavePtmEntryNotes,
  DeletePtmTimeEntry,
  SubmitPtmTimesheet,
  OpenPtmTimesheet,
  ApprovePtmTimesheets,
] as const;
type PtmTimesheetWrite = ReturnType<(typeof PTM_TIMESHEET_WRITES)[number]>;

/**
 * `pendingWrites` is separate from `opening`: showing another timesheet leaves it alone, so a
 * change that is still being saved is found again when the user returns.
 */
export interface PtmEmployeeTimesheetState {
  opening: PtmTimesheetOpening | null;
  /** Always belongs to the person and the period in `opening`. */
  timesheet: Loadable<PtmTimesheet | null>;
  /** The user isn't allowed to see the timesheet. */
  isDenied: boolean;
  /** The changes that are being saved, in whichever timesheet. */
  pendingWrites: readonly PtmTimesheetWrite[];
}

/** For `queueWrites`: changes of one employee's timesheets wait for each other. */
export const ptmTimesheetsOf = (empId: number) => `ptm timesheets ${empId}`;

/**
 * Compares the days as text, so all three must have the same format, with the year first and
 * padded numbers. Both ends belong to the period: a day equal to `end` is in it. Without a period
 * the answer is false.
 */
export const isDayInPeriod = (day: string, period: { start: string; end: string } | null): boolean =>
  !!period && day >= period.start && day <= period.end;

export const employeeTimesheetReducer = createReducer<PtmEmployeeTimesheetState>(
  { opening: null, timesheet: notLoaded(null), isDenied: false, pendingWrites: [] },
  on(ShowPtmTimesheet, (state, { payload }) => {
    // Another day in the same person's loaded period keeps the timesheet; any other person or
    // period drops it, so that the old hours never appear under the new opening. Before the first
    // opening the left side is undefined, which differs even from the null of the user's own
    // timesheet. After a denial the value is null, so nothing stays and the timesheet counts as
    // not loaded again.
    const stays = state.opening?.empId === payload.empId && isDayInPeriod(payload.currentDay, state.timesheet.value);
    return { ...state, opening: { ...payload }, isDenied: false, timesheet: stays ? state.timesheet : notLoaded(null) };
  }),
  on(LoadPtmMyTimesheet, LoadPtmEmployeeTimesheet, state => ({ ...state, timesheet: loading(state.timesheet) })),
  on(LoadPtmTimesheetSuccess, (state, { payload }) => ({ ...state, timesheet: loaded(payload) })),
  on(LoadPtmTimesheetFail, (state, { payload }) => ({
    ...state,
    timesheet: failed(state.timesheet, payload.error),
  })),
  on(NoPtmTimesheetLoad, state => ({ ...state, isDenied: true, timesheet: loaded(null) })),
  on(...PTM_TIMESHEET_WRITES, (state, write) => ({ ...state, pendingWrites: [...state.pendingWrites, write] })),
  on(...PTM_TIMESHEET_WRITE_ENDS, (state, { payload }) => ({
    ...state,
    pendingWrites: state.pendingWrites.filter(one => one !== payload.write),
  })),
);

const selectState = createSelector(selectPtmState, ({ timesheets }) => timesheets.employee);

export const getPtmTimesheetOpening = createSelector(selectState, ({ opening }) => opening);
export const getPtmEmployeeCurrentTimesheetDay = createSelector(selectState, state => state.opening?.currentDay);
/**
 * Null both for the user's own timesheet and when nothing has been opened;
 * `getPtmTimesheetOpening` tells the two apart.
 */
export const getPtmTeamTimesheetCurrentEmpId = createSelector(selectState, state => state.opening?.empId ?? null);
export const getPtmTimesheetLoad = createSelector(selectState, ({ timesheet }) => timesheet);
export const getPtmEmployeeTimesheet = createSelector(getPtmTimesheetLoad, ({ value }) => value);
/**
 * Null without a timesheet. The range is a new object whenever the timesheet is replaced, even if
 * its dates are the same.
 */
export const getPtmEmployeeTimesheetDateRange = createSelector(
  getPtmEmployeeTimesheet,
  timesheet => timesheet && { start: timesheet.start, end: timesheet.end },
);
/**
 * Tells a denied timesheet from one that merely isn't there yet, as the value is null in both
 * cases.
 */
export const getPtmTimesheetDenied = createSelector(selectState, ({ isDenied }) => isDenied);
/** What is being saved in the timesheet on screen. */
export const getPtmPendingWrite = createSelector(selectState, ({ pendingWrites, timesheet }) =>
  pendingWrites.find(({ payload }) =>
    ('timesheets' in payload ? payload.timesheets : [payload]).some(
      ({ empId, date }) => empId === timesheet.value?.empId && isDayInPeriod(date, timesheet.value),
    ),
  ),
);
/** Whether the hours on screen are outdated or being changed, so that nobody can submit or approve them yet. */
export const getPtmTimesheetBusy = createSelector(
  getPtmPendingWrite,
  getPtmTimesheetLoad,
  (write, load) => !!write || !isCurrent(load),
);
export const getPtmEmployeeGroups = createSelector(getPtmEmployeeTimesheet, sheet => sheet?.employeeGroups);
export const getPtmManagerEmployeeGroups = createSelector(getPtmEmployeeTimesheet, sheet => sheet?.managerGroups);
/** The user looks at a team member's timesheet. */
export const getPtmIsTeamMemberTimesheet = createSelector(
  getPtmTeamTimesheetCurrentEmpId,
  selectMyEmpId,
  (empId, myEmpId) => empId !== null && empId !== myEmpId,
);
