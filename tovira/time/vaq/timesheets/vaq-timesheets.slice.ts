/*
 * Holds the state of the timesheet pages: one person's timesheet with all that belongs to it, and
 * the team's list with its filters. Navigation decides whose timesheet is open, the load request
 * then adds the personaId, and the answer adds the period. Only after these steps does the last
 * selector name a timesheet that can be changed. When the person changes, their part is reset from
 * one constant, while the team's part and the running status changes stay.
 */
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { createReducer, createSelector, on } from '@ngrx/store';
import { selectVaqState } from '../../store/time.selectors';
import { VaqCompanySelected } from '../companies/vaq-component-companies.slice';
import {
  navigatedToVaqEmployeeTimesheetDay,
  navigatedToVaqEmployeeTimesheets,
  navigatedToVaqTeamTimesheets,
} from '../companies/vaq-timesheet-pages.actions';
import type { VaqLaborMetricData } from '../labor-metrics/labor-metrics-api';
import type * as Api from './vaq-timesheets-api';
import * as Act from './vaq-timesheets.actions';

/**
 * A status change is added to the state by this list and removed by its outcomes. Whoever adds one
 * here must also add its success and failure to the reducer's case that removes them, or it would
 * count as running for good.
 */
const STATUS_CHANGES = [
  Act.vaqApiSubmitTimesheet,
  Act.vaqApiSetTimesheetStatus,
  Act.vaqApiRejectTimesheet,
  Act.vaqApiProcessPunches,
] as const;
type StatusChange = ReturnType<(typeof STATUS_CHANGES)[number]>;

/** Which timesheet is on screen. */
export interface VaqTimesheetFilters extends Partial<Api.VaqPeriod> {
  personaId?: string;
  /** The day of the day page, or "all". */
  currentDate: string;
}

/** The team member whose timesheet a manager opened, from the page's address. */
interface VaqOpenedEmployee {
  /**
   * Decides whose timesheet is meant: if the address lacks it or has it empty, the user's own
   * opens.
   */
  plaEmployeeId: string;
  /** Given if the employee has several jobs in one company: each has its own timesheet. */
  personaId?: string;
  /**
   * Taken from the address on each navigation, but not part of the comparison of employees:
   * another spelling of the name doesn't clear the timesheet.
   */
  firstName?: string;
  lastName?: string;
}

/** Everything that belongs to one person. All of it is cleared when another person's timesheet opens. */
interface PersonState {
  currentFilters: VaqTimesheetFilters;
  /** The day whose period was requested last. */
  requestedDate: string | null;
  /**
   * The value can be that of the period before while another one loads, so check the loaded flag
   * as well.
   */
  timesheet: Loadable<Api.VaqTimesheet | null>;
  /**
   * True while a period is being looked up or loaded, but not set by a reload of the period on
   * screen.
   */
  dateRangeLoading: boolean;
  /**
   * Set when a submission fails, and cleared as soon as any of the four status changes starts.
   */
  submitError: unknown;
  configGroup: Loadable<Api.VaqTimesheetConfigGroup | null>;
  /**
   * Set together with the request, not with the answer, and null again after a failure.
   */
  configGroupDate: string | null;
  laborMetricData: VaqLaborMetricData | null;
  history: Loadable<Api.VaqTimesheetChange[] | null>;
  changesFilters: Act.VaqChangesFilters;
  /**
   * Stays when the same person's timesheet moves to another period, unlike the filters of the
   * changes, which each load of the history resets.
   */
  issueFilter: Act.VaqIssueFilter;
  // What their company offers
  allLaborMetrics: Api.VaqLaborMetric[] | null;
  issueTypes: Loadable<Api.VaqIssueType[] | null>;
  /**
   * Null covers not requested, still loading and failed alike, as only the success is recorded.
   * The same goes for the shifts.
   */
  resolutionTypes: Api.VaqResolutionType[] | null;
  shifts: Api.VaqTaShift[] | null;
}

