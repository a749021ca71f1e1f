/*
 * Takes one day of last week through two browser pages: an employee enters and rejects it, a
 * manager replies and authorizes it, and the employee resolves it. screensOf gives both users the
 * same locators and actions, bound to their own page. The steps build on each other, as each user
 * works on the status that the other one has left. Saving, confirming and choosing end by waiting
 * until their overlay is detached, so that the next click meets the page beneath.
 */
import { addDays, startOfWeek } from '@stand-ins/records';
import type { Locator, Page } from 'playwright-core';
import { modalOpened, open, startSystem } from './system';

const system = await startSystem();

/** Last week is never locked, and nobody works on its Sunday. */
const SUNDAY = addDays(startOfWeek(), -1);
/**
 * Both ends count: six days before Sunday is Monday, which makes seven days.
 */
const WEEK = `startDate=${addDays(SUNDAY, -6)}&endDate=${SUNDAY}`;

const press = (within: Locator, name: string) => within.getByRole('button', { name, exact: true }).click();
const says = (within: Locator, text: string | RegExp) => within.filter({ hasText: text }).waitFor();

function screensOf(page: Page) {
  const form = page.locator('ion-modal.tmb-form');
  const question = page.locator('ion-alert');
  return {
    form,
    week: page.locator('pla-employee-timesheets-page'),
    day: page.locator('pta-timesheet-day-page'),
    async save(label = 'Save') {
      await press(form, label);
      await form.waitFor({ state: 'detached' });
    },
    // With a comment, the dialog is a form, whose counter must first show the length: 'I stayed
    // until noon.' has 20 characters, so '20 / ' tells that the form has taken the text. Without
    // one, it is an alert.
    async confirm(label: string, comment?: string) {
      if (comment) {
        await modalOpened(page);
        await form.locator('zuv-textarea[formcontrolname] textarea').fill(comment);
        await says(form, `${comment.length} / `);
        return this.save(label);
      }
      await press(question, label);
      await question.waitFor({ state: 'detached' });
    },
    // The options of the type open in an action sheet outside the form, so choose gets the page.
    async addClock(time: string, type: string) {
      await press(this.day, 'Add clock');
      await form.locator('pla-datetime-picker input').fill(time);
      await form.locator('pla-select').last().click();
      await choose(page, type);
      await this.save();
    },
  };
}

async function choose(page: Page, option: string): Promise<void> {
  const sheet = page.locator('ion-action-sheet');
  await sheet.getByRole('radio', { name: option }).click();
  await sheet.waitFor({ state: 'detached' });
}

test('an employee enters a day, rejects it and submits; the manager replies and authorizes', async () => {
  const [own, managers] = await Promise.all([system.signIn('lukasz.wisniewski'), system.signIn('noah.beauchamp')]);
  const device = await own.context().newCDPSession(own);
  // This holds for the employee's page alone. The dates in its address come from the test process,
  // so a day shifted by the browser's time zone would fail the steps below.
  await device.send('Emulation.setTimezoneOverride', { timezoneId: 'Pacific/Auckland' });
  const employee = screensOf(own);
  await open(own, `employee-timesheets?${WEEK}`);
  // Counted from 0, this is the seventh day, SUNDAY.
  await employee.week.locator('[data-automation=timesheet-day]').nth(6).click();
  await employee.addClock('08:00', 'Clock on');
  await says(employee.day, 'A clock off is missing.');
  await employee.addClock('11:30', 'Clock off');
  await says(employee.day.locator('pla-figure'), '3:30');
  await press(employee.day, 'Reject');
  await employee.confirm('Reject', 'I stayed until noon.');
  await says(employee.day.locator('pta-day-status'), 'I stayed until noon.');
  await employee.day.locator('ion-back-button').click();
  await employee.day.waitFor({ state: 'detached' });
  await press(employee.week, 'Submit');
  await modalOpened(own);
  await employee.form.locator('zuv-textarea[formcontrolname] textarea').fill('Sunday was a rush order.');
  // Angular sets this class once the control has taken the input. Submitting earlier could send an
  // empty comment.
  await employee.form.locator('zuv-textarea.ng-dirty').waitFor();
  await employee.save('Submit');
  await own.getByText('Timesheet submitted').waitFor();

  const manager = screensOf(managers);
  const team = managers.locator('pla-team-timesheets-page');
  await open(managers, 'team-timesheets');
  await team.getByRole('button', { name: /^Team: / }).click();
  await choose(managers, 'Workshop');
  await press(team, 'Previous period');
  await team.locator('zuv-list-item', { hasText: /Łukasz.*1 day rejected/ }).click();
  await manager.week.locator('[data-automation=timesheet-day]', { hasText: 'Rejected' }).click();
  await press(manager.day, 'Reply');
  await manager.confirm('Reply', 'The gate says half past eleven.');
  await says(manager.day.locator('pta-day-status'), 'The gate says half past eleven.');
  await press(manager.day, 'Authorize');
  // The button changes its name once the day is authorized, which the employee's next steps depend
  // on.
  await manager.day.getByRole('button', { name: 'Unauthorize' }).waitFor();

  await employee.week.locator('[data-automation=timesheet-day]', { hasText: 'Rejected' }).click();
  await says(employee.day, 'Authorized days can’t be changed');
  await press(employee.day, 'Resolve');
  await employee.confirm('Resolve');
  await says(employee.day.locator('pta-day-status'), /Resolved.*The gate says half past eleven/);
});
