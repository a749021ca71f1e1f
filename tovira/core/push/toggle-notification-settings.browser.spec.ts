/*
 * Drives the notification switches in a rendered page, against a scripted server, and checks both
 * what is sent and what the switch shows. Reloading the channels through the store gives each
 * switch test its starting state. The last test covers leaving the page while the permission
 * question is open.
 */
import { mayLeavePage } from '@bindings/open-overlays';
import { ModalController } from '@frame/ui/overlays';
import { Reply, openPage, refusal } from '@tovira/testing';
import * as area from '../settings/settings.area';
import { InboxNotificationSoftPermissionAskComponent } from './inbox-notification-soft-permission-ask.component';
import { PUSH_CHANNELS_PATH, type ChannelConfiguration } from './push-api';
import { GetSubscribedChannels } from './push.actions';

const CHANNEL: ChannelConfiguration = {
  code: 'inbox.todo.root',
  enabled: true,
  subChannels: [{ code: 'inbox.todo', enabled: true }],
};
const TODO_PATH = `${PUSH_CHANNELS_PATH}/inbox.todo`;

test('a switch ends up as the user left it, even if they change it again before the response', async () => {
  const app = await openPage(`inbox-settings/${CHANNEL.code}`, {
    area,
    flags: ['CORE_INBOX_VIEW'],
    server: server => server.on('GET', PUSH_CHANNELS_PATH, [CHANNEL]).on('PUT', TODO_PATH, new Reply(204)),
  });
  app.store.dispatch(GetSubscribedChannels());
  const toggle = await app.find<HTMLZuvSwitchElement>('zuv-switch');
  await toggle.componentOnReady();
  const sent = (method: 'PUT' | 'DELETE') => app.server.requests(method, TODO_PATH).length;

  // Holds back the response to the first DELETE until the test calls this, so that the second
  // click surely falls between request and response.
  let answer = (_reply: Reply) => {};
  app.server.on('DELETE', TODO_PATH, () => new Promise(resolve => (answer = resolve)));
  // Off, then on again: the first click is sent at once, and the PUT for the second must wait for
  // the answer.
  toggle.click();
  toggle.click();
  await expect.poll(() => sent('DELETE')).toBe(1);
  expect(sent('PUT')).toBe(0);
  answer(new Reply(204));
  await expect.poll(() => sent('PUT')).toBe(1);
  expect(toggle.checked).toBe(true);

  app.server.on('DELETE', TODO_PATH, refusal(503));
  toggle.click();
  // The switch follows the user at once and goes back when the refusal arrives. The count below is
  // 2 because it includes the DELETE from the first half.
  expect(toggle.checked).toBe(false);
  await expect.poll(() => toggle.checked).toBe(true);
  expect(sent('DELETE')).toBe(2);
});

test('if the response to a switch is lost, it shows what the server has saved', async () => {
  const app = await openPage(`inbox-settings/${CHANNEL.code}`, {
    area,
    flags: ['CORE_INBOX_VIEW'],
    server: server =>
      server.on('GET', PUSH_CHANNELS_PATH, [CHANNEL]).on('DELETE', TODO_PATH, () => {
        // The server saves the change and then answers 504, so a later GET returns false although
        // the request seemed to fail.
        server.on('GET', PUSH_CHANNELS_PATH, [{ ...CHANNEL, subChannels: [{ code: 'inbox.todo', enabled: false }] }]);
        return refusal(504);
      }),
  });
  app.store.dispatch(GetSubscribedChannels());
  const toggle = await app.find<HTMLZuvSwitchElement>('zuv-switch');
  await toggle.componentOnReady();
  toggle.click();
  await expect.poll(() => app.toasts).toEqual([expect.stringContaining('couldn’t confirm')]);
  await expect.poll(() => toggle.checked).toBe(false);
});

test('users can choose another page while they are asked whether to notify them', async () => {
  const app = await openPage('notification-settings', { area });
  const component = InboxNotificationSoftPermissionAskComponent;
  const modal = await app.get(ModalController).create({ component, backdropDismiss: false });
  await modal.present();
  expect(await mayLeavePage()).toBe(true);
});
