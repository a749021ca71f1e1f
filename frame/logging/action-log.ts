import type { Injector } from '@angular/core';
import { LoggerService } from '@frame/contracts';
import { ROUTER_CANCEL, ROUTER_NAVIGATED, ROUTER_NAVIGATION, ROUTER_REQUEST } from '@ngrx/router-store';
import { UPDATE, type Action, type ActionReducer } from '@ngrx/store';

const actionMessage = (type: string) => `action ${type}`;

/** NgRx's own actions, which would flood the log. */
export const droppedLogMessages: string[] = [
  '@ngrx/store-devtools/recompute',
  ROUTER_NAVIGATION,
  ROUTER_NAVIGATED,
  ROUTER_REQUEST,
  ROUTER_CANCEL,
  UPDATE,
].map(actionMessage);

/** Set by `LoggerModule`, because meta-reducers are created before the app's injector. */
export const injectorHolder: { injector?: Injector } = {};

/** The app's logger for code without an injector. Undefined until the app has started. */
export const currentLogger = (): LoggerService | undefined => injectorHolder.injector?.get(LoggerService);

/** Logs the type of every action that reaches the store. */
export function actionLogMetaReducer<S, A extends Action = Action>(reducer: ActionReducer<S, A>): ActionReducer<S, A> {
  let logger: LoggerService | undefined;
  return (state, action) => {
    logger ??= currentLogger();
    logger?.debug(actionMessage(action.type));
    return reducer(state, action);
  };
}
