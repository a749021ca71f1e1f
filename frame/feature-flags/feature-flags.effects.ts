import { inject, Injectable } from '@angular/core';
import { LoginSuccess, LumenoBiometricAuthSuccess } from '@frame/contracts/auth.actions';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { catchError, filter, map, mergeMap, of, switchMap, takeUntil, withLatestFrom } from 'rxjs';
import { isValidEmployeeId } from './feature-flag';
import { FeatureFlagsApiService } from './feature-flags-api.service';
import * as Flags from './feature-flags.actions';
import { featureFlagsFeature } from './feature-flags.slice';

@Injectable()
export class FeatureFlagsEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly api = inject(FeatureFlagsApiService);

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

  readonly loadEmployeeFeatureFlag$ = createEffect(() =>
    this.actions.pipe(
      ofType(Flags.LoadEmployeeFeatureFlags),
      filter(({ payload }) => !!payload.employeeId && !!payload.featureFlags),
      withLatestFrom(this.store.select(featureFlagsFeature.selectEmployeeFlags)),
      map(([{ payload }, held]) => ({
        employeeId: payload.employeeId,
        ids: payload.featureFlags.filter(id => !held[payload.employeeId]?.[id]?.loadedOn),
      })),
      filter(({ employeeId, ids }) => isValidEmployeeId(employeeId) && ids.length > 0),
      mergeMap(({ employeeId, ids }) =>
        this.api.getQualifiedFeatureFlags(employeeId, ids).pipe(
          map(featureFlags => Flags.LoadEmployeeFeatureFlagsSuccess({ employeeId, featureFlags })),
          catchError((error: unknown) => {
            const featureFlags = ids.map(id => ({ id, employeeId, value: false as const }));
            return of(Flags.LoadEmployeeFeatureFlagsFailure({ employeeId, featureFlags, error }));
          }),
          // The next user must not get a response for the last one.
          takeUntil(this.actions.pipe(ofType(Flags.ClearEmployeeFeatureFlags, Flags.ClearFeatureFlags))),
        ),
      ),
    ),
  );
}
