import { open, startSystem } from './system';

const system = await startSystem();

test.each([
  { user: 'zoe.marchetti', yearEnd: /^W-2 \d{4}/, name: 'Federal W-4', done: 'W-4 Withholding Form' },
  { user: 'camille.roy', yearEnd: /^T4 \d{4}/, name: 'Federal TD1', done: 'TD1 Personal Tax Credits Form' },
])('$user opens a year-end form, and corrects, signs and finds a new $name', async ({ user, yearEnd, name, done }) => {
  const page = await system.signIn(user);
  const seen = (text: string | RegExp) => page.getByText(text).filter({ visible: true }).first();
  const press = (label: string) => page.getByRole('button', { name: label, exact: true }).last().click();
  const form = page.frameLocator('pla-withholding-form-iframe-host iframe');
  const showsPdf = () => page.locator('pla-pdf-viewer canvas').first().waitFor();
  const modalCloses = () => page.locator('ion-modal').waitFor({ state: 'detached' });

  await open(page, 'taxes');
  await seen(yearEnd).click();
  await showsPdf();
  await page.locator('pla-pay-pdf-toolbar ion-button').first().click();
  await modalCloses();

  await press('View all withholding forms');
  await press('Update federal form');
  await form.getByLabel('Extra tax').fill('-5');
  await page.evaluate(() => postMessage({ eventName: 'FormSaveCompleted', formData: {} }, '*'));
  await press('Preview');
  await form.getByText('must be an amount of 0 or more').waitFor();
  expect(await page.locator('pla-pdf-viewer').count()).toBe(0);
  await form.getByLabel('Extra tax').fill('25');
  await press('Preview');
  await showsPdf();

  await system.letHappen({ path: '/fe-forms/', method: 'POST', status: 500, times: 1 });
  for (const outcome of ['was not submitted', done]) {
    await press('Submit');
    await press('Sign and submit');
    await seen(outcome).waitFor();
  }
  await modalCloses();
  const submitted = page.locator('pla-withholding-forms-list').getByText(name, { exact: true });
  await expect.poll(() => submitted.count()).toBe(3);
  await submitted.first().click();
  await seen(/25[.,]00/).waitFor();
  await page.getByRole('button', { name: /PDF/ }).click();
  await showsPdf();
});
