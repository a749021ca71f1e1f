import { Injectable, computed, inject, signal, untracked, type Signal } from '@angular/core';
import { AuthActions, answerIn, isOutcomeOf, onToastAbout, shareOutcome, toastAbout } from '@frame/contracts';
import { CancelledError, NotSentError } from '@frame/http/not-sent';
import { Writes } from '@frame/http/writes';
import { injectRememberPage } from '@frame/navigation/inject-page';
import { Actions, ofType } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import {
  EMPTY,
  Subject,
  defer,
  endWith,
  finalize,
  from,
  ignoreElements,
  map,
  merge,
  mergeMap,
  startWith,
  switchMap,
  tap,
  throwError,
  type Observable,
  type ObservableInput,
  type OperatorFunction,
} from 'rxjs';
import { contentsOf } from '../http/contents-of';

/** Wraps a request that must not be sent if a change that it was waiting for has failed. */
type IfSaved = <Answer>(request: Observable<Answer>) => Observable<Answer>;

/** Sends a write and emits its outcome, then other actions, such as those that reload the data. */
type Send<Write> = (write: Write, ifSaved: IfSaved) => ObservableInput<Action>;

/** A write that is being sent, or waits for its turn. */
interface Turn {
  /** Of an effect. */
  write?: Action;
  /** What it changes. */
  records: readonly unknown[];
  isAnswered: boolean;
  hasFailed: boolean;
  ended$: Subject<never>;
}

const earlierChangeFailed = () =>
  new NotSentError('A change that this one was waiting for has failed.', 'mobile.common.earlierChangeFailed');

/** The writes of the whole app, in the order in which the user made them. Those of one record wait for each other. */
@Injectable({ providedIn: 'root' })
export class WriteQueue {
  private readonly writes = inject(Writes);
  private readonly turns = signal<readonly Turn[]>([]);

  constructor() {
    // This comes before the effects unsubscribe, so what still waits isn't sent with the next user's token.
    inject(Actions)
      .pipe(ofType(AuthActions.Logout))
      .subscribe(() => this.turns.set([]));
  }

  areChanging(records: readonly unknown[]): boolean {
    return this.turns().some(turn => turn.records.some(record => records.includes(record)));
  }

  /**
   * For services: sends a request as soon as the earlier writes of the same record have ended. Effects use
   * `injectWriteQueue`.
   */
  inTurn<Answer>(record: string, request$: Observable<Answer>): Observable<Answer> {
    return defer(() => {
      const turn = this.newTurn([record]);
      return this.wait(turn, this.before(turn), request$, () =>
        throwError(() => new CancelledError('The user has signed out.')),
      ).pipe(tap({ error: () => (turn.hasFailed = true) }));
    });
  }

  /** Sends an effect's write in the same way, unless it repeats the one before. */
  take<Write extends Action>(write: Write, records: readonly unknown[], send: Send<Write>): Observable<Action> {
    return defer(() => {
      const turn = { ...this.newTurn(records), write };
      const earlier = this.before(turn);
      const newest = earlier.at(-1);
      if (newest?.write && !newest.isAnswered && contentsOf(newest.write) === contentsOf(write)) {
        shareOutcome(newest.write, write);
        return EMPTY;
      }
      // After a lost response, the same write is sent again.
      const isFailedChange = ({ hasFailed, write: other }: Turn) =>
        hasFailed && !(other && contentsOf(other) === contentsOf(write));
      const ifSaved: IfSaved = request =>
        defer(() => (earlier.some(isFailedChange) ? throwError(earlierChangeFailed) : request));
      const outcome$ = defer(() => from(send(write, ifSaved)));
      return this.wait(turn, earlier, outcome$, () => EMPTY).pipe(
        tap(action => {
          if (!isOutcomeOf(write, action)) return;
          turn.isAnswered = true;
          turn.hasFailed = 'error' in answerIn(action);
        }),
        map(action => toastAbout(write, action)),
      );
    });
  }

  private newTurn(records: readonly unknown[]): Turn {
    return { records, isAnswered: false, hasFailed: false, ended$: new Subject() };
  }

  private before({ records }: Turn): Turn[] {
    return untracked(this.turns).filter(turn => turn.records.some(record => records.includes(record)));
  }

  private wait<Value>(
    turn: Turn,
    earlier: Turn[],
    request$: Observable<Value>,
    whenSignedOut: () => Observable<never>,
  ): Observable<Value> {
    const end = this.writes.begin();
    this.turns.update(turns => [...turns, turn]);
    return merge(...earlier.map(({ ended$ }) => ended$)).pipe(
      ignoreElements(),
      endWith(null),
      switchMap(() => (untracked(this.turns).includes(turn) ? request$ : whenSignedOut())),
      finalize(() => {
        this.turns.update(turns => turns.filter(other => other !== turn));
        turn.ended$.complete();
        end();
      }),
    );
  }
}

/**
 * For effects that change something on a server: sends the writes one after another and loses none. A write is dropped
 * only if it repeats the one before it, which hasn't been answered yet. Both then have the same outcome.
 *
 *     private readonly queueWrites = injectWriteQueue();
 *     // ...
 *     ofType(SaveNote), this.queueWrites(write => this.settle(...), ({ payload }) => `contact ${payload.id}`)
 *
 * Two writes are the same if their actions have the same contents, so these must name everything that the request
 * depends on, such as the week.
 *
 * `recordOf` names what a write changes, or a list of names. All writes of a record wait for each other, whichever effect
 * or service sends them, and those of different records don't. Without it, the writes of this operator wait for each
 * other.
 *
 * A request that passes a record on, such as an approval, must not be sent if a change that it was waiting for has
 * failed. Wrap it in `ifSaved`, which then fails instead:
 *
 *     this.queueWrites((write, ifSaved) => this.settle(ifSaved(this.timesheets.submit(write.payload)), ...), timesheetOf)
 *
 * If the user has left the form when `send` emits a toast, the toast's header is the form's title. For writes without a
 * form, `titleOf` returns what the page shows, such as a name and a week. It becomes the header if the page shows something
 * else by then.
 */
export function injectWriteQueue() {
  const queue = inject(WriteQueue);
  const rememberPage = injectRememberPage();
  const signedOut$ = inject(Actions).pipe(ofType(AuthActions.Logout));
  return <Write extends Action>(
    send: Send<Write>,
    recordOf?: (write: Write) => unknown,
    titleOf?: (write: Write) => string,
  ): OperatorFunction<Write, Action> => {
    const ownQueue = {};
    const rememberTitle = (write: Write) => {
      const [title, isPageShown] = [titleOf?.(write), rememberPage()];
      onToastAbout(write, () => (isPageShown() && titleOf?.(write) === title ? undefined : title));
    };
    return writes =>
      signedOut$.pipe(
        startWith(null),
        switchMap(() =>
          writes.pipe(
            tap(rememberTitle),
            mergeMap(write => queue.take(write, [recordOf?.(write) ?? ownQueue].flat(), send)),
          ),
        ),
      );
  };
}

/**
 * Whether a record is being changed, by any write that names it. Disable the buttons that send on what is on the screen
 * until then.
 */
export function injectIsChanging(recordOf: () => unknown): Signal<boolean> {
  const queue = inject(WriteQueue);
  return computed(() => queue.areChanging([recordOf()].flat()));
}
