/*
 * Tests the two pipes on their own and the time clock page against a fake server. The page tests
 * share `openClock`, which signs in a single persona with the given punches and one punch button.
 * The last test holds back responses to look at the page between the steps of a punch.
 */
import { TestBed } from '@angular/core/testing';
import { TranslationService } from '@frame/language';
import { injectIsChanging } from '@tovira/core/state/write-queue';
import { openPage, type FakeGateway } from '@tovira/testing';
import moment from 'moment-timezone';
import * as area from '../../time.area';
import { VaqPath, vaqClockPunchesOf } from '../../vaq';
import { VaqTimeClockPath, type VaqNewPunch } from './vaq-time-clock-api';
import { VaqTimeClockDateFormatterPipe, VaqTimeClockDurationFormatterPipe } from './vaq-time-clock.pipes';
import { CreateVaqPunch } from './vaq-time-clock.slice';

// Neither expected text has a comma followed by a space except between day and time, so splitting
// there gives what a punch of today should read. The French time contains non-breaking spaces.
test.each([
  ['en-US', 'Mar 5th, 2:05 PM'],
  ['fr-CA', '5 mars, 14\u00a0h\u00a005'],
])('in %s a punch of another day was made on "%s"', (currentLang, text) => {
  TestBed.configureTestingModule({
    providers: [VaqTimeClockDateFormatterPipe, { provide: TranslationService, useValue: { currentLang } }],
  });
  const pipe = TestBed.inject(VaqTimeClockDateFormatterPipe);
  expect(pipe.transform(moment('2020-03-05T14:05'))).toBe(text);
  expect(pipe.transform(moment().hour(14).minute(5))).toBe(text.split(', ')[1]);
  // Auckland is 13 hours ahead of UTC on this date, so its March 5th ends at 11:00 UTC. One minute
  // before that the punch is from today, one minute after it from another day.
  const inAuckland = moment.tz('2020-03-05T14:05', 'Pacific/Auckland');
  expect(pipe.transform(inAuckland, new Date('2020-03-05T10:59Z'))).toBe(text.split(', ')[1]);
  expect(pipe.transform(inAuckland, new Date('2020-03-05T11:01Z'))).toBe(text);
});

// Zero gives an empty text and not "0s". The last row is 25 hours, 1 minute and 1 second, of which
// the whole day is dropped.
test.each([
  [0, ''],
  [3_723_000, '1h 2m 3s'],
  [90_061_000, '1h 1m 1s'],
])('%i milliseconds read "%s"', (duration, text) => {
  TestBed.configureTestingModule({
    providers: [VaqTimeClockDurationFormatterPipe, { provide: TranslationService, useValue: { currentLang: 'en-US' } }],
  });
  expect(TestBed.inject(VaqTimeClockDurationFormatterPipe).transform(duration)).toBe(text);
});

// Neither user has a persona whose clock could be loaded, so the page must not wait for a load
// that can't start.
test.each([
  ['no company', []],
  ['a company, but no persona in it', [{ coId: 'A', name: 'A' }]],
])('a user with %s sees an error instead of waiting', async (_what, ta) => {
  const app = await openPage('/time-clock', {
    area,
    flags: ['VAQ_MYSELF_MOBILE_CLOCK_VIEW'],
    server: server =>
      server.on('GET', VaqPath.componentCompanies, { toa: [], ta, sched: [] }).on('GET', VaqPath.myPersonas, []),
  });
  await app.shows('Something went wrong');
  await app.shows('load your punches');
});

/**
 * The name key is the code itself, so the tests can find the button by its code.
 */
const clockWith = (code: string) => ({ timeClockConfigGroup: { punchButtons: [{ code, nameKey: code }] } });

/**
 * `more` runs after the standard answers are set up, so a test can add its own.
 */
function openClock(punches: object[], button: string, more: (server: FakeGateway) => unknown = () => undefined) {
  const companies = [{ coId: 'A', name: 'A' }];
  return openPage('/time-clock', {
    area,
    flags: ['VAQ_MYSELF_MOBILE_CLOCK_VIEW', 'VAQ_MYSELF_MOBILE_CLOCK_EDIT'],
    server: server => {
      server
        .on('GET', VaqPath.componentCompanies, { toa: companies, ta: companies, sched: companies })
        .on('GET', VaqPath.myPersonas, [{ id: 'me', employee: {}, componentCompany: companies[0], timeZone: 'UTC' }])
        .on('GET', VaqTimeClockPath.punches, punches)
        .on('GET', VaqTimeClockPath.timeClock, clockWith(button));
      more(server);
    },
  });
}

// The note needs both a clock-in as the last punch and a button to clock out. The second row lacks
// the button, the third the clock-in.
test.each([
  ['they can clock out', 'CHECK_IN', 'CHECK_OUT', 'Clocked in for 72h 5m'],
  ['they can only clock in', 'CHECK_IN', 'CHECK_IN', ''],
  ['their last punch was a meal', 'MEAL_START', 'CHECK_OUT', ''],
])('three days after a punch, employees see how long ago it was only if %s', async (_when, type, button, text) => {
  // 4,325 minutes ago, which is three days and five minutes. The note has to count all 72 hours,
  // where the duration pipe would drop the days.
  const timestamp = new Date(Date.now() - (72 * 60 + 5) * 60_000).toISOString();
  const app = await openClock([{ id: '1', type, timestamp, lmMap: {} }], button);
  await app.shows(button);
  // Without this wait, the rows that expect no note would pass before the punches had even loaded.
  await app.find('vaq-time-clock-recent-activity-list-item');
  expect(app.text('vaq-time-clock-display-header .pla-note')).toBe(text);
});

test('a punch blocks the timesheet while it is being sent, and the buttons until the new ones have loaded', async () => {
  // The resolvers of the held requests in the order they arrive: 0 is the punch, 1 the reload of
  // the clock.
  const answers: ((answer?: object) => void)[] = [];
  const later = () => new Promise(resolve => answers.push(resolve));
  const app = await openClock([], 'CHECK_OUT', server => server.on('POST', VaqTimeClockPath.punches, later));
  const button = async () => {
    const { textContent, disabled } = await app.find<HTMLZuvButtonElement>('vaq-time-clock-display-header zuv-button');
    return `${textContent!.trim()}${disabled ? ' (disabled)' : ''}`;
  };
  const isChanging = TestBed.runInInjectionContext(() => injectIsChanging(() => vaqClockPunchesOf('me')));
  // The first load must be over before the next line holds back the answers for the clock, or the
  // button would never appear.
  await expect.poll(button).toBe('CHECK_OUT');
  app.server.on('GET', VaqTimeClockPath.timeClock, later);
  const punch = { type: 'CHECK_OUT', timestamp: '2024-02-20T17:00:00Z' } as VaqNewPunch;
  app.store.dispatch(CreateVaqPunch({ personaId: 'me', punch }));
  await expect.poll(() => answers.length).toBe(1);
  expect(isChanging()).toBe(true);
  // Answers without a punch in the body, which still counts as recorded.
  answers[0]();
  await expect.poll(isChanging).toBe(false);
  expect(app.toasts).toEqual(['Your punch was recorded']);
  await expect.poll(() => answers.length).toBe(2);
  // The write is over, but the old button must stay disabled until the reload has brought the new
  // one; otherwise employees could clock out twice.
  await expect.poll(button).toBe('CHECK_OUT (disabled)');
  answers[1](clockWith('CHECK_IN'));
  await expect.poll(button).toBe('CHECK_IN');
});
