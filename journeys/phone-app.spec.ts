/*
 * Runs the app inside a phone shell, where the content, the menu and the tabs are separate frames.
 * Signing in sets the page and the content frame that the helpers use, so it comes first in each
 * test. The tests then cover a request for time off, loading with a broken network, and how tabs
 * and the back key treat unsaved forms. Where a test reloads the phone, it looks the frames up
 * again by name.
 */
import type { Frame, Page } from 'playwright-core';
import { addWorkdays, today } from '@stand-ins/records';
import { modalOpened, modalsClosed, open, startSystem } from './system';

const system = await startSystem();

/** The product app as its users have it, in the phone. There its servers have another origin than the app. */
let phone: Page;
let content: Frame;

async function signIn(name: string): Promise<void> {
  // The parentheses are needed: without them, the brace would start a block and not an assignment
  // to the two variables.
  ({ phone, content } = await system.signInOnPhone(name));
  await content.waitForURL(/#\/home$/);
}

const press = (name: string) => content.getByRole('button', { name, exact: true }).last().click();

async function openTimeOffForm(): Promise<void> {
  await press('Request time off');
  await modalOpened(content);
}

test.each([
  ['the main product', 'idris.kamara'],
  ['vaq', 'zoe.marchetti'],
  ['pta', 'lukasz.wisniewski'],
  ['ptm', 'mathis.tremblay'],
])('users of %s can request time off', async (_, user) => {
  await signIn(user);
  await open(content, 'time-off');
  await openTimeOffForm();
  // The date has the form YYYY-MM-DD, and the slices below turn it into month, day and year
  // without separators: 2031-04-09 is typed as 04092031.
  const day = addWorkdays(today(), 60);
  // Both fields, start and end, get the same date, so the request is for a single day.
  for (const index of [0, 1]) {
    const field = content.locator('ion-modal zuv-date-range-picker zuv-input').nth(index).locator('input').first();
    await field.focus();
    // The keyboard belongs to the page, not to the frame, so the keys go to whatever has the
    // focus. That is why the field is focused first.
    await phone.keyboard.type(day.slice(5, 7) + day.slice(8) + day.slice(0, 4), { delay: 30 });
  }
  await content.locator('ion-modal zuv-textarea textarea').last().fill('Family visit');
  // Matches the button only while it is enabled, so the click waits until the form can be sent.
  await content.locator('ion-modal [data-automation=form-submit]:not([disabled])').click();
  // A form closes only when the server has accepted it.
  await modalsClosed(content);
});

test('if the network fails while the menu and the tabs are loading, they come when it is back', async () => {
  await signIn('zoe.marchetti');
  const tries = new Map<string, number>();
  // The pages' own scripts, and their elements.
  await phone.route(/\/(navbar|footer)\.js$|\.entry\.js/, route => {
    const { host, pathname } = new URL(route.request().url());
    // Tries are counted per host and path, without the query. The first three for each script are
    // aborted and the fourth gets through, so the loaders have to repeat their requests several
    // times.
    const count = (tries.get(host + pathname) ?? 0) + 1;
    tries.set(host + pathname, count);
    return count > 3 ? route.continue() : route.abort();
  });
  await phone.reload();
  await phone.frameLocator('iframe[name=footer]').getByText('Inbox').waitFor();
  await phone.frameLocator('iframe[name=navbar]').getByText('Benefits').waitFor({ state: 'attached' });
  // Shows that the faults really hit at least three different scripts; otherwise the test could
  // pass without testing anything.
  expect(tries.size).toBeGreaterThan(2);
});

test('tabs and the back key ask before a form is lost, and then lead where the user wanted to go', async () => {
  await signIn('zoe.marchetti');
  const footer = phone.frameLocator('iframe[name=footer]');
  // Gives the labels of the marked tabs, so an empty list means that none is marked.
  const markedTab = () => footer.locator('[aria-current=page]').allInnerTexts();
  const pressBackKey = () => phone.getByRole('button', { name: 'Back key' }).click();
  const answer = async (name: string) => {
    await content.locator('ion-alert').getByRole('button', { name }).click();
    await content.locator('ion-alert').waitFor({ state: 'detached' });
  };
  await expect.poll(markedTab).toEqual(['Home']);
  await open(content, 'time-off');
  await openTimeOffForm();
  await content.locator('ion-modal zuv-textarea textarea').last().fill('Family visit');
  await footer.getByRole('button', { name: 'Inbox' }).click();
  await answer('Keep editing');
  // The tapped tab must not stay marked when the user has decided to keep editing.
  expect(await markedTab()).toEqual([]);
  // The back key closes only the form at first and leaves the page behind it open. The second
  // press below leaves that page.
  await pressBackKey();
  await answer('Discard');
  await modalsClosed(content);
  expect(content.url()).toMatch(/#\/time-off$/);
  await pressBackKey();
  await content.waitForURL(/#\/home$/);
  await expect.poll(markedTab).toEqual(['Home']);

  // This form is a page.
  await open(content, 'change-password');
  await content.locator('zuv-input input').first().fill('half a passw');
  // The phone's back stack has the page only when the app has reported it.
  await expect.poll(markedTab).toEqual([]);
  await pressBackKey();
  await answer('Keep editing');
  // After "Discard", the app must go to the tapped tab by itself, with no second tap.
  await footer.getByRole('button', { name: 'Inbox' }).click();
  await answer('Discard');
  await content.waitForURL(/#\/inbox$/);
  await expect.poll(markedTab).toEqual(['Inbox']);
});

test('a tab that users tap while the app is loading opens its page, and the app loads only once', async () => {
  await signIn('zoe.marchetti');
  const inbox = phone.frameLocator('iframe[name=footer]').getByRole('button', { name: 'Inbox' });
  await inbox.waitFor();
  // The shell loads the app again if it gets no answer for a while. Here it waits for as long as it takes.
  await phone.addInitScript(() => {
    const { setTimeout } = window;
    const patient = (run: () => void, delay?: number) => (delay === 3000 ? 0 : setTimeout(run, delay));
    if (window === top) Object.assign(window, { setTimeout: patient });
  });
  // The promise runs its callback at once, so this is set before anything can call it, which
  // TypeScript can't tell.
  let load!: () => void;
  const loading = new Promise<void>(resolve => (load = resolve));
  const starts: string[] = [];
  await phone.route(/content\..*\/tovira\/(index\.html|main-.*\.js)/, async route => {
    const { pathname } = new URL(route.request().url());
    // Each request for the HTML page counts as one start of the app and passes. The main script is
    // held back, so the app can't run until the test lets it.
    if (pathname.endsWith('.html')) starts.push(pathname);
    else await loading;
    await route.fallback();
  });
  await phone.reload();
  await inbox.click();
  // Loading goes on only when the log shows the shell's message for the tap, so the tap has
  // certainly come before the app was ready.
  await phone.locator('#log').getByText('navigateInternally').waitFor({ state: 'attached' });
  load();
  await phone.frameLocator('iframe[name=content]').getByRole('heading', { name: 'Inbox', level: 1 }).waitFor();
  expect(starts).toHaveLength(1);
});
