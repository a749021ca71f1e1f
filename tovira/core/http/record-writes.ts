import { HttpErrorResponse } from '@angular/common/http';
import { NotSentError, isNotSent } from '@frame/http/not-sent';
import { UnconfirmedError } from '@frame/http/explained-error';
import { isUnanswered, ofRead } from '@frame/http/request-timeout.interceptor';
import { foundAfter } from '@frame/http/writes';
import {
  catchError,
  concatMap,
  defer,
  filter,
  from,
  fromEvent,
  map,
  merge,
  of,
  switchMap,
  take,
  tap,
  throwError,
  throwIfEmpty,
  timeout,
  timer,
  type Observable,
} from 'rxjs';
import { haveSameContents } from './contents-of';
import { mergeChanges, type EntryKeys } from './merge-changes';

/** In milliseconds. */
const LONGEST_WAIT = 20_000;

const goesOffline$ = defer(() => (navigator.onLine ? fromEvent(window, 'offline') : of(null))).pipe(
  switchMap(() => throwError(() => new NotSentError())),
);

/**
 * For a read that the user's change waits for. Failed reads are repeated, which can take minutes: this gives up earlier,
 * and at once if the device goes offline. Without a connection, the error says that the change wasn't sent.
 */
export const readForWrite = <Value>(read$: Observable<Value>, longestWait = LONGEST_WAIT): Observable<Value> =>
  merge(read$, goesOffline$).pipe(
    take(1),
    timeout(longestWait),
    catchError((error: unknown) => {
      // An access token that couldn't be renewed looks like a network error, but the device may be online.
      const isDisconnected = error instanceof HttpErrorResponse && error.status === 0 && !isNotSent(error);
      return throwError(() => (isDisconnected ? new NotSentError() : ofRead(error)));
    }),
  );

/** The same for a write that doesn't need the answer: if the server can't give one, this emits `fallback`. */
export const readIfPossible = <Value, Fallback>(
  read$: Observable<Value>,
  fallback: Fallback,
): Observable<Value | Fallback> =>
  readForWrite(read$).pipe(
    catchError((error: unknown) => {
      const isOutage = error instanceof HttpErrorResponse && (error.status === 429 || error.status >= 500);
      const isTooSlow = error instanceof Error && error.name === 'TimeoutError';
      return isOutage || isTooSlow ? of(fallback) : throwError(() => error);
    }),
  );

/** When to look for a change whose response was lost, in milliseconds after the failure. */
export const lookTimes = [0, 5000, 15_000];
/** In milliseconds. */
const LONGEST_LOOK = 10_000;

/** By the error of a lost change: when it was looked for first. */
const lostAt = new WeakMap<object, number>();

/**
 * After a failed request, looks whether the server has made the change all the same, and emits what `look$` finds. If the
 * response was lost, the server may still be working on it, so this looks several times. If it finds nothing, it fails
 * with the `error`.
 */
export function lookFor<Found>(error: unknown, look$: Observable<Found | undefined>): Observable<Found> {
  return defer(() => {
    const now = Date.now();
    // A change may be part of another one, which looks for it next: the time has run out by then.
    const start = (error instanceof Object && lostAt.get(error)) || now;
    if (error instanceof Object) lostAt.set(error, start);
    const later = isUnanswered(error) ? lookTimes.map(time => start + time).filter(time => time > now) : [];
    const look = () =>
      readForWrite(look$, LONGEST_LOOK).pipe(
        catchError((reason: unknown) => {
          // There is something, but the user must check it.
          if (reason instanceof UnconfirmedError) throw reason;
          return of(undefined);
        }),
      );
    return from([now, ...later]).pipe(
      concatMap(time => timer(new Date(time)).pipe(switchMap(look))),
      filter(found => found !== undefined),
      take(1),
      throwIfEmpty(() => error),
      tap(() => foundAfter(error)),
    );
  });
}

/** Whether the server has refused a request. After any other error, it may have made the change all the same. */
export const isRefusal = (error: unknown): boolean =>
  error instanceof HttpErrorResponse && error.status >= 400 && error.status < 500;

/**
 * For requests that replace a whole record or list: reads the latest one right before, and sends that with the user's
 * changes. The form's other values are older, and would undo what others have saved since it opened. They are sent only
 * if the server can't be asked.
 *
 *     changeRecord(this.getContact(id), shown, entered, contact => this.gateway.put(CONTACT_PATH, contact));
 *
 * Call it inside a write queue, so that the user's own earlier changes are in what it reads. If the response is lost, it
 * looks for the change (`lookFor`), and emits undefined if the record has it.
 *
 * @param shown What the form opened with.
 * @param send Also gets the latest record, or `shown` if the server can't be asked.
 * @param valuesOf Turns `latest$` and `shown` into values like `entered`, if they are records of another shape.
 * @param keys For lists in which somebody else may change other entries: `{ phones: 'type' }`. Any other list is one value.
 */
