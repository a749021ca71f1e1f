import { createAction, createReducer, createSelector, on, props } from '@ngrx/store';
import { failed, loaded, loading, notLoaded, type Loadable } from '@tovira/core/state/loadable';
import { getPayFeatureState } from '../store/pay.selectors';
import type { YearSummary } from './third-party-pay-api';
import type { ThirdPartyPayStatement } from './third-party-pay-records';

/** What each kind of request is answered with. */
export interface ThirdPartyPayAnswers {
  recent: ThirdPartyPayStatement[];
  history: ThirdPartyPayStatement[];
  yearSummary: YearSummary[];
  one: ThirdPartyPayStatement;
  pdf: ArrayBuffer;
}

export type ThirdPartyPayRequest =
  | { kind: 'recent' }
  | { kind: 'history'; coId: string }
  | { kind: 'yearSummary'; coId: string; year: number }
  | { kind: 'one' | 'pdf'; coId: string; payId: string };

export const LoadThirdPartyPay = createAction('[Third-Party Pay] Load', props<{ request: ThirdPartyPayRequest }>());
export const LoadThirdPartyPaySuccess = createAction(
  '[Third-Party Pay] Load Success',
  props<{ request: ThirdPartyPayRequest; answer: unknown }>(),
);
export const LoadThirdPartyPayFail = createAction(
  '[Third-Party Pay] Load Fail',
  props<{ request: ThirdPartyPayRequest; error: unknown }>(),
);

/** Nothing here is ever changed by the user, so the slice is the answers by their requests. */
export type ThirdPartyPaysState = Record<string, Loadable<unknown> | undefined>;

const NOT_ASKED = notLoaded(null);
const keyOf = (request: ThirdPartyPayRequest) => JSON.stringify(Object.entries(request).sort());

function update(
  state: ThirdPartyPaysState,
  request: ThirdPartyPayRequest,
  change: (held: Loadable<unknown>) => Loadable<unknown>,
): ThirdPartyPaysState {
  return { ...state, [keyOf(request)]: change(state[keyOf(request)] ?? NOT_ASKED) };
}

export const thirdPartyPaysReducer = createReducer<ThirdPartyPaysState>(
  {},
  on(LoadThirdPartyPay, (state, { request }) => update(state, request, loading)),
  on(LoadThirdPartyPaySuccess, (state, { request, answer }) => update(state, request, () => loaded(answer))),
  on(LoadThirdPartyPayFail, (state, { request, error }) => update(state, request, held => failed(held, error))),
);

export const getThirdPartyPay = <Request extends ThirdPartyPayRequest>(request: Request) =>
  createSelector(
    getPayFeatureState,
    ({ thirdPartyPays }) =>
      (thirdPartyPays[keyOf(request)] ?? NOT_ASKED) as Loadable<ThirdPartyPayAnswers[Request['kind']] | null>,
  );
