/*
 * Keeps the state of the manager's team schedule page in two layers. What belongs to one team is
 * reset with a single spread of `noTeam` when the team or the company changes; the teams, the
 * week, the rule types and the skills outlive that. The page's address or a load of teams sets
 * `requested`, and `SetTeamScheduleDateRange` later gives `requested` and `filters` the same week.
 * Creating and copying share one flag, while changes of status are listed one by one until each is
 * answered.
 */
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { createReducer, on } from '@ngrx/store';
import { daysBetween, isoDay } from '@tovira/ui/formats/local-days';
import { VaqCompanySelected } from '../companies/vaq-component-companies.slice';
import { hasDay, rangeOfDay, type ScheduleRange } from './schedule-payloads';
import * as Team from './team-schedule.actions';
import type {
  VaqComplianceRule,
  VaqComplianceRuleType,
  VaqSchedule,
  VaqScheduleCost,
  VaqScheduleOutline,
  VaqScheduleTeam,
  VaqScheduleTeamMember,
  VaqScheduleTemplate,
  VaqSkill,
} from './vaq-schedule-api';

/**
 * A field added here needs a start value in `noTeam` and is lost when another team is chosen.
 * Whatever has to survive that belongs in `VaqTeamScheduleState`.
 */
interface OfOneTeam {
  schedules: Loadable<VaqSchedule[]>;
  scheduleList: VaqScheduleOutline[];
  templates: Loadable<VaqScheduleTemplate[]>;
  members: Loadable<VaqScheduleTeamMember[]>;
  complianceRules: VaqComplianceRule[];
  /**
   * Belongs to one week, but `SetTeamScheduleDateRange` doesn't clear it;
   * `ResetTeamScheduleRangeData` does.
   */
  cost: VaqScheduleCost | null;
  /**
   * Holds the latest error only. A later success doesn't remove it; a change of team or company
   * does.
   */
  detailsError: unknown;
  /** The index of the day in view. */
  focus: number;
}

interface VaqTeamScheduleState extends OfOneTeam {
  teams: Loadable<VaqScheduleTeam[]>;
  /**
   * Null until a team is selected, and again after a change of company. Unlike on the employee's
   * page, newly loaded teams don't change it, even if it isn't among them.
   */
  selectedTeamId: string | null;
  /** The team in the page's address, until the manager chooses another one. */
  linkedTeamId?: string;
  /** The week whose schedule was loaded last. */
  filters: Partial<ScheduleRange>;
  /** The week that was asked for last. Until its teams are loaded, it may be only one day of it. */
  requested: Partial<ScheduleRange>;
  ruleTypes: VaqComplianceRuleType[];
  skills: VaqSkill[];
  /** A schedule is being created or copied. */
  isCreating: boolean;
  /** Schedules that are being posted, or set back to drafts. */
  statusChanges: readonly ReturnType<typeof Team.ChangeScheduleStatusWithoutPLS>[];
}

/** The index of today, or of the first day if the week doesn't contain today. */
function dayInView({ from, to }: Partial<ScheduleRange>): number {
  // Counts calendar days, not milliseconds, so the time of day doesn't matter. It is negative if
  // the week is still to come.
  const day = from ? daysBetween(isoDay(from), isoDay()) : 0;
  // For a week from the 4th to the 10th, the 6th gives 2. The 12th gives 8, which is more than the
  // 6 days between the ends, and the 2nd gives -2; both fall back to 0.
  return from && to && day > 0 && day <= daysBetween(isoDay(from), isoDay(to)) ? day : 0;
}

const noTeam: OfOneTeam = {
  schedules: notLoaded([]),
  scheduleList: [],
  templates: notLoaded([]),
  members: notLoaded([]),
  complianceRules: [],
  cost: null,
  detailsError: null,
  focus: 0,
};

/**
 * A handler sees the old week in `state.filters` while the payload has the new one; the focus and
 * the schedules are decided by comparing the two `from` values. Objects from `noTeam` are shared
 * by every reset, so handlers have to build new ones and never change them in place.
 */
