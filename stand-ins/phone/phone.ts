/*
 * Builds the phone and carries messages between the pages in the web views, the shell and the
 * plug-ins. The window listener matches each incoming message to a web view by origin and window,
 * `receive` hands it to the shell, the log or a plug-in, and `tell` sends messages back. `loaded`
 * records which views have a page and so decides who can be told anything. The shell starts only
 * if the host is `localhost`; otherwise the page moves there first.
 */
import type { WorkforceSignOnMessage } from '@frame/contracts/workforce-api';
import { FireEvents } from '@shell/common/constants';
import { showSettings, startControls } from './controls';
import { MessageLog } from './message-log';
import { Phone } from './phone-device';
import { cookies } from './plugins/cookies';
import { runPluginCall } from './plugins/in-phone';
import { Screen, setMarker } from './screen';
import { Shell } from './shell';
import { ShellStores } from './stores';
import { WEB_VIEW_NAMES, webViewOrigin, type WebViewName } from './web-views';
import { MARKER, type FromWebView, type ToWebView } from './wire';

/** The page that simulates the phone: it shows the four web views, and acts as the native shell and the plug-ins. */

/** The page in each web view, if it has loaded the bridge. */
const loaded = new Map<WebViewName, number>();
/**
 * Resolvers of a running `reset`, called when the view's page replies with `emptied`.
 */
const emptied = new Map<WebViewName, () => void>();

function tell(view: WebViewName, message: ToWebView): void {
  // The target origin makes the browser drop the message if the frame has since moved to another
  // site.
  if (loaded.has(view)) screen.frame(view).contentWindow!.postMessage(message, webViewOrigin(view, location));
}

/** Clears the storage of the phone and of all web views, and restarts the phone. */
async function reset(): Promise<void> {
  // Each resolver is stored before its message goes out, so the reply finds it. The steps below
  // wait until every loaded page has answered.
  await Promise.all(
    [...loaded.keys()].map(
      view => new Promise<void>(resolve => (emptied.set(view, resolve), tell(view, { kind: 'empty' }))),
    ),
  );
  await cookies.clear();
  // Also removes the phone's settings and UUID, so the reload creates a phone with default
  // settings and a new UUID.
  localStorage.clear();
  location.reload();
}

const screen = new Screen();
const log = new MessageLog(
  document.getElementById('log') as HTMLOListElement,
  document.getElementById('log-filter') as HTMLInputElement,
  document.getElementById('show-lines') as HTMLInputElement,
);
/**
 * `changed` holds only the settings just passed to `Phone.change`, while `phone.settings` is
 * already up to date. Switches are compared with `undefined` because `false` is a real new value.
 * The callback uses `shell`, which is created below, so no setting may change before that.
 */
const phone: Phone = new Phone(screen, new ShellStores(localStorage, 'shell'), log, tell, changed => {
  showSettings(phone.settings);
  if (changed.platform) location.reload(); // The bridge reads the platform when a page loads.
  if (changed.exampleHandler !== undefined) {
    setMarker(MARKER.exampleHandler, changed.exampleHandler);
    shell.reloadDrawer();
  }
  if (changed.online === undefined) return;
  screen.showNetwork(changed.online);
  for (const view of loaded.keys()) tell(view, { kind: 'document-event', name: changed.online ? 'online' : 'offline' });
});
const shell = new Shell(phone);

function receive(view: WebViewName, message: FromWebView): void {
  switch (message.kind) {
    case 'loaded':
      // Must come before `tell`, which ignores views that are not in `loaded`.
      loaded.set(view, message.page);
      shell.pageLoaded(view);
      return tell(view, { kind: 'ready', device: { uuid: phone.uuid, online: phone.settings.online } });
    case 'unloaded':
      // A new page may report before the old one's farewell arrives. If page 2 is recorded, a late
      // `unloaded` from page 1 must not remove it.
      if (loaded.get(view) !== message.page) return;
      loaded.delete(view);
      return shell.pageUnloaded(view);
    case 'event':
      return shell.receive(message.text, view);
    case 'log':
      return message.entries.forEach(entry => log.line(view, entry));
    case 'call':
      return void runPluginCall(phone, view, message);
    case 'emptied':
      return emptied.get(view)?.();
  }
}

window.addEventListener('message', (event: MessageEvent<FromWebView | { kind: 'openAddress'; address: string }>) => {
  const { source, origin, data } = event;
  if (data.kind === 'openAddress') {
    const isLocal = /^https?:\/\/([\w-]+\.)*localhost(:\d+)?$/.test(origin);
    if (isLocal && source === screen.frame('browser').contentWindow) screen.closeBrowser(data.address);
    return;
  }
  const view = WEB_VIEW_NAMES.find(name => origin === webViewOrigin(name, location));
  // A page that has just been unloaded has no window.
  const isFromPage = view && (source === screen.frame(view).contentWindow || (!source && data.kind === 'unloaded'));
  if (isFromPage) receive(view, data as FromWebView);
  else if (source === screen.frame('authflow').contentWindow && isWorkforceSignOn(data, origin)) {
    shell.takeWorkforceSignOn(data);
  }
});

/** Only the company's own pages can check whether its user is signed in. */
function isWorkforceSignOn(data: unknown, origin: string): data is WorkforceSignOnMessage {
  const message = data as Partial<WorkforceSignOnMessage> | null;
  const isSignOn = message?.source === 'velquist' && message.action === 'signOnDone';
  // The address in the message must have the sender's own origin; one that cannot be parsed yields
  // `undefined` and never matches.
  return isSignOn && URL.parse(message.vanityUrl ?? '')?.origin === origin;
}

startControls(phone, {
  pause(isPaused) {
    screen.setAsleep(isPaused);
    shell.announce(isPaused ? FireEvents.ON_PAUSE : FireEvents.ON_RESUME);
    // Pages get the pause as a document event too, besides the shell's announcement.
    for (const view of loaded.keys()) tell(view, { kind: 'document-event', name: isPaused ? 'pause' : 'resume' });
  },
  back: () => screen.pressBack(),
  sessionTimeout: () => shell.announce(FireEvents.ON_SESSION_TIMEOUT),
  inactivityTimeout: () => shell.announce(FireEvents.ON_USER_INACTIVITY_TIMEOUT, { userInitiated: false }),
  reset: () => void reset(),
});
screen.showNetwork(phone.settings.online);
if (location.hostname === 'localhost') {
  // The markers are set before the shell starts, because the bridge reads the platform while a
  // page loads.
  setMarker(MARKER[phone.settings.platform], true);
  setMarker(MARKER.exampleHandler, phone.settings.exampleHandler);
  shell.start();
} else {
  location.hostname = 'localhost'; // The web views' host names are subdomains of this one.
}
