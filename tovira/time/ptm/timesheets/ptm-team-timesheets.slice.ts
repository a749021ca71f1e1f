/*
 * Holds what a manager sees of the team: the settings, the approval list, the summary of a pay
 * cycle, the filters and the rows loaded so far, page by page. The settings come first, because
 * their answer supplies the first pay cycle and date for the filters. Every change of a filter
 * goes through `filtered`, which drops the rows and returns to page 1, so rows of different
 * filters never mix. While no pay cycle is chosen, the selectors for loading and error look at the
 * settings instead of the rows.
 */
import { withPayload } from '@frame/contracts';
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { createAction, createReducer, createSelector, on } from '@ngrx/store';
import { noPages, withPage, type Paged } from '@tovira/core/state/paged';
import { selectPtmState } from '../../store/time.selectors';
import type { PtmGroupOption } from '../ptm-api';
import { PTM_PAGE_SIZE } from '../ptm-constants';
import { ShowPtmTimesheet } from './ptm-employee-timesheet.slice';
import type {
  PtmPayCycle,
  PtmPayCycleRequest,
  PtmPayCycleSummary,
  PtmTeamSummaries,
  PtmTeamSummariesRequest,
  PtmTeamSummary,
  PtmTimesheetManagerSettings,
} from './ptm-timesheets-api';

/** A group without options doesn't filter. */
export interface PtmSelectedGroupOptions {
  groupNumber: number;
  options: PtmGroupOption[];
}

const withRequest = withPayload<PtmTeamSummariesRequest>;

export const LoadTimesheetManagerSettings = createAction('[PTM Team Timesheets] Load Manager Settings');
export const LoadTimesheetManagerSettingsSuccess = createAction(
  '[PTM Team Timesheets] Load Manager Settings Success',
  withPayload<PtmTimesheetManagerSettings>(),
);
export const LoadTimesheetManagerSettingsFail = createAction('[PTM Team Timesheets] Load Manager Settings Fail');
export const LoadPtmApprovalListSuccess = createAction(
  '[PTM Team Timesheets] Load Approval List Success',
  withPayload<number[]>(),
);
export const LoadPtmApprovalListFail = createAction(
  '[PTM Team Timesheets] Load Approval List Fail',
  withPayload<{ error: unknown }>(),
);
export const LoadPayCycleSummary = createAction(
  '[PTM Team Timesheets] Load Pay Cycle Summary',
  withPayload<PtmPayCycleRequest>(),
);
export const LoadPayCycleSummarySuccess = createAction(
  '[PTM Team Timesheets] Load Pay Cycle Summary Success',
  withPayload<PtmPayCycleSummary>(),
);
export const LoadPayCycleSummaryFail = createAction('[PTM Team Timesheets] Load Pay Cycle Summary Fail');
export const LoadTeamSummaries = createAction('[PTM Team Timesheets] Load Summaries', withRequest());
export const LoadMoreTeamSummaries = createAction('[PTM Team Timesheets] Load More Summaries', withRequest());
/** Reloads all pages up to `page`, so that the manager keeps their place in a long list. */
export const ReloadTeamSummaries = createAction('[PTM Team Timesheets] Reload Summaries', withRequest());
/**
 * `page` becomes the last loaded page. `appends` decides whether the items join the present rows
 * or start the list anew.
 */
export const LoadTeamSummariesSuccess = createAction(
  '[PTM Team Timesheets] Load Summaries Success',
  withPayload<PtmTeamSummaries & { page: number; appends: boolean }>(),
);
export const LoadTeamSummariesFail = createAction(
  '[PTM Team Timesheets] Load Summaries Fail',
  withPayload<{ error: unknown }>(),
);
export const SetManagerFilterGroupOptions = createAction(
  '[PTM Team Timesheets] Set Manager Filter Group Options',
  withPayload<PtmSelectedGroupOptions[]>(),
);
/**
 * The payload uses the names of the filter fields, so the reducer merges it as it stands. Pay
 * cycle and date change in one step, which clears the rows once.
 */
export const SetPayCycleFilter = createAction(
  '[PTM Team Timesheets] Set Pay Cycle Filter',
  withPayload<{ payCycle: PtmPayCycle; currentDate: string }>(),
);
export const SetStatusFilter = createAction('[PTM Team Timesheets] Set Status Filter', withPayload<number>());
export const ClearStatusFilter = createAction('[PTM Team Timesheets] Clear Status Filter');

