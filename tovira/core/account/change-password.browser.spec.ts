/*
 * Drives the change-password page against a test server and checks what the user reads, which
 * requests go out and when the sign-out comes. `fillIn` prepares a valid form for the tests that
 * send one. Calling `on` again for the same path changes the reply, which is how a test moves from
 * one outcome to the next.
 */
import { Reply, openPage, refusal, type TestApp } from '@tovira/testing';
import { Router } from '@angular/router';
import { AuthActions } from '@frame/contracts';
import { USER_PREFERENCES_PATH } from '../settings/user-preferences-api';
import * as area from './account.area';
import { CHANGE_PASSWORD_PATH } from './change-password-api';

async function fillIn(): Promise<TestApp> {
  const app = await openPage('change-password', { area });
  await app.fill('pla-form-item:nth-of-type(1)', 'old-Secret-1');
  await app.fill('pla-form-item:nth-of-type(2)', 'new-Secret-2');
  await app.fill('pla-form-item:nth-of-type(3)', 'new-Secret-2');
  return app;
}

test('a refused password shows the reason, and the next attempt changes it', async () => {
  const app = await fillIn();
  app.server.on('POST', CHANGE_PASSWORD_PATH, refusal(503));
  await app.press('Save');
  await app.find('pla-banner zuv-banner');

  app.server.on('POST', CHANGE_PASSWORD_PATH, new Reply(204));
  await app.press('Save');
  await app.find('zuv-banner[type=success]');
  const change = { oldPassword: 'old-Secret-1', newPassword: 'new-Secret-2' };
  // The refusal has left the fields filled in, so both attempts send the same data. The repeated
  // password isn't sent.
  expect(app.server.requests('POST', CHANGE_PASSWORD_PATH).map(({ body }) => body)).toEqual([change, change]);
});

test('the message about empty fields disappears once they are filled in', async () => {
  const app = await openPage('change-password', { area });
  await app.press('Save');
  await app.shows('All fields must be filled out');
  await app.fill('pla-form-item:nth-of-type(1)', 'old-Secret-1');
  await app.fill('pla-form-item:nth-of-type(2)', 'new-Secret-2');
  // Two of the three fields are filled, so the message has to stay.
  expect(app.text()).toContain('All fields must be filled out');
  await app.fill('pla-form-item:nth-of-type(3)', 'new-Secret-2');
  await expect.poll(() => app.text()).not.toContain('All fields must be filled out');
});

test('without a response, the password has changed if the session has ended', async () => {
  const app = await fillIn();
  // Neither the change nor the question about the session gets a clear answer, so the page can't
  // report success.
  app.server.on('POST', CHANGE_PASSWORD_PATH, refusal(504)).on('GET', USER_PREFERENCES_PATH, refusal(504));
  await app.press('Save');
  await app.shows('We couldn’t confirm that your change was saved.');

  // A 401 now shows that the session has ended, which counts as proof of the change.
  app.server.on('GET', USER_PREFERENCES_PATH, refusal(401));
  await app.press('Try again');
  await app.shows('Password changed successfully!');
  // The second attempt asks about the session first and finds the answer there, so no second POST
  // goes out.
  expect(app.server.requests('POST', CHANGE_PASSWORD_PATH)).toHaveLength(1);
  expect(app.actions.map(({ type }) => type)).not.toContain(AuthActions.UnauthorizedRequestDetected.type);
});

test('users who have gone on to another page read why they have to sign in again, before they are signed out', async () => {
  const app = await fillIn();
  let answer = (_reply: Reply) => {};
  app.server.on('POST', CHANGE_PASSWORD_PATH, () => new Promise(resolve => (answer = resolve)));
  await app.press('Save');
  // `answer` does nothing until the POST has arrived and put its `resolve` there, so the test has
  // to wait here.
  await expect.poll(() => app.server.requests('POST', CHANGE_PASSWORD_PATH)).toHaveLength(1);
  await app.get(Router).navigateByUrl('/support');
  answer(new Reply(204));
  await app.shows('Password changed successfully!');
  const isSignedOut = () => app.actions.some(({ type }) => type === AuthActions.Logout.type);
  expect(isSignedOut()).toBe(false);
  await app.press('OK');
  await expect.poll(isSignedOut).toBe(true);
});
