/*
 * Tests time off across its products: which ones the hub offers and what it calls them, which page
 * a route opens for which flags, and what happens when the response to a new request is lost. The
 * flags stand for what the user may do. Tests of services and the store use startApp, those of
 * routes and views use openPage, and both run against the testing app instead of a real server.
 */
import type { Store } from '@ngrx/store';
import { openPage, refusal, startApp } from '@tovira/testing';
import { provideTimeStore } from '../store/provide-time-store';
import { TimeProductSelected } from '../store/shared.slice';
import * as area from '../time.area';
import { prepareRequestForSubmission } from './core/core-request-rules';
import { CoreTimeOffPath } from './core/core-time-off-api';
import { CreateCoreTimeOffRequest, selectCoreList } from './core/core-time-off.slice';
import { prepareRequestForSubmission as preparePtaRequest } from './pta/pta-request-rules';
import { PtaTimeOffPath } from './pta/pta-time-off-api';
import { CreatePtaTimeOffRequest, selectPtaRequestList } from './pta/pta-time-off.slice';
import { PtmTimeOffPath } from './ptm/ptm-time-off-api';
import { SubmitPtmRequest, selectPtmRequests } from './ptm/ptm-time-off.slice';
import { TimeOffService, timeProductLabel } from './time-off.service';

const [ADD, VIEW, PTM] = ['CORE_MYSELF_TIME_OFF_ADD', 'CORE_MYSELF_TIME_OFF_VIEW', 'PTM_MYSELF_TIME_OFF_VIEW'] as const;

// Each row has the flags, the last choice, the products offered and the one shown. The order comes
// from the service, not from the flags: VIEW before PTM still lists PTM first. Core appears once,
// as CORE_ADD, if both of its flags are set. In the last row the user no longer has PTA, so the
// first product is shown.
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

// With ADD, the read-only core product has no name of its own, while ptm has. With VIEW alone,
// anything but CORE_VIEW gets the general label. Without either core flag the label is empty, even
// for a product the user has.
test.each([
  ['PTM', [ADD], 'mobile.time.timeoff.timeOffPtm'],
  ['CORE_VIEW', [ADD, VIEW], ''],
  ['CORE_VIEW', [VIEW], 'mobile.time.timeoff.timeOffView'],
  [undefined, [VIEW], 'mobile.time.timeoff.timeOffRequest'],
  ['PTM', [PTM], ''],
] as const)('%s among %j is labelled "%s"', (product, flags, key) => {
  expect(timeProductLabel(product, flags)).toBe(key);
});

// The ptm hub opens only if ptm is the user's one product and they have no vaq time off of their
// own. The flag for the vaq time off of employees doesn't count as their own, hence the fourth
// row. With an employee in the query, the shared page stays open even so.
test.each([
  ['time-off', 'ptm-time-off-hub', []],
  ['time-off', 'time-off', [ADD]],
  ['time-off', 'time-off', ['VAQ_MYSELF_TIME_OFF_VIEW']],
  ['time-off', 'ptm-time-off-hub', ['VAQ_TEAM_EMPLOYEE_TIME_OFF_VIEW']],
  ['time-off?eeid=7&coid=C1', 'time-off?eeid=7&coid=C1', ['VAQ_TEAM_EMPLOYEE_TIME_OFF_VIEW']],
] as const)('for somebody who leads a team in ptm, "%s" opens "%s" with %j besides', async (route, opened, others) => {
  // Each case has the user's own ptm time off and a ptm team; the row adds the rest.
  const app = await openPage(route, { area, flags: [PTM, 'PTM_TEAM_VIEW', ...others] });
  expect(app.url).toBe(`/${opened}`);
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
  // Lists the direct children in the order of the page, so a view that was left behind or moved
  // would show up in the comparison.
  const views = () => [...app.page.querySelectorAll('pla-hub > pla-loaded-view > *')].map(({ localName }) => localName);
  await expect.poll(views).toEqual(['core-time-off-view', 'vaq-time-off-view']);
  app.store.dispatch(TimeProductSelected({ product: 'PTM' }));
  // The vaq view now comes first, as the chosen product's view is replaced and the new one stands
  // after it.
  await expect.poll(views).toEqual(['vaq-time-off-view', 'ptm-time-off-view']);
  app.store.dispatch(TimeProductSelected({ product: 'PTA' }));
  await expect.poll(views).toEqual(['vaq-time-off-view', 'pta-time-off-view']);
});

