/*
 * Declares the NgRx actions for reading, changing and approving timesheets, and the keys by which
 * changes wait for each other. A read is a request followed by a success with the data or a
 * failure with the error. A change of one timesheet carries a reference to it, and both outcomes
 * hand back the request action itself. The slice finds a finished status change by comparing
 * object references, so an outcome must contain the very action that was dispatched, not a copy of
 * it.
 */
import { withOptionalPayload, withPayload } from '@frame/contracts';
import { createAction, props, type Action } from '@ngrx/store';
import type { SeenHours } from '../../seen-hours';
import type { VaqLaborMetricData } from '../labor-metrics/labor-metrics-api';
import type * as Api from './vaq-timesheets-api';

const withError = () => withPayload<{ error: unknown }>();
/** The outcomes of a change contain its action, so that the form that sent it recognises its own. */
const withWrite = () => withPayload<{ write: Action }>();
/**
 * A failed change needs both parts: the action takes it off the slice's list of running status
 * changes, and the error says what went wrong.
 */
const withFailedWrite = () => withPayload<{ write: Action; error: unknown }>();

// Opening and moving

export const vaqEmployeeTimesheetsOpenedForSelf = createAction('[Vaq Timesheets] Opened For Self');
/** Loads the user's own pay period that contains the date. */
export const vaqLoadDateRange = createAction('[Vaq Timesheets] Load Date Range', withPayload<{ date: string }>());
/** Loads a team member's pay period that contains the date, or today. */
export const vaqLoadPersonaIdOfEmployeeAsManager = createAction(
  '[Vaq Timesheets] Load Persona Id Of Employee As Manager',
  withPayload<{ eeid: string; coid: string; date?: string }>(),
);
/**
 * Carries no date, and the slice has no case for it: the day to start from is currentDate in the
 * slice's filters, which may also be "all". The same holds for the next day.
 */
export const vaqEmployeeTimesheetsLoadPreviousDay = createAction('[Vaq Timesheets] Load Previous Day');
export const vaqEmployeeTimesheetsLoadNextDay = createAction('[Vaq Timesheets] Load Next Day');
/**
 * Without dates, like the two actions for days. The period to start from is startDate and endDate
 * in the slice's filters, which are unset until a timesheet has loaded.
 */
export const vaqEmployeeTimesheetsPreviousDates = createAction('[Vaq Timesheets] Previous Dates');
export const vaqEmployeeTimesheetsNextDates = createAction('[Vaq Timesheets] Next Dates');
/** Pull to refresh, or retry after a failure. */
export const vaqEmployeeTimesheetsRefresh = createAction('[Vaq Timesheets] Refresh');

// Reading

export const vaqApiReloadEmployeeTimesheet = createAction(
  '[Vaq Timesheets] Reload Employee Timesheet',
  withPayload<{ personaId: string } & Api.VaqPeriod>(),
);
/**
 * The date may be any day of the wanted period, not just its first. A personaId other than the one
 * in the slice's filters clears everything that is kept for the person before.
 */
export const vaqApiLoadEmployeeTimesheet = createAction(
  '[Vaq Timesheets] Load Employee Timesheet',
  withPayload<{ date: string; personaId: string }>(),
);
/**
 * The period on screen is taken from this answer, not from the request. The payload doesn't name
 * the person and the reducer doesn't compare it with the request, so dispatch it only for the
 * person and period that were requested last.
 */
export const vaqApiLoadEmployeeTimesheetSuccess = createAction(
  '[Vaq Timesheets] Load Employee Timesheet Success',
  withPayload<{ timesheet: Api.VaqTimesheet }>(),
);
/**
 * A reload has no failure of its own. This one keeps the error with the timesheet and also ends
 * dateRangeLoading.
 */
export const vaqApiLoadEmployeeTimesheetFailure = createAction(
  '[Vaq Timesheets] Load Employee Timesheet Failure',
  withError(),
);

/**
 * Dispatch it only once the filters have a personaId: before that the reducer ignores it, and
 * neither the loading state nor the date is recorded.
 */
