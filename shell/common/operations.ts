/*
 * Turns message names into the functions that pages call. Small factories fix the name, and the
 * answer's name if one is expected, and return a function of page, sender and perhaps payload.
 * Operations with an answer reject if it reports an error or doesn't come; the others resolve as
 * soon as the shell has the message, which says nothing about its effect. No state is kept here:
 * the counter and the open requests belong to the shared `eventBusRequests`. Log records bypass
 * all this, without a number and without waiting for the bridge.
 */
import { type HandOffResult } from './bridge';
import { FireEvents, type Webview, Webviews } from './constants';
import { eventBusRequests, sendMsgNoResp, sendMsgWithResp } from './event-bus-requests';
import { type LogPayload, LumenoLogLevel } from './native-log';
import type {
  AnswerData,
  DataKeyPayload,
  DeviceInfo,
  EventBusMessage,
  NativeObjects,
  ShellHttpRequest,
  ShellHttpResponse,
  StoredTenant,
  StoredValuePayload,
  LumenoUser,
  ValueAnswerData,
} from './types';
import { b64DecodeJSON, b64DecodeStr, b64EncodeJSON, b64EncodeStr } from './utilities';

// The four kinds of operation: with or without a payload, with or without an answer.

const signal = (action: string) => (page: NativeObjects, sender: string) => sendMsgNoResp(page, sender, action);

/**
 * A falsy payload (null, 0, false or an empty text) is left out, and the message goes without
 * `data`. To send such a value, wrap it in an object.
 */
const tell =
  <Payload = unknown>(action: string) =>
  (page: NativeObjects, sender: string, payload?: Payload) =>
    sendMsgNoResp(page, sender, action, payload);

/**
 * `Data` is only a promise to the compiler; the answer isn't checked against it at run time.
 * Callers get the whole message, so a stored value is found under `data.value`.
 */
const ask =
  <Data = AnswerData>(action: string, answer: string) =>
  (page: NativeObjects, sender: string) =>
    sendMsgWithResp<Data>(page, sender, action, answer);

/**
 * The two names must belong together, because an answer is matched by name, number and sender. If
 * 'drawer' sends getUserData as number 4, only a getUserDataResponse with number 4 that responds
 * to 'drawer' settles it. With a wrong pair the request would time out after 75 polls of 200 ms.
 */
const request =
  <Payload, Data = AnswerData>(action: string, answer: string) =>
  (page: NativeObjects, sender: string, payload: Payload) =>
    sendMsgWithResp<Data>(page, sender, action, answer, payload);

/**
 * Resolves when the question has been handed over, not when the other web view is ready. That news
 * comes as a separate message, which the page has to listen for.
 */
const askIfReady = (requestedWebview: Webview) => (page: NativeObjects, sender: string) =>
  sendMsgNoResp(page, sender, FireEvents.ARE_YOU_READY, { requestedWebview });

/**
 * Can be sent without having been asked. The field is `webview` here but `requestedWebview` in the
 * question, so a listener must read the right one.
 */
const announceReady = (webview: Webview) => (page: NativeObjects, sender: string) =>
  sendMsgNoResp(page, sender, FireEvents.I_AM_READY, { webview });

/** Questions and announcements between web views. */
export const WEBVIEW_READY = {
  navbar: askIfReady(Webviews.NAVBAR),
  footer: askIfReady(Webviews.FOOTER),
  content: askIfReady(Webviews.CONTENT),
  authFlow: askIfReady(Webviews.AUTH_FLOW),
  navbarIsReady: announceReady(Webviews.NAVBAR),
  footerIsReady: announceReady(Webviews.FOOTER),
  contentIsReady: announceReady(Webviews.CONTENT),
  authFlowIsReady: announceReady(Webviews.AUTH_FLOW),
};

