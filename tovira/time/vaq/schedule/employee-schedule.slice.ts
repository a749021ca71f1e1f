/*
 * Keeps the state of the employee's schedule page: the teams, the selected one, the week, and the
 * data that belongs to them. `requested` can run ahead of `filters` when the page opens or teams
 * are loaded; `SetEmployeeScheduleDateRange` brings the two together again. Choosing a team or a
 * week with another first day throws the schedule away, while setting the same week keeps it. A
 * failure is stored in the field of its own request, so it leaves the other data alone.
 */
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { createReducer, on } from '@ngrx/store';
import { VaqCompanySelected } from '../companies/vaq-component-companies.slice';
import { VaqPersonasLoaded } from '../personas/vaq-personas.slice';
import * as Mine from './employee-schedule.actions';
import { hasDay, rangeOfDay, type ScheduleRange } from './schedule-payloads';
import {
  ALL_SCHEDULE_TEAMS,
  type VaqCoworkerDay,
  type VaqEmployeeSchedule,
  type VaqSchedulePersonaData,
  type VaqScheduleTeam,
} from './vaq-schedule-api';

interface VaqEmployeeScheduleState {
  /**
   * Becomes an empty loaded list if the user turns out to have no personas, because teams are
   * asked for by persona and there is nothing to wait for.
   */
  teams: Loadable<VaqScheduleTeam[]>;
  /** A team's id, "ALL", or null if no team is selected yet. */
  currentTeamId: string | null;
  /** The team in the page's address, until the user chooses another one. */
  linkedTeamId?: string;
  /** The week whose schedule was loaded last. */
  filters: { startDate?: number; endDate?: number };
  /** The week that was asked for last. Until its teams are loaded, it may be only one day of it. */
  requested: Partial<ScheduleRange>;
  schedule: Loadable<VaqEmployeeSchedule | null>;
  personaData: Loadable<VaqSchedulePersonaData | null>;
  /**
   * Each load starts again from an empty list, unlike the schedule, so the coworkers of an earlier
   * team or week are gone once the next ones are asked for.
   */
  coworkerDays: Loadable<VaqCoworkerDay[]>;
  /**
   * True from `AcknowledgeSchedule` until its success or failure. One of the two has to follow, or
   * it stays true.
   */
  isAcknowledging: boolean;
}

/**
 * When the page opens, a date inside `requested` must leave that week alone, because `rangeOfDay`
 * would cut it down to one day. If the week is the 4th to the 10th, the 7th changes nothing, while
 * the 12th sets both ends to noon of the 12th. Without a date, `requested` stays as it is.
 */
export const vaqEmployeeScheduleReducer = createReducer<VaqEmployeeScheduleState>(
  {
    teams: notLoaded([]),
    currentTeamId: null,
    filters: {},
    requested: {},
    schedule: notLoaded(null),
    personaData: notLoaded(null),
    coworkerDays: notLoaded([]),
    isAcknowledging: false,
  },
  on(Mine.EmployeeScheduleInit, (state, { payload: { teamId, date } }) => ({
    ...state,
    requested: !date || hasDay(state.requested, date) ? state.requested : rangeOfDay(date),
    linkedTeamId: teamId,
    teams: loading(state.teams),
  })),
  on(Mine.LoadScheduleTeams, (state, { payload: { from, to } }) => ({
    ...state,
    requested: { from, to },
    teams: loading(state.teams),
  })),
  on(VaqPersonasLoaded, (state, { payload }) => (payload.personas.length ? state : { ...state, teams: loaded([]) })),
  on(VaqCompanySelected, (state, { payload }) =>
    payload.product === 'sched' ? { ...state, currentTeamId: null, schedule: notLoaded(null) } : state,
  ),
  on(Mine.ScheduleTeamsLoaded, (state, { payload: { teams } }) => {
    // In a week before the employee joined there are no teams. Keep the selected one, so that the user can go back to
    // later weeks.
    if (!teams.length && state.currentTeamId) return { ...state, teams: loaded(state.teams.value) };
    // `ALL_SCHEDULE_TEAMS` stands for no single team, so it is accepted without a look at the
    // list. If a and b are offered, a selected c becomes null, and the user has no team until one
    // is selected again.
    const isOffered = state.currentTeamId === ALL_SCHEDULE_TEAMS || teams.some(({ id }) => id === state.currentTeamId);
    return { ...state, teams: loaded(teams), currentTeamId: isOffered ? state.currentTeamId : null };
  }),
  on(Mine.LoadScheduleTeamsFailure, (state, { payload }) => ({ ...state, teams: failed(state.teams, payload.error) })),
  on(Mine.SelectEmployeeScheduleTeam, (state, { payload }) => ({
    ...state,
    currentTeamId: payload.teamId,
    linkedTeamId: undefined,
    schedule: notLoaded(null),
  })),
  on(Mine.SetEmployeeScheduleDateRange, (state, { payload: { from, to } }) => ({
    ...state,
    filters: { startDate: from, endDate: to },
    requested: { from, to },
    teams: { ...state.teams, error: null },
    schedule: from === state.filters.startDate ? state.schedule : notLoaded(null),
  })),
  on(Mine.ResetEmployeeSchedule, state => ({ ...state, schedule: notLoaded(null) })),
  on(Mine.LoadEmployeeSchedule, state => ({ ...state, schedule: loading(state.schedule) })),
  on(Mine.LoadEmployeeScheduleSuccess, (state, { payload }) => ({ ...state, schedule: loaded(payload) })),
  on(Mine.LoadEmployeeScheduleFailure, (state, { payload }) => ({
    ...state,
    schedule: failed(state.schedule, payload.error),
  })),
  on(Mine.LoadEmployeePersonaData, state => ({ ...state, personaData: loading(state.personaData) })),
  on(Mine.LoadEmployeePersonaDataSuccess, (state, { payload }) => ({ ...state, personaData: loaded(payload) })),
  on(Mine.LoadEmployeePersonaDataFailure, (state, { payload }) => ({
    ...state,
    personaData: failed(state.personaData, payload.error),
  })),
  on(Mine.LoadCoworkerSchedule, state => ({ ...state, coworkerDays: loading(notLoaded([])) })),
  on(Mine.LoadCoworkerScheduleSuccess, (state, { payload }) => ({ ...state, coworkerDays: loaded(payload.days) })),
  on(Mine.LoadCoworkerScheduleFailure, (state, { payload }) => ({
    ...state,
    coworkerDays: failed(state.coworkerDays, payload.error),
  })),
  on(Mine.AcknowledgeSchedule, state => ({ ...state, isAcknowledging: true })),
  on(Mine.AcknowledgeScheduleSuccess, Mine.AcknowledgeScheduleFailure, state => ({ ...state, isAcknowledging: false })),
);
