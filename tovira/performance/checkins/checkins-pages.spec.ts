import { AuthActions } from '@frame/contracts';
import { COMPANIES } from '@stand-ins/records';
import { actionItemsArea } from '@stand-ins/servers/gateway/performance/action-items';
import { checkinsArea } from '@stand-ins/servers/gateway/performance/checkins';
import { openPage, startApp } from '@tovira/testing';
import { firstValueFrom } from 'rxjs';
import { PerformanceGraphQlClient } from '../core';
import { TOM } from '../core/testing';
import * as area from '../performance.area';
import { StandInGateway, idOf } from '../testing/stand-in-gateway';
import { CheckinPersonActionsProvider } from './checkin-person-actions.provider';
import { PerformanceIsComplianceErasedPipe } from './meetings/compliance-erased.pipe';

const world = { companies: COMPANIES };
const gatewayOf = (userName: string) => new StandInGateway([checkinsArea(world), actionItemsArea(world)], userName);
const open = (route: string, gateway: StandInGateway) =>
  openPage(route, { area, flags: ['PERFORMANCE_CHECKINS'], server: gateway.connect });
const WITH_JOSE = `my-meetings/person/${idOf('jose.alvarez')}`;

test('the home page shows the people, the open items with each, and the most urgent ones', async () => {
  const app = await open('my-meetings', gatewayOf('zoe.marchetti'));
  await app.shows(/You have 1 overdue action item.*My manager.*José.*Me — 3, José — 2.*Everyone else/);
  expect(app.text()).not.toMatch(/My team|Zoë/);
  (await app.find('[data-automation=action-item-banner] zuv-list-item')).dispatchEvent(
    new CustomEvent('zuvListItemClicked'),
  );
  await app.shows(/Overdue.*Send the figures.*Due today.*Draft the training plan.*Due soon.*Pick a course/);
});

test.each([
  ['my-meetings', 'myCheckIns', 'You have no one-on-one meetings yet'],
  [WITH_JOSE, 'checkIns', 'You have no meetings with José yet'],
  [WITH_JOSE, 'currentUser', 'You have no meetings with José yet'],
  [`${WITH_JOSE}/action-items`, 'actionItems', 'No action items'],
  ['my-meetings/action-items', 'actionItems', 'No open action items'],
  ['my-meetings/action-items/completed-action-items', 'actionItems', 'No results found'],
])('%s shows a failure of %s, and is empty only after a response', async (route, operation, emptyText) => {
  const gateway = gatewayOf('nia.lindqvist');
  const recover = gateway.refuse(operation);
  const app = await open(route, gateway);
  await app.shows('Something went wrong');
  expect(app.text()).not.toContain(emptyText);
  recover();
  (await app.find('pla-list-placeholder zuv-button')).dispatchEvent(new CustomEvent('zuvMenuTrigger'));
  await app.shows(emptyText);
});

test.each(['my-meetings', WITH_JOSE, 'my-meetings/action-items'])(
  '%s is not for a user without the right',
  async route => {
    const app = await open(route, gatewayOf('owen.castellanos'));
    await app.shows('You don’t have access to this feature');
  },
);

test('signing out leaves no meeting and no person for the next user', async () => {
  const app = await open(WITH_JOSE, gatewayOf('zoe.marchetti'));
  await app.shows('Career talk');
  app.store.dispatch(AuthActions.Logout());
  await vi.waitFor(() => expect(app.get(PerformanceGraphQlClient).client.extract()).toEqual({}));
});

test('meetings are not offered with people who lack the right to them', async () => {
  const app = await open(`my-meetings/person/${idOf('owen.castellanos')}?a=add`, gatewayOf('zoe.marchetti'));
  await app.shows('You have no meetings with Owen yet');
  expect(app.text()).not.toContain('New meeting');
});

test.each([
  { id: 'E200|C1', isOn: true, person: TOM, offered: 1 },
  { id: 'E200|C1', isOn: true, person: null, offered: 0 },
  { id: 'E200|C1', isOn: false, person: TOM, offered: 0 },
  { id: 'E100|C2', isOn: true, person: TOM, offered: 0 },
])('the hub of $id offers $offered new meeting (flag: $isOn)', async ({ id, isOn, person, offered }) => {
  const app = await startApp({ flags: isOn ? ['PERFORMANCE_CHECKINS'] : [] });
  app.server.onGraphQl('userByEeidAndCoid', { userByEeidAndCoid: person });
  expect(await firstValueFrom(app.get(CheckinPersonActionsProvider).getActions(id))).toHaveLength(offered);
});

test('erasures of the types 1 to 3 remove the content', () => {
  const pipe = new PerformanceIsComplianceErasedPipe();
  expect([0, 1, 2, 3, 4].filter(type => pipe.transform({ erasure: { type } }))).toEqual([1, 2, 3]);
  expect([pipe.transform({}), pipe.transform(null)]).toEqual([false, false]);
});
