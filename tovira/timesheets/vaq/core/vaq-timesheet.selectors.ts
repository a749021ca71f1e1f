/*
 * Derives what the timesheet, issue, history and team views show from one state slice. Most of it
 * builds on the loaded timesheet: its period steps, the actions its status allows, its days, and
 * the details and totals under them. Load errors feed back into the actions, so a timesheet that
 * failed to load allows none. The history and team selectors read their own parts of the same
 * slice and don't depend on the employee's timesheet.
 */
import { isCurrent } from '@frame/state/loadable';
import { createSelector } from '@ngrx/store';
import {
  areSameVaqTeamFilters,
  selectTaComponentCompanies,
  selectVaqContextError,
  selectVaqOwnTimeError,
  selectVaqShownTimesheet,
  selectVaqTimesheetsState as selectState,
  type VaqTimesheet,
  type VaqTimesheetsState,
  type VaqWorkDetail,
} from '@tovira/time/vaq';
import { isoDay } from '@tovira/ui/formats/local-days';
import { periodSteps } from '../../period-steps';
import { dailyMinutesOf, issuesOf, minutesOf, totalsBy, type VaqMinutesSummary } from './totals';

/**
 * Makes a selector for one key of the state; the result has the type of that key.
 */
const field = <Key extends keyof VaqTimesheetsState>(key: Key) => createSelector(selectState, state => state[key]);

export const selectVaqEmployeeTimesheetsCurrentFilters = field('currentFilters');
export const selectVaqEmployeeTimesheetsCurrentFiltersCurrentDate = createSelector(
  selectVaqEmployeeTimesheetsCurrentFilters,
  ({ currentDate }) => currentDate,
);
export const selectPersonaId = createSelector(selectVaqEmployeeTimesheetsCurrentFilters, ({ personaId }) => personaId);
export const selectOpenedEmployee = field('openedEmployee');
export const selectOpenedEmployeeId = createSelector(selectOpenedEmployee, employee => employee?.plaEmployeeId);
/**
 * Rests on an employee being open, not on a role of the user. Someone who looks at their own
 * timesheet is no manager here.
 */
export const selectIsManager = createSelector(selectOpenedEmployee, employee => !!employee);
export const selectDateRangeLoading = field('dateRangeLoading');

export const selectTimesheet = createSelector(selectState, ({ timesheet }) => timesheet.value);
/**
 * A range that loads while the timesheet still counts as loaded gives false.
 */
export const selectIsOtherPeriodLoading = createSelector(
  selectState,
  ({ dateRangeLoading, timesheet }) => dateRangeLoading && !timesheet.loaded,
);
/** Without its configuration a timesheet can be neither changed nor submitted. */
export const selectTimesheetLoad = createSelector(
  selectState,
  selectVaqContextError,
  selectVaqOwnTimeError,
  ({ timesheet, configGroup, openedEmployee }, contextError, ownError) => ({
    loaded: timesheet.loaded && configGroup.loaded,
    loading: timesheet.loading || configGroup.loading,
    error: timesheet.error ?? configGroup.error ?? (timesheet.value ? null : openedEmployee ? contextError : ownError),
  }),
);
/**
 * `loaded` needs both the timesheet and its configuration. Once both are there, an error that
 * remains, such as one from a later reload, isn't passed on.
 */
export const selectTimesheetLoadingErrors = createSelector(selectTimesheetLoad, ({ loaded, error }) =>
  loaded ? null : error,
);
/** What is changing the status of the timesheet on screen. */
export const selectStatusChange = createSelector(selectState, selectVaqShownTimesheet, ({ statusChanges }, shown) =>
  statusChanges.find(
    ({ payload: { timesheet } }) => timesheet.personaId === shown?.personaId && timesheet.startDate === shown.startDate,
  ),
);
/** The timesheet may lack what has just been saved, until it has loaded again. */
export const selectIsTimesheetOutdated = createSelector(selectTimesheetLoad, load => !isCurrent(load));
export const selectConfigGroup = createSelector(selectState, ({ configGroup }) => configGroup.value);
/**
 * The default holds until the preferences have loaded, and also if they leave the option out.
 */
export const selectDurationOption = createSelector(
  selectState,
  ({ companyPreferences }) => companyPreferences.value?.durationTimeFormatDisplayOption ?? 'HOURS_AND_MINUTES',
);

