/*
 * Runs the time clock page against a test server and checks the texts, the toasts and the requests
 * that are posted. The tests start from an employee whose status is OFF, then replace single
 * answers of the server and dispatch actions or events as the page would. A new answer counts only
 * from the next request, so it has to be in place before the action that causes one. Requests and
 * rendering are asynchronous, so results are polled or awaited before anything is said to be
 * absent.
 */
import type { Store } from '@ngrx/store';
import { openPage, refusal } from '@tovira/testing';
import { PositionReceived } from '../../geolocation';
import { PtaFormName, PtaPath, PtaTimeClockPageEntered, selectPtaTransactionTypes } from '../../pta';
import * as area from '../../time.area';
import { PtaTimeClockPath } from './pta-time-clock-api';
import { LoadPtaClockTransactions, PtaClock, PtaTransferClock, selectPtaClockActivity } from './pta-time-clock.slice';

/**
 * Has no OFF, so the tests can post only ON and JOB.
 */
const TYPES = [
  { id: 1, name: 'ON' },
  { id: 3, name: 'JOB' },
];

/**
 * Opens the page for an employee who is off and may clock. The server refuses posted clocks with
 * "Too early." unless a test replaces that answer. `types` is an object so that a refusal can take
 * the place of the list.
 */
async function openClock(isLocationEnforced: boolean, types: object = TYPES) {
  const app = await openPage('/time-clock', {
    area,
    flags: ['PTA_MYSELF_MOBILE_CLOCK_VIEW'],
    server: server =>
      server
        .on('GET', PtaPath.currentUser, { name: 'ida', employee: { id: 1, name: 'E1' } })
        .on('GET', PtaPath.userLocale, { time12h: false })
        .on('GET', PtaPath.accessibleElements, {
          mapOfAccessibleFormElements: { [PtaFormName.HOME_CLOCKS]: { ACTION_CLOCKSTATUS_ALLOW_CLOCKONOFF: 'ACT' } },
        })
        .on('GET', PtaPath.transactionTypes, types)
        .on('GET', PtaTimeClockPath.status, { status: 'OFF', timeZone: 'America/Toronto', isLocationEnforced })
        .on('GET', PtaTimeClockPath.clocks, [])
        .on('GET', PtaTimeClockPath.pendingClocks, [])
        .on('POST', PtaTimeClockPath.clocks, { messages: [{ error: true, text: 'Too early.' }] }),
  });
  // Waits until the status has loaded, since a clock without a forced type depends on it. If the
  // location is enforced, the button can't appear before a position is known, and waiting here
  // would time out.
  if (!isLocationEnforced) await app.shows('Clock on');
  return { app, sent: () => app.server.requests('POST', PtaTimeClockPath.clocks).map(({ body }) => body) };
}

test('a refused clock shows an error and changes nothing', async () => {
  const { app, sent } = await openClock(false);
  (await app.find('[data-automation=punch]')).dispatchEvent(new Event('zuvMenuTrigger'));
  await expect.poll(() => app.toasts).toEqual(['Too early.']);
  expect(sent()).toEqual([{ timeZone: 'America/Toronto', type: expect.objectContaining({ name: 'ON' }) }]);
  // The validation has errors, so the reducer keeps OFF instead of taking over the type of the
  // clock.
  expect(app.text()).not.toContain('Clock off');

  app.store.dispatch(PtaTransferClock({ clockType: 'JOB', value: 'J100' }));
  // The first toast is still in the list, so only the last one is compared.
  await expect.poll(() => app.toasts.at(-1)).toBe('Change job: Too early.');
});

test('employees who are clocked on can clock off, and those who have never clocked can clock on', async () => {
  const { app } = await openClock(false);
  // The expected labels alternate, starting from the "Clock on" that `openClock` has waited for.
  // Two equal labels in a row would let the second step pass on the text that is still shown from
  // the first.
  for (const [answer, label] of [
    [{ status: 'On' }, 'Clock off'],
    [{ status: null }, 'Clock on'],
    [{ status: 'ON' }, 'Clock off'],
    [null, 'Clock on'],
  ] as const) {
    app.server.on('GET', PtaTimeClockPath.status, answer);
    app.store.dispatch(LoadPtaClockTransactions());
    await app.shows(label);
  }
});

test('after a clock whose response was lost, the next one is offered and not the same again', async () => {
  const { app } = await openClock(false);
  // The clock fails with 504, yet the server then reports ON, as if it had saved it. The status is
  // cleared and loaded again, so the page must offer "Clock off" and report success.
  app.server
    .on('POST', PtaTimeClockPath.clocks, refusal(504))
    .on('GET', PtaTimeClockPath.status, { status: 'ON', timeZone: 'America/Toronto', isLocationEnforced: false });
  app.store.dispatch(PtaClock());
  await app.shows('Clock off');
  expect(app.toasts).toEqual(['Clocked on']);

  // Now the status can't be read after the lost clock either. It stays unknown, so the page must
  // show the error and not the earlier "Clock off".
  app.server.on('GET', PtaTimeClockPath.status, refusal(403));
  app.store.dispatch(PtaClock({ forcedClockType: 'ON' }));
  await app.shows('Something went wrong');
  expect(app.text()).not.toContain('Clock off');
});