export const vaqApiLoadTimesheetConfigGroup = createAction(
  '[Vaq Timesheets] Load Timesheet Config Group',
  withPayload<{ date: string }>(),
);
export const vaqApiLoadTimesheetConfigGroupSuccess = createAction(
  '[Vaq Timesheets] Load Timesheet Config Group Success',
  withPayload<{ timesheetConfigGroup: Api.VaqTimesheetConfigGroup }>(),
);
/**
 * Also makes the slice forget the requested date, so that a failed date isn't taken for the one
 * whose group is there.
 */
export const vaqApiLoadTimesheetConfigGroupFailure = createAction(
  '[Vaq Timesheets] Load Timesheet Config Group Failure',
  withError(),
);

/**
 * Starts from an empty history and resets the filters of the changes, because filter values chosen
 * for one history may not occur in the next.
 */
export const vaqApiLoadTimesheetChanges = createAction(
  '[Vaq Timesheets] Load Timesheet Changes',
  withPayload<Api.VaqPeriod & { isManager: boolean }>(),
);
export const vaqApiLoadTimesheetChangesSuccess = createAction(
  '[Vaq Timesheets] Load Timesheet Changes Success',
  withPayload<{ history: Api.VaqTimesheetChange[] }>(),
);
export const vaqApiLoadTimesheetChangesFailure = createAction(
  '[Vaq Timesheets] Load Timesheet Changes Failure',
  withError(),
);

/**
 * The reducer has no case for this request: the preferences in the state stay as they are until an
 * outcome arrives, without a loading state.
 */
export const vaqLoadTaCompanyPreferences = createAction(
  '[Vaq Timesheets] Load Ta Company Preferences',
  withOptionalPayload<{ personaId?: string }>(),
);
export const vaqLoadTaCompanyPreferencesSuccess = createAction(
  '[Vaq Timesheets] Load Ta Company Preferences Success',
  withPayload<{ companyPreferences: Api.VaqTaCompanyPreferences }>(),
);
/**
 * Declared with props, so the error lies on the action itself and not in a payload. The reducer
 * reads it from there, unlike the errors of the other failures.
 */
export const vaqLoadTaCompanyPreferencesFailure = createAction(
  '[Vaq Timesheets] Load Ta Company Preferences Failure',
  props<{ error: unknown }>(),
);

export const vaqApiLoadAllLaborMetrics = createAction(
  '[Vaq Timesheets] Load All Labor Metrics',
  withPayload<{ personaId?: string }>(),
);
export const vaqApiLoadAllLaborMetricsSuccess = createAction(
  '[Vaq Timesheets] Load All Labor Metrics Success',
  withPayload<{ laborMetrics: Api.VaqLaborMetric[] }>(),
);
/**
 * The slice keeps no error for this list, nor for labor metric choices, resolution types or
 * shifts. Whoever has to show one must take it from the action.
 */
export const vaqApiLoadAllLaborMetricsFailure = createAction(
  '[Vaq Timesheets] Load All Labor Metrics Failure',
  withError(),
);

export const vaqApiLoadLaborMetricChoices = createAction(
  '[Vaq Timesheets] Load Labor Metric Choices',
  withPayload<{ personaId: string }>(),
);
/**
 * The payload is the data itself, without a property around it, and the slice stores it whole.
 */
export const vaqApiLoadLaborMetricChoicesSuccess = createAction(
  '[Vaq Timesheets] Load Labor Metric Choices Success',
  withPayload<VaqLaborMetricData>(),
);
export const vaqApiLoadLaborMetricChoicesFailure = createAction(
  '[Vaq Timesheets] Load Labor Metric Choices Failure',
  withError(),
);

/**
 * The types are kept with the person, so they have to be requested again after another person's
 * timesheet opens.
 */
export const vaqApiLoadIssueTypes = createAction('[Vaq Timesheets] Load Issue Types');
export const vaqApiLoadIssueTypesSuccess = createAction(
  '[Vaq Timesheets] Load Issue Types Success',
  withPayload<{ issueTypes: Api.VaqIssueType[] }>(),
);
export const vaqApiLoadIssueTypesFailure = createAction('[Vaq Timesheets] Load Issue Types Failure', withError());

export const vaqApiLoadResolutionTypes = createAction('[Vaq Timesheets] Load Resolution Types');
export const vaqApiLoadResolutionTypesSuccess = createAction(
  '[Vaq Timesheets] Load Resolution Types Success',
  withPayload<{ resolutionTypes: Api.VaqResolutionType[] }>(),
);
export const vaqApiLoadResolutionTypesFailure = createAction(
  '[Vaq Timesheets] Load Resolution Types Failure',
  withError(),
);