// The period

export const selectPeriod = createSelector(
  selectTimesheet,
  sheet => sheet && { startDate: sheet.startDate, endDate: sheet.endDate },
);
/**
 * A missing list counts as "there may be one", so stepping back stays possible; an empty list says
 * there is none. `selectAllowedActions` is stricter: copying needs a list with at least one entry.
 */
export const hasEarlierPeriod = ({ earlierPeriods }: VaqTimesheet) => !earlierPeriods || earlierPeriods.length > 0;
/**
 * Steps start from the requested date if there is one, otherwise from the timesheet on screen.
 * Pressing "previous" twice quickly can therefore go on from the period asked for, not from the
 * one still shown.
 */
const selectPeriodSteps = createSelector(selectState, ({ timesheet: { value: sheet }, requestedDate }) =>
  sheet
    ? periodSteps({ ...sheet, hasPreviousPeriod: hasEarlierPeriod(sheet) }, requestedDate ?? sheet.startDate)
    : null,
);
export const selectRequestedPeriod = createSelector(selectPeriodSteps, steps => steps?.requested);
export const selectStatus = createSelector(selectTimesheet, sheet => sheet?.status);

/** What the timesheet's status allows. The server also checks the user's permissions. */
export const selectAllowedActions = createSelector(
  selectTimesheet,
  selectTimesheetLoadingErrors,
  selectIsManager,
  (sheet, errors, isManager) => {
    // With a load error the status is dropped, which makes each action below false.
    const status = errors ? undefined : sheet?.status;
    // An approved timesheet is closed to both sides. A submitted one is closed to the employee but
    // still open to a manager.
    const isOpen = !!status && status !== 'APPROVED' && (isManager || status !== 'SUBMITTED');
    // The `!` holds because `isOpen` needs a status, and that can come only from a sheet. A period
    // that starts today may be decided on, one that starts tomorrow may not.
    const mayDecide = isOpen && sheet!.startDate <= isoDay();
    // For a submitted period that has begun, a manager gets `approve` and `reject`, while the
    // employee gets nothing. Before it is submitted, a manager can approve it already but not
    // reject it.
    return {
      submit: mayDecide && !isManager,
      copy: isOpen && !!sheet?.earlierPeriods?.length,
      approve: mayDecide && isManager,
      reject: mayDecide && isManager && status === 'SUBMITTED',
    };
  },
);
/**
 * Doesn't look at who is viewing, so a caller has to combine it with `selectIsManager` where that
 * matters.
 */
export const selectUnapproveApplies = createSelector(
  selectStatus,
  selectTimesheetLoadingErrors,
  (status, errors) => !errors && status === 'APPROVED',
);
/**
 * Undefined without a timesheet. The period effects then dispatch nothing.
 */
export const selectVaqEmployeePreviousTimesheetEndDate = createSelector(selectPeriodSteps, steps => steps?.previous);
export const selectVaqEmployeeNextTimesheetStartDate = createSelector(selectPeriodSteps, steps => steps?.next);
/**
 * The empty list lets the selectors for details, totals and the current day do without a null
 * check.
 */
export const selectDays = createSelector(selectTimesheet, sheet => sheet?.days ?? []);
export const selectVaqCurrentEmployeeTimesheetAggregateDays = createSelector(
  selectTimesheet,
  sheet => sheet && dailyMinutesOf(sheet),
);

export const selectDetails = createSelector(selectDays, days => days.flatMap(({ details }) => details));
/**
 * Only an explicit `paid: false` makes time unpaid. A detail without a pay type, or with one that
 * doesn't say, counts as paid.
 */
const isPaid = ({ payType }: VaqWorkDetail) => payType?.paid !== false;
/**
 * Both filters use the same test, so each detail goes into exactly one of the two figures.
 */
export const selectMinutesSummary = createSelector(selectDetails, (details): VaqMinutesSummary => ({
  paid: minutesOf(details.filter(isPaid)),
  unpaid: minutesOf(details.filter(detail => !isPaid(detail))),
}));
export const selectPayTypeSummaries = createSelector(selectDetails, details => totalsBy('payType', details));
export const selectTimeCodeTotals = createSelector(selectDetails, details => totalsBy('timeCode', details));
export const selectLaborMetricChoices = createSelector(field('laborMetricData'), data => data?.choices);
export const selectAllLaborMetrics = field('allLaborMetrics');
export const selectShifts = field('shifts');

