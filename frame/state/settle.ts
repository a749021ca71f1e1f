import { HttpErrorResponse } from '@angular/common/http';
import { inject } from '@angular/core';
import { AuthActions, LoggerService } from '@frame/contracts';
import { failsIfUnusable } from './reducer-errors';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import { catchError, mergeMap, switchMap, takeUntil, type Observable, type OperatorFunction } from 'rxjs';

type OneOrMore = Action | Action[];

const listOf = (actions: OneOrMore): Action[] => (Array.isArray(actions) ? actions : [actions]);

/**
 * For effects: turns the response to a request into its success action, or the error into its failure action. Either
 * may be several actions. With a `logText`, the error is logged under it. A response that a reducer can't use counts as
 * an error. One that comes after the user has signed out is ignored, as the store may hold the next user's data by then.
 */
export function injectSettle() {
  const logger = inject(LoggerService);
  const signedOut$ = inject(Actions).pipe(ofType(AuthActions.Logout));
  return <T>(
    request: Observable<T>,
    success: (answer: T) => OneOrMore,
    failure: (error: unknown) => OneOrMore,
    logText?: string,
  ): Observable<Action> =>
    request.pipe(
      mergeMap(answer =>
        listOf(success(answer)).map(action => failsIfUnusable(action, error => listOf(failure(error)))),
      ),
      catchError((error: unknown) => {
        // Headers are parsed at first use, which fails once the store has frozen the action that carries the error.
        if (error instanceof HttpErrorResponse) error.headers.keys();
        if (logText) logger.info(logText, { error });
        return listOf(failure(error));
      }),
      takeUntil(signedOut$),
    );
}

/**
 * For effects that only load something: `loadOn(LoadNotes, request, success, failure)` sends the request for each
 * `LoadNotes`, and settles it as above.
 *
 * @param flatten what happens to a request that is still running. By default, a newer one replaces it. Use `mergeMap` if
 * each loads another record (`loadEachOn`), and `exhaustMap` if all load the same (`loadOnceOn`).
 */
export function injectLoadOn(
  flatten: <Load>(run: (load: Load) => Observable<Action>) => OperatorFunction<Load, Action> = run => switchMap(run),
) {
  const actions = inject(Actions);
  const settle = injectSettle();
  return <Load extends Action, Answer>(
    creator: Action & ((...args: never[]) => Load),
    request: (load: Load) => Observable<Answer>,
    success: (answer: Answer, load: Load) => OneOrMore,
    failure: (error: unknown, load: Load) => OneOrMore,
    logText?: string,
  ) => {
    const run = (load: Load) =>
      settle(
        request(load),
        answer => success(answer, load),
        error => failure(error, load),
        logText,
      );
    return createEffect(() => actions.pipe(ofType<Load>(creator.type), flatten(run)));
  };
}
