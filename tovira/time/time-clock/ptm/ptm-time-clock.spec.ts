/*
 * Tests the ptm time clock mostly from the outside: two pipes are called directly, while the other
 * tests open a route against a fake server and check texts, toasts, requests and state. openClock
 * registers default answers, which a test can replace before or after the page opens. Many cases
 * guard one rule: employees must not be led to punch twice because the list lacks a punch that the
 * server may have saved.
 */
import { TestBed } from '@angular/core/testing';
import { AuthActions } from '@frame/contracts';
import { openPage, refusal, type FakeGateway } from '@tovira/testing';
import * as area from '../../time.area';
import { PtmTimeClockPath } from './ptm-time-clock-api';
import { PtmTimeClockFriendlyDatePipe, PtmTimeClockTimeFormatPipe } from './ptm-time-clock.pipes';
import {
  LoadPtmRecentActivity,
  LoadPtmRecentActivitySuccess,
  PtmRecentActivitySelector,
  SendPtmPunch,
  selectPtmRecentActivityState,
} from './ptm-time-clock.slice';

// The quoted cases check that literals survive. "'tt' h tt" splits into an empty string, "'tt'"
// and " h tt"; the stretch at the odd position is kept, and just the last one is converted.
test.each([
  ['h:mm tt', 'h:mm a'],
  ['hh:mm:ss tt', 'hh:mm:ss a'],
  ['tt h:mm', 'a h:mm'],
  ['HH:mm', 'HH:mm'],
  ['H.mm', 'H.mm'],
  ["HH 'h' mm", "HH 'h' mm"],
  ["'tt' h tt", "'tt' h a"],
  ['', ''],
])('the pattern "%s" becomes "%s"', (pattern, converted) => {
  expect(new PtmTimeClockTimeFormatPipe().transform(pattern)).toBe(converted);
});

test('today and yesterday are periods of 24 hours', () => {
  // These are 0, 1, 2 and -1 full periods ago, rounded down. The last two have no key, so the pipe
  // must return the very date it was given.
  const dates = [23, 30, 49, -1].map(hours => new Date(Date.now() - hours * 3_600_000));
  expect(dates.map(date => new PtmTimeClockFriendlyDatePipe().transform(date))).toEqual([
    'mobile.ptm.timeClock.today',
    'mobile.ptm.timeClock.yesterday',
    dates[2],
    dates[3],
  ]);
});

/**
 * Has no id, as the server may leave it out; tests that need a known one add it. The default time
 * is at +11:00, which matches the offset of 660 minutes in openClock.
 */
const punch = (direction: string, job: string, punchTime = '2020-03-05T08:05:00+11:00') => ({
  direction,
  punchTime,
  laborMetrics: [{ type: 'Job', value: job }],
});

const openClock = (route: string, more: (server: FakeGateway) => unknown = () => undefined) =>
  openPage(route, {
    area,
    flags: ['PTM_MYSELF_PUNCH_VIEW'],
    server: server => {
      server
        .on('GET', PtmTimeClockPath.activeEmployee, { responses: { isPunchEnabled: true, utcOffset: 660 } })
        .on('GET', PtmTimeClockPath.setupSummary, { responses: { isDevicePunchAllowed: true, timePattern: 'HH:mm' } })
        .on('GET', PtmTimeClockPath.schedule, { responses: null })
        .on('GET', PtmTimeClockPath.recentActivity, { responses: [punch('Out', 'Baker'), punch('Out', 'Packer')] });
      // Runs last, so that a test's answer replaces the default for the same path.
      more(server);
    },
  });

// The default list holds Baker and then Packer, so the id 2 must lead to Packer.
test('a punch without an id is found by its position, and shows the time of the place of work', async () => {
  const app = await openClock('/time-clock-punch-detail/2');
  await app.shows(/08:05.*Packer/);
  // The punch has no coordinates, so the location section must be missing.
  expect(app.text()).not.toContain('GPS');
});

