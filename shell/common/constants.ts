/** The names that pages, product handlers, apps and the shell have agreed on. They are case-sensitive. */

/** Event-bus messages. An answer's text is its request's text followed by "Response". */
export const FireEvents = {
  GET_MENU_ITEMS: 'getMenuItems',
  HTTP_REQUEST: 'httpRequest',
  HTTP_RESPONSE: 'httpRequestResponse',
  MENU_ITEMS_RESP: 'getMenuItemsResponse',
  NAV_FWD: 'navigateForward',
  NAV_BACK: 'navigateBack',
  NAV_INTERNAL: 'navigateInternally',
  NAV_COMPLETE: 'navigationComplete',
  SET_GLOBAL_DATA: 'setGlobalData',
  SET_GLOBAL_DATA_RESPONSE: 'setGlobalDataResponse',
  GET_GLOBAL_DATA: 'getGlobalData',
  GET_GLOBAL_DATA_RESPONSE: 'getGlobalDataResponse',
  TOGGLE_NAV: 'toggleNav',
  ARE_YOU_READY: 'areYouReady',
  I_AM_READY: 'areYouReadyResponse',
  SUBSCRIBE: 'subscribe',
  GET_CURRENT_TENANT: 'getCurrentTenant',
  GET_CURRENT_TENANT_RESPONSE: 'getCurrentTenantResponse',
  UPSERT_TENANT: 'upsertTenant',
  UPSERT_TENANT_RESPONSE: 'upsertTenantResponse',
  SET_USER_DATA: 'setUserData',
  SET_USER_DATA_RESPONSE: 'setUserDataResponse',
  GET_USER_DATA: 'getUserData',
  GET_USER_DATA_RESPONSE: 'getUserDataResponse',
  FLOATING_ACTION_BTN_PRESS: 'floatingActionButtonPressed',
  HIDE_TOOLBAR: 'hideToolbar',
  SHOW_TOOLBAR: 'showToolbar',
  HIDE_BOTTOMNAV: 'hideBottomNav',
  SHOW_BOTTOMNAV: 'showBottomNav',
  AUTH_FLOW_DONE: 'authFlowDone',
  TENANT_FLOW_DONE: 'tenantFlowDone',
  PRIMARY_AUTH_DONE: 'primaryAuthDone',
  SECONDARY_AUTH_DONE: 'secondaryAuthDone',
  FATAL_ERROR: 'fatalError',
  MODAL: 'goModal',
  CONF_DIALOG: 'confirmationDialog',
  CONF_DIALOG_RESPONSE: 'confirmationDialogResponse',
  UNSAVED_DATA: 'isUnsavedDataPresent',
  UNSAVED_DATA_RESPONSE: 'isUnsavedDataPresentResponse',
  DELETE_GLOBAL_DATA: 'deleteGlobalData',
  DELETE_GLOBAL_DATA_RESPONSE: 'deleteGlobalDataResponse',
  DELETE_USER_DATA: 'deleteUserData',
  DELETE_USER_DATA_RESPONSE: 'deleteUserDataResponse',
  UPSERT_USER: 'upsertUser',
  UPSERT_USER_RESPONSE: 'upsertUserResponse',
  GET_CURR_USER: 'getCurrentUser',
  GET_CURR_USER_RESPONSE: 'getCurrentUserResponse',
  CLEAR_PAGE_STACK: 'clearPageStack',
  GET_GLOBAL_DATA_SUB: 'getGlobalDataSubscription',
  GET_GLOBAL_DATA_SUB_RESPONSE: 'getGlobalDataSubscriptionResponse',
  CANCEL_GLOBAL_DATA_SUB: 'cancelGlobalDataSubscription',
  GET_USER_DATA_SUB: 'getUserDataSubscription',
  GET_USER_DATA_SUB_RESPONSE: 'getUserDataSubscriptionResponse',
  CANCEL_USER_DATA_SUB: 'cancelUserDataSubscription',
  GET_DEVICE_INFO: 'getDeviceInfo',
  GET_DEVICE_INFO_RESPONSE: 'getDeviceInfoResponse',
  GET_VLQ_MOBILE_HEADER: 'getVlqMobileAppHeader',
  GET_VLQ_MOBILE_HEADER_RESPONSE: 'getVlqMobileAppHeaderResponse',
  GO_TO_AUTHFLOW: 'gotoAuthFlow',
  SIGNOUT: 'signOut',
  SIGNOUT_RESPONSE: 'signOutResponse',
  OPEN_SYSTEM_BROWSER: 'openInSystemBrowser',
  OPEN_SYSTEM_BROWSER_RESPONSE: 'openInSystemBrowserResponse',
  SPINNER: 'launchSpinner',
  RUN_VLQ_KEEP_ALIVE: 'runVlqKeepAlive',
  ON_PAUSE: 'onPause',
  ON_RESUME: 'onResume',
  /** The user has been idle for too long in all web views. The shell decides when. */
  ON_SESSION_TIMEOUT: 'onSessionTimeout',
  /** The drawer must sign the user out, who may have asked for it themselves (`userInitiated`). */
  ON_USER_INACTIVITY_TIMEOUT: 'onUserInactivityTimeout',
} as const;

