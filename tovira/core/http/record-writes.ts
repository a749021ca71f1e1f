import { HttpErrorResponse } from '@angular/common/http';
import { ChangedMeanwhileError, NotSentError, isNotSent } from '@frame/http/not-sent';
import { LostChange, UnconfirmedError } from '@frame/http/explained-error';
import {
  EMPTY,
  Observable,
  catchError,
  concat,
  concatAll,
  concatMap,
  defer,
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
} from 'rxjs';
import { haveSameContents } from './contents-of';
import { agreeOn, mergeChanges, type EntryKeys, type Together } from './merge-changes';

const LONGEST_WAIT_MS = 20_000;

const goesOffline$ = defer(() => (navigator.onLine ? fromEvent(window, 'offline') : of(null))).pipe(
  switchMap(() => throwError(() => new NotSentError())),
);

/**
 * For a read that the user's change waits for. Failed reads are repeated, which can take minutes: this gives up earlier,
 * and at once if the device goes offline. Without a connection, the error says that the change wasn't sent.
 */
export const readForWrite = <Value>(read$: Observable<Value>, longestWait = LONGEST_WAIT_MS): Observable<Value> =>
  merge(read$, goesOffline$).pipe(
    take(1),
    timeout(longestWait),
    catchError((error: unknown) => {
      // An access token that couldn't be renewed looks like a network error, but the device may be online.
      const isDisconnected = error instanceof HttpErrorResponse && error.status === 0 && !isNotSent(error);
      return throwError(() => (isDisconnected ? new NotSentError() : error));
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
const LONGEST_LOOK_MS = 10_000;

/**
 * After a failed request, looks whether the server has made the change all the same. Each of the `places` emits a list with
 * what it finds, and this emits the first entry, without waiting for the other places. If the response was lost, the server
 * may still be working on it, so this looks several times. If it finds nothing, it fails with the `error`.
 */
export function lookFor<Found>(error: unknown, ...places: Observable<Found[]>[]): Observable<Found> {
  const isLost = error instanceof LostChange;
  const look$ = defer(() => {
    const doubts: UnconfirmedError[] = [];
    const found$ = places.map(place$ =>
      readForWrite(place$, LONGEST_LOOK_MS).pipe(
        catchError((reason: unknown) => {
          // There is something, but the user must check it, unless another place has the change.
          if (reason instanceof UnconfirmedError) doubts.push(reason);
          return of([]);
        }),
      ),
    );
    return concat(
      merge(...found$).pipe(concatAll()),
      defer(() => (doubts.length ? throwError(() => doubts[0]) : EMPTY)),
    );
  });
  return defer(() => {
    const now = Date.now();
    const later = isLost ? lookTimes.map(time => error.since + time).filter(time => time > now) : [];
    return from([now, ...later]).pipe(
      concatMap(time => timer(new Date(time)).pipe(switchMap(() => look$))),
      take(1),
      throwIfEmpty(() => error),
      tap(() => isLost && error.found()),
    );
  });
}

type Look<Found> = (error: unknown) => Observable<Found[]>;

/**
 * A request that looks for its change after a failure. `WorkflowService` adds a place to look in, so it accepts nothing
 * else: `pipe` returns a plain `Observable`, to which none can be added.
 */
export class FindableChange<Answer> extends Observable<Answer> {
  constructor(
    readonly request$: Observable<Answer>,
    readonly looks: Look<Answer>[],
    /** Called once the change has been made. */
    readonly done = () => {},
  ) {
    super(subscriber =>
      request$
        .pipe(
          catchError((error: unknown) => {
            if (isNotSent(error)) throw error;
            return lookFor(error, ...looks.map(look => look(error)));
          }),
          tap(done),
        )
        .subscribe(subscriber),
    );
  }
}

/**
 * Makes a request look for its change after a failure. If it does so already, it looks in all places at once: a change may
 * be in its record, or wait for approval.
 */
export function findable<Answer, Found = never>(
  change$: Observable<Answer>,
  ...looks: Look<Found>[]
): FindableChange<Answer | Found> {
  if (!(change$ instanceof FindableChange)) return new FindableChange<Answer | Found>(change$, looks);
  const { request$, looks: others, done } = change$ as FindableChange<Answer>;
  return new FindableChange<Answer | Found>(request$, [...others, ...looks], done);
}

/** If the response to a request is lost, emits what `look$` finds. Its list is empty if the server hasn't made the change. */
export const orFound = <Answer, Found>(request$: Observable<Answer>, look$: Observable<Found[]>) =>
  findable(request$, error => (error instanceof LostChange ? look$ : of([])));

/** Whether the server has refused a request. After any other error, it may have made the change all the same. */
export const isRefusal = (error: unknown): boolean =>
  error instanceof HttpErrorResponse && error.status >= 400 && error.status < 500;

/** What a request emits if the server has made the change all the same. */
const undefinedIf = map((isDone: boolean) => (isDone ? [undefined] : []));

/** The fields of a record, whatever their values are. */
type Fields<Values> = { [Name in keyof Values]?: unknown };

/** Compares only the changed fields, because the server may calculate the others. */
const hasFields = <Values>(changed: string[], saved: Fields<Values>, wanted: Fields<Values>) =>
  changed.length > 0 &&
  changed.every(name => haveSameContents(saved[name as keyof Values], wanted[name as keyof Values]));

/**
 * Fields that belong together, such as start and end, or a comment: the server gets them as one person has entered them.
 * If somebody else has changed them since the form opened, the user is told before they are replaced.
 */
export interface OneValue<Values, Stored = Values> {
  fields: Together<Values>;
  /** What the fields are now, for the message. */
  textOf(latest: Stored): string;
}

/** The records with which forms opened, once the user has been told of other changes or has saved their own. */
const outdated = new WeakSet<object>();

/** For the requests that `tellOfOtherChanges` checks: once one has succeeded, the latest change is the user's own. */
const savedFrom = <Answer>(opened: object | undefined, request$: Observable<Answer>) =>
  new FindableChange(request$, [], () => opened && outdated.add(opened));

/**
 * Fails if somebody else has changed a value that the user has changed, too, but tells them only once. After a lost
 * response, it compares again: somebody may have changed the value before the user tries again.
 *
 * @param opened the record with which the form opened, the same object at each try
 */
function tellOfOtherChanges<Values, Stored extends object>(
  values: readonly OneValue<Values, Stored>[],
  opened: Stored,
  latest: Stored,
  entered: Partial<Values>,
  valuesOf: (record: Stored) => Partial<Values>,
): void {
  if (outdated.has(opened)) return;
  const [before, now] = [valuesOf(opened), valuesOf(latest)];
  const texts = values
    .filter(({ fields }) => !agreeOn(fields, before, now) && !agreeOn(fields, before, entered))
    .filter(({ fields }) => !agreeOn(fields, now, entered))
    .map(({ textOf }) => textOf(latest) || '–');
  if (!texts.length) return;
  outdated.add(opened);
  throw new ChangedMeanwhileError([...new Set(texts)].join('; '));
}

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
 * @param together The fields that belong together. `shown` must then be the same object at each try.
 * @param keys For lists in which somebody else may change other entries: `{ phones: 'type' }`. Any other list is one value.
 */
export function changeRecord<Values extends object, Answer>(
  latest$: Observable<Partial<Values> | null | undefined>,
  shown: Partial<Values> | undefined,
  entered: Values,
  send: (values: Values) => Observable<Answer>,
): FindableChange<Answer | undefined>;
export function changeRecord<Values extends object, Answer, Stored extends object>(
  latest$: Observable<Stored | null | undefined>,
  shown: Stored | undefined,
  entered: Values,
  send: (values: Values, latest: Stored | null | undefined) => Observable<Answer>,
  valuesOf: (record: Stored) => Partial<Values>,
  together?: readonly OneValue<Values, Stored>[],
  keys?: EntryKeys<Values>,
): FindableChange<Answer | undefined>;
export function changeRecord<Values extends object, Answer>(
  latest$: Observable<object | null | undefined>,
  shown: object | undefined,
  entered: Values,
  send: (values: Values, latest: object | null | undefined) => Observable<Answer>,
  valuesOf = (record: object): Partial<Values> => record,
  together: readonly OneValue<Values, object>[] = [],
  keys?: EntryKeys<Values>,
): FindableChange<Answer | undefined> {
  const shownValues = shown && valuesOf(shown);
  const wholes = together.map(({ fields }) => fields);
  const withChanges = (latest: object | null | undefined) =>
    mergeChanges(latest && valuesOf(latest), shownValues, entered, keys, wholes);
  const changed = Object.keys(changesOf(shownValues ?? {}, entered));
  const hasChanges = (latest: object) => hasFields<Values>(changed, valuesOf(latest), withChanges(latest));
  return orFound(
    savedFrom(
      shown,
      readIfPossible(latest$, shown).pipe(
        tap(latest => latest && shown && tellOfOtherChanges(together, shown, latest, entered, valuesOf)),
        switchMap(latest => send(withChanges(latest), latest)),
      ),
    ),
    latest$.pipe(
      map(latest => !!latest && hasChanges(latest)),
      undefinedIf,
    ),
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
 *     changeFields(this.getContact(id), shown, entered, changes => this.gateway.patch(CONTACT_PATH, changes));
 *
 * If the response is lost, it looks for the change as `changeRecord` does.
 *
 * @param latest$ Requests the record, to look for the change, and to compare what belongs together.
 * @param shown What the form opened with.
 * @param together The fields that belong together are sent together. `stored` is the record as it was when the form
 * opened, the same object at each try.
 */
export function changeFields<Values extends object, Answer, Stored extends Fields<Values> = Fields<Values>>(
  latest$: Observable<Stored | undefined>,
  shown: Partial<Values>,
  entered: Partial<Values>,
  send: (changes: Partial<Values>) => Observable<Answer>,
  together?: { stored: Stored; values: readonly OneValue<Values, Stored>[] },
): FindableChange<Answer | undefined> {
  const { stored, values } = together ?? { values: [] };
  const changed = values.filter(({ fields }) => !agreeOn(fields, shown, entered));
  const whole = Object.fromEntries(changed.flatMap(({ fields }) => fields.map(name => [name, entered[name]])));
  // What is empty and stays so is left out.
  const changes = { ...changesOf({}, whole), ...changesOf(shown, entered) } as Partial<Values>;
  const compared$ =
    stored && changed.length
      ? readIfPossible(latest$, stored).pipe(
          tap(
            latest =>
              latest && tellOfOtherChanges(changed, stored, latest, entered, record => record as Partial<Values>),
          ),
        )
      : of(stored);
  return orFound(
    savedFrom(stored, compared$.pipe(switchMap(() => send(changes)))),
    latest$.pipe(
      map(latest => !!latest && hasFields<Values>(Object.keys(changes), latest, changes)),
      undefinedIf,
    ),
  );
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
): FindableChange<Answer | undefined> {
  return findable(change$, error => (isForbidden(error) ? of([]) : isDone$.pipe(undefinedIf)));
}
