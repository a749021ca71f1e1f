/*
 * Keeps the settings and the information of a company in the store, each with the id of the
 * company it belongs to. Success and failure both replace the whole record, so a value and an
 * error of different loads don't mix. The effects read the two id selectors to decide whether to
 * load or clear, so an id has to be written together with its data.
 */
import { createFeature, createReducer, createSelector, on } from '@ngrx/store';
import * as CompSettingsActions from './comp-settings.actions';

/** `tenantId` is also set after a failed load, otherwise it would be repeated endlessly. */
interface Held<Value> {
  /**
   * Null while nothing has been loaded, and after a clear.
   */
  tenantId: string | null;
  value: Value | null;
  error: unknown;
}

interface CompSettingsState {
  settings: Held<CompSettingsActions.PreLoginCompSettings>;
  companyInfo: Held<unknown> & { loadedOn: number | null };
  /**
   * About the settings alone. Loading the company information doesn't change it.
   */
  isLoading: boolean;
}

const noSettings: CompSettingsState['settings'] = { tenantId: null, value: null, error: null };
const noCompanyInfo: CompSettingsState['companyInfo'] = { tenantId: null, value: null, error: null, loadedOn: null };
/**
 * Also the state after clearCompSettings, which therefore drops the information and resets
 * isLoading.
 */
const initialState: CompSettingsState = { settings: noSettings, companyInfo: noCompanyInfo, isLoading: false };

export const compSettingsFeature = createFeature({
  name: 'compSettings',
  reducer: createReducer(
    initialState,
    on(CompSettingsActions.loadCompSettings, state => ({ ...state, isLoading: true })),
    on(CompSettingsActions.loadCompSettingsSuccess, (state, { payload: { tenantId, value } }) => ({
      ...state,
      settings: { tenantId, value, error: null },
      isLoading: false,
    })),
    on(CompSettingsActions.loadCompSettingsFail, (state, { payload: { tenantId, error } }) => ({
      ...state,
      settings: { tenantId, value: null, error },
      isLoading: false,
    })),
    on(CompSettingsActions.clearCompSettings, () => initialState),
    on(CompSettingsActions.loadUnifiedCompanyInfoSuccess, (state, { payload: { tenantId, response } }) => ({
      ...state,
      companyInfo: { tenantId, value: response, error: null, loadedOn: Date.now() },
    })),
    on(CompSettingsActions.loadUnifiedCompanyInfoFail, (state, { payload: { tenantId, error } }) => ({
      ...state,
      companyInfo: { tenantId, value: null, error, loadedOn: null },
    })),
    on(CompSettingsActions.clearUnifiedCompanyInfo, state => ({ ...state, companyInfo: noCompanyInfo })),
  ),
  // After a failed load, selectHasCompanyInfo is true as well: value is null, but error is set. A
  // sign-out then clears the error and the id, so that the next sign-in loads again.
  extraSelectors: ({ selectSettings, selectCompanyInfo }) => ({
    selectSettingsValue: createSelector(selectSettings, ({ value }) => value),
    selectSettingsTenantId: createSelector(selectSettings, ({ tenantId }) => tenantId),
    selectCompanyInfoValue: createSelector(selectCompanyInfo, ({ value }) => value),
    selectCompanyInfoLoadedOn: createSelector(selectCompanyInfo, ({ loadedOn }) => loadedOn),
    selectCompanyInfoError: createSelector(selectCompanyInfo, ({ error }) => error),
    selectCompanyInfoTenantId: createSelector(selectCompanyInfo, ({ tenantId }) => tenantId),
    selectHasCompanyInfo: createSelector(selectCompanyInfo, ({ value, error }) => Boolean(value || error)),
  }),
});