/**
 * Undefined if the filter is 'all' or names a day outside the loaded timesheet.
 */
export const selectCurrentDay = createSelector(
  selectDays,
  selectVaqEmployeeTimesheetsCurrentFiltersCurrentDate,
  (days, current) => days.find(({ date }) => date === current),
);

// Issues

export const selectIssueTypesState = field('issueTypes');
export const selectIssueTypes = createSelector(selectIssueTypesState, ({ value }) => value);
export const selectResolutionTypes = field('resolutionTypes');
export const selectIssueFilter = field('issueFilter');
/**
 * Days without issues get no key, so a reader may rely on the first entry of each list. Without a
 * timesheet the map is empty, because `new Map(undefined)` is allowed. Keys keep the order of the
 * timesheet's days.
 */
export const selectIssuesByDate = createSelector(
  selectTimesheet,
  sheet =>
    new Map(
      sheet?.days
        .map(({ date, parts }) => [date, issuesOf(parts).map(issue => ({ issue, persona: sheet.persona }))] as const)
        .filter(([, entries]) => entries.length),
    ),
);

// The history

const onceEach = <T>(list: T[] | undefined) => (list ? [...new Set(list)] : null);

export const selectHistoryState = field('history');
export const selectChangesFilters = field('changesFilters');
/**
 * Empty entries are dropped here, because the selectors below read properties of each entry
 * without a check.
 */
export const selectHistory = createSelector(selectHistoryState, ({ value }) => value?.filter(Boolean));
/**
 * Null means that no history has loaded, an empty list that nothing changed. Names keep the order
 * in which they first occur: changes to startTime, duration and startTime again give startTime,
 * duration.
 */
export const selectChangedFields = createSelector(selectHistory, history =>
  onceEach(history?.flatMap(({ changedValues }) => changedValues.map(({ field }) => field))),
);
export const selectChangeAuthors = createSelector(selectHistory, history =>
  onceEach(history?.map(({ updatedBy }) => updatedBy)),
);
/**
 * `?? []` makes `flatMap` skip edits without a time code. Codes are wrapped in objects only after
 * duplicates are gone, since a `Set` compares objects by identity and would keep them all.
 */
export const selectChangedTimeCodes = createSelector(selectHistory, history =>
  onceEach(history?.flatMap(({ currentEdit }) => currentEdit.timeCode?.code ?? []))?.map(code => ({ code })),
);

// The team

export const selectTeams = field('teams');
export const selectTeamFilters = field('teamFilters');
export const selectPayGroups = createSelector(field('teamGroups'), groups => groups?.payGroups);
export const selectConfigGroups = createSelector(field('teamGroups'), groups => groups?.configGroups);
export const selectTeamTimesheet = createSelector(selectState, ({ teamTimesheet }) => teamTimesheet.value);
/**
 * Without a date in the filters, the steps are reckoned from today.
 */
export const selectTeamPeriodSteps = createSelector(
  selectTeamTimesheet,
  selectTeamFilters,
  (team, { date }) => team && periodSteps(team, date ?? isoDay()),
);
/**
 * The team timesheet's own error comes first. An error of the context matters only until a team
 * timesheet has loaded.
 */
export const selectTeamError = createSelector(
  selectState,
  selectVaqContextError,
  ({ teamTimesheet }, contextError) => teamTimesheet.error ?? (teamTimesheet.loaded ? null : contextError),
);
/** False without a company, because nothing is requested then. */
export const selectTeamLoading = createSelector(
  selectState,
  selectTeamError,
  selectTaComponentCompanies,
  ({ teamTimesheet }, error, companies) =>
    !error && companies?.length !== 0 && (teamTimesheet.loading || !teamTimesheet.loaded),
);
/** Whether the loaded timesheet belongs to another period, team or company, or has just been approved. */
export const selectIsTeamTimesheetOutdated = createSelector(
  selectState,
  ({ teamFilters, teamShownFor }) => !teamShownFor || !areSameVaqTeamFilters(teamFilters, teamShownFor),
);