/** Stored values, tenant and user, requests through the shell, menus. */
export const DATA = {
  setUserData: request<StoredValuePayload>(FireEvents.SET_USER_DATA, FireEvents.SET_USER_DATA_RESPONSE),
  getUserData: request<DataKeyPayload, ValueAnswerData>(FireEvents.GET_USER_DATA, FireEvents.GET_USER_DATA_RESPONSE),
  getUserDataSubscription: tell<DataKeyPayload>(FireEvents.GET_USER_DATA_SUB),
  getGlobalDataSubscription: tell<DataKeyPayload>(FireEvents.GET_GLOBAL_DATA_SUB),
  deleteUserData: request<DataKeyPayload>(FireEvents.DELETE_USER_DATA, FireEvents.DELETE_USER_DATA_RESPONSE),
  cancelUserDataSub: tell<DataKeyPayload>(FireEvents.CANCEL_USER_DATA_SUB),
  setGlobalData: request<StoredValuePayload>(FireEvents.SET_GLOBAL_DATA, FireEvents.SET_GLOBAL_DATA_RESPONSE),
  getGlobalData: request<DataKeyPayload, ValueAnswerData>(
    FireEvents.GET_GLOBAL_DATA,
    FireEvents.GET_GLOBAL_DATA_RESPONSE,
  ),
  deleteGlobalData: request<DataKeyPayload>(FireEvents.DELETE_GLOBAL_DATA, FireEvents.DELETE_GLOBAL_DATA_RESPONSE),
  cancelGlobalDataSub: tell<DataKeyPayload>(FireEvents.CANCEL_GLOBAL_DATA_SUB),
  isUnsavedDataPresent: ask(FireEvents.UNSAVED_DATA, FireEvents.UNSAVED_DATA_RESPONSE),
  upsertTenant: request<StoredTenant>(FireEvents.UPSERT_TENANT, FireEvents.UPSERT_TENANT_RESPONSE),
  upsertUser: request<LumenoUser>(FireEvents.UPSERT_USER, FireEvents.UPSERT_USER_RESPONSE),
  getCurrentUser: ask<ValueAnswerData<LumenoUser>>(FireEvents.GET_CURR_USER, FireEvents.GET_CURR_USER_RESPONSE),
  getCurrentTenant: ask<ValueAnswerData<StoredTenant>>(
    FireEvents.GET_CURRENT_TENANT,
    FireEvents.GET_CURRENT_TENANT_RESPONSE,
  ),
  /** Resolves whatever the server's response code. */
  httpRequest: request<ShellHttpRequest, ShellHttpResponse>(FireEvents.HTTP_REQUEST, FireEvents.HTTP_RESPONSE),
  getMenuItems: tell(FireEvents.GET_MENU_ITEMS),
  sendMenuItems: tell(FireEvents.MENU_ITEMS_RESP),
};

/** The shell's chrome, dialogs and spinner. */
export const UI = {
  floatingActionBtnPress: signal(FireEvents.FLOATING_ACTION_BTN_PRESS),
  hideToolbar: signal(FireEvents.HIDE_TOOLBAR),
  showToolbar: signal(FireEvents.SHOW_TOOLBAR),
  hideBottomNav: signal(FireEvents.HIDE_BOTTOMNAV),
  showBottomNav: signal(FireEvents.SHOW_BOTTOMNAV),
  toggleNav: signal(FireEvents.TOGGLE_NAV),
  /** Makes the shell show its fatal-error screen. */
  fatalError: async (page: NativeObjects, sender: string, details: unknown = ''): Promise<HandOffResult> => {
    // Builds the message itself, because the details stand beside `action` and not under `data`.
    // This also keeps an empty text, which `sendMsgNoResp` would drop. Like other messages it
    // waits for the bridge, and it rejects if none is found.
    const envelope = eventBusRequests.createEnvelope(page, sender, FireEvents.FATAL_ERROR);
    return eventBusRequests.fireEvent(page, JSON.stringify({ ...envelope, details }));
  },
  // The flag is wrapped in an object so that false is sent too.
  modal: (page: NativeObjects, sender: string, modal: boolean) =>
    sendMsgNoResp(page, sender, FireEvents.MODAL, { modal }),
  confDialog: request<unknown, { buttonPressed?: string }>(FireEvents.CONF_DIALOG, FireEvents.CONF_DIALOG_RESPONSE),
  spinner: {
    show: (page: NativeObjects, sender: string, key: string, title = '', message = ''): void =>
      launchSpinner(page, sender, { show: true, title, message, key }),
    // Sends the same message as `show`, with the same four fields; only the flag differs.
    hide: (page: NativeObjects, sender: string, key: string): void =>
      launchSpinner(page, sender, { show: false, title: '', message: '', key }),
  },
};