/** `time.vaq.timesheets` */
export interface VaqTimesheetsState extends PersonState {
  /** The changes of a status that are being sent. */
  statusChanges: readonly StatusChange[];
  /** Null while users look at their own timesheet. */
  openedEmployee: VaqOpenedEmployee | null;
  /**
   * Not among the fields of a person, so it survives when another person's timesheet opens.
   */
  companyPreferences: Loadable<Api.VaqTaCompanyPreferences | null>;
  teams: Api.VaqTaTeam[] | null;
  teamFilters: Api.VaqTeamFilters;
  teamGroups: Api.VaqPayGroupInfo | null;
  /**
   * Its loading state also covers the request for the teams and a running approval.
   */
  teamTimesheet: Loadable<Api.VaqTeamTimesheet | null>;
  /** The filters that the team's timesheet was loaded for; null if it is outdated. */
  teamShownFor: Api.VaqTeamFilters | null;
}

/**
 * These values are shared by every reset, so they must never be changed in place. A new field of a
 * person needs its empty value here to be cleared with the others.
 */
const nobody: PersonState = {
  currentFilters: { currentDate: 'all' },
  requestedDate: null,
  timesheet: notLoaded(null),
  dateRangeLoading: false,
  submitError: null,
  configGroup: notLoaded(null),
  configGroupDate: null,
  laborMetricData: null,
  history: notLoaded(null),
  changesFilters: { fields: [], updatedBy: [], codes: [] },
  issueFilter: null,
  allLaborMetrics: null,
  issueTypes: notLoaded(null),
  resolutionTypes: null,
  shifts: null,
};

const initialState: VaqTimesheetsState = {
  ...nobody,
  statusChanges: [],
  openedEmployee: null,
  companyPreferences: notLoaded(null),
  teams: null,
  teamFilters: {},
  teamGroups: null,
  teamTimesheet: notLoaded(null),
  teamShownFor: null,
};

/**
 * Both the reading of the address and the comparison go through this list, so a filter that isn't
 * in it would be ignored by both. Empty values are dropped: payGroupId "7" with an empty teamUuids
 * gives only the payGroupId.
 */
export const VAQ_TEAM_FILTERS = ['date', 'teamUuids', 'payGroupId', 'configGroupId'] as const;

/** The filters that the address of the team's page names. */
export const vaqTeamFiltersIn = (query: Record<string, string | undefined>): Api.VaqTeamFilters =>
  Object.fromEntries(VAQ_TEAM_FILTERS.flatMap(name => (query[name] ? [[name, query[name]]] : [])));

/**
 * Two or more ids count as all teams, since the ids are joined by commas: "a,b" does, while "a" or
 * no value doesn't.
 */
const hasAllTeams = ({ teamUuids }: Api.VaqTeamFilters) => !!teamUuids?.includes(',');

/** What the address names. All teams are the default, and would make it long. */
export const vaqTeamFiltersForAddress = (filters: Api.VaqTeamFilters): Api.VaqTeamFilters =>
  hasAllTeams(filters) ? { ...filters, teamUuids: undefined } : filters;

/**
 * A missing filter equals one that is undefined. The ids of teams are compared as one text, so
 * "a,b" and "b,a" differ.
 */
export const areSameVaqTeamFilters = (one: Api.VaqTeamFilters, other: Api.VaqTeamFilters): boolean =>
  VAQ_TEAM_FILTERS.every(name => one[name] === other[name]);

function withNobody(state: VaqTimesheetsState): VaqTimesheetsState {
  // The order matters: the empty values must come after the old state to replace it, and the
  // filters last, or the open day would fall back to "all".
  return { ...state, ...nobody, currentFilters: { currentDate: state.currentFilters.currentDate } };
}

/** Whether a query names the timesheet that is open: that of the same employee and job, or the user's own. */
export const isOpenedVaqEmployee = (
  { openedEmployee }: Pick<VaqTimesheetsState, 'openedEmployee'>,
  { plaEmployeeId, personaId }: Partial<VaqOpenedEmployee>,
): boolean =>
  (plaEmployeeId || undefined) === openedEmployee?.plaEmployeeId &&
  (personaId || undefined) === openedEmployee?.personaId;

function opened(state: VaqTimesheetsState, query: Partial<VaqOpenedEmployee>, currentDate: string): VaqTimesheetsState {
  const { plaEmployeeId, personaId, firstName, lastName } = query;
  // Compares with the employee in the old state, so it has to run before that is replaced. Going
  // from the period to a day of the same employee keeps the loaded timesheet and changes only
  // currentDate.
  const kept = isOpenedVaqEmployee(state, query) ? state : withNobody(state);
  return {
    ...kept,
    openedEmployee: plaEmployeeId ? { plaEmployeeId, personaId, firstName, lastName } : null,
    currentFilters: { ...kept.currentFilters, currentDate },
  };
}

