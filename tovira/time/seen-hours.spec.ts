import { NEVER, of, throwError, type Observable } from 'rxjs';
import { SeenHoursCheck, type SeenHours } from './seen-hours';

const ZOE = { status: 'SUBMITTED', '2026-12-28': 480, '2026-12-29': 0 };

/** Decides on the timesheets with these hours, and returns what is sent, or the text of the error. */
function decide(
  check: SeenHoursCheck,
  seen: Record<string, SeenHours>,
  latest$: Observable<Record<string, SeenHours>>,
) {
  const outcome: unknown[] = [];
  check
    .sendSeen(seen, latest$, ids => {
      outcome.push(...ids);
      return of({});
    })
    .subscribe({ error: ({ translationKey }) => outcome.push(translationKey) });
  return outcome;
}

test.each<[string, SeenHours, boolean]>([
  ['the same hours', ZOE, true],
  [
    'a number as text, and no entry for a day without hours',
    { status: 'SUBMITTED', '2026-12-28': '480.00' } as SeenHours,
    true,
  ],
  ['other hours', { ...ZOE, '2026-12-28': 540 }, false],
  ['hours on another day', { ...ZOE, '2026-12-30': 60 }, false],
  ['another status', { ...ZOE, status: 'REJECTED' }, false],
])('%s', (_what, latest, isSent) => {
  expect(decide(new SeenHoursCheck(), { zoe: ZOE }, of({ zoe: latest }))).toEqual(
    isSent ? ['zoe'] : ['mobile.time.hoursChanged'],
  );
});

test('what has changed isn’t sent until the user decides again; of several timesheets, the others are', () => {
  const check = new SeenHoursCheck();
  const seen = { zoe: ZOE, nia: ZOE, tom: ZOE };
  const latest = { zoe: ZOE, nia: { ...ZOE, '2026-12-28': 540 } };
  expect(decide(check, seen, of(latest))).toEqual(['zoe', 'tom', 'mobile.time.someHoursChanged']);
  expect(decide(check, { nia: latest.nia }, of({ nia: ZOE }))).toEqual(['nia']);
  expect(decide(check, { nia: latest.nia }, of({ nia: ZOE }))).toEqual(['mobile.time.hoursChanged']);
});

test('a decision is sent if the hours can’t be read, or not within three seconds', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  expect(
    decide(
      new SeenHoursCheck(),
      { zoe: ZOE },
      throwError(() => new Error('503')),
    ),
  ).toEqual(['zoe']);
  const late = decide(new SeenHoursCheck(), { zoe: ZOE }, NEVER);
  expect(late).toEqual([]);
  vi.advanceTimersByTime(3000);
  expect(late).toEqual(['zoe']);
});
