/*
 * Opens the samples of the playground one by one, then tries its high-risk time and one of its
 * forms. The first test signs in and goes through the settings, while the second goes straight to
 * a sample's address on a page without a sign-in. Most waits are there because pages change with a
 * transition: a step that starts too early would act on the page that is leaving.
 */
import type { Page } from 'playwright-core';
import { modalOpened, modalsClosed, open, startSystem } from './system';

const system = await startSystem();

const shown = (page: Page, selector: string) => page.locator(selector).filter({ visible: true });
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

test('a developer can open every sample from the settings, and change the high-risk time', async () => {
  const page = await system.signIn('priya.raman');
  const errors: unknown[] = [];
  // Collects uncaught errors from here on, so that one check after the loop covers all samples
  // opened.
  page.on('pageerror', error => errors.push(error));
  await open(page, 'settings');
  await page.getByText('Playground', { exact: true }).click();

  for (const [area, count] of [
    ['Components', 12],
    ['Recipes', 11],
    ['Features', 3],
  ] as const) {
    const samples = shown(page, '[data-automation^=sample-]');
    await page.locator(`[data-automation=card-${area}PlaygroundPage]`).click();
    // The loop below relies on this exact number, so a new sample fails here until the count is
    // raised.
    await expect.poll(() => samples.count()).toBe(count);
    for (let index = 0; index < count; index++) {
      await samples.nth(index).click();
      // The check for the missing-sample text would pass trivially while the list is still
      // showing, so wait for the list to go first.
      await samples.first().waitFor({ state: 'hidden' });
      expect(await page.getByText('There is no such sample.').count()).toBe(0);
      await page.goBack();
      // The next `nth(index)` must click in the list again, so the sample has to be gone.
      await expect.poll(() => shown(page, 'pla-sample-outlet, pla-geolocation-usage-page').count()).toBe(0);
    }
    await page.goBack();
    await samples.first().waitFor({ state: 'hidden' });
  }
  expect(errors).toEqual([]);

  await open(page, 'playground/geolocation/usage?from=test');
  await page.getByText('Time Clock').waitFor();
  await open(page, 'playground/features/high-risk');
  // The field accepts a unit: `90s` is shown as 90 seconds, and a reset brings back 180.
  await page.getByRole('textbox', { name: 'Seconds' }).fill('90s');
  await press(page, 'Set');
  await page.getByText('after 90 seconds').waitFor();
  await press(page, 'Reset');
  await page.getByText('after 180 seconds').waitFor();
});

test('a form sample shows a simulated error and keeps its values, and then succeeds', async () => {
  const page = await system.newPage({ viewport: { width: 390, height: 844 } });
  await page.goto(`${system.appUrl}#/playground/recipes/input`);
  await press(page, 'Open Modal');
  await modalOpened(page);
  await page.getByRole('textbox', { name: 'First name' }).fill('Robin');
  await page.getByRole('textbox', { name: 'Middle initial' }).fill('E');
  await press(page, 'Submit');
  await press(page, 'Simulate error');
  await page.getByText('Tip: Use a dialog to describe what went wrong.').waitFor();
  await press(page, 'OK');
  await page.locator('ion-alert').waitFor({ state: 'detached' });
  // The form isn't filled in again before the second submit, so it depends on the values having
  // survived the error.
  expect(await page.getByRole('textbox', { name: 'First name' }).inputValue()).toBe('Robin');
  await press(page, 'Submit');
  await press(page, 'Simulate success');
  await modalsClosed(page);
  await page.getByText('Tip: Close form and use a toast').waitFor();
});
