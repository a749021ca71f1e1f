import { notLoaded } from '@frame/state/loadable';
import { createSelector } from '@ngrx/store';
import { hasDay, selectVaqContextError, weekOffset, type VaqScheduleTeam } from '@tovira/time/vaq';
import { isoDay } from '@tovira/ui/formats/local-days';
import { calendarDatesOf, deviceTimeZone } from '../core/schedule-dates';
import {
  isAwaitingTeam,
  selectIsSchedContextMissing,
  selectScheduleLaborMetrics,
  selectScheduleTeamConfigs,
  selectVaqScheduleState,
} from '../core/schedule.selectors';

const selectTeamState = createSelector(selectVaqScheduleState, ({ team }) => team);
const selectSelectedTeamId = createSelector(selectTeamState, ({ selectedTeamId }) => selectedTeamId);
export const selectLinkedTeamId = createSelector(selectTeamState, ({ linkedTeamId }) => linkedTeamId);
/** The week that the manager has asked for, or only one day of it until its teams are loaded. */
export const selectRequestedTeamWeek = createSelector(selectTeamState, ({ requested: { from, to } }) =>
  from && to ? { from, to } : undefined,
);
/** Whether this team and day are shown, or are being loaded. Without a team, it may be any. */
export const selectIsRequested = (teamId: string | null, day?: string) =>
  createSelector(
    selectTeamState,
    ({ requested, selectedTeamId, linkedTeamId }) =>
      hasDay(requested, day) && (!teamId || teamId === (linkedTeamId ?? selectedTeamId)),
  );
const selectLoadedWeek = createSelector(selectTeamState, ({ filters }) => filters);
/** From the loaded week to the requested one, in milliseconds: 0 once the teams of the requested week are loaded. */
const selectWeekOffset = createSelector(selectLoadedWeek, selectRequestedTeamWeek, (last, requested) =>
  weekOffset(last.from, requested?.from),
);
/** Until the teams of the requested week are loaded, the store has the schedule of another week or team. */
const selectSchedules = createSelector(
  selectTeamState,
  selectWeekOffset,
  ({ schedules, teams, selectedTeamId, linkedTeamId }, offset) =>
    offset || isAwaitingTeam(linkedTeamId, selectedTeamId, teams) ? notLoaded([]) : schedules,
);
export const selectScheduleList = createSelector(selectTeamState, ({ scheduleList }) => scheduleList);

export const selectAvailableTeams = createSelector(selectTeamState, ({ teams }) => teams.value);
/** The week can be shown above the days unless it turns out that the user leads no team. */
export const selectMayHaveTeams = createSelector(
  selectTeamState,
  selectVaqContextError,
  ({ teams }, error) => teams.value.length > 0 || (!teams.loaded && !teams.error && !error),
);
export const selectShowScheduleTeamSelector = createSelector(selectAvailableTeams, teams => teams.length > 1);
export const selectManagedTeamManagerships = createSelector(selectAvailableTeams, teams =>
  teams.map(({ id }) => ({ scheduleTeam: { id } })),
);
/** Has no `id` if no team is selected. */
export const selectSelectedScheduleTeam = createSelector(
  selectAvailableTeams,
  selectSelectedTeamId,
  (teams, id): Partial<VaqScheduleTeam> => teams.find(team => team.id === id) ?? {},
);
/** Another name of `selectSelectedScheduleTeam`. @public */
export { selectSelectedScheduleTeam as selectCurrentSelectedSchedTeam };
export const selectSelectedScheduleTeamName = createSelector(
  selectAvailableTeams,
  selectLinkedTeamId,
  selectSelectedScheduleTeam,
  (teams, linkedId, selected) => (teams.find(({ id }) => id === linkedId) ?? selected).name,
);
export const selectScheduleTeamStartDayOfWeek = createSelector(
  selectSelectedScheduleTeam,
  team => team.startDayOfWeek ?? 1,
);
export const selectTeamTimeZone = createSelector(
  selectSelectedScheduleTeam,
  ({ id, timeZone }) => timeZone ?? (id && deviceTimeZone()),
);

const selectConfigLoad = createSelector(
  selectScheduleTeamConfigs,
  selectSelectedTeamId,
  (configs, id) => configs[id ?? ''],
);
const selectLaborMetricsLoad = createSelector(
  selectScheduleLaborMetrics,
  selectSelectedTeamId,
  (metrics, id) => metrics[id ?? ''],
);
export const selectTeamConfig = createSelector(selectConfigLoad, config => config?.value ?? undefined);
export const selectCoverageRequirements = createSelector(selectTeamConfig, config => config?.coverageRequirements);
export const getCurrentScheduleTeamLaborMetricDisplayPreference = createSelector(
  selectTeamConfig,
  config => config && (config.laborMetricDisplayType ?? 'DESCRIPTION'),
);
export const selectTeamLaborMetrics = createSelector(selectLaborMetricsLoad, metrics => metrics?.value);

