/*
 * Sets up the mapping between jobs in the browser and then moves relationships in and out as
 * files. The first test saves the configuration and the API settings before it relates a job by
 * hand. The second takes a job from the downloaded template, imports a relationship for it
 * together with an invalid row, and looks for the result in the table and in the export. Downloads
 * are read back from disk, so their content is checked and not just their names.
 */
import { readFile } from 'node:fs/promises';
import { strFromU8, unzipSync } from 'fflate';
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { open, startSystem } from './system';

const system = await startSystem();

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const sees = (page: Page, text: string | RegExp) => page.getByText(text).locator('visible=true').waitFor();
/**
 * Job names can contain spaces and other characters that a selector with # would not accept, so
 * the id is matched as a quoted attribute.
 */
const rowOf = (page: Page, job: string) => page.locator('tr', { has: page.locator(`[id="job-displayvalue-${job}"]`) });

async function download(page: Page, trigger: Locator) {
  // Waiting begins together with the click, because a download that starts at once would be missed
  // by a later wait.
  const [file] = await Promise.all([page.waitForEvent('download'), trigger.click()]);
  // The path is available when the download has finished, so the file is complete when it is read.
  return { name: file.suggestedFilename(), content: await readFile(await file.path()) };
}

async function openJobMapping(page: Page) {
  await open(page, 'bss-hub');
  await button(page, /^Job mapping/).click();
}

test('an administrator sets job mapping up and relates a job', async () => {
  const page = await system.signIn('noah.beauchamp', { width: 1280, height: 900 });
  await openJobMapping(page);
  await button(page, /^Business Structure Configuration/).click();
  await page.getByText('Many to 1 Job Relationship').click();
  // Choosing this relationship disables a switch. Its change shows that the form has taken the
  // choice in before it is saved.
  await page.getByRole('switch', { disabled: true }).waitFor();
  await button(page, 'Save').click();
  await page.locator('ion-alert').getByRole('button', { name: 'Continue' }).click();
  await page.locator('bss-configuration-readonly-view', { hasText: 'Many to 1' }).waitFor();

  await button(page, 'Close').click();
  await button(page, /^API settings/).click();
  const settings = {
    URL: 'https://workforce.example/api',
    'App Key': 'key-1',
    'Client ID': 'client-1',
    'Client secret': 'secret-1',
    Username: 'jobs-service',
    Password: 'Quiet-Harbour-19',
  };
  // The labels are matched by their beginning, which leaves room for further text behind the name.
  for (const [label, value] of Object.entries(settings)) await page.getByLabel(new RegExp(`^${label}`)).fill(value);
  await button(page, 'Save').click();
  await sees(page, 'You have successfully completed the configuration');

  await button(page, 'Close').click();
  await button(page, /^Job Relationships/).click();
  await page.getByRole('searchbox').fill('vice pres');
  // The table is filtered after a moment, so the rows are counted until one is left.
  await expect.poll(() => page.locator('tbody tr').count()).toBe(1);
  await button(page, /^Choose Relationship: Vice President/).click();
  await sees(page, /to a Tov job: Vice President/);
  await page.locator('zuv-radio-button', { hasText: 'Agency Worker' }).click();
  // Closing with an unsaved choice brings up a question. After "Keep editing" the choice must
  // still be there, as it is saved without being made again.
  await button(page, 'Close').click();
  await button(page, 'Keep editing').click();
  await button(page, 'Save').click();
  await page.locator('tr', { hasText: 'Vice President' }).locator('zuv-chip', { hasText: 'Agency Worker' }).waitFor();
});

test('a file with a good and a bad row is imported, and the export has the new relationship', async () => {
  const page = await system.signIn('priya.raman');
  await openJobMapping(page);
  await button(page, /^Job Relationships/).click();
  await button(page, 'Import job relationships').click();

  const instructions = await download(page, button(page, 'Download instructions'));
  expect(instructions.content.toString()).toMatch(/^%PDF/);
  const template = await download(page, button(page, 'Download template'));
  expect(template.name).toMatch(/^Job Relationships - \w{3}-\d\d-\d{4}\.zip$/);
  // The template is a zip archive with one CSV file of interest, whose first line is the header.
  const [header, ...rows] = strFromU8(unzipSync(template.content)['Job relationships.csv']).split('\r\n');
  // Finds a job without a relationship, which is a line that ends with its comma: from "Baker,"
  // the slice leaves "Baker". Lines with quotation marks are passed over, as their names would
  // have to be unquoted first.
  const job = rows.find(row => /^[^"]+,$/.test(row))!.slice(0, -1);
  // One row names a job from the template, the other a job that does not exist. The lines are
  // joined with a plain line feed, unlike those of the template, so the import has to cope with
  // both.
  const buffer = Buffer.from([header, `${job},Floater`, 'Astronaut,Trainee'].join('\n'));
  await page.locator('input[type=file]').setInputFiles({ name: 'jobs.csv', mimeType: 'text/csv', buffer });
  await sees(page, 'There were 1 imported job relationships that had errors');
  const errors = await download(page, button(page, 'Download Import Errors'));
  // The error file repeats the rejected row and adds the reason as a further column.
  expect(errors.content.toString()).toContain('Astronaut,Trainee,There is no such Tov job.');

  await button(page, 'Back').click();
  await page.getByRole('searchbox').fill(job);
  // The good row has been stored although the other one failed, so a faulty row does not undo the
  // whole import.
  await rowOf(page, job).getByText('Floater').waitFor();
  const report = await download(page, button(page, 'Export CSV'));
  expect(report.name).toMatch(/^Job Relationships-\w{3}-\d\d-\d{4}\.csv$/);
  expect(report.content.toString()).toContain(`${job},Floater`);
});
