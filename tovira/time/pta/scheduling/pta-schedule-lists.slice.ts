/*
 * Keeps what the schedule pages show: the user's own week, the lists of co-workers and of the
 * team, the teams to choose from and the calendar link. Loading the week or a group marks that
 * list as loading, and the matching success or fail action then fills it or sets its error. The
 * chosen week, view and team are stored apart from the rows, so choosing one leaves the lists as
 * they are until a load action with the new range or team follows. The selectors at the end read
 * all of it from `lists` in the scheduling state.
 */
import { withPayload } from '@frame/contracts';
import { failed, loading } from '@frame/state/loadable';
import { createAction, createReducer, createSelector, on, type Action } from '@ngrx/store';
import { loadingFor, noPages, withPage, type Paged } from '@tovira/core/state/paged';
import { PtaScheduleTeamsLoaded } from '../employees/pta-teams.slice';
import { ptaWeekFrom, ptaWeekOf } from '../formats/pta-week';
import { selectPtaPermission } from '../permissions/pta-permissions.service';
import { PtaFormName, type PtaPage, type PtaTeam } from '../pta-api';
import { toPage } from '../pta-page';
import { selectPtaFirstDayOfTheWeekName } from '../user-context/pta-user-context.slice';
import {
  PtaScheduleElement,
  type PtaBillboardShift,
  type PtaCalendarLink,
  type PtaDateRange,
  type PtaEmployeeSchedule,
  type PtaScheduleDay,
} from './pta-scheduling-api';
import { selectPtaScheduling } from './pta-shift-swap.slice';

/** The employee's page and the manager's each keep their own week. */
type PtaSchedulePageKind = 'employee' | 'manager';
export type PtaScheduleView = 'myself' | 'coWorkers';
/**
 * Both values are also field names of PtaScheduleListsState: the reducer writes to `[group]` and
 * selectPtaGroupSchedules reads `lists[group]`. Another group needs a Paged field of the same
 * name.
 */
export type PtaScheduleGroup = 'coWorkers' | 'team';
export type PtaGroupQuery = PtaDateRange & { teamId?: number };

export const PtaScheduleWeekChosen = createAction(
  '[PTA Schedule] Week Chosen',
  withPayload<{ page: PtaSchedulePageKind; day: string }>(),
);
export const PtaScheduleViewChosen = createAction(
  '[PTA Schedule] View Chosen',
  withPayload<{ view: PtaScheduleView }>(),
);
export const PtaScheduleTeamChosen = createAction('[PTA Schedule] Team Chosen', withPayload<{ teamId?: number }>());
/**
 * The reducer has no case for this one, so the state doesn't show that teams are loading. They
 * come in with PtaScheduleTeamsLoaded.
 */
export const LoadPtaScheduleTeams = createAction('[PTA Schedule] Load Teams');
export const LoadPtaWeekSchedule = createAction('[PTA Schedule] Load Week', withPayload<PtaDateRange>());
export const LoadPtaWeekScheduleSuccess = createAction(
  '[PTA Schedule] Load Week Success',
  withPayload<{ days: PtaScheduleDay[] }>(),
);
export const LoadPtaWeekScheduleFail = createAction('[PTA Schedule] Load Week Fail', withPayload<{ error: unknown }>());
export const LoadPtaGroupSchedules = createAction(
  '[PTA Schedule] Load Group',
  withPayload<{ group: PtaScheduleGroup; query: PtaGroupQuery }>(),
);
/**
 * Names the list but no week or team, so it continues what LoadPtaGroupSchedules has begun and
 * must come after it.
 */
export const LoadMorePtaGroupSchedules = createAction(
  '[PTA Schedule] Load More Of Group',
  withPayload<{ group: PtaScheduleGroup }>(),
);
export const LoadPtaGroupSchedulesSuccess = createAction(
  '[PTA Schedule] Load Group Success',
  withPayload<{ group: PtaScheduleGroup; page: PtaPage<PtaEmployeeSchedule> }>(),
);
export const LoadPtaGroupSchedulesFail = createAction(
  '[PTA Schedule] Load Group Fail',
  withPayload<{ group: PtaScheduleGroup; error: unknown }>(),
);
export const LoadPtaCalendarLink = createAction('[PTA Schedule] Load Calendar Link');
export const LoadPtaCalendarLinkSuccess = createAction(
  '[PTA Schedule] Load Calendar Link Success',
  withPayload<{ calendarLink: PtaCalendarLink }>(),
);
/** The teams or the calendar link failed to load. The schedule works without them. */
export const LoadPtaScheduleExtraFail = createAction(
  '[PTA Schedule] Load Extra Fail',
  withPayload<{ error: unknown }>(),
);
/**
 * None of the three claim actions has a case in the reducer. A claimed shift stays among the
 * week's rows until the week is loaded again.
 */
export const ClaimBillboardShift = createAction(
  '[PTA Schedule] Claim Billboard Shift',
  withPayload<{ shift: PtaBillboardShift }>(),
);
export const ClaimBillboardShiftSuccess = createAction(
  '[PTA Schedule] Claim Billboard Shift Success',
  withPayload<{ write: Action }>(),
);
export const ClaimBillboardShiftFail = createAction(
  '[PTA Schedule] Claim Billboard Shift Fail',
  withPayload<{ write: Action; error: unknown }>(),
);

