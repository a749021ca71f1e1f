/*
 * Maps the functions that pages call onto native services: each passes a service name, an action
 * name and a list of arguments in a fixed order. Those names and that order are the contract with
 * the native side, so they can't be changed here alone. Most functions take optional callbacks and
 * go through `callPlugin`; those of `pzrPunchMap` return promises from `askPlugin` instead.
 */
import { askPlugin, callPlugin, type PluginCallback } from '../call-plugin';

/** Punches made without a connection. @public */
export const velquistOffline = {
  submitPunch: (transfer: unknown, cancelDeduction: unknown, success?: PluginCallback, failure?: PluginCallback) =>
    callPlugin('OfflinePunch', 'submitPunch', [transfer, cancelDeduction], success, failure),
  uploadPunches: (user: unknown, success?: PluginCallback, failure?: PluginCallback) =>
    callPlugin('OfflinePunch', 'uploadPunches', [user], success, failure),
  // The native action is `getPunches`, unlike the name that pages use.
  getOfflinePunches: (success?: PluginCallback, failure?: PluginCallback) =>
    callPlugin('OfflinePunch', 'getPunches', [], success, failure),
};

/**
 * Makes a function for actions that take exactly a command and one value. The value is passed on
 * as it is, so a caller that wants JSON must turn the record into text first, as `databaseOf`
 * does.
 */
const databaseCall =
  (action: string) => (command: string, value: unknown, success?: PluginCallback, failure?: PluginCallback) =>
    callPlugin('DatabaseAccess', action, [command, value], success, failure);

/** The workforce product's database on the phone. */
export const morlekDatabase = {
  setStringValues: databaseCall('setStringValues'),
  getStringValues: databaseCall('getStringValues'),
  setObjectValues: databaseCall('setObjectValues'),
  getObjectValues: databaseCall('getObjectValues'),
  // Written out because the key is an argument of its own, which `databaseCall` has no place for.
  setStringPropertyValue: (
    command: string,
    key: string,
    value: string,
    success?: PluginCallback,
    failure?: PluginCallback,
  ) => callPlugin('DatabaseAccess', 'setStringPropertyValue', [command, key, value], success, failure),
  getStringPropertyValue: (command: string, key: string, success?: PluginCallback, failure?: PluginCallback) =>
    callPlugin('DatabaseAccess', 'getStringPropertyValue', [command, key], success, failure),
};

/** Asks the user to authenticate, by any method of the phone or by biometrics only. */
export const morlekLocalAuth = {
  anyAuth: (prompt: string, success?: PluginCallback, failure?: PluginCallback) =>
    callPlugin('LocalAuth', 'anyAuth', [prompt], success, failure),
  bioAuth: (prompt: string, success?: PluginCallback, failure?: PluginCallback) =>
    callPlugin('LocalAuth', 'bioAuth', [prompt], success, failure),
};

export const morlekUtilities = {
  /** The command is the JSON text of {`type` "READ" or "WRITE", `action`, `value`}. */
  performCommand: (command: string, success?: PluginCallback, failure?: PluginCallback) =>
    callPlugin('Utilities', 'performCommand', [command], success, failure),
};

/**
 * The native side gets one argument, the JSON text of the whole command, for example
 * {"type":"READ","action":"WIFI_LOC"}. This is the same form that `morlekUtilities` expects its
 * callers to prepare.
 */
const wifiCall = (command: object, success?: PluginCallback, failure?: PluginCallback) =>
  callPlugin('WifiLocation', 'performCommand', [JSON.stringify(command)], success, failure);

export const morlekWifiLocation = {
  getWiFiLocation: (success?: PluginCallback, failure?: PluginCallback) =>
    wifiCall({ type: 'READ', action: 'WIFI_LOC' }, success, failure),
  // Takes no failure callback, so only success is reported to the caller.
  setAddresFormatColon: (success?: PluginCallback) =>
    wifiCall({ type: 'WRITE', action: 'ADDR_FORMAT', value: 'AF_COLON' }, success),
  setAddresFormatDash: (success?: PluginCallback) =>
    wifiCall({ type: 'WRITE', action: 'ADDR_FORMAT', value: 'AF_DASH' }, success),
};

/** The native map of punches: save its data piece by piece, then open it under the same map id. */
export const pzrPunchMap = {
  // The arguments are sent in this order, with the chunk as text. The promise lets a caller wait
  // for one piece before it sends the next or opens the map.
  saveDataChunk: (mapId: string, sequenceId: string, dataType: string, chunk: string) =>
    askPlugin<unknown>('PZRPunchMap', 'saveDataChunk', [mapId, sequenceId, dataType, chunk]),
  // Rejects with the native side's own failure value, such as the text "no map", so don't expect
  // an `Error`.
  launchMap: (mapId: string, useRadius: boolean) => askPlugin<unknown>('PZRPunchMap', 'launchMap', [mapId, useRadius]),
};
