import { openPage, startApp } from '@tovira/testing';
import { provideTimeStore } from '../store/provide-time-store';
import { TimeProductSelected } from '../store/shared.slice';
import * as area from '../time.area';
import { TimeOffService, timeProductLabel } from './time-off.service';

const [ADD, VIEW, PTM] = ['CORE_MYSELF_TIME_OFF_ADD', 'CORE_MYSELF_TIME_OFF_VIEW', 'PTM_MYSELF_TIME_OFF_VIEW'] as const;

test.each([
  [[ADD, VIEW], undefined, ['CORE_ADD'], 'CORE_ADD'],
  [[ADD, VIEW, PTM], 'PTM', ['CORE_ADD', 'PTM'], 'PTM'],
  [[VIEW, PTM], undefined, ['PTM', 'CORE_VIEW'], 'PTM'],
  [[PTM], 'PTA', ['PTM'], 'PTM'],
] as const)('with %j and the last choice %s, of %j the hub shows %s', async (flags, last, products, product) => {
  const app = await startApp({ flags, providers: [provideTimeStore()] });
  if (last) app.store.dispatch(TimeProductSelected({ product: last }));
  const timeOff = app.get(TimeOffService);
  expect([timeOff.products(), timeOff.product()]).toEqual([products, product]);
});

test.each([
  ['PTM', [ADD], 'mobile.time.timeoff.timeOffPtm'],
  ['CORE_VIEW', [ADD, VIEW], ''],
  ['CORE_VIEW', [VIEW], 'mobile.time.timeoff.timeOffView'],
  [undefined, [VIEW], 'mobile.time.timeoff.timeOffRequest'],
  ['PTM', [PTM], ''],
] as const)('%s among %j is labelled "%s"', (product, flags, key) => {
  expect(timeProductLabel(product, flags)).toBe(key);
});

test.each([
  ['ptm-time-off-hub', []],
  ['time-off', [ADD]],
  ['time-off', ['VAQ_MYSELF_TIME_OFF_VIEW']],
] as const)('the time off of somebody who leads a team in ptm is at "%s" with %j besides', async (route, others) => {
  const app = await openPage('time-off', { area, flags: [PTM, 'PTM_TEAM_VIEW', ...others] });
  expect(app.url).toBe(`/${route}`);
});

test.each(['VAQ_TEAM_TIME_OFF_VIEW', 'PTA_TEAM_TIME_OFF_VIEW'] as const)(
  'with %s, which has no page for a single request of the team, their list opens',
  async flag => {
    const app = await openPage('team-time-off-detail/7', { area, flags: [flag] });
    expect(app.url).toBe('/team-time-off');
  },
);

test('the hub switches to the chosen product while it is open, and shows vaq next to each', async () => {
  const app = await openPage('time-off', {
    area,
    flags: [ADD, PTM, 'PTA_MYSELF_TIME_OFF_VIEW', 'VAQ_MYSELF_TIME_OFF_VIEW'],
  });
  const views = () => [...app.page.querySelectorAll('pla-hub > pla-loaded-view > *')].map(({ localName }) => localName);
  await expect.poll(views).toEqual(['core-time-off-view', 'vaq-time-off-view']);
  app.store.dispatch(TimeProductSelected({ product: 'PTM' }));
  await expect.poll(views).toEqual(['vaq-time-off-view', 'ptm-time-off-view']);
  app.store.dispatch(TimeProductSelected({ product: 'PTA' }));
  await expect.poll(views).toEqual(['vaq-time-off-view', 'pta-time-off-view']);
});

test.each(['time-off', 'team-time-off', 'time-clock', 'pta-my-staff'])(
  '"%s" tells users who have none of its products that they may not open it',
  async route => {
    const app = await openPage(route, { area });
    await app.shows('You don’t have permission to view this page.');
  },
);
