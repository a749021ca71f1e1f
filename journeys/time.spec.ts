/*
 * Plays journeys through time off and time clocks, with a block of tests for each of the variants
 * core, pta, ptm and vaq. Employees send requests and punches; in several tests a manager then
 * signs in to a second browser context, so that both pages stay open against the same servers. The
 * data on those servers outlives a test, so requests use workdays far ahead, and balances are
 * compared with a value read beforehand. Several writes lose their response on purpose: the app
 * must find out that the server has stored them.
 */
import { addWorkdays, today } from '@stand-ins/records';
import { POSITIONS } from '@stand-ins/records/workplace';
import type { Page } from 'playwright-core';
import { loseAnswer, modalOpened, open, startSystem } from './system';

const system = await startSystem();

/**
 * The router keeps earlier pages in the document and hides them, so a plain search could find a
 * list on a page below. The last page that isn't hidden is the one on top.
 */
const top = (page: Page) => page.locator('ion-router-outlet > .ion-page:not(.ion-page-hidden)').last();
const modal = (page: Page) => page.locator('ion-modal').last();
const sees = (page: Page, text: string | RegExp) => page.getByText(text).locator('visible=true').first().waitFor();
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last().click();
/**
 * A date without a time is read as UTC and would be the day before in zones west of it. With noon
 * added it is local time, so "2030-03-04" gives "Mar 4, 2030".
 */
const dayText = (day: string) => new Date(`${day}T12:00`).toLocaleDateString('en-US', { dateStyle: 'medium' });
/** After all time off that the demo users have requested. */
const freeDay = (later: number) => addWorkdays(today(), 60 + later);

async function choose(page: Page, option: string): Promise<void> {
  await page.getByRole('radio', { name: option }).click();
  await page.locator('ion-action-sheet').waitFor({ state: 'detached' });
}

/**
 * Leaves the form open with both dates filled in; the caller submits or discards it. For a single
 * day, pass the same day twice.
 */
async function askFor(page: Page, first: string, last: string): Promise<void> {
  await press(page, 'Request time off');
  await modalOpened(page);
  await page.getByRole('dialog', { name: /time off/i }).waitFor();
  for (const [index, day] of [first, last].entries()) {
    const field = modal(page).locator('zuv-date-range-picker zuv-input').nth(index).locator('input').first();
    // The form is hidden until the plans have loaded, and a hidden field can't take the focus.
    await field.waitFor();
    await field.focus();
    // The field takes month, day and year as keystrokes: "2030-03-04" is typed as 03042030.
    await page.keyboard.type(day.slice(5, 7) + day.slice(8) + day.slice(0, 4), { delay: 30 });
  }
  // Takes the focus from the last date field, as when a user moves on.
  await modal(page).locator('zuv-textarea[formcontrolname] textarea').focus();
}

/** The request reaches the server, but its response is lost: the app looks whether it is there. */
async function submitAndLoseAnswer(page: Page, submit = (view: Page) => press(view, 'Submit')): Promise<void> {
  // The route must be in place before the click. It breaks one write only, so a later request in
  // the same test gets its response.
  await loseAnswer(page, /requests$/);
  await submit(page);
}

async function discard(page: Page): Promise<void> {
  await modal(page).locator('[data-automation=form-dismiss]').click();
  await press(page, 'Discard');
  // Without this wait, the next form could be mistaken for the one that is still closing.
  await modal(page).waitFor({ state: 'detached' });
}

