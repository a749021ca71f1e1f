/*
 * Drives the timesheet pages as an employee, who edits a day and submits, and as a manager, who
 * filters a long team list and approves. The helpers wait for what the app shows, such as a toast,
 * a closed modal or a total, before the next step begins. Totals are compared with a value read at
 * the start or with sums that follow from the times entered. Within a test, the order matters,
 * because each total or count results from the steps before it.
 */
import { addDays, payPeriodOf, today } from '@stand-ins/records';
import type { Page } from 'playwright-core';
import { modalOpened, modalsClosed, open, startSystem } from './system';

const system = await startSystem();

/**
 * The same text can also stand in hidden pages or several times in view, so this settles for the
 * first visible match.
 */
const sees = (page: Page, text: string | RegExp) => page.getByText(text).locator('visible=true').first().waitFor();
/**
 * Matching only enabled buttons makes the click wait until the app allows it.
 */
const press = (page: Page, name: string | RegExp, within = 'body') =>
  page.locator(within).getByRole('button', { name, exact: true, disabled: false }).click();
const modals = (page: Page, count: number) => expect.poll(() => page.locator('ion-modal').count()).toBe(count);

/** The sum of regular hours and overtime, in the part of the page with this tag. */
async function hoursIn(page: Page, tag: string): Promise<number> {
  const figures = await page.locator(`${tag} ptm-totals strong`).allInnerTexts();
  // Without figures, the sum would be 0, which looks like a real total. NaN doesn't equal an
  // expected number of hours, so polling goes on until the figures are there.
  return figures.length ? figures.reduce((sum, figure) => sum + Number(figure), 0) : NaN;
}

/** Waits until the form has closed and its toast, which would cover the next form's buttons, is gone. */
async function done(page: Page, notice: string): Promise<void> {
  // The notice has to appear first: before that, there is no toast to dismiss, and the last wait
  // would succeed at once.
  await sees(page, notice);
  await modalsClosed(page);
  await page
    .locator('ion-toast')
    .evaluateAll(toasts => toasts.forEach(toast => void (toast as HTMLElement & { dismiss(): unknown }).dismiss()));
  await page.getByText(notice).waitFor({ state: 'hidden' });
}

/**
 * Serves new and existing entries alike, as fill replaces what a field holds. An end before the
 * start means the next day: 20:00 to 00:30 is 4.5 hours.
 */
async function saveTimes(page: Page, start: string, end: string): Promise<void> {
  await modalOpened(page);
  await page.getByLabel('Start time').fill(start);
  await page.getByLabel('End time').fill(end);
  await press(page, 'Save');
  await done(page, 'Time entry saved');
}

async function goBackFrom(page: Page, tag: string): Promise<void> {
  await page.locator(`${tag} ion-back-button`).click();
  await page.locator(tag).waitFor({ state: 'detached' });
}

test('an employee in another time zone adds, changes and deletes an entry, submits, and finds a punch', async () => {
  const page = await system.signIn('mathis.tremblay');
  const device = await page.context().newCDPSession(page);
  await device.send('Emulation.setTimezoneOverride', { timezoneId: 'Pacific/Auckland' });
  // A Saturday in the last period, on which nobody worked. The times avoid the hour in which daylight-saving time
  // changes.
  const saturday = addDays(payPeriodOf().start, -9);
  await open(page, `employee-timesheets?currentDate=${saturday}`);
  await sees(page, 'Attestation: Not given yet');
  // hoursIn reads once without waiting, so the attestation text above must have appeared first.
  const before = await hoursIn(page, 'ptm-employee-timesheet');

  await page.locator(`[data-day="${saturday}"]`).click();
  await press(page, 'Add time');
  await saveTimes(page, '20:00', '00:30');
  await expect.poll(() => hoursIn(page, 'ptm-timesheet-day')).toBe(4.5);
  // The dots accept whatever space stands before AM and PM, be it a plain or a narrow no-break
  // one.
  await page.getByText(/8:00.PM - 12:30.AM/).click();
  await saveTimes(page, '21:00', '00:30');
  await expect.poll(() => hoursIn(page, 'ptm-timesheet-day')).toBe(3.5);
  await press(page, 'Add time');
  await saveTimes(page, '09:00', '10:00');
  await page.getByText(/9:00.AM - 10:00.AM/).click();
  await press(page, 'Delete');
  // The form has a button of the same name, so the search is limited to the alert.
  await press(page, 'Delete', 'ion-alert');
  await done(page, 'Time entry deleted');
  // The second entry added one hour to 3.5, and deleting it takes that hour away again.
  await expect.poll(() => hoursIn(page, 'ptm-timesheet-day')).toBe(3.5);

  await goBackFrom(page, 'ptm-timesheet-day-page');
  await expect.poll(() => hoursIn(page, 'ptm-employee-timesheet')).toBe(before + 3.5);
  await press(page, 'Submit');
  await page.locator('zuv-radio-button', { hasText: /^Agree/ }).click();
  await press(page, 'Submit', 'ion-modal');
  await sees(page, 'Attestation: Agreed');
  await modalsClosed(page);

  await open(page, 'time-clock');
  // Waiting for the response starts before the click, so a quick answer isn't missed.
  await Promise.all([
    page.waitForResponse(/time-clock\/punch$/),
    page.locator('[data-automation=punch]:not([disabled])').click(),
  ]);
  // today() is computed in the test process, while the page runs on Auckland time, where the next
  // day may have begun.
  await open(page, `ptm-timesheet-day?currentDate=${today()}`);
  await page
    .locator('ptm-timesheet-day')
    .getByText(/\d:\d\d.[AP]M In/)
    .waitFor();
});

test('a manager pages through a large team, filters it and approves', async () => {
  const page = await system.signIn('solange.perreault');
  const rows = page.locator('[data-automation=employee]');
  await open(page, 'team-timesheets');
  await expect.poll(() => rows.count()).toBe(20);
  // The list starts with 20 rows and loads more when its end comes into view. Each poll scrolls to
  // the row that is last by then, until all 33 are there.
  await expect
    .poll(async () => {
      await rows.last().scrollIntoViewIfNeeded();
      return rows.count();
    })
    .toBe(33);

  await press(page, /Previous/);
  await page
    .locator('pla-status', { hasText: /^Submitted/ })
    .first()
    .waitFor();
  await press(page, 'Filters');
  await page.locator('ion-modal').getByText('Status', { exact: true }).click();
  await page
    .locator('ion-action-sheet')
    .getByRole('radio', { name: /^Submitted/ })
    .click();
  await page.locator('ion-action-sheet').waitFor({ state: 'detached' });
  await page.locator('ion-modal').getByText('Department').click();
  await page.locator('zuv-checkbox', { hasText: 'Shipping' }).click();
  await press(page, 'Done');
  // The department list has closed, and the modal with the filters remains.
  await modals(page, 1);
  // By key, because the app would ignore a second click on the same spot.
  await page.getByRole('button', { name: 'Apply' }).press('Enter');
  await sees(page, '8 employees');
  await modalsClosed(page);

  await page.getByText('Cédric Pelletier', { exact: true }).click();
  await press(page, 'Approve');
  await page.locator('ptm-employee-timesheet pla-status', { hasText: 'Approved' }).waitFor();
  await goBackFrom(page, 'pla-employee-timesheets-page');
  // The approved timesheet no longer matches the status filter, so 8 becomes 7. Without that
  // filter, the department has 10: these 7 and three with another status, among them the one just
  // approved.
  await sees(page, '7 employees');
  await press(page, /Remove.*Status/);
  await sees(page, '10 employees');
});
