import { HttpErrorResponse } from '@angular/common/http';
import { NotSentError, isNotSent } from '@frame/http/not-sent';
import {
  catchError,
  defer,
  fromEvent,
  map,
  merge,
  of,
  switchMap,
  take,
  tap,
  throwError,
  timeout,
  type Observable,
} from 'rxjs';
import { haveSameContents } from './contents-of';
import { mergeChanges } from './merge-changes';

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
      const isDisconnected = error instanceof HttpErrorResponse && error.status === 0;
      return throwError(() => (isDisconnected ? new NotSentError() : error));
    }),
  );

/** After a read before a write: whether the write is sent all the same. Not if the record is gone, or without a connection. */
const isOutage = (error: unknown): boolean =>
  (error instanceof HttpErrorResponse && (error.status === 429 || error.status >= 500)) ||
  (error instanceof Error && error.name === 'TimeoutError');

/** Whether the server has refused a request. After any other error, it may have made the change all the same. */
export const isRefusal = (error: unknown): boolean =>
  error instanceof HttpErrorResponse && error.status >= 400 && error.status < 500;

/** By the `shown` of a form: what it has sent in earlier tries, if the server has saved it or may have. */
const earlierTries = new WeakMap<object, object[]>();

/**
 * For a form that sends several requests: call this when one has succeeded. If the next one fails, the form stays open,
 * and an old value that the user puts back is a change. After a request whose response was lost, `changeRecord` and
 * `changeFields` call this themselves.
 */
export function rememberTry(shown: object, entered: object): void {
  earlierTries.set(shown, [...(earlierTries.get(shown) ?? []), entered]);
}

const rememberIfFailed = <Answer>(shown: object | undefined, entered: object) =>
  tap<Answer>({
    error: error => {
      if (shown && !isRefusal(error)) rememberTry(shown, entered);
    },
  });

/** Whether the form has to be sent even if it shows the values with which it opened. `changesOf` considers this itself. */
export const hasEarlierTry = (shown: object): boolean => earlierTries.has(shown);

/**
 * What to compare `entered` with: `shown`, except for fields in which the user has put back an old value after an
 * earlier try. These have the value that was sent, so that the old one counts as a change. `changeRecord`,
 * `changeFields` and `changesOf` call this themselves.
 */
export const valuesBefore = <Values extends object>(shown: Values, entered: object, key: object = shown): Values =>
  (earlierTries.get(key) ?? []).reduce<Values>(
    (before, sent) => mergeChanges(sent as Values, entered as Values, before),
    shown,
  );

/** The latest record with the user's changes, as `changeRecord` sends it. */
export function changeLatest<Values extends object>(
  latest: Partial<Values> | null | undefined,
  shown: Partial<Values> | undefined,
  entered: Values,
): Values {
  return mergeChanges(latest, shown && valuesBefore(shown, entered), entered);
}

/**
 * For requests that replace a whole record or list: reads the latest one right before, and sends that with the user's
 * changes. The form's other values are older, and would undo what others have saved since it opened. They are sent only
 * if the server can't be asked.
 *
 *     changeRecord(this.getContact(id), shown, entered, contact => this.gateway.put(CONTACT_PATH, contact));
 *
 * Call it inside a write queue, so that the user's own earlier changes are in what it reads.
 *
 * @param shown What the form opened with: the same object at each try, not a copy.
 * @param valuesOf Turns `latest$` and `shown` into values like `entered`, if they are records of another shape.
 */
export function changeRecord<Values extends object, Answer>(
  latest$: Observable<Partial<Values> | null | undefined>,
  shown: Partial<Values> | undefined,
  entered: Values,
  send: (values: Values) => Observable<Answer>,
): Observable<Answer>;
export function changeRecord<Values extends object, Answer, Stored extends object>(
  latest$: Observable<Stored | null | undefined>,
  shown: Stored | undefined,
  entered: Values,
  send: (values: Values) => Observable<Answer>,
  valuesOf: (record: Stored) => Partial<Values>,
): Observable<Answer>;
export function changeRecord<Values extends object, Answer>(
  latest$: Observable<object | null | undefined>,
  shown: object | undefined,
  entered: Values,
  send: (values: Values) => Observable<Answer>,
  valuesOf = (record: object): Partial<Values> => record,
): Observable<Answer> {
  return readForWrite(latest$).pipe(
    catchError((error: unknown) => (isOutage(error) ? of(shown) : throwError(() => error))),
    switchMap(latest => {
      const before = shown && valuesBefore(valuesOf(shown), entered, shown);
      return send(mergeChanges(latest && valuesOf(latest), before, entered)).pipe(rememberIfFailed(shown, entered));
    }),
  );
}

/**
 * The fields that the user has changed. Null stands for an emptied one. An inner record that has changed is there as a
 * whole.
 */
export function changesOf<Values extends object>(shown: Partial<Values>, entered: Values): Partial<Values> {
  const before = valuesBefore(shown, entered);
  return Object.fromEntries(
    Object.entries(entered)
      .filter(([name, value]) => !haveSameContents(before[name as keyof Values], value))
      .map(([name, value]) => [name, value ?? null]),
  ) as Partial<Values>;
}

/**
 * For requests that may leave fields out: sends only those that the user has changed. A must for requests that wait for
 * approval or for a later day, because the latest record doesn't have the other ones yet.
 *
 *     changeFields(shown, entered, changes => this.gateway.patch(CONTACT_PATH, changes));
 *
 * @param shown What the form opened with: the same object at each try, not a copy.
 */
export function changeFields<Values extends object, Answer>(
  shown: Partial<Values>,
  entered: Partial<Values>,
  send: (changes: Partial<Values>) => Observable<Answer>,
): Observable<Answer> {
  return defer(() => send(changesOf(shown, entered))).pipe(rememberIfFailed(shown, entered));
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
      if (isForbidden(error) || isNotSent(error)) return throwError(() => error);
      return readForWrite(isDone$).pipe(
        catchError(() => of(false)),
        map(isDone => {
          if (!isDone) throw error;
          return undefined;
        }),
      );
    }),
  );
}
