import { ExplainedError } from '@frame/http/explained-error';
import { NotSentError } from '@frame/http/not-sent';
import { readForWrite } from '@tovira/core/http/record-writes';
import { catchError, defer, map, of, switchMap, throwError, type Observable } from 'rxjs';

/** What a page shows of a timesheet, such as its status and the hours of each day. */
export type SeenHours = Record<string, string | number | null | undefined>;

const LONGEST_READ_MS = 3000;

/** Servers may leave out a day without hours, and don't always write a number in the same way. */
const isSameValue = (one: SeenHours[string], other: SeenHours[string]) =>
  one === other || Math.abs(Number(one ?? 0) - Number(other ?? 0)) < 0.005;

const areSameHours = (one: SeenHours, other: SeenHours) =>
  Object.keys({ ...one, ...other }).every(name => isSameValue(one[name], other[name]));

/**
 * For effects that approve, authorize or submit timesheets. A decision counts for the hours that the user has seen:
 *
 *     private readonly hours = new SeenHoursCheck();
 *     // ...
 *     this.hours.sendIfSeen(id, seen, this.timesheets.get(id).pipe(map(seenHoursOf)), this.timesheets.approve(id))
 *
 * This reads the timesheet first. If it has changed since, the decision fails with an error that tells the user, and the
 * effect reloads the page, as it does after any failure. The next decision on it is sent without comparing, because the
 * hours may change each minute while somebody is clocked in. If they can't be read within three seconds, it is sent, too.
 */
export class SeenHoursCheck {
  /** The timesheets of which the user has just read that they have changed. */
  private reported: readonly string[] = [];

  /**
   * @param seen what the page showed when the user decided
   * @param latest$ requests the same
   */
  sendIfSeen<Answer>(
    id: string,
    seen: SeenHours,
    latest$: Observable<SeenHours>,
    decision$: Observable<Answer>,
  ): Observable<Answer> {
    return this.sendSeen({ [id]: seen }, latest$.pipe(map(latest => ({ [id]: latest }))), () => decision$);
  }

  /**
   * The same for several timesheets, by their ids. Only those that have changed are left out.
   *
   * @param send gets the ids of the others
   */
  sendSeen<Answer>(
    seen: Record<string, SeenHours>,
    latest$: Observable<Record<string, SeenHours>>,
    send: (ids: string[]) => Observable<Answer>,
  ): Observable<Answer> {
    const ids = Object.keys(seen);
    const changed$ = defer(() => {
      const compared = ids.filter(id => !this.reported.includes(id));
      if (!compared.length) return of<string[]>([]);
      return readForWrite(latest$, LONGEST_READ_MS).pipe(
        map(latest => compared.filter(id => latest[id] && !areSameHours(seen[id], latest[id]))),
        catchError(() => of<string[]>([])),
      );
    });
    return changed$.pipe(
      switchMap(changed => {
        this.reported = changed;
        if (!changed.length) return send(ids);
        if (changed.length === ids.length)
          return throwError(() => new NotSentError('The hours have changed.', 'mobile.time.hoursChanged'));
        return send(ids.filter(id => !changed.includes(id))).pipe(
          switchMap(() =>
            throwError(() => new ExplainedError('Some hours have changed.', 'mobile.time.someHoursChanged')),
          ),
        );
      }),
    );
  }
}