describe('core time off', () => {
  test('an employee in another time zone requests part of a day, can’t request the same day again, and uses the filter', async () => {
    const page = await system.signIn('idris.kamara');
    const device = await page.context().newCDPSession(page);
    // Changes the zone of the page but not of the test process, which computes the expected days.
    // The app must therefore show the same calendar day and not shift it.
    await device.send('Emulation.setTimezoneOverride', { timezoneId: 'Pacific/Auckland' });
    await open(page, 'time-off');
    await sees(page, 'Requests (1 pending)');

    await askFor(page, freeDay(0), freeDay(0));
    const hours = modal(page).getByRole('textbox', { name: 'Hours' });
    // The app fills in the scheduled hours itself once it knows them. An empty field counts as 0,
    // so this waits for them; otherwise they could replace the 3 typed next.
    await expect.poll(async () => Number(await hours.inputValue())).toBeGreaterThan(0);
    await hours.fill('3');
    await hours.blur();
    await sees(page, 'The hours are fewer than the scheduled hours.');
    await submitAndLoseAnswer(page);
    // From 1 to 2: the request whose response was lost is there, and there once.
    await sees(page, 'Requests (2 pending)');
    await expect
      .poll(() => page.locator('core-time-off-request-list-item').first().innerText())
      .toMatch(new RegExp(`${dayText(freeDay(0))}[^]*3.00 hours`));

    await modal(page).waitFor({ state: 'detached' });
    await askFor(page, freeDay(0), freeDay(0));
    // The locator is evaluated anew at each use, so "hours" now means the field in the second
    // form.
    await expect.poll(async () => Number(await hours.inputValue())).toBeGreaterThan(0);
    await press(page, 'Submit');
    await sees(page, /You have already asked for time off on/);
    await discard(page);

    await page.locator('[data-automation=view-all-RequestsListPage]').click();
    await press(page, 'Filters');
    await modal(page).locator('pla-select').nth(1).click();
    await choose(page, 'Denied');
    await modal(page).locator('[data-automation=form-submit]').click();
    const rows = top(page).locator('core-time-off-request-list-item');
    // The denied request alone passes the filter; removing the filter below must bring back the
    // longer list.
    await expect.poll(() => rows.count()).toBe(1);
    await top(page)
      .getByRole('button', { name: /Remove/ })
      .click();
    await expect.poll(() => rows.count()).toBe(30);

    await open(page, 'time-off-accruals');
    // The list of requests, which also has filters, stays until this page has opened.
    await top(page).locator('core-time-off-accrual-list-item').first().waitFor();
    await press(page, 'Filters');
    await modal(page).locator('pla-select').first().click();
    await choose(page, 'Wellness Allowance');
    await modal(page).locator('[data-automation=form-submit]').click();
    // One list item is expected, and its balance is an amount of money.
    await expect
      .poll(() => top(page).locator('core-time-off-accrual-list-item').allInnerTexts())
      .toEqual([expect.stringContaining('$500.00')]);
  });

  test('the product selected on the hub is still selected after a restart', async () => {
    const page = await system.signIn('noah.beauchamp');
    await open(page, 'time-off');
    await page.locator('[data-automation=time-product-header]').click();
    await choose(page, 'Time off (time management)');
    await page.locator('ptm-time-off-plan-summary pla-figure').waitFor();
    // As when the app goes into the background, which saves changed data.
    await page.evaluate(() => {
      // A property on the document itself hides the browser's own getter. The reload below creates
      // a new document, so the override ends there.
      Object.defineProperty(document, 'hidden', { value: true });
      document.dispatchEvent(new Event('visibilitychange'));
    });
    await page.reload();
    await sees(page, 'Time off (time management)');
    // Counted once without waiting, which is enough because the text of the selected product is
    // already visible.
    expect(await page.locator('core-time-off-plan-summary').count()).toBe(0);
  });
});

/** Once the form has loaded. */
const submit = async (page: Page) => {
  // Reads the property from the element, because the button may still be disabled while the form
  // loads. An element without such a property gives undefined, which passes as well.
  await expect
    .poll(() =>
      modal(page)
        .locator('[data-automation=form-submit]')
        .evaluate(button => (button as HTMLButtonElement).disabled),
    )
    .toBeFalsy();
  await modal(page).locator('[data-automation=form-submit]').click();
};