/**
 * The date and the pay cycle are null until the manager settings arrive. A null `status` means
 * that no status has been chosen.
 */
interface PtmTeamFilters {
  currentDate: string | null;
  payCycle: PtmPayCycle | null;
  status: number | null;
  groupOptions: PtmSelectedGroupOptions[];
}

export interface PtmTeamTimesheetsState {
  managerSettings: Loadable<PtmTimesheetManagerSettings | null>;
  approvalList: Loadable<number[] | null>;
  payCycleSummary: Loadable<PtmPayCycleSummary | null>;
  filters: PtmTeamFilters;
  summaries: Paged<PtmTeamSummary> & Pick<PtmTeamSummaries, 'employeeCount'>;
  /** The last page that was loaded. */
  page: { page: number; pageSize: number };
}

/**
 * `filtered` reuses the empty rows and first page from here, so a changed filter gives the same
 * list state as a fresh start.
 */
const initialState: PtmTeamTimesheetsState = {
  managerSettings: notLoaded(null),
  approvalList: notLoaded(null),
  payCycleSummary: notLoaded(null),
  filters: { currentDate: null, payCycle: null, status: null, groupOptions: [] },
  summaries: { ...noPages(), employeeCount: 0 },
  page: { page: 1, pageSize: PTM_PAGE_SIZE },
};

/** Changing a filter clears the rows. */
const filtered = (state: PtmTeamTimesheetsState, change: Partial<PtmTeamFilters>): PtmTeamTimesheetsState => ({
  ...state,
  filters: { ...state.filters, ...change },
  summaries: initialState.summaries,
  page: initialState.page,
});

/**
 * Two cases differ from the usual load, success and fail. Showing a timesheet puts an approval
 * list that failed back to not loaded, and leaves the state untouched if there was no error. A
 * failed pay cycle summary starts from an empty one, so the dates and counts of the previous cycle
 * don't remain.
 */
export const teamTimesheetsReducer = createReducer(
  initialState,
  on(LoadTimesheetManagerSettings, state => ({ ...state, managerSettings: loading(state.managerSettings) })),
  on(LoadTimesheetManagerSettingsSuccess, (state, { payload }) => {
    const { currentDate, payCycles, approvalList } = payload;
    // The settings contain the approval list as well, so this answer replaces whatever was loaded,
    // or failed, for it before.
    const next = { ...state, managerSettings: loaded(payload), approvalList: loaded(approvalList) };
    // Pay cycles are matched by name, because every answer brings new objects. On the first load
    // no cycle is chosen, so nothing matches and the first one offered is taken along with the
    // current date; with an empty list it becomes null. The same happens when the chosen cycle is
    // no longer offered.
    const isOffered = payCycles.some(({ name }) => name === state.filters.payCycle?.name);
    if (!isOffered) return filtered(next, { currentDate, payCycle: payCycles.at(0) ?? null });
    // In an app that stays open, a new pay period may have begun.
    const before = state.managerSettings.value?.currentDate;
    // A filter date that still equals the date of the previous settings was not changed by the
    // manager, so it follows the new date. If the settings go from the 14th to the 15th, a filter
    // on the 14th moves to the 15th and the rows are cleared, while a filter on the 7th stays with
    // its rows. An unchanged date clears nothing.
    const hasMoved = state.filters.currentDate !== before;
    return hasMoved || before === currentDate ? next : filtered(next, { currentDate });
  }),
  on(LoadTimesheetManagerSettingsFail, state => ({ ...state, managerSettings: failed(state.managerSettings, true) })),
  on(ShowPtmTimesheet, state => (state.approvalList.error ? { ...state, approvalList: notLoaded(null) } : state)),
  on(LoadPtmApprovalListSuccess, (state, { payload }) => ({ ...state, approvalList: loaded(payload) })),
  on(LoadPtmApprovalListFail, (state, { payload }) => ({
    ...state,
    approvalList: failed(state.approvalList, payload.error),
  })),
  on(LoadPayCycleSummary, state => ({ ...state, payCycleSummary: loading(state.payCycleSummary) })),
  on(LoadPayCycleSummarySuccess, (state, { payload }) => ({ ...state, payCycleSummary: loaded(payload) })),
  on(LoadPayCycleSummaryFail, state => ({ ...state, payCycleSummary: failed(notLoaded(null), true) })),
  on(LoadTeamSummaries, LoadMoreTeamSummaries, ReloadTeamSummaries, state => ({
    ...state,
    summaries: loading(state.summaries),
  })),
  on(LoadTeamSummariesSuccess, (state, { payload: { page, appends, items, hasMore, employeeCount } }) => ({
    ...state,
    summaries: withPage(
      { ...state.summaries, employeeCount },
      { rows: items, next: hasMore ? page + 1 : null, isFirst: !appends },
      ({ empId }) => empId,
    ),
    page: { ...state.page, page },
  })),
  on(LoadTeamSummariesFail, (state, { payload }) => ({
    ...state,
    summaries: failed(state.summaries, payload.error),
  })),
  on(SetManagerFilterGroupOptions, (state, { payload }) => filtered(state, { groupOptions: payload })),
  on(SetPayCycleFilter, (state, { payload }) => filtered(state, payload)),
  on(SetStatusFilter, (state, { payload }) => filtered(state, { status: payload })),
  on(ClearStatusFilter, state => filtered(state, { status: null })),
);

