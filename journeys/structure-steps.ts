/** Steps that the journeys through structures and positions share. */
import { readFile } from 'node:fs/promises';
import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';

export const WIDE = { width: 1280, height: 900 };
export const button = (within: Page | Locator, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true });
export const sees = (page: Page, text: string | RegExp) =>
  page.getByText(text).locator('visible=true').first().waitFor();
const dialogOf = (page: Page) => page.locator(':is(zuv-dialog, zuv-modal):visible');
export const noMenu = (page: Page) =>
  expect.poll(() => page.locator('zuv-interactive-popover, zuv-popover:visible').count(), { timeout: 10_000 }).toBe(0);

/** Dialogs move the focus when they have opened, and keep the page inert until they have closed. */
export async function inDialog(page: Page, work: (dialog: Locator) => Promise<unknown>) {
  await page.locator(':is(zuv-dialog, zuv-modal):focus-within').waitFor();
  await work(dialogOf(page));
  await dialogOf(page).waitFor({ state: 'detached' });
}

export const confirm = (page: Page, label: string) => inDialog(page, dialog => button(dialog, label).click());

export async function fromMenu(page: Page, name: string, ...options: string[]) {
  await button(page, `Actions for ${name}`).click();
  for (const option of options) await page.getByRole('option', { name: option, exact: true }).click();
  await noMenu(page);
}

export async function download(page: Page, trigger: Locator): Promise<string> {
  const [file] = await Promise.all([page.waitForEvent('download'), trigger.click()]);
  return readFile(await file.path(), 'utf8');
}