describe('pta', () => {
  const tick = (page: Page, index: number) =>
    top(page).locator('pta-time-off-request-day-item zuv-checkbox').nth(index).click();
  // Returns a function, so that expect.poll can read the statuses again until they match. They are
  // joined in the order of the days, such as "Pending,Pending,Cancelled".
  const statuses = (page: Page) => async () =>
    (await top(page).locator('pta-time-off-request-day-item pla-status').allInnerTexts()).join();
  const confirm = async (page: Page, name: string) => {
    await page.locator('ion-alert').getByRole('button', { name }).click();
    await page.locator('ion-alert').waitFor({ state: 'detached' });
  };

  test('a request is cancelled and decided day by day; the balance follows', async () => {
    const employee = await system.signIn('lukasz.wisniewski');
    await open(employee, 'time-off');
    // parseFloat takes the number at the start and ignores a unit after it.
    const balance = async () =>
      parseFloat(await top(employee).locator('pta-time-off-display-header strong').innerText());
    const before = await balance();
    await askFor(employee, freeDay(0), freeDay(2));
    await sees(employee, /Balance on .*20\d\d: \d/);
    await submitAndLoseAnswer(employee);
    await modal(employee).waitFor({ state: 'detached' });
    // The middle day of the request just sent, so the server must refuse it.
    await askFor(employee, freeDay(1), freeDay(1));
    await press(employee, 'Submit');
    await sees(employee, /You have already asked for time off on this day/);
    await discard(employee);

    await top(employee).locator('pta-time-off-requests-list-item').first().click();
    // All days are ticked at first.
    for (const day of [0, 1]) await tick(employee, day);
    await press(employee, 'Cancel time off');
    await confirm(employee, 'Cancel time off');
    await expect.poll(statuses(employee)).toBe('Pending,Pending,Cancelled');

    const manager = await system.signIn('genevieve.cote');
    await open(manager, 'team-time-off');
    const rows = manager.locator('pta-time-off-team-requests-list-item');
    await rows.first().click();
    // Clears the second day, so the approval covers the first and leaves the second pending.
    await tick(manager, 1);
    await press(manager, 'Approve');
    await confirm(manager, 'OK');
    await expect.poll(statuses(manager)).toMatch(/^Approved,Pending,/);
    // The day that the manager has left out stays so.
    await tick(manager, 1);
    await press(manager, 'Deny');
    await confirm(manager, 'OK');
    // Pending requests are listed above it now.
    await rows.getByText('Partly approved').first().waitFor();

    await employee.goBack();
    // Of the three days, one was approved, one denied and one cancelled. Only the approved day may
    // cost anything, which is 8 hours.
    await expect.poll(balance).toBe(before - 8);
  });

  test('an employee clocks on once with a double tap, transfers and clocks off; the manager sees it', async () => {
    const page = await system.signIn('lukasz.wisniewski');
    await open(page, 'time-clock');
    // The newest entries come first. Four are enough to show this test's three and the last one
    // from before it.
    const latest = async () => (await page.locator('pta-time-clock .zuv-line-tertiary').allInnerTexts()).slice(0, 4);
    // Both taps reach the button, but a single entry may result. The list at the end would show a
    // second one.
    await page.getByRole('button', { name: 'Clock on', exact: true }).dblclick();
    await expect.poll(async () => (await latest())[0]).toBe('Clock on');
    await press(page, 'Transfer');
    await press(page, 'Change project');
    await modal(page).getByText('Stocktaking').click();
    await expect.poll(async () => (await latest())[0]).toBe('Project');

    const manager = await system.signIn('genevieve.cote');
    await open(manager, 'pta-my-staff');
    await manager.getByRole('tab', { name: /At work/ }).click();
    await manager.locator('pta-my-staff-employee-last-clock', { hasText: 'Project' }).waitFor();

    // After the reload, the page has to get the clock's state from the server again.
    await page.reload();
    await press(page, 'Clock off');
    // The last "Clock off" was there before the test. A second "Clock on" from the double tap
    // would push it out of the four.
    await expect.poll(latest).toEqual(['Clock off', 'Project', 'Clock on', 'Clock off']);
  });
});

