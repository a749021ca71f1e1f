import { inject } from '@angular/core';
import { AuthActions } from '@frame/contracts';
import { Actions, ofType } from '@ngrx/effects';
import {
  combineLatest,
  debounceTime,
  defaultIfEmpty,
  filter,
  map,
  of,
  switchMap,
  take,
  takeUntil,
  type Observable,
} from 'rxjs';
import { BsPaTenantService } from './facades/tenant.service';
import type { ReadableSlice } from './store/request-slice';
import { Requests } from './store/requests';
import * as slices from './store/requests.slice';

interface Step {
  loading?: boolean;
  error?: unknown;
}

const isRunning = (steps: Step[]) => steps.some(({ loading }) => loading);

/**
 * For `canDeactivate` of a page that saves with several requests: the browser's Back waits until the last one has
 * ended. If one fails, the page stays open, so that the user sees the error and keeps what they typed.
 */
function finish(steps$: Observable<Step[]>): Observable<boolean> {
  const succeeded$ = steps$.pipe(
    // The page sends each request when the one before has succeeded.
    debounceTime(0),
    filter(steps => !isRunning(steps)),
    map(steps => !steps.some(({ error }) => error)),
    take(1),
    takeUntil(inject(Actions).pipe(ofType(AuthActions.Logout))),
    defaultIfEmpty(true),
  );
  return steps$.pipe(
    take(1),
    switchMap(steps => (isRunning(steps) ? succeeded$ : of(true))),
  );
}

const finishing =
  (...steps: ReadableSlice<unknown>[]) =>
  () =>
    finish(combineLatest(steps.map(step => inject(Requests).state$(step))));

export const finishActivation = () => finish(inject(BsPaTenantService).getActivationSteps$());
export const finishCreatingStructure = finishing(slices.creationCheck, slices.createStructure);
export const finishSavingStructure = finishing(slices.saveStructure, slices.deleteStructurePositions);
export const finishAddingPosition = finishing(slices.createJobNode, slices.createPosition, slices.createEmployees);
export const finishEditingPosition = finishing(slices.saveEmployees, slices.savePosition);
