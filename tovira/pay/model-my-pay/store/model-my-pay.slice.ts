/*
 * Keeps the state behind modelling a pay statement: the last regular pay, the choices, the latest
 * calculation and the local taxes. The reducer answers each action with a new state object, and
 * the extra selectors derive from it what is needed elsewhere. The main load is tracked by two
 * flags, while parts with a request of their own are Loadables that pass through loading, loaded
 * or failed. The calculation starts from what was paid and goes back to it when the state or the
 * form changes.
 */
import { failed, isAwaited, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { createFeature, createReducer, createSelector, on } from '@ngrx/store';
import type {
  AddressTaxes,
  CalculatedPayStatement,
  FilingStatus,
  LastRegularPaySetting,
  LocalTax,
  ModelChoices,
  StateTaxInfoSetup,
} from '../model-my-pay-api';
import * as Model from './model-my-pay.actions';

/** By group, then by kind of tax, the codes that may be chosen. */
export type LocalTaxCodeMap = Record<string, Record<string, { code: string; translationKey: string }[]>>;

interface ModelMyPayState {
  /**
   * Survives LoadModel, which resets the rest. A reload replaces it only if the action brings a
   * companyId, and closing sets it back to null.
   */
  chosenCompanyId: string | null;
  /**
   * Null before the first load, false from LoadModel on, true after success. A failed load leaves
   * it false, so only `error` tells failing from still loading.
   */
  loaded: boolean | null;
  /**
   * Concerns the main load alone; the other requests keep their errors in their own Loadable.
   */
  error: boolean | null;
  /**
   * Can be null even after a successful load. Then the paid statement and the work address become
   * null and the local taxes an empty list.
   */
  lastRegularPaySetting: LastRegularPaySetting | null;
  choices: ModelChoices;
  /** Until the first calculation its value is what was really paid. */
  calculation: Loadable<CalculatedPayStatement | null>;
  validateW4FederalForm: boolean;
  validateStateForm: boolean;
  tryNewFederalForm: boolean;
  /**
   * Each request starts from the initial null instead of the current value, so one state's setup
   * isn't carried over to the next.
   */
  stateTaxInfoSetup: Loadable<StateTaxInfoSetup | null>;
  stateFilingStatuses: Loadable<FilingStatus[]>;
  counties: Loadable<string[]>;
  /**
   * Filled from the last regular pay, then replaced together with localTaxes by SetLocalTaxes, so
   * that address and taxes stay a pair.
   */
  workAddress: string | null;
  localTaxes: LocalTax[];
  isEditOpen: boolean;
  addresses: Loadable<string[]>;
  /**
   * Emptied when the editor opens, not when it closes.
   */
  addressTaxes: Loadable<AddressTaxes | null>;
}

const initial: ModelMyPayState = {
  chosenCompanyId: null,
  loaded: null,
  error: null,
  lastRegularPaySetting: null,
  choices: { taxCategories: [], federalFilingStatuses: [], federal2020FilingStatuses: [], states: [] },
  calculation: notLoaded(null),
  validateW4FederalForm: false,
  validateStateForm: false,
  tryNewFederalForm: false,
  stateTaxInfoSetup: notLoaded(null),
  stateFilingStatuses: notLoaded([]),
  counties: notLoaded([]),
  workAddress: null,
  localTaxes: [],
  isEditOpen: false,
  addresses: notLoaded([]),
  addressTaxes: notLoaded(null),
};

/**
 * LoadStateTaxInputs has two handlers, and NgRx runs both in the order written: the first restarts
 * the setup, the second puts the calculation back to the paid statement. TaxFormSwapped runs only
 * the second and so keeps the setup. CalculatePayStatement passes the current calculation to
 * `loading`, unlike the lookups, which pass their initial value.
 */
export const ModelMyPayStore = createFeature({
  name: 'modelMyPay',
  reducer: createReducer(
    initial,
    on(Model.ModelMyPayClosed, () => initial),
    on(Model.ReloadModelMyPayDetail, (state, { companyId }) => ({
      ...initial,
      chosenCompanyId: companyId ?? state.chosenCompanyId,
    })),
    on(Model.LoadModel, ({ chosenCompanyId }) => ({ ...initial, chosenCompanyId, loaded: false, error: false })),
    on(Model.LoadModelSuccess, (state, { setting, choices }) => ({
      ...state,
      loaded: true,
      choices,
      lastRegularPaySetting: setting,
      calculation: notLoaded(setting?.paid ?? null),
      workAddress: setting?.workAddress ?? null,
      localTaxes: setting?.payStatement.localTaxes ?? [],
    })),
    on(Model.LoadModelFail, state => ({ ...state, error: true })),
    on(Model.SetValidateFederalForm, (state, { validate }) => ({ ...state, validateW4FederalForm: validate })),
    on(Model.SetValidateStateForm, (state, { validate }) => ({ ...state, validateStateForm: validate })),
    on(Model.ToggleFederalTaxForm, state => ({ ...state, tryNewFederalForm: !state.tryNewFederalForm })),
    on(Model.CalculatePayStatement, state => ({ ...state, calculation: loading(state.calculation) })),
    on(Model.CalculatePayStatementSuccess, (state, { calculated }) => ({ ...state, calculation: loaded(calculated) })),
    on(Model.CalculatePayStatementFail, (state, { error }) => ({
      ...state,
      calculation: failed(state.calculation, error),
    })),
    on(Model.LoadStateTaxInputs, state => ({
      ...state,
      stateTaxInfoSetup: loading(initial.stateTaxInfoSetup),
    })),
    on(Model.LoadStateTaxInputs, Model.TaxFormSwapped, state => ({
      ...state,
      // The old result doesn't hold for another state or form.
      calculation: notLoaded(state.lastRegularPaySetting?.paid ?? null),
    })),
    on(Model.LoadStateTaxInputsSuccess, (state, { setup }) => ({ ...state, stateTaxInfoSetup: loaded(setup) })),
    on(Model.LoadStateTaxInputsFail, (state, { error }) => ({
      ...state,
      stateTaxInfoSetup: failed(state.stateTaxInfoSetup, error),
    })),
    on(Model.LoadStateFilingStatuses, state => ({
      ...state,
      stateFilingStatuses: loading(initial.stateFilingStatuses),
    })),
    on(Model.LoadStateFilingStatusesSuccess, (state, { statuses }) => ({
      ...state,
      stateFilingStatuses: loaded(statuses),
    })),
    on(Model.LoadStateFilingStatusesFail, (state, { error }) => ({
      ...state,
      stateFilingStatuses: failed(state.stateFilingStatuses, error),
    })),
    on(Model.LoadCounties, state => ({ ...state, counties: loading(initial.counties) })),
    on(Model.LoadCountiesSuccess, (state, { counties }) => ({ ...state, counties: loaded(counties) })),
    on(Model.LoadCountiesFail, (state, { error }) => ({ ...state, counties: failed(state.counties, error) })),
    on(Model.SearchAddresses, state => ({ ...state, addresses: loading(initial.addresses) })),
    on(Model.SearchAddressesSuccess, (state, { addresses }) => ({ ...state, addresses: loaded(addresses) })),
    on(Model.SearchAddressesFail, (state, { error }) => ({ ...state, addresses: failed(state.addresses, error) })),
    on(Model.OpenLocalTaxEditor, state => ({ ...state, isEditOpen: true, addressTaxes: initial.addressTaxes })),
    on(Model.LocalTaxEditorClosed, state => ({ ...state, isEditOpen: false })),
    on(Model.LoadAddressTaxes, state => ({ ...state, addressTaxes: loading(initial.addressTaxes) })),
    on(Model.LoadAddressTaxesSuccess, (state, { taxes }) => ({ ...state, addressTaxes: loaded(taxes) })),
    on(Model.LoadAddressTaxesFail, (state, { error }) => ({
      ...state,
      addressTaxes: failed(state.addressTaxes, error),
    })),
    on(Model.SetLocalTaxes, (state, { workAddress, localTaxes }) => ({ ...state, workAddress, localTaxes })),
  ),
  // Counties count toward the failure selector but not toward the loading one. The code map is
  // memoized: it is built again only when addressTaxes changes, so its readers get the same object
  // in between.
  extraSelectors: ({
    selectChoices,
    selectCalculation,
    selectStateTaxInfoSetup,
    selectStateFilingStatuses,
    selectCounties,
    selectAddressTaxes,
  }) => ({
    selectFederal2020FilingStatuses: createSelector(selectChoices, choices => choices.federal2020FilingStatuses),
    selectCalculatedPayStatement: createSelector(selectCalculation, ({ value }) => value),
    selectStateTaxInputsLoading: createSelector(selectStateTaxInfoSetup, selectStateFilingStatuses, (...loads) =>
      loads.some(isAwaited),
    ),
    selectStateLoadFailed: createSelector(
      selectStateTaxInfoSetup,
      selectStateFilingStatuses,
      selectCounties,
      (...loads) => loads.some(({ error }) => !!error),
    ),
    selectSelectedAddressLocalTaxCodes: createSelector(selectAddressTaxes, ({ value }) => codeMapOf(value)),
  }),
});

/**
 * Sorts an address's taxes by group and typeDescription, leaving out those the employer pays. If
 * group A offers T1 and T2 of type City and an employer tax T3 of type School, the result is A
 * with City holding T1 and T2, and no School. Null taxes give an empty map.
 */
function codeMapOf(taxes: AddressTaxes | null): LocalTaxCodeMap {
  const map: LocalTaxCodeMap = {};
  for (const [group, offered] of Object.entries(taxes?.groups ?? {})) {
    // Filtering comes before any key is made, so a group with nothing but employer taxes doesn't
    // appear in the map.
    for (const { taxCode, description, typeDescription } of offered.filter(tax => !tax.isEmployerTax)) {
      // The first tax of a group or type creates its entry; later ones are appended, which keeps
      // the order of the answer.
      ((map[group] ??= {})[typeDescription] ??= []).push({ code: taxCode, translationKey: description });
    }
  }
  return map;
}
