import { Injectable, computed, inject, signal, untracked, type Signal } from '@angular/core';
import { AuthActions, answerIn, isOutcomeOf, toastAbout } from '@frame/contracts';
import { CancelledError, NotSentError } from '@frame/http/not-sent';
import { Writes } from '@frame/http/writes';
import { TranslationService } from '@frame/language';
import { injectRememberPage } from '@frame/navigation/inject-page';
import { ShellDialogService } from '@frame/ui/shell-dialog.service';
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
    const shellDialog = inject(ShellDialogService);
    const translation = inject(TranslationService);
    // This comes before the effects unsubscribe, so what still waits isn't sent with the next user's token.
    inject(Actions)
      .pipe(ofType(AuthActions.Logout))
      .subscribe(() => {
        const isAnyWaiting = this.turns().some(turn => this.before(turn)[0] !== turn);
        this.turns.set([]);
        // The phone's drawer signs users out without asking this app, so it can only tell them afterwards.
        if (isAnyWaiting && shellDialog.isNeededAfterSignOut)
          void shellDialog.ask(
            translation.instant('mobile.common.signedOutBeforeSent'),
            translation.instant('pellora.OK'),
          );
      });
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

  /** For `injectWriteQueue`: sends the write of an effect in the same way. */
  take<Write extends Action>(write: Write, records: readonly unknown[], send: Send<Write>): Observable<Action> {
    return defer(() => {
      const turn = { ...this.newTurn(records), write };
      const earlier = this.before(turn);
      // After a lost response, the same write is sent again.
      const isFailedChange = ({ hasFailed, write: other }: Turn) =>
        hasFailed && !(other && contentsOf(other) === contentsOf(write));
      const ifSaved: IfSaved = request =>
        defer(() => (earlier.some(isFailedChange) ? throwError(earlierChangeFailed) : request));
      const outcome$ = defer(() => from(send(write, ifSaved)));
      return this.wait(turn, earlier, outcome$, () => EMPTY).pipe(
        tap(action => {
          if (isOutcomeOf(write, action)) turn.hasFailed = 'error' in answerIn(action);
        }),
      );
    });
  }

  private newTurn(records: readonly unknown[]): Turn {
    return { records, hasFailed: false, ended$: new Subject() };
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
 * For effects that change something on a server: sends the writes one after another and loses none.
 *
 *     private readonly queueWrites = injectWriteQueue();
 *     // ...
 *     ofType(SaveNote), this.queueWrites(write => this.settle(...), ({ payload }) => `contact ${payload.id}`)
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
  const rememberTitle = injectRememberTitle();
  const signedOut$ = inject(Actions).pipe(ofType(AuthActions.Logout));
  return <Write extends Action>(
    send: Send<Write>,
    recordOf?: (write: Write) => unknown,
    titleOf?: (write: Write) => string,
  ): OperatorFunction<Write, Action> => {
    const ownQueue = {};
    return writes =>
      signedOut$.pipe(
        startWith(null),
        switchMap(() =>
          writes.pipe(
            mergeMap(write => {
              const headerOf = rememberTitle(() => titleOf?.(write));
              const outcome$ = queue.take(write, [recordOf?.(write) ?? ownQueue].flat(), send);
              return outcome$.pipe(map(action => toastAbout({ headerOf, ...write }, action)));
            }),
          ),
        ),
      );
  };
}

/**
 * Remembers what the page shows when the user changes something. It becomes the header of the toasts about that change if
 * the page shows something else by then. Only needed if an effect without `queueWrites` shows these toasts: then dispatch
 * `{ ...write, headerOf: this.rememberTitle(this.title) }`.
 */
export function injectRememberTitle() {
  const rememberPage = injectRememberPage();
  return (titleOf: () => string | undefined) => {
    const [title, isPageShown] = [titleOf(), rememberPage()];
    return () => (isPageShown() && titleOf() === title ? undefined : title);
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
