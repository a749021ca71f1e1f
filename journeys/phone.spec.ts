/*
 * Exercises the bridge between the phone's shell and its web views, with the app's HTML pages
 * replaced by one small page that keeps the messages it hears. `beforeEach` creates the context
 * with the replacing route, `openPhone` opens the shell in it and returns the sign-in view, and
 * `endSignIn` completes the flow and returns the other three views. The tests then call the page
 * library through `run` and `subscribe`, and observe the effects with `waitToHear`. As `context`
 * and `phone` are shared variables, these steps only work in that order.
 */
import type { BrowserContext, Frame, Page } from 'playwright-core';
import type {} from '@plugins/phone-plugins';
import type {} from '@shell/common/types';
import { injectBridge } from '@stand-ins/phone/server-hooks';
import { webViewOfHost, type WebViewName } from '@stand-ins/phone/web-views';
import { startSystem, webView } from './system';

const system = await startSystem();

/** Replaces the real pages: a page that uses the page library and records the messages it receives. */
const PAGE = `<!doctype html><html lang="en"><head><title>Test page</title>
<script src="/shell/common/lumeno-common.js"></script>
<script>heard = []; document.addEventListener('ZUVEvent', event => heard.push(event.detail));</script>
</head><body></body></html>`;

/** Covered iframes aren't rendered, so waiting for `requestAnimationFrame` in them may never end. */
const POLLING = { polling: 50 };

interface TestPage {
  /**
   * Filled by the inline script of `PAGE` in order of arrival. It starts empty with each page load
   * and isn't cleared in between, so a message heard earlier also satisfies a later `waitToHear`.
   */
  heard: { action: string; sender: string; data?: { key?: string; value?: string } }[];
  // The library as a global variable, as the page's scripts see it.
  // eslint-disable-next-line @typescript-eslint/no-explicit-any
  LumenoCommon: any;
}

let context: BrowserContext;
let phone: Page;

beforeEach(async () => {
  // A new context has its own empty storage, so stored users don't leak from one test into the
  // next. Within a test, closing and reopening the phone keeps the storage.
  context = await system.newContext();
  // Must be registered before the phone opens, or the first views would load the real pages.
  // Scripts such as the page library don't end in `.html` and still come from the server.
  await context.route(
    ({ host, pathname }) => webViewOfHost(host) !== null && pathname.endsWith('.html'),
    route => {
      // The `!` holds because the matcher above has let through only hosts for which
      // `webViewOfHost` finds a view.
      const view = webViewOfHost(new URL(route.request().url()).host)!;
      return route.fulfill({ contentType: 'text/html', body: injectBridge(PAGE, view) });
    },
  );
});

async function view(name: WebViewName): Promise<Frame> {
  const frame = await webView(phone, name);
  // A frame can exist before its scripts have run. Both globals are needed before a test can call
  // the library or read `heard`.
  await frame.waitForFunction(() => 'ZUVIdProvider' in window && 'heard' in window, null, POLLING);
  return frame;
}

/** Opens the phone with this version of the bridge, and completes the sign-in. */
async function openPhone(bridge: 'android' | 'ios' = 'android') {
  phone = await context.newPage();
  await phone.goto(system.url);
  if (bridge === 'ios') {
    await phone.getByLabel('Bridge').selectOption('ios');
    // The views are looked up only after the switch has taken effect, otherwise `view` could
    // return a frame that is about to be replaced.
    await phone.waitForFunction(() => document.querySelector('iframe[name="phone-ios"]'));
  }
  return { authflow: await view('authflow') };
}

async function endSignIn(authflow: Frame) {
  await authflow.evaluate(() => (window as unknown as TestPage).LumenoCommon.APP_FLOW.authFlowDone(window, 'sign-in'));
  return { navbar: await view('navbar'), footer: await view('footer'), content: await view('content') };
}

