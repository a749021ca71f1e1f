/*
 * Follows a user's change from the form to the server, and through failures. The first block
 * checks `mergeChanges` alone. The tests after it check the read before a write, and requests that
 * send changed fields only. The last block runs lost and refused requests on a fake clock, with
 * records that may change between two looks.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { LostChange, UnconfirmedError } from '@frame/http/explained-error';
import { ChangedMeanwhileError, NotSentError } from '@frame/http/not-sent';
import { TokenNotRenewedError } from '@frame/http/retry-strategy';
import { NEVER, Subject, catchError, defer, firstValueFrom, map, of, throwError, timer, type Observable } from 'rxjs';
import { mergeChanges } from './merge-changes';
import { changeFields, changeRecord, changesOf, unlessDone } from './record-writes';

describe('the user’s changes on the latest record', () => {
  const home = { type: 'HOME', number: '555', extension: '' };
  const work = { type: 'WORK', number: '777', extension: '' };
  const [on, off, late] = [8, 12, 17].map(hour => ({ id: hour, type: 'Clock', time: `${hour}:00` }));
  // Has no id, like a new entry. One undefined key is still unique, so the list is merged by
  // entry, and this one comes last.
  const back = { type: 'Clock', time: '13:00' };

  // In 'a phone in a list', the HOME entries are matched by type. The user hasn't touched the
  // number, so the latest one, 556, stays, while the extension 12 is theirs. WORK is in neither
  // `shown` nor `entered`, so it is kept.
  test.each<[rule: string, latest: object, shown: object, entered: object, sent: object]>([
    ['another field keeps its newer value', { a: 2, b: 1 }, { a: 1, b: 1 }, { a: 1, b: 2 }, { a: 2, b: 2 }],
    ['the user’s value wins', { a: 2 }, { a: 1 }, { a: 3 }, { a: 3 }],
    [
      'a field left empty goes back as it came',
      { a: null, b: 1 },
      { a: null, b: 1 },
      { a: '', b: 2 },
      { a: null, b: 2 },
    ],
    ['an emptied field stays empty', { a: 1, b: 2 }, { a: 1, b: 1 }, { b: 1 }, { b: 2 }],
    [
      'a phone in the record: the extension doesn’t bring the old number back',
      { phone: { ...home, number: '556' } },
      { phone: home },
      { phone: { ...home, extension: '12' } },
      { phone: { ...home, number: '556', extension: '12' } },
    ],
    [
      'a phone in a list',
      { phones: [{ ...home, number: '556' }, work] },
      { phones: [home] },
      { phones: [{ ...home, extension: '12' }] },
      { phones: [{ ...home, number: '556', extension: '12' }, work] },
    ],
    [
      'another country comes with its own name',
      { country: { code: 'FR', name: 'France' } },
      { country: { code: 'US', name: 'Georgia' } },
      { country: { code: 'GE', name: 'Georgia' } },
      { country: { code: 'GE', name: 'Georgia' } },
    ],
    [
      'a percentage doesn’t become an amount of money',
      { share: { type: 'Percent', value: 30 } },
      { share: { type: 'Percent', value: 20 } },
      { share: { type: 'Amount', value: 20 } },
      { share: { type: 'Amount', value: 20 } },
    ],
    [
      'a new percentage replaces an amount of money',
      { share: { type: 'Amount', value: 50 } },
      { share: { type: 'Percent', value: 20 } },
      { share: { type: 'Percent', value: 30 } },
      { share: { type: 'Percent', value: 30 } },
    ],
    [
      'somebody else’s choice stays, also if the form writes the old one in another way',
      { job: { code: 'COOK' } },
      { job: { code: 'BAKER' } },
      { job: { code: 'BAKER', name: 'Baker' } },
      { job: { code: 'COOK' } },
    ],
    [
      'a clock that came meanwhile stays when one is added',
      { clocks: [on, off, late] },
      { clocks: [on, off] },
      { clocks: [on, off, back] },
      { clocks: [on, off, late, back] },
    ],
    [
      'a clock that the user removed is gone, and one that somebody else removed doesn’t come back',
      { clocks: [off, late] },
      { clocks: [on, off] },
      { clocks: [on] },
      { clocks: [late] },
    ],
    [
      'a clock that the user has changed exists, even if somebody else removed it',
      { clocks: [off] },
      { clocks: [on, off] },
      { clocks: [{ ...on, time: '8:30' }, off] },
      { clocks: [off, { ...on, time: '8:30' }] },
    ],
    [
      'a list without a key is sent as the user sees it, with its order and equal entries',
      { ids: [1, 2, 9] },
      { ids: [1, 2] },
      { ids: [2, 1, 1] },
      { ids: [2, 1, 1] },
    ],
    [
      'so is a list with two entries of the same key',
      { phones: [home, work] },
      { phones: [home] },
      { phones: [home, { ...home, number: '888' }] },
      { phones: [home, { ...home, number: '888' }] },
    ],
  ])('%s', (_rule, latest, shown, entered, sent) => {
    // `ids` has no key here, so the entered list is sent whole. `phones` has one, but two entries
    // of type HOME aren't unique, which leads to the same result.
    expect(mergeChanges(latest, shown, entered, { phones: 'type', clocks: 'id' })).toEqual(sent);
  });
});

test('a record is read when it is sent, not when the form opens', () => {
  const latest = new Subject<object>();
  const send = vi.fn((_values: object, _latest?: unknown) => of('saved'));
  const answer = vi.fn();
  changeRecord(latest, { a: 1, b: 1 }, { a: 1, b: 2 }, send).subscribe(answer);
  latest.next({ a: 2, b: 1 });
  // Ignored: the read takes one record only, so a later one can't cause a second write.
  latest.next({ a: 3, b: 1 });
  expect(send.mock.calls).toEqual([
    [
      { a: 2, b: 2 },
      { a: 2, b: 1 },
    ],
  ]);
  expect(answer).toHaveBeenCalledWith('saved');
});

// After the 504, the write goes on with `shown` as the latest record. The other errors stop it
// before `send`. Only the plain status 0 becomes a `NotSentError`; the token error keeps its own
// status.
test.each([
  ['an outage', throwError(() => new HttpErrorResponse({ status: 504 })), { a: 1, b: 2 }],
  ['a deleted record', throwError(() => new HttpErrorResponse({ status: 404 })), 404],
  ['no connection', throwError(() => new HttpErrorResponse({ status: 0 })), 'mobile.common.notSent'],
  ['a token that can’t be renewed, while online', throwError(() => new TokenNotRenewedError()), 0],
])('what a read before a write finds: %s', async (_what, latest$, outcome) => {
  // `of` gets the merged values and the latest record, and emits both in turn. `firstValueFrom`
  // takes the first: what would be sent.
  const change$ = changeRecord(latest$, { a: 1, b: 1 }, { a: 1, b: 2 }, of);
  const result$ = change$.pipe(catchError(({ translationKey, status }) => of(translationKey ?? status)));
  expect(await firstValueFrom(result$)).toEqual(outcome);
});

test('a read before a write ends as soon as the device goes offline', () => {
  const failed = vi.fn();
  // The Subject stays silent, so only the offline event can end this. The error must arrive
  // synchronously, without a look for the change, which would wait for a timer.
  changeRecord(new Subject<object>(), {}, {}, of).subscribe({ error: failed });
  window.dispatchEvent(new Event('offline'));
  expect(failed).toHaveBeenCalledWith(expect.any(NotSentError));
});

test('a request with changes only leaves out what stays, and says what was emptied', () => {
  // An empty text differs from 'S' and is sent as it is. Undefined would vanish from JSON, so
  // `changesOf` turns it into null.
  const shown: Record<string, string | undefined> = { number: '17', nickname: 'Savings', type: 'S', note: 'Old' };
  const entered = { number: '18', nickname: 'Savings', type: '', note: undefined };
  const send = vi.fn((_changes: object) => of('saved'));
  changeFields(of(shown), shown, entered, send).subscribe();
  expect(send).toHaveBeenCalledWith({ number: '18', type: '', note: null });
  expect(changesOf(shown, shown)).toEqual({});
});

describe('a failed change', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  /** What becomes of it, and after how many seconds. */
  async function outcomeOf(change$: Observable<unknown>) {
    const start = Date.now();
    const outcome = firstValueFrom(
      change$.pipe(
        catchError((error: HttpErrorResponse) => of(error.status)),
        map(answer => [answer ?? 'done', Math.round((Date.now() - start) / 1000)]),
      ),
    );
    // Goes past the last look, 15 s after the failure, so that a change that isn't found has
    // failed by then, too.
    await vi.advanceTimersByTimeAsync(30_000);
    return outcome;
  }

  const fail = (status: number) =>
    throwError(() => (status === 504 ? new LostChange(status) : new HttpErrorResponse({ status })));

  // A lost change is looked for after 0, 5 and 15 s, so one made after 4 s is found at 5. A
  // refused one gets a single look at once. After a 403, `isDone` isn't even asked.
  test.each([
    ['lost, and the server has made it', 504, () => true, ['done', 0]],
    ['lost, and the server makes it 4 s later', 504, (time: number) => time >= 4, ['done', 5]],
    ['lost, and the server never makes it', 504, () => false, [504, 15]],
    ['refused, because an earlier try has made it', 404, () => true, ['done', 0]],
    ['refused for another reason', 409, () => false, [409, 0]],
    ['forbidden, so that its record may just be hidden', 403, () => true, [403, 0]],
  ])('whose request is %s', async (_what, status, isDone, outcome) => {
    // `start` is fixed when this is called, but `defer` reads the clock at each subscription, so
    // every look sees the state of its own moment.
    const isMade$ = (start = Date.now()) => defer(() => of(isDone((Date.now() - start) / 1000)));
    expect(await outcomeOf(unlessDone(fail(status), isMade$()))).toEqual(outcome);
    // `changeRecord` looks only after a lost response, so the rows with a refusal don't apply to
    // it.
    if (status !== 504) return;
    // The user has changed only `a`. The other two differ from the form, but aren't compared.
    const record$ = isMade$().pipe(map(isMade => ({ a: isMade ? 2 : 1, b: 7, sum: 9 })));
    expect(await outcomeOf(changeRecord(record$, { a: 1, b: 1 }, { a: 2, b: 1 }, () => fail(504)))).toEqual(outcome);
  });

  const doubt = new UnconfirmedError('Whose is it?', '');
  test.each<[string, Observable<boolean>, Observable<boolean>]>([
    ['in the first one', of(true), of(false)],
    ['in the second one', of(false), of(true)],
    ['while the other one doesn’t answer', NEVER, of(true)],
    ['while the other one has something like it', throwError(() => doubt), timer(100).pipe(map(() => true))],
  ])('is looked for in all places at once, and found %s', async (_where, first$, second$) => {
    // `findable` joins both looks into one request. If they were nested, the second place would
    // have to wait until the first had given up. A doubt counts only once no place has found the
    // change.
    expect(await outcomeOf(unlessDone(unlessDone(fail(504), first$), second$))).toEqual(['done', 0]);
  });

  test('that changes nothing in the compared values isn’t found in them', async () => {
    const values = { a: 1 };
    // With no changed field, `every` would be true for any record. `hasFields` therefore asks for
    // at least one.
    expect(await outcomeOf(changeRecord(of(values), values, values, () => fail(504)))).toEqual([504, 15]);
  });

  test('without a response: what others have changed before the next try is shown before it is replaced', async () => {
    // All three tries share this object, because `outdated` knows it by identity. With a copy, the
    // third try would be stopped like the second.
    const opened = { note: '' };
    let stored = opened;
    const save = async (note: string, send: (values: object) => Observable<unknown>) => {
      const note$ = defer(() => of(stored));
      const fields = [{ fields: ['note' as const], textOf: () => stored.note }];
      const outcome = firstValueFrom(
        changeRecord(note$, opened, { note }, send, record => record, fields).pipe(
          catchError((error: Error) => of(error.constructor)),
        ),
      );
      await vi.advanceTimersByTimeAsync(30_000);
      return outcome;
    };
    // A failed try doesn't add `opened` to `outdated`, so the next one still compares and notices
    // 'theirs'.
    expect(await save('mine', () => fail(504))).toBe(LostChange);
    stored = { note: 'theirs' };
    expect(await save('mine', of)).toBe(ChangedMeanwhileError);
    expect(await save('mine', of)).toEqual({ note: 'mine' });
  });

  test('the user’s own last change isn’t taken for somebody else’s if a form opens before the page has reloaded', async () => {
    const opened = { note: '' };
    const fields = [{ fields: ['note' as const], textOf: String }];
    const save = (stored: string, note: string) =>
      firstValueFrom(changeRecord(of({ note: stored }), opened, { note }, of, record => record, fields));
    // Needed for its effect: the success marks `opened` as outdated. Otherwise 'first', which is
    // neither the opened value nor 'second', would look like another person's change below.
    await save('', 'first');
    expect(await save('first', 'second')).toEqual({ note: 'second' });
  });
});