test('the recent activity has every clock once, also one that is in both lists', async () => {
  const { app } = await openClock(false);
  // The index is the hour: ON is at 00:00 and OFF at 01:00, so OFF is the newer one.
  const [on, off] = ['ON', 'OFF'].map((name, hour) => ({
    time: `2031-03-05T0${hour}:00:00Z`,
    type: { name, locName: name },
  }));
  // Merging gives off, off, on. The two equal rows share the key of type name and time, so off, on
  // remains.
  app.server.on('GET', PtaTimeClockPath.pendingClocks, [off]).on('GET', PtaTimeClockPath.clocks, [off, on]);
  app.store.dispatch(LoadPtaClockTransactions());
  await expect
    .poll(() =>
      app.store
        .selectSignal(selectPtaClockActivity)()
        .allClockTransactions.map(({ time }) => time),
    )
    .toEqual([off.time, on.time]);
});

test('a clock whose type was not loaded is sent at the second try', async () => {
  const { app, sent } = await openClock(false, refusal(403));
  app.server.on('GET', PtaPath.transactionTypes, TYPES);
  app.store.dispatch(PtaClock());
  // The first try only gets the types loaded. Without this wait, the second could come too early
  // and be refused like the first.
  await expect.poll(app.store.selectSignal(selectPtaTransactionTypes)).toHaveLength(TYPES.length);
  expect([app.toasts.length, sent().length]).toEqual([1, 0]);
  app.store.dispatch(PtaClock());
  await expect.poll(sent).toHaveLength(1);
});

test('if the position is required, nothing is sent until it is known', async () => {
  const { app, sent } = await openClock(true);
  await app.shows('your location');
  expect(app.text()).not.toContain('Clock on');
  app.store.dispatch(PtaClock());
  await expect.poll(() => app.toasts.join()).toContain('find your location');
  expect(sent()).toEqual([]);

  // Latitude 0 is a valid position on the equator, so a check for truthiness would wrongly treat
  // it as unknown.
  app.store.dispatch(PositionReceived({ latitude: 0, longitude: -122.3 }));
  await app.shows('Clock on');
  app.store.dispatch(PtaTransferClock({ clockType: 'JOB', value: 'J100' }));
  // The array must have exactly one entry, so this also proves that the clock refused before isn't
  // sent later.
  await expect.poll(sent).toMatchObject([{ jobName: 'J100', location: '0,-122.3' }]);
});

test('in the hour that comes twice when daylight saving time ends, the list keeps the server’s order', async () => {
  const { app } = await openClock(false);
  const clock = (id: number, name: string, time: string) => ({ id, time, type: { name, locName: name } });
  // The newest comes first: 1:10 is in the second pass through the hour, 1:40 in the first.
  // Sorting by time would swap them.
  app.server.on('GET', PtaTimeClockPath.clocks, [
    clock(8, 'OFF', '2025-11-02T01:10:00Z'),
    clock(7, 'ON', '2025-11-02T01:40:00Z'),
  ]);
  app.store.dispatch(LoadPtaClockTransactions());
  await app.shows(/1:10\s*Clock off.*1:40\s*Clock on/);
});

// The second entry of each row only completes the title; the third is what makes the page try
// again.
test.each<[number, string, (store: Store) => unknown]>([
  [403, 'the page is entered again', store => store.dispatch(PtaTimeClockPageEntered())],
  [503, 'the network is back', () => window.dispatchEvent(new Event('online'))],
])('if the permissions fail to load with %i, the clock says so until %s', async (status, _event, tryAgain) => {
  // `openClock` doesn't fit here, as it grants the permission and waits for "Clock on".
  const app = await openPage('/time-clock', {
    area,
    flags: ['PTA_MYSELF_MOBILE_CLOCK_VIEW'],
    server: server =>
      server
        .on('GET', PtaPath.currentUser, { name: 'ida', employee: { id: 1, name: 'E1' } })
        .on('GET', PtaTimeClockPath.status, { status: 'OFF' })
        .on('GET', PtaPath.accessibleElements, refusal(status)),
  });
  // The failure must be on the page before the answer is replaced, or the first request might
  // already succeed.
  await app.shows('Something went wrong');
  app.server.on('GET', PtaPath.accessibleElements, {
    mapOfAccessibleFormElements: { [PtaFormName.HOME_CLOCKS]: { ACTION_CLOCKSTATUS_ALLOW_CLOCKONOFF: 'ACT' } },
  });
  tryAgain(app.store);
  await app.shows('Clock on');
});
