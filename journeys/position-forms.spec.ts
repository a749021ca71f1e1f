import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { open, startSystem } from './system';

const system = await startSystem();

const WIDE = { width: 1280, height: 900 };
const WAIT = { timeout: 15_000 };
/** The executive office of the first plant, in the published structure. */
const OFFICE = 'bss-hub/structures/structure-2/nodes/structure-2-n4';

const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true });
const field = (page: Page, name: string) => page.locator(`[data-field=${name}]`);
const sees = (page: Page, text: string | RegExp) => page.getByText(text).locator('visible=true').first().waitFor();

/** Dialogs move the focus when they have opened, and keep the page inert until they have closed. */
async function inDialog(page: Page, work: (dialog: Locator) => Promise<unknown>) {
  const dialog = page.locator(':is(zuv-dialog, zuv-modal):visible');
  await page.locator(':is(zuv-dialog, zuv-modal):focus-within').waitFor();
  await work(dialog);
  await dialog.waitFor({ state: 'detached' });
}

async function choose(page: Page, name: string, label: string) {
  await field(page, name).locator(`zuv-select-option`).nth(1).waitFor({ state: 'attached' });
  await field(page, name).click();
  await page.getByRole('option', { name: label }).click();
  await expect.poll(() => page.getByRole('option').count(), WAIT).toBe(0);
}

/** Gives the address of the position that the press has saved, once its list is open. */
async function saved(page: Page, path: RegExp, press: () => Promise<unknown>): Promise<string> {
  const answered = page.waitForResponse(answer => answer.request().method() === 'POST' && path.test(answer.url()));
  await press();
  const { positionId } = (await (await answered).json()) as { positionId: string };
  await page.waitForURL(/\/positions$/);
  return `${page.url().split('#/')[1]}/${positionId}`;
}

test('a position is added with a translated name and employees, and edited as of a later date', async () => {
  const page = await system.signIn('priya.raman', WIDE);
  await open(page, `${OFFICE}/add-position/unit-JOB101`);
  await choose(page, 'changeReason', '100 - New hire');
  await button(page, 'Translations: Position name').click();
  await inDialog(page, async dialog => {
    await dialog
      .getByRole('textbox', { name: /^English/ })
      .first()
      .fill('Chief of Staff');
    await dialog.getByRole('textbox', { name: /^Fran/ }).fill('Chef de cabinet');
    await button(dialog, 'Save').click();
  });
  await button(page, 'Add employees').click();
  await inDialog(page, async dialog => {
    for (const name of ['Adele Fontaine', 'Bianca Ferreira']) {
      await dialog.getByRole('checkbox', { name: `Select ${name}` }).click();
      await dialog.getByRole('textbox', { name: `FTE of ${name}` }).fill('0.5');
    }
    await sees(page, 'Selected: 2 · FTE: 1 of 1');
    await button(dialog, 'Save').click();
  });
  const position = await saved(page, /v2\/positions$/, () => button(page, 'Save').click());
  await sees(page, 'Chief of Staff');

  await open(page, `${position}/edit`);
  await sees(page, /Bianca Ferreira \(0\.5\) \(S\)/);
  const year = new Date().getFullYear() + 4;
  await field(page, 'effectiveDate').getByRole('textbox', { name: 'year' }).fill(String(year));
  await field(page, 'fte').getByRole('textbox').fill('2');
  await field(page, 'positionStatus').getByText('Proposed').first().waitFor();
  await saved(page, /v2\/positions\/update$/, () => button(page, 'Save').click());

  await open(page, `${position}/edit/${year + 1}-01-01`);
  await expect.poll(() => field(page, 'fte').getByRole('textbox').inputValue(), WAIT).toBe('2');
  await button(page, 'Translations: Position name').click();
  await expect.poll(() => page.getByRole('textbox', { name: /^Fran/ }).inputValue(), WAIT).toBe('Chef de cabinet');
});

test('a position moves to a path that did not exist', async () => {
  const page = await system.signIn('priya.raman', WIDE);
  await open(page, `${OFFICE}/add-position/unit-JOB101`);
  await choose(page, 'changeReason', '400 - Reorganization');
  await field(page, 'positionName').getByRole('textbox').fill('Depot Lead');
  const position = await saved(page, /v2\/positions$/, () => button(page, 'Save').click());

  await open(page, `${position}/move`);
  await choose(page, 'COMP', 'Bracken Vale Foods');
  await choose(page, 'LOC', 'Annapolis-Depot');
  await choose(page, 'job', 'Apprentice Confectioner');
  await sees(page, 'Bracken Vale Foods / Annapolis / Apprentice Confectioner');
  await button(page, 'Move Position').click();
  const moved = await saved(page, /\/move\?/, () => inDialog(page, dialog => button(dialog, 'Confirm').click()));
  expect(moved).not.toBe(position);
  await sees(page, 'Depot Lead was moved');
});