/**
 * NgRx runs all cases that match an action, in their order. A failed submission uses this: one
 * case stores its error, a later one takes the action off the running changes.
 */
export const vaqTimesheetsReducer = createReducer(
  initialState,
  on(navigatedToVaqEmployeeTimesheets, (state, { payload }) => opened(state, payload.queryParams, 'all')),
  on(navigatedToVaqEmployeeTimesheetDay, (state, { payload: { queryParams } }) =>
    opened(state, queryParams, queryParams['currentDate'] as string),
  ),
  on(Act.vaqEmployeeTimesheetsOpenedForSelf, state =>
    state.openedEmployee ? state : { ...state, timesheet: loading(state.timesheet) },
  ),
  on(Act.vaqLoadPersonaIdOfEmployeeAsManager, state => ({
    ...state,
    timesheet: loading(state.timesheet),
    dateRangeLoading: true,
  })),
  on(Act.vaqApiLoadEmployeeTimesheet, (state, { payload: { personaId, date } }) => {
    // After another employee was opened the filters have no personaId, so their first load clears
    // the person's part once more. The open day and the employee stay.
    const kept = personaId === state.currentFilters.personaId ? state : withNobody(state);
    // While the same period reloads, its days stay on the screen, and with them the user's place.
    const isSamePeriod = !!kept.timesheet.value?.days.some(day => day.date === date);
    // With the 1st to the 14th on screen, a request for the 5th keeps loaded true, and one for the
    // 20th sets it to false. The startDate and endDate remain those of the old period until the
    // answer comes.
    return {
      ...kept,
      currentFilters: { ...kept.currentFilters, personaId },
      requestedDate: date,
      timesheet: { ...loading(kept.timesheet), loaded: isSamePeriod },
      dateRangeLoading: true,
    };
  }),
  on(Act.vaqApiReloadEmployeeTimesheet, (state, { payload }) => ({
    ...state,
    requestedDate: payload.startDate,
    timesheet: loading(state.timesheet),
  })),
  on(Act.vaqApiLoadEmployeeTimesheetSuccess, (state, { payload: { timesheet } }) => ({
    ...state,
    currentFilters: { ...state.currentFilters, startDate: timesheet.startDate, endDate: timesheet.endDate },
    timesheet: loaded(timesheet),
    dateRangeLoading: false,
  })),
  on(Act.vaqApiLoadEmployeeTimesheetFailure, (state, { payload }) => ({
    ...state,
    timesheet: failed(state.timesheet, payload.error),
    dateRangeLoading: false,
  })),

  on(Act.vaqApiLoadTimesheetConfigGroup, (state, { payload }) =>
    state.currentFilters.personaId
      ? { ...state, configGroup: loading(state.configGroup), configGroupDate: payload.date }
      : state,
  ),
  on(Act.vaqApiLoadTimesheetConfigGroupSuccess, (state, { payload }) => ({
    ...state,
    configGroup: loaded(payload.timesheetConfigGroup),
  })),
  on(Act.vaqApiLoadTimesheetConfigGroupFailure, (state, { payload }) => ({
    ...state,
    configGroup: failed(state.configGroup, payload.error),
    configGroupDate: null,
  })),
  on(Act.vaqApiLoadLaborMetricChoicesSuccess, (state, { payload }) => ({ ...state, laborMetricData: payload })),

  on(Act.vaqApiLoadTimesheetChanges, state => ({
    ...state,
    history: loading(nobody.history),
    changesFilters: nobody.changesFilters,
  })),
  on(Act.vaqApiLoadTimesheetChangesSuccess, (state, { payload }) => ({ ...state, history: loaded(payload.history) })),
  on(Act.vaqApiLoadTimesheetChangesFailure, (state, { payload }) => ({
    ...state,
    history: failed(state.history, payload.error),
  })),
  on(Act.vaqSetChangesFilters, (state, { payload }) => ({ ...state, changesFilters: payload })),
  on(Act.vaqSetIssueFilter, (state, { payload }) => ({ ...state, issueFilter: payload.filter })),

  on(...STATUS_CHANGES, (state, write) => ({
    ...state,
    statusChanges: [...state.statusChanges, write],
    submitError: null,
  })),
  on(Act.vaqApiSubmitTimesheetFailure, (state, { payload }) => ({ ...state, submitError: payload.error })),
  on(
    Act.vaqApiSubmitTimesheetSuccess,
    Act.vaqApiSubmitTimesheetFailure,
    Act.vaqApiSetTimesheetStatusSuccess,
    Act.vaqApiSetTimesheetStatusFailure,
    Act.vaqApiRejectTimesheetSuccess,
    Act.vaqApiRejectTimesheetFailure,
    Act.vaqApiProcessPunchesSuccess,
    Act.vaqApiProcessPunchesFailure,
    (state, { payload }) => ({ ...state, statusChanges: state.statusChanges.filter(one => one !== payload.write) }),
  ),

  on(Act.vaqLoadTaCompanyPreferencesSuccess, (state, { payload }) => ({
    ...state,
    companyPreferences: loaded(payload.companyPreferences),
  })),
  on(Act.vaqLoadTaCompanyPreferencesFailure, (state, { error }) => ({
    ...state,
    companyPreferences: failed(state.companyPreferences, error),
  })),
  on(Act.vaqApiLoadAllLaborMetricsSuccess, (state, { payload }) => ({
    ...state,
    allLaborMetrics: payload.laborMetrics,
  })),
  on(Act.vaqApiLoadIssueTypes, state => ({ ...state, issueTypes: loading(state.issueTypes) })),
  on(Act.vaqApiLoadIssueTypesSuccess, (state, { payload }) => ({ ...state, issueTypes: loaded(payload.issueTypes) })),
  on(Act.vaqApiLoadIssueTypesFailure, (state, { payload }) => ({
    ...state,
    issueTypes: failed(state.issueTypes, payload.error),
  })),
  on(Act.vaqApiLoadResolutionTypesSuccess, (state, { payload }) => ({
    ...state,
    resolutionTypes: payload.resolutionTypes,
  })),
  on(Act.vaqApiLoadShiftsSuccess, (state, { payload }) => ({ ...state, shifts: payload.shifts })),

  // Without a team in the address, all teams are selected as soon as they are loaded.
  on(navigatedToVaqTeamTimesheets, (state, { payload }) => ({
    ...state,
    teamFilters: {
      teamUuids: hasAllTeams(state.teamFilters) ? state.teamFilters.teamUuids : undefined,
      ...vaqTeamFiltersIn(payload.queryParams),
    },
  })),
  on(Act.vaqApiLoadTeams, state => ({ ...state, teamTimesheet: loading(state.teamTimesheet) })),
  on(Act.vaqApiApproveTeamTimesheets, state => ({
    ...state,
    teamTimesheet: loading(state.teamTimesheet),
    teamShownFor: null,
  })),
  on(VaqCompanySelected, (state, { payload }) =>
    payload.product === 'ta' ? { ...state, teamShownFor: null, allLaborMetrics: null } : state,
  ),
  on(Act.vaqApiLoadTeamsSuccess, (state, { payload }) => ({ ...state, teams: payload.teams })),
  on(Act.vaqApiLoadTeamTimesheet, (state, { payload }) => ({
    ...state,
    teamFilters: { ...state.teamFilters, ...payload },
    teamTimesheet: loading(state.teamTimesheet),
  })),
  on(Act.vaqApiLoadTeamTimesheetSuccess, (state, { payload }) => ({
    ...state,
    teamTimesheet: loaded(payload.teamTimesheet),
    teamShownFor: state.teamFilters,
    teamGroups: payload.groups,
  })),
  on(Act.vaqApiLoadTeamsFailure, Act.vaqApiLoadTeamTimesheetFailure, (state, { payload }) => ({
    ...state,
    teamTimesheet: failed(state.teamTimesheet, payload.error),
  })),
);

/**
 * Gives the whole slice, so selectors built on it run again after any change in it. The one below
 * then makes a new object: compare its fields, not the reference.
 */
export const selectVaqTimesheetsState = createSelector(selectVaqState, ({ timesheets }) => timesheets);

/** The timesheet on screen, for the actions that change it. Null until its period is known. */
export const selectVaqShownTimesheet = createSelector(
  selectVaqTimesheetsState,
  ({ currentFilters: { personaId, startDate } }): Act.VaqTimesheetRef | null =>
    personaId && startDate ? { personaId, startDate } : null,
);