describe('ptm', () => {
  test('a request goes to the manager, who approves it and denies several others; the balance follows', async () => {
    const employee = await system.signIn('mathis.tremblay');
    await open(employee, 'time-off');
    const balance = async () => parseFloat(await top(employee).locator('ptm-time-off-plan-summary strong').innerText());
    const before = await balance();
    await askFor(employee, freeDay(0), freeDay(1));
    // A different number of hours for each day: 6 + 2.5 gives the 8.50 hours that both users see
    // below.
    for (const [index, hours] of ['6', '2.5'].entries()) {
      await modal(employee)
        .getByRole('textbox', { name: dayText(freeDay(index)) })
        .fill(hours);
    }
    await submitAndLoseAnswer(employee);
    await top(employee).getByText('8.50 hours').click();
    await sees(employee, '2.50 hours Vacation');

    const manager = await system.signIn('farida.haddad');
    await open(manager, 'time-off');
    await manager.getByRole('button', { name: /^Team time off/ }).click();
    await manager.locator('[data-automation=view-all-new]').click();
    await top(manager).getByText('8.50 hours Vacation').click();
    // The manager sees what would be left after approval: a balance of 100 would be shown as
    // "91.50 hours".
    await sees(manager, `${(before - 8.5).toFixed(2)} hours`);
    await press(manager, 'Approve');
    await sees(manager, 'Approve this request?');
    // The confirmation has a button with the same name, and press takes the last one.
    await press(manager, 'Approve');
    await sees(manager, 'The request was approved');
    // Wait until the approved request has left the list; otherwise the positions below could mean
    // other rows.
    await expect.poll(() => top(manager).getByRole('checkbox').count()).toBe(3);
    // Ticks the first and the third of the three, so two are denied and one stays new.
    for (const index of [0, 2]) await top(manager).locator('zuv-checkbox').nth(index).click();
    await press(manager, 'Deny');
    await sees(manager, 'Deny 2 requests?');
    await press(manager, 'Deny');
    await sees(manager, 'New requests (1)');

    await employee.goBack();
    await expect.poll(balance).toBe(before - 8.5);
    await expect
      .poll(() => top(employee).locator('ptm-time-off-requests-list-item').first().innerText())
      .toContain('Approved');
  });

  test('an employee clocks in with a double tap, transfers, clocks out and opens a punch', async () => {
    const page = await system.signIn('mathis.tremblay');
    await open(page, 'time-clock');
    const latest = async () =>
      (
        await page.locator('ptm-time-clock ptm-time-clock-recent-activity-list-item .zuv-line-primary').allInnerTexts()
      ).slice(0, 4);
    // Waits for the earlier punches to load, so that the first entry read below can be compared
    // reliably.
    await expect.poll(latest).toHaveLength(4);
    // The same button clocks in and out, so a double tap that counted twice would end the shift at
    // once.
    await page.getByRole('button', { name: 'Punch', exact: true }).dblclick();
    await expect.poll(async () => (await latest())[0]).toBe('Clocked in');

    await press(page, 'Transfer');
    await modal(page).locator('pla-select').last().click();
    await choose(page, 'Stocktaking');
    await submit(page);
    // Opens the new punch from the list; the exact text leaves out longer texts that contain the
    // word.
    await top(page).getByText('Transfer', { exact: true }).click();
    await sees(page, 'Stocktaking');

    await page.goBack();
    await page.reload();
    await press(page, 'Punch');
    await expect.poll(latest).toEqual(['Clocked out', 'Transfer', 'Clocked in', 'Clocked out']);
  });
});

