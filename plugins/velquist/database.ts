/*
 * Turns the callback-style database and utility calls of a page into promises of a
 * `ProductAnswer`. The methods of `databaseOf` and `utilitiesOf` build a command with its JSON
 * text, and `answerOf` supplies the success and failure callbacks as the last two arguments. The
 * plug-ins are read from the page at each call, so they may be installed after these objects are
 * made, but before the first call.
 */
import type { PluginCallback } from '../call-plugin';
import type { ProductPlugins } from '../install';
import {
  DatabaseCommand,
  GLOBAL_PROPERTY,
  UtilityAction,
  type NewOfflinePunch,
  type OfflineSession,
  type ProductAnswer,
} from './commands';

/** The workforce product's database and utilities with promises. They never reject: a failure has `status` false. */

export const PLUGIN_CALL_FAILED = 'Plugin call has failed.';

/**
 * A null or undefined answer becomes a failure; any other is passed on unchecked. An exception
 * thrown inside `call`, for example because the plug-in is missing, also ends as `status` false. A
 * failure without `msg`, such as the plain text "denied", gets the general message.
 */
export function answerOf(call: (success: PluginCallback, failure: PluginCallback) => unknown): Promise<ProductAnswer> {
  return new Promise<unknown>((resolve, reject) => void call(resolve, reject)).then(
    answer => (answer ?? { status: false, msg: PLUGIN_CALL_FAILED }) as ProductAnswer,
    (failure: unknown) => ({ status: false, msg: (failure as ProductAnswer | null)?.msg ?? PLUGIN_CALL_FAILED }),
  );
}

export function databaseOf(page: ProductPlugins) {
  // No record is sent as empty text, not as "null": `setCurrentSession(null)` relies on this to
  // end the session.
  const textOf = (record: object | null) => (record ? JSON.stringify(record) : '');
  const set = (command: string, record: object | null = null) =>
    answerOf((...callbacks) => page.morlekDatabase!.setObjectValues(command, textOf(record), ...callbacks));
  const get = (command: string, criteria: object | null = null) =>
    answerOf((...callbacks) => page.morlekDatabase!.getObjectValues(command, textOf(criteria), ...callbacks));
  return {
    set,
    get,
    /** Null ends the session. */
    setCurrentSession: (session: OfflineSession | null) => set(DatabaseCommand.CURRENT_SESSION, session),
    getCurrentSession: () => get(DatabaseCommand.CURRENT_SESSION),
    getAllServerUrls: () => get(DatabaseCommand.ALL_SERVER_URLS),
    getAllUsersByServer: (serverUrl: string) => get(DatabaseCommand.ALL_USERNAMES, { serverUrl }),
    saveOfflinePunch: (punch: NewOfflinePunch) => set(DatabaseCommand.OFFLINE_PUNCHES, punch),
    getOfflinePunches: (query: { serverTime: number | string }) => get(DatabaseCommand.OFFLINE_PUNCHES, query),
    deleteOfflinePunches: () => set(DatabaseCommand.DELETE_OFFLINE_PUNCHES),
    getUsersWithOfflinePunchesForServer: (serverUrl: string) =>
      get(DatabaseCommand.USERS_WITH_OFFLINE_PUNCHES, { serverUrl }),
    // Key and value go out as plain text, without the JSON step of `set`.
    setGlobalProperty: (key: string, value: string) =>
      answerOf((...callbacks) =>
        page.morlekDatabase!.setStringPropertyValue(GLOBAL_PROPERTY, key, value, ...callbacks),
      ),
    getGlobalProperty: (key: string) =>
      answerOf((...callbacks) => page.morlekDatabase!.getStringPropertyValue(GLOBAL_PROPERTY, key, ...callbacks)),
  };
}

export function utilitiesOf(page: ProductPlugins) {
  // Sends for example {"type":"READ","action":"OPTIN_DIALOG"}. There is no `value` here, so a
  // command that needs one can't go through this function.
  const perform = (type: 'READ' | 'WRITE', action: string) =>
    answerOf((...callbacks) => page.morlekUtilities!.performCommand(JSON.stringify({ type, action }), ...callbacks));
  return {
    perform,
    canShowOptInDialog: () => perform('READ', UtilityAction.OPTIN_DIALOG),
    getTraceMenuOptions: () => perform('READ', UtilityAction.TRACE_MENU_OPTIONS),
  };
}