/**
 * The inner function runs inside the frame and can't see variables of the test, so everything
 * travels as one serialized argument. For example, `run(footer, 'NAV', 'forward', data)` calls
 * `LumenoCommon.NAV.forward(window, 'tester', data)` there, and a returned promise is awaited.
 */
const run = (frame: Frame, group: string, operation: string, data?: unknown) =>
  frame.evaluate(
    ([group, operation, data]) =>
      (window as unknown as TestPage).LumenoCommon[group as string][operation as string](window, 'tester', data),
    [group, operation, data] as const,
  );

const subscribe = (frame: Frame, action: string) =>
  frame.evaluate(name => (window as unknown as TestPage).LumenoCommon.subscribe(window, 'tester', [name]), action);

/**
 * Without a `value`, the action alone decides; with one, the same message must carry both.
 */
const waitToHear = (frame: Frame, action: string, value?: string) =>
  frame.waitForFunction(
    ([action, value]) =>
      (window as unknown as TestPage).heard.some(
        message => message.action === action && (value === undefined || message.data?.value === value),
      ),
    [action, value] as const,
    POLLING,
  );

describe.each(['android', 'ios'] as const)('with the %s bridge', bridge => {
  test('a message and a stored value reach the other web views', async () => {
    const { authflow } = await openPhone(bridge);
    expect(await authflow.evaluate(() => 'ZuvPlatform' in window)).toBe(bridge === 'android');
    const { navbar, footer, content } = await endSignIn(authflow);
    // Has to precede the footer's `forward` below, whose message the navigation bar is expected to
    // hear.
    await subscribe(navbar, 'navigateForward');

    // The footer subscribes before the value is written, so it is told of the change, while the
    // content view asks for the value itself. This covers both ways in which a value reaches
    // another view.
    await run(footer, 'DATA', 'getUserDataSubscription', { key: 'MENU_ITEMS' });
    await run(navbar, 'DATA', 'setUserData', { key: 'MENU_ITEMS', value: 'W10=' });
    expect((await run(content, 'DATA', 'getUserData', { key: 'MENU_ITEMS' })).data.value).toBe('W10=');
    await waitToHear(footer, 'getUserDataSubscriptionResponse', 'W10=');

    await run(footer, 'NAV', 'forward', { id: 'tov.inbox', type: 'WEB', url: '/inbox.html' });
    await waitToHear(navbar, 'navigateForward');
    await content.waitForURL(/content\.localhost.*\/inbox\.html$/);
    // The sign-in view does have `cordova`, as the next test relies on it; the content view must
    // not.
    expect(await content.evaluate(() => 'cordova' in window)).toBe(false);
    await phone.getByRole('button', { name: 'Back', exact: true }).click();
    await content.waitForURL(/\/tovira\/index\.html$/);
  });

  test('after the sign-in, the identity browser returns to the app', async () => {
    const { authflow } = await openPhone(bridge);
    // Added to the routes from `beforeEach`. The page reports the callback address to its parent
    // frame as soon as it loads, in place of a real identity provider.
    await context.route('**/identity-page', route =>
      route.fulfill({
        contentType: 'text/html',
        body: `<script>parent.postMessage({ kind: 'openAddress', address: 'lumeno://oauth-callback?code=1' }, '*')</script>`,
      }),
    );
    const returned = await authflow.evaluate(
      address =>
        new Promise<string>((resolve, reject) => {
          const { browsertab, ASWebAuthSession } = window.cordova!.plugins;
          // Set before the browser opens, so that the callback can't arrive too early. With
          // `browsertab` the address comes back through this global function, with
          // `ASWebAuthSession` through the success callback; both resolve the same promise.
          window.handleOpenURL = resolve;
          if (browsertab) browsertab.openUrl(address, () => undefined, reject);
          else ASWebAuthSession!.start('lumeno', address, resolve, reject);
        }),
      new URL('/identity-page', system.url).href,
    );
    expect(returned).toBe('lumeno://oauth-callback?code=1');
  });
});

