/*
 * Gathers the bridge functions, the agreed names and the groups of operations into one object, and
 * declares its type on the window; the declaration itself assigns nothing.
 */
import { devicePlatform, fireEvent, getProvider, isAndroid, isIos, zuvReady } from './bridge';
import { DataKeys, FireEvents, Platform, Webviews } from './constants';
import { sendMsgNoResp, sendMsgWithResp } from './event-bus-requests';
import { CORDOVA } from './extended-authentication';
import { APP_FLOW, DATA, LOG, NAV, subscribe, UI, UTIL, WEBVIEW_READY } from './operations';
import type { NativeObjects } from './types';

/** Everything a page needs to talk to the shell. Pages find it on their window. */
export const LumenoCommon = {
  fireEvent,
  getProvider,
  // Passes on the page alone, so callers can't choose the number of polls.
  zuvReady: (page: NativeObjects) => zuvReady(page),
  isAndroid,
  isIos,
  devicePlatform,
  FireEvents,
  Platform,
  Webviews,
  sendMsgNoResp,
  sendMsgWithResp,
  UI,
  NAV,
  APP_FLOW,
  WEBVIEW_READY,
  DATA,
  subscribe,
  DataKeys,
  UTIL,
  CORDOVA,
  LOG,
};

export type LumenoCommon = typeof LumenoCommon;

declare global {
  interface Window {
    LumenoCommon: LumenoCommon;
  }
}