const selectState = createSelector(selectPtmState, ({ timesheets }) => timesheets.team);

export const getPtmTimesheetManagerSettings = createSelector(selectState, state => state.managerSettings);
export const getPtmApprovalListLoad = createSelector(selectState, state => state.approvalList);
export const getPtmTeamTimesheetManagerSettingsApprovalList = createSelector(
  getPtmApprovalListLoad,
  ({ value }) => value,
);
/**
 * An empty list until the settings are loaded. The selector is memoised, so that list stays the
 * same object while the settings don't change.
 */
export const getPtmManagerFilterGroups = createSelector(
  getPtmTimesheetManagerSettings,
  ({ value }) => value?.filterGroups ?? [],
);
export const getPtmPayCycleSummary = createSelector(selectState, state => state.payCycleSummary);
/**
 * Null until a summary is loaded, and again after one fails.
 */
export const getPtmSelectedPayCycleDateRange = createSelector(
  getPtmPayCycleSummary,
  ({ value }) => value && { start: value.start, end: value.end },
);
export const getPtmTeamFilters = createSelector(selectState, ({ filters }) => filters);
export const getPtmSelectedPayCycle = createSelector(getPtmTeamFilters, ({ payCycle }) => payCycle);
const getPtmTeamSummariesLoad = createSelector(selectState, ({ summaries }) => summaries);
/**
 * Undefined until rows have been loaded, so an empty array means that the filters match nobody.
 */
export const getPtmTeamSummaries = createSelector(getPtmTeamSummariesLoad, ({ loaded, value }) =>
  loaded ? value : undefined,
);
export const getPtmTeamSummariesPage = createSelector(selectState, ({ page }) => page);
/**
 * The reducer sets `next` to the following page while the server has more: after page 3 it is 4,
 * and after the last page it is null.
 */
export const getPtmTeamSummariesHasMore = createSelector(getPtmTeamSummariesLoad, ({ next }) => next !== null);
export const getPtmTeamEmployeeCount = createSelector(getPtmTeamSummariesLoad, ({ employeeCount }) => employeeCount);
/** The list also needs the settings, which contain its pay cycle. */
export const getPtmTeamSummariesError = createSelector(
  selectState,
  ({ summaries, managerSettings, filters }) => !!(filters.payCycle ? summaries : managerSettings).error,
);
/**
 * With a pay cycle the rows decide, otherwise the settings do. If the loaded settings offer no pay
 * cycle at all, loading therefore ends with them, although no rows were ever requested.
 */
export const getPtmTeamSummariesLoading = createSelector(selectState, ({ summaries, managerSettings, filters }) => {
  const { loading, loaded, error } = filters.payCycle ? summaries : managerSettings;
  // Neither loaded nor failed also counts as loading. This covers the moment between a changed
  // filter and the start of its request, when the list would otherwise look finished and empty.
  return loading || (!loaded && !error);
});
