import { createSelector } from '@ngrx/store';
import {
  ALL_SCHEDULE_TEAMS,
  hasDay,
  selectCurrentSchedPersona,
  selectVaqContextError,
  weekOffset,
  type VaqScheduleTeam,
} from '@tovira/time/vaq';
import { deviceTimeZone, minutesOf, sameDayInZone } from '../core/schedule-dates';
import {
  isAwaitingTeam,
  selectIsSchedContextMissing,
  selectScheduleTeamConfigs,
  selectVaqScheduleState,
} from '../core/schedule.selectors';

const selectEmployeeState = createSelector(selectVaqScheduleState, ({ employee }) => employee);
const selectLoadedWeek = createSelector(selectEmployeeState, ({ filters }) => filters);
/** From the loaded week to the requested one, in milliseconds: 0 once the teams of the requested week are loaded. */
export const selectWeekOffset = createSelector(selectEmployeeState, ({ filters, requested }) =>
  weekOffset(filters.startDate, requested.from),
);
/** Until the teams of the requested week are loaded, the store has the schedule of another week or team. */
const selectSchedule = createSelector(
  selectEmployeeState,
  selectWeekOffset,
  ({ schedule, teams, currentTeamId, linkedTeamId }, offset) =>
    offset || isAwaitingTeam(linkedTeamId, currentTeamId, teams) ? null : schedule.value,
);

export const selectScheduleTeamsList = createSelector(selectEmployeeState, ({ teams }) => teams.value);
export const selectHasSchedTeam = createSelector(selectScheduleTeamsList, teams => teams.length > 0);
/** The week can be shown above the days unless it turns out that the user is in no team. */
export const selectMayHaveSchedTeam = createSelector(
  selectEmployeeState,
  selectVaqContextError,
  ({ teams }, error) => teams.value.length > 0 || (!teams.loaded && !teams.error && !error),
);
export const selectCurrentScheduleTeamId = createSelector(selectEmployeeState, ({ currentTeamId }) => currentTeamId);

/** Has no `id` if no team is selected, and only an `id` for "ALL". */
export const selectCurrentScheduleTeam = createSelector(
  selectScheduleTeamsList,
  selectCurrentScheduleTeamId,
  (teams, id): Partial<VaqScheduleTeam> => teams.find(team => team.id === id) ?? (id ? { id } : {}),
);
export const selectCurrentScheduleTeamName = createSelector(selectCurrentScheduleTeam, ({ name }) => name);
export const selectEmployeeScheduleStartDayOfTheWeek = createSelector(
  selectCurrentScheduleTeam,
  selectScheduleTeamsList,
  (team, teams) => team.startDayOfWeek ?? teams.at(0)?.startDayOfWeek ?? 1,
);
export const selectEmployeeTimeZone = createSelector(
  selectCurrentScheduleTeam,
  selectCurrentSchedPersona,
  (team, persona) => team.timeZone ?? persona?.timeZone ?? (team.id && deviceTimeZone()),
);
export const selectEmployeeTeamConfig = createSelector(
  selectScheduleTeamConfigs,
  selectCurrentScheduleTeamId,
  (configs, id) => configs[id ?? '']?.value,
);
export const selectScheduleTeamNames = createSelector(selectScheduleTeamsList, teams =>
  Object.fromEntries(teams.map(({ id, name }) => [id, name])),
);

/** The requested week, also while it is loading. */
export const selectVaqEmployeeScheduleFilters = createSelector(
  selectLoadedWeek,
  selectWeekOffset,
  ({ startDate, endDate }, offset) => ({
    startDate: startDate && startDate + offset,
    endDate: endDate && endDate + offset,
  }),
);
export const selectEmployeeScheduleRange = createSelector(selectVaqEmployeeScheduleFilters, ({ startDate, endDate }) =>
  startDate && endDate ? { from: startDate, to: endDate } : undefined,
);

