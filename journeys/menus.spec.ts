/*
 * Tests how the shell gathers the menus of several products, stores them and follows a sign-out.
 * The first four tests put an almost empty page into the authflow and content frames. There,
 * signIn plays the part of the sign-in app through the page library, and savedLabels reads the
 * stored menu. The browser context holds routes, cookies and storage, so closing the phone and
 * opening another in the same context acts as a restart. The last test takes its context from
 * signInOnPhone and runs without these replacements.
 */
import type { BrowserContext, FrameLocator, Page } from 'playwright-core';
import type { MenuModule } from '@shell/chrome/menu-model';
import type {} from '@shell/common/lumeno-common';
import type { ProductId } from '@shell/common/lumeno-tenant';
import { injectBridge } from '@stand-ins/phone/server-hooks';
import { COMPANIES, workforceAddress } from '@stand-ins/records';
import { startSystem, webView } from './system';

const system = await startSystem();

/** Replaces the apps: a page that contains only the page library. */
const PAGE = `<!doctype html><html lang="en"><head><title>Test page</title>
<script src="/shell/common/lumeno-common.js"></script></head><body></body></html>`;

/**
 * The name keeps its capital in the address but not in the id: "Inbox" gives tov.inbox and
 * page=Inbox, which the tests look for.
 */
const tab = (name: string, icon: string) => ({
  id: `tov.${name.toLowerCase()}`,
  automationid: `zuv.footer.${name}`,
  type: 'WEB_CORDOVA' as const,
  label: name,
  icon,
  url: `/tovira/index.html?page=${name}`,
  location: 'BottomToolbar' as const,
});
/**
 * The first two entries are placed in the bottom toolbar, the others appear in the drawer. The
 * labels of the latter have characters beyond Latin-1, for which btoa throws, so they get through
 * storage only if they are encoded as bytes before Base64.
 */
const MAIN_MENU: MenuModule = {
  moduleID: 'tov',
  menuItems: [
    tab('Home', 'home'),
    tab('Inbox', 'inbox'),
    { id: 'tov.pay', type: 'WEB_CORDOVA', label: 'Wypłata – źdźbło', url: '/tovira/index.html?page=pay' },
    { id: 'tov.people', type: 'WEB_CORDOVA', label: '従業員名簿', url: '/tovira/index.html?page=people' },
  ],
};
/** Replaces the main product's handler. */
const MAIN_HANDLER = `
const { APP_FLOW, DATA } = window.LumenoCommon;
document.addEventListener('ZUVEvent', ({ detail: { action, data } }) => {
  if (action === 'getMenuItems') {
    DATA.sendMenuItems(window, 'toviraHandler', data.products.includes('tov') ? ${JSON.stringify(MAIN_MENU)} : null);
  }
  if (action === 'signOut') APP_FLOW.signoutResponse(window, 'toviraHandler');
});
sessionStorage.setItem('tovira-handler', 'true');`;

/** Covered iframes aren't rendered, so waiting for `requestAnimationFrame` in them may never end. */
const POLLING = { polling: 50 };

/**
 * Both are set anew for each test. The last test exchanges the context as well, and helpers such
 * as content() read the current phone at the time of the call.
 */
let context: BrowserContext;
let phone: Page;

beforeEach(async () => {
  context = await system.newContext();
  // The routes belong to the context, so they also hold for a phone that is opened later in the
  // same test. The host's first part tells which of the two views is being loaded.
  for (const view of ['authflow', 'content'] as const) {
    await context.route(
      ({ host, pathname }) => host.startsWith(`${view}.`) && pathname.endsWith('index.html'),
      route => route.fulfill({ contentType: 'text/html', body: injectBridge(PAGE, view) }),
    );
  }
  // The replaced handler answers with its menu if the company has this product, and with null if
  // not. It answers in either case, so the shell can tell a product without a menu from one that
  // is silent.
  await context.route('**/handlers/tov/main.js', route =>
    route.fulfill({ contentType: 'text/javascript', body: MAIN_HANDLER }),
  );
});

const breakDown = (path: string) => system.letHappen({ path, status: 503 });

