import type { LoggerService } from '@frame/contracts';
import type { Action, ActionReducer } from '@ngrx/store';

/**
 * Keeps the state when a reducer throws. Otherwise the error would end the store's stream, and no action would have any
 * effect until the app is started anew. The outermost one, so that it also covers the others.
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
