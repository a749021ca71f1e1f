/*
 * Builds the state of the schedule area by joining four imported reducers with two kept here, for
 * team configs and labor metrics. Both of these hold one loadable entry per schedule team, and
 * follow the same path: a load action marks the entry as loading, then a loaded or a failure
 * action for the same team settles it. The load actions come from the employee's or the manager's
 * side, but the results arrive through the team actions alone, so both sides share an entry.
 */
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { combineReducers, createReducer, on } from '@ngrx/store';
import { vaqAvailabilityReducer } from './availability.slice';
import { vaqChangeRequestsReducer } from './change-requests.slice';
import { LoadEmployeeScheduleTeamData, LoadEmployeeScheduleTeamExtras } from './employee-schedule.actions';
import { vaqEmployeeScheduleReducer } from './employee-schedule.slice';
import * as Team from './team-schedule.actions';
import { vaqTeamScheduleReducer } from './team-schedule.slice';
import type { VaqScheduleLaborMetric, VaqScheduleTeamConfig } from './vaq-schedule-api';

/** By the id of the schedule team: the employee's and the manager's screens may show different ones. */
type ByTeam<Value> = Record<string, Loadable<Value | null> | undefined>;

/**
 * A team that was never requested has no key, so `notLoaded(null)` stands in as the earlier entry.
 * Spreading the state leaves the other teams as they are: a load for "b" doesn't touch a loaded
 * "a".
 */
const configsReducer = createReducer<ByTeam<VaqScheduleTeamConfig>>(
  {},
  on(Team.LoadScheduleTeamData, LoadEmployeeScheduleTeamData, (state, { payload: { scheduleTeamId } }) => ({
    ...state,
    [scheduleTeamId]: loading(state[scheduleTeamId] ?? notLoaded(null)),
  })),
  on(Team.ScheduleTeamConfigLoaded, (state, { payload }) => ({
    ...state,
    [payload.scheduleTeamId]: loaded(payload.config),
  })),
  on(Team.LoadScheduleTeamConfigFailure, (state, { payload: { scheduleTeamId, error } }) => ({
    ...state,
    [scheduleTeamId]: failed(state[scheduleTeamId] ?? notLoaded(null), error),
  })),
);

/**
 * Starts with the extras actions, not the data actions, so a team can have a config while it has
 * no entry here yet.
 */
const laborMetricsReducer = createReducer<ByTeam<VaqScheduleLaborMetric[]>>(
  {},
  on(Team.LoadScheduleTeamExtras, LoadEmployeeScheduleTeamExtras, (state, { payload: { scheduleTeamId } }) => ({
    ...state,
    [scheduleTeamId]: loading(state[scheduleTeamId] ?? notLoaded(null)),
  })),
  on(Team.ScheduleTeamLaborMetricsLoaded, (state, { payload }) => ({
    ...state,
    [payload.scheduleTeamId]: loaded(payload.laborMetrics),
  })),
  on(Team.LoadScheduleTeamLaborMetricsFailure, (state, { payload: { scheduleTeamId, error } }) => ({
    ...state,
    [scheduleTeamId]: failed(state[scheduleTeamId] ?? notLoaded(null), error),
  })),
);

/** `time.vaq.schedule`. Its selectors and effects are in the area "schedules". */
export const vaqScheduleReducer = combineReducers({
  employee: vaqEmployeeScheduleReducer,
  team: vaqTeamScheduleReducer,
  configs: configsReducer,
  laborMetrics: laborMetricsReducer,
  requests: vaqChangeRequestsReducer,
  availability: vaqAvailabilityReducer,
});
