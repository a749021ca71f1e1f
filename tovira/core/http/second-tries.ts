import { inject } from '@angular/core';
import { UnconfirmedError } from '@frame/http/explained-error';
import { isNotSent } from '@frame/http/not-sent';
import { AuthDataService } from '@session/auth/auth-data.service';
import { catchError, defer, map, of, switchMap, tap, throwError, type Observable } from 'rxjs';
import { contentsOf } from './contents-of';
import { isRefusal, readForWrite } from './record-writes';

/** How long a new record waits for the list in which a retry would look for it. In milliseconds. */
const LONGEST_LOOK = 5000;

interface Item {
  id: unknown;
}

/** Finds the records in a list that are like the new one. */
type AlikeIn<List, Made extends Item = Item> = (list: List) => Made[];

/** What is known of a record that the user has tried to create. Forgotten once its request has succeeded. */
interface Attempt<List> {
  /** Finds the records that are like this one. */
  alikeIn: AlikeIn<List>;
  /** The ids of those that existed right before the first try: the new one isn't among them. */
  idsBefore: unknown[];
  /** Whether the list couldn't be read then, so that any record like this one may be older. */
  isBlind: boolean;
  /** `alikeIn` of the other unfinished attempts. If one of them finds the new record, too, it may have created it. */
  otherAttempts: AlikeIn<List>[];
}

const mayBeAnothers = () =>
  new UnconfirmedError('The list doesn’t tell whose new record this is.', 'mobile.common.changeAmongOthers');

/**
 * Prevents duplicates: a record isn't created twice when a response is lost, while users can still create equal records
 * on purpose. The service that sends the record holds an instance in a field, one for each kind of record.
 *
 * It reads the list right before the first try, but doesn't insist on that. After a lost response it reads the list again: a new record like this one
 * is the user's own, and the request has succeeded. Otherwise the next try looks first, before it sends anything. If the
 * new record may just as well belong to another request of the user, it says so and claims nothing.
 */
export class SecondTries<List> {
  /** By the input of `make`, as text. */
  private readonly attempts = new Map<string, Attempt<List>>();
  /** By the id of each record that a response has returned: the input that created it. */
  private readonly inputOf = new Map<unknown, string>();

  constructor() {
    inject(AuthDataService)
      .onLogoutOrTenantCleared()
      .subscribe(() => {
        this.attempts.clear();
        this.inputOf.clear();
      });
  }

  /**
   * Emits the response, or the record that this or an earlier try has created although its response was lost.
   *
   * @param input everything that the request depends on, also whose record it is: a repeated input is another try
   * @param alikeIn finds the records that are like the new one. It compares all that the list tells.
   * @param list$ requests the list that will contain the new record
   */
  make<Answer, Made extends Item>(
    input: object,
    send$: Observable<Answer>,
    alikeIn: AlikeIn<List, Made>,
    list$: Observable<List>,
  ): Observable<Answer | Made> {
    const key = contentsOf(input);
    return defer(() => {
      const isRetry = this.attempts.has(key);
      const madeBefore$ = isRetry ? this.look(key, alikeIn, list$) : this.start(key, alikeIn, list$);
      return madeBefore$.pipe(
        switchMap((made): Observable<Answer | Made> => {
          if (made) return of(made);
          return send$.pipe(
            tap(answer => this.inputOf.set((answer as Partial<Item> | null)?.id, key)),
            catchError((error: unknown) => {
              if (isRetry && isNotSent(error)) throw error;
              if (isRetry || !(isRefusal(error) || isNotSent(error))) return this.lookAfter(error, key, alikeIn, list$);
              this.attempts.delete(key);
              throw error;
            }),
          );
        }),
        // If the user sends the same again from now on, they mean it.
        tap(() => this.attempts.delete(key)),
      );
    });
  }

  /**
   * The record that an earlier try with this input has created, for a form that then continues with its next step.
   */
  madeBefore<Made extends Item>(
    input: object,
    alikeIn: AlikeIn<List, Made>,
    list$: Observable<List>,
  ): Observable<Made | undefined> {
    const key = contentsOf(input);
    return defer(() => (this.attempts.has(key) ? this.look(key, alikeIn, list$) : of(undefined)));
  }

  /** Remembers what is there before the first try. */
  private start(key: string, alikeIn: AlikeIn<List>, list$: Observable<List>): Observable<undefined> {
    return readForWrite(list$, LONGEST_LOOK).pipe(
      map(list => alikeIn(list).map(({ id }) => id)),
      catchError((error: unknown) => {
        if (isNotSent(error)) throw error;
        return of(null);
      }),
      map(idsBefore => {
        const others = [...this.attempts.values()];
        for (const { otherAttempts } of others) otherAttempts.push(alikeIn);
        const otherAttempts = others.map(other => other.alikeIn);
        this.attempts.set(key, { alikeIn, idsBefore: idsBefore ?? [], isBlind: !idsBefore, otherAttempts });
        return undefined;
      }),
    );
  }

  private look<Made extends Item>(
    key: string,
    alikeIn: AlikeIn<List, Made>,
    list$: Observable<List>,
  ): Observable<Made | undefined> {
    return readForWrite(list$).pipe(
      map(list => {
        const attempt = this.attempts.get(key)!;
        const made = alikeIn(list).filter(
          ({ id }) => !attempt.idsBefore.includes(id) && (this.inputOf.get(id) ?? key) === key,
        );
        const isMade = ({ id }: Item) => made.some(one => one.id === id);
        const mayBeOld = attempt.isBlind && made.length > 0;
        attempt.isBlind = false;
        if (!mayBeOld && !attempt.otherAttempts.some(othersIn => othersIn(list).some(isMade))) return made.at(0);
        // The user is told now. If they then send it again, they mean it.
        attempt.idsBefore.push(...made.map(({ id }) => id));
        throw mayBeAnothers();
      }),
    );
  }

  private lookAfter<Made extends Item>(
    error: unknown,
    key: string,
    alikeIn: AlikeIn<List, Made>,
    list$: Observable<List>,
  ): Observable<Made> {
    if (!this.attempts.has(key)) return throwError(() => error);
    return this.look(key, alikeIn, list$).pipe(
      catchError((reason: unknown) => throwError(() => (reason instanceof UnconfirmedError ? reason : error))),
      map(made => {
        if (!made) throw error;
        return made;
      }),
    );
  }
}
