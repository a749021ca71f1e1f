import { inject } from '@angular/core';
import type { LoggerService } from '@frame/contracts';
import { Actions, createEffect } from '@ngrx/effects';
import type { Action, ActionReducer } from '@ngrx/store';
import { filter, mergeMap } from 'rxjs';

type FailureActions = (error: unknown) => Action[];

const errors = new WeakMap<Action, unknown>();
const failuresInstead = new WeakMap<Action, FailureActions>();

/**
 * Keeps the state if a reducer throws. Otherwise the error would end the store's stream, and no action would work until
 * the app is restarted. Must be the outermost meta-reducer to cover the others.
 */
export const reducerErrorsMetaReducer =
  (logger: () => LoggerService) =>
  <S>(reducer: ActionReducer<S>): ActionReducer<S> =>
  (state: S | undefined, action: Action) => {
    try {
      return reducer(state, action);
    } catch (error) {
      logger().error('Store: a reducer failed, the state stays as it was', { context: action.type, error });
      errors.set(action, error);
      return state as S;
    }
  };

/**
 * For the action that brings a server's response: if a reducer throws, because the response has the wrong shape, the
 * request's failure actions follow. Otherwise the data would count as loading for ever.
 */
export function failsIfUnusable(action: Action, failure: FailureActions): Action {
  failuresInstead.set(action, failure);
  return action;
}

export const failUnusableResponses = createEffect(
  () =>
    inject(Actions).pipe(
      filter(action => errors.has(action)),
      mergeMap(action => failuresInstead.get(action)?.(errors.get(action)) ?? []),
    ),
  { functional: true },
);