describe('vaq', () => {
  const select = async (page: Page, name: string, option: string) => {
    await modal(page).locator(`pla-select[formcontrolname=${name}]`).click();
    await choose(page, option);
  };
  // Counts the modals instead of waiting for one, so it also works while several are open.
  const closed = (page: Page) => expect.poll(() => page.locator('ion-modal').count()).toBe(0);

  test('an employee requests whole days and part of a day, one is refused, and the others reach the manager', async () => {
    const page = await system.signIn('zoe.marchetti');
    await open(page, 'time-off');
    const latest = () => top(page).locator('vaq-time-off-requests-list-item').first().innerText();
    await askFor(page, freeDay(0), freeDay(1));
    // Uses the submit that waits for the form to load, in place of the default, which presses a
    // button by its name.
    await submitAndLoseAnswer(page, submit);
    await expect.poll(latest).toMatch(/Vacation · \d+h \d+m\s+Pending/);
    await closed(page);

    // The second day of the request above, so it must be refused although that request's response
    // was lost.
    await askFor(page, freeDay(1), freeDay(1));
    await submit(page);
    await sees(page, /Time off has already been requested for/);
    await discard(page);

    await askFor(page, freeDay(3), freeDay(3));
    await select(page, 'policyId', 'Sick Leave');
    // Switches to part of a day. For this policy, the length is chosen from a list, and "2 hours"
    // must come back as "2h 0m".
    await modal(page).locator('zuv-switch').click();
    await select(page, 'incrementValue', '2 hours');
    await select(page, 'timeCodeId', 'CARE - Family Care');
    await submit(page);
    await expect.poll(latest).toContain('Sick Leave · 2h 0m');
    await closed(page);

    await askFor(page, freeDay(4), freeDay(4));
    // With the policy left as it is, the same switch leads to a start and an end time: 09:00 to
    // 10:30 is 1h 30m.
    await modal(page).locator('zuv-switch').click();
    for (const [index, time] of ['09:00', '10:30'].entries())
      await modal(page).locator('pla-datetime-picker input').nth(index).fill(time);
    await modal(page).locator('zuv-textarea[formcontrolname] textarea').focus();
    await submit(page);
    await expect.poll(latest).toContain('Vacation · 1h 30m');

    const manager = await system.signIn('jose.alvarez');
    await open(manager, 'team-time-off');
    await sees(manager, 'Sick Leave · 2h 0m');
  });

  test('a manager adds, changes and deletes a balance transaction of an employee', async () => {
    const page = await system.signIn('jose.alvarez');
    await open(page, 'team-time-off');
    await page.locator('vaq-time-off-team-requests-list-item').first().click();
    await page.locator('[data-automation=view-all-vaq-BalanceTransactionsPage]').click();
    await page.locator('[data-automation=add-transaction]').first().click();
    await select(page, 'timeOffType', 'Vacation');
    await modal(page).locator('pla-date-input input').first().focus();
    await page.keyboard.type(today().slice(5, 7) + today().slice(8) + today().slice(0, 4), { delay: 30 });
    await select(page, 'recordType', 'Addition');
    await modal(page).getByRole('textbox', { name: 'hours' }).fill('2');
    await modal(page).getByRole('textbox', { name: 'minutes' }).fill('30');
    // Set up just before submitting, so that the broken write is the new transaction.
    await loseAnswer(page, /balance-transactions$/);
    await submit(page);
    await closed(page);

    await top(page).getByText('2h 30m · Manual change').click();
    await press(page, 'Edit');
    // Only the type changes; the 2 hours and 30 minutes stay and must now be shown with a minus
    // sign.
    await select(page, 'recordType', 'Subtraction');
    await submit(page);
    await closed(page);

    await top(page).getByText('-2h 30m · Manual change').click();
    await press(page, 'Delete');
    await page.locator('ion-alert').getByRole('button', { name: 'Delete' }).click();
    await closed(page);
    // No manual change may remain. If the lost response had led to a second transaction, that one
    // would still be listed.
    await expect.poll(() => top(page).getByText('Manual change').count()).toBe(0);
  });

  test('the clock needs a position, rejects one outside the geofence, and counts a double tap once', async () => {
    const page = await system.signIn('zoe.marchetti');
    await open(page, 'time-clock');
    await page.locator('pla-require-location').waitFor();
    // Without permission to read the position, there must be no button to punch with.
    expect(await page.locator('vaq-time-clock-display-header zuv-button').count()).toBe(0);

    await page.context().grantPermissions(['geolocation']);
    await page.context().setGeolocation(POSITIONS.outside);
    // The page starts again with the permission and the position already in place.
    await page.reload();
    await page.locator('vaq-time-clock-display-header zuv-button').click();
    await sees(page, 'You are too far from your place of work to punch.');

    await page.context().setGeolocation(POSITIONS.inside);
    await page.reload();
    const latest = async () =>
      (await page.locator('vaq-time-clock-recent-activity-list-item .zuv-line-primary').allInnerTexts()).slice(0, 4);
    // Looks in the clock's header only, because the list of recent activity uses the same words.
    const punch = (name: string) => page.locator('vaq-time-clock-display-header').getByRole('button', { name });
    await punch('Clock in').dblclick();
    await sees(page, /Clocked in for/);

    await page.locator('vaq-time-clock-title').getByRole('button', { name: 'Transfer' }).click();
    await modal(page).locator('pla-select').last().click();
    await choose(page, 'Stocktaking');
    await submit(page);
    await closed(page);
    await sees(page, /Main Site, Stocktaking/);

    await page.reload();
    await punch('Clock out').click();
    // One "Clock in" stands between the transfer and the earlier "Clock out", so neither the
    // rejected punch nor the second tap was counted.
    await expect.poll(latest).toEqual(['Clock out', 'Transfer', 'Clock in', 'Clock out']);
  });
});
