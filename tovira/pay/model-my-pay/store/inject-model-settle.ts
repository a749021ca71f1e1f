import { inject } from '@angular/core';
import { Actions, ofType } from '@ngrx/effects';
import { injectSettle } from '@tovira/core/state/settle';
import { takeUntil } from 'rxjs';
import { ModelMyPayClosed, ReloadModelMyPayDetail } from './model-my-pay.actions';

/** As `injectSettle`; an answer for a model that has been given up is dropped too. */
export function injectModelSettle(): ReturnType<typeof injectSettle> {
  const settle = injectSettle();
  const givenUp$ = inject(Actions).pipe(ofType(ReloadModelMyPayDetail, ModelMyPayClosed));
  return (request, success, failure) => settle(request, success, failure).pipe(takeUntil(givenUp$));
}
