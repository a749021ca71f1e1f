import type { TestContext } from 'vitest';
import { addMonths, addWorkdays, dayInWords, today } from '@stand-ins/records';
import { WEBKIT_PACKAGES, findWebKit } from '../tools/webkit.mjs';
import { failedFile, readUsers, startServers, type DemoUser } from './system';
import { WebKitBrowser } from './webkit';

const isInstalled = !!findWebKit();
if (!isInstalled) {
  const packages = WEBKIT_PACKAGES.join(' and ');
  console.warn(`The journey in WebKit is skipped: only root can install ${packages}, and only on Debian.`);
}

let browser: WebKitBrowser;

async function giveCredentials({ name, password }: DemoUser): Promise<void> {
  await browser.tap('User name');
  await browser.type(name);
  await browser.tap('Password');
  await browser.type(password);
  await browser.pressEnter();
}

async function signIn(app: string, user: DemoUser): Promise<void> {
  await browser.open(app);
  await browser.tap('Company Access Code');
  await browser.type(user.accessCode);
  await browser.tap('Continue');
  await browser.tap('Sign in');
  await giveCredentials(user);
  await browser.waitForAddress('#/home');
  await browser.watchFaults();
}

/** Opening a modal takes the focus, so taps on its fields are lost until the animation ends. */
const modalOpened = () =>
  browser.waitFor('a modal has opened', () => document.querySelector('ion-modal.show-modal:focus-within'));

/** While a modal is open, Back closes it instead of the page. Right after it has closed, the page still ignores taps. */
const modalsClosed = () =>
  browser.waitFor('all modals have closed', () =>
    document.elementFromPoint(innerWidth / 2, innerHeight / 2)?.closest('ion-router-outlet'),
  );

const pdfDrawn = () => browser.waitFor('the PDF is drawn', () => document.querySelector('pla-pdf-viewer canvas'));

/** The calendar above the request form. */
async function openCalendar(): Promise<void> {
  await browser.tap('Request time off');
  await modalOpened();
  await browser.tap('Choose date range');
}

/** A day after all time off that the demo users have requested. */
async function askForDay(day: string): Promise<void> {
  await openCalendar();
  for (let month = addMonths(today(), 1); month.slice(0, 7) <= day.slice(0, 7); month = addMonths(month, 1)) {
    const name = new Date(`${month}T12:00`).toLocaleDateString('en-US', { month: 'long', year: 'numeric' });
    await browser.tap(`Next month, ${name}`);
  }
  // The same day is the start and the end. After the first tap, its name also says that it is selected.
  for (let times = 0; times < 2; times++) await browser.tap(new RegExp(`^${dayInWords(day)}`));
  await browser.tap(/^Done/);
  // Until the codes for the chosen day have loaded, the form can't be submitted.
  await browser.waitForText('Time Code');
  await browser.tap('Submit');
  await browser.waitForText(new Date(`${day}T12:00`).toLocaleDateString('en-US', { dateStyle: 'medium' }));
}

async function launch({ onTestFinished }: TestContext): Promise<{ url: string; user: (name: string) => DemoUser }> {
  const servers = await startServers();
  onTestFinished(() => servers.stop());
  const users = await readUsers(servers.url);
  browser = await WebKitBrowser.launch();
  onTestFinished(async ({ task }) => {
    if (task.result?.state === 'fail') await browser.screenshot(`${failedFile(task.name)}.png`);
    await browser.close();
  });
  return { url: servers.url, user: name => users.find(user => user.name === name)! };
}