/**
 * What our pages listen to, apart from the answers to their own requests. The shell only delivers what a web view has
 * subscribed to, so each page subscribes to all of these when it starts.
 */
export const PAGE_MESSAGES: string[] = [
  FireEvents.ARE_YOU_READY,
  FireEvents.AUTH_FLOW_DONE,
  FireEvents.GET_GLOBAL_DATA_SUB_RESPONSE,
  FireEvents.GET_MENU_ITEMS,
  FireEvents.GET_USER_DATA_SUB_RESPONSE,
  FireEvents.I_AM_READY,
  FireEvents.MENU_ITEMS_RESP,
  FireEvents.NAV_COMPLETE,
  FireEvents.NAV_FWD,
  FireEvents.NAV_INTERNAL,
  FireEvents.ON_PAUSE,
  FireEvents.ON_RESUME,
  FireEvents.ON_SESSION_TIMEOUT,
  FireEvents.ON_USER_INACTIVITY_TIMEOUT,
  FireEvents.RUN_VLQ_KEEP_ALIVE,
  FireEvents.SECONDARY_AUTH_DONE,
  FireEvents.SIGNOUT,
  FireEvents.SIGNOUT_RESPONSE,
  FireEvents.TOGGLE_NAV,
  FireEvents.UNSAVED_DATA_RESPONSE,
  FireEvents.UPSERT_TENANT,
];

export const Platform = { Android: 'android', iOS: 'ios', Unknown: 'unknown' } as const;

/** The shell's four web views. */
export const Webviews = { NAVBAR: 'navbar', FOOTER: 'footer', CONTENT: 'content', AUTH_FLOW: 'authflow' } as const;
export type Webview = (typeof Webviews)[keyof typeof Webviews];

/** Product ids: the workforce product, the main product, the messaging product. */
export const Products = { VELQUIST: 'velquist', TOV: 'tov', VOCORA: 'vocora' } as const;

/** Keys of the values kept in the shell's stores, by owner. */
export const DataKeys = {
  TOV: { tokens: 'tov.auth.tokens', shortcuts: 'tov.shortcuts', featureFlags: 'tov.featureFlags' },
  VLQ: { tokens: 'velquist.auth.tokens', eaStatus: 'GLOBAL_EA_STATUS' },
  VOCORA: { tokens: 'vocora.auth.tokens' },
  COMMON: {
    activeProducts: 'common.activeProducts',
    i18n: 'common.i18n',
    support: 'common.support',
    menuItemsTree: 'common.cache.menuItemsTree',
  },
  GLOBAL: { sessionOnPauseTimestamp: 'session.onPause.timestamp' },
} as const;

/** Milliseconds between two polls. */
export const INTERVAL = 200;
/** How many polls to wait: 15 seconds. */
export const READY_TIMEOUT = 75;
/** Where every poll count starts. */
export const ZERO = 0;
/** The values above in one object. @public */
export const TIMER = { INTERVAL, READY_TIMEOUT, ZERO } as const;

export const FIRE_EVENT_RESULTS = {
  SUCCESS: { status: true, msg: 'Fire Event success.' },
  FAIL: { status: false, msg: 'Fire Event failed.' },
} as const;

export const MOBILE_LOG_EVENT_RESULTS = {
  SUCCESS: { status: true, msg: 'log Event success.' },
  FAIL: { status: false, msg: 'log Event failed.' },
} as const;

export const ZUV_READY_RESULTS = {
  SUCCESS: { status: true, msg: 'ZUV Ready success.' },
  FAIL: { status: false, msg: 'ZUV Ready failed.' },
} as const;

/** The value of `respondingTo` in messages that aren't answers. */
export const NOT_RESPONDING = 'notAResponseEvent';
