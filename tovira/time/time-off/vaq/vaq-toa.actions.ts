/*
 * Defines the NgRx actions through which the time-off pages, their effects and the store talk to
 * each other. Most loads come as a triple: the request, a success with the data and a failure with
 * the error. Payloads about one employee's time off mostly carry `personaId`, which lets effects
 * run loads for several personas side by side. Writes work differently: their outcome carries the
 * whole original action as `write`, so a sender can recognise the answer to its own write.
 */
import { withPayload } from '@frame/contracts';
import { createAction, type Action } from '@ngrx/store';
import type { VaqTeam } from '../../vaq/vaq-api';
import type * as Api from './vaq-toa-api';

/**
 * Mixed into payloads that concern one persona. Effects group by this id, so a newer load replaces
 * only a running one of the same persona.
 */
interface OfPersona {
  personaId: string;
}
interface Failure {
  error: unknown;
}
/**
 * `write` is the action that started the write, not its payload, so its type and all its values
 * are available when the outcome arrives.
 */
interface Answer {
  write: Action;
}
interface Days {
  startDate: string;
  endDate: string;
}
/** The first page is 1. */
export interface Page {
  page: number;
  per_page: number;
}

/**
 * Without `employee` the page shows the user's own time off; with it, the persona of that employee
 * is requested and selected.
 */
export const VaqTimeOffPageOpened = createAction(
  '[Vaq Time Off Page] Opened',
  withPayload<{ employee?: { eeid: string; coid: string } }>(),
);
/**
 * Has no payload at all. Effects that listen to both page actions test `'payload' in action`
 * before they read `employee`.
 */
export const VaqTeamTimeOffPageOpened = createAction('[Vaq Time Off Page] Team Page Opened');
export const LoadVaqEmployeePersonaFail = createAction(
  '[Vaq Time Off Page] Load Employee Persona Fail',
  withPayload<Failure>(),
);
/**
 * Asks for everything that a write can change: `refresh$` turns it into loads of requests,
 * balances and transactions for this persona.
 */
export const RefreshVaqPersonaTimeOff = createAction('[Vaq Time Off Page] Refresh', withPayload<OfPersona>());

export const LoadVaqCompanyDisplayPreferences = createAction('[Vaq Display Preferences] Load');
export const LoadVaqCompanyDisplayPreferencesSuccess = createAction(
  '[Vaq Display Preferences] Load Success',
  withPayload<{ displayPreferences: Api.VaqDisplayPreferences }>(),
);
export const LoadVaqCompanyDisplayPreferencesFail = createAction(
  '[Vaq Display Preferences] Load Fail',
  withPayload<Failure>(),
);

/**
 * The answers to this load don't repeat the `personaId`, unlike those for balances and requests.
 */
export const LoadVaqPolicies = createAction('[Vaq Policies] Load', withPayload<OfPersona>());
export const LoadVaqPoliciesSuccess = createAction(
  '[Vaq Policies] Load Success',
  withPayload<{ policies: Api.VaqPolicy[] }>(),
);
export const LoadVaqPoliciesFail = createAction('[Vaq Policies] Load Fail', withPayload<Failure>());

export const LoadVaqPersonaBalances = createAction('[Vaq Balances] Load', withPayload<OfPersona>());
/**
 * `asOfDate` is the day for which the balances were requested, taken when the load started and not
 * when the answer came.
 */
export const LoadVaqPersonaBalancesSuccess = createAction(
  '[Vaq Balances] Load Success',
  withPayload<OfPersona & { asOfDate: string; balances: Api.VaqPersonaBalance[] }>(),
);
export const LoadVaqPersonaBalancesFail = createAction('[Vaq Balances] Load Fail', withPayload<OfPersona & Failure>());
export const SetVaqBalancesFilter = createAction(
  '[Vaq Balances] Set Filter',
  withPayload<OfPersona & { filter: { policyIds?: string[] } }>(),
);

export const LoadVaqRequests = createAction('[Vaq Requests] Load', withPayload<OfPersona & Page>());
/**
 * Repeats the page of the load, so the items can be told apart as a first page or a continuation.
 */
export const LoadVaqRequestsSuccess = createAction(
  '[Vaq Requests] Load Success',
  withPayload<OfPersona & Page & { items: Api.VaqRequest[] }>(),
);
export const LoadVaqRequestsFail = createAction('[Vaq Requests] Load Fail', withPayload<OfPersona & Failure>());
/**
 * `employeeName` isn't sent to the server; it becomes the header of the success toast.
 */
export const SubmitVaqTimeOffRequest = createAction(
  '[Vaq Requests] Submit',
  withPayload<{ request: Api.VaqTimeOffRequest; employeeName?: string }>(),
);
export const SubmitVaqTimeOffRequestSuccess = createAction('[Vaq Requests] Submit Success', withPayload<Answer>());
export const SubmitVaqTimeOffRequestFail = createAction('[Vaq Requests] Submit Fail', withPayload<Answer & Failure>());

/**
 * Loads the user's own time codes for a range of days. `LoadVaqEmployeeTimeCodes` does so for
 * another persona, and both are answered by the same success and failure.
 */
