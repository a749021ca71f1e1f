/*
 * Holds the state of every third-party pay request. A load action marks the request's entry as
 * loading, the effect answers with success or failure, and getThirdPartyPay reads the entry by the
 * same key.
 */
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { createAction, createReducer, createSelector, on, props } from '@ngrx/store';
import { withEntry, type ByKey } from '@tovira/core/state/by-key';
import { getPayFeatureState } from '../store/pay-state';
import type { YearSummary } from './third-party-pay-api';
import type { ThirdPartyPayStatement } from './third-party-pay-records';

/** The response to each kind of request. */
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

/** Users can't change anything here, so the slice simply keeps each response by its request. */
type ThirdPartyPaysState = ByKey<Loadable<unknown>>;

/**
 * One shared object stands for all requests without an entry, so reading such a request keeps
 * giving the same reference.
 */
const NOT_ASKED: Loadable<unknown> = notLoaded(null);
/**
 * Sorting makes the order of the properties irrelevant: coId C1 and kind "history" give
 * [["coId","C1"],["kind","history"]] however the object was written.
 */
const keyOf = (request: ThirdPartyPayRequest) => JSON.stringify(Object.entries(request).sort());

/**
 * Loading and failing start from what the entry already holds, whereas a success replaces it.
 */
export const thirdPartyPaysReducer = createReducer<ThirdPartyPaysState>(
  {},
  on(LoadThirdPartyPay, (state, { request }) => withEntry(state, keyOf(request), NOT_ASKED, loading)),
  on(LoadThirdPartyPaySuccess, (state, { request, answer }) =>
    withEntry(state, keyOf(request), NOT_ASKED, () => loaded(answer)),
  ),
  on(LoadThirdPartyPayFail, (state, { request, error }) =>
    withEntry(state, keyOf(request), NOT_ASKED, held => failed(held, error)),
  ),
);

/**
 * The cast holds because the effect stores each answer under the request that fetched it. The kind
 * decides the type: "one" gives a statement, "history" a list. Each call makes a new selector with
 * its own memory, so create it once per request and keep it.
 */
export const getThirdPartyPay = <Request extends ThirdPartyPayRequest>(request: Request) =>
  createSelector(
    getPayFeatureState,
    ({ thirdPartyPays }) =>
      (thirdPartyPays[keyOf(request)] ?? NOT_ASKED) as Loadable<ThirdPartyPayAnswers[Request['kind']] | null>,
  );
