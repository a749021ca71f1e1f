/*
 * Derives the balances as shown, the selected one and the requestable ones from the store. The
 * last two build on the first, so they carry the converted quantity and unit too.
 */
import { createSelector } from '@ngrx/store';
import { amountOf } from './ptm-amounts';
import { selectPtmSummaryState, selectPtmTimeOff } from './ptm-time-off.slice';

/** The balances in the unit of the employee's policy. */
export const selectPtmBalances = createSelector(selectPtmSummaryState, ({ value: summary }) =>
  (summary?.balances ?? []).map(balance => ({
    ...balance,
    quantity: amountOf(summary!.policyRule, balance.hours),
    unitLbl: summary!.policyRule.showPtoInDays ? 'mobile.time.days' : 'mobile.time.hours',
  })),
);

/**
 * Falls back to the first balance when nothing is chosen or the chosen plan is gone: with plans 3
 * and 7 and 9 chosen, it gives 3. It is undefined when there are no balances.
 */
export const selectPtmSelectedBalance = createSelector(
  selectPtmBalances,
  createSelector(selectPtmTimeOff, state => state.selectedPayCodeId),
  (balances, chosen) => balances.find(({ payCodeId }) => payCodeId === chosen) ?? balances.at(0),
);

/**
 * Only an explicit false excludes a balance; a missing flag keeps it.
 */
export const selectPtmRequestableBalances = createSelector(selectPtmBalances, balances =>
  balances.filter(({ isRequestable }) => isRequestable !== false),
);
