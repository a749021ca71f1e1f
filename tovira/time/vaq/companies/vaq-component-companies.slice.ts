/*
 * Keeps the user's companies for each area together with the id of the current one. A load
 * replaces the lists and checks each earlier choice against them, while a selection changes the id
 * of one area only. The selectors combine list and id, so the company itself isn't stored twice.
 */
import { withOptionalPayload, withPayload } from '@frame/contracts';
import { createAction, createReducer, createSelector, on } from '@ngrx/store';
import { selectVaqState } from '../../store/time.selectors';
import type { VaqComponentCompany, VaqProductComponentCompanies } from '../vaq-api';
import type { VaqProduct } from '../vaq-values';

/**
 * Loads the user's companies and their personas. If the area has several companies, the user has to choose one.
 */
export const LoadVaqComponentCompanies = createAction(
  '[Vaq Component Companies] Load',
  withOptionalPayload<{ sourceProduct?: VaqProduct }>(),
);
/**
 * `sourceProduct` is the area whose page asked for the load. The reducer ignores it; the effects
 * use it to decide whether to open the selector.
 */
export const LoadVaqComponentCompaniesSuccess = createAction(
  '[Vaq Component Companies] Load Success',
  withPayload<{ vaqProductComponentCompanies: VaqProductComponentCompanies; sourceProduct: VaqProduct | null }>(),
);
/**
 * The same action creator under a second name, not a second action: listeners to either name
 * receive the same dispatch.
 */
export { LoadVaqComponentCompaniesSuccess as VaqComponentCompaniesReady };
export const LoadVaqComponentCompaniesFail = createAction(
  '[Vaq Component Companies] Load Fail',
  withPayload<{ error: unknown }>(),
);
export const ShowVaqCompanySelector = createAction(
  '[Vaq Component Companies] Show Company Selector',
  withPayload<{ product: VaqProduct }>(),
);
export const VaqCompanySelected = createAction(
  '[Vaq Component Companies] Company Selected',
  withPayload<{ product: VaqProduct; coId: string }>(),
);

interface VaqComponentCompaniesState {
  /**
   * Null until the first successful load. A failed reload keeps the lists from before.
   */
  companies: VaqProductComponentCompanies | null;
  /**
   * The current ids can be set while `companies` is still null, so don't take an id as a sign that
   * the lists are there.
   */
  currentToaCompanyId: string | null;
  currentTaCompanyId: string | null;
  currentSchedCompanyId: string | null;
  /**
   * Cleared when a load starts and when it succeeds.
   */
  error: unknown;
}

/**
 * The one place that links an area to its field. The reducer writes and `currentCompanyIdOf` reads
 * through it, so both use the same field.
 */
const CURRENT_ID = { toa: 'currentToaCompanyId', ta: 'currentTaCompanyId', sched: 'currentSchedCompanyId' } as const;

export const currentCompanyIdOf = (state: VaqComponentCompaniesState, product: VaqProduct) =>
  state[CURRENT_ID[product]];

/** The earlier choice if the user still has that company. A single company is chosen automatically. */
function currentOf(companies: VaqComponentCompany[], chosen: string | null): string | null {
  // Wins over the earlier choice, which may be a company that the user no longer has.
  if (companies.length === 1) return companies[0].coId;
  // With companies A and C, an earlier choice of C stays, but B becomes null. An empty list gives
  // null too.
  return companies.some(({ coId }) => coId === chosen) ? chosen : null;
}

/**
 * Success sets all fields instead of spreading the old state, so a new field needs a value there
 * as well.
 */
export const vaqComponentCompaniesReducer = createReducer<VaqComponentCompaniesState>(
  { companies: null, currentToaCompanyId: null, currentTaCompanyId: null, currentSchedCompanyId: null, error: null },
  on(LoadVaqComponentCompanies, state => ({ ...state, error: null })),
  on(LoadVaqComponentCompaniesSuccess, (state, { payload: { vaqProductComponentCompanies: companies } }) => ({
    companies,
    currentToaCompanyId: currentOf(companies.toa, state.currentToaCompanyId),
    currentTaCompanyId: currentOf(companies.ta, state.currentTaCompanyId),
    currentSchedCompanyId: currentOf(companies.sched, state.currentSchedCompanyId),
    error: null,
  })),
  on(LoadVaqComponentCompaniesFail, (state, { payload: { error } }) => ({ ...state, error })),
  on(VaqCompanySelected, (state, { payload }) => ({ ...state, [CURRENT_ID[payload.product]]: payload.coId })),
);

export const selectVaqComponentCompaniesState = createSelector(selectVaqState, state => state.componentCompanies);

/** Undefined until they are loaded. */
const selectVaqComponentCompanies = (product: VaqProduct) =>
  createSelector(selectVaqComponentCompaniesState, ({ companies }) => companies?.[product]);
/**
 * Each call builds a selector with its own memory. Create it once, as the constants below do, and
 * not on every read.
 */
export const selectCurrentVaqCompanyId = (product: VaqProduct) =>
  createSelector(selectVaqComponentCompaniesState, state => currentCompanyIdOf(state, product));
/**
 * Undefined until the companies are loaded, and also when the current id is null or isn't in the
 * list.
 */
export const selectCurrentVaqCompany = (product: VaqProduct) =>
  createSelector(selectVaqComponentCompanies(product), selectCurrentVaqCompanyId(product), (companies, current) =>
    companies?.find(({ coId }) => coId === current),
  );

export const selectTaComponentCompanies = selectVaqComponentCompanies('ta');
export const selectSchedComponentCompanies = selectVaqComponentCompanies('sched');
/** The company of the user's time off. @public */
export const selectCurrentToaCompanyId = selectCurrentVaqCompanyId('toa');
export const selectCurrentTaCompanyId = selectCurrentVaqCompanyId('ta');
export const selectCurrentSchedCompanyId = selectCurrentVaqCompanyId('sched');
/** The ids of all companies where the user has timesheets. @public */
export const selectTaCompanyIds = createSelector(
  selectTaComponentCompanies,
  companies => companies?.map(({ coId }) => coId) ?? [],
);