/** Opens the phone and completes the sign-in for a manager who is signed in to the workforce product. */
async function signIn(accessCode: string, products: ProductId[]) {
  // An access code that no company has would make the next line throw.
  const company = COMPANIES.find(candidate => candidate.accessCode === accessCode)!;
  const { account } = company.people.find(person => person.account?.role === 'manager')!;
  const vanityUrl = workforceAddress(company, new URL(system.url).origin);
  phone = await context.newPage();
  await phone.goto(system.url);
  // The request is sent from within the page and with credentials, so that the session cookie ends
  // up in the browser context. The later check of the session depends on that cookie.
  await phone.evaluate(
    ([address, userName, password]) =>
      fetch(`${address}/mobileapp/login`, {
        method: 'POST',
        credentials: 'include',
        body: new URLSearchParams({ userName: userName!, password: password! }),
      }),
    [vanityUrl, account!.userName, account!.password],
  );
  const authflow = phone.frame({ name: 'authflow' })!;
  // Until both objects exist, the calls below would fail on something undefined.
  await authflow.waitForFunction(() => 'LumenoCommon' in window && 'ZUVIdProvider' in window, null, POLLING);
  // The function runs in the frame and cannot see the variables of the test, so its values are
  // passed as arguments. Tenant, user and active products are stored one after the other before
  // authFlowDone, which hands over to the shell and therefore comes last.
  await authflow.evaluate(
    async ([name, products, vanityUrl]) => {
      const { DATA, APP_FLOW, UTIL } = window.LumenoCommon;
      const attributes = UTIL.b64EncodeJSON({ velquist: { vanityUrl } });
      await DATA.upsertTenant(window, 'sign-in', { name, products, attributes });
      await DATA.upsertUser(window, 'sign-in', { velquistID: '1', tenantName: name, loginTimeMS: Date.now() });
      const value = UTIL.b64EncodeJSON(products);
      await DATA.setUserData(window, 'sign-in', { key: 'common.activeProducts', value });
      await APP_FLOW.authFlowDone(window, 'sign-in');
    },
    [accessCode, products, vanityUrl] as const,
  );
  await webView(phone, 'content');
  return {
    vanityUrl,
    drawer: phone.frameLocator('iframe[name="navbar"]'),
    footer: phone.frameLocator('iframe[name="footer"]'),
  };
}

const entry = (drawer: FrameLocator, name: string) => drawer.getByRole('menuitem', { name, exact: true });
/**
 * The frame is looked up for every use, as phone may by then be another page.
 */
const content = () => phone.frame({ name: 'content' })!;
/** Opens the menu, as a menu button in a page does, once there is a menu. */
const openDrawer = (drawer: FrameLocator) =>
  drawer.locator('.menuContainer').evaluate(() => window.LumenoCommon.UI.toggleNav(window, 'home'));

/** The menu entries that the shell stores for all web views, once there are any. */
async function savedLabels(): Promise<string[]> {
  await content().waitForFunction(() => 'LumenoCommon' in window && 'ZUVIdProvider' in window, null, POLLING);
  return content().evaluate(
    () =>
      new Promise<string[]>(resolve => {
        // The listener is added before the subscription is requested, so that an immediate answer
        // is not missed.
        const { DATA, UTIL } = window.LumenoCommon;
        UTIL.listenToZUVEvent(({ detail }) => {
          const { key, value } = (detail.data ?? {}) as { key?: string; value?: string };
          // Other events and answers without a value are ignored. The promise therefore stays open
          // until a menu has been stored, and later answers no longer change its result.
          if (detail.action !== 'getUserDataSubscriptionResponse' || key !== 'MENU_ITEMS' || !value) return;
          resolve(UTIL.b64DecodeJSON<{ label: string }[]>(value).map(({ label }) => label));
        });
        // The result arrives as an event, so the promise of the call itself is not needed.
        void DATA.getUserDataSubscription(window, 'home', { key: 'MENU_ITEMS' });
      }),
  );
}

test('names in any script are stored, and the next start shows them before any product responds', async () => {
  await signIn('BRACKEN', ['tov', 'velquist', 'vocora']);
  // Waits for the menu to be stored, and so has to come before the phone is closed. Further labels
  // are allowed, as the other products add their own.
  expect(await savedLabels()).toEqual(expect.arrayContaining(['Wypłata – źdźbło', '従業員名簿', 'My Timecard']));
  await phone.close();

  // From here on no product's handler loads, so the entries of the second start can come from
  // storage alone.
  await context.route('**/handlers/*/main.js', route => route.abort());
  const { drawer } = await signIn('BRACKEN', ['tov', 'velquist', 'vocora']);
  await openDrawer(drawer);
  await entry(drawer, 'Time & Attendance').click();
  for (const name of ['Wypłata – źdźbło', '従業員名簿', 'My Timecard', 'Sign out']) await entry(drawer, name).waitFor();
});

test('while one product’s server is down, the other’s menu works', async () => {
  // Just the call for the workforce product's menu fails. The labels must then be exactly the four
  // of the main product, in their order.
  await breakDown('/embedded/getMenuItems');
  const { drawer, footer } = await signIn('BRACKEN', ['tov', 'velquist']);
  expect(await savedLabels()).toEqual(['Home', 'Inbox', 'Wypłata – źdźbło', '従業員名簿']);
  await openDrawer(drawer);
  await entry(drawer, '従業員名簿').click();
  await content().waitForURL(/page=people$/);
  await expect.poll(() => entry(drawer, '従業員名簿').getAttribute('aria-current')).toBe('page');
  await footer.getByRole('button', { name: 'Inbox' }).click();
  await content().waitForURL(/page=Inbox$/);
  // The Inbox is a tab in the footer, so no entry of the drawer may stay marked as the current
  // page.
  await expect.poll(() => drawer.locator('[aria-current]').count()).toBe(0);
});

