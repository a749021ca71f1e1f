import { inject } from '@angular/core';
import { UnconfirmedError } from '@frame/http/explained-error';
import { isNotSent } from '@frame/http/not-sent';
import { AuthDataService } from '@session/auth/auth-data.service';
import { OpenedForms } from '@tovira/ui/forms/opened-forms';
import { catchError, defer, map, of, switchMap, tap, type Observable } from 'rxjs';
import { contentsOf } from './contents-of';
import { FindableChange, findable, isRefusal, readForWrite } from './record-writes';

/** How long a new record waits for the list in which a retry would look for it. In milliseconds. */
const LONGEST_LOOK = 5000;

interface Item {
  id: unknown;
}

/** Finds the records in a list that are like the new one. */
type AlikeIn<List, Made extends Item = Item> = (list: List) => Made[];

/** A record that the user has tried to create, until one of its requests succeeds. */
interface Attempt<List> {
  alikeIn: AlikeIn<List>;
  /** The ids of like records that are older. Null if the list couldn't be read before the first try. */
  olderIds: unknown[] | null;
  /** The user's other attempts at that time: a new record that is like theirs, too, may be one of them. */
  others: Attempt<List>[];
  /** The count of opened forms when it was last sent. */
  form: number;
}

/**
 * Prevents duplicates: a record isn't created twice when a response is lost, while users can still create equal records
 * on purpose. The service that sends the record holds an instance in a field, one for each kind of record.
 *
 * It reads the list before the first try, if it can. After a lost response it reads the list again: a new record like
 * this one is the user's own, and the request has succeeded. Otherwise the next try looks first, before it sends
 * anything. Users are told to check if the new record may just as well come from another of their requests, or if they
 * enter the same in another form: they may have seen the new record, and want a second one.
 */
export class SecondTries<List> {
  /** By the input of `make`, as text. */
  private readonly attempts = new Map<string, Attempt<List>>();
  /** By the id of each record that a response has returned: the input that created it. */
  private readonly inputOf = new Map<unknown, string>();
  private readonly forms = inject(OpenedForms);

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
  ): FindableChange<Answer | Made> {
    const key = contentsOf(input);
    const { request$, looks, done } = findable(send$, () => this.findMade(key, alikeIn, list$));
    const sendOnce$ = defer(() => {
      const earlier = this.attempts.get(key);
      const madeBefore$ = earlier
        ? this.findMade(key, alikeIn, list$, earlier.form !== this.forms.count).pipe(
            tap(() => (earlier.form = this.forms.count)),
          )
        : this.startAttempt(key, alikeIn, list$);
      const answer$ = request$.pipe(
        tap(answer => this.inputOf.set((answer as Partial<Item> | null)?.id, key)),
        catchError((error: unknown) => {
          // A retry may be refused because the first try has created the record.
          if (!earlier && (isNotSent(error) || isRefusal(error))) this.attempts.delete(key);
          throw error;
        }),
      );
      return madeBefore$.pipe(switchMap(([made]): Observable<Answer | Made> => (made ? of(made) : answer$)));
    });
    return new FindableChange(sendOnce$, looks, () => {
      done();
      // If the user sends the same again from now on, they mean it.
      this.attempts.delete(key);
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
    return defer(() => this.findMade(contentsOf(input), alikeIn, list$)).pipe(map(([made]) => made));
  }

  private startAttempt(key: string, alikeIn: AlikeIn<List>, list$: Observable<List>): Observable<never[]> {
    return readForWrite(list$, LONGEST_LOOK).pipe(
      map(list => alikeIn(list).map(({ id }) => id)),
      catchError((error: unknown) => {
        if (isNotSent(error)) throw error;
        return of(null);
      }),
      map(olderIds => {
        const others = [...this.attempts.values()];
        const attempt: Attempt<List> = { alikeIn, olderIds, others, form: this.forms.count };
        for (const other of attempt.others) other.others.push(attempt);
        this.attempts.set(key, attempt);
        return [];
      }),
    );
  }

  /** The record that the attempt has created, in a list that is empty if there is none. Fails if the user must check. */
  private findMade<Made extends Item>(
    key: string,
    alikeIn: AlikeIn<List, Made>,
    list$: Observable<List>,
    isOtherForm = false,
  ): Observable<Made[]> {
    const attempt = this.attempts.get(key);
    if (!attempt) return of([]);
    return readForWrite(list$).pipe(
      map(list => {
        const { olderIds, others } = attempt;
        const isFromOtherInput = (id: unknown) => this.inputOf.has(id) && this.inputOf.get(id) !== key;
        const found = alikeIn(list).filter(({ id }) => !olderIds?.includes(id) && !isFromOtherInput(id));
        const foundIds = found.map(({ id }) => id);
        const isLikeOthers = others.some(other => other.alikeIn(list).some(({ id }) => foundIds.includes(id)));
        const isAmbiguous = found.length > 0 && (!olderIds || isLikeOthers || isOtherForm);
        // If it is ambiguous, the user is told now. If they then send it again, they mean it.
        attempt.olderIds = [...(olderIds ?? []), ...(isAmbiguous ? foundIds : [])];
        if (!isAmbiguous) return found;
        throw new UnconfirmedError(
          'The list doesn’t tell whose new record this is.',
          'mobile.common.changeAmongOthers',
        );
      }),
    );
  }
}
