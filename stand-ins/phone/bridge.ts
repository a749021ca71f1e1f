import { installPlugins } from './plugins/on-page';
import { emptyStorage, ensureStorage } from './storage';
import { MARKER, type FromWebView, type Platform, type ToWebView } from './wire';
import { WEB_VIEWS, type WebViewName } from './web-views';

/**
 * The first script of every page in a web view. It adds the shell's objects to `window` and forwards their calls and
 * events to and from the phone, which is the parent page. Outside the phone it does nothing.
 */

/**
 * Checks for one of the phone's marker iframes, the only information about the phone that a page can read
 * synchronously.
 */
function hasMarker(name: string): boolean {
  if (window.parent === window) return false;
  try {
    return !!(window.parent as unknown as Record<string, unknown>)[name];
  } catch {
    return false; // A cross-origin parent throws if it has no frame with this name.
  }
}

/** How long log entries are collected, in milliseconds. */
const LOG_DELAY = 200;

function start(view: WebViewName, platform: Platform): void {
  const phoneOrigin = `${location.protocol}//localhost${location.port && `:${location.port}`}`;
  const send = (message: FromWebView) => {
    window.parent.postMessage(message, phoneOrigin);
  };
  const page = performance.timeOrigin;
  const fireEvent = (text: string) => send({ kind: 'event', text });

  let entries: string[] = [];
  const sendEntries = () => {
    if (entries.length) send({ kind: 'log', entries });
    entries = [];
  };
  // A native log takes an entry faster than another page does. Apps write hundreds while they start.
  const log = (text: string) => {
    if (entries.push(text) === 1) setTimeout(sendEntries, LOG_DELAY);
  };

  ensureStorage();
  // Pages can't rely on these objects when their scripts run: the shell adds them at any time in the first 15 seconds.
  const addBridge = () => {
    window.ZUVIdProvider = { getID: () => WEB_VIEWS[view].id };
    if (platform === 'android') {
      window.ZuvPlatform = {};
      window.ZUVEvent = { fireEvent };
      window.ZUVMobileLog = { log };
    } else {
      window.webkit = {
        messageHandlers: { ZUVEvent: { postMessage: fireEvent }, ZUVMobileLog: { postMessage: log } },
      };
    }
  };
  document.addEventListener('DOMContentLoaded', addBridge, { once: true });

  const plugins = hasMarker(MARKER.withoutPlugins) && view === 'content' ? null : installPlugins(platform, send);

  window.addEventListener('message', (event: MessageEvent<ToWebView>) => {
    if (event.source !== window.parent || event.origin !== phoneOrigin) return;
    const message = event.data;
    if (message.kind === 'message') {
      document.dispatchEvent(new CustomEvent('ZUVEvent', { detail: message.message, bubbles: true }));
    } else if (message.kind === 'empty') {
      void emptyStorage().then(() => send({ kind: 'emptied' }));
    } else {
      plugins?.receive(message);
    }
  });
  if (view === 'navbar' && hasMarker(MARKER.exampleHandler)) {
    // Loads the example handler, as a developer build of the shell does. The drawer's own page never loads it.
    const script = Object.assign(document.createElement('script'), { src: '/handlers/example-handler.js' });
    document.addEventListener('DOMContentLoaded', () => document.body.append(script));
  }
  window.addEventListener('pagehide', () => {
    sendEntries();
    send({ kind: 'unloaded', page });
  });
  send({ kind: 'loaded', page });
}

const view = new URL((document.currentScript as HTMLScriptElement).src).searchParams.get('view') as WebViewName;
const platform = (['android', 'ios'] as const).find(name => hasMarker(MARKER[name]));
if (platform && view in WEB_VIEWS) start(view, platform);
