/*
 * Holds the state of the ptm time clock, with the actions that change it and the selectors that
 * read it. Five parts are loadables, which follow a request from not loaded through loading to
 * loaded or failed. The recent activity is also changed by punches, not just by its own loads. Two
 * smaller parts record what the list can't tell by itself: whether something has gone wrong with
 * it, and whether a punch is under way.
 */
import { withPayload } from '@frame/contracts';
import { UnconfirmedError } from '@frame/http/explained-error';
import { failed, loaded, loading, notLoaded } from '@frame/state/loadable';
import { combineReducers, createAction, createReducer, createSelector, on, type Action } from '@ngrx/store';
import type { PtmEmployeeGroup } from '../../ptm/ptm-api';
import { selectPtmState } from '../../store/time.selectors';
import type {
  PtmActiveEmployee,
  PtmEmployeeSchedule,
  PtmPunchRequest,
  PtmRecentActivity,
  PtmSetupSummary,
} from './ptm-time-clock-api';

/**
 * Like the other load actions, it has two listeners: a reducer marks its part of the state as
 * loading, and an effect sends the request, whose outcome is the matching success or failure
 * action.
 */
export const LoadPtmActiveEmployee = createAction('[PTM Time Clock] Load Active Employee');
export const LoadPtmActiveEmployeeSuccess = createAction(
  '[PTM Time Clock] Load Active Employee Success',
  withPayload<PtmActiveEmployee>(),
);
/**
 * The payload is the error itself, whereas the failures of the recent activity and of punches wrap
 * it in an object.
 */
export const LoadPtmActiveEmployeeFail = createAction(
  '[PTM Time Clock] Load Active Employee Fail',
  withPayload<unknown>(),
);
export const LoadPtmEmployeeGroups = createAction('[PTM Time Clock] Load Employee Groups');
export const LoadPtmEmployeeGroupsSuccess = createAction(
  '[PTM Time Clock] Load Employee Groups Success',
  withPayload<PtmEmployeeGroup[]>(),
);
export const LoadPtmEmployeeGroupsFailure = createAction(
  '[PTM Time Clock] Load Employee Groups Failure',
  withPayload<unknown>(),
);
/**
 * Stores the choice and reloads the groups. Reducers run before effects, so the request already
 * includes the new choice. An optionId of null means that the user wants none; a group that has no
 * key in the choices still uses its default.
 */
export const PtmGroupOptionSelected = createAction(
  '[PTM Time Clock] Load Employee Group Options Selected',
  withPayload<{ groupId: number; optionId: number | null }>(),
);
/**
 * Empties the choices and the groups together. The defaults are read from the groups, so the next
 * load sends no selection at all.
 */
export const ClearPtmGroupOptionsSelected = createAction('[PTM Time Clock] Load Employee Group Options Clear Selected');
export const LoadPtmEmployeeSchedule = createAction('[PTM Time Clock] Load Employee Schedule');
/**
 * Null is a successful answer without a schedule, not a failure.
 */
export const LoadPtmEmployeeScheduleSuccess = createAction(
  '[PTM Time Clock] Load Employee Schedule Success',
  withPayload<PtmEmployeeSchedule | null>(),
);
export const LoadPtmEmployeeScheduleFail = createAction(
  '[PTM Time Clock] Load Employee Schedule Fail',
  withPayload<unknown>(),
);
export const LoadPtmSetupSummary = createAction('[PTM Time Clock] Load Employee Setup Summary');
export const LoadPtmSetupSummarySuccess = createAction(
  '[PTM Time Clock] Load Employee Setup Summary Success',
  withPayload<PtmSetupSummary>(),
);
export const LoadPtmSetupSummaryFail = createAction(
  '[PTM Time Clock] Load Employee Setup Summary Fail',
  withPayload<unknown>(),
);
export const LoadPtmRecentActivity = createAction('[PTM Time Clock] Load Recent Activity');
/**
 * The entries have passed through withIds in the effect, because the server may leave ids out, and
 * the detail page finds entries by id.
 */
export const LoadPtmRecentActivitySuccess = createAction(
  '[PTM Time Clock] Load Recent Activity Success',
  withPayload<{ recentActivities: PtmRecentActivity[] }>(),
);
export const LoadPtmRecentActivityFail = createAction(
  '[PTM Time Clock] Load Recent Activity Fail',
  withPayload<{ error: unknown }>(),
);
/** `madeAt` tells a retry of a transfer from a later transfer to the same job. */
export const SendPtmPunch = createAction(
  '[PTM Time Clock] Send Punch',
  withPayload<PtmPunchRequest & { madeAt?: string }>(),
);
/**
 * `write` is the SendPtmPunch action that this one answers. `activity` is null if the server
 * accepted the punch without returning it.
 */
export const SendPtmPunchSuccess = createAction(
  '[PTM Time Clock] Send Punch Success',
  withPayload<{ write: Action; activity: PtmRecentActivity | null }>(),
);
/**
 * `isTransfer` is passed separately, because `write` is typed as a plain Action, whose type has no
 * payload to look into.
 */
