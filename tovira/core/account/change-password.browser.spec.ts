import { Reply, openPage, refusal } from '@tovira/testing';
import * as area from './account.area';
import { CHANGE_PASSWORD_PATH } from './change-password-api';

test('a refused password shows the reason, and the next attempt changes it', async () => {
  const app = await openPage('change-password', { area });
  app.server.on('POST', CHANGE_PASSWORD_PATH, refusal(503));
  await app.fill('pla-form-item:nth-of-type(1)', 'old-Secret-1');
  await app.fill('pla-form-item:nth-of-type(2)', 'new-Secret-2');
  await app.fill('pla-form-item:nth-of-type(3)', 'new-Secret-2');
  await app.press('Save');
  await app.find('pla-banner zuv-banner');

  app.server.on('POST', CHANGE_PASSWORD_PATH, new Reply(204));
  await app.press('Save');
  await app.find('zuv-banner[type=success]');
  const change = { oldPassword: 'old-Secret-1', newPassword: 'new-Secret-2' };
  expect(app.server.requests('POST', CHANGE_PASSWORD_PATH).map(({ body }) => body)).toEqual([change, change]);
});