test.skipIf(!isInstalled)('in WebKit, as on iPhones, an employee gets everywhere', async context => {
  const servers = await launch(context);
  const user = servers.user('zoe.marchetti');
  await signIn(`${servers.url}/tovira/index.html`, user);

  await browser.tap('Menu');
  await modalOpened();
  await browser.goBack();
  // Back doesn't return to the identity server, from which the user has come.
  await modalsClosed();

  await browser.tap('Time off');
  await askForDay(addWorkdays(today(), 60));
  const isSelectable = () => getComputedStyle(document.querySelector('zuv-button')!).webkitUserSelect !== 'none';
  expect(await browser.run(isSelectable)).toBe(false);

  await openCalendar();
  await browser.goBack();
  // Only the calendar has closed.
  await browser.tap('Comment');
  await browser.goBack();
  await modalsClosed();
  await browser.waitForAddress('#/time-off');
  await browser.goBack();
  await browser.waitForAddress('#/home');

  await browser.tap('Profile');
  await browser.tap('Personal information');
  await browser.tap('Edit');
  await browser.tap('Continue');
  await browser.inNewWindow(() => giveCredentials(user));
  await browser.tap('Preferred name');
  await browser.type('Zo');
  await browser.tap('Effective immediately');
  await browser.waitFor('the date is filled in', () => document.querySelector('zuv-date-input-text[value^="20"]'));
  // A tap selects this part of the date, so that users can type over it. The first one may scroll the field away from
  // the mouse pointer while its button is down, and is then no click.
  await browser.tap('year');
  await browser.tap('year');
  await browser.type('2099');
  await browser.waitFor('the year is 2099', () => document.querySelector('zuv-date-input-text[value^="2099"]'));
  await browser.tap('Submit');
  await modalsClosed();

  await browser.swipeBack();
  await browser.waitFor('the profile is open', () => location.hash.startsWith('#/person/'));
  await browser.run(() => void (location.hash = '/change-password'));
  await browser.tap(/^Old Password/);
  await browser.type('x');
  // Only the close button leaves a form.
  await browser.swipeBack();
  await browser.tap('Close');
  await browser.tap('Discard');
  await browser.waitFor('the form has closed', () => !document.querySelector('pla-form'));

  await browser.tap('Home');
  await browser.tap('Pay');
  await browser.tap(/^\d+ hours$/);
  await browser.tap('View pay statement as PDF');
  await pdfDrawn();
  await browser.tap('Close');
  await modalsClosed();

  await browser.run(() => void (location.hash = '/withholding-forms-usa'));
  await browser.tap('Update federal form');
  await browser.waitFor('the form is shown', () => {
    const frame = document.querySelector('pla-withholding-form-iframe-host iframe');
    return frame && getComputedStyle(frame).visibility === 'visible';
  });
  await browser.tap('Preview');
  await pdfDrawn();
  await browser.tap('Back');
  await browser.tap('Close');
  await modalsClosed();

  await browser.tap('Search');
  await browser.waitFor('the search has the focus', () => document.querySelector('input[type=search]:focus'));
  await browser.type('My Timecard');
  await browser.tap('My Timecard');
  await browser.waitFor('the workforce product opens', () => {
    const page = document.querySelector('pzr-app-container-page');
    return page && !page.querySelector('pla-list-spinner, pla-list-placeholder');
  });

  expect(await browser.faults()).toEqual([]);
});

test.skipIf(!isInstalled)('in WebKit, two users sign in and out on one iPhone', async context => {
  const { url, user } = await launch(context);
  const users = [user('zoe.marchetti'), user('jose.alvarez')];
  await browser.open(url);
  await browser.run(() => {
    const platform = document.querySelector<HTMLSelectElement>('[name=platform]')!;
    platform.value = 'ios';
    platform.dispatchEvent(new Event('change', { bubbles: true }));
  });
  await browser.waitFor('the phone restarts as an iPhone', () => document.querySelector('iframe[name=phone-ios]'));
  await browser.inFrame('authflow', async () => {
    await browser.tap('Skip');
    await browser.tap('Access Code or URL');
    await browser.type(users[0].accessCode);
    await browser.tap('Continue');
  });
  for (const user of users) {
    await browser.inFrame('authflow', () => browser.tap('Sign in'));
    await browser.inFrame('browser', () => giveCredentials(user));
    await browser.inFrame('content', () => browser.tap('Menu'));
    await browser.inFrame('navbar', () => browser.tap('Sign out'));
  }
});
