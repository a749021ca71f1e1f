/*
 * Loads the signed-in employee's record and reports the outcome as an action. Two effects decide
 * when to load, after a sign-in or when the network returns, and dispatch a load action; the third
 * answers these actions with the request.
 */
import { HttpClient } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { AuthActions, EMPLOYEES_PATH, LoggerService, apiBaseUrl$, isLoggedIn$ } from '@frame/contracts';
import { joinUrl, retryStrategy } from '@frame/http';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import {
  catchError,
  distinctUntilChanged,
  exhaustMap,
  filter,
  map,
  of,
  switchMap,
  take,
  takeUntil,
  withLatestFrom,
} from 'rxjs';
import { defaultRetryOptions } from '@frame/http/default-retry-options';
import { AppSetOffline } from '../state/app.actions';
import {
  LoadMyself,
  LoadMyselfFail,
  LoadMyselfSuccess,
  PostLoginLoadMyself,
  myselfFeature,
  type Myself,
} from './myself.feature';

@Injectable()
export class MyselfEffects {
  private readonly actions = inject(Actions);
  private readonly http = inject(HttpClient);
  private readonly logger = inject(LoggerService);
  private readonly apiBaseUrl$ = inject(apiBaseUrl$);
  private readonly isLoggedIn$ = inject(isLoggedIn$);
  private readonly employee$ = inject(Store).select(myselfFeature.selectEmployee);

  /**
   * Repeated values of the same login state are dropped, so one sign-in causes one load, and
   * signing in again after a sign-out causes another.
   */
  readonly loadAfterSignIn$ = createEffect(() =>
    this.isLoggedIn$.pipe(
      distinctUntilChanged(),
      filter(Boolean),
      map(() => PostLoginLoadMyself()),
    ),
  );

  /** Whoever has started the app without a network is known from then on. */
  readonly loadWhenOnline$ = createEffect(() =>
    this.actions.pipe(
      ofType(AppSetOffline),
      withLatestFrom(this.isLoggedIn$, this.employee$),
      filter(([{ payload }, isLoggedIn, employee]) => !payload.isOffline && isLoggedIn && !employee),
      map(() => LoadMyself()),
    ),
  );

  /**
   * `exhaustMap` ignores further load actions while one is running, so both triggers together
   * cause a single request. A load waits for the first base URL that isn't empty. Logging out ends
   * it at any stage, including retries, which also frees `exhaustMap` for the next user.
   */
  readonly load$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadMyself, PostLoginLoadMyself),
      exhaustMap(() =>
        this.apiBaseUrl$.pipe(
          filter(Boolean),
          take(1),
          switchMap(gateway =>
            this.http
              .get<Myself | null>(joinUrl(gateway, EMPLOYEES_PATH, 'myself/profile'))
              .pipe(retryStrategy(defaultRetryOptions)),
          ),
          map(employee => (employee ? LoadMyselfSuccess(employee) : LoadMyselfFail('The gateway gave no record.'))),
          catchError((error: unknown) => {
            // Caught inside the inner stream: an error that reached the outer one would end it,
            // and later load actions would go unanswered.
            this.logger.warn('MyselfEffects: the signed-in employee could not be loaded', { error });
            return of(LoadMyselfFail(error));
          }),
          // It would be taken for the next user's.
          takeUntil(this.actions.pipe(ofType(AuthActions.Logout))),
        ),
      ),
    ),
  );
}
