import { ExplainedError } from '@frame/http/explained-error';
import { NotSentError } from '@frame/http/not-sent';
import { readForWrite } from '@tovira/core/http/record-writes';
import { catchError, defer, map, of, switchMap, throwError, type Observable } from 'rxjs';

/** What a page shows of a timesheet, such as its status and the hours of each day. */
export type SeenHours = Record<string, string | number | null | undefined>;

const LONGEST_READ_MS = 3000;
const SECOND_TRY_MS = 5 * 60_000;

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
 * effect reloads the page, as it does after any failure. The next decision on it within five minutes is sent without
 * comparing, because the hours may change each minute while somebody is clocked in. If they can't be read within three
 * seconds, it is sent, too.
 */
export class SeenHoursCheck {
  /** When the user read that a timesheet had changed, by its id and period. */
  private readonly toldAt = new Map<string, number>();

  /**
   * @param id of the person and the period
   * @param seen what the page showed when the user decided
   * @param latest$ requests the same; emits null if somebody else has approved it, so that nothing is left to send
   */
  sendIfSeen<Answer>(
    id: string,
    seen: SeenHours,
    latest$: Observable<SeenHours | null>,
    decision$: Observable<Answer>,
  ): Observable<Answer | undefined> {
    return this.sendSeen('', { [id]: seen }, latest$.pipe(map(latest => ({ [id]: latest }))), () => decision$);
  }

  /**
   * The same for several people's timesheets of a period. Those that have changed or been approved are left out.
   *
   * @param send gets the ids of the others
   */
  sendSeen<Answer>(
    period: string,
    seen: Record<string, SeenHours>,
    latest$: Observable<Record<string, SeenHours | null>>,
    send: (ids: string[]) => Observable<Answer>,
  ): Observable<Answer | undefined> {
    const ids = Object.keys(seen);
    const keyOf = (id: string) => `${id} ${period}`;
    return defer(() => {
      const compared = ids.filter(id => Date.now() - (this.toldAt.get(keyOf(id)) ?? 0) > SECOND_TRY_MS);
      ids.forEach(id => this.toldAt.delete(keyOf(id)));
      const unknown$ = of<Record<string, SeenHours | null>>({});
      const read$ = readForWrite(latest$, LONGEST_READ_MS).pipe(catchError(() => unknown$));
      return (compared.length ? read$ : unknown$).pipe(
        switchMap(latest => {
          const changed = compared.filter(id => latest[id] && !areSameHours(seen[id], latest[id]));
          changed.forEach(id => this.toldAt.set(keyOf(id), Date.now()));
          const sent = ids.filter(id => latest[id] !== null && !changed.includes(id));
          if (!changed.length) return sent.length ? send(sent) : of(undefined);
          if (!sent.length)
            return throwError(() => new NotSentError('The hours have changed.', 'mobile.time.hoursChanged'));
          return send(sent).pipe(
            switchMap(() =>
              throwError(() => new ExplainedError('Some hours have changed.', 'mobile.time.someHoursChanged')),
            ),
          );
        }),
      );
    });
  }
}
