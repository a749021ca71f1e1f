/*
 * Holds the employee's direct deposits in the store and derives from them what the screens show.
 * The reducer stores the companies as they were loaded; the selectors then add employers without
 * accounts, split the accounts into active and inactive groups and tell whether there are any.
 * Both groups and the lookup of a single account start from the same completed company list, so
 * they hand out the same account objects.
 */
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { createReducer, createSelector, on } from '@ngrx/store';
import { selectAllCompanies } from '@tovira/core/people';
import { getPayFeatureState } from '../store/pay-state';
import type { AccountTypeOption, DirectDeposit, DirectDepositCompany } from './direct-deposit-api';
import { takesTheRest } from './direct-deposit-rules';
import * as Deposits from './direct-deposit.actions';

interface DirectDepositsState {
  /**
   * The load status belongs to the companies alone. The account types arrive in the same success
   * action and have no status of their own.
   */
  companies: Loadable<DirectDepositCompany[]>;
  accountTypes: AccountTypeOption[];
}

/**
 * Only a successful load replaces the account types. A successful change may come without
 * companies, and then the accounts stay as they are until the next load.
 */
export const directDepositsReducer = createReducer<DirectDepositsState>(
  { companies: notLoaded([]), accountTypes: [] },
  on(Deposits.LoadDirectDeposits, state => ({ ...state, companies: loading(state.companies) })),
  on(Deposits.LoadDirectDepositsSuccess, (state, { companies, accountTypes }) => ({
    ...state,
    companies: loaded(companies),
    accountTypes,
  })),
  on(Deposits.LoadDirectDepositsFail, (state, { error }) => ({ ...state, companies: failed(state.companies, error) })),
  on(Deposits.DirectDepositChangeSuccess, (state, { companies }) => ({
    ...state,
    companies: companies ? loaded(companies) : state.companies,
  })),
);

export interface DirectDepositsByCompany {
  companyId: string;
  companyName: string;
  /**
   * Either the active or the inactive accounts of the company, depending on the selector; the list
   * may be empty.
   */
  directDeposits: DirectDeposit[];
  /** True if no account takes the remaining amount: what is left of the pay (the excess) is paid by check. */
  excessFundsInCheck: boolean;
}

/** A route gives the sequence as text. */
export interface DirectDepositId {
  companyId: string;
  /**
   * Compared as text in getDirectDepositForEmployee, so '3' from a route finds the account with
   * the sequence 3.
   */
  sequence: number | string;
}

/** In the order in which they are paid: the remaining amount last. */
const groupsOf = (companies: DirectDepositCompany[], active: boolean): DirectDepositsByCompany[] =>
  companies.map(({ id, name, directDeposits }) => ({
    companyId: id,
    companyName: name,
    directDeposits: directDeposits
      .filter(account => account.active === active)
      .sort((one, other) => Number(takesTheRest(one)) - Number(takesTheRest(other))),
    excessFundsInCheck: active && !directDeposits.some(takesTheRest),
  }));
/**
 * A company without accounts has a length of 0, which some() counts as false. The result is
 * therefore false both for an empty company list and for companies that have no accounts.
 */
const hasAccounts = (groups: DirectDepositsByCompany[]) => groups.some(({ directDeposits }) => directDeposits.length);

const getSlice = createSelector(getPayFeatureState, ({ directDeposits }) => directDeposits);

export const getDirectDepositsLoad = createSelector(getSlice, ({ companies }) => companies);
export const getAccountTypes = createSelector(getSlice, ({ accountTypes }) => accountTypes);
/** All companies of the employee: the gateway may list only those at which they have an account. */
export const getDirectDepositCompanies = createSelector(
  getDirectDepositsLoad,
  selectAllCompanies,
  ({ value, loaded }, employers): DirectDepositCompany[] =>
    loaded
      ? [
          ...value,
          ...employers
            .filter(({ id }) => !value.some(company => company.id === id))
            .map(employer => ({ ...employer, directDeposits: [] })),
        ]
      : value,
);
/**
 * The sort can't disturb the stored array, because filter() has made a new one. The account
 * objects themselves aren't copied, and the edit page relies on that when it compares them by
 * identity. The sort key is 0 or 1: an account that takes the rest gets 1 and moves behind the
 * others, which keep their order.
 */
export const getActiveDirectDepositsByCompany = createSelector(getDirectDepositCompanies, all => groupsOf(all, true));
/**
 * For inactive accounts excessFundsInCheck is always false, since they say nothing about how the
 * pay is split.
 */
export const getInactiveDirectDepositsByCompany = createSelector(getDirectDepositCompanies, all =>
  groupsOf(all, false),
);
export const getHasActiveAccounts = createSelector(getActiveDirectDepositsByCompany, hasAccounts);
export const getHasInactiveAccounts = createSelector(getInactiveDirectDepositsByCompany, hasAccounts);
/** Null before the first answer. */
export const getHasAccounts = createSelector(
  getDirectDepositsLoad,
  getHasActiveAccounts,
  getHasInactiveAccounts,
  ({ loaded }, active, inactive) => (loaded ? active || inactive : null),
);

/**
 * Each call creates a selector with a memory of its own, so a caller that wants memoization must
 * keep the result. The facade needs only its projector. An unknown company or sequence gives
 * undefined.
 */
export const getDirectDepositForEmployee = ({ companyId, sequence }: DirectDepositId & { employeeId: 'myself' }) =>
  createSelector(getDirectDepositCompanies, companies =>
    companies
      .find(({ id }) => id === companyId)
      ?.directDeposits.find(account => String(account.sequence) === String(sequence)),
  );