test('messages that violate the protocol are rejected and logged', async () => {
  const { authflow } = await openPhone();
  await subscribe(authflow, 'areYouReady');
  const id = await authflow.evaluate(() => window.ZUVIdProvider!.getID() as number);
  const good = { sender: 'tester', senderID: id, requestID: 1, action: 'toggleNav' };
  // Each entry differs from `good` in a single field, so a rejection can have only that one cause.
  const bad = [
    { ...good, action: 'ToggleNav' },
    { ...good, senderID: id + 1 },
    { ...good, sender: '' },
    { ...good, requestID: 'first' },
    { ...good, recipientID: 77 },
  ];
  // The valid message goes last as a marker: once it is heard, the ones before it have already
  // been fired, and the list of heard actions shows whether one of them got through.
  await authflow.evaluate(
    texts => texts.forEach(text => window.ZUVEvent!.fireEvent(text)),
    ['not JSON', ...bad.map(message => JSON.stringify(message)), JSON.stringify({ ...good, action: 'areYouReady' })],
  );
  await waitToHear(authflow, 'areYouReady');
  expect(await authflow.evaluate(() => (window as unknown as TestPage).heard.map(({ action }) => action))).toEqual([
    'areYouReady',
  ]);
  // The text that isn't JSON and the five entries of `bad` make 6; the valid message must not add
  // to them.
  await expect(phone.locator('#log .refused').count()).resolves.toBe(6);
});

test('users find their own data again after the phone was closed', async () => {
  const signIn = async (tovID: string, token?: string) => {
    const { authflow } = await openPhone();
    // The token is stored before `upsertUser` names the user, and must still end up with that
    // user. The second visit of `ann` passes no token and yet reads `YW5u`, while `ben` in between
    // gets undefined.
    if (token) await run(authflow, 'DATA', 'setUserData', { key: 'tov.auth.tokens', value: token });
    await run(authflow, 'DATA', 'upsertUser', { tovID, tenantName: 'ACME' });
    const { data } = await run(authflow, 'DATA', 'getUserData', { key: 'tov.auth.tokens' });
    await phone.close();
    return data.value as string | undefined;
  };
  expect(await signIn('ann', 'YW5u')).toBe('YW5u');
  expect(await signIn('ben')).toBeUndefined();
  expect(await signIn('ann')).toBe('YW5u');
});

test('the controls change the plug-ins’ results and the network', async () => {
  const { authflow } = await openPhone();
  // Both callbacks resolve the promise, so an error code comes back as a plain value to compare
  // instead of a rejection.
  const verify = () =>
    authflow.evaluate(
      () =>
        new Promise(resolve =>
          window.FingerprintAuth!.encrypt({ clientId: 'test' }, () => resolve('verified'), resolve),
        ),
    );
  expect(await verify()).toBe('FINGERPRINT_ERROR');
  await phone.getByLabel('Biometrics').selectOption('success');
  expect(await verify()).toBe('verified');

  const reach = (address: string) =>
    authflow.evaluate(
      url =>
        fetch(url).then(
          ({ ok }) => ok,
          () => 'no connection',
        ),
      address,
    );
  const ownFile = '/shell/common/lumeno-common.js';
  const server = new URL('/stand-ins/demo.json', system.url).href;
  expect(await reach(server)).toBe(true);
  await phone.getByLabel('Online').uncheck();
  // The checkbox belongs to the shell's page, so wait until the view itself has noticed the
  // change.
  await authflow.waitForFunction(() => !navigator.onLine, null, POLLING);
  expect(await reach(server)).toBe('no connection');
  // The relative address resolves against the view's own host. Files of the app must stay
  // reachable offline, while the server's address must not.
  expect(await reach(ownFile)).toBe(true);
  // A request through the bridge doesn't reject without a network; it answers with the response
  // code 0.
  expect((await run(authflow, 'DATA', 'httpRequest', { url: server, method: 'GET' })).data.responseCode).toBe(0);
});
