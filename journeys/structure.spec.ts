/*
 * Plays two journeys through the structure pages in a real browser. The first activates the
 * feature with credentials, builds a structure, edits its tree and publishes it; the second works
 * on structures that exist from the start, imports positions, then deactivates one structure and
 * removes another. Steps build on each other within a test, so their order matters, and a message
 * or element on the page is often awaited before the next action so that the app can keep up.
 */
import { describe, expect, test } from 'vitest';
import { WIDE, button, confirm, download, fromMenu, inForm, positionCount, sees } from './structure-steps';
import { open, startSystem } from './system';

const system = await startSystem();

describe('structures', () => {
  test('the feature is activated, and a structure is created, changed and published', async () => {
    const page = await system.signIn('noah.beauchamp', WIDE);
    await open(page, 'bss-hub');
    await button(page, 'Manage settings').click();
    await page.getByLabel('Username').fill('positions-service');
    await page.getByLabel('Password').fill('Quiet-Harbour-19');
    await button(page, 'Activate').click();

    await button(page, 'Create your first Position Structure').click();
    await page.getByRole('textbox', { name: 'Name' }).fill('Workshops');
    await page.getByRole('textbox', { name: 'Description' }).fill('Every workshop');
    await button(page, 'Location').click();
    await button(page, 'Add').click();
    await page.locator('section', { hasText: 'Levels of the structure' }).getByText('Location').waitFor();
    await button(page, 'Generate').click();

    await button(page, 'Ateliers Hautrive Group').click();
    // The labels are chosen one after another: the action, then the level, then the entry to add.
    await fromMenu(page, 'Ateliers Hautrive', 'Add', 'Location', 'Gatineau-Boutique');
    await sees(page, 'Gatineau-Boutique Location added successfully');
    await fromMenu(page, 'Laval-Entrepôt', 'Remove');
    await confirm(page, 'Remove');
    await sees(page, 'Laval-Entrepôt Location removed successfully');
    await fromMenu(page, 'Sherbrooke-Atelier', 'Archive');
    await confirm(page, 'Archive');
    await sees(page, 'Sherbrooke-Atelier Location archived successfully');
    // The removed and the archived location must both be gone. The comparison is exact, including
    // the order, and polling gives the table time to catch up.
    await expect
      .poll(() => page.locator('tr', { hasText: 'Location' }).locator('.label').allInnerTexts())
      .toEqual(['Gatineau-Boutique', 'Montréal-Atelier']);

    // Part of the title in lower case must be enough for a match, and choosing the match must
    // select its row in the tree.
    await page.getByRole('searchbox').fill('vice pres');
    await button(page, /^Vice President/).click();
    await page.locator('tr.zuv-table-row-selected', { hasText: 'Vice President' }).waitFor();

    await button(page, 'Settings').click();
    await page.locator('section', { hasText: 'Levels of the structure' }).getByText('Location').waitFor();
    await page.getByRole('textbox', { name: 'Name' }).fill('Workshops and shops');
    await button(page, 'Save & Update').click();
    // The new name in the heading shows that the update has arrived, so publishing doesn't
    // overtake it.
    await page.getByRole('heading', { name: 'Workshops and shops' }).waitFor();
    await button(page, 'Publish').click();
    await confirm(page, 'Publish');
    await sees(page, 'You have successfully published');
    await page.locator('bs-pa-tree-list-card', { hasText: 'Published' }).waitFor();
    // Back skips the saved settings and the published tree.
    await page.goBack();
    await page.waitForURL(/bss-hub$/);
  });

  test('a file with a good and a bad row is imported; then one structure is deactivated and another removed', async () => {
    const page = await system.signIn('priya.raman');
    await open(page, 'bss-hub');
    await button(page, /^My structures/).click();
    await button(page, 'View Plants and departments').click();
    await button(page, 'Import positions').click();
    // inForm waits at its end for the form to close, so these steps have to dismiss it themselves.
    await inForm(page, async dialog => {
      const [header, firstJob] = (await download(page, button(dialog, 'Download template'))).split('\r\n');
      // Replaces the empty columns at the end of the template's row: "x,JOB1,," becomes
      // "x,JOB1,Night baker,1". The second row names a path that the structure doesn't have.
      const rows = [header, firstJob.replace(/,+$/, ',Night baker,1'), 'Nowhere,JOB101,Ghost,1'];
      await dialog
        .locator('input[type=file]')
        .setInputFiles({ name: 'positions.csv', mimeType: 'text/csv', buffer: Buffer.from(rows.join('\n')) });
      await button(dialog, 'Import').click();
      await sees(page, 'Rows that failed: 1.');
      // A dot doesn't match a line break, so "success" must stand in the same row as "Night
      // baker".
      expect(await download(page, button(dialog, 'Download status file'))).toMatch(
        /Night baker.*success.*\s+Nowhere.*error,The structure has no such path/,
      );
      await dialog.locator('[data-automation=form-dismiss]').click();
    });
    await sees(page, 'Import has been completed');

    await button(page, 'Back').click();
    // One is added for the good row; the failed row must not count.
    await sees(page, positionCount('Plants and departments', 1));
    await fromMenu(page, 'Plants and departments', 'Deactivate');
    await confirm(page, 'Deactivate');
    await sees(page, 'You have successfully deactivated');
    await button(page.locator('bs-pa-tree-list-card', { hasText: 'Divisions' }), 'Remove').click();
    await confirm(page, 'Remove');
    await sees(page, 'No published/drafts structure(s) available.');
  });
});
