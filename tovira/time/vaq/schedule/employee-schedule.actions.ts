/*
 * Defines the NgRx messages that take the employee's schedule page from a team and a week to the
 * data shown for them. A load mostly comes as three actions, a request, its success and its
 * failure, which the reducer turns into loading, loaded and failed. Requests for teams carry the
 * week as `ScheduleRange` milliseconds, while requests for schedules carry the day strings of
 * `VaqDayRange`, so a week has to be converted in between. The type strings must stay unique,
 * because reducers match actions by them alone.
 */
import { withPayload } from '@frame/contracts';
import { createAction } from '@ngrx/store';
import type { ScheduleFailure, ScheduleRange, ScheduleTeamId, ScheduleWrite } from './schedule-payloads';
import type {
  VaqCoworkerDay,
  VaqDayRange,
  VaqEmployeeSchedule,
  VaqSchedulePersonaData,
  VaqScheduleTeam,
} from './vaq-schedule-api';

/** Loads the team and the week that the page's address names, or those in view. */
export const EmployeeScheduleInit = createAction(
  '[Vaq Employee Schedule] Employee Schedule Init',
  (payload: { teamId?: string; date?: string } = {}) => ({ payload }),
);
/**
 * `from` and `to` become the requested week in the state at once, before there is an answer. The
 * teams depend on the week as well as on the personas.
 */
export const LoadScheduleTeams = createAction(
  '[Vaq Employee Schedule] Load Schedule Teams',
  withPayload<ScheduleRange & { personaIds: string[] }>(),
);
/**
 * The reducer reads only `teams`, since the request has already recorded the week. An empty list
 * is a valid answer, not a failure, and a team that is selected then stays selected.
 */
export const ScheduleTeamsLoaded = createAction(
  '[Vaq Employee Schedule] Schedule Teams Loaded',
  withPayload<ScheduleRange & { teams: VaqScheduleTeam[] }>(),
);
export const LoadScheduleTeamsFailure = createAction(
  '[Vaq Employee Schedule] Load Schedule Teams Failure',
  withPayload<ScheduleFailure>(),
);
/**
 * `teamId` may also be `ALL_SCHEDULE_TEAMS`. The schedule is dropped even if the same team is
 * chosen again, so a new load has to follow.
 */
export const SelectEmployeeScheduleTeam = createAction(
  '[Vaq Employee Schedule] Select Employee Schedule Team',
  withPayload<{ teamId: string }>(),
);
export const EmployeeScheduleTeamChanged = createAction('[Vaq Employee Schedule] Employee Schedule Team Changed');
/** The team's configuration. */
export const LoadEmployeeScheduleTeamData = createAction(
  '[Vaq Employee Schedule] Load Employee Schedule Team Data',
  withPayload<ScheduleTeamId>(),
);
/** The team's labor metrics. */
export const LoadEmployeeScheduleTeamExtras = createAction(
  '[Vaq Employee Schedule] Load Employee Schedule Team Extras',
  withPayload<ScheduleTeamId>(),
);

export const InitEmployeeScheduleDateRange = createAction('[Vaq Employee Schedule] Init Employee Schedule Date Range');
/**
 * Sets `filters` and `requested` to the same week. If `from` hasn't changed, the schedule stays;
 * otherwise it goes back to null.
 */
export const SetEmployeeScheduleDateRange = createAction(
  '[Vaq Employee Schedule] Set Employee Schedule Date Range',
  withPayload<Partial<ScheduleRange>>(),
);
export const EmployeeScheduleRangeUnchanged = createAction('[Vaq Employee Schedule] Employee Schedule Range Unchanged');
export const EmployeeScheduleFilterChanged = createAction('[Vaq Employee Schedule] Employee Schedule Filter Changed');
export const EmployeeSchedulePreviousWeek = createAction('[Vaq Employee Schedule] Employee Schedule Previous Week');
export const EmployeeScheduleNextWeek = createAction('[Vaq Employee Schedule] Employee Schedule Next Week');
/**
 * Empties the schedule, but leaves the team and the week as they are.
 */
export const ResetEmployeeSchedule = createAction('[Vaq Employee Schedule] Reset Employee Schedule');
export const RefreshEmployeeScheduleWithoutRange = createAction(
  '[Vaq Employee Schedule] Refresh Employee Schedule Without Range',
);

export const LoadEmployeeSchedule = createAction(
  '[Vaq Employee Schedule] Load Employee Schedule',
  withPayload<VaqDayRange & { personaId: string }>(),
);
export const LoadEmployeeScheduleSuccess = createAction(
  '[Vaq Employee Schedule] Load Employee Schedule Success',
  withPayload<VaqEmployeeSchedule>(),
);
export const LoadEmployeeScheduleFailure = createAction(
  '[Vaq Employee Schedule] Load Employee Schedule Failure',
  withPayload<ScheduleFailure>(),
);
/** The change requests. */
export const LoadEmployeeScheduleRangeExtras = createAction(
  '[Vaq Employee Schedule] Load Employee Schedule Range Extras',
  withPayload<VaqDayRange & { personaId: string }>(),
);
export const LoadEmployeePersonaData = createAction(
  '[Vaq Employee Schedule] Load Employee Persona Data',
  withPayload<{ personaId: string }>(),
);
export const LoadEmployeePersonaDataSuccess = createAction(
  '[Vaq Employee Schedule] Load Employee Persona Data Success',
  withPayload<VaqSchedulePersonaData>(),
);
export const LoadEmployeePersonaDataFailure = createAction(
  '[Vaq Employee Schedule] Load Employee Persona Data Failure',
  withPayload<ScheduleFailure>(),
);
export const LoadCoworkerSchedule = createAction(
  '[Vaq Employee Schedule] Load Coworker Schedule',
  withPayload<ScheduleTeamId & VaqDayRange>(),
);
export const LoadCoworkerScheduleSuccess = createAction(
  '[Vaq Employee Schedule] Load Coworker Schedule Success',
  withPayload<{ days: VaqCoworkerDay[] }>(),
);
export const LoadCoworkerScheduleFailure = createAction(
  '[Vaq Employee Schedule] Load Coworker Schedule Failure',
  withPayload<ScheduleFailure>(),
);

/**
 * Both ends are numbers here, as in the `filters` of the state, not the day strings of
 * `VaqDayRange`.
 */
export const AcknowledgeSchedule = createAction(
  '[Vaq Employee Schedule] Acknowledge Schedule',
  withPayload<{ startDate: number; endDate: number }>(),
);
export const AcknowledgeScheduleSuccess = createAction(
  '[Vaq Employee Schedule] Acknowledge Schedule Success',
  withPayload<ScheduleWrite>(),
);
export const AcknowledgeScheduleFailure = createAction(
  '[Vaq Employee Schedule] Acknowledge Schedule Failure',
  withPayload<ScheduleWrite & ScheduleFailure>(),
);
