import { HttpErrorResponse } from '@angular/common/http';
import { NotSentError } from '@frame/http/not-sent';
import { TokenNotRenewedError } from '@frame/http/retry-strategy';
import { Subject, catchError, firstValueFrom, of, throwError } from 'rxjs';
import { mergeChanges } from './merge-changes';
import { changeFields, changeRecord, changesOf, unlessDone } from './record-writes';

describe('the user’s changes on the latest record', () => {
  const home = { type: 'HOME', number: '555', extension: '' };
  const work = { type: 'WORK', number: '777', extension: '' };
  const [on, off, late] = [8, 12, 17].map(hour => ({ id: hour, type: 'Clock', time: `${hour}:00` }));
  const back = { type: 'Clock', time: '13:00' };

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
    ['a list without keys', { ids: [1, 2, 9] }, { ids: [1, 2] }, { ids: [2, 3] }, { ids: [2, 9, 3] }],
  ])('%s', (_rule, latest, shown, entered, sent) => {
    expect(mergeChanges(latest, shown, entered)).toEqual(sent);
  });
});

test('a record is read when it is sent, not when the form opens', () => {
  const latest = new Subject<object>();
  const send = vi.fn((_values: object, _latest?: unknown) => of('saved'));
  const answer = vi.fn();
  changeRecord(latest, { a: 1, b: 1 }, { a: 1, b: 2 }, send).subscribe(answer);
  latest.next({ a: 2, b: 1 });
  latest.next({ a: 3, b: 1 });
  expect(send.mock.calls).toEqual([
    [
      { a: 2, b: 2 },
      { a: 2, b: 1 },
    ],
  ]);
  expect(answer).toHaveBeenCalledWith('saved');
});

test.each([
  ['an outage', throwError(() => new HttpErrorResponse({ status: 504 })), { a: 1, b: 2 }],
  ['a deleted record', throwError(() => new HttpErrorResponse({ status: 404 })), 404],
  ['no connection', throwError(() => new HttpErrorResponse({ status: 0 })), 'mobile.common.notSent'],
  ['a token that can’t be renewed, while online', throwError(() => new TokenNotRenewedError()), 0],
])('what a read before a write finds: %s', async (_what, latest$, outcome) => {
  const change$ = changeRecord(latest$, { a: 1, b: 1 }, { a: 1, b: 2 }, of);
  const result$ = change$.pipe(catchError(({ translationKey, status }) => of(translationKey ?? status)));
  expect(await firstValueFrom(result$)).toEqual(outcome);
});

test('a read before a write ends as soon as the device goes offline', () => {
  const failed = vi.fn();
  changeRecord(new Subject<object>(), {}, {}, of).subscribe({ error: failed });
  window.dispatchEvent(new Event('offline'));
  expect(failed).toHaveBeenCalledWith(expect.any(NotSentError));
});

test('a request with changes only leaves out what stays, and says what was emptied', () => {
  const shown: Record<string, string | undefined> = { number: '17', nickname: 'Savings', type: 'S', note: 'Old' };
  const entered = { number: '18', nickname: 'Savings', type: '', note: undefined };
  const send = vi.fn((_changes: object) => of('saved'));
  changeFields(shown, entered, send).subscribe();
  expect(send).toHaveBeenCalledWith({ number: '18', type: '', note: null });
  expect(changesOf(shown, shown)).toEqual({});
});

test.each([
  ['lost, and the server has made it', 504, true, 'done'],
  ['refused, because an earlier try has made it', 404, true, 'done'],
  ['refused for another reason', 409, false, 409],
  ['forbidden, so that its record may just be hidden', 403, true, 403],
  ['lost, and the server can’t be asked', 0, throwError(() => new Error('Offline')), 0],
])('a change whose request is %s', async (_what, status, isDone, outcome) => {
  const change$ = throwError(() => new HttpErrorResponse({ status }));
  const result$ = unlessDone(change$, typeof isDone === 'boolean' ? of(isDone) : isDone);
  const shown$ = result$.pipe(catchError((error: HttpErrorResponse) => of(error.status)));
  expect((await firstValueFrom(shown$)) ?? 'done').toBe(outcome);
});
