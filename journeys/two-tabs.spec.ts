/*
 * Checks that two tabs of one browser keep their own company and user although they share cookies
 * and storage. Each test gets a new browser context, in which it opens tabs, enters an access code
 * where needed and signs in. It then changes the shared state from the second tab and returns to
 * the first, which must still greet its own user.
 */
import type { BrowserContext, Page } from 'playwright-core';
import { giveCredentials, open, startSystem, type DemoUser } from './system';

const system = await startSystem();

/** The product app in two tabs of one browser, which share cookies and the stored data of the site. */
let context: BrowserContext;
const [zoe, jose, lukasz] = [
  system.user('zoe.marchetti'),
  system.user('jose.alvarez'),
  system.user('lukasz.wisniewski'),
];

beforeEach(async () => {
  context = await system.newContext({ viewport: { width: 390, height: 844 } });
});

const press = (tab: Page, name: string) => tab.getByRole('button', { name, exact: true }).click();
const greets = (tab: Page, name: string) => tab.getByText(`Hello, ${name}`).waitFor();

async function openTab(): Promise<Page> {
  const tab = await context.newPage();
  await tab.goto(system.appUrl);
  return tab;
}

async function enterCompany(tab: Page, { accessCode }: DemoUser): Promise<void> {
  await tab.getByRole('textbox').fill(accessCode);
  await press(tab, 'Continue');
}

async function signIn(tab: Page, user: DemoUser): Promise<void> {
  await press(tab, 'Sign in');
  await giveCredentials(tab, user);
  // The app greets by first name, the part of the full name before the first space.
  await greets(tab, user.fullName.split(' ')[0]!);
}

test('each tab keeps its company: a reload sends the token only there', async () => {
  const first = await openTab();
  await enterCompany(first, zoe);
  await signIn(first, zoe);

  const second = await openTab();
  // The new tab starts with the company that the first one has stored, and clearing it changes the
  // shared storage.
  await second.getByText('Company Access Code: BRACKEN').click();
  await press(second, 'Yes, clear it');
  await second.getByRole('textbox').waitFor();
  const companies = new Set<string>();
  // Collects the company from each gateway address: '/gateway/bracken/' yields 'bracken'.
  // Listening starts before the reload to catch its first requests, and the set keeps one entry
  // per company across both reloads.
  first.on('request', request => {
    const company = /\/gateway\/(\w+)/.exec(request.url())?.[1];
    if (company) companies.add(company);
  });
  await first.reload();
  await greets(first, 'Zoë');

  await enterCompany(second, lukasz);
  await signIn(second, lukasz);
  await first.reload();
  await greets(first, 'Zoë');
  expect([...companies]).toEqual(['bracken']);
});

test('the workforce product opens with each tab’s own user', async () => {
  const openProduct = async (tab: Page, name: string) => {
    await open(tab, 'pzr/TIME_AND_ATTENDANCE');
    // Ionic keeps earlier pages in the document and hides them, so their frames must be left out.
    const frame = tab.frameLocator('pzr-app-container-page:not(.ion-page-hidden) iframe');
    await frame.getByText(`Hello, ${name}`).waitFor();
  };
  const first = await openTab();
  await enterCompany(first, zoe);
  await signIn(first, zoe);
  await openProduct(first, 'Zoë');
  await open(first, 'home');

  // Otherwise the identity server would sign Zoë in here, too.
  await context.clearCookies({ name: '_session' });
  const second = await openTab();
  // No access code is entered here, because this tab takes over the company stored by the first.
  await signIn(second, jose);
  await openProduct(second, 'José');
  // Opens it again in the first tab, now that José's session is the latest in the shared cookies.
  await openProduct(first, 'Zoë');
});
