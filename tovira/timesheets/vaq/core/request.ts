import { inject } from '@angular/core';
import { LoggerService } from '@frame/contracts';
import type { Action } from '@ngrx/store';
import { injectSettle } from '@tovira/core/state/settle';
import type { Observable } from 'rxjs';

export type FailureAction = (payload: { error: unknown }) => Action;

/** For effects: turns a request into its success action, or logs its failure and turns it into that. */
export function injectRequest() {
  const settle = injectSettle();
  const logger = inject(LoggerService);
  return <T>(request: Observable<T>, success: (answer: T) => Action, failure: FailureAction, logText: string) =>
    settle(request, success, error => {
      logger.info(logText, { error });
      return failure({ error });
    });
}
