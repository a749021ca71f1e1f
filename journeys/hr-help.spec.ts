/*
 * Takes HR requests through their life: found by category, saved as a draft, submitted, edited,
 * discussed and reopened. The steps build on each other, as the request "To Ottawa" made near the
 * start is the one that is later edited and commented on. In between, loseAnswer and letHappen
 * disturb single calls, and the test then looks for the entry in the lists to see that it arrived,
 * and arrived once.
 */
import { loseAnswer, open, startSystem } from './system';

const system = await startSystem();

test('an employee finds help, and takes a request from its draft to a conversation with HR', async () => {
  const page = await system.signIn('employee');
  // Gives back a locator, not a promise, so that callers can click it or wait for it. The last
  // visible match is taken because a modal comes after the page it covers.
  const seen = (text: string | RegExp) => page.getByText(text).filter({ visible: true }).last();
  const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click();
  const form = page.locator('hrsd-request-form');
  // Makes the file in memory, as the given number of letters "a", so no file on disk is needed.
  const attach = (place: string, name: string, size: number) =>
    page
      .locator(`${place} input[type=file]`)
      .setInputFiles({ name, mimeType: 'text/plain', buffer: Buffer.alloc(size, 'a') });

  await open(page, 'knowledge-base');
  await press('Search HR Help');
  await page.locator('pla-search-modal input').fill('parental');
  await seen('leave and your pay').click();
  await seen('twelve weeks').waitFor();

  await open(page, 'knowledge-base/category/cat-workplace');
  await seen('Move to another site').click();
  await form.getByRole('textbox', { name: 'Subject' }).fill('To Ottawa');
  // The index picks the field: 0 for the country, 1 for the region, 2 for the site. Each choice
  // opens a further modal above the form's own, and the next field can be tapped when the count is
  // back to 1.
  for (const [level, name] of ['Canada', 'Ontario', 'Ottawa'].entries()) {
    await form.locator(`[data-automation=form-dataset-${level}]`).click();
    await seen(name).click();
    await expect.poll(() => page.locator('ion-modal').count()).toBe(1);
  }
  // This is 2,097,153 bytes, one more than 2 MiB, and so the smallest size that has to be refused.
  await attach('[data-automation=form-file-approval]', 'large.txt', 2 * 1048576 + 1);
  await seen('The file is too large').waitFor();
  await attach('[data-automation=form-file-approval]', 'approval.txt', 20);
  await seen('approval.txt').waitFor();
  await attach('[data-automation=form-attachments]', 'map.txt', 20);
  await seen('map.txt').waitFor();
  // Has to be in place before the draft is saved, as it concerns the answer to that request.
  await loseAnswer(page, /request-drafts$/);
  await press('Save as Draft');
  await form.waitFor({ state: 'detached' });

  await open(page, 'knowledge-base/requests');
  await page.getByRole('tab', { name: 'Drafts' }).click();
  await seen('To Ottawa').waitFor();
  // A save that was repeated and stored twice would give 2 here. The wait above cannot notice
  // that, as it looks at the last match alone.
  expect(await page.getByRole('tabpanel').getByText('To Ottawa').count()).toBe(1);
  await seen('To Ottawa').click();
  await form.getByText('For a time').click();
  await form.getByRole('textbox', { name: 'Months' }).fill('5');
  await form.getByText('My manager knows').click();
  const problem = { type: '/error.closed', title: 'This form is closed today.' };
  // Because of the count of 1, just the first submission is refused. The form must show the
  // problem's title and keep what was entered, as the second Submit follows without any new input.
  await system.letHappen({ path: '/employee/requests', method: 'POST', status: 422, times: 1, problem });
  await press('Submit');
  await seen('This form is closed today.').waitFor();
  await press('Submit');
  await seen('submitted successfully').waitFor();
  await page.locator('hrsd-success-alert [data-automation=form-dismiss]').click();

  await page.getByRole('tab', { name: 'Open' }).click();
  await page.locator('hrsd-open-requests').getByText('To Ottawa').click();
  await seen('Ottawa, Ontario, Canada').waitFor();
  await press('Edit');
  await form.getByRole('textbox', { name: 'Months' }).fill('6');
  // Neither file may end up in the request: the first is one byte too large, and the second is
  // removed again before saving.
  await attach('[data-automation=form-file-approval]', 'large.txt', 2 * 1048576 + 1);
  await attach('[data-automation=form-attachments]', 'wrong.txt', 20);
  await press('Remove file attachment');
  // Starts listening before Save is pressed and is awaited afterwards, so the request cannot slip
  // by. Its body should hold the months alone, which changed from 5 to 6.
  const patch = page.waitForRequest(request => request.method() === 'PATCH');
  await press('Save');
  // Nothing about files, so that the request keeps its own.
  expect((await patch).postDataJSON()).toEqual({
    form_id: 'site-move',
    form_data: [{ field_id: 'months', values: ['6'] }],
  });
  await form.waitFor({ state: 'detached' });

  await press('Add Message');
  await page.getByRole('textbox', { name: 'Message' }).fill('Any news?');
  await loseAnswer(page, /comments$/);
  await press('Send');
  // There is no first() or last() here on purpose to hide a second match: if the message had been
  // stored twice, the wait would fail.
  await page.getByRole('listitem').getByText('Any news?').waitFor();
  await seen('approval.txt').click();
  await page.getByRole('img', { name: 'Page 1 of approval.txt' }).waitFor();
  await page.locator('hrsd-attachment-preview').getByRole('button').last().click();

  await open(page, 'knowledge-base/requests');
  await page.getByRole('tab', { name: 'Closed' }).click();
  await page.locator('hrsd-closed-requests').getByText('Letter for my landlord').first().click();
  await press('Reopen');
  // Edit is offered again once the request is open, which shows that reopening took effect.
  await page.getByRole('button', { name: 'Edit', exact: true }).waitFor();

  // A place without regions and sites, though other countries have them.
  await open(page, 'knowledge-base/requests');
  await page.getByRole('tab', { name: 'Open' }).click();
  await page.locator('hrsd-open-requests').getByText('Pay correction').click();
  await press('Edit');
  await form.locator('[data-automation=form-dataset-0]').click();
  await seen('From home').click();
  // The field for the region has to disappear, since the chosen place has nothing below it.
  await form.locator('[data-automation=form-dataset-1]').waitFor({ state: 'detached' });
  await press('Save');
  await form.waitFor({ state: 'detached' });
  await seen('From home').waitFor();
  // Answers that HR no longer offers, and both files, are still there.
  for (const kept of ['meal-allowance', 'taxi.txt', 'lunch.txt']) await seen(new RegExp(kept)).waitFor();

  await open(page, 'knowledge-base/category/cat-leave');
  await press('Submit a request');
  await page.getByRole('textbox', { name: 'Subject' }).fill('Unpaid leave');
  await page.getByRole('textbox', { name: 'Your question' }).fill('How long may it be?');
  // The same disturbance as for the draft, now for a request that is submitted directly. The user
  // should see the success message regardless.
  await loseAnswer(page, /requests$/);
  await press('Submit');
  await seen('submitted successfully').waitFor();
  await page.locator('hrsd-success-alert [data-automation=form-dismiss]').click();
  await open(page, 'knowledge-base/requests');
  await page.getByRole('tab', { name: 'Open' }).click();
  // As with the message above, a second request of this name would make the wait fail.
  await page.locator('hrsd-open-requests').getByText('Unpaid leave').waitFor();
});
