import { inject } from '@angular/core';
import { injectLoadOn } from '@frame/state/settle';
import { Actions, ofType } from '@ngrx/effects';
import { switchMap, takeUntil } from 'rxjs';
import { ModelMyPayClosed, ReloadModelMyPayDetail } from './model-my-pay.actions';

/** Like `injectLoadOn`, but also ignores responses that come after the model was closed or started over. */
export function injectModelLoadOn() {
  const givenUp$ = inject(Actions).pipe(ofType(ReloadModelMyPayDetail, ModelMyPayClosed));
  return injectLoadOn(run => switchMap(load => run(load).pipe(takeUntil(givenUp$))));
}
