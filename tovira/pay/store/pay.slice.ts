/*
 * Collects the reducers of the pay sections in one map, from which the state's type and the typed
 * reducer map both follow.
 */
import type { ActionReducerMap } from '@ngrx/store';
import { directDepositsReducer } from '../direct-deposit/direct-deposit.slice';
import { retirementReducer } from '../retirement/retirement.slice';
import { payStatementsReducer } from '../statements/pay-statements.slice';
import { taxFormsReducer } from '../tax/tax-forms.slice';
import { thirdPartyPaysReducer } from '../third-party-pay/third-party-pay.slice';

const reducers = {
  payStatements: payStatementsReducer,
  taxForms: taxFormsReducer,
  directDeposits: directDepositsReducer,
  thirdPartyPays: thirdPartyPaysReducer,
  retirement: retirementReducer,
};

/**
 * A section added to `reducers` appears here by itself, with the return type of its reducer as its
 * state.
 */
export type PayState = { [Slice in keyof typeof reducers]: ReturnType<(typeof reducers)[Slice]> };

export const payReducers: ActionReducerMap<PayState> = reducers;