// In the first case, 24.5 hours have passed since midnight, yet it is the same day. In the second,
// going back 24 hours from 00:10 skips the short day and lands on 8 March at 23:10. In the third,
// the punch is three hours old and from the same day in New York, but at its own offset it is
// already 02:00 on 11 June.
test.each([
  ['late on a day of 25 hours', '2025-11-02T23:30-05:00', '2025-11-02T23:05:00-05:00', 'Today'],
  ['right after a day of 23 hours', '2025-03-10T00:10-04:00', '2025-03-09T20:00:00-04:00', 'Yesterday'],
  ['at a place of work where it is tomorrow', '2025-06-10T10:00-04:00', '2025-06-10T23:00:00+12:00', 'Yesterday'],
])('%s, the last punch is listed under the right day', async (_when, now, punchTime, day) => {
  const app = await openClock('/time-clock');
  await app.shows('Clocked out');
  vi.stubEnv('TZ', 'America/New_York');
  // Fakes nothing but Date: timers must keep running, or polling would hang.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(now) });
  onTestFinished(() => void vi.unstubAllEnvs().useRealTimers());
  app.server.on('GET', PtmTimeClockPath.recentActivity, { responses: [punch('In', 'Baker', punchTime)] });
  app.store.dispatch(LoadPtmRecentActivity());
  // The default punches are both "Out", so this text shows that the new list has arrived.
  await app.shows('Clocked in');
  expect(app.text('ptm-time-clock-recent-activity-list-item .zuv-line-tertiary')).toBe(day);
});

test('if the server tells no offset, the clock shows the time at the place of the last punch', async () => {
  // In the same minute, at the offset of the place of work
  const punchTime = new Date(Date.now() + 11 * 3_600_000).toISOString().replace(/\..*/, '+11:00');
  // Stops the clock at the instant of the punch, so the minute can't change during the test.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(punchTime) });
  onTestFinished(() => void vi.useRealTimers());
  // The employee comes without utcOffset here, which leaves the punch as the source of +11:00.
  const app = await openClock('/time-clock', server =>
    server
      .on('GET', PtmTimeClockPath.activeEmployee, { responses: { isPunchEnabled: true } })
      .on('GET', PtmTimeClockPath.recentActivity, { responses: [punch('In', 'Baker', punchTime)] }),
  );
  await app.shows('Clocked in');
  const [hour, minute] = punchTime.slice(11, 16).split(':');
  // Converts to a 12-hour clock: "13:05" becomes 1:05, and "00:05" becomes 12:05, because 0 falls
  // through to 12. The minute stays text to keep its leading zero.
  expect(app.text('pla-clock')).toContain(`${Number(hour) % 12 || 12}:${minute}`);
});

test.each([
  ['nothing', null, null],
  ['an empty envelope', {}, {}],
  ['an empty record and an empty list', { responses: {} }, { responses: [] }],
])('without a shift and punches, the server may return %s', async (_what, schedule, punches) => {
  const app = await openClock('/time-clock', server =>
    server.on('GET', PtmTimeClockPath.schedule, schedule).on('GET', PtmTimeClockPath.recentActivity, punches),
  );
  await app.shows('No punches found');
  // An empty answer isn't a failed load, so the schedule's error must not appear.
  expect(app.text()).not.toContain('load your schedule');
});

test('a refused punch shows an error and is not listed; a missing schedule does not matter', async () => {
  const app = await openClock('/time-clock', server =>
    server
      .on('GET', PtmTimeClockPath.schedule, refusal(404))
      .on('POST', PtmTimeClockPath.punch, refusal(400, { title: 'Too early.' })),
  );
  await app.shows('Your punches will still be recorded.');
  // Waits for the list too, so that the punch is made on a page that has finished loading it.
  await app.shows('Clocked out');
  (await app.find('ptm-time-clock-punch-panel zuv-button')).dispatchEvent(new Event('zuvMenuTrigger'));
  await expect.poll(() => app.toasts).toEqual(['Too early.']);
  expect(app.text()).not.toContain('Clocked in');
});

test.each([
  ['', { responses: { id: 9, ...punch('In', 'Baker') } }],
  [', also if the response is empty', {}],
  [', also if its response was lost', refusal(504)],
])('a punch made while the list is loading appears in it%s', async (_what, response) => {
  const app = await openClock('/time-clock', server => server.on('POST', PtmTimeClockPath.punch, response));
  await app.shows('Clocked out');
  // Holds back the answer to the second request, so the punch falls in the middle of that load.
  let answerLate!: (list: object) => void;
  const list = (...punches: object[]) => ({ responses: punches });
  app.server.on('GET', PtmTimeClockPath.recentActivity, () => new Promise(resolve => (answerLate = resolve)));
  app.store.dispatch(LoadPtmRecentActivity());
  // One request came from opening the page, the other from the dispatch above. The second must
  // have reached the server before its answer is replaced below.
  await expect.poll(() => app.server.requests('GET', PtmTimeClockPath.recentActivity)).toHaveLength(2);
  app.store.dispatch(SendPtmPunch({}));
  app.server.on(
    'GET',
    PtmTimeClockPath.recentActivity,
    list({ id: 9, ...punch('In', 'Baker') }, punch('Out', 'Baker')),
  );
  const directions = () =>
    app.store
      .selectSignal(PtmRecentActivitySelector)()
      .map(({ direction }) => direction);
  await expect.poll(directions).toEqual(['In', 'Out']);
  // The outdated answer arrives last and lacks the punch. Its request was dropped when the load
  // restarted, so it must not overwrite the newer list.
  answerLate(list(punch('Out', 'Baker')));
  // One success is from opening the page, the other from the restarted load.
  await expect.poll(() => app.actions.filter(({ type }) => type === LoadPtmRecentActivitySuccess.type)).toHaveLength(2);
  expect(directions()).toEqual(['In', 'Out']);
});

