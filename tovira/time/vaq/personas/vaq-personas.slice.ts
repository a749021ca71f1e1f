import { HttpErrorResponse } from '@angular/common/http';
import { withPayload } from '@frame/contracts';
import { createAction, createReducer, createSelector, on } from '@ngrx/store';
import { emptyTable, rowsOf, upsert, type Table } from '@tovira/core/state/table';
import { selectVaqState } from '../../store/time.selectors';
import {
  LoadVaqComponentCompanies,
  currentCompanyIdOf,
  selectCurrentVaqCompanyId,
  selectVaqComponentCompaniesState,
} from '../companies/vaq-component-companies.slice';
import type { VaqPersona } from '../vaq-api';
import type { VaqProduct } from '../vaq-values';

/** The signed-in user's personas, which load with the companies. */
export const VaqPersonasLoaded = createAction('[Vaq Personas] Loaded', withPayload<{ personas: VaqPersona[] }>());
export const LoadVaqPersonasFail = createAction('[Vaq Personas] Load Fail', withPayload<{ error: unknown }>());
/** That of an employee whose timesheet a manager opened. */
export const VaqEmployeePersonaLoaded = createAction(
  '[Vaq Personas] Employee Persona Loaded',
  withPayload<{ persona: VaqPersona }>(),
);
/** The persona that the screens show: the user's own, or that of an employee whom a manager opened. */
export const SelectVaqPersona = createAction('[Vaq Personas] Select', withPayload<{ persona: VaqPersona | null }>());

interface VaqPersonasState extends Table<VaqPersona> {
  selectedPersona: VaqPersona | null;
  /** The companies of the personas that were opened, by persona id. A manager may lead employees of several companies. */
  companyIds: Record<string, string | undefined>;
  loaded: boolean;
  error: unknown;
}

const companyIdOf = ({ componentCompany, employee }: VaqPersona) => componentCompany?.coId ?? employee?.coId;

export const vaqPersonasReducer = createReducer<VaqPersonasState>(
  { ...emptyTable(), selectedPersona: null, companyIds: {}, loaded: false, error: null },
  on(LoadVaqComponentCompanies, state => ({ ...state, loaded: false, error: null })),
  on(VaqPersonasLoaded, (state, { payload }) =>
    upsert({ ...state, ...emptyTable<VaqPersona>(), loaded: true, error: null }, payload.personas, ({ id }) => id),
  ),
  on(LoadVaqPersonasFail, (state, { payload: { error } }) => ({ ...state, error })),
  on(SelectVaqPersona, (state, { payload }) => ({ ...state, selectedPersona: payload.persona })),
  on(SelectVaqPersona, VaqEmployeePersonaLoaded, (state, { payload: { persona } }) => ({
    ...state,
    companyIds: persona ? { ...state.companyIds, [persona.id]: companyIdOf(persona) } : state.companyIds,
  })),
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

/**
 * The company of the persona that a request is for, otherwise the current one. Managers of several companies may open an
 * employee's time off before they have chosen one.
 */
export const selectCompanyOfVaqRequest = (product: VaqProduct, personaId = '') =>
  createSelector(
    selectVaqPersonasState,
    selectCurrentVaqCompanyId(product),
    ({ companyIds, selectedPersona }, current) =>
      companyIds[personaId] ?? current ?? (product === 'toa' && selectedPersona && companyIdOf(selectedPersona)),
  );

/** The user's persona in the current company of an area. A single one needs no company. */
const selectCurrentVaqPersona = (product: VaqProduct) =>
  createSelector(selectVaqPersonas, selectCurrentVaqCompanyId(product), (personas, coId) =>
    personas.find(persona => (companyIdOf(persona) ?? (personas.length === 1 ? coId : null)) === coId),
  );

export const selectCurrentToaPersona = selectCurrentVaqPersona('toa');
export const getCurrentTaPersona = selectCurrentVaqPersona('ta');
export const selectCurrentSchedPersona = selectCurrentVaqPersona('sched');
/** Not a temporary failure, so nothing is requested again. */
const NO_PERSONA = new HttpErrorResponse({
  status: 403,
  statusText: 'The user has no persona',
  error: { translationKey: 'error.timesheet.noConfigGroup' },
});

/** Set if the user has no persona in an area: nothing of their own would ever load. */
export const selectVaqPersonaMissing = (product: VaqProduct) =>
  createSelector(
    selectVaqPersonasState,
    selectVaqComponentCompaniesState,
    selectCurrentVaqPersona(product),
    ({ loaded }, state, persona) => {
      const mustChoose = !currentCompanyIdOf(state, product) && !!state.companies?.[product].length;
      return loaded && state.companies && !persona && !mustChoose ? NO_PERSONA : null;
    },
  );

/** For the user's own time. */
export const selectVaqOwnTimeError = createSelector(
  selectVaqContextError,
  selectVaqPersonaMissing('ta'),
  (error, missing) => error ?? missing,
);
export const selectCurrentTaPersonaId = createSelector(getCurrentTaPersona, persona => persona?.id);
export const selectCurrentSchedPersonaId = createSelector(selectCurrentSchedPersona, persona => persona?.id);
