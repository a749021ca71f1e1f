/*
 * Corrects a day with a missing clock-out in two ways: an employee adds the punch and submits, and
 * a manager resolves the error for somebody else. Both tests open the same date through openDay,
 * but for different employees, so that neither finds the day already corrected by the other. Forms
 * go through opened, choose and finish, which wait for the modal to settle, the choice to arrive
 * and the modal to close. After each change, the day's total or the header's status shows that the
 * app has taken it.
 */
import { addWorkdays, payPeriodOf, today } from '@stand-ins/records';
import type { Locator, Page } from 'playwright-core';
import { modalOpened, modalsClosed, open, startSystem } from './system';

const system = await startSystem();

/** The day on which some of the bakers forgot to clock out. */
const FORGOTTEN = addWorkdays(today(), -2);

const sees = (within: Page | Locator, text: string | RegExp) =>
  within.getByText(text).locator('visible=true').first().waitFor();
const press = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true }).click();
const dayPage = (page: Page) => page.locator('vaq-timesheet-day-page');
const header = (page: Page) => page.locator('vaq-employee-timesheets-header');
const decisions = (page: Page) => page.locator('vaq-timesheet-decisions');
/**
 * The child selector picks the bar's own figure and passes over figures nested deeper in it.
 */
const dayTotal = (page: Page) => dayPage(page).locator('vaq-timesheet-summary-bar > pla-figure');

async function answer(page: Page, button: string): Promise<void> {
  await press(page.locator('ion-alert'), button);
  await page.locator('ion-alert').waitFor({ state: 'detached' });
}

/**
 * Fields are counted from 0 in the order of the form. The options open outside the form, so they
 * are looked up in the page, and the select must show the choice before the next step.
 */
async function choose(form: Locator, field: number, option: string): Promise<void> {
  const select = form.locator('pla-select').nth(field);
  await select.click();
  await form.page().getByRole('radio', { name: option }).click();
  await expect.poll(() => select.locator('textarea').inputValue()).toBe(option);
}

/** Waits for the modal to finish opening. */
async function opened(page: Page, tag: string): Promise<Locator> {
  await page.locator(tag).waitFor();
  // A modal that is still closing would be counted too, so this waits until just the new one is
  // left.
  await expect.poll(() => page.locator('ion-modal').count()).toBe(1);
  await modalOpened(page);
  return page.locator(tag);
}

async function finish(form: Locator, button: string): Promise<void> {
  await press(form, button);
  await modalsClosed(form.page());
}

/**
 * Works only while the clock-out is missing, so call it before the day is corrected.
 */
async function openDay(page: Page): Promise<void> {
  await page.locator(`[data-date="${FORGOTTEN}"]`).click();
  await sees(dayPage(page), 'No clock-out');
  await dayPage(page).getByRole('button', { name: 'Add punch' }).waitFor();
}

async function leaveDay(page: Page): Promise<void> {
  await dayPage(page).locator('ion-back-button').click();
  await dayPage(page).waitFor({ state: 'detached' });
  await page.locator(`[data-date="${FORGOTTEN}"]`).waitFor();
}

test('an employee in another time zone corrects a day and submits; her manager rejects it', async () => {
  const page = await system.signIn('zoe.marchetti');
  const device = await page.context().newCDPSession(page);
  await device.send('Emulation.setTimezoneOverride', { timezoneId: 'Pacific/Auckland' });
  await open(page, `employee-timesheets?startDate=${FORGOTTEN}`);
  await openDay(page);
  await sees(dayTotal(page), '4h 0m');

  await press(page, 'Add punch');
  let form = await opened(page, 'vaq-punch-form');
  await choose(form, 0, 'Clock out');
  await form.locator('pla-datetime-picker input').fill('14:30');
  await finish(form, 'Save');
  // The day had 4 hours, and the new clock-out at 14:30 brings it to 8. The minutes may be any
  // single digit. Two more hours then make 10.
  await sees(dayTotal(page), /8h \dm/);
  await sees(page.locator('[data-automation=punches]'), '2:30 pm');

  await press(page, 'Add time');
  form = await opened(page, 'vaq-time-edit-form');
  await form.getByRole('textbox', { name: 'Hours' }).fill('2');
  // The first two selects keep their values, which appear below as 'Training, Pastry Baker'.
  await choose(form, 2, 'Downtown Store');
  await choose(form, 3, 'Stocktaking');
  await finish(form, 'Save');
  await sees(dayTotal(page), /10h \dm/);
  await sees(dayPage(page), 'Training, Pastry Baker, Downtown Store, Stocktaking');

  await leaveDay(page);
  await press(decisions(page), 'Submit');
  await answer(page, 'I confirm that this timesheet is correct');
  // A plain string matches in any case and anywhere in the text, so 'Submitted' would also find
  // 'Not submitted'.
  await sees(header(page), /^\s*Submitted/);

  const manager = await system.signIn('jose.alvarez');
  // The address names the employee. Without that parameter, the page shows the user's own
  // timesheet, as the end of the next test checks.
  await open(manager, `employee-timesheets?plaEmployeeId=410133|BVF01&startDate=${FORGOTTEN}`);
  await press(decisions(manager), 'Reject');
  form = await opened(manager, 'vaq-reject-form');
  await form.locator('zuv-textarea[formcontrolname] textarea').fill('The training was one hour.');
  // Leaving the field fires its change and blur events now, instead of in the middle of the click
  // on the button.
  await form.locator('zuv-textarea[formcontrolname] textarea').blur();
  await finish(form, 'Reject');
  await sees(manager, 'This timesheet was rejected: The training was one hour.');
});

test('a manager opens an employee from the team, resolves an error, sets a shift, approves and unapproves', async () => {
  const page = await system.signIn('jose.alvarez');
  await open(page, 'team-timesheets');
  const row = page.locator('vaq-team-timesheets zuv-list-item', { hasText: 'Deshawn Whitfield' });
  await row.waitFor();
  // ISO dates compare correctly as strings. If the period began today, a Monday, the Thursday
  // before lies in the previous one, and the list has to go back.
  if (FORGOTTEN < payPeriodOf().start) await press(page, 'Previous period');
  await row.getByText('Error', { exact: true }).waitFor({ state: 'attached' });
  await row.click();
  await sees(header(page), 'Deshawn Whitfield');
  await openDay(page);

  await dayPage(page).getByText('No clock-out').click();
  let form = await opened(page, 'vaq-issue-resolution');
  await form.locator('pla-datetime-picker input').fill('14:30');
  await finish(form, 'Resolve');
  await sees(dayTotal(page), /8h \dm/);

  await press(page, 'Update scheduled shift');
  form = await opened(page, 'vaq-scheduled-shift-form');
  await choose(form, 0, 'Night shift');
  await finish(form, 'Save');
  // The shift ends on the day after it starts, hence '+1d'.
  await sees(dayPage(page), '10:00 pm - 6:00 am (+1d)');

  await leaveDay(page);
  await press(decisions(page), 'Approve');
  await sees(header(page), /^\s*Approved/);
  await press(decisions(page), 'Unapprove');
  // Deshawn hasn't submitted anything himself, so taking back the approval leads to this status.
  await sees(header(page), 'Not submitted');

  await open(page, 'employee-timesheets');
  // innerText reads the header once, so the manager's own page must have loaded first. Its Submit
  // button tells that it has.
  await decisions(page).getByRole('button', { name: 'Submit' }).waitFor();
  expect(await header(page).innerText()).not.toContain('Deshawn');
});
