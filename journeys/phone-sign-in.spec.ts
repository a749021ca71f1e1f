/*
 * Covers the way from the first start of the phone's app through finding a company and signing in
 * to the products, and back out again. Each test gets a new browser context, whose storage plays
 * the part of the phone's memory: closing a page and opening another in the same context is a
 * restart of the app. Results are read from what the shell shows, from its message log and from
 * the user data it stores. Sign-in takes place either in the identity server's frame or, for the
 * company with only the workforce product, in the sign-in frame itself.
 */
import { devices, type BrowserContext, type FrameLocator, type Page } from 'playwright-core';
import { AuthPath } from '@frame/contracts/auth-paths';
import type {} from '@shell/common/lumeno-common';
import { COMPANIES, isUser, workforceAddress } from '@stand-ins/records';
import { giveCredentials, startSystem } from './system';

const system = await startSystem();

/** From the first start of the phone's app to the company's products, and back. */
const [BRACKEN, HAUTRIVE, CALDER] = COMPANIES as [(typeof COMPANIES)[0], (typeof COMPANIES)[0], (typeof COMPANIES)[0]];

let context: BrowserContext;
let phone: Page;

beforeEach(async () => {
  context = await system.newContext();
});

/**
 * Finds the frame by name at each use, so it still works after a reload or in a new page.
 */
const view = (name: string): FrameLocator => phone.frameLocator(`iframe[name=${name}]`);
const button = (name: string, frame = view('authflow')) => frame.getByRole('button', { name, exact: true });
function userOf(company: (typeof COMPANIES)[0], index = 0) {
  // The index counts only those people of the company who are users. One beyond the last user
  // throws an error here.
  const { userName, password } = company.people.filter(isUser)[index]!.account;
  return { name: userName, password };
}

async function openPhone(): Promise<void> {
  // Opens a page in the current context, so whatever an earlier page has stored there is still
  // present.
  phone = await context.newPage();
  await phone.goto(system.url);
}

async function enterCompany(code: string): Promise<void> {
  await view('authflow').getByRole('textbox').fill(code);
  await button('Continue').click();
}

/** Starts the phone's app for the first time, up to the sign-in button. */
async function findCompany(company = BRACKEN): Promise<void> {
  await openPhone();
  await button('Skip').first().click();
  await enterCompany(company.accessCode);
  await button('Sign in').waitFor();
}

async function signIn(user = userOf(BRACKEN)): Promise<void> {
  await button('Sign in').click();
  await giveCredentials(view('browser'), user);
}

/** Waits until the shell has taken over: the products' pages are visible, and the sign-in is hidden. */
const productsShow = () => phone.locator('#sign-in.is-away').waitFor({ state: 'attached' });
/**
 * Waits for the sign-in to be visible, while the counterpart above needs its hidden element only
 * to be in the DOM.
 */
const signInShows = () => phone.locator('#sign-in:not(.is-away)').waitFor();

/**
 * Reads the count once, so tests wait for the products or the sign-in before they call it. The log
 * starts empty with each page, so sign-ins before a reload don't count.
 */
const messages = (name: string) => phone.locator('#log').getByText(name, { exact: true }).count();

interface Kept {
  users: { data: Record<string, string | undefined> }[];
}

/** The data that the shell stores for the signed-in user. */
async function userData(key: string): Promise<unknown> {
  // Each value is stored as JSON in Base64 inside the shell's own JSON, so it is decoded in two
  // steps. A key without a value gives undefined and is not decoded.
  const kept = JSON.parse((await phone.evaluate(() => localStorage.getItem('shell')))!) as Kept;
  const value = kept.users[0]!.data[key];
  return value && JSON.parse(atob(value));
}

test.each([
  { company: BRACKEN, products: ['tov', 'velquist', 'vocora'] },
  { company: HAUTRIVE, products: ['tov'] },
])('a user of $company.name comes to all his products', async ({ company, products }) => {
  await findCompany(company);
  await signIn(userOf(company));
  await productsShow();
  expect(await messages('authflow: authFlowDone')).toBe(1);
  expect(await userData('common.activeProducts')).toEqual(products);
  expect(await userData('common.i18n')).toMatchObject({ locale: expect.stringMatching(/^[a-z]{2}_[A-Z]{2}$/) });
});

test('a company with only the workforce product is found by its URL, and its users sign in on its own page', async () => {
  await openPhone();
  await button('Skip').first().click();
  await enterCompany(workforceAddress(CALDER, new URL(system.url).origin));
  // This company's users give their password in the sign-in frame, with no separate browser frame
  // and no "Sign in" button before it.
  await giveCredentials(view('authflow'), userOf(CALDER));
  await productsShow();
  await view('content').getByRole('heading', { name: 'Home' }).waitFor();

  // Home must come back without any credentials, which shows that the session outlasts a reload.
  await phone.reload();
  await view('content').getByRole('heading', { name: 'Home' }).waitFor();
});

