/*
 * Adds positions below one office of the published structure, then edits one as of a future date
 * and moves another. Both tests get their position from `added`, which returns a route that they
 * extend with `/edit` or `/move`. Dialogs are handled within `inForm`, and each save is awaited
 * before the next page opens, since leaving early could cut the request off.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { WIDE, button, choose, confirm, inForm, sees } from './structure-steps';
import { modalsClosed, open, startSystem } from './system';

const system = await startSystem();

/** The executive office of the first plant, in the published structure. */
const OFFICE = 'bss-hub/structures/structure-2/nodes/structure-2-n4';

const field = (page: Page, name: string) => page.locator(`[data-field=${name}]`);
const pick = (page: Page, name: string, label: string) => choose(page, field(page, name).locator('pla-select'), label);

/** Saves a new position, waits until its list is open and returns the position's URL. */
async function added(page: Page): Promise<string> {
  // Listening starts before the click, because a fast answer could otherwise be missed.
  const answered = page.waitForResponse(
    answer => answer.request().method() === 'POST' && answer.url().endsWith('v2/positions'),
  );
  await button(page, 'Save').click();
  const { positionId } = (await (await answered).json()) as { positionId: string };
  await page.waitForURL(/\/positions$/);
  // The part after `#/` is the route that `open` expects. With a list at `#/a/positions` and the
  // ID `7`, the result is `a/positions/7`.
  return `${page.url().split('#/')[1]}/${positionId}`;
}

test('a position is added with a translated name and employees, and edited as of a later date', async () => {
  const page = await system.signIn('priya.raman', WIDE);
  await open(page, `${OFFICE}/add-position/unit-JOB101`);
  await pick(page, 'changeReason', '100 - New hire');
  await button(page, 'Translations: Position name').click();
  await inForm(page, async dialog => {
    await dialog
      .getByRole('textbox', { name: /^English/ })
      .first()
      .fill('Chief of Staff');
    await dialog.getByRole('textbox', { name: /^Fran/ }).fill('Chef de cabinet');
    await button(dialog, 'Done').click();
  });
  await button(page, 'Add employees').click();
  await inForm(page, async dialog => {
    for (const name of ['Adele Fontaine', 'Bianca Ferreira']) {
      await dialog.getByRole('checkbox', { name: `Select ${name}` }).click();
      await dialog.getByRole('textbox', { name: `FTE of ${name}` }).fill('0.5');
    }
    // Two employees at 0.5 each fill the position's single FTE.
    await sees(page, 'Selected: 2 · FTE: 1 of 1');
    await button(dialog, 'Done').click();
  });
  const position = await added(page);
  await sees(page, 'Chief of Staff');

  await open(page, `${position}/edit`);
  await sees(page, /Bianca Ferreira \(0\.5\) \(S\)/);
  // Counted from today, so the date lies in the future whenever the test runs, and the status
  // therefore becomes `Proposed`.
  const year = new Date().getFullYear() + 4;
  await field(page, 'effectiveDate').getByRole('textbox', { name: 'year' }).fill(String(year));
  await field(page, 'fte').getByRole('textbox').fill('2');
  await expect.poll(() => field(page, 'positionStatus').locator('textarea').inputValue()).toBe('Proposed');
  await button(page, 'Save').click();
  await page.waitForURL(/\/positions$/);

  // January 1 of the following year is later than whatever day and month the form had kept. If the
  // edit takes effect in 2034, the form opens as of 2035-01-01 and must show the new FTE of 2.
  await open(page, `${position}/edit/${year + 1}-01-01`);
  await expect.poll(() => field(page, 'fte').getByRole('textbox').inputValue()).toBe('2');
  await button(page, 'Translations: Position name').click();
  // The translation was entered with the first version, and the later edit must not have lost it.
  await expect.poll(() => page.getByRole('textbox', { name: /^Fran/ }).inputValue()).toBe('Chef de cabinet');
});

test('a position can be moved to a new path', async () => {
  const page = await system.signIn('priya.raman', WIDE);
  await open(page, `${OFFICE}/add-position/unit-JOB101`);
  await pick(page, 'changeReason', '400 - Reorganization');
  await field(page, 'positionName').getByRole('textbox').fill('Depot Lead');
  const position = await added(page);

  await open(page, `${position}/move`);
  await pick(page, 'COMP', 'Bracken Vale Foods');
  await pick(page, 'LOC', 'Annapolis-Depot');
  await field(page, 'job').locator('pla-select').click();
  // The options open in a modal outside the field, so they're sought on the page. The pattern
  // includes the opening parenthesis, so that a job whose longer name merely starts the same way
  // isn't picked.
  await page
    .locator('ion-modal')
    .getByText(/^Apprentice Confectioner \(/)
    .click();
  await modalsClosed(page);
  // Checks the complete new path before the move is submitted.
  await sees(page, 'Bracken Vale Foods / Annapolis / Apprentice Confectioner');
  await button(page, 'Move Position').click();
  await confirm(page, 'Confirm');
  await sees(page, 'Depot Lead was moved');
});
