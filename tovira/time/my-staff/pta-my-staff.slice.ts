/*
 * Keeps the state of the staff page: the summary, the list of one tab at a time, and the last
 * clocks and schedules by employee name. A load action marks its part as loading, and the success
 * or fail action from the effects settles it. Failures are stored next to the data, where the
 * components can read them. The selectors hand out each part by itself, so that a change in one
 * doesn't disturb the readers of the others.
 */
import { withPayload } from '@frame/contracts';
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { combineReducers, createAction, createReducer, createSelector, on } from '@ngrx/store';
import { noPages, withPage, type Paged } from '@tovira/core/state/paged';
import type { PtaPage } from '../pta/pta-api';
import { toPage } from '../pta/pta-page';
import { selectPtaState } from '../store/time.selectors';
import type {
  PtaAttendanceSummary,
  PtaComingShift,
  PtaLastClock,
  PtaStaffEmployee,
  PtaStaffStatus,
} from './pta-my-staff-api';

/**
 * `index` counts pages from 0, and 0 means a fresh start of the list.
 */
type PageRequest = { status: PtaStaffStatus; index: number; max: number };
type OfEmployee = { empName: string };
/**
 * The same names as the keys of the reducers below, which compare `detail` with them.
 */
type PtaStaffDetail = 'lastClocks' | 'schedules';

export const LoadAttendanceSummary = createAction('[PTA My Staff] Load Summary');
export const LoadAttendanceSummarySuccess = createAction(
  '[PTA My Staff] Load Summary Success',
  withPayload<{ attendanceSummaryDto: PtaAttendanceSummary }>(),
);
export const LoadAttendanceSummaryFail = createAction(
  '[PTA My Staff] Load Summary Fail',
  withPayload<{ err: unknown }>(),
);
export const LoadMyStaffEmployees = createAction('[PTA My Staff] Load Employees', withPayload<PageRequest>());
/**
 * No reducer here handles it. An effect turns it into `LoadMyStaffEmployees` with the next page,
 * if there is one.
 */
export const LoadMoreMyStaffEmployees = createAction('[PTA My Staff] Load More Employees');
/**
 * Carries its request along. The list reducer doesn't compare the status with the current one: it
 * relies on the effect, which cancels the request of the old tab when another is chosen. If both
 * could finish, employees of two tabs would mix.
 */
export const LoadMyStaffEmployeesSuccess = createAction(
  '[PTA My Staff] Load Employees Success',
  withPayload<PageRequest & { employees: PtaPage<PtaStaffEmployee> }>(),
);
export const LoadMyStaffEmployeesFail = createAction(
  '[PTA My Staff] Load Employees Fail',
  withPayload<{ error: unknown }>(),
);
export const LoadMyStaffLastClock = createAction('[PTA My Staff] Load Last Clock', withPayload<OfEmployee>());
/**
 * A null is an answer too: it is stored as loaded, unlike an employee who hasn't been asked for.
 */
export const LoadMyStaffLastClockSuccess = createAction(
  '[PTA My Staff] Load Last Clock Success',
  withPayload<OfEmployee & { lastClockDto: PtaLastClock | null }>(),
);
export const LoadMyStaffSchedule = createAction('[PTA My Staff] Load Schedule', withPayload<OfEmployee>());
export const LoadMyStaffScheduleSuccess = createAction(
  '[PTA My Staff] Load Schedule Success',
  withPayload<OfEmployee & { schedule: PtaComingShift[] }>(),
);
/**
 * Reaches both maps. The one that `detail` doesn't name returns its state unchanged, so its
 * readers see no update.
 */
export const LoadMyStaffEmployeeDetailFail = createAction(
  '[PTA My Staff] Load Employee Detail Fail',
  withPayload<OfEmployee & { detail: PtaStaffDetail; error: unknown }>(),
);

interface StaffList extends Paged<PtaStaffEmployee> {
  /**
   * Set when a request starts, not when it is answered. Null until the first one.
   */
  status: PtaStaffStatus | null;
}

/**
 * Also the start for another tab: going from AtWork to Scheduled with index 0 drops the AtWork
 * employees at once. Index 0 of the same status, or a later page, builds on the list that is
 * there.
 */
const noList: StaffList = { ...noPages(), status: null };

/**
 * Undefined stands for a name that hasn't been requested.
 */
type ByName<T> = Record<string, Loadable<T | null> | undefined>;
/**
 * Replaces the entry of this employee only. A repeated load starts from the earlier entry, a first
 * one from an empty one.
 */
const begun = <T>(state: ByName<T>, { empName }: OfEmployee): ByName<T> => ({
  ...state,
  [empName]: loading(state[empName] ?? notLoaded(null)),
});
const ended = <T>(state: ByName<T>, empName: string, error: unknown): ByName<T> => ({
  ...state,
  [empName]: failed(state[empName] ?? notLoaded(null), error),
});

/** `time.pta.myStaff` */
export const ptaMyStaffReducer = combineReducers({
  summary: createReducer(
    notLoaded<PtaAttendanceSummary | null>(null),
    on(LoadAttendanceSummary, state => loading(state)),
    on(LoadAttendanceSummarySuccess, (_, { payload }) => loaded(payload.attendanceSummaryDto)),
    on(LoadAttendanceSummaryFail, (state, { payload }) => failed(state, payload.err)),
  ),
  list: createReducer(
    noList,
    on(LoadMyStaffEmployees, (state, { payload: { status, index } }) => ({
      ...loading(index || status === state.status ? state : noList),
      status,
    })),
    on(LoadMyStaffEmployeesSuccess, (state, { payload }) =>
      withPage(state, toPage(payload.employees), ({ name }) => name),
    ),
    on(LoadMyStaffEmployeesFail, (state, { payload }) => failed(state, payload.error)),
  ),
  lastClocks: createReducer<ByName<PtaLastClock>>(
    {},
    on(LoadMyStaffLastClock, (state, { payload }) => begun(state, payload)),
    on(LoadMyStaffLastClockSuccess, (state, { payload }) => ({
      ...state,
      [payload.empName]: loaded(payload.lastClockDto),
    })),
    on(LoadMyStaffEmployeeDetailFail, (state, { payload }) =>
      payload.detail === 'lastClocks' ? ended(state, payload.empName, payload.error) : state,
    ),
  ),
  schedules: createReducer<ByName<PtaComingShift[]>>(
    {},
    on(LoadMyStaffSchedule, (state, { payload }) => begun(state, payload)),
    on(LoadMyStaffScheduleSuccess, (state, { payload }) => ({ ...state, [payload.empName]: loaded(payload.schedule) })),
    on(LoadMyStaffEmployeeDetailFail, (state, { payload }) =>
      payload.detail === 'schedules' ? ended(state, payload.empName, payload.error) : state,
    ),
  ),
});

/**
 * Returns the stored object itself, so it stays identical until an action changes the summary. The
 * page relies on that to tell a new summary from an old one.
 */
export const selectAttendanceSummary = createSelector(selectPtaState, ({ myStaff }) => myStaff.summary);
export const selectMyStaffList = createSelector(selectPtaState, ({ myStaff }) => myStaff.list);
export const selectMyStaffLastClocks = createSelector(selectPtaState, ({ myStaff }) => myStaff.lastClocks);
export const selectMyStaffSchedules = createSelector(selectPtaState, ({ myStaff }) => myStaff.schedules);