test('users who must also unlock the phone can sign in again after they have cancelled that', async () => {
  await openPhone();
  await button('Skip').first().click();
  await enterCompany(workforceAddress(CALDER, new URL(system.url).origin));
  const sian = userOf(CALDER, 2);
  await giveCredentials(view('authflow'), sian);
  // Cancelling must lead back to the sign-in form and not to a dead end, since the same
  // credentials are entered again below.
  await phone.getByRole('button', { name: 'Cancel' }).click();
  await button('OK').click();
  await giveCredentials(view('authflow'), sian);
  await phone.getByRole('button', { name: 'Right code' }).click();
  await productsShow();
});

test('typed text goes into the identity server’s form, not into the sign-in page behind it', async () => {
  await findCompany();
  await button('Sign in').click();
  // The test never clicks the field. Keys go to the element with the focus, so it first waits
  // until the form has taken the focus by itself.
  await view('browser').locator('[name=userName]:focus').waitFor();
  await phone.keyboard.type('priya');
  expect(await view('browser').locator('[name=userName]').inputValue()).toBe('priya');
});

test('users stay signed out even if the request to the workforce product fails, also after a restart', async () => {
  await openPhone();
  await button('Skip').first().click();
  await enterCompany(workforceAddress(CALDER, new URL(system.url).origin));
  await giveCredentials(view('authflow'), userOf(CALDER));
  await view('content').getByRole('heading', { name: 'Home' }).waitFor();
  // The menu is awaited so that the products have loaded before the session ends.
  await view('navbar').locator('[data-moduleid=vlq]').first().waitFor({ state: 'attached' });

  await system.letHappen({ path: '/user/logout', status: 500 });
  await phone.getByRole('button', { name: 'Session time-out' }).click();
  // The user may want to choose another company.
  const address = workforceAddress(CALDER, new URL(system.url).origin);
  const knownAddress = () => view('authflow').getByRole('textbox').inputValue();
  // The address of the company must be filled in again although the logout request fails. It
  // appears only after a moment, so it is polled.
  await expect.poll(knownAddress).toBe(address);
  await phone.reload();
  await expect.poll(knownAddress).toBe(address);
  // The log is that of the reloaded page, so 0 means that the restart has not signed the user in
  // again.
  expect(await messages('authflow: authFlowDone')).toBe(0);
});

test('users are still signed in after they close and reopen the phone’s app', async () => {
  await findCompany();
  await signIn();
  await productsShow();
  // Closes only the page. The context and its storage remain, and the new page must show the
  // products without credentials.
  await phone.close();

  await openPhone();
  await productsShow();
  expect(await messages('authflow: authFlowDone')).toBe(1);
});

test('users can sign in even if the workforce and the messaging product are down', async () => {
  await system.letHappen({ path: '/mobileapp/signon', status: 503 });
  await system.letHappen({ path: '/core-svc/auth/token', status: 503 });
  await findCompany();
  await signIn();
  await productsShow();
  expect(await messages('authflow: authFlowDone')).toBe(1);
  // Of the three products this company has otherwise, the two that can't be reached are left out,
  // and the sign-in is still completed.
  expect(await userData('common.activeProducts')).toEqual(['tov']);
});

test('users can try again after a disabled company and after closing the identity server’s page', async () => {
  await system.letHappen({ accessCode: 'HAUTRIVE', mobileAppEnabled: false });
  await openPhone();
  await button('Skip').first().click();
  await enterCompany('HAUTRIVE');
  await view('authflow').getByText('Check back soon!').waitFor();
  await button('Close').click();
  await enterCompany('BRACKEN');

  await button('Sign in').click();
  // The page must have loaded before it is closed, so that the user breaks off a sign-in that has
  // really begun.
  await view('browser').locator('[name=password]').waitFor();
  await phone.locator('#close-browser').click();
  await signIn();
  await productsShow();
});

/** Signs in on a phone with fingerprint or face recognition, and accepts the offer to use it. */
async function signInAndEnrol(bridge: 'android' | 'ios' = 'android'): Promise<void> {
  await openPhone();
  await phone.getByLabel('Bridge').selectOption(bridge);
  await phone.getByLabel('Biometrics').selectOption('success');
  // The bridge and the kind of biometrics are chosen before the reload, so the app starts with
  // them.
  await phone.reload();
  await button('Skip').first().click();
  await enterCompany('BRACKEN');
  await signIn();
  await button('Yes').click();
  await productsShow();
}

