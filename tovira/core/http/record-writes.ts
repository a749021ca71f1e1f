// Only the type: the stand-in servers use `changeLatest`, and can't load Angular.
import type { HttpErrorResponse } from '@angular/common/http';
import { catchError, map, of, switchMap, take, throwError, timeout, type Observable } from 'rxjs';
import { contentsOf } from './contents-of';

type Fields = Record<string, unknown>;

/** In milliseconds. */
const LONGEST_WAIT = 20_000;

/** For a read that the user's change waits for. Failed reads are repeated, which can take minutes: this gives up earlier. */
export const readForWrite = <Value>(read$: Observable<Value>): Observable<Value> =>
  read$.pipe(take(1), timeout(LONGEST_WAIT));

/** The fields that can tell the entries of a list apart. */
const ENTRY_KEYS = ['id', 'code', 'type'];

const isSame = (one: unknown, other: unknown) => contentsOf([one]) === contentsOf([other]);
const isRecord = (value: unknown): value is Fields => Object.prototype.toString.call(value) === '[object Object]';

/** Whether two inner records are about the same thing, such as the same country. */
const haveSameIdentity = (one: Fields, other: Fields) => ['id', 'code'].every(name => isSame(one[name], other[name]));

/** Whether the values of these inner records mean the same, such as percentages. */
const areOfOneType = (...records: Fields[]) =>
  new Set(records.map(({ type }) => (isRecord(type) ? null : contentsOf([type])))).size === 1;

/** Returns what identifies an entry: its key, or everything in it if the lists have no key. */
function identityIn(lists: unknown[][]): (entry: unknown) => string {
  const keysOf = (name: string) =>
    lists.map(list =>
      list.flatMap(entry => (isRecord(entry) && entry[name] != null ? [contentsOf([entry[name]])] : [])),
    );
  const key = ENTRY_KEYS.find(name => {
    const keys = keysOf(name);
    return keys.some(list => list.length) && keys.every(list => new Set(list).size === list.length);
  });
  return entry => contentsOf([(key && isRecord(entry) && entry[key]) ?? entry]);
}

function mergeLists(latest: unknown[], shown: unknown[], entered: unknown[]): unknown[] {
  const identityOf = identityIn([latest, shown, entered]);
  const byIdentity = (list: unknown[]) => new Map(list.map(entry => [identityOf(entry), entry]));
  const [now, before, after] = [latest, shown, entered].map(byIdentity);
  const isRemoved = (identity: string) => before.has(identity) && !after.has(identity);
  const isKept = (identity: string) => isSame(before.get(identity), after.get(identity));
  return [
    ...latest.flatMap(entry => {
      const identity = identityOf(entry);
      if (!after.has(identity)) return isRemoved(identity) ? [] : [entry];
      return [merge(entry, before.get(identity), after.get(identity))];
    }),
    // What somebody else has removed meanwhile comes back only if the user has changed it.
    ...entered.filter(entry => !now.has(identityOf(entry)) && !isKept(identityOf(entry))),
  ];
}

function mergeFields(latest: Fields, shown: Fields, entered: Fields): Fields {
  const names = new Set([...Object.keys(latest), ...Object.keys(entered)]);
  return Object.fromEntries(
    [...names]
      .map(name => [name, merge(latest[name], shown[name], entered[name])] as const)
      .filter(([name, value]) => value !== undefined || name in entered),
  );
}

function merge(latest: unknown, shown: unknown, entered: unknown): unknown {
  if (isSame(shown, entered)) return latest;
  if (isSame(shown, latest)) return entered;
  if (Array.isArray(latest) && Array.isArray(entered))
    return mergeLists(latest, Array.isArray(shown) ? shown : [], entered);
  const records = [latest, shown, entered];
  if (!records.every(isRecord) || !areOfOneType(...records) || !haveSameIdentity(shown as Fields, entered as Fields))
    return entered;
  // If somebody else has chosen another one meanwhile, such as another job, the user hasn't changed that.
  return haveSameIdentity(latest as Fields, shown as Fields)
    ? mergeFields(latest as Fields, shown as Fields, entered as Fields)
    : latest;
}

