/** Steps shared by the journeys for structures and positions. */
import { readFile } from 'node:fs/promises';
import type { Locator, Page } from 'playwright-core';
import { COMPANIES } from '@stand-ins/records';
import { seedTenant } from '@stand-ins/servers/gateway/structure/seed';
import { modalOpened, modalsClosed } from './system';

const { structures } = seedTenant(COMPANIES[0]);

/** How many positions a demo structure has, as the pages write it, plus those that the journey has added. */
export function positionCount(title: string, added = 0): string {
  const { positions } = structures.find(({ translations }) => translations[0].title === title)!;
  return (positions.length + added).toLocaleString('en-US');
}

export const WIDE = { width: 1280, height: 900 };
export const button = (within: Page | Locator, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true });
export const sees = (page: Page, text: string | RegExp) =>
  page.getByText(text).locator('visible=true').first().waitFor();

/** Runs steps in the open form, and waits until it has closed. */
export async function inForm(page: Page, work: (form: Locator) => Promise<unknown>) {
  await modalOpened(page);
  await work(page.locator('ion-modal'));
  await modalsClosed(page);
}

export async function confirm(page: Page, label: string) {
  await button(page.locator('ion-alert'), label).click();
  await page.locator('ion-alert').waitFor({ state: 'detached' });
}

/** Selects one entry after another, each in its own sheet. */
export async function choose(page: Page, opener: Locator, ...labels: string[]) {
  await opener.click();
  for (const label of labels) await page.locator('ion-action-sheet').getByText(label, { exact: true }).click();
  await page.locator('ion-action-sheet').waitFor({ state: 'detached' });
}

export const fromMenu = (page: Page, name: string, ...labels: string[]) =>
  choose(page, button(page, `Actions for ${name}`), ...labels);

export async function download(page: Page, trigger: Locator): Promise<string> {
  const [file] = await Promise.all([page.waitForEvent('download'), trigger.click()]);
  return readFile(await file.path(), 'utf8');
}