export interface PtaScheduleListsState {
  /**
   * What the user chose, whether or not they may see it. Read it through selectPtaScheduleView,
   * which applies the permission.
   */
  view: PtaScheduleView;
  /** Any day of the week that each page shows. */
  days: Partial<Record<PtaSchedulePageKind, string>>;
  week: Paged<PtaScheduleDay>;
  coWorkers: Paged<PtaEmployeeSchedule>;
  team: Paged<PtaEmployeeSchedule>;
  teams: PtaTeam[];
  /** Undefined for all of the manager's teams. */
  teamId?: number;
  calendarLink?: PtaCalendarLink;
}

/**
 * Some cases spread the payload straight into the state, so `view` and `calendarLink` must have
 * the same names in both. When the teams arrive, the chosen team is kept only if it is among them:
 * with `teamId` 7 and teams 3 and 9, `find` gives undefined, which stands for all teams. The week
 * comes as a single page, hence `next: null` and `isFirst: true`. Group rows are keyed by day and
 * name, because one employee has a row for each day and the name alone would not tell them apart.
 */
export const scheduleListsReducer = createReducer<PtaScheduleListsState>(
  { view: 'myself', days: {}, week: noPages(), coWorkers: noPages(), team: noPages(), teams: [] },
  on(PtaScheduleWeekChosen, (state, { payload: { page, day } }) => ({
    ...state,
    days: { ...state.days, [page]: day },
  })),
  on(PtaScheduleViewChosen, LoadPtaCalendarLinkSuccess, (state, { payload }) => ({ ...state, ...payload })),
  on(PtaScheduleTeamChosen, (state, { payload: { teamId } }) => ({ ...state, teamId })),
  on(PtaScheduleTeamsLoaded, (state, { payload: { teams } }) => ({
    ...state,
    teams: teams.entities,
    teamId: teams.entities.find(({ id }) => id === state.teamId)?.id,
  })),

  on(LoadPtaWeekSchedule, (state, { payload }) => ({ ...state, week: loadingFor(state.week, payload) })),
  on(LoadPtaWeekScheduleSuccess, (state, { payload }) => ({
    ...state,
    week: withPage(state.week, { rows: payload.days, next: null, isFirst: true }, ({ workDate }) => workDate),
  })),
  on(LoadPtaWeekScheduleFail, (state, { payload }) => ({ ...state, week: failed(state.week, payload.error) })),

  on(LoadPtaGroupSchedules, (state, { payload: { group, query } }) => ({
    ...state,
    [group]: loadingFor(state[group], query),
  })),
  on(LoadMorePtaGroupSchedules, (state, { payload: { group } }) => ({ ...state, [group]: loading(state[group]) })),
  on(LoadPtaGroupSchedulesSuccess, (state, { payload: { group, page } }) => ({
    ...state,
    [group]: withPage(state[group], toPage(page), rowKey),
  })),
  on(LoadPtaGroupSchedulesFail, (state, { payload: { group, error } }) => ({
    ...state,
    [group]: failed(state[group], error),
  })),
);

/** An employee has a row for each day. */
const rowKey = ({ empName, schedules }: PtaEmployeeSchedule) => empName && `${schedules.at(0)?.workDate} ${empName}`;

export const selectPtaScheduleLists = createSelector(selectPtaScheduling, ({ lists }) => lists);
export const selectPtaWeekSchedule = createSelector(selectPtaScheduleLists, ({ week }) => week);
export const selectPtaCalendarLink = createSelector(selectPtaScheduleLists, ({ calendarLink }) => calendarLink);
export const selectPtaScheduleTeams = createSelector(selectPtaScheduleLists, ({ teams }) => teams);
export const selectPtaScheduleTeamId = createSelector(selectPtaScheduleLists, ({ teamId }) => teamId);
/**
 * Each call creates a selector with its own memory, so keep the result instead of calling this
 * again for every read.
 */
export const selectPtaGroupSchedules = (group: PtaScheduleGroup) =>
  createSelector(selectPtaScheduleLists, lists => lists[group]);

export const selectCanViewCoWorkers = selectPtaPermission(
  PtaFormName.SCHEDULE,
  PtaScheduleElement.CO_WORKERS,
  'IS_ACT_OR_VIEW',
);
/**
 * Hides the stored view without changing it. If `view` is 'coWorkers' and the permission is
 * missing, this gives 'myself'; once the permission is there, it gives 'coWorkers' again with no
 * new action.
 */
export const selectPtaScheduleView = createSelector(
  selectPtaScheduleLists,
  selectCanViewCoWorkers,
  ({ view }, canViewCoWorkers): PtaScheduleView => (canViewCoWorkers ? view : 'myself'),
);

/**
 * Two selectors are nested so that the range object changes only with the week. The inner one
 * gives the start date as a string, and strings are compared by value: choosing Thursday after
 * Tuesday of the same week gives the same string, so the outer one returns the same object and its
 * subscribers aren't notified. Until a week is chosen, `days[page]` is undefined and goes to
 * ptaWeekOf like that.
 */
export const selectPtaScheduleRange = (page: PtaSchedulePageKind) =>
  createSelector(
    createSelector(
      selectPtaScheduleLists,
      selectPtaFirstDayOfTheWeekName,
      ({ days }, firstDay) => ptaWeekOf(days[page], firstDay).startDate,
    ),
    (startDate): PtaDateRange => ptaWeekFrom(startDate),
  );
