/*
 * Plays the journeys for year-end and withholding forms, whose fields are in an iframe while the
 * buttons around them belong to the app. A form goes from its fields to a PDF preview, and from
 * there through signing to the server. The first test covers refused input and a failed submission
 * for two kinds of forms; the second holds back the first submission to see what becomes of
 * another form sent meanwhile.
 */
import { open, startSystem } from './system';

const system = await startSystem();

test.each([
  { user: 'zoe.marchetti', yearEnd: /^W-2 \d{4}/, name: 'Federal W-4', done: 'W-4 Withholding Form' },
  { user: 'camille.roy', yearEnd: /^T4 \d{4}/, name: 'Federal TD1', done: 'TD1 Personal Tax Credits Form' },
])('$user opens a year-end form, and corrects, signs and finds a new $name', async ({ user, yearEnd, name, done }) => {
  const page = await system.signIn(user);
  const seen = (text: string | RegExp) => page.getByText(text).filter({ visible: true }).first();
  // A page below or a dialog on top can have a button with the same label; the last one in the
  // document is pressed.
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
  // Closing a changed form asks first, and "Keep editing" must leave the input as it was.
  await press('Close');
  await press('Keep editing');
  // The page posts this message to itself, so it doesn't come from the form's iframe. It must not
  // count as a saved form: the preview after it still reports the negative amount and shows no
  // PDF.
  await page.evaluate(() => postMessage({ eventName: 'FormSaveCompleted', formData: {} }, '*'));
  await press('Preview');
  await form.getByText('must be an amount of 0 or more').waitFor();
  expect(await page.locator('pla-pdf-viewer').count()).toBe(0);
  await form.getByLabel('Extra tax').fill('25');
  await press('Preview');
  await showsPdf();

  // The fault applies once, so the first pass of the loop fails and the second succeeds with the
  // same form, without filling it in again.
  await system.letHappen({ path: '/fe-forms/', method: 'POST', status: 500, times: 1 });
  for (const outcome of ['was not submitted', done]) {
    await press('Submit');
    await press('Sign and submit');
    await seen(outcome).waitFor();
  }
  await modalCloses();
  const submitted = page.locator('pla-withholding-forms-list').getByText(name, { exact: true });
  // The count is exact: if the failed attempt had been stored as well, there would be one more.
  await expect.poll(() => submitted.count()).toBe(3);
  await submitted.first().click();
  await seen(/25[.,]00/).waitFor();
  await page.getByRole('button', { name: /PDF/ }).click();
  await showsPdf();
});

test('a second form is sent, too, if the server is still working on the first', async () => {
  const page = await system.signIn('jose.alvarez');
  const press = (label: string) => page.getByRole('button', { name: label, exact: true }).last().click();
  const form = page.frameLocator('pla-withholding-form-iframe-host iframe');
  const sign = async () => {
    await press('Preview');
    await page.locator('pla-pdf-viewer canvas').first().waitFor();
    await press('Submit');
    await press('Sign and submit');
  };
  const sent: string[] = [];
  let answerFirst = () => {};
  // The executor runs at once, so answerFirst already releases the promise before a request can
  // wait for it.
  const isAnswered = new Promise<void>(resolve => (answerFirst = resolve));
  await page.route(/\/fe-forms\//, async route => {
    if (route.request().method() !== 'POST') return route.fallback();
    sent.push(route.request().url().split('/').pop()!);
    // Holds back only the first submission. Each is recorded before this, so "sent" shows what the
    // app has sent, not what the server has answered.
    if (sent.length === 1) await isAnswered;
    await route.fallback();
  });

  await open(page, 'withholding-forms-usa');
  await press('Update federal form');
  await form.getByLabel('Extra tax').fill('25');
  await sign();
  await press('Back');
  await press('Leave');
  await page.locator('ion-modal').waitFor({ state: 'detached' });

  await page.getByRole('tab', { name: 'State Forms' }).click();
  await press('Add/Update state form');
  await page.getByText('Virginia VA-4').last().click();
  await form.locator('select').first().selectOption({ index: 1 });
  await form.getByLabel('Number of exemptions').fill('1');
  await sign();
  await page.locator('pla-pdf-viewer').waitFor();
  // The second form is signed, but must wait in the app while the first is unanswered.
  expect(sent).toEqual(['w4']);
  answerFirst();
  await page.locator('ion-toast', { hasText: 'Virginia VA-4' }).getByText('Your request was submitted').waitFor();
  await page.locator('ion-modal').waitFor({ state: 'detached' });
  expect(sent).toEqual(['w4', 'va4']);
});
