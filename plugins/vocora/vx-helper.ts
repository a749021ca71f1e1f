/*
 * Gives pages one function per native action of a single service, all sent through `callPlugin`.
 * Three small builders cover the usual shapes: no argument, one argument, or a list spread into
 * arguments. The callbacks follow the values, except in `sendMessageToApp`, which takes them
 * inside its message. A function's name can differ from its action: `postSponsoredCue` calls
 * `postSponsorFeed`.
 */
import { callPlugin, type PluginCallback } from '../call-plugin';

const SERVICE = 'VXHelper';

/**
 * The callbacks come first here, so a value passed by mistake would be taken for the success
 * callback.
 */
const withoutArguments = (action: string) => (success?: PluginCallback, failure?: PluginCallback) =>
  callPlugin(SERVICE, action, [], success, failure);

/**
 * The value is wrapped in a list, so an array stays a single argument: `['a', 'b']` is sent as
 * `[['a', 'b']]`. With `withEach` it would be sent as two.
 */
const withOne = (action: string) => (value: unknown, success?: PluginCallback, failure?: PluginCallback) =>
  callPlugin(SERVICE, action, [value], success, failure);

/** Passes each element of the list as a separate argument. */
const withEach = (action: string) => (values: unknown[], success?: PluginCallback, failure?: PluginCallback) =>
  callPlugin(SERVICE, action, values, success, failure);

interface AppMessage {
  type?: unknown;
  data?: unknown;
  /**
   * Both callbacks stay on this side: they are taken out of the message before it is sent.
   */
  successCallback?: PluginCallback;
  errorCallback?: PluginCallback;
}

/** The messaging product's plug-in, for the pages of that product. */
export const VXHelper = {
  postSponsoredCue: withOne('postSponsorFeed'),
  getCurrentContext: withoutArguments('getCurrentContext'),
  logWebAppError: withOne('logWebAppError'),
  emitSocketRequest: withOne('emitSocketRequest'),
  getCache: withOne('getCache'),
  // Has two values, which none of the builders above can pass.
  setCache: (key: unknown, data: unknown, success?: PluginCallback, failure?: PluginCallback) =>
    callPlugin(SERVICE, 'setCache', [key, data], success, failure),
  performAction: withOne('performAction'),
  launchComments: withOne('launchComments'),
  setTabBarHidden: withOne('setTabBarHidden'),
  closeApplication: withoutArguments('closeApplication'),
  getFile: withOne('getFile'),
  openSettings: withOne('openSettings'),
  // Only `type` and `data` reach the native side; other fields of the message are dropped. The
  // default lets a page call this without a message, and both are then undefined.
  sendMessageToApp: ({ type, data, successCallback, errorCallback }: AppMessage = {}) =>
    callPlugin(SERVICE, 'receiveMessageFromWebView', [{ type, data }], successCallback, errorCallback),
  getUserInfo: withEach('getUserInfo'),
  getAppInfo: withOne('getAppInfo'),
  refreshUserSession: withOne('refreshUserSession'),
  getTheme: withoutArguments('getTheme'),
  readBarcode: withOne('readBarcode'),
  getXSRFToken: withoutArguments('getXSRFToken'),
  getCSRFToken: withoutArguments('getCSRFToken'),
  getValues: withEach('getValues'),
  watermarkText: withOne('watermarkText'),
  broadcastData: withOne('broadcastData'),
  performActionAvailable: withOne('performActionAvailable'),
  getYourLocation: withOne('getYourLocation'),
  viewLocation: withOne('viewLocation'),
  networkStatus: withoutArguments('networkStatus'),
  openParentApp: withoutArguments('openParentApp'),
  readQRcode: withOne('readQRcode'),
};
