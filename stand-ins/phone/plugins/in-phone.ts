/*
 * Answers the plug-in calls that web views send to the phone. The service and action names lead
 * through a table to a function, which gets the page's arguments and access to the phone, the
 * calling view and `report`. What it returns or throws goes back under the call's id, by which the
 * page finds the waiting callbacks.
 */
import { Refusal } from '../protocol';
import type { FromWebView } from '../wire';
import type { WebViewName } from '../web-views';
import type { Phone } from '../phone-device';
import { alert } from './alert';
import { appAvailability } from './app-availability';
import { appConfig } from './app-config';
import { appReview } from './app-review';
import { barcodeScanner } from './barcode-scanner';
import { camera } from './camera';
import { cookies } from './cookies';
import { fileOpener } from './file-opener';
import { fileService } from './files';
import { fingerprint } from './fingerprint';
import { authenticationSession, browserTab } from './identity-browser';
import { inAppBrowser } from './in-app-browser';
import { diagnostic, geolocation } from './location';
import { messaging } from './messaging';
import { PluginFailure, type PluginService } from './plug-in';
import { push } from './push';
import { secureHardwareCheck } from './secure-hardware-check';
import { secureStorage } from './secure-storage';
import { settings } from './settings';
import { sharing } from './sharing';
import { statusBar } from './status-bar';
import { touchId } from './touch-id';
import { webViewChecker } from './web-view-checker';
import { wifi } from './wifi';
import {
  databaseAccess,
  localAuth,
  offlinePunch,
  punchMap,
  utilities,
  wifiLocation,
  workforceWebView,
} from './workforce';

/** The plug-ins by the service name in the call. */
const SERVICES: Record<string, PluginService> = {
  SecureStorage: secureStorage,
  CheckSecureHardware: secureHardwareCheck,
  File: fileService,
  TouchID: touchId,
  FingerprintAuth: fingerprint,
  BarcodeScanner: barcodeScanner,
  BrowserTab: browserTab,
  ASWebAuthSession: authenticationSession,
  InAppBrowser: inAppBrowser,
  AppAvailability: appAvailability,
  StatusBar: statusBar,
  PushNotification: push,
  AppConfig: appConfig,
  WebViewChecker: webViewChecker,
  Cookies: cookies,
  NativeSettings: settings,
  Notification: alert,
  Camera: camera,
  SocialSharing: sharing,
  FileOpener2: fileOpener,
  WifiWizard2: wifi,
  AppReview: appReview,
  ZuvWebView: workforceWebView,
  Diagnostic: diagnostic,
  Geolocation: geolocation,
  OfflinePunch: offlinePunch,
  DatabaseAccess: databaseAccess,
  LocalAuth: localAuth,
  Utilities: utilities,
  WifiLocation: wifiLocation,
  PZRPunchMap: punchMap,
  VXHelper: messaging,
};

type Call = Extract<FromWebView, { kind: 'call' }>;

/** Runs a page's plug-in call and sends the result to the page. */
export async function runPluginCall(
  phone: Phone,
  view: WebViewName,
  { id, service, action, args }: Call,
): Promise<void> {
  // The own-property checks keep out inherited names: without them, the action "toString" would
  // find a function on any service.
  const run =
    Object.hasOwn(SERVICES, service) && Object.hasOwn(SERVICES[service]!, action) && SERVICES[service]![action];
  // `more` tells the page to keep its callbacks because further results will follow. It is
  // undefined in the last one.
  const result = (succeeded: boolean, value: unknown, more?: boolean) =>
    phone.tell(view, { kind: 'result', id, succeeded, value, more });
  try {
    // Thrown inside the `try`, so the page gets a failure for an unknown name and isn't left
    // waiting.
    if (!run) throw new Refusal(`There is no plug-in "${service}" with an action "${action}".`);
    // `await` lets a service return either a value or a promise. Reports go out first, marked with
    // `more`; the returned value closes the call.
    result(true, await run(args, { phone, view, report: value => result(true, value, true) }));
  } catch (error) {
    if (error instanceof Refusal) phone.log.refused(view, error.message, { service, action });
    // A `PluginFailure` hands its value to the page unchanged, for plug-ins whose callers expect
    // an object or a certain text. Any other error arrives as a string.
    result(false, error instanceof PluginFailure ? error.value : String(error));
  }
}