export const vaqApiLoadShifts = createAction('[Vaq Timesheets] Load Shifts');
export const vaqApiLoadShiftsSuccess = createAction(
  '[Vaq Timesheets] Load Shifts Success',
  withPayload<{ shifts: Api.VaqTaShift[] }>(),
);
export const vaqApiLoadShiftsFailure = createAction('[Vaq Timesheets] Load Shifts Failure', withError());

export type VaqIssueFilter = 'errors' | 'exceptions' | null;
export type VaqChangesFilters = Record<'fields' | 'updatedBy' | 'codes', string[]>;
export const vaqSetIssueFilter = createAction(
  '[Vaq Timesheets] Set Issue Filter',
  withPayload<{ filter: VaqIssueFilter }>(),
);
/**
 * Replaces all three lists at once. To change one of them, send the other two along as they are.
 */
export const vaqSetChangesFilters = createAction(
  '[Vaq Timesheets] Set Changes Filters',
  withPayload<VaqChangesFilters>(),
);

// Writing

/** The timesheet that a change belongs to: the user may look at another one when its turn comes. */
export interface VaqTimesheetRef {
  personaId: string;
  /**
   * Part of the queue's key as plain text: the same day written in another format would make a
   * second queue, and changes of one timesheet would no longer wait for each other.
   */
  startDate: string;
}
/** For `queueWrites`: changes of one timesheet wait for each other. */
export const vaqTimesheetKey = ({ personaId, startDate }: VaqTimesheetRef) => `vaq timesheet ${personaId} ${startDate}`;
/** The same for an employee's punches at the time clock, which doesn't know the pay period. */
export const vaqClockPunchesOf = (personaId: string) => `vaq clock punches ${personaId}`;
/**
 * The fields of the change lie beside the reference, on one level, so a change can't use the name
 * "timesheet" for a field of its own.
 */
const withTimesheet = <Change>() => withPayload<{ timesheet: VaqTimesheetRef } & Change>();

/**
 * Serves for new entries and for changed ones. Whether an entry is being changed shows in the
 * optional last field, while punches have an explicit type for this.
 */
export const vaqApiAddTimesheetEdit = createAction(
  '[Vaq Timesheets] Add Timesheet Edit',
  withTimesheet<{
    date: string;
    dayPartIndex: number;
    addTimeBody: Api.VaqTimeEditBody;
    /** The entry as it was when the form opened, if the user changes one. */
    shown?: Api.VaqTimeEdit;
  }>(),
);
/**
 * Contains no new timesheet, and the slice has no case for it: the days in the state stay the old
 * ones until a load succeeds.
 */
export const vaqApiAddTimesheetEditSuccess = createAction('[Vaq Timesheets] Add Timesheet Edit Success', withWrite());
/**
 * The slice doesn't store this error. The form that sent the change has to pick it up from the
 * action.
 */
export const vaqApiAddTimesheetEditFailure = createAction(
  '[Vaq Timesheets] Add Timesheet Edit Failure',
  withFailedWrite(),
);

export const vaqApiDeleteTimesheetEdit = createAction(
  '[Vaq Timesheets] Delete Timesheet Edit',
  withTimesheet<{ date: string; dayPartIndex: number; editId: string }>(),
);
export const vaqApiDeleteTimesheetEditSuccess = createAction(
  '[Vaq Timesheets] Delete Timesheet Edit Success',
  withWrite(),
);
export const vaqApiDeleteTimesheetEditFailure = createAction(
  '[Vaq Timesheets] Delete Timesheet Edit Failure',
  withFailedWrite(),
);

export const vaqApiSaveTimesheetPunch = createAction(
  '[Vaq Timesheets] Save Timesheet Punch',
  withTimesheet<{
    request: Api.VaqPunchRequest;
    type: 'add' | 'edit';
    /** The punch as it was when the form opened, if the user changes one. */
    shown?: Api.VaqTimesheetPunch;
  }>(),
);
export const vaqApiSaveTimesheetPunchSuccess = createAction(
  '[Vaq Timesheets] Save Timesheet Punch Success',
  withWrite(),
);
export const vaqApiSaveTimesheetPunchFailure = createAction(
  '[Vaq Timesheets] Save Timesheet Punch Failure',
  withFailedWrite(),
);

