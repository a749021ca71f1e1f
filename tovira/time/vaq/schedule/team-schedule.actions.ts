/*
 * Defines the NgRx messages of the manager's team schedule page: opening it, choosing a team and a
 * week, loading what belongs to them, and changing schedules. The address parameters lead to a
 * requested week, the teams are loaded for it, and `SetTeamScheduleDateRange` then fixes the week
 * in view. Teams, schedules and costs are asked for with `ScheduleRange` milliseconds, compliance
 * rules and most changes with `VaqDayRange` day strings. The outcome of a change carries the
 * action that it answers as `write`, so whoever receives it can read the original payload or tell
 * several running changes apart.
 */
import type { Params } from '@angular/router';
import { withPayload } from '@frame/contracts';
import { createAction } from '@ngrx/store';
import type { ScheduleFailure, ScheduleRange, ScheduleTeamId, ScheduleWrite } from './schedule-payloads';
import type {
  VaqComplianceRule,
  VaqComplianceRuleType,
  VaqCopyType,
  VaqDayRange,
  VaqSchedule,
  VaqScheduleCost,
  VaqScheduleDay,
  VaqScheduleLaborMetric,
  VaqScheduleOutline,
  VaqScheduleStatus,
  VaqScheduleTeam,
  VaqScheduleTeamConfig,
  VaqScheduleTeamMember,
  VaqScheduleTemplate,
  VaqShiftRequest,
  VaqShiftValues,
  VaqSkill,
} from './vaq-schedule-api';

/**
 * On this action the reducer only moves the focus to today, or to the first day if the loaded week
 * doesn't contain today. It doesn't read `params`; the team and the date are taken from
 * `InitVaqTeamSchedule`.
 */
export const TeamSchedulePageInit = createAction(
  '[Vaq Team Schedule] Team Schedule Page Init',
  withPayload<{ params: Params | null }>(),
);
export const TeamSchedulePageNavigated = createAction(
  '[Vaq Team Schedule] Team Schedule Page Navigated',
  withPayload<{ params: Params | null }>(),
);
/**
 * Null and an empty object differ. Null leaves the requested week and the linked team alone, while
 * an object without a `teamId` clears the linked team.
 */
export const InitVaqTeamSchedule = createAction(
  '[Vaq Team Schedule] Init Vaq Team Schedule',
  withPayload<{ params: Params | null }>(),
);
/**
 * Marks the teams as loading while the week to ask for may still be unknown.
 * `LoadManagedScheduleTeams` does so again and also records the week.
 */
export const VaqTeamScheduleInit = createAction('[Vaq Team Schedule] Vaq Team Schedule Init');
export const LoadManagedScheduleTeams = createAction(
  '[Vaq Team Schedule] Load Managed Schedule Teams',
  withPayload<ScheduleRange & { coids: string[] }>(),
);
/**
 * An empty list doesn't replace the teams that are already known. The range repeats the one of the
 * request, and the reducer doesn't read it.
 */
export const ManagedScheduleTeamsLoaded = createAction(
  '[Vaq Team Schedule] Managed Schedule Teams Loaded',
  withPayload<ScheduleRange & { teams: VaqScheduleTeam[] }>(),
);
export const LoadManagedScheduleTeamsFailure = createAction(
  '[Vaq Team Schedule] Load Managed Schedule Teams Failure',
  withPayload<ScheduleFailure>(),
);
/**
 * Clears everything that belongs to one team, even if the same team is chosen again. The week
 * survives, so the new team opens in the week that was in view.
 */
export const SelectScheduleTeam = createAction(
  '[Vaq Team Schedule] Select Schedule Team',
  withPayload<{ teamId: string }>(),
);
/**
 * Clears the error about missing details, so that a message about earlier requests doesn't stay in
 * view.
 */
export const ScheduleTeamChanged = createAction('[Vaq Team Schedule] Schedule Team Changed');
export const RefreshTeamSchedule = createAction('[Vaq Team Schedule] Refresh Team Schedule');

/** The team's configuration. */
export const LoadScheduleTeamData = createAction(
  '[Vaq Team Schedule] Load Schedule Team Data',
  withPayload<ScheduleTeamId>(),
);
/**
 * The result names its team, so it can be matched to that team without looking at the current
 * selection. Its failure does the same.
 */