test('a manager of vaq employees without time off of their own there sees none', async () => {
  const app = await openPage('time-off', {
    area,
    flags: [ADD, 'VAQ_TEAM_TIME_OFF_VIEW', 'VAQ_TEAM_EMPLOYEE_TIME_OFF_VIEW'],
  });
  const views = (name: string) => app.page.querySelectorAll(name).length;
  // Waiting for the core view matters: the count of zero below would also hold before the hub has
  // drawn anything.
  await expect.poll(() => views('core-time-off-view')).toBe(1);
  expect(views('vaq-time-off-view')).toBe(0);
});

test.each(['time-off', 'team-time-off', 'time-clock', 'pta-my-staff'])(
  '"%s" tells users who have none of its products that they may not open it',
  async route => {
    // No flags are passed, so the user has none of the products behind these routes.
    const app = await openPage(route, { area });
    await app.shows('You don’t have permission to view this page.');
  },
);

// The requests begin on a Saturday, which the servers leave out.
const [saturday, monday] = ['2031-03-08', '2031-03-10'];
const vacation = { name: 'VAC', locName: 'Vacation' };
const corePlan = { planCode: 'VAC', planName: 'Vacation', companyId: 'C1', companyName: 'Bracken' };

// Each product brings the action that sends a request, the list its server would answer with and a
// way to read that list from the store. The listed requests equal the sent one in what identifies
// them and differ from each other only by id.
test.each([
  {
    product: 'core',
    path: CoreTimeOffPath.requests,
    write: CreateCoreTimeOffRequest(
      prepareRequestForSubmission(corePlan as never, { start: saturday, end: monday }, 8, ''),
    ),
    // The request was made from Saturday to Monday, yet the list has Monday alone with 8 hours.
    // The comparison has to recognise it all the same.
    listWith: (...ids: number[]) => ({
      items: ids.map(id => ({ id, planCode: 'VAC', startDate: monday, endDate: monday, hoursRequested: 8 })),
      hasMore: false,
    }),
    shown: (store: Store): unknown[] => store.selectSignal(selectCoreList('recentRequests'))().value,
  },
  {
    product: 'pta',
    path: PtaTimeOffPath.requests,
    write: CreatePtaTimeOffRequest(
      preparePtaRequest(
        {
          dateRange: { startDate: saturday, endDate: monday },
          partialDay: false,
          startTime: '',
          endTime: '',
          comments: '',
          payCurrent: null,
        },
        { ...vacation, fullDay: false, payCurrent: false },
        null,
      ),
    ),
    // Here the server wraps each request in an entity and lists its days one by one, so the
    // Saturday is simply absent.
    listWith: (...ids: number[]) => ({
      entities: ids.map(id => ({
        id,
        value: { id, employee: { name: 'E1' }, days: [{ id, date: monday, type: vacation, status: 'PENDING' }] },
      })),
      index: 0,
      hasMore: false,
    }),
    shown: (store: Store): unknown[] => store.selectSignal(selectPtaRequestList('nonFilteredRequests'))().value,
  },
  {
    product: 'ptm',
    path: PtmTimeOffPath.requests,
    write: SubmitPtmRequest({ payCodeId: 1, days: [{ date: monday, hours: 8 }], comment: undefined }),
    // The ptm answers lie under `responses`, and the rows leave out the status, which the service
    // tolerates.
    listWith: (...ids: number[]) => ({
      responses: {
        items: ids.map(id => ({
          id,
          requestType: { payCodeId: 1 },
          requestDetails: [{ date: monday, requestedHours: 8 }],
        })),
        hasMore: false,
      },
    }),
    shown: (store: Store): unknown[] => store.selectSignal(selectPtmRequests)().value,
  },
])('a $product request whose response was lost counts as sent, and the list shows it', async of => {
  const app = await startApp({ area });
  // Request 1 exists before the write and looks just like it, so finding an equal request isn't
  // enough to prove that the new one arrived.
  const ids = [1];
  app.server
    .on('GET', of.path, () => of.listWith(...ids))
    .on('POST', of.path, () => {
      // The request is stored first and the refusal comes afterwards, which is what a lost
      // response looks like from the client. The list handler reads the ids at the time of each
      // call, so later reads include 2.
      ids.push(2);
      return refusal(504);
    });
  app.store.dispatch(of.write);
  await expect.poll(() => of.shown(app.store)).toHaveLength(2);
  // Exactly one toast, so no error was reported beside the success.
  expect(app.toasts).toEqual([expect.stringContaining('submitted')]);
  // A second POST would have created the time off twice.
  expect(app.server.requests('POST', of.path)).toHaveLength(1);
});
