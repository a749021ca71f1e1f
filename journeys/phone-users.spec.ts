/*
 * Drives a phone page whose shell shows the app in named iframes, one of them for the sign-in
 * flow. `enterCompany` must run first, because it assigns the shared `phone` that the other
 * helpers read; after that, `signIn` and `signOut` can alternate on the same page. `record` reads
 * what the shell has persisted, which lets the tests compare a user's stored state before and
 * after a sign-out.
 */
import type { Frame, FrameLocator, Page } from 'playwright-core';
import { giveCredentials, modalOpened, modalsClosed, open, startSystem, webView, type DemoUser } from './system';

const system = await startSystem({ inTheirLanguages: true });

/** A phone that several people use, one after another. */
let phone: Page;

const view = (name: string): FrameLocator => phone.frameLocator(`iframe[name=${name}]`);
/**
 * `phone.frame` returns null while there is no such frame, and the `!` hides that, so await
 * `webView(phone, 'content')` first, as `signIn` does.
 */
const content = (): Frame => phone.frame({ name: 'content' })!;
const press = (name: string | RegExp, within: FrameLocator | Frame = view('authflow')) =>
  within.getByRole('button', { name, exact: true }).first().click();

async function enterCompany({ accessCode }: DemoUser): Promise<void> {
  phone = await system.newPage();
  await phone.goto(system.url);
  await press('Skip');
  await view('authflow').getByRole('textbox').fill(accessCode);
  await press('Continue');
}

async function signIn(user: DemoUser): Promise<void> {
  await press('Sign in');
  await giveCredentials(view('browser'), user);
  // Waits for `attached` because the default, `visible`, could time out on an element that has
  // moved away.
  await phone.locator('#sign-in.is-away').waitFor({ state: 'attached' });
  await webView(phone, 'content');
  await content().waitForURL(/#\/home$/);
}

async function signOut(): Promise<void> {
  // A dispatched event skips Playwright's checks for visibility and covering elements, so the menu
  // needn't be opened first.
  await view('navbar').locator('[data-id="tov.signout"]').dispatchEvent('click');
  await view('authflow').getByRole('button', { name: 'Sign in', exact: true }).waitFor();
}

/** What the shell stores for the user who has signed in last. */
async function record(part: 'secure' | 'nonsecure'): Promise<object> {
  const kept = JSON.parse((await phone.evaluate(() => localStorage.getItem('shell')))!) as {
    users: { data: Record<string, string> }[];
  };
  // There are two layers of JSON: the stored text is parsed, then the user's entry is decoded from
  // base64 and parsed again.
  return JSON.parse(atob(kept.users[0]!.data[`tov.state--${part}`]!)) as object;
}

test('a user who reads French does so after every sign-in, and nothing of theirs stays after they sign out', async () => {
  const user = system.user('genevieve.cote');
  await enterCompany(user);
  for (const time of [1, 2, 3]) {
    await signIn(user);
    await content().getByText('Bonjour, Geneviève').waitFor();
    expect(await content().evaluate(() => document.documentElement.lang), `sign-in ${time}`).toBe('fr-CA');
    await view('footer').getByRole('button', { name: 'Accueil' }).waitFor();
    // The array makes this one key that contains a dot. As a plain string it would be read as a
    // path, `values` inside `featureFlags`.
    await expect.poll(() => record('nonsecure')).toHaveProperty(['featureFlags.values']);
    await signOut();
    await expect.poll(() => record('nonsecure')).toEqual({});
  }
});

test('a manager sees all requests of their teams, whatever the last manager has filtered', async () => {
  const [first, next] = [system.user('jose.alvarez'), system.user('ruth.abernathy')];
  const page = () => content().locator('vaq-team-time-off-approvals');
  const firstRequest = () => page().locator('zuv-list-item').first().waitFor();
  await enterCompany(first);
  await signIn(first);
  await open(content(), 'team-time-off');
  await firstRequest();
  await page().locator('pla-filter-bar zuv-button').click();
  await modalOpened(content());
  await content().getByRole('checkbox', { name: 'Bakery' }).click();
  await content().locator('[data-automation=select-all]').click();
  await modalsClosed(content());
  // Matches exactly one team, whatever its ID is, since `toMatchObject` compares the lengths of
  // arrays.
  const filter = { 'time.vaq.toa.teamRequests.filter': { teamIds: [expect.anything()] } };
  await expect.poll(() => record('nonsecure')).toMatchObject(filter);
  // After a restart, the session goes on. The area with the filter isn't loaded yet when the user signs out.
  await phone.reload();
  await webView(phone, 'content');
  await content().waitForURL(/#\/home$/);
  // Shows that the filter has survived the reload. Without this, the sign-out would have nothing
  // to clear and the rest of the test would prove little.
  expect(await record('nonsecure')).toMatchObject(filter);
  await signOut();

  await signIn(next);
  await open(content(), 'team-time-off');
  await firstRequest();
});
