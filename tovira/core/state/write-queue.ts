import { inject } from '@angular/core';
import { AuthActions, isOutcomeOf, shareOutcome } from '@frame/contracts';
import { Actions, ofType } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import {
  concatMap,
  filter,
  finalize,
  from,
  groupBy,
  mergeMap,
  startWith,
  switchMap,
  tap,
  type Observable,
  type ObservableInput,
  type OperatorFunction,
} from 'rxjs';
import { contentsOf } from '../http/contents-of';

/** Sends a write and emits its outcome, then other actions, such as those that reload the data. */
type Send<Write> = (write: Write) => ObservableInput<Action>;

/**
 * For effects that change something on a server: sends the writes one after another and loses none. A write is dropped
 * only if it repeats the one before it, which hasn't been answered yet. Both then have the same outcome.
 *
 *     private readonly queueWrites = injectWriteQueue();
 *     // ...
 *     ofType(SaveNote), this.queueWrites(write => this.settle(...))
 *
 * Two writes are the same if their actions have the same contents, so these must name everything that the request
 * depends on, such as the week. Writes for which `queueOf` returns different values don't wait for each other.
 */
export function injectWriteQueue() {
  const signedOut$ = inject(Actions).pipe(ofType(AuthActions.Logout));
  return <Write extends Action>(
      send: Send<Write>,
      queueOf: (write: Write) => unknown = () => null,
    ): OperatorFunction<Write, Action> =>
    writes =>
      // Writes that are still waiting at sign-out are dropped: they would be sent with the next user's token.
      signedOut$.pipe(
        startWith(null),
        switchMap(() =>
          writes.pipe(
            groupBy(queueOf),
            mergeMap(queue => sendInOrder(queue, send)),
          ),
        ),
      );
}

function sendInOrder<Write extends Action>(queue: Observable<Write>, send: Send<Write>): Observable<Action> {
  /** The newest write, until it is answered. */
  let newest: Write | null = null;
  const end = (write: Write) => {
    if (newest === write) newest = null;
  };
  return queue.pipe(
    filter(write => {
      if (newest && contentsOf(newest) === contentsOf(write)) {
        shareOutcome(newest, write);
        return false;
      }
      newest = write;
      return true;
    }),
    concatMap(write =>
      from(send(write)).pipe(
        tap(action => {
          if (isOutcomeOf(write, action)) end(write);
        }),
        finalize(() => end(write)),
      ),
    ),
  );
}
