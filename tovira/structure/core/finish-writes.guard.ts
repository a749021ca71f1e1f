import { inject } from '@angular/core';
import { AuthActions } from '@frame/contracts';
import { Actions, ofType } from '@ngrx/effects';
import { debounceTime, defaultIfEmpty, filter, map, of, switchMap, take, takeUntil } from 'rxjs';
import { BsPaTenantService } from './facades/tenant.service';

/**
 * For `canDeactivate` of the home page, which activates both sides one after the other: leaving waits until the second one
 * has ended. If one fails, the page stays open, so that the user sees the error.
 */
export function finishActivation() {
  const steps$ = inject(BsPaTenantService).getActivationSteps$();
  const isRunning$ = steps$.pipe(map(steps => steps.some(({ loading }) => loading)));
  const succeeded$ = steps$.pipe(
    // The page activates the second side when the first has succeeded.
    debounceTime(0),
    filter(steps => !steps.some(({ loading }) => loading)),
    map(steps => !steps.some(({ error }) => error)),
    take(1),
    takeUntil(inject(Actions).pipe(ofType(AuthActions.Logout))),
    defaultIfEmpty(true),
  );
  return isRunning$.pipe(
    take(1),
    switchMap(isRunning => (isRunning ? succeeded$ : of(true))),
  );
}