/**
 * Notes on days, entries and punches share one body type but each has its own property name, so a
 * handler for one kind can't read the payload of another.
 */
export const vaqApiAddTimesheetDayNote = createAction(
  '[Vaq Timesheets] Add Timesheet Day Note',
  withTimesheet<{ addDayNote: Api.VaqNewNote; isManager: boolean }>(),
);
export const vaqApiAddTimesheetDayNoteSuccess = createAction(
  '[Vaq Timesheets] Add Timesheet Day Note Success',
  withWrite(),
);
export const vaqApiAddTimesheetDayNoteFailure = createAction(
  '[Vaq Timesheets] Add Timesheet Day Note Failure',
  withFailedWrite(),
);

export const vaqApiAddTimesheetEditNote = createAction(
  '[Vaq Timesheets] Add Timesheet Edit Note',
  withTimesheet<{ addEditNote: Api.VaqNewNote; isManager: boolean }>(),
);
export const vaqApiAddTimesheetEditNoteSuccess = createAction(
  '[Vaq Timesheets] Add Timesheet Edit Note Success',
  withWrite(),
);
export const vaqApiAddTimesheetEditNoteFailure = createAction(
  '[Vaq Timesheets] Add Timesheet Edit Note Failure',
  withFailedWrite(),
);

export const vaqApiAddTimesheetPunchNote = createAction(
  '[Vaq Timesheets] Add Timesheet Punch Note',
  withTimesheet<{ addPunchNote: Api.VaqNewNote; isManager: boolean }>(),
);
export const vaqApiAddTimesheetPunchNoteSuccess = createAction(
  '[Vaq Timesheets] Add Timesheet Punch Note Success',
  withWrite(),
);
export const vaqApiAddTimesheetPunchNoteFailure = createAction(
  '[Vaq Timesheets] Add Timesheet Punch Note Failure',
  withFailedWrite(),
);

/**
 * Doesn't touch the slice. There a submission ends with its success or failure, which must be
 * dispatched as well.
 */
export const vaqApiSubmitTimesheetDone = createAction('[Vaq Timesheets] Submit Timesheet Done');
/**
 * One of the four status changes that the slice tracks: it is added to the list of running ones
 * and clears the error of an earlier submission.
 */
export const vaqApiSubmitTimesheet = createAction(
  '[Vaq Timesheets] Submit Timesheet',
  withTimesheet<{ days: Api.VaqAggregateDay[]; seen: SeenHours }>(),
);
export const vaqApiSubmitTimesheetSuccess = createAction('[Vaq Timesheets] Submit Timesheet Success', withWrite());
/**
 * The only failure of a status change whose error the slice keeps, as submitError.
 */
export const vaqApiSubmitTimesheetFailure = createAction(
  '[Vaq Timesheets] Submit Timesheet Failure',
  withFailedWrite(),
);

/**
 * Submitting and rejecting aren't values here but actions of their own, as they carry the days or
 * a reason.
 */
export const vaqApiSetTimesheetStatus = createAction(
  '[Vaq Timesheets] Set Timesheet Status',
  withTimesheet<{ status: 'APPROVED' | 'NOT_SUBMITTED'; seen: SeenHours }>(),
);
/**
 * Every tracked status change needs a success or a failure in the end. Without one it stays in the
 * slice's list, even when another person's timesheet opens.
 */
export const vaqApiSetTimesheetStatusSuccess = createAction(
  '[Vaq Timesheets] Set Timesheet Status Success',
  withWrite(),
);
export const vaqApiSetTimesheetStatusFailure = createAction(
  '[Vaq Timesheets] Set Timesheet Status Failure',
  withFailedWrite(),
);

export const vaqApiRejectTimesheet = createAction(
  '[Vaq Timesheets] Reject Timesheet',
  withTimesheet<{ reason: string }>(),
);
export const vaqApiRejectTimesheetSuccess = createAction('[Vaq Timesheets] Reject Timesheet Success', withWrite());
export const vaqApiRejectTimesheetFailure = createAction(
  '[Vaq Timesheets] Reject Timesheet Failure',
  withFailedWrite(),
);

/**
 * The reference names the timesheet that receives the copy, and fromDate tells where it comes
 * from. The slice doesn't track it as a status change.
 */
