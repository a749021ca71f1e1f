import { inject } from '@angular/core';
import { injectSettle } from '@frame/state/settle';
import { Actions, ofType } from '@ngrx/effects';
import { takeUntil } from 'rxjs';
import { ModelMyPayClosed, ReloadModelMyPayDetail } from './model-my-pay.actions';

/** Like `injectSettle`, but also ignores responses that come after the model was closed or started over. */
export function injectModelSettle(): ReturnType<typeof injectSettle> {
  const settle = injectSettle();
  const givenUp$ = inject(Actions).pipe(ofType(ReloadModelMyPayDetail, ModelMyPayClosed));
  return (request, success, failure) => settle(request, success, failure).pipe(takeUntil(givenUp$));
}
