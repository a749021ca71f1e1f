import { inject } from '@angular/core';
import { AuthActions, LoggerService, ShowToastLocalized, ToastType } from '@frame/contracts';
import { Actions, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import type { ScheduleFailure } from '@tovira/time/vaq';
import { catchError, mergeMap, of, takeUntil, type Observable } from 'rxjs';

export const toast = (translationKey: string, id: string) =>
  ShowToastLocalized({ id, translationKey, type: ToastType.Success });

type Failure = (payload: ScheduleFailure) => Action;

/** Turns the schedule effects' requests into actions. Answers that come after signing out are dropped. */
export abstract class ScheduleEffectsBase {
  protected readonly actions = inject(Actions);
  protected readonly store = inject(Store);
  protected readonly signedOut$ = this.actions.pipe(ofType(AuthActions.Logout));
  private readonly logger = inject(LoggerService);

  protected load<Answer>(
    request: Observable<Answer>,
    success: (answer: Answer) => Action,
    logText: string,
    failure: Failure,
  ) {
    return this.write(request, answer => [success(answer)], logText, failure);
  }

  /** To be joined with `mergeMap`, so that a newer write leaves the outcome of an older one alone. */
  protected write<Answer>(
    request: Observable<Answer>,
    success: (answer: Answer) => Action[],
    logText: string,
    failure: Failure,
  ): Observable<Action> {
    return request.pipe(
      mergeMap(answer => success(answer)),
      catchError((error: unknown) => {
        this.logger.info(logText, { error });
        return of(failure({ error }));
      }),
      takeUntil(this.signedOut$),
    );
  }
}