export const vaqApiCopyTimesheet = createAction(
  '[Vaq Timesheets] Copy Timesheet',
  withTimesheet<{ fromDate: string }>(),
);
export const vaqApiCopyTimesheetSuccess = createAction('[Vaq Timesheets] Copy Timesheet Success', withWrite());
export const vaqApiCopyTimesheetFailure = createAction('[Vaq Timesheets] Copy Timesheet Failure', withFailedWrite());

export const vaqApiResolveIssue = createAction(
  '[Vaq Timesheets] Resolve Issue',
  withTimesheet<Api.VaqIssueResolution>(),
);
export const vaqApiResolveIssueSuccess = createAction('[Vaq Timesheets] Resolve Issue Success', withWrite());
export const vaqApiResolveIssueFailure = createAction('[Vaq Timesheets] Resolve Issue Failure', withFailedWrite());

export const vaqApiSetScheduledShift = createAction(
  '[Vaq Timesheets] Set Scheduled Shift',
  withTimesheet<{
    shift: Api.VaqScheduledShift;
    /** The day with which the form opened. */
    shown: Api.VaqTimesheetDay;
  }>(),
);
export const vaqApiSetScheduledShiftSuccess = createAction('[Vaq Timesheets] Set Scheduled Shift Success', withWrite());
export const vaqApiSetScheduledShiftFailure = createAction(
  '[Vaq Timesheets] Set Scheduled Shift Failure',
  withFailedWrite(),
);

/**
 * Needs nothing but the reference: an intersection with unknown leaves the type as it is. It
 * counts as a status change in the slice.
 */
export const vaqApiProcessPunches = createAction('[Vaq Timesheets] Process Punches', withTimesheet<unknown>());
export const vaqApiProcessPunchesSuccess = createAction('[Vaq Timesheets] Process Punches Success', withWrite());
export const vaqApiProcessPunchesFailure = createAction('[Vaq Timesheets] Process Punches Failure', withFailedWrite());

// The team

export const vaqApiLoadTeams = createAction('[Vaq Team Timesheets] Load Teams');
/**
 * Stores the teams but doesn't end the loading state that the request gave the team's timesheet. A
 * load of that timesheet has to follow.
 */
export const vaqApiLoadTeamsSuccess = createAction(
  '[Vaq Team Timesheets] Load Teams Success',
  withPayload<{ teams: Api.VaqTaTeam[] }>(),
);
/**
 * Marks the team's timesheet as failed, since the request for the teams had marked it as loading.
 */
export const vaqApiLoadTeamsFailure = createAction('[Vaq Team Timesheets] Load Teams Failure', withError());

/** Contains only the filters that change. */
export const vaqApiLoadTeamTimesheet = createAction(
  '[Vaq Team Timesheets] Load Team Timesheet',
  withPayload<Api.VaqTeamFilters>(),
);
/**
 * Doesn't say which filters it is for: the slice notes those that are set when it arrives. An
 * answer to an older request must therefore not be dispatched after the filters have changed.
 */
export const vaqApiLoadTeamTimesheetSuccess = createAction(
  '[Vaq Team Timesheets] Load Team Timesheet Success',
  withPayload<{ teamTimesheet: Api.VaqTeamTimesheet; groups: Api.VaqPayGroupInfo }>(),
);
export const vaqApiLoadTeamTimesheetFailure = createAction(
  '[Vaq Team Timesheets] Load Team Timesheet Failure',
  withError(),
);

export const vaqApiApproveTeamTimesheets = createAction(
  '[Vaq Team Timesheets] Approve Team Timesheets',
  /** `seen` is what the list shows, by the ids of the personas. */
  withPayload<{ startDate: string; seen: Record<string, SeenHours> }>(),
);
/**
 * The slice has no case for either outcome of an approval. The loading state that the request
 * began ends with the next success or failure of a load, so one has to follow in both cases.
 */
export const vaqApiApproveTeamTimesheetsSuccess = createAction(
  '[Vaq Team Timesheets] Approve Team Timesheets Success',
  withWrite(),
);
export const vaqApiApproveTeamTimesheetsFailure = createAction(
  '[Vaq Team Timesheets] Approve Team Timesheets Failure',
  withFailedWrite(),
);