test.each([
  { bridge: 'android', device: 'Pixel 7', name: 'Fingerprint', mode: 'md' },
  { bridge: 'ios', device: 'iPhone 15', name: 'Face ID', mode: 'ios' },
] as const)('$name opens the app; a stranger’s does not, and the next try may', async options => {
  const { bridge, device, name, mode } = options;
  // Ionic uses the style of the phone on which it runs.
  context = await system.newContext({ userAgent: devices[device]!.userAgent });
  await signInAndEnrol(bridge);
  // The platform must have reached the app in the inner frame too, not just the shell around it.
  await view('content').locator(`html[mode=${mode}]`).waitFor({ state: 'attached' });
  // Recognition is still set to succeed, so the products must appear with no button pressed.
  await phone.reload();
  await productsShow();

  await phone.getByLabel('Biometrics').selectOption('fail');
  await phone.reload();
  await phone.getByLabel('Page logs').check();
  // The app asks for it automatically, then the user tries again.
  const refusals = phone.locator('#log').getByText('Could not verify fingerprint');
  // The first refusal comes from the automatic request and the second from the button. Waiting for
  // each by its position keeps the first from being taken for the second.
  await refusals.nth(0).waitFor({ state: 'attached' });
  await button(`Sign in with ${name}`).click();
  await refusals.nth(1).waitFor({ state: 'attached' });
  await phone.getByLabel('Biometrics').selectOption('success');
  // There is no reload between the refusals and the last try, so the count must go from 0 to 1 on
  // the same page.
  expect(await messages('authflow: authFlowDone')).toBe(0);
  await button(`Sign in with ${name}`).click();
  await productsShow();
  expect(await messages('authflow: authFlowDone')).toBe(1);
});

test('a fingerprint renews an expired token with a single request', async () => {
  await signInAndEnrol();
  await phone.close();
  // Moves the clock an hour ahead before the app is reopened, so the token it has kept is out of
  // date when it starts.
  await context.clock.setSystemTime(Date.now() + 60 * 60 * 1000);
  const renewals: string[] = [];
  // Listens on the context and before the page opens, so requests from each frame are seen from
  // the start.
  context.on('request', request => {
    if (request.url().endsWith(AuthPath.refresh)) renewals.push(request.url());
  });

  await openPhone();
  await button('Sign in with Fingerprint').click();
  await productsShow();
  expect(renewals).toHaveLength(1);
});

test('the next user finds no data of the previous one, and has to sign in', async () => {
  await findCompany();
  await signIn(userOf(BRACKEN, 0));
  await productsShow();
  // Stores a value as the first user, in the same Base64 form that userData decodes.
  await phone.frame({ name: 'authflow' })!.evaluate(async () => {
    await window.LumenoCommon.DATA.setUserData(window, 'journey', { key: 'tov.shortcuts', value: btoa('["his"]') });
  });
  // Proves that the value was stored. Without this, finding nothing for the second user would say
  // little.
  expect(await userData('tov.shortcuts')).toEqual(['his']);
  await phone.getByRole('button', { name: 'Session time-out' }).click();
  await signInShows();

  // Another user of the same company. The company is still known, so no code is entered.
  await signIn(userOf(BRACKEN, 1));
  await productsShow();
  expect(await userData('tov.shortcuts')).toBeUndefined();
});

test('after a change of the company, no token goes to the former one, and the new company’s app opens', async () => {
  await findCompany(BRACKEN);
  await signIn();
  await productsShow();
  await view('content').getByRole('button', { name: 'Menu' }).click();
  await view('navbar').getByText('Sign out').click();
  await signInShows();
  await button(`Company Access Code: ${BRACKEN.accessCode}`).click();
  await button('Yes, clear it').click();

  const misled: string[] = [];
  // Starts after the sign-out and before the new code is entered, so rightful requests of the
  // first session are not counted. Requests to the former company without a token are allowed.
  context.on('request', request => {
    if (request.url().includes('/gateway/bracken') && request.headers()['authorization']) misled.push(request.url());
  });
  await enterCompany(HAUTRIVE.accessCode);
  await signIn(userOf(HAUTRIVE));
  await productsShow();
  // Waits until the new company's app has loaded, so that there was time for a misdirected request
  // before the list is checked.
  await view('content').getByRole('link', { name: 'Pay', exact: true }).waitFor();
  expect(misled).toEqual([]);
  // Both sign-ins took place on the same page without a reload, so the log has two messages.
  expect(await messages('authflow: authFlowDone')).toBe(2);
  // The menu has to be there first, or the count of 0 below would also be true of a menu that is
  // still empty.
  await view('navbar').locator('[data-moduleid=tov]').first().waitFor({ state: 'attached' });
  expect(await view('navbar').locator('[data-moduleid=vlq]').count()).toBe(0);
});

test('a user whose feature flags can’t be loaded stays in the app, and gets their pages when the network is back', async () => {
  await findCompany();
  await system.letHappen({ path: '/api/v1/featureflags', status: 503 });
  await signIn();
  await productsShow();
  const shortcut = (name: string) => view('content').getByRole('link', { name, exact: true });
  // Without feature flags, only pages for everybody are there.
  await shortcut('Settings').waitFor();
  // Read once, but only after "Settings" has shown that the shortcuts have been drawn.
  expect(await shortcut('Pay').count()).toBe(0);

  // The fault ends before the connection returns, because that return is what makes the app ask
  // again. The page is not reloaded.
  await system.endFaults();
  await phone.getByLabel('Online').uncheck();
  await phone.getByLabel('Online').check();
  await shortcut('Pay').waitFor();
});
