/*
 * Takes schedules through their whole course: a shift is handed to a colleague with two approvals,
 * and a manager creates, fills and posts a new week. The helpers wait at both ends of a step:
 * `modal` until a form has the focus, `pick`, `choose` and `isTold` until a sheet or toast has
 * left the page and can't catch the next press. `decide` serves both the colleague and the
 * manager, whose decisions differ only in the button and the message. The order counts, since a
 * request must be accepted before it is approved, and a week must exist before it gets shifts.
 */
import { addDays, startOfWeek } from '@stand-ins/records';
import type { Locator, Page } from 'playwright-core';
import { modalsClosed, open, startSystem } from './system';

const system = await startSystem();

/**
 * `exact` only affects names given as text. A regular expression such as `/^Next/` matches as
 * written.
 */
const button = (within: Page | Locator, name: string | RegExp) => within.getByRole('button', { name, exact: true });
/**
 * Noon in local time keeps the date. The bare date would be read as midnight UTC and could become
 * the day before.
 */
const dayText = (day: string) =>
  new Date(`${day}T12:00`).toLocaleDateString('en-US', { weekday: 'short', month: 'short', day: 'numeric' });

/** Waits for the modal with this component to finish opening. */
async function modal(page: Page, tag: string): Promise<Locator> {
  // Only this wait asks for the focus. The returned locator matches by tag alone, so it stays
  // usable when another modal covers the form or the form is opened again.
  await page.locator(`ion-modal.show-modal:focus-within ${tag}`).waitFor();
  return page.locator(tag);
}

async function pick(page: Page, name: string): Promise<void> {
  await button(page.locator('ion-action-sheet'), name).click();
  await page.locator('ion-action-sheet').waitFor({ state: 'detached' });
}

async function choose(form: Locator, label: string, option: string): Promise<void> {
  // The sheet isn't inside the form, so it is looked up from the page.
  const sheet = form.page().locator('ion-action-sheet');
  await form.locator('pla-select', { hasText: label }).click();
  await sheet.getByRole('radio', { name: option }).click();
  await sheet.waitFor({ state: 'detached' });
}

/** A toast would cover the button of the next form. */
async function isTold(page: Page, text: string): Promise<void> {
  const toast = page.locator('ion-toast', { hasText: text });
  await toast.waitFor({ state: 'attached' });
  // Closes the toast through its own method, since it may be covered or still moving and a press
  // could miss it.
  await toast.evaluate((element: HTMLElement & { dismiss(): unknown }) => element.dismiss());
  await toast.waitFor({ state: 'detached' });
}

async function decide(page: Page, action: string, toast: string): Promise<void> {
  await open(page, 'employee-schedule');
  await page.locator('zuv-banner').waitFor();
  await button(page, 'More').click();
  await pick(page, 'Change requests');
  await (await modal(page, 'vaq-change-requests')).getByText('Zoë Marchetti → Nia Lindqvist').click();
  await button(await modal(page, 'vaq-change-request-detail'), action).click();
  await isTold(page, toast);
}