export function changeRecord<Values extends object, Answer>(
  latest$: Observable<Partial<Values> | null | undefined>,
  shown: Partial<Values> | undefined,
  entered: Values,
  send: (values: Values) => Observable<Answer>,
): Observable<Answer | undefined>;
export function changeRecord<Values extends object, Answer, Stored extends object>(
  latest$: Observable<Stored | null | undefined>,
  shown: Stored | undefined,
  entered: Values,
  send: (values: Values, latest: Stored | null | undefined) => Observable<Answer>,
  valuesOf: (record: Stored) => Partial<Values>,
  keys?: EntryKeys<Values>,
): Observable<Answer | undefined>;
export function changeRecord<Values extends object, Answer>(
  latest$: Observable<object | null | undefined>,
  shown: object | undefined,
  entered: Values,
  send: (values: Values, latest: object | null | undefined) => Observable<Answer>,
  valuesOf = (record: object): Partial<Values> => record,
  keys?: EntryKeys<Values>,
): Observable<Answer | undefined> {
  const shownValues = shown && valuesOf(shown);
  const withChanges = (latest: object | null | undefined) =>
    mergeChanges(latest && valuesOf(latest), shownValues, entered, keys);
  // Only these are compared, because the server may calculate other fields.
  const changed = Object.keys(changesOf(shownValues ?? {}, entered)) as (keyof Values)[];
  const hasChanges = (latest: object) => {
    const [saved, wanted] = [valuesOf(latest), withChanges(latest)];
    return changed.length > 0 && changed.every(name => haveSameContents(saved[name], wanted[name]));
  };
  return readIfPossible(latest$, shown).pipe(
    switchMap(latest => send(withChanges(latest), latest)),
    catchError((error: unknown) => {
      if (!isUnanswered(error)) throw error;
      return lookFor(error, latest$.pipe(map(latest => (latest && hasChanges(latest)) || undefined))).pipe(
        map(() => undefined),
      );
    }),
  );
}

/**
 * The fields that the user has changed. Null stands for an emptied one. An inner record that has changed is there as a
 * whole.
 */
export function changesOf<Values extends object>(shown: Partial<Values>, entered: Values): Partial<Values> {
  return Object.fromEntries(
    Object.entries(entered)
      .filter(([name, value]) => !haveSameContents(shown[name as keyof Values], value))
      .map(([name, value]) => [name, value ?? null]),
  ) as Partial<Values>;
}

/**
 * For requests that may leave fields out: sends only those that the user has changed. A must for requests that wait for
 * approval or for a later day, because the latest record doesn't have the other ones yet.
 *
 *     changeFields(shown, entered, changes => this.gateway.patch(CONTACT_PATH, changes));
 *
 * @param shown What the form opened with.
 */
export function changeFields<Values extends object, Answer>(
  shown: Partial<Values>,
  entered: Partial<Values>,
  send: (changes: Partial<Values>) => Observable<Answer>,
): Observable<Answer> {
  return defer(() => send(changesOf(shown, entered)));
}

/** Users who may not make a change may not see its record either, so its absence proves nothing. */
const isForbidden = (error: unknown) => error instanceof HttpErrorResponse && [401, 403].includes(error.status);

/**
 * For changes that can't be made twice, such as a removal or an approval. If the response to a first try is lost, the
 * server refuses the next one, although everything is as the user wanted it. So after a failure, this asks the server, and
 * counts the change as a success if it is there.
 *
 *     unlessDone(this.gateway.delete(ENTRY_PATH, ...), this.getEntries().pipe(map(entries => !entries.some(isThisOne))))
 *
 * @param isDone$ Whether the server has this very change. Somebody else may have made another one, so compare the
 * contents: approved isn't rejected, and an entry that exists may have other hours.
 */
export function unlessDone<Answer>(
  change$: Observable<Answer>,
  isDone$: Observable<boolean>,
): Observable<Answer | undefined> {
  return change$.pipe(
    catchError((error: unknown) => {
      if (isForbidden(error) || isNotSent(error)) throw error;
      return lookFor(error, isDone$.pipe(map(isDone => isDone || undefined))).pipe(map(() => undefined));
    }),
  );
}
