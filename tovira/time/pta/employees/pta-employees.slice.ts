/*
 * Keeps pta's employees in the store in three forms: a table by id, lookups by `empName`, and
 * their identities in the main product by id. `PtaEmployeesEffects` watches the ids of the table
 * and of the lookups and requests the identities that are missing, so adding an employee here is
 * enough to start that request. The way from a name to an identity leads through the lookup's id,
 * so `selectPtaEmployeeIdentity` has a result only when both have arrived.
 */
import { withPayload } from '@frame/contracts';
import { createAction, createReducer, createSelector, on } from '@ngrx/store';
import { emptyTable, upsert, type Table } from '@tovira/core/state/table';
import { selectPtaState } from '../../store/time.selectors';
import type { PtaEmployeeIdentities, PtaEmployeeLookup } from '../pta-api';

export const LoadPtaEmployeeLookup = createAction('[PTA Employees] Load Lookup', withPayload<{ empName: string }>());
export const LoadPtaEmployeeLookupSuccess = createAction(
  '[PTA Employees] Load Lookup Success',
  withPayload<{ empName: string; employeeLookups: PtaEmployeeLookup[] }>(),
);
/**
 * The reducer has no case for it: the name stays missing, and a later `LoadPtaEmployeeLookup` asks
 * again.
 */
export const LoadPtaEmployeeLookupFail = createAction(
  '[PTA Employees] Load Lookup Fail',
  withPayload<{ empName: string; error: unknown }>(),
);
/**
 * Unlike `AddPtaEmployees`, it fills only the lookups and leaves the table of employees alone.
 */
export const AddPtaEmployeeLookup = createAction(
  '[PTA Employees] Add Lookup',
  withPayload<{ employeeLookup: PtaEmployeeLookup }>(),
);
/** For responses that already contain employees, so that their names and pictures need no lookup. */
export const AddPtaEmployees = createAction('[PTA Employees] Add', withPayload<{ employees: PtaEmployeeLookup[] }>());
export const LoadPtaEmployeeIds = createAction('[PTA Employees] Load Ids', withPayload<{ ids: number[] }>());
/**
 * `response` may lack some of the `ids`; these then get no entry in `plaEmployeeIds`.
 */
export const LoadPtaEmployeeIdsSuccess = createAction(
  '[PTA Employees] Load Ids Success',
  withPayload<{ ids: number[]; response: PtaEmployeeIdentities }>(),
);
export const LoadPtaEmployeeIdsFail = createAction(
  '[PTA Employees] Load Ids Fail',
  withPayload<{ ids: number[]; error: unknown }>(),
);
export const ResetPtaEmployees = createAction('[PTA Employees] Reset');

interface PtaEmployeesState extends Table<PtaEmployeeLookup, number> {
  plaEmployeeIds: PtaEmployeeIdentities;
  employeeLookups: Record<string, PtaEmployeeLookup>;
}

const initialState: PtaEmployeesState = { ...emptyTable(), plaEmployeeIds: {}, employeeLookups: {} };

/**
 * Keyed by each lookup's `name`. A later one with the same name replaces the earlier one; lookups
 * of other names stay.
 */
const withLookups = (state: PtaEmployeesState, lookups: PtaEmployeeLookup[]): PtaEmployeesState => ({
  ...state,
  employeeLookups: { ...state.employeeLookups, ...Object.fromEntries(lookups.map(lookup => [lookup.name, lookup])) },
});

/**
 * A requested lookup is stored under the `empName` of the request, whatever `name` the server
 * wrote: asked for as "E7" and answered with the name "e7", it is found under "E7".
 */
export const ptaEmployeesReducer = createReducer(
  initialState,
  on(LoadPtaEmployeeLookupSuccess, (state, { payload: { empName, employeeLookups } }) =>
    withLookups(
      state,
      employeeLookups.map(lookup => ({ ...lookup, name: empName })),
    ),
  ),
  on(AddPtaEmployeeLookup, (state, { payload }) => withLookups(state, [payload.employeeLookup])),
  on(AddPtaEmployees, (state, { payload }) =>
    withLookups(
      upsert(state, payload.employees, ({ id }) => id),
      payload.employees,
    ),
  ),
  on(LoadPtaEmployeeIdsSuccess, (state, { payload }) => ({
    ...state,
    plaEmployeeIds: { ...state.plaEmployeeIds, ...payload.response },
  })),
  on(ResetPtaEmployees, () => initialState),
);

const selectEmployees = createSelector(selectPtaState, ({ employees }) => employees);

export const selectPtaEmployeeIds = createSelector(selectEmployees, ({ ids }) => ids);
export const selectPlaEmployeeIds = createSelector(selectEmployees, ({ plaEmployeeIds }) => plaEmployeeIds);
export const selectPtaEmployeeLookups = createSelector(selectEmployees, ({ employeeLookups }) => employeeLookups);
/**
 * Two names with the same id give it twice. An identity that arrives doesn't change
 * `employeeLookups`, so this list isn't computed again.
 */
export const selectPtaEmployeeLookupIds = createSelector(selectPtaEmployeeLookups, lookups =>
  Object.values(lookups).map(({ id }) => id),
);

/** An employee's name as text. @public */
export const selectPtaEmployeeFullName = ({ empName }: { empName?: string | null } = {}) =>
  createSelector(selectPtaEmployeeLookups, (lookups): string | null | undefined =>
    empName ? lookups[empName]?.fullname : null,
  );

/** The main product's id of an employee of pta. @public */
export const selectPtaEmployeeIdentity = ({ empName }: { empName?: string | null } = {}) =>
  createSelector(selectPtaEmployeeLookups, selectPlaEmployeeIds, (lookups, identities) =>
    empName ? identities[lookups[empName]?.id] : null,
  );