test('if the list can’t be read, employees can punch, until the response to a punch is lost', async () => {
  const app = await openClock('/time-clock', server =>
    server
      .on('GET', PtmTimeClockPath.recentActivity, refusal(403))
      .on('POST', PtmTimeClockPath.punch, { responses: { id: 9, ...punch('In', 'Baker') } }),
  );
  const button = (await app.find('ptm-time-clock-punch-panel zuv-button')) as HTMLZuvButtonElement;
  const tap = () => button.dispatchEvent(new Event('zuvMenuTrigger'));
  await expect.poll(() => button.disabled).toBe(false);
  tap();
  await expect.poll(() => app.toasts).toEqual(['Clocked in']);
  // The button must be free again before the next tap.
  await expect.poll(() => button.disabled).toBe(false);

  app.server.on('POST', PtmTimeClockPath.punch, refusal(504));
  tap();
  await expect.poll(() => app.toasts).toHaveLength(2);
  // Waits until the reload after the lost response has failed as well, so that the button isn't
  // disabled merely because of loading.
  await expect.poll(app.store.selectSignal(selectPtmRecentActivityState)).toMatchObject({ loading: false });
  expect(button.disabled).toBe(true);

  // A list that loads at last clears the problem, and punching is possible again.
  app.server.on('GET', PtmTimeClockPath.recentActivity, { responses: [punch('Out', 'Baker')] });
  app.store.dispatch(LoadPtmRecentActivity());
  await expect.poll(() => button.disabled).toBe(false);
});

// Follows listProblem. If the list was read before, it goes from null to "punchLost", and the
// failed reload keeps that. If it could never be read, it is "failed" from the start, and the
// punch that isn't returned doesn't change it.
test.each([
  ['can’t punch again if they saw it before', { responses: [punch('In', 'Baker')] }, true],
  ['can punch again if it could never be read', refusal(403), false],
])(
  'if the server doesn’t return a punch, and then the list can’t be read, employees %s',
  async (_who, listBefore, isDisabled) => {
    const app = await openClock('/time-clock', server =>
      server.on('GET', PtmTimeClockPath.recentActivity, listBefore).on('POST', PtmTimeClockPath.punch, null),
    );
    const button = await app.find<HTMLZuvButtonElement>('ptm-time-clock-punch-panel zuv-button');
    await expect.poll(() => button.disabled).toBe(false);
    app.server.on('GET', PtmTimeClockPath.recentActivity, refusal(403));
    button.dispatchEvent(new Event('zuvMenuTrigger'));
    // The second request is the reload that follows a punch without a returned activity.
    await expect.poll(() => app.server.requests('GET', PtmTimeClockPath.recentActivity)).toHaveLength(2);
    await expect.poll(app.store.selectSignal(selectPtmRecentActivityState)).toMatchObject({ loading: false });
    // The next check doesn't poll, so the view must be brought up to date first.
    TestBed.tick();
    expect(button.disabled).toBe(isDisabled);
  },
);

test('after a sign-out, the open page requests nothing', async () => {
  const app = await openClock('/time-clock');
  await app.shows('Clocked out');
  app.store.dispatch(AuthActions.Logout());
  // The sign-out has reset the state while the page is still open, so anything that loads on
  // missing data would start now.
  await expect.poll(app.store.selectSignal(selectPtmRecentActivityState)).toMatchObject({ loaded: false });
  TestBed.tick();
  // The one request is from opening the page.
  expect(app.server.requests('GET', PtmTimeClockPath.activeEmployee)).toHaveLength(1);
});
