/*
 * Checks the list of positions, first as a table to page, sort, filter, search and download, then
 * as the way to a single position's versions and actions. Expected totals come from
 * `positionCount`, while numbers such as 100041 refer to fixed demo data. The second test removes
 * a position that the first one expects to find, and both use the same `system`, so their order is
 * worth keeping.
 */
import type { Page } from 'playwright-core';
import { describe, expect, test } from 'vitest';
import { WIDE, button, choose, confirm, download, fromMenu, positionCount, sees } from './structure-steps';
import { open, startSystem } from './system';

const system = await startSystem();

const rows = (page: Page) => page.locator('tr[bsPaPositionRow]');
const versions = (page: Page) => page.locator('tr[bsPaPositionVersionRow]');
/**
 * Matches the number anywhere in the row's text, not just in its own column.
 */
const rowOf = (page: Page, number: string) => rows(page).filter({ hasText: number });

describe('position lists', () => {
  test('the list of all positions can be paged, sorted, filtered, searched and downloaded, one structure at a time', async () => {
    const page = await system.signIn('priya.raman', WIDE);
    await open(page, 'bss-hub/positions');
    await sees(page, `1-25 of ${positionCount('Plants and departments')}`);
    await button(page, 'Next page').click();
    await rowOf(page, '100066').waitFor();

    const numberHeader = page.getByRole('columnheader', { name: 'Position number' });
    await numberHeader.click();
    // The first click sorts upwards and brings 100041 into view, the second sorts downwards and
    // brings 101220.
    await rowOf(page, '100041').waitFor();
    await numberHeader.click();
    await rowOf(page, '101220').waitFor();
    await sees(page, `1-25 of ${positionCount('Plants and departments')}`);
    expect(await numberHeader.getAttribute('aria-sort')).toBe('descending');

    await button(page, 'Filter').click();
    await page.getByRole('checkbox', { name: 'Proposed' }).click();
    // Makes sure the choice has registered before it is applied.
    await page.getByRole('checkbox', { name: 'Proposed', checked: true }).waitFor();
    await button(page, 'Apply').click();
    await sees(page, '1-23 of 23');
    await button(page, 'Apply').waitFor({ state: 'hidden' });
    const file = await download(page, button(page, 'Download positions'));
    // The file must hold all 23 filtered positions. Without a match, `match` returns null and the
    // assertion fails too.
    expect(file.match(/PROPOSED/g)).toHaveLength(23);

    await page.locator('zuv-searchbar input').fill('100093');
    await expect.poll(() => rows(page).count()).toBe(1);

    await choose(page, page.locator('pla-select'), 'Divisions (Draft)');
    await sees(page, 'Divisions (Draft)');
    await sees(page, `1-25 of ${positionCount('Divisions')}`);
    await button(page, 'Filter').waitFor();
    // Changing the structure must also clear the search, or the total above would count only
    // matches for 100093.
    expect(await page.locator('zuv-searchbar input').inputValue()).toBe('');
  });

  test("a job's positions are opened from the tree, and a proposed version and a position are removed", async () => {
    const page = await system.signIn('priya.raman', WIDE);
    await open(page, 'bss-hub/positions');
    await button(rowOf(page, '100041'), /^\.\.\.\//).click();
    await confirm(page, 'Show in structure');
    await page.locator('bs-pa-business-structure-tree button.link', { hasText: 'Chief Executive Officer' }).click();

    await button(page, '100041').click();
    await expect.poll(() => versions(page).count()).toBe(2);
    await choose(page, button(versions(page).filter({ hasText: 'Proposed' }), /^Actions/), 'Remove');
    await confirm(page, 'Remove');
    // The version rows close after the removal, hence 0 and not 1. Opening them again shows the
    // one version left of two.
    await expect.poll(() => versions(page).count()).toBe(0);
    await button(page, '100041').click();
    await expect.poll(() => versions(page).count()).toBe(1);

    await fromMenu(page, 'position 100041', 'Move Position');
    // A position with employees can't be moved. The dialog is only dismissed, so the position is
    // still there for the next steps.
    await sees(page, 'You must reassign these employees first');
    await confirm(page, 'OK');

    await fromMenu(page, 'position 100041', 'Position History');
    await sees(page, 'Chief Executive Officer I (100041)');
    await page.getByRole('heading', { name: 'Employees assigned' }).waitFor();
    await page.goBack();

    await fromMenu(page, 'position 100041', 'Remove Position');
    await confirm(page, 'Remove');
    await rowOf(page, '100041').waitFor({ state: 'detached' });
    // A list that is still loading has no row 100041 either, so another row must appear as well.
    await rows(page).first().waitFor();
  });
});