/** The requested week, also while it is loading. */
export const selectVaqTeamScheduleFilters = createSelector(
  selectLoadedWeek,
  selectWeekOffset,
  ({ from, to }, offset) => ({ from: from && from + offset, to: to && to + offset }),
);
/** Another name of `selectVaqTeamScheduleFilters`. @public */
export { selectVaqTeamScheduleFilters as selectTeamScheduleFilters };
export const selectTeamScheduleRange = createSelector(selectVaqTeamScheduleFilters, ({ from, to }) =>
  from && to ? { from, to } : undefined,
);
export const selectTeamDateRange = createSelector(selectTeamScheduleRange, range =>
  range ? { start: range.from, end: range.to } : null,
);
/** The team and the week on the screen. */
export const selectShownTeamWeek = createSelector(
  selectSelectedScheduleTeam,
  selectTeamScheduleRange,
  ({ id }, range) => (id && range ? { scheduleTeamId: id, ...range } : undefined),
);
/** The same with the days as "YYYY-MM-DD", for requests that change the week. */
export const selectWeekOfWrites = createSelector(
  selectShownTeamWeek,
  week => week && { scheduleTeamId: week.scheduleTeamId, ...calendarDatesOf(week) },
);
/** For `queueWrites`: changes of one week of a team wait for each other. */
export const selectScheduleRecord = createSelector(
  selectWeekOfWrites,
  week => week && `schedule ${week.scheduleTeamId} ${week.startDate}`,
);
export const selectTeamScheduleFocus = createSelector(selectTeamState, ({ focus }) => focus);

/** All schedules of the week. The one below is the first of them. @public */
export const selectCurrentTeamSchedules = createSelector(selectSchedules, ({ value }) => ({ entities: value }));
export const selectCurrentTeamSchedule = createSelector(selectSchedules, ({ value }) => value.at(0));
export const selectIsScheduleStatusChanging = createSelector(
  selectTeamState,
  selectCurrentTeamSchedule,
  ({ statusChanges }, schedule) => statusChanges.some(({ payload }) => payload.scheduleId === schedule?.id),
);
export const selectTeamScheduleDays = createSelector(selectCurrentTeamSchedule, schedule => schedule?.days);
export const selectTeamScheduleLoading = createSelector(
  selectTeamState,
  selectIsSchedContextMissing,
  ({ teams, schedules, isCreating }, isMissing) => !isMissing && (teams.loading || schedules.loading || isCreating),
);
export const selectTeamScheduleError = createSelector(
  selectTeamState,
  selectVaqContextError,
  ({ teams, schedules }, error) => error ?? teams.error ?? schedules.error,
);
/** The week is loaded, but some of its details failed to load. */
export const selectTeamDetailsError = createSelector(
  selectTeamState,
  selectConfigLoad,
  selectLaborMetricsLoad,
  ({ detailsError, members, templates }, config, metrics) =>
    detailsError ?? members.error ?? templates.error ?? config?.error ?? metrics?.error,
);
export const selectCurrentScheduleStatus = createSelector(selectSchedules, ({ loaded, value }) => {
  if (!loaded) return '';
  if (!value.length) return 'vaq.sched.page.schedule.status.none';
  return value[0].status === 'POSTED'
    ? 'vaq.sched.page.schedule.status.posted'
    : 'vaq.sched.page.schedule.status.draft';
});
export const selectSchedulesAvailableForCopy = createSelector(
  selectScheduleList,
  selectVaqTeamScheduleFilters,
  (schedules, { from }) => schedules.filter(({ startDate }) => startDate !== isoDay(from)),
);

export const selectScheduleTemplates = createSelector(selectTeamState, ({ templates }) => templates.value);
export const selectScheduleTemplatesLoading = createSelector(selectTeamState, ({ templates }) => templates.loading);
export const selectScheduleTemplatesError = createSelector(selectTeamState, ({ templates }) => templates.error);
export const getTeamMembersForScheduleTeam = createSelector(selectTeamState, ({ members }) =>
  members.loaded ? members.value : undefined,
);
export const getTeamMembersForScheduleTeamLoading = createSelector(selectTeamState, ({ members }) => members.loading);
export const getTeamMembersForScheduleTeamError = createSelector(selectTeamState, ({ members }) => members.error);
export const selectTeamComplianceRules = createSelector(selectTeamState, ({ complianceRules }) => complianceRules);
export const selectComplianceRuleTypes = createSelector(selectTeamState, ({ ruleTypes }) => ruleTypes);
export const selectScheduleSkills = createSelector(selectTeamState, ({ skills }) => skills);
export const selectTeamScheduleCost = createSelector(selectTeamState, ({ cost }) => cost);