describe('schedules in vaq', () => {
  test('a colleague and then the manager accept a fill-in request, and the shift moves to the colleague', async () => {
    // `Promise.all` keeps the order of the names, so each page belongs to the user in the same
    // place, whoever is signed in first.
    const [zoe, nia, jose] = await Promise.all(
      ['zoe.marchetti', 'nia.lindqvist', 'jose.alvarez'].map(name => system.signIn(name)),
    );
    await open(zoe, 'employee-schedule');
    await button(zoe, 'Acknowledge').click();
    await isTold(zoe, 'Schedule acknowledged');
    await zoe.locator('zuv-banner').waitFor({ state: 'detached' });

    // Shifts that have started can't be handed over.
    await button(zoe, /^Next/).click();
    // The button of the first week has been used. This one therefore belongs to the next week and
    // shows that it has loaded.
    await button(zoe, 'Acknowledge').waitFor();
    await zoe.getByText('6:00 am - 2:30 pm').first().click();
    await button(await modal(zoe, 'vaq-my-shift-details'), 'Request a change').click();
    await pick(zoe, 'Fill in');
    const form = zoe.locator('vaq-shift-change-request');
    await choose(form, 'Ask someone to fill in', 'Nia Lindqvist');
    await button(form, 'Submit').click();
    await zoe.locator('pla-status', { hasText: 'Pending' }).waitFor();

    // The colleague decides first, because the manager approves what the colleague has accepted.
    await decide(nia, 'Accept', 'Request accepted');
    await decide(jose, 'Approve', 'Request approved');
    await jose.getByText('Fill in - Approved').waitFor();
    // This page was opened before the manager's approval, so it is loaded again to show the moved
    // shift.
    await nia.reload();
    await button(nia, /^Next/).click();
    await nia.locator('vaq-employee-schedule').getByText('6:00 am - 2:30 pm').waitFor();
  });

  test('a manager in another time zone plans the week after next, adds a night shift, comments on the day and posts it', async () => {
    const page = await system.signIn('jose.alvarez');
    const device = await page.context().newCDPSession(page);
    // Set on the page's own session after the sign-in, so the browser's dates change while the
    // servers keep theirs.
    await device.send('Emulation.setTimezoneOverride', { timezoneId: 'Pacific/Auckland' });
    // In that time zone, the company's Sunday is already Monday.
    const deviceDay = await page.evaluate(() => new Date().toLocaleDateString('sv-SE'));
    // Monday of the device's current week plus 14 days, to match the two presses on "Next" below.
    const monday = dayText(addDays(startOfWeek(deviceDay), 14));
    await open(page, 'team-schedule');
    // The current week must have loaded before the first press on "Next".
    await page.locator('[data-automation=vaq-schedule-status-label]', { hasText: /Posted|No schedule/ }).waitFor();
    await button(page, /^Next/).click();
    await button(page, /^Next/).click();
    // `dayText` gives, for example, "Mon, Jan 6". Its third word is the number of the day, so the
    // button is called "Monday 6".
    await page
      .locator('vaq-week-strip')
      .getByRole('button', { name: `Monday ${monday.split(' ')[2]}`, exact: true })
      .waitFor();
    await button(page, 'Create schedule').click();
    await pick(page, 'Blank schedule');
    await isTold(page, 'Schedule created');

    await button(page, `Add shift, ${monday}`).click();
    const form = await modal(page, 'vaq-shift-form');
    await choose(form, 'Assignee', 'Tomasz Żurawski');
    await form.locator('[formControlName=startTime] input').fill('18:00');
    await form.locator('[formControlName=endTime] input').fill('07:00');
    // From 18:00 to 07:00 on the next day makes 13 hours, enough for the warning about more than
    // 12 hours that is expected below.
    await choose(form, 'End day', 'Next day');
    await button(form, 'Save').click();
    await isTold(page, 'Shift created');
    await modalsClosed(page);

    await button(page, /Tomasz Żurawski 6:00 pm - 7:00 am/).click();
    const summary = await modal(page, 'vaq-shift-summary');
    await summary.getByText('The shift is longer than 12 hours.').waitFor();
    await button(summary, 'Edit').click();
    // With the later start the shift lasts 8 hours, from 23:00 to 07:00, and still ends on the
    // next day, shown as "(+1d)".
    await (await modal(page, 'vaq-shift-form')).locator('[formControlName=startTime] input').fill('23:00');
    await button(form, 'Save').click();
    await summary.getByText(`${monday}, 11:00 pm - 7:00 am (+1d)`).waitFor();
    // The form lies over the summary and has to be gone before the summary's own button is
    // pressed.
    await form.waitFor({ state: 'detached' });
    await button(summary, 'Close').click();
    await modalsClosed(page);

    await button(page, 'Post schedule').click();
    await page.locator('[data-automation=vaq-schedule-status-label]', { hasText: 'Posted' }).waitFor();
    await page.getByRole('link', { name: monday }).click();
    await button(page, 'Add comment').click();
    const comment = await modal(page, 'vaq-day-comment');
    await comment.getByRole('textbox').fill('Large order');
    await button(comment, 'Save').click();
    await page.locator('vaq-schedule-day-page').getByText('Large order').waitFor();
  });
});
