import { HttpErrorResponse } from '@angular/common/http';
import { inject } from '@angular/core';
import { AuthActions } from '@frame/contracts';
import { Actions, ofType } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import { catchError, map, of, takeUntil, type Observable } from 'rxjs';

/**
 * For effects: turns a request into its success or failure action. An answer that comes after the user has signed out
 * is dropped, as it would be taken for the next user's.
 */
export function injectSettle() {
  const signedOut$ = inject(Actions).pipe(ofType(AuthActions.Logout));
  return <T>(
    request: Observable<T>,
    success: (answer: T) => Action,
    failure: (error: unknown) => Action,
  ): Observable<Action> =>
    request.pipe(
      map(answer => success(answer)),
      catchError((error: unknown) => {
        // Headers are parsed at first use, which fails once the store has frozen the action that carries the error.
        if (error instanceof HttpErrorResponse) error.headers.keys();
        return of(failure(error));
      }),
      takeUntil(signedOut$),
    );
}
