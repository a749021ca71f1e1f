import type { LoggerService } from '@frame/contracts';
import type { Action, ActionReducer } from '@ngrx/store';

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
      return state as S;
    }
  };
