import { HttpErrorResponse } from '@angular/common/http';
import { withPayload } from '@frame/contracts';
import { createAction, createReducer, createSelector, on } from '@ngrx/store';
import { emptyTable, rowsOf, upsert, type Table } from '@tovira/core/state/table';
import { selectVaqState } from '../../store/time.selectors';
import {
  LoadVaqComponentCompanies,
  selectCurrentVaqCompanyId,
  selectVaqComponentCompaniesState,
} from '../companies/vaq-component-companies.slice';
import type { VaqPersona } from '../vaq-api';
import type { VaqProduct } from '../vaq-values';

/** The signed-in user's personas. Dispatched after each load of the companies. */
export const VaqPersonasLoaded = createAction('[Vaq Personas] Loaded', withPayload<{ personas: VaqPersona[] }>());
export const LoadVaqPersonasFail = createAction('[Vaq Personas] Load Fail', withPayload<{ error: unknown }>());
/** The persona that the screens show: the user's own, or that of an employee whom a manager opened. */
export const SelectVaqPersona = createAction('[Vaq Personas] Select', withPayload<{ persona: VaqPersona | null }>());

interface VaqPersonasState extends Table<VaqPersona> {
  selectedPersona: VaqPersona | null;
  loaded: boolean;
  error: unknown;
}

export const vaqPersonasReducer = createReducer<VaqPersonasState>(
  { ...emptyTable(), selectedPersona: null, loaded: false, error: null },
  on(LoadVaqComponentCompanies, state => ({ ...state, loaded: false, error: null })),
  on(VaqPersonasLoaded, (state, { payload }) =>
    upsert({ ...state, ...emptyTable<VaqPersona>(), loaded: true, error: null }, payload.personas, ({ id }) => id),
  ),
  on(LoadVaqPersonasFail, (state, { payload: { error } }) => ({ ...state, error })),
  on(SelectVaqPersona, (state, { payload }) => ({ ...state, selectedPersona: payload.persona })),
);

const selectVaqPersonasState = createSelector(selectVaqState, state => state.personas);
export const selectVaqPersonaEntities = createSelector(selectVaqPersonasState, ({ entities }) => entities);
const selectVaqPersonas = createSelector(selectVaqPersonasState, table => rowsOf(table));
export const selectSelectedVaqPersona = createSelector(selectVaqPersonasState, state => state.selectedPersona);
export const selectSelectedVaqPersonaId = createSelector(selectSelectedVaqPersona, persona => persona?.id);

/**
 * Set if the companies or the personas failed to load. Screens that need them show this error and load the companies
 * again on retry.
 */
export const selectVaqContextError = createSelector(
  selectVaqComponentCompaniesState,
  selectVaqPersonasState,
  (companies, personas) => companies.error ?? personas.error,
);

/** The user's persona in the current company of an area. A single one needs no company. */
const selectCurrentVaqPersona = (product: VaqProduct) =>
  createSelector(selectVaqPersonas, selectCurrentVaqCompanyId(product), (personas, coId) =>
    personas.find(
      ({ componentCompany, employee }) =>
        (componentCompany?.coId ?? employee?.coId ?? (personas.length === 1 ? coId : null)) === coId,
    ),
  );

export const selectCurrentToaPersona = selectCurrentVaqPersona('toa');
export const getCurrentTaPersona = selectCurrentVaqPersona('ta');
export const selectCurrentSchedPersona = selectCurrentVaqPersona('sched');
/** Not a temporary failure, so nothing is requested again. */
const NO_PERSONA = new HttpErrorResponse({ status: 404, statusText: 'The user has no persona' });

/** For the user's own time. Also set if they have no persona there: nothing would ever load. */
export const selectVaqOwnTimeError = createSelector(
  selectVaqContextError,
  selectVaqPersonasState,
  selectVaqComponentCompaniesState,
  getCurrentTaPersona,
  (error, { loaded }, { companies, currentTaCompanyId }, persona) => {
    const mustChoose = !currentTaCompanyId && !!companies?.ta.length;
    return error ?? (loaded && !persona && !mustChoose ? NO_PERSONA : null);
  },
);
export const selectCurrentTaPersonaId = createSelector(getCurrentTaPersona, persona => persona?.id);
export const selectCurrentSchedPersonaId = createSelector(selectCurrentSchedPersona, persona => persona?.id);
