/*
 * Defines the NgRx actions that connect the components, effects and state of the pay model. Each
 * request to the server has three of them: one that starts it, one that carries the response and
 * one that carries the error. The remaining actions report what the user does, such as swapping a
 * tax form or opening a dialog. Effects and reducers tell actions apart by the type text alone, so
 * each text must be unique.
 */
import type { LocalizedString } from '@frame/contracts';
import { createAction, props } from '@ngrx/store';
import type {
  AddressTaxes,
  CalculatedPayStatement,
  FilingStatus,
  LastRegularPaySetting,
  LocalTax,
  ModelChoices,
  ModelledPayStatement,
  StateTaxInfoSetup,
} from '../model-my-pay-api';

/**
 * Shared by the loads that need nothing but the state.
 */
const ofState = props<{ stateAbbreviation: string }>();
/**
 * The error is `unknown` because anything can be thrown; handlers have to check its shape before
 * they use it.
 */
const failure = props<{ error: unknown }>();

/** Clears the model and starts again, for another company if `companyId` names one. */
export const ReloadModelMyPayDetail = createAction('[Model My Pay] Reload Detail', (companyId?: string) => ({
  companyId,
}));
/**
 * Together with `ReloadModelMyPayDetail` this ends the requests made through `injectModelLoadOn`
 * and `injectModelSettle`, so a late response can't fill a model that is gone.
 */
export const ModelMyPayClosed = createAction('[Model My Pay] Closed');

export const LoadModel = createAction('[Model My Pay] Load', props<{ companyId: string }>());
/**
 * `setting` may be null even though the load succeeded, so readers must handle a model without a
 * last regular pay. The choices are there in either case.
 */
export const LoadModelSuccess = createAction(
  '[Model My Pay] Load Success',
  props<{ setting: LastRegularPaySetting | null; choices: ModelChoices }>(),
);
export const LoadModelFail = createAction('[Model My Pay] Load Fail', failure);

export const SetValidateFederalForm = createAction(
  '[Model My Pay] Set Validate Federal Form',
  props<{ validate: boolean }>(),
);
/**
 * The state taxes component sends false after the user swaps the form or changes the federal
 * choice, so that the new fields don't start out with old validation.
 */
export const SetValidateStateForm = createAction(
  '[Model My Pay] Set Validate State Form',
  props<{ validate: boolean }>(),
);
export const ToggleFederalTaxForm = createAction('[Model My Pay] Toggle Federal Tax Form');
export const TaxFormSwapped = createAction('[Model My Pay] Tax Form Swapped');

export const CalculatePayStatement = createAction(
  '[Model My Pay] Calculate',
  props<{ payStatement: ModelledPayStatement }>(),
);
export const CalculatePayStatementSuccess = createAction(
  '[Model My Pay] Calculate Success',
  props<{ calculated: CalculatedPayStatement }>(),
);
export const CalculatePayStatementFail = createAction('[Model My Pay] Calculate Fail', failure);

export const LoadStateTaxInputs = createAction('[Model My Pay] Load State Tax Inputs', ofState);
/**
 * The response doesn't name its state. Whoever handles the request has to make sure that an answer
 * for an earlier state doesn't arrive after that for the current one.
 */
export const LoadStateTaxInputsSuccess = createAction(
  '[Model My Pay] Load State Tax Inputs Success',
  props<{ setup: StateTaxInfoSetup }>(),
);
export const LoadStateTaxInputsFail = createAction('[Model My Pay] Load State Tax Inputs Fail', failure);
export const LoadStateFilingStatuses = createAction('[Model My Pay] Load State Filing Statuses', ofState);
export const LoadStateFilingStatusesSuccess = createAction(
  '[Model My Pay] Load State Filing Statuses Success',
  props<{ statuses: FilingStatus[] }>(),
);
export const LoadStateFilingStatusesFail = createAction('[Model My Pay] Load State Filing Statuses Fail', failure);
export const LoadCounties = createAction('[Model My Pay] Load Counties With Local Taxes', ofState);
export const LoadCountiesSuccess = createAction(
  '[Model My Pay] Load Counties With Local Taxes Success',
  props<{ counties: string[] }>(),
);
export const LoadCountiesFail = createAction('[Model My Pay] Load Counties With Local Taxes Fail', failure);

/**
 * Starts the dialog in `LocalTaxEffects`. It is followed by `OpenLocalTaxEditor` if an address was
 * chosen, and by nothing if not.
 */
export const OpenWorkAddressSearch = createAction(
  '[Model My Pay] Open Work Address Search',
  props<{ localizedString: LocalizedString; stateAbbreviation: string }>(),
);
/**
 * Sent for each text the user searches for, and again with the same text on a refresh.
 */
export const SearchAddresses = createAction(
  '[Model My Pay] Search Addresses',
  props<{ stateAbbreviation: string; search: string }>(),
);
export const SearchAddressesSuccess = createAction(
  '[Model My Pay] Search Addresses Success',
  props<{ addresses: string[] }>(),
);
export const SearchAddressesFail = createAction('[Model My Pay] Search Addresses Fail', failure);

export const OpenLocalTaxEditor = createAction(
  '[Model My Pay] Open Local Tax Editor',
  props<{ selectedState: string; selectedAddress: string }>(),
);
/**
 * Carries no result: it says only that the editor is done, not whether anything was changed.
 */
export const LocalTaxEditorClosed = createAction('[Model My Pay] Local Tax Editor Closed');
export const LoadAddressTaxes = createAction('[Model My Pay] Load Address Taxes', props<{ address: string }>());
export const LoadAddressTaxesSuccess = createAction(
  '[Model My Pay] Load Address Taxes Success',
  props<{ taxes: AddressTaxes }>(),
);
export const LoadAddressTaxesFail = createAction('[Model My Pay] Load Address Taxes Fail', failure);
/**
 * The address and its taxes travel in one action, so the state never pairs a new address with the
 * taxes of the old one. A null address is allowed.
 */
export const SetLocalTaxes = createAction(
  '[Model My Pay] Set Local Taxes',
  props<{ workAddress: string | null; localTaxes: LocalTax[] }>(),
);

/**
 * Only creates the action with the usual placeholder text; the caller still has to dispatch it.
 */
export const searchWorkAddressIn = (stateAbbreviation: string) =>
  OpenWorkAddressSearch({
    localizedString: { translationKey: 'mobile.pay.modelMyPay.typeWorkAddress' },
    stateAbbreviation,
  });