export const SendPtmPunchFail = createAction(
  '[PTM Time Clock] Send Punch Fail',
  withPayload<{ write: Action; isTransfer: boolean; error: unknown }>(),
);

/**
 * No part can see another, so the outcome of a punch is handled in three of them: recentActivity,
 * listProblem and punchLoading. A returned punch goes to the front and replaces an entry with the
 * same id, so a reload that already brought it causes no duplicate. In listProblem, the first
 * problem stays: after "failed", a punch that isn't returned changes nothing, and after
 * "punchLost", a failed load changes nothing. The exception is an unconfirmed punch, which turns
 * "failed" into "punchLost". A successful load clears either.
 */
export const ptmTimeClockReducer = combineReducers({
  activeEmployee: createReducer(
    notLoaded<PtmActiveEmployee | null>(null),
    on(LoadPtmActiveEmployee, state => loading(state)),
    on(LoadPtmActiveEmployeeSuccess, (_state, { payload }) => loaded<PtmActiveEmployee | null>(payload)),
    on(LoadPtmActiveEmployeeFail, (state, { payload }) => failed(state, payload)),
  ),
  employeeGroups: createReducer(
    notLoaded<PtmEmployeeGroup[]>([]),
    on(ClearPtmGroupOptionsSelected, () => notLoaded<PtmEmployeeGroup[]>([])),
    // A choice reloads the groups, since it may change the options of others.
    on(LoadPtmEmployeeGroups, PtmGroupOptionSelected, state => loading(state)),
    on(LoadPtmEmployeeGroupsSuccess, (_state, { payload }) => loaded(payload)),
    on(LoadPtmEmployeeGroupsFailure, (state, { payload }) => failed(state, payload)),
  ),
  /** What the user has chosen in the transfer form: option ids by group id, or null for none. */
  selectedOptions: createReducer<Record<number, number | null>>(
    {},
    on(PtmGroupOptionSelected, (state, { payload }) => ({ ...state, [payload.groupId]: payload.optionId })),
    on(ClearPtmGroupOptionsSelected, () => ({})),
  ),
  schedule: createReducer(
    notLoaded<PtmEmployeeSchedule | null>(null),
    on(LoadPtmEmployeeSchedule, state => loading(state)),
    on(LoadPtmEmployeeScheduleSuccess, (_state, { payload }) => loaded(payload)),
    on(LoadPtmEmployeeScheduleFail, (state, { payload }) => failed(state, payload)),
  ),
  setupSummary: createReducer(
    notLoaded<PtmSetupSummary | null>(null),
    on(LoadPtmSetupSummary, state => loading(state)),
    on(LoadPtmSetupSummarySuccess, (_state, { payload }) => loaded<PtmSetupSummary | null>(payload)),
    on(LoadPtmSetupSummaryFail, (state, { payload }) => failed(state, payload)),
  ),
  recentActivity: createReducer(
    notLoaded<PtmRecentActivity[]>([]),
    on(LoadPtmRecentActivity, state => loading(state)),
    on(LoadPtmRecentActivitySuccess, (_state, { payload }) => loaded(payload.recentActivities)),
    on(LoadPtmRecentActivityFail, (state, { payload }) => failed(state, payload.error)),
    // The server may have saved the punch, so show no list without it.
    on(SendPtmPunchFail, (state, { payload }) => (payload.error instanceof UnconfirmedError ? notLoaded([]) : state)),
    // Added at once, even if the next load fails: users would punch again if they didn't see it.
    on(SendPtmPunchSuccess, (state, { payload: { activity } }) => ({
      ...state,
      value: activity ? [activity, ...state.value.filter(({ id }) => id !== activity.id)] : state.value,
    })),
  ),
  /** What has gone wrong since the list last loaded: it couldn't be read, or may lack the last punch. */
  listProblem: createReducer<'failed' | 'punchLost' | null>(
    null,
    on(LoadPtmRecentActivityFail, state => state ?? 'failed'),
    // The server needn't return the punch. Employees whose list could never be read must still be able to clock out.
    on(SendPtmPunchSuccess, (state, { payload }) => (payload.activity ? state : (state ?? 'punchLost'))),
    on(SendPtmPunchFail, (state, { payload }) => (payload.error instanceof UnconfirmedError ? 'punchLost' : state)),
    on(LoadPtmRecentActivitySuccess, () => null),
  ),
  punchLoading: createReducer(
    false as boolean,
    on(SendPtmPunch, () => true),
    on(SendPtmPunchSuccess, SendPtmPunchFail, () => false),
  ),
});

/**
 * Changes whenever one of the parts does. The selectors below change just with their own part.
 */
export const selectPtmTimeClock = createSelector(selectPtmState, ({ timeClock }) => timeClock);
/**
 * The whole loadable, for pages that need its flags as well as the entries.
 */
export const selectPtmRecentActivityState = createSelector(selectPtmTimeClock, ({ recentActivity }) => recentActivity);
/** The recent punches. @public */
export const PtmRecentActivitySelector = createSelector(selectPtmRecentActivityState, ({ value }) => value);
/**
 * Null until a summary has loaded.
 */
export const selectPtmSetupSummary = createSelector(selectPtmTimeClock, ({ setupSummary }) => setupSummary.value);