/** Ignores errors, because a page works without its spinner. */
function launchSpinner(page: NativeObjects, sender: string, data: object): void {
  // Callers get nothing back and so couldn't handle a failure; without the catch it would surface
  // as an unhandled rejection. Errors can't escape as a throw either, because `sendMsgNoResp` is
  // async.
  sendMsgNoResp(page, sender, FireEvents.SPINNER, data).catch(() => undefined);
}

/**
 * Only `openInSystemBrowser` waits for an answer and can time out. The others resolve on
 * hand-over, before any navigation need have happened.
 */
export const NAV = {
  back: signal(FireEvents.NAV_BACK),
  forward: tell(FireEvents.NAV_FWD),
  internal: tell(FireEvents.NAV_INTERNAL),
  complete: tell(FireEvents.NAV_COMPLETE),
  clearPageStack: signal(FireEvents.CLEAR_PAGE_STACK),
  goToAuthflow: tell(FireEvents.GO_TO_AUTHFLOW),
  openInSystemBrowser: request<{ url: string }>(
    FireEvents.OPEN_SYSTEM_BROWSER,
    FireEvents.OPEN_SYSTEM_BROWSER_RESPONSE,
  ),
};

/** The steps of signing in and out. */
export const APP_FLOW = {
  tenantFlowDone: tell(FireEvents.TENANT_FLOW_DONE),
  primaryAuthDone: tell(FireEvents.PRIMARY_AUTH_DONE),
  secondaryAuthDone: tell(FireEvents.SECONDARY_AUTH_DONE),
  authFlowDone: tell(FireEvents.AUTH_FLOW_DONE),
  signout: tell(FireEvents.SIGNOUT),
  signoutResponse: tell(FireEvents.SIGNOUT_RESPONSE),
  runVlqKeepAlive: signal(FireEvents.RUN_VLQ_KEEP_ALIVE),
};

/** Asks the shell to deliver the named messages to this web view. */
export function subscribe(page: NativeObjects, sender: string, messages: string[]): Promise<HandOffResult> {
  // No answer is awaited, so a resolved promise means only that the shell has the list.
  return sendMsgNoResp(page, sender, FireEvents.SUBSCRIBE, { messages });
}

/**
 * The first two are requests and can reject. The listener works independently of them and also
 * sees the answers to this page's own requests, so a handler has to pick by `action`.
 */
export const UTIL = {
  getDeviceInfo: ask<AnswerData & DeviceInfo>(FireEvents.GET_DEVICE_INFO, FireEvents.GET_DEVICE_INFO_RESPONSE),
  getVlqMobileAppHeader: ask(FireEvents.GET_VLQ_MOBILE_HEADER, FireEvents.GET_VLQ_MOBILE_HEADER_RESPONSE),
  /** Calls the handler for every message to this web view, as long as the page lives. */
  listenToZUVEvent: (handler: (event: CustomEvent<EventBusMessage>) => void): void =>
    // Wrapped, because a document adds the same listener only once.
    document.addEventListener('ZUVEvent', event => handler(event)),
  b64DecodeJSON,
  b64DecodeStr,
  b64EncodeJSON,
  b64EncodeStr,
};

/**
 * Goes straight to the native log, so a record written before the bridge exists is rejected
 * instead of being kept for later. A caller that doesn't await the result still has to catch that.
 */
const logAt = (level: LumenoLogLevel) => (page: NativeObjects, payload?: LogPayload) =>
  eventBusRequests.log(page, level, payload);

/** The shell's own log. */
export const LOG = {
  verbose: logAt(LumenoLogLevel.VERBOSE),
  debug: logAt(LumenoLogLevel.DEBUG),
  info: logAt(LumenoLogLevel.INFO),
  warn: logAt(LumenoLogLevel.WARN),
  error: logAt(LumenoLogLevel.ERROR),
  off: logAt(LumenoLogLevel.OFF),
};
