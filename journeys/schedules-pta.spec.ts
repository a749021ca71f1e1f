/*
 * Changes schedules through the app as employees and a manager: one claims an open shift, others
 * swap parts of two shifts and have that approved. The days are worked out once, when the file is
 * loaded, and `openWeek` must take a page to the same week before their names can be found on it.
 * Modals are reached through `opened`, so that no press lands on a form that is still moving. In
 * the swap, each step builds on the one before: the request must be sent before the manager can
 * approve it, and approved before the team's schedule shows it.
 */
import { addDays, isWorkday, startOfWeek } from '@stand-ins/records';
import type { Locator, Page } from 'playwright-core';
import { open, startSystem } from './system';

const system = await startSystem();

/** Ravinder Dhaliwal works on Saturdays instead of Thursdays, unless one of them is a holiday. */
const weeksAhead = isWorkday(addDays(startOfWeek(), 10)) ? 1 : 2;
/**
 * Weekdays count from 1. With `weeksAhead` at 1, weekday 4 gives 7 + 4 - 1 = 10 days after the
 * start of the week, the same day that `isWorkday` was asked about. A time without a zone is read
 * as local, so noon keeps the date, while a bare date would be read as UTC and could slip to the
 * day before.
 */
const dayName = (weekday: number) =>
  new Date(`${addDays(startOfWeek(), 7 * weeksAhead + weekday - 1)}T12:00`).toLocaleDateString('en-US', {
    weekday: 'short',
    month: 'short',
    day: 'numeric',
  });
const [thursday, saturday, sunday] = [4, 6, 7].map(dayName);

const press = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true }).click();
const dialog = (page: Page, name: string) => page.getByRole('dialog', { name, exact: true });
const dayOfWeek = (page: Page, name: string) => page.getByRole('listitem', { name, exact: true });

/** Waits for the form with this title to finish opening, because it takes the focus until then. */
async function opened(page: Page, name: string): Promise<Locator> {
  const modal = page.locator('ion-modal').filter({ has: dialog(page, name) });
  // Both conditions must hold for the same modal: it is shown, and it contains the focus.
  await modal.and(page.locator('.show-modal:focus-within')).waitFor();
  return modal;
}

async function openWeek(page: Page, route: string): Promise<void> {
  await open(page, route);
  const toolbar = page.locator('pla-date-range-toolbar');
  for (let week = 0; week < weeksAhead; week++) {
    // The range's text has to change before the next press. Otherwise the loop could end, or press
    // again, while the old week is still shown.
    const before = await toolbar.locator('p').innerText();
    await toolbar.getByRole('button', { name: /^Next/ }).click();
    await toolbar.locator('p').filter({ hasNotText: before }).waitFor();
  }
}

async function chooseFromMenu(page: Page, day: string, entry: string): Promise<void> {
  await press(page, `Actions for ${day}`);
  await press(page.locator('ion-action-sheet'), entry);
}

describe('schedules in pta', () => {
  it('an employee claims an open shift, once for a double tap', async () => {
    const page = await system.signIn('camille.roy');
    const claims: string[] = [];
    // Collects claims from the start, so that a second one from the double tap can't go unseen.
    page.on('request', request => request.url().endsWith('/claim') && claims.push(request.url()));
    await openWeek(page, 'employee-schedule');
    // Closing the form returns the focus to the menu's button, also after a double tap in the menu.
    const menuButton = page.getByRole('button', { name: `Actions for ${sunday}`, exact: true });
    await menuButton.click();
    await page.locator('ion-action-sheet').getByRole('button', { name: 'View open shifts' }).dblclick();
    await press(await opened(page, 'Open shifts'), 'Close');
    await menuButton.and(page.locator(':focus')).waitFor();

    await chooseFromMenu(page, sunday, 'View open shifts');
    await press(await opened(page, 'Open shifts'), 'Claim');
    await page.locator('ion-alert').getByRole('button', { name: 'Claim' }).dblclick();

    // The start may be written with a 12-hour or a 24-hour clock, so both count. `\s` also matches
    // the narrow no-break space that some browsers put before "PM".
    await dayOfWeek(page, sunday)
      .getByText(/^\s*(10:00\sPM|22:00)/)
      .first()
      .waitFor();
    // Read only after the shift has appeared, when the first claim is certain to be in the list.
    expect(claims).toHaveLength(1);
  });

  it('a part of a shift is swapped, approved in the inbox, and appears in the team’s schedule', async () => {
    // Both users keep their own page for the whole test, so neither has to sign out for the other.
    const [page, manager] = await Promise.all([system.signIn('lukasz.wisniewski'), system.signIn('genevieve.cote')]);
    await openWeek(page, 'employee-schedule');
    await chooseFromMenu(page, thursday, 'Swap with a co-worker');
    const form = await opened(page, 'Shift swap');
    await press(form, 'Select a co-worker’s shift');
    await (await opened(page, 'Select a co-worker')).getByText('Ravinder Dhaliwal').click();
    await press(await opened(page, 'Compare schedules'), `Select the shift on ${saturday}`);
    // Choosing the shift closes two dialogs that lie over the form. Both must be gone before the
    // form's fields are filled.
    for (const name of ['Compare schedules', 'Select a co-worker'])
      await dialog(page, name).waitFor({ state: 'detached' });
    // Splits both shifts at noon: the employee gives the part of Thursday from 12:00 on, and takes
    // the part of Saturday until 12:00.
    await form.getByRole('group', { name: 'You give' }).getByLabel('Start time').fill('12:00');
    await form.getByRole('group', { name: 'You take' }).getByLabel('End time').fill('12:00');
    await press(form, 'Submit');
    await press(page.locator('ion-alert'), 'Acknowledge');
    await page.locator('ion-toast').getByText('Your shift swap request was sent').waitFor();

    await open(manager, 'inbox');
    await manager.getByText('Shift swap request').first().click();
    await manager.getByText('Ravinder Dhaliwal gives').waitFor();
    await press(manager, 'Review');
    await press(await opened(manager, 'Compare schedules'), 'Approve');
    await press(await opened(manager, 'Approve?'), 'Approve');
    await manager.waitForURL(/#\/inbox/);

    await openWeek(manager, 'team-schedule');
    // Takes the rows of the surface that directly follows the day's heading, so a row of another
    // day can't match.
    const rowsOn = (day: string) =>
      manager.locator('pla-section-heading', { hasText: day }).locator('+ .pla-surface zuv-list-item');
    // The co-worker now has the afternoon of Thursday. The row below checks the other half, the
    // employee's Saturday from 9:00 to 12:00.
    await rowsOn(thursday)
      .filter({ hasText: /Dhaliwal\s*12:00.*:30/ })
      .waitFor();
    await rowsOn(saturday)
      .filter({ hasText: /Wiśniewski\s*9:00.*12:00/ })
      .waitFor();
  });
});
