/*
 * Installs the plug-ins on a page and links them with the phone. Functions that need the phone go
 * through `exec`, which keeps the callbacks under a new id and sends a message; `receive` later
 * finds them by that id. The page counts as ready only after the phone's "ready" message, which
 * brings the device facts and the network state.
 */
import type { PhoneWindow } from '@plugins/phone-plugins';
import type { FromWebView, Platform, ToWebView } from '../wire';
import { installProductPlugins } from '@plugins/install';
import { installAlert } from './alert';
import { installAppAvailability } from './app-availability';
import { installAppConfig } from './app-config';
import { installAppReview } from './app-review';
import { installBarcodeScanner } from './barcode-scanner';
import { installCamera } from './camera';
import { installCookies } from './cookies';
import { installDevice } from './device';
import { installFileOpener } from './file-opener';
import { installFiles } from './files';
import { installFingerprint } from './fingerprint';
import { installIdentityBrowser } from './identity-browser';
import { installInAppBrowser } from './in-app-browser';
import { installKeyboard } from './keyboard';
import { installLocation } from './location';
import { installNetwork } from './network';
import type { PluginPage } from './plug-in';
import { installPush } from './push';
import { installSecureHardwareCheck } from './secure-hardware-check';
import { installSecureStorage } from './secure-storage';
import { installSettings } from './settings';
import { installSharing } from './sharing';
import { installStatusBar } from './status-bar';
import { installTouchId } from './touch-id';
import { installWebViewChecker } from './web-view-checker';
import { installWifi } from './wifi';
import { installWorkforceWebView } from './workforce';

/**
 * Either callback may be missing: closing the in-app browser, for example, passes null for both.
 */
interface OpenCall {
  succeed?: ((value: unknown) => void) | null;
  fail?: ((error: unknown) => void) | null;
}

/** Adds the plug-ins to the page. Returns the function that receives the phone's messages to them. */
export function installPlugins(platform: Platform, send: (message: FromWebView) => void) {
  const calls = new Map<number, OpenCall>();
  // The ids continue from page to page, so that the response to a previous page's call can't be mistaken for a new one.
  let lastCall = Date.now();
  const exec: PluginPage['exec'] = (succeed, fail, service, action, args = []) => {
    // Stored before the message is sent, so the callbacks are in place whenever the answer comes.
    calls.set(++lastCall, { succeed, fail } as OpenCall);
    // Converts arguments to JSON and back, because a phone also passes only JSON. Files are the exception.
    const plain = args.map(arg => (arg instanceof Blob ? arg : (JSON.parse(JSON.stringify(arg ?? null)) as unknown)));
    // A missing argument has become null by now, which is why services read their options with `??
    // {}`.
    send({ kind: 'call', id: lastCall, service, action, args: plain });
  };

  // Must exist before the installers run, because several of them add their functions to
  // `window.cordova` or its `plugins`.
  window.cordova = {
    platformId: platform,
    version: '13.0.0',
    exec: exec as NonNullable<PhoneWindow['cordova']>['exec'],
    plugins: {},
  } as unknown as NonNullable<PhoneWindow['cordova']>;
  window.plugins = {};
  const page: PluginPage = { window, platform, exec };
  // These two are installed outside the loop because `receive` needs what they return.
  const device = installDevice(page);
  const network = installNetwork(page);
  for (const install of [
    installSecureStorage,
    installSecureHardwareCheck,
    installFiles,
    installTouchId,
    installFingerprint,
    installBarcodeScanner,
    installIdentityBrowser,
    installInAppBrowser,
    installAppAvailability,
    installStatusBar,
    installKeyboard,
    installPush,
    installAppConfig,
    installWebViewChecker,
    installCookies,
    installSettings,
    installAlert,
    installCamera,
    installSharing,
    installFileOpener,
    installWifi,
    installLocation,
    installAppReview,
    installWorkforceWebView,
  ]) {
    install(page);
  }
  installProductPlugins(window);
  const reportReady = installDeviceReady();

  return {
    receive(message: ToWebView): void {
      // The uuid and the network state are set first, so that "deviceready" listeners already find
      // them.
      if (message.kind === 'ready') {
        device.fill(message.device);
        network.setOnline(message.device.online);
        reportReady();
      } else if (message.kind === 'result') {
        // An id without an entry, such as one from a previous page, is ignored. An interim result
        // leaves the entry in place; the final one removes it, so callbacks don't pile up.
        const call = calls.get(message.id);
        if (!message.more) calls.delete(message.id);
        if (message.succeeded) call?.succeed?.(message.value);
        else call?.fail?.(message.value);
      } else if (message.kind === 'document-event') {
        // The state changes before the event is dispatched, so a listener that reads
        // `navigator.onLine` gets the new value. `setOnline` notifies the window, the next line
        // the document.
        if (message.name === 'online' || message.name === 'offline') network.setOnline(message.name === 'online');
        document.dispatchEvent(new Event(message.name));
      } else if (message.kind === 'open-address') {
        // Pages that don't define this function simply miss the address.
        window.handleOpenURL?.(message.address);
      }
    },
  };
}

/**
 * "deviceready" fires once the document is parsed and the phone has responded. Listeners that are added later are
 * called at once.
 */
function installDeviceReady(): () => void {
  let isReady = false;
  // The browser's own function, kept for all other listeners and for the one below.
  const addEventListener = document.addEventListener.bind(document);
  document.addEventListener = (type: string, listener: EventListener, options?: boolean | AddEventListenerOptions) => {
    // Called in a later task, so the code that adds the listener finishes first, as it would with
    // a real event.
    if (type === 'deviceready' && isReady) setTimeout(() => listener(new Event(type)));
    else addEventListener(type, listener, options);
  };
  // The document must still be loading at this point: once "DOMContentLoaded" has passed, this
  // promise never resolves. It also lets the phone answer before or after parsing ends.
  const parsed = new Promise<void>(resolve => addEventListener('DOMContentLoaded', () => resolve(), { once: true }));
  return () =>
    void parsed.then(() => {
      // Set before the event, because a listener added during the dispatch wouldn't be reached by
      // it. With the flag set, it gets its own call.
      isReady = true;
      document.dispatchEvent(new Event('deviceready'));
    });
}