test('a company with only the workforce product has its own tabs, and a session time-out signs the user out', async () => {
  // The line can appear in the console while the sign-in is still running, so the wait is set up
  // beforehand.
  const registration = context.waitForEvent('console', line => line.text().includes('fcm register SUCCESS'));
  const { drawer, footer, vanityUrl } = await signIn('CALDER', ['velquist']);
  await registration;
  // Asks the server with the cookies of the phone, and takes a successful status as the sign of a
  // live session.
  const isSignedIn = () =>
    phone.evaluate(url => fetch(url, { credentials: 'include' }).then(({ ok }) => ok), `${vanityUrl}/session/reset`);
  await footer.getByRole('button', { name: 'Inbox' }).click();
  await content().waitForURL(/controlCenter$/);
  await openDrawer(drawer);
  // The key press puts the focus on My Calendar first. The arrow then moves it to the entry above,
  // which Enter opens, so the menu is tried with the keyboard, too.
  await entry(drawer, 'My Calendar').press('ArrowUp');
  await phone.keyboard.press('Enter');
  await content().waitForURL(/timekeeping\/timecard$/);
  // Without this check, the "false" after the time-out could also mean that there had been no
  // session at all.
  expect(await isSignedIn()).toBe(true);

  await phone.getByRole('button', { name: 'Session time-out' }).click();
  await phone.getByTitle('Sign-in').waitFor();
  // The sign-in may show before the server has ended the session, hence the polling.
  await expect.poll(isSignedIn).toBe(false);
});

test('users who have only the workforce product can open the settings, too, and return to their own pages', async () => {
  const { drawer } = await signIn('CALDER', ['velquist']);
  await content().waitForURL(/\/pzr\/home$/);
  // The settings are part of the real app, so the replaced pages have to go. This cannot happen
  // earlier, as signIn works with the replaced page in the authflow frame.
  await context.unrouteAll();
  await openDrawer(drawer);
  await entry(drawer, 'Settings').click();
  const settings = phone.frameLocator('iframe[name="content"]');
  await settings.getByText('Change Profile Photo').waitFor();
  await settings.locator('ion-back-button').click();
  // The way back leads to the page from which the settings were opened, not to a start page of the
  // main product.
  await content().waitForURL(/\/pzr\/home$/);
});

test('the main product’s own menu opens its pages and is available at once on the next start, and the time-out ends the session on any page', async () => {
  // The parentheses are needed because a statement that begins with a brace would be read as a
  // block.
  ({ phone } = await system.signInOnPhone('employee'));
  context = phone.context();

  let drawer = phone.frameLocator('iframe[name="navbar"]');
  // The drawer is still closed, so the entry is awaited as attached, not as visible.
  await entry(drawer, 'Terms and privacy').waitFor({ state: 'attached' });
  await openDrawer(drawer);
  await entry(drawer, 'Terms and privacy').click();
  await content().waitForURL(/#\/terms-and-privacy$/);
  await expect.poll(() => entry(drawer, 'Terms and privacy').getAttribute('aria-current')).toBe('page');
  // The menu is stored once all products have responded.
  await phone.waitForFunction(
    () => localStorage.getItem('shell')?.includes('common.cache.menuItemsTree'),
    null,
    POLLING,
  );
  await phone.close();

  // Keeps the promise's resolve function within reach, so that the test decides when the handler's
  // file may load. Until then, requests for it wait in the route below.
  let letHandlerLoad = () => {};
  const isAllowed = new Promise<void>(resolve => (letHandlerLoad = resolve));
  await context.route('**/handlers/tov/main.js', async route => {
    await isAllowed;
    await route.continue();
  });
  phone = await context.newPage();
  await phone.goto(system.url);
  drawer = phone.frameLocator('iframe[name="navbar"]');
  // The handler is still held back at this point, so the entry must come from the stored menu.
  await entry(drawer, 'Terms and privacy').waitFor({ state: 'attached' });
  letHandlerLoad();
  // The flag shows that the released handler has run. The following steps then use the menu with
  // all products present, and not a mixture that is about to change.
  await phone
    .frame({ name: 'navbar' })!
    .waitForFunction(() => sessionStorage.getItem('tovira-handler') === 'true', null, POLLING);

  await openDrawer(drawer);
  await entry(drawer, 'Time & Attendance').click();
  await entry(drawer, 'My Timecard').click();
  await content().waitForURL(/timekeeping\/timecard$/);
  await openDrawer(drawer);
  await entry(drawer, 'Settings').click();
  await phone.frameLocator('iframe[name="content"]').locator('ion-back-button').click();
  // The settings were opened from the timecard, so Back must return there even though the page
  // belongs to another product.
  await content().waitForURL(/timekeeping\/timecard$/);
  await phone.getByRole('button', { name: 'Session time-out' }).click();
  // The time-out is triggered from a page of the workforce product, yet the main product's sign-in
  // has to appear.
  await phone.frameLocator('iframe[name="authflow"]').getByRole('button', { name: 'Sign in', exact: true }).waitFor();
});
