/*
 * Keeps the clock's transaction types and the lists of transfer targets in the store, as tables
 * keyed by name. The load actions only ask for data: the reducers here change state on the success
 * actions alone. The transfer tables fill page by page through one shared action that names its
 * table, while the transaction types arrive in one go and set a flag. The selectors turn the
 * tables back into rows, or hand out the entities by name.
 */
import { withPayload } from '@frame/contracts';
import { createAction, createReducer, createSelector, on } from '@ngrx/store';
import { emptyTable, rowsOf, upsert } from '@tovira/core/state/table';
import { selectPtaTimesheetsState } from '../../store/time.selectors';
import type { PtaNamedRecord, PtaTransactionType } from '../pta-api';

interface PtaLabelledTransactionType extends PtaTransactionType {
  /** A translation key for the clock types, else a text: `translate` leaves that as it is. */
  label: string;
}

/** The lists of what an employee can transfer to. */
export type PtaTransferTable = 'jobs' | 'departments' | 'dockets' | 'projects' | 'timecodes';

export const LoadPtaTransactionTypes = createAction('[PTA Timesheets] Load Transaction Types');
export const LoadPtaTransactionTypesSuccess = createAction(
  '[PTA Timesheets] Load Transaction Types Success',
  withPayload<{ transactionTypes: PtaLabelledTransactionType[] }>(),
);
export const LoadPtaTransactionTypesFail = createAction(
  '[PTA Timesheets] Load Transaction Types Fail',
  withPayload<{ err: unknown }>(),
);

export const LoadPtaTransferJobs = createAction('[PTA Time Clock] Load Transfer Jobs');
export const LoadPtaTransferDepartments = createAction('[PTA Time Clock] Load Transfer Departments');
export const LoadPtaTransferDockets = createAction('[PTA Time Clock] Load Transfer Dockets');
export const LoadPtaTransferProjects = createAction('[PTA Time Clock] Load Transfer Projects');
export const LoadPtaTransferTimecodes = createAction('[PTA Time Clock] Load Transfer Timecodes');
export const PtaTransferPageLoaded = createAction(
  '[PTA Timesheets] Transfer Page Loaded',
  withPayload<{ table: PtaTransferTable; page: { entities: PtaNamedRecord[] } }>(),
);
export const LoadPtaTransferPageFail = createAction(
  '[PTA Timesheets] Load Transfer Page Fail',
  withPayload<{ table: PtaTransferTable; error: unknown }>(),
);

/**
 * The flag is separate from the rows, so that an empty answer from the server counts as loaded
 * too.
 */
const noTypes = { ...emptyTable<PtaLabelledTransactionType>(), transactionTypesLoaded: false };
const noRecords = emptyTable<PtaNamedRecord>();

/**
 * Each transfer table gets its own reducer, but all of them receive each page. The others return
 * the same state object, so their selectors don't recompute.
 */
const tableReducer = (table: PtaTransferTable) =>
  createReducer(
    noRecords,
    on(PtaTransferPageLoaded, (state, { payload }) =>
      payload.table === table ? upsert(state, payload.page.entities, ({ name }) => name) : state,
    ),
  );

export const ptaTimesheetTablesReducers = {
  ptaTimesheets: createReducer(
    noTypes,
    on(LoadPtaTransactionTypesSuccess, (state, { payload }) =>
      upsert({ ...state, transactionTypesLoaded: true }, payload.transactionTypes, ({ name }) => name),
    ),
  ),
  jobs: tableReducer('jobs'),
  departments: tableReducer('departments'),
  dockets: tableReducer('dockets'),
  projects: tableReducer('projects'),
  timecodes: tableReducer('timecodes'),
};

/**
 * The selectors for the transaction types build on this one, so a page added to a transfer table
 * doesn't make them recompute.
 */
const selectTypes = createSelector(selectPtaTimesheetsState, ({ ptaTimesheets }) => ptaTimesheets);

export const selectPtaTransactionTypes = createSelector(selectTypes, table => rowsOf(table));
export const selectPtaTransactionTypesByName = createSelector(selectTypes, ({ entities }) => entities);
export { selectPtaTransactionTypesByName as selectPtaTransactionTypeEntities };
export const selectPtaTransactionTypesLoaded = createSelector(selectTypes, table => table.transactionTypesLoaded);

/**
 * Each call builds a new selector with its own memory. Keep the result instead of calling this on
 * each read, or the rows are computed anew each time.
 */
export const selectPtaTransferRecords = (table: PtaTransferTable) =>
  createSelector(
    createSelector(selectPtaTimesheetsState, state => state[table]),
    state => rowsOf(state),
  );
