/*
 * Drives a product that runs in an iframe inside an app, through Playwright, and checks what
 * reaches the server. All journeys share one started system, but each signs in a different user.
 * The phone journeys work on nested layers: the outer page with the phone's controls, the app in
 * its content frame, and the product in a frame within that. Failures are switched on by path and
 * status just before the step that should meet them.
 */
import type { Frame, Page } from 'playwright-core';
import { modalsClosed, open, startSystem } from './system';

const system = await startSystem();

/**
 * Skips the iframes of pages that Ionic keeps in the document but hides; a second match would make
 * Playwright's strict locators throw.
 */
const framed = (app: Frame | Page) => app.frameLocator('pzr-app-container-page:not(.ion-page-hidden) iframe');
/**
 * `exact` counts only for strings, so "Punch" doesn't match "Punch map", while `/back/i` matches
 * anywhere in the name.
 */
const press = (view: Pick<Frame, 'getByRole'>, name: string | RegExp) =>
  view.getByRole('button', { name, exact: true }).click();
const title = (app: Frame | Page, name: string) => app.getByRole('heading', { name, exact: true }).waitFor();

test('on the phone, the product opens with the user signed in, and can use the phone’s functions', async () => {
  const { phone, navbar, content } = await system.signInOnPhone('zoe.marchetti');
  const dialog = phone.locator('#dialog');
  await phone.fill('[name=scannedText]', 'BADGE-7');
  // `fill` only sends an input event; the change event comes when the field loses the focus.
  await phone.locator('[name=scannedText]').blur();
  await phone.selectOption('[name=locationPermission]', 'allowed');

  await open(content, 'search');
  await content.getByRole('searchbox').fill('Time & Attendance');
  await content.locator('zuv-list-item[data-automation-id=PzrTIMEANDATTENDANCE]').click();
  const product = framed(content);
  await product.getByText('Hello, Zoë').waitFor();
  await title(content, 'Home');

  await press(product, 'Punch');
  await product.getByText('Punched on the network Standin Office.').waitFor();
  await press(product, 'Scan a code');
  await product.getByText('Scanned: BADGE-7').waitFor();

  await press(product, 'Messages');
  const link = phone.locator('#browser-address[href*="/vocora/?payload="]');
  // `searchParams` undoes the URL encoding, which `atob` couldn't read.
  const payload = new URL((await link.getAttribute('href'))!).searchParams.get('payload')!;
  expect(JSON.parse(atob(payload))).toMatchObject({ feature: 'TILE_CLICK', launchedBy: 'QDL' });
  await phone.click('#close-browser');

  await product.getByRole('link', { name: 'My Timecard' }).click();
  await title(content, 'My Timecard');
  await press(product, 'Punch map');
  await dialog.getByText('would now draw a map').waitFor();
  await press(dialog, 'Close');
  await press(product, 'Export');
  // By default `waitFor` wants a visible element; here it is enough that the link exists.
  await phone.locator('#browser-address[href^="blob:"]').waitFor({ state: 'attached' });
  await phone.click('#close-browser');

  // The first step back leads to the product's start page, the second leaves the product.
  await press(content, /back/i);
  await product.getByText('Hello, Zoë').waitFor();
  await press(content, /back/i);
  await content.waitForURL(/#\/home$/);

  // Read before the sign-out, so that the same token can be tried afterwards.
  const { value: token } = (await phone.context().cookies()).find(({ name }) => name === 'workforce_session')!;
  const sessionStatus = async () =>
    (await fetch(`${system.url}/workforce/bracken/embedded/startup`, { headers: { authorization: `Bearer ${token}` } }))
      .status;
  expect(await sessionStatus()).toBe(200);
  // A dispatched event also reaches an entry that is not visible, where `click` would wait.
  await navbar.getByText('Sign out').dispatchEvent('click');
  await expect.poll(sessionStatus).toBe(401);
});

test('in a browser a failure can be retried, and a lost session is renewed', async () => {
  await system.letHappen({ path: '/embedded/login', status: 503 });
  const page = await system.signIn('jose.alvarez');
  await open(page, 'pzr/MY_TIME_OFF');
  await page.getByText('This page couldn’t be loaded.').waitFor();
  await system.endFaults();
  // Simulates a browser that blocks cookies in iframes.
  await system.letHappen({ path: '/embedded/startup', status: 401 });
  await press(page, 'Try again');
  await page.getByText('If cookies from other sites are blocked').waitFor();
  await system.endFaults();
  await press(page, 'Try again');
  await framed(page).getByText('hours left').first().waitFor();

  await page.context().clearCookies({ name: 'workforce_session' });
  // Listens before the press, because a response that comes earlier would be missed.
  const renewed = page.waitForResponse(/embedded\/login/);
  await press(page, 'Reload');
  expect((await renewed).status()).toBe(200);
  await framed(page).getByText('hours left').first().waitFor();
});

test('three offline punches reach the server once, after a restart and a failed upload', async () => {
  const { phone, content } = await system.signInOnPhone('idris.kamara');
  const app = phone.frameLocator('iframe[name=content]');
  await open(content, 'pzr/MY_TIMECARD');
  await phone.waitForFunction(() => Object.keys(localStorage).some(key => key.includes('PERSON_ID')));
  const rows = framed(content).getByRole('listitem');
  // `count` doesn't wait, so the page must be complete first.
  await framed(content).getByRole('button', { name: 'Export' }).waitFor();
  const before = await rows.count();
  await open(content, 'home');
  await phone.uncheck('[name=online]');

  for (const count of [1, 2, 3]) {
    await press(app, 'Offline punch');
    // Only the second punch is a transfer, which gives the middle entry of `transfers` below.
    if (count === 2) {
      // What the list needs must have been loaded before.
      await phone.context().setOffline(true);
      await app.locator('zuv-select').click();
      await app.getByText('North Warehouse').locator('visible=true').click();
      await phone.context().setOffline(false);
    }
    await press(app, 'Punch');
    if (count === 1) {
      await press(app, 'Share my Location');
      await press(phone.locator('#dialog'), 'Allow');
    }
    await app.getByRole('button', { name: `View offline punches (${count})` }).waitFor();
    await modalsClosed(app);
  }

  await phone.reload();
  await app.getByRole('button', { name: 'View offline punches (3)' }).waitFor();
  // Fails one upload only, so the next attempt gets through.
  await system.letHappen({ path: '/embedded/offlinePunches', status: 503, times: 1 });
  const uploads: { transferString?: string }[][] = [];
  // Requests are recorded when they are sent, so the failed attempt counts, too.
  phone.on('request', request => {
    if (request.url().endsWith('/offlinePunches')) uploads.push(request.postDataJSON().punches);
  });
  await phone.check('[name=online]');
  await app.getByText('couldn’t be uploaded yet').waitFor();
  await app.getByText('Your offline punches were uploaded').waitFor();
  const transfers = [undefined, 'NORTH_WAREHOUSE', undefined];
  // Two equal entries: the failed upload and its repetition, each with all three punches in order.
  expect(uploads.map(punches => punches.map(punch => punch.transferString))).toEqual([transfers, transfers]);

  // The reload has detached the frame in `content`; `app` is a locator and finds the new one
  // itself.
  const restarted = phone.frame({ name: 'content' })!;
  await open(restarted, 'pzr/MY_TIMECARD');
  // With 5 rows before, 8 are expected; punches stored twice would give 11.
  await expect.poll(() => framed(restarted).getByRole('listitem').count()).toBe(before + 3);
  expect(await app.getByText('View offline punches').count()).toBe(0);
});