export const ScheduleTeamConfigLoaded = createAction(
  '[Vaq Team Schedule] Schedule Team Config Loaded',
  withPayload<ScheduleTeamId & { config: VaqScheduleTeamConfig }>(),
);
export const LoadScheduleTeamConfigFailure = createAction(
  '[Vaq Team Schedule] Load Schedule Team Config Failure',
  withPayload<ScheduleTeamId & ScheduleFailure>(),
);
/** The team's labor metrics. */
export const LoadScheduleTeamExtras = createAction(
  '[Vaq Team Schedule] Load Schedule Team Extras',
  withPayload<ScheduleTeamId>(),
);
export const ScheduleTeamLaborMetricsLoaded = createAction(
  '[Vaq Team Schedule] Schedule Team Labor Metrics Loaded',
  withPayload<ScheduleTeamId & { laborMetrics: VaqScheduleLaborMetric[] }>(),
);
export const LoadScheduleTeamLaborMetricsFailure = createAction(
  '[Vaq Team Schedule] Load Schedule Team Labor Metrics Failure',
  withPayload<ScheduleTeamId & ScheduleFailure>(),
);
export const LoadTeamById = createAction('[Vaq Team Schedule] Load Team By Id', withPayload<{ teamId: string }>());
/**
 * Replaces the team with the same id in the list. A team that isn't in the list is not added.
 */
export const LoadTeamByIdSuccess = createAction(
  '[Vaq Team Schedule] Load Team By Id Success',
  withPayload<{ team: VaqScheduleTeam }>(),
);
export const LoadScheduleTeamSchedules = createAction(
  '[Vaq Team Schedule] Load Schedule Team Schedules',
  withPayload<ScheduleTeamId>(),
);
/**
 * These are outlines, without days or shifts, and they aren't limited to the week in view. The
 * full schedules of a week come with `LoadTeamSchedulesSuccess`.
 */
export const LoadScheduleTeamSchedulesSuccess = createAction(
  '[Vaq Team Schedule] Load Schedule Team Schedules Success',
  withPayload<{ schedules: VaqScheduleOutline[] }>(),
);
export const LoadScheduleTemplates = createAction(
  '[Vaq Team Schedule] Load Schedule Templates',
  withPayload<ScheduleTeamId>(),
);
export const LoadScheduleTemplatesSuccess = createAction(
  '[Vaq Team Schedule] Load Schedule Templates Success',
  withPayload<{ templates: VaqScheduleTemplate[] }>(),
);
export const LoadScheduleTemplatesFailure = createAction(
  '[Vaq Team Schedule] Load Schedule Templates Failure',
  withPayload<ScheduleFailure>(),
);
/**
 * Membership is asked for as of one day, not for a range. `asOfDate` is a day string, not
 * milliseconds.
 */
export const LoadTeamMembersForScheduleTeam = createAction(
  '[Vaq Team Schedule] Load Team Members For Schedule Team',
  withPayload<ScheduleTeamId & { asOfDate: string }>(),
);
export const LoadTeamMembersForScheduleTeamSuccess = createAction(
  '[Vaq Team Schedule] Load Team Members For Schedule Team Success',
  withPayload<{ members: VaqScheduleTeamMember[] }>(),
);
export const LoadTeamMembersForScheduleTeamFailure = createAction(
  '[Vaq Team Schedule] Load Team Members For Schedule Team Failure',
  withPayload<ScheduleFailure>(),
);
/**
 * Has no payload because the rule types don't depend on a team. They also stay in the state when
 * another team is chosen.
 */
export const LoadComplianceRuleTypes = createAction('[Vaq Team Schedule] Load Compliance Rule Types');
export const LoadComplianceRuleTypesSuccess = createAction(
  '[Vaq Team Schedule] Load Compliance Rule Types Success',
  withPayload<{ types: VaqComplianceRuleType[] }>(),
);
export const LoadSkills = createAction(
  '[Vaq Team Schedule] Load Skills',
  withPayload<{ page: number; pageSize: number }>(),
);
/**
 * Replaces the whole list. The request is made by page, but a second page sent here would take the
 * place of the first instead of adding to it.
 */
export const LoadSkillsSuccess = createAction(
  '[Vaq Team Schedule] Load Skills Success',
  withPayload<{ skills: VaqSkill[] }>(),
);
/** For requests that the week can do without. The page says that something is missing. */
export const LoadTeamScheduleDetailsFailure = createAction(
  '[Vaq Team Schedule] Load Team Schedule Details Failure',
  withPayload<ScheduleFailure>(),
);

