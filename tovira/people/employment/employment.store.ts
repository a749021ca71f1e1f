/*
 * Holds job, salary and load state in three maps with the employee id as key. A load action marks
 * the id as loading; success fills all three maps, and failure records the error. The selectors
 * read the maps from the 'people' feature, so the reducers have to be registered there under the
 * same key names.
 */
import { withPayload } from '@frame/contracts';
import { createAction, createFeatureSelector, createReducer, createSelector, on } from '@ngrx/store';
import type { EmployeeId, EmploymentInfo, JobInfo, SalaryInfo } from '@tovira/core/people';

export const LoadEmploymentInfo = createAction('[Employment] Load', withPayload<{ id: EmployeeId }>());
export const LoadEmploymentInfoSuccess = createAction(
  '[Employment API] Load Success',
  withPayload<{ id: EmployeeId } & EmploymentInfo>(),
);
export const LoadEmploymentInfoFail = createAction(
  '[Employment API] Load Fail',
  withPayload<{ id: EmployeeId; error: unknown }>(),
);

/**
 * Null or undefined can stand for a value that wasn't delivered, or an id never asked for. The
 * selectors turn both into null.
 */
type ById<Value> = Record<EmployeeId, Value | null | undefined>;

export interface EmploymentLoad {
  loading: boolean;
  error?: unknown;
}

/**
 * A failure touches only `employmentLoads`, so job and salary from an earlier success remain
 * readable. Each new load replaces the whole load entry and thereby clears the previous error.
 */
export const employmentReducers = {
  jobInfo: createReducer<ById<JobInfo>>(
    {},
    on(LoadEmploymentInfoSuccess, (state, { payload: { id, jobInfo } }) => ({ ...state, [id]: jobInfo })),
  ),
  salaryInfo: createReducer<ById<SalaryInfo>>(
    {},
    on(LoadEmploymentInfoSuccess, (state, { payload: { id, salaryInfo } }) => ({ ...state, [id]: salaryInfo })),
  ),
  employmentLoads: createReducer<ById<EmploymentLoad>>(
    {},
    on(LoadEmploymentInfo, (state, { payload: { id } }) => ({ ...state, [id]: { loading: true } })),
    on(LoadEmploymentInfoSuccess, (state, { payload: { id } }) => ({ ...state, [id]: { loading: false } })),
    on(LoadEmploymentInfoFail, (state, { payload: { id, error } }) => ({ ...state, [id]: { loading: false, error } })),
  ),
};

const selectSlices = createFeatureSelector<{
  jobInfo: ById<JobInfo>;
  salaryInfo: ById<SalaryInfo>;
  employmentLoads: ById<EmploymentLoad>;
}>('people');

type Props = { employeeId: EmployeeId };
/**
 * Every call creates a selector with its own memory, so keep the result instead of calling this
 * again for each read.
 */
export const getJobInfoByEmployeeId = ({ employeeId }: Props) =>
  createSelector(selectSlices, state => state.jobInfo[employeeId] ?? null);
export const getSalaryInfoByEmployeeId = ({ employeeId }: Props) =>
  createSelector(selectSlices, state => state.salaryInfo[employeeId] ?? null);
export const getEmploymentLoadByEmployeeId = ({ employeeId }: Props) =>
  createSelector(selectSlices, state => state.employmentLoads[employeeId] ?? null);
