import { inject } from '@angular/core';
import { AuthActions } from '@frame/contracts';
import { Actions, ofType } from '@ngrx/effects';
import { combineLatest, debounceTime, defaultIfEmpty, filter, map, take, takeUntil, type Observable } from 'rxjs';
import type { RequestSlice } from './store/request-slice';
import { Requests } from './store/requests';
import * as slices from './store/slices';

/**
 * For `canDeactivate` of a page whose save is a chain of requests: the browser's Back waits for the chain's end,
 * and is turned down where a step fails, so that the user sees the failure and keeps the form.
 */
const finishing =
  (...steps: RequestSlice<object, unknown>[]) =>
  (): boolean | Observable<boolean> => {
    const requests = inject(Requests);
    if (!steps.some(step => requests.now(step).loading)) return true;
    return combineLatest(steps.map(step => requests.state$(step))).pipe(
      // The page sends the next step on the answer to the one before.
      debounceTime(0),
      filter(states => !states.some(({ loading }) => loading)),
      map(states => !states.some(({ error }) => error)),
      take(1),
      takeUntil(inject(Actions).pipe(ofType(AuthActions.Logout))),
      defaultIfEmpty(true),
    );
  };

export const finishAddingPosition = finishing(slices.createJobNode, slices.createPosition, slices.createEmployees);
export const finishEditingPosition = finishing(slices.saveEmployees, slices.savePosition);
export const finishCreatingStructure = finishing(slices.creationCheck, slices.createStructure);
export const finishSavingStructure = finishing(slices.saveStructure, slices.deleteStructurePositions);