export const InitTeamScheduleDateRange = createAction('[Vaq Team Schedule] Init Team Schedule Date Range');
/**
 * Sets the loaded and the requested week together. With the same `from` as before, the schedules
 * and the focus are kept; with another one, the schedules are emptied and the focus is worked out
 * again.
 */
export const SetTeamScheduleDateRange = createAction(
  '[Vaq Team Schedule] Set Team Schedule Date Range',
  withPayload<Partial<ScheduleRange>>(),
);
export const TeamScheduleFilterChanged = createAction('[Vaq Team Schedule] Team Schedule Filter Changed');
export const TeamSchedulePreviousWeek = createAction('[Vaq Team Schedule] Team Schedule Previous Week');
export const TeamScheduleNextWeek = createAction('[Vaq Team Schedule] Team Schedule Next Week');
/**
 * Empties only the schedules. The cost of the week has its own reset,
 * `ResetTeamScheduleRangeData`.
 */
export const ResetTeamSchedule = createAction('[Vaq Team Schedule] Reset Team Schedule');
export const ResetTeamScheduleRangeData = createAction('[Vaq Team Schedule] Reset Team Schedule Range Data');
/**
 * `focus` counts from 0, so in a full week the last day is 6. The reducer stores it without
 * checking it against the week.
 */
export const SetTeamScheduleFocus = createAction(
  '[Vaq Team Schedule] Set Team Schedule Focus',
  withPayload<{ focus: number }>(),
);
export const LoadTeamSchedules = createAction(
  '[Vaq Team Schedule] Load Team Schedules',
  withPayload<ScheduleTeamId & ScheduleRange>(),
);
export const LoadTeamSchedulesSuccess = createAction(
  '[Vaq Team Schedule] Load Team Schedules Success',
  withPayload<{ schedules: VaqSchedule[] }>(),
);
export const LoadTeamSchedulesFailure = createAction(
  '[Vaq Team Schedule] Load Team Schedules Failure',
  withPayload<ScheduleFailure>(),
);
/**
 * Takes the week as day strings, unlike `LoadTeamSchedules`, which takes the same week in
 * milliseconds.
 */
export const LoadTeamComplianceRules = createAction(
  '[Vaq Team Schedule] Load Team Compliance Rules',
  withPayload<ScheduleTeamId & VaqDayRange>(),
);
export const LoadTeamComplianceRulesSuccess = createAction(
  '[Vaq Team Schedule] Load Team Compliance Rules Success',
  withPayload<{ rules: VaqComplianceRule[] }>(),
);
/** The week's cost. */
export const LoadTeamScheduleRangeExtras = createAction(
  '[Vaq Team Schedule] Load Team Schedule Range Extras',
  withPayload<ScheduleTeamId & ScheduleRange>(),
);
export const TeamScheduleCostLoaded = createAction(
  '[Vaq Team Schedule] Team Schedule Cost Loaded',
  withPayload<{ cost: VaqScheduleCost }>(),
);

export const ScheduleTemplateSelected = createAction(
  '[Vaq Team Schedule] Schedule Template Selected',
  withPayload<{ templateId: string }>(),
);
/** Creates the schedule of this team and week. */
export const CreateSchedule = createAction(
  '[Vaq Team Schedule] Create Schedule',
  withPayload<ScheduleTeamId & VaqDayRange & { templateId?: string }>(),
);
/**
 * Despite its name, `scheduleId` is the outline of the new schedule, with its id, team, week and
 * status. It may be null, so check it before reading the id.
 */
export const CreateScheduleSuccess = createAction(
  '[Vaq Team Schedule] Create Schedule Success',
  withPayload<ScheduleWrite & { scheduleId: VaqScheduleOutline | null }>(),
);
export const CreateScheduleFailure = createAction(
  '[Vaq Team Schedule] Create Schedule Failure',
  withPayload<ScheduleWrite & ScheduleFailure>(),
);
/** Copies a schedule into this week. */
export const CopySchedule = createAction(
  '[Vaq Team Schedule] Copy Schedule',
  withPayload<ScheduleTeamId & VaqDayRange & { scheduleId: string; copyType: VaqCopyType }>(),
);
export const CopyScheduleSuccess = createAction(
  '[Vaq Team Schedule] Copy Schedule Success',
  withPayload<ScheduleWrite & { scheduleId: VaqScheduleOutline | null }>(),
);
/**
 * Ends the same `isCreating` flag as the outcomes of `CreateSchedule`. Each create or copy has to
 * end in a success or a failure, or the flag stays true.
 */
