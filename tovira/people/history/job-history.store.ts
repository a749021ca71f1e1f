/*
 * Keeps job histories by employee id, with a loading flag and the last error. Load marks an entry
 * as loading, Success or Fail settles it, and the selectors read the same entries back from the
 * people feature.
 */
import { withPayload } from '@frame/contracts';
import { createAction, createFeatureSelector, createReducer, createSelector, on } from '@ngrx/store';
import type { EmployeeId } from '@tovira/core/people';
import type { JobHistoryRecord } from './history-api';

export const LoadJobHistory = createAction('[Job History] Load', withPayload<{ id: EmployeeId }>());
export const LoadJobHistorySuccess = createAction(
  '[Job History API] Load Success',
  withPayload<{ id: EmployeeId; jobHistory: JobHistoryRecord[] }>(),
);
export const LoadJobHistoryFail = createAction(
  '[Job History API] Load Fail',
  withPayload<{ id: EmployeeId; error: unknown }>(),
);

export interface JobHistoryEntry {
  jobHistory?: JobHistoryRecord[];
  loading: boolean;
  error?: unknown;
}
type Entries = Record<EmployeeId, JobHistoryEntry | undefined>;

/**
 * Load keeps the old records but drops the old error. If a reload of 3 records fails, the entry
 * still has those 3, next to the new error.
 */
export const jobHistoryReducer = createReducer<Entries>(
  {},
  on(LoadJobHistory, (state, { payload: { id } }) => ({
    ...state,
    [id]: { jobHistory: state[id]?.jobHistory, loading: true },
  })),
  on(LoadJobHistorySuccess, (state, { payload: { id, jobHistory } }) => ({
    ...state,
    [id]: { jobHistory, loading: false },
  })),
  on(LoadJobHistoryFail, (state, { payload: { id, error } }) => ({
    ...state,
    [id]: { ...state[id], loading: false, error },
  })),
);

const selectSlice = createFeatureSelector<{ jobHistory: Entries }>('people');

/**
 * Each call creates a new selector with its own memo, so keep the result instead of calling this
 * for every read.
 */
export const getJobHistoryByEmployeeId = ({ employeeId }: { employeeId: EmployeeId }) =>
  createSelector(selectSlice, state => state.jobHistory[employeeId] ?? null);

/**
 * Record ids are compared as text: a historyId of 12 matches '12'. Null means not loaded or not
 * found.
 */
export const getJobHistoryRecordById = (props: { employeeId: EmployeeId; recordId: string }) =>
  createSelector(
    getJobHistoryByEmployeeId(props),
    entry => entry?.jobHistory?.find(({ historyId }) => String(historyId) === props.recordId) ?? null,
  );