export const selectLinkedTeamId = createSelector(selectEmployeeState, ({ linkedTeamId }) => linkedTeamId);
/** The week that the user has asked for, or only one day of it until its teams are loaded. */
export const selectRequestedWeek = createSelector(selectEmployeeState, ({ requested: { from, to } }) =>
  from && to ? { from, to } : undefined,
);
/** Whether this team and day are shown, or are being loaded. Without a team, it may be any. */
export const selectIsRequested = (teamId: string | null, day?: string) =>
  createSelector(
    selectEmployeeState,
    ({ requested, currentTeamId, linkedTeamId }) =>
      hasDay(requested, day) && (!teamId || teamId === (linkedTeamId ?? currentTeamId)),
  );

/** The week for screens that show it in the team's zone. */
export const selectEmployeeDateRange = createSelector(
  selectVaqEmployeeScheduleFilters,
  selectEmployeeTimeZone,
  ({ startDate, endDate }, zone) =>
    startDate && endDate && zone ? { start: sameDayInZone(startDate, zone), end: sameDayInZone(endDate, zone) } : null,
);

export const selectEmployeeScheduleLoading = createSelector(
  selectEmployeeState,
  selectIsSchedContextMissing,
  ({ teams, schedule, personaData }, isMissing) =>
    !isMissing && (teams.loading || schedule.loading || personaData.loading),
);
export const selectEmployeeScheduleError = createSelector(
  selectEmployeeState,
  selectVaqContextError,
  ({ teams, schedule, personaData }, error) => error ?? teams.error ?? schedule.error ?? personaData.error,
);

export const selectLmDisplayType = createSelector(
  selectEmployeeState,
  ({ personaData }) => personaData.value && (personaData.value.laborMetricDisplayType ?? 'DESCRIPTION'),
);
const selectPersonaData = createSelector(selectEmployeeState, ({ personaData }) => personaData.value);
export const selectTeamManagerships = createSelector(selectPersonaData, data => data?.teamManagerships ?? []);

export const isShown = ({ scheduleTeam }: { scheduleTeam: { id: string } }, teamId: string | null) =>
  teamId === ALL_SCHEDULE_TEAMS || scheduleTeam.id === teamId;

/** The days with the shifts of the selected teams; undefined until the week is loaded. */
export const selectPersonaScheduleDays = createSelector(
  selectSchedule,
  selectCurrentScheduleTeamId,
  (schedule, teamId) =>
    schedule?.days.map(day => ({ ...day, parts: day.parts.filter(shift => isShown(shift, teamId)) })),
);
export const selectMyScheduleShifts = createSelector(selectPersonaScheduleDays, days =>
  days?.flatMap(({ parts }) => parts),
);
/** The hours of the week, from the start to the end of each shift: breaks count, too. */
export const selectTotalScheduledMinutes = createSelector(selectMyScheduleShifts, (shifts = []) =>
  shifts.reduce((sum, shift) => sum + minutesOf(shift), 0),
);

const selectShownSchedules = createSelector(selectSchedule, selectCurrentScheduleTeamId, (schedule, teamId) =>
  (schedule?.schedules ?? []).filter(outline => isShown(outline, teamId)),
);
export const selectPostedTeamIds = createSelector(selectShownSchedules, schedules =>
  schedules.filter(({ status }) => status === 'POSTED').map(({ scheduleTeam }) => scheduleTeam.id),
);
export const selectIsSchedulePosted = createSelector(selectPostedTeamIds, ids => ids.length > 0);
export const selectIsScheduleOfTeamPosted = (teamId: string) =>
  createSelector(selectPostedTeamIds, ids => ids.includes(teamId));
export const selectHasDraftSchedule = createSelector(selectShownSchedules, schedules =>
  schedules.some(({ status }) => status === 'DRAFT'),
);
export const selectAwaitsAcknowledgement = createSelector(selectShownSchedules, schedules =>
  schedules.some(({ awaitsAcknowledgement }) => awaitsAcknowledgement),
);
export const selectIsAcknowledging = createSelector(
  selectEmployeeState,
  ({ isAcknowledging, schedule }) => isAcknowledging || schedule.loading,
);

export const selectCoworkerDays = createSelector(selectEmployeeState, ({ coworkerDays }) => coworkerDays);
