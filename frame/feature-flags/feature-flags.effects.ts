/*
 * Sends the requests for the flags wanted before the sign-in and for single employees, and turns
 * an answer or error into an action for the reducer. NgRx effects see an action after the reducer
 * has handled it, so the employee load can read from the store which flags were just marked as
 * loading. Errors are caught inside the inner streams, so the outer ones go on listening for
 * further loads.
 */
import { inject, Injectable } from '@angular/core';
import { LoginSuccess, LumenoBiometricAuthSuccess } from '@frame/contracts/auth.actions';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import {
  buffer,
  catchError,
  debounceTime,
  filter,
  groupBy,
  map,
  mergeMap,
  of,
  switchMap,
  takeUntil,
  withLatestFrom,
} from 'rxjs';
import type { FeatureFlagId } from './feature-flag-directory';
import { FeatureFlagsApiService } from './feature-flags-api.service';
import * as Flags from './feature-flags.actions';
import { featureFlagsFeature } from './feature-flags.slice';

@Injectable()
export class FeatureFlagsEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly api = inject(FeatureFlagsApiService);

  /**
   * A second load cancels the one under way through `switchMap`, and the cancelled one reports
   * neither success nor failure.
   */
  readonly loadPreloginFeatureFlag$ = createEffect(() =>
    this.actions.pipe(
      ofType(Flags.LoadPreLoginFeatureFlags),
      switchMap(() =>
        this.api.getPreLogin().pipe(
          map(flags => Flags.LoadPreLoginFeatureFlagsSuccess(flags)),
          catchError((error: unknown) => of(Flags.LoadPreLoginFeatureFlagsFailure(error))),
          // A late response must not replace the user's flags, neither here nor in the shell's user data.
          takeUntil(
            this.actions.pipe(ofType(LoginSuccess, LumenoBiometricAuthSuccess, Flags.LoadPostLoginFeatureFlagsSuccess)),
          ),
        ),
      ),
    ),
  );

  /** Flags that pages ask for together go in one request: browsers send those to the same address one after another. */
  readonly loadEmployeeFeatureFlag$ = createEffect(() =>
    this.actions.pipe(
      ofType(Flags.LoadEmployeeFeatureFlags),
      groupBy(({ payload }) => payload.employeeId),
      mergeMap(loads$ =>
        loads$.pipe(
          buffer(loads$.pipe(debounceTime(0))),
          withLatestFrom(this.store.select(featureFlagsFeature.selectEmployeeFlags)),
          map(([loads, flags]) => {
            const ids = new Set(loads.flatMap(({ payload }) => payload.featureFlags));
            // Flags that are already loaded aren't marked as loading, nor are those of an
            // incomplete employee id, so both drop out here. If [A] and [A, B] are asked for
            // together while A is loaded, [B] remains.
            return [...ids].filter(id => flags[loads$.key]?.[id]?.loading);
          }),
          filter(ids => ids.length > 0),
          mergeMap(ids => this.loadForEmployee(loads$.key, ids)),
        ),
      ),
    ),
  );

  private loadForEmployee(employeeId: string, ids: FeatureFlagId[]) {
    return this.api.getQualifiedFeatureFlags(employeeId, ids).pipe(
      map(featureFlags => Flags.LoadEmployeeFeatureFlagsSuccess({ employeeId, featureFlags })),
      catchError((error: unknown) => {
        // The reducer needs these ids to end the loading of exactly the flags that were requested.
        const featureFlags = ids.map(id => ({ id, employeeId, value: false as const }));
        return of(Flags.LoadEmployeeFeatureFlagsFailure({ employeeId, featureFlags, error }));
      }),
      // The next user must not get a response for the last one.
      takeUntil(this.actions.pipe(ofType(Flags.ClearEmployeeFeatureFlags, Flags.ClearFeatureFlags))),
    );
  }
}
