import { createReducer, on } from '@ngrx/store';
import { failed, loaded, loading, notLoaded, type Loadable } from '@tovira/core/state/loadable';
import type { AccountTypeOption, DirectDepositCompany } from './direct-deposit-api';
import * as Deposits from './direct-deposit.actions';

export interface DirectDepositsState {
  companies: Loadable<DirectDepositCompany[]>;
  accountTypes: AccountTypeOption[];
  saving: boolean;
}

export const directDepositsReducer = createReducer<DirectDepositsState>(
  { companies: notLoaded([]), accountTypes: [], saving: false },
  on(Deposits.LoadDirectDeposits, state => ({ ...state, companies: loading(state.companies) })),
  on(Deposits.LoadDirectDepositsSuccess, (state, { companies, accountTypes }) => ({
    ...state,
    companies: loaded(companies),
    accountTypes,
  })),
  on(Deposits.LoadDirectDepositsFail, (state, { error }) => ({ ...state, companies: failed(state.companies, error) })),
  on(...Deposits.CHANGES, state => ({ ...state, saving: true })),
  on(Deposits.DirectDepositChangeSuccess, (state, { companies }) => ({
    ...state,
    companies: companies ? loaded(companies) : state.companies,
    saving: false,
  })),
  on(Deposits.DirectDepositChangeFail, state => ({ ...state, saving: false })),
);
