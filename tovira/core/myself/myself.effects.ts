import { HttpClient } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { EMPLOYEES_PATH, LoggerService, apiBaseUrl$, isLoggedIn$ } from '@frame/contracts';
import { joinUrl, retryStrategy } from '@frame/http';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { catchError, distinctUntilChanged, exhaustMap, filter, map, of, switchMap, take } from 'rxjs';
import { defaultRetryOptions } from '../http/default-retry-options';
import { LoadMyself, LoadMyselfFail, LoadMyselfSuccess, PostLoginLoadMyself, type Myself } from './myself.feature';

@Injectable()
export class MyselfEffects {
  private readonly actions = inject(Actions);
  private readonly http = inject(HttpClient);
  private readonly logger = inject(LoggerService);
  private readonly apiBaseUrl$ = inject(apiBaseUrl$);
  private readonly isLoggedIn$ = inject(isLoggedIn$);

  readonly loadAfterSignIn$ = createEffect(() =>
    this.isLoggedIn$.pipe(
      distinctUntilChanged(),
      filter(Boolean),
      map(() => PostLoginLoadMyself()),
    ),
  );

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
            this.logger.warn('MyselfEffects: the signed-in employee could not be loaded', { error });
            return of(LoadMyselfFail(error));
          }),
        ),
      ),
    ),
  );
}