export const vaqTeamScheduleReducer = createReducer<VaqTeamScheduleState>(
  {
    ...noTeam,
    teams: notLoaded([]),
    selectedTeamId: null,
    filters: {},
    requested: {},
    ruleTypes: [],
    skills: [],
    isCreating: false,
    statusChanges: [],
  },
  on(Team.TeamSchedulePageInit, state => ({ ...state, focus: dayInView(state.filters) })),
  // Without parameters, the team and its week are loaded again.
  on(Team.InitVaqTeamSchedule, (state, { payload: { params } }) => {
    // Returning the same object means that nothing has changed for the store's selectors. The
    // requested week and the linked team stay as they were.
    if (!params) return state;
    // The cast checks nothing at run time. `hasDay` compares `date` as text, so it has to be in
    // the form "YYYY-MM-DD".
    const { teamId, date } = params as { teamId?: string; date?: string };
    // Without a date, `hasDay` and `rangeOfDay` both use today. If the week is the 4th to the 10th
    // and today is the 20th, both ends become noon of the 20th; a date of the 7th keeps the full
    // week.
    const requested = hasDay(state.requested, date) ? state.requested : rangeOfDay(date);
    return { ...state, requested, linkedTeamId: teamId };
  }),
  on(Team.SetTeamScheduleFocus, (state, { payload: { focus } }) => ({ ...state, focus })),
  on(Team.VaqTeamScheduleInit, state => ({ ...state, teams: loading(state.teams) })),
  on(Team.LoadManagedScheduleTeams, (state, { payload: { from, to } }) => ({
    ...state,
    requested: { from, to },
    teams: loading(state.teams),
  })),
  // In a week before the teams existed there are none. Keep the selected one, so that the manager can go back to later
  // weeks.
  on(Team.ManagedScheduleTeamsLoaded, (state, { payload: { teams } }) => ({
    ...state,
    teams: loaded(teams.length ? teams : state.teams.value),
  })),
  on(Team.LoadManagedScheduleTeamsFailure, (state, { payload }) => ({
    ...state,
    teams: failed(state.teams, payload.error),
  })),
  on(Team.LoadTeamByIdSuccess, (state, { payload: { team } }) => ({
    ...state,
    teams: { ...state.teams, value: state.teams.value.map(known => (known.id === team.id ? team : known)) },
  })),
  on(VaqCompanySelected, (state, { payload }) =>
    payload.product === 'sched' ? { ...state, ...noTeam, selectedTeamId: null } : state,
  ),
  on(Team.SelectScheduleTeam, (state, { payload }) => ({
    ...state,
    ...noTeam,
    selectedTeamId: payload.teamId,
    linkedTeamId: undefined,
  })),
  on(Team.ScheduleTeamChanged, state => ({ ...state, detailsError: null })),
  on(Team.LoadTeamScheduleDetailsFailure, (state, { payload }) => ({ ...state, detailsError: payload.error })),
  on(Team.SetTeamScheduleDateRange, (state, { payload }) => ({
    ...state,
    filters: payload,
    requested: payload,
    focus: payload.from === state.filters.from ? state.focus : dayInView(payload),
    teams: { ...state.teams, error: null },
    schedules: payload.from === state.filters.from ? state.schedules : notLoaded([]),
  })),
  on(Team.ResetTeamSchedule, state => ({ ...state, schedules: notLoaded([]) })),
  on(Team.ResetTeamScheduleRangeData, state => ({ ...state, cost: null })),
  on(Team.LoadTeamSchedules, state => ({ ...state, schedules: loading(state.schedules) })),
  on(Team.LoadTeamSchedulesSuccess, (state, { payload }) => ({ ...state, schedules: loaded(payload.schedules) })),
  on(Team.LoadTeamSchedulesFailure, (state, { payload }) => ({
    ...state,
    schedules: failed(state.schedules, payload.error),
  })),
  on(Team.LoadScheduleTeamSchedulesSuccess, (state, { payload }) => ({ ...state, scheduleList: payload.schedules })),
  on(Team.LoadScheduleTemplates, state => ({ ...state, templates: loading(state.templates) })),
  on(Team.LoadScheduleTemplatesSuccess, (state, { payload }) => ({ ...state, templates: loaded(payload.templates) })),
  on(Team.LoadScheduleTemplatesFailure, (state, { payload }) => ({
    ...state,
    templates: failed(state.templates, payload.error),
  })),
  on(Team.LoadTeamMembersForScheduleTeam, state => ({ ...state, members: loading(state.members) })),
  on(Team.LoadTeamMembersForScheduleTeamSuccess, (state, { payload }) => ({
    ...state,
    members: loaded(payload.members),
  })),
  on(Team.LoadTeamMembersForScheduleTeamFailure, (state, { payload }) => ({
    ...state,
    members: failed(state.members, payload.error),
  })),
  on(Team.LoadTeamComplianceRulesSuccess, (state, { payload }) => ({ ...state, complianceRules: payload.rules })),
  on(Team.LoadComplianceRuleTypesSuccess, (state, { payload }) => ({ ...state, ruleTypes: payload.types })),
  on(Team.LoadSkillsSuccess, (state, { payload: { skills } }) => ({ ...state, skills })),
  on(Team.TeamScheduleCostLoaded, (state, { payload: { cost } }) => ({ ...state, cost })),
  on(Team.CreateSchedule, Team.CopySchedule, state => ({ ...state, isCreating: true })),
  on(
    Team.CreateScheduleSuccess,
    Team.CreateScheduleFailure,
    Team.CopyScheduleSuccess,
    Team.CopyScheduleFailure,
    state => ({ ...state, isCreating: false }),
  ),
  on(Team.ChangeScheduleStatusWithoutPLS, (state, write) => ({
    ...state,
    statusChanges: [...state.statusChanges, write],
  })),
  on(Team.ChangeScheduleStatusSuccess, Team.ChangeScheduleStatusFailure, (state, { payload }) => ({
    ...state,
    statusChanges: state.statusChanges.filter(one => one !== payload.write),
  })),
);