export const CopyScheduleFailure = createAction(
  '[Vaq Team Schedule] Copy Schedule Failure',
  withPayload<ScheduleWrite & ScheduleFailure>(),
);
export const UpsertShifts = createAction(
  '[Vaq Team Schedule] Upsert Shifts',
  withPayload<{
    /**
     * All its shifts belong to one schedule day. A shift without an `id` is a new one, and an
     * `eeId` of null leaves it unassigned.
     */
    shiftRequest: VaqShiftRequest;
    isNewShift: boolean;
    /**
     * The request itself names only a day by its id. The team and the dates have to come along
     * here for anything that needs the week of the change.
     */
    week: ScheduleTeamId & VaqDayRange;
    /** For a change: the values with which the form opened. */
    shown?: VaqShiftValues;
  }>(),
);
export const UpsertShiftsSuccess = createAction(
  '[Vaq Team Schedule] Upsert Shifts Success',
  withPayload<ScheduleWrite>(),
);
export const UpsertShiftsFailure = createAction(
  '[Vaq Team Schedule] Upsert Shifts Failure',
  withPayload<ScheduleWrite & ScheduleFailure>(),
);
/**
 * The id is enough to delete the shift; `week` says which team and dates the deletion concerns.
 */
export const DeleteShift = createAction(
  '[Vaq Team Schedule] Delete Shift',
  withPayload<{ shiftId: string; week: ScheduleTeamId & VaqDayRange }>(),
);
export const DeleteShiftSuccess = createAction(
  '[Vaq Team Schedule] Delete Shift Success',
  withPayload<ScheduleWrite>(),
);
export const DeleteShiftFailure = createAction(
  '[Vaq Team Schedule] Delete Shift Failure',
  withPayload<ScheduleWrite & ScheduleFailure>(),
);
/** Finds the schedule by its team, and adds a note to one of its days. @public */
export const AddNoteToScheduleDay = createAction(
  '[Vaq Team Schedule] Add Note To Schedule Day',
  withPayload<VaqDayRange & { scheduleTeam: { id: string }; dayId: string; comment: string }>(),
);
/**
 * Names the schedule by its id, whereas `AddNoteToScheduleDay` has only the team and the dates to
 * find it by.
 */
export const AddNoteToScheduleDayWithoutPLS = createAction(
  '[Vaq Team Schedule] Add Note To Schedule Day Without PLS',
  withPayload<{
    scheduleId: string;
    dayId: string;
    comment: string;
    /** The day with which the form opened, and its week. */
    shown?: { day: VaqScheduleDay; week: ScheduleTeamId & VaqDayRange };
  }>(),
);
export const AddNoteToScheduleDaySuccess = createAction(
  '[Vaq Team Schedule] Add Note To Schedule Day Success',
  withPayload<ScheduleWrite>(),
);
export const AddNoteToScheduleDayFailure = createAction(
  '[Vaq Team Schedule] Add Note To Schedule Day Failure',
  withPayload<ScheduleWrite & ScheduleFailure>(),
);
/** Finds the schedule by its team, and changes its status. @public */
export const ChangeScheduleStatus = createAction(
  '[Vaq Team Schedule] Change Schedule Status',
  withPayload<ScheduleTeamId & VaqDayRange & { postStatus: VaqScheduleStatus }>(),
);
/**
 * The reducer keeps this action object itself in `statusChanges` until its outcome arrives, so
 * several schedules can be changing at once.
 */
export const ChangeScheduleStatusWithoutPLS = createAction(
  '[Vaq Team Schedule] Change Schedule Status Without PLS',
  withPayload<{ scheduleId: string; postStatus: VaqScheduleStatus }>(),
);
/**
 * `write` must be the very object that was dispatched, because the reducer compares by identity.
 * If changes A and B are running, an outcome for A leaves only B; a copy of A would remove
 * neither.
 */
export const ChangeScheduleStatusSuccess = createAction(
  '[Vaq Team Schedule] Change Schedule Status Success',
  withPayload<ScheduleWrite & { statusUpdated: { status: VaqScheduleStatus } | null }>(),
);
export const ChangeScheduleStatusFailure = createAction(
  '[Vaq Team Schedule] Change Schedule Status Failure',
  withPayload<ScheduleWrite & ScheduleFailure>(),
);