/**
 * Puts what the user changed in a form onto the latest record. Another change may have been saved since the form opened,
 * and the form's other, older values would undo it. Records inside the record are merged field by field. The entries of
 * a list are told apart by their `id`, `code` or `type`, or by all that is in them.
 *
 * @param latest the record as the server has it now, in the form of `entered`
 * @param shown the values with which the form opened
 * @param entered the values with which it was submitted
 */
export function changeLatest<Values extends object>(
  latest: Partial<Values> | null | undefined,
  shown: Partial<Values> | undefined,
  entered: Values,
): Values {
  return latest && shown ? (mergeFields(latest as Fields, shown as Fields, entered as Fields) as Values) : entered;
}

/** The latest try of each form, by the object that identifies the form. */
const latestTries = new WeakMap<object, { shown: object; entered: object }>();

/** What the user sees as saved. That includes an earlier try of the same form which has arrived without a response. */
function lastSaved<Values extends object>(latest: Partial<Values>, shown: Partial<Values>, form: object) {
  const earlier = latestTries.get(form) as { shown: Partial<Values>; entered: Values } | undefined;
  if (!earlier) return shown;
  return isSame(latest, changeLatest(latest, earlier.shown, earlier.entered)) ? earlier.entered : earlier.shown;
}

/**
 * For requests that replace a whole record or list: reads the latest one right before, and sends that with the user's
 * changes (`changeLatest`).
 *
 *     changeRecord(this.getContact(id), shown, entered, contact => this.gateway.put(CONTACT_PATH, contact));
 *
 * Call it inside a write queue, so that the user's own earlier changes are in what it reads.
 *
 * @param form An object that all tries of one form have in common, and no other form has. After a lost response, the user
 * may put an old value back. With this object, it counts as a change, although the form opened with it.
 */
export function changeRecord<Values extends object, Answer>(
  latest$: Observable<Partial<Values> | null | undefined>,
  shown: Partial<Values> | undefined,
  entered: Values,
  send: (values: Values) => Observable<Answer>,
  form?: object,
): Observable<Answer> {
  return readForWrite(latest$).pipe(
    switchMap(latest => {
      if (!latest || !shown || !form) return send(changeLatest(latest, shown, entered));
      const saved = lastSaved(latest, shown, form);
      latestTries.set(form, { shown: saved, entered });
      return send(changeLatest(latest, saved, entered));
    }),
  );
}

/**
 * For requests that may leave out what stays, above all those that wait for approval or for a later day: only the
 * fields that the user changed. Null stands for an emptied one. An inner record that has changed is there as a whole.
 */
export function changesOf<Values extends object>(shown: Partial<Values>, entered: Values): Partial<Values> {
  return Object.fromEntries(
    Object.entries(entered)
      .filter(([name, value]) => !isSame(shown[name as keyof Values], value))
      .map(([name, value]) => [name, value ?? null]),
  ) as Partial<Values>;
}

/**
 * The values with which a form opened, for `changesOf` and `changeRecord`. If the response to a first try is lost, the
 * server may have saved it. A value that the user then puts back is a change, too, although the form opened with it.
 *
 *     const shown = this.opened.shownBefore(entered);
 *     if (this.submission.closeIfUnchanged(changesOf(shown, entered))) return;
 *     this.opened.sent = entered;
 */
export class OpenedValues<Values extends object> {
  /** The values of the last try. */
  sent?: Values;

  constructor(private readonly values: Values) {}

  shownBefore(entered: Values): Values {
    return changeLatest(this.sent, entered, this.values);
  }
}

/** Users who may not make a change may not see its record either, so its absence proves nothing. */
const isForbidden = (error: unknown) => [401, 403].includes((error as Partial<HttpErrorResponse> | null)?.status ?? 0);

/**
 * For changes that can't be made twice, such as a removal or an approval. If the response to a first try is lost, the
 * server refuses the next one, although all is as the user wanted. So a failure counts as a success if the server has the
 * result, which this asks right away.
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
      if (isForbidden(error)) return throwError(() => error);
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
