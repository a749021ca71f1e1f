/*
 * Runs decisions on timesheets through `SeenHoursCheck.sendSeen`, and checks which ids are sent
 * and which translation key the error carries. `decide` gathers both in one array as they occur,
 * so ids followed by a key also show that sending came before the error. Tests that pass one
 * `check` to several calls depend on its memory of earlier warnings; the others create a new one
 * per call, so that nothing carries over.
 */
import { NEVER, of, throwError, type Observable } from 'rxjs';
import { SeenHoursCheck, type SeenHours } from './seen-hours';

const ZOE = { status: 'SUBMITTED', '2026-12-28': 480, '2026-12-29': 0 };

/** Decides on the timesheets with these hours, and returns what is sent, or the text of the error. */
function decide(
  check: SeenHoursCheck,
  seen: Record<string, SeenHours>,
  latest$: Observable<Record<string, SeenHours | null>>,
  period = 'December',
) {
  const outcome: unknown[] = [];
  check
    .sendSeen(period, seen, latest$, ids => {
      outcome.push(...ids);
      return of({});
    })
    .subscribe({ error: ({ translationKey }) => outcome.push(translationKey) });
  // The same array keeps filling after the return. A caller that holds on to it can see what a
  // later read or timeout adds.
  return outcome;
}

// 480 against '480.00', and 0 against a missing day, both differ by 0, which is under the limit of
// 0.005. 'SUBMITTED' against 'REJECTED' gives NaN, which is not below the limit, so different text
// counts as a change.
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

const LONGER = { ...ZOE, '2026-12-28': 540 };

test('what has changed isn’t sent until the user decides again; of several timesheets, the others are', () => {
  const check = new SeenHoursCheck();
  const seen = { zoe: ZOE, nia: ZOE, tom: ZOE };
  // The latest hours have no entry for tom. That is undefined, not null, so he counts as neither
  // changed nor approved, and is sent.
  expect(decide(check, seen, of({ zoe: ZOE, nia: LONGER }))).toEqual(['zoe', 'tom', 'mobile.time.someHoursChanged']);
  expect(decide(check, { zoe: ZOE }, of({ zoe: LONGER }))).toEqual(['mobile.time.hoursChanged']);
  // The warning about nia from the first call is used up here, so the same decision on the next
  // line is compared again and refused.
  expect(decide(check, { nia: LONGER }, of({ nia: ZOE }))).toEqual(['nia']);
  expect(decide(check, { nia: LONGER }, of({ nia: ZOE }))).toEqual(['mobile.time.hoursChanged']);
});

test('after a warning, another period and a decision five minutes later are compared again', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const check = new SeenHoursCheck();
  const decideOn = (period: string) => decide(check, { zoe: ZOE }, of({ zoe: LONGER }), period);
  expect(decideOn('December')).toEqual(['mobile.time.hoursChanged']);
  expect(decideOn('January')).toEqual(['mobile.time.hoursChanged']);
  vi.advanceTimersByTime(4 * 60_000);
  expect(decideOn('January')).toEqual(['zoe']);
  vi.advanceTimersByTime(2 * 60_000);
  // December was warned about at minute 0 and it is now minute 6, so 360,000 ms exceed the limit
  // of 300,000. January passed at minute 4, with 240,000.
  expect(decideOn('December')).toEqual(['mobile.time.hoursChanged']);
});

test('what somebody else has approved isn’t sent again, and nobody is told of it', () => {
  const seen = { zoe: ZOE, nia: ZOE, tom: ZOE };
  expect(decide(new SeenHoursCheck(), seen, of({ zoe: ZOE, nia: null, tom: ZOE }))).toEqual(['zoe', 'tom']);
  expect(decide(new SeenHoursCheck(), { nia: ZOE }, of({ nia: null }))).toEqual([]);
  expect(decide(new SeenHoursCheck(), seen, of({ zoe: null, nia: null, tom: LONGER }))).toEqual([
    'mobile.time.hoursChanged',
  ]);
});

test('a decision is sent if the hours can’t be read, or not within three seconds', () => {
  // The fake clock has to be in place before `decide` subscribes, or the three seconds would pass
  // in real time and `late` would still be empty.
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
