/*
 * Runs `SecondTries` against an array that plays the server, with requests that succeed, get lost,
 * are refused or take the connection down with them. A save turns errors into values, so a test
 * reads as a sequence of tries, and the number of positions shows whether something was really
 * sent. Order matters within a test: attempts, positions and the read failure carry over from one
 * save to the next.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { LostChange } from '@frame/http/explained-error';
import { NotSentError } from '@frame/http/not-sent';
import { startApp } from '@tovira/testing';
import { OpenedForms } from '@tovira/ui/forms/opened-forms';
import { catchError, defer, lastValueFrom, of, throwError } from 'rxjs';
import { SecondTries } from './second-tries';

const LOST = new LostChange(504);
const OFFLINE = new HttpErrorResponse({ status: 0 });
const REFUSED = new HttpErrorResponse({ status: 409 });

/** What becomes of a request. "cut off": it arrives, but nothing can be read afterwards. */
type Fate = 'answered' | 'lost after' | 'lost before' | 'cut off' | 'refused';

/** The server's list tells only the titles. */
async function setup() {
  await startApp();
  const tries = TestBed.runInInjectionContext(() => new SecondTries<{ id: number; title: string }[]>());
  const positions = [{ id: 0, title: 'Baker' }];
  let failure: unknown;
  const list$ = defer(() => (failure ? throwError(() => failure) : of([...positions])));
  const save = (fate: Fate, { title = 'Baker', note = '', answer = true } = {}) => {
    // Deferred, so a position is added only if `make` subscribes to the request, not if it finds
    // the record instead.
    const make$ = defer(() => {
      if (!['lost before', 'refused'].includes(fate)) positions.push({ id: positions.length, title });
      if (fate === 'cut off') failure = OFFLINE;
      if (fate === 'answered') return of(answer ? positions.at(-1)! : null);
      return throwError(() => (fate === 'refused' ? REFUSED : LOST));
    });
    // The note is part of the input but not of the comparison: two notes are two attempts whose
    // records look alike in the list.
    const made$ = tries.make({ title, note }, make$, list => list.filter(one => one.title === title), list$);
    return lastValueFrom(made$.pipe(catchError((error: unknown) => of(error))));
  };
  const failReads = (reason?: unknown) => (failure = reason);
  return { save, positions, failReads, reconnect: () => failReads() };
}

test('while the list can’t be read, a record is sent all the same, but what may be older isn’t taken for the lost one', async () => {
  const { save, positions, failReads, reconnect } = await setup();
  failReads(LOST);
  expect(await save('answered')).toMatchObject({ id: 1 });
  // The list was unreadable before this try, so its `olderIds` is null. On the next one ids 0, 1
  // and 2 all may be new, which is ambiguous.
  expect(await save('lost after')).toBe(LOST);
  reconnect();
  expect(await save('answered')).toMatchObject({ translationKey: 'mobile.common.changeAmongOthers' });
  expect(positions).toHaveLength(3);
});

test('a lost response is a success if the record is there, and the same input then makes another one', async () => {
  const { save, positions } = await setup();
  expect(await save('lost before')).toBe(LOST);
  // The look before sending finds only the older id 0, so it sends; the look after the lost
  // response finds id 1. Success ends the attempt.
  expect(await save('lost after')).toMatchObject({ id: 1 });
  expect(await save('answered')).toMatchObject({ id: 2 });
  expect(positions).toHaveLength(3);
});

test('without a connection nothing is sent, and a retry finds what the first try has made, whatever was sent since', async () => {
  const { save, positions, reconnect } = await setup();
  expect(await save('cut off')).toBe(LOST);
  expect(await save('answered', { title: 'Cook' })).toBeInstanceOf(NotSentError);
  reconnect();
  expect(await save('answered', { title: 'Cook' })).toMatchObject({ id: 2 });
  // The older ids are still [0] and Cook's id 2 isn't alike, so id 1 is returned without a
  // request.
  expect(await save('answered')).toMatchObject({ id: 1 });
  expect(positions).toHaveLength(3);
});

test('users who enter the same in another form are told that it is there, and can make another one', async () => {
  const { save, positions, reconnect } = await setup();
  expect(await save('cut off')).toBe(LOST);
  reconnect();
  TestBed.inject(OpenedForms).count++;
  // The changed form count makes id 1 ambiguous. The error adds it to the older ids, now [0, 1],
  // so the next save finds nothing new and sends.
  expect(await save('answered')).toMatchObject({ translationKey: 'mobile.common.changeAmongOthers' });
  expect(positions).toHaveLength(2);
  expect(await save('lost after')).toMatchObject({ id: 2 });
  expect(positions).toHaveLength(3);
});

test('a record that another request has made is not taken for the lost one', async () => {
  const { save } = await setup();
  expect(await save('lost before', { note: 'With a CV' })).toBe(LOST);
  expect(await save('answered', { note: 'With a letter' })).toMatchObject({ id: 1 });
  // Id 1 is new since the lost try and has the same title, but `inputOf` ties it to the letter, so
  // the CV is sent.
  expect(await save('answered', { note: 'With a CV' })).toMatchObject({ id: 2 });
  expect(await save('refused', { note: 'With a photo' })).toBe(REFUSED);
  expect(await save('answered', { note: 'With a CV' })).toMatchObject({ id: 3 });
  expect(await save('answered', { note: 'With a photo' })).toMatchObject({ id: 4 });
});

test('if a new record may be that of another request, neither counts as made, and the user decides', async () => {
  const { save, positions, reconnect } = await setup();
  const [first, second] = ['Day', 'Night'].map(note => ({ note, answer: false }));
  expect(await save('cut off', first)).toBe(LOST);
  reconnect();
  expect(await save('lost before', second)).toBe(LOST);
  expect(await save('answered', second)).toBeNull();
  expect(positions).toHaveLength(3);
  // Ids 1 and 2 are both new to this attempt. The second one has succeeded but is still among its
  // `others`, and `inputOf` knows neither id because the answers were null. The error makes [0, 1,
  // 2] the older ids, so the next save sends.
  expect(await save('answered', first)).toMatchObject({ translationKey: 'mobile.common.changeAmongOthers' });
  expect(positions).toHaveLength(3);
  expect(await save('answered', first)).toBeNull();
  expect(positions).toHaveLength(4);
});