export const LoadVaqTimeCodes = createAction('[Vaq Time Codes] Load', withPayload<Days>());
export const LoadVaqTimeCodesSuccess = createAction(
  '[Vaq Time Codes] Load Success',
  withPayload<{ timeCodesByPolicyId: Api.VaqPolicyTimeCodes[] }>(),
);
export const LoadVaqTimeCodesFail = createAction('[Vaq Time Codes] Load Fail', withPayload<Failure>());
export const LoadVaqEmployeeTimeCodes = createAction(
  '[Vaq Time Codes] Load for Employee',
  withPayload<OfPersona & Days>(),
);

export const LoadVaqTeamTimeOff = createAction('[Vaq Team Time Off] Load', withPayload<OfPersona & Page>());
export const LoadVaqTeamTimeOffSuccess = createAction(
  '[Vaq Team Time Off] Load Success',
  withPayload<OfPersona & Page & { items: Api.VaqTeamTimeOff[] }>(),
);
export const LoadVaqTeamTimeOffFail = createAction('[Vaq Team Time Off] Load Fail', withPayload<OfPersona & Failure>());

/**
 * Carries neither a persona nor a filter: the effect reads teams and sort field from the store, so
 * the filter has to be stored before this is dispatched.
 */
export const LoadVaqTeamRequests = createAction('[Vaq Team Requests] Load', withPayload<Page>());
export const LoadVaqTeamRequestsSuccess = createAction(
  '[Vaq Team Requests] Load Success',
  withPayload<Page & Api.VaqApprovalsPage>(),
);
export const LoadVaqTeamRequestsFail = createAction('[Vaq Team Requests] Load Fail', withPayload<Failure>());
/**
 * Partial, so a sender can name just what it changes, as `dropGoneTeams$` does with `teamIds`.
 */
export const SetVaqTeamRequestsFilter = createAction(
  '[Vaq Team Requests] Set Filter',
  withPayload<{ filter: Partial<Api.VaqTeamRequestsFilter> }>(),
);

export const LoadVaqTeams = createAction('[Vaq Teams] Load');
export const LoadVaqTeamsSuccess = createAction('[Vaq Teams] Load Success', withPayload<{ teams: VaqTeam[] }>());
export const LoadVaqTeamsFail = createAction('[Vaq Teams] Load Fail', withPayload<Failure>());
export const RefreshVaqTeams = createAction('[Vaq Teams] Refresh');
export const ClearVaqTeams = createAction('[Vaq Teams] Clear');

export const SetVaqBalanceTransactionsFilter = createAction(
  '[Vaq Balance Transactions] Set Filter',
  withPayload<{ personaId: string; filter: Api.VaqTransactionsFilter }>(),
);
/**
 * Takes its filter along in the payload, whereas the load of team requests reads it from the
 * store.
 */
export const LoadVaqBalanceTransactions = createAction(
  '[Vaq Balance Transactions] Load',
  withPayload<OfPersona & Page & { filter: Api.VaqTransactionsFilter }>(),
);
export const LoadVaqBalanceTransactionsSuccess = createAction(
  '[Vaq Balance Transactions] Load Success',
  withPayload<OfPersona & Page & { balanceTransactions: Api.VaqBalanceTransaction[] }>(),
);
export const LoadVaqBalanceTransactionsFail = createAction(
  '[Vaq Balance Transactions] Load Fail',
  withPayload<OfPersona & Failure>(),
);
/**
 * Names only the persona, so whoever handles it has to supply page and filter.
 */
export const RefreshVaqBalanceTransactions = createAction(
  '[Vaq Balance Transactions] Refresh',
  withPayload<OfPersona>(),
);
export const LoadMoreVaqBalanceTransactions = createAction(
  '[Vaq Balance Transactions] Load More',
  withPayload<OfPersona>(),
);

/**
 * `change.value` has no sign. Taking 8 away is sent as `value: 8` with `recordType:
 * 'SUBTRACTION'`, never as -8.
 */
export const AddVaqManualChange = createAction(
  '[Vaq Manual Balance Change] Add',
  withPayload<OfPersona & { change: Api.VaqManualChange }>(),
);
export const AddVaqManualChangeSuccess = createAction(
  '[Vaq Manual Balance Change] Add Success',
  withPayload<OfPersona & Answer>(),
);
export const UpdateVaqManualChange = createAction(
  '[Vaq Manual Balance Change] Update',
  /** `shown` has the values with which the form opened. */
  withPayload<OfPersona & { id: string; change: Api.VaqManualChange; shown: Api.VaqManualChange }>(),
);
export const UpdateVaqManualChangeSuccess = createAction(
  '[Vaq Manual Balance Change] Update Success',
  withPayload<OfPersona & Answer>(),
);
export const DeleteVaqManualChange = createAction(
  '[Vaq Manual Balance Change] Delete',
  withPayload<OfPersona & { id: string }>(),
);
export const DeleteVaqManualChangeSuccess = createAction(
  '[Vaq Manual Balance Change] Delete Success',
  withPayload<OfPersona & Answer>(),
);
/**
 * Shared by add, update and delete; the type of `write` tells which of them failed.
 */
export const VaqManualChangeFail = createAction(
  '[Vaq Manual Balance Change] Fail',
  withPayload<OfPersona & Answer & Failure>(),
);
