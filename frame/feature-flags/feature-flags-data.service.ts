/*
 * Reads flag values from the store as streams, for the whole app or for one employee. Nothing here
 * requests a flag, so the streams of an employee's flag depend on other code to load it. The
 * second class has the same methods but answers "on" without touching the store.
 */
import { inject, Injectable } from '@angular/core';
import { LoggerService } from '@frame/contracts/logger';
import { createSelector, Store } from '@ngrx/store';
import { catchError, distinctUntilChanged, filter, map, of, type Observable } from 'rxjs';
import type { FeatureFlagValues, QualifiedFeatureFlag } from './feature-flag';
import { FeatureFlagDirectory, type FeatureFlagId } from './feature-flag-directory';
import { featureFlagsFeature } from './feature-flags.slice';

/**
 * Each call creates a selector with its own memory, so readers of different employees or flags
 * don't displace each other's cached result. The result is undefined while the employee or the
 * flag has no entry.
 */
const selectQualifiedFlag = (employeeId: string, id: FeatureFlagId) =>
  createSelector(featureFlagsFeature.selectEmployeeFlags, flags => flags[employeeId]?.[id]);

/** Where `FeatureFlagsService` reads its values. Provide another class to use other values than the store's. */
@Injectable({ providedIn: 'root' })
export class FeatureFlagsDataService {
  private readonly store = inject(Store);
  private readonly logger = inject(LoggerService);

  /** Null until any flag is known. */
  getFeatureFlagValues$(): Observable<FeatureFlagValues | null> {
    return this.store.select(featureFlagsFeature.selectValues);
  }

  getQualifiedFeatureFlagByEmployeeId$(
    employeeId: string,
    id: FeatureFlagId,
  ): Observable<QualifiedFeatureFlag | undefined> {
    return this.store.select(selectQualifiedFlag(employeeId, id));
  }

  /** Emits once the value is loaded. */
  getQualifiedFeatureFlagValueByEmployeeId$(employeeId: string, id: FeatureFlagId): Observable<boolean> {
    // A missing entry and one that is loading are both held back, so a subscriber may wait without
    // end if nobody loads the flag. During a reload the last emitted value stands, and an
    // unchanged value isn't emitted again.
    return this.getQualifiedFeatureFlagByEmployeeId$(employeeId, id).pipe(
      filter(flag => flag?.loading === false),
      map(flag => flag!.value),
      distinctUntilChanged(),
      catchError((error: unknown) => {
        // After an error the flag counts as off and the stream completes, so later changes in the
        // store no longer reach this subscriber.
        const flag = JSON.stringify(id);
        this.logger.warn(`FeatureFlagsService isOnForEmployee(): Error checking flags ${flag}`, { error });
        return of(false);
      }),
    );
  }
}

/** Says that every feature flag is on, without a request. @public */
@Injectable()
export class NoopFeatureFlagsDataService implements Pick<FeatureFlagsDataService, keyof FeatureFlagsDataService> {
  constructor() {
    inject(LoggerService).warn('NoopFeatureFlagsDataService - All feature flags enabled');
  }

  getFeatureFlagValues$(): Observable<FeatureFlagValues> {
    // Built from the directory's keys, so a flag added there is on here without further changes.
    return of(Object.fromEntries(Object.keys(FeatureFlagDirectory).map(id => [id, true])));
  }

  getQualifiedFeatureFlagByEmployeeId$(): Observable<QualifiedFeatureFlag> {
    return of({ loading: false, loadedOn: Date.now(), value: true });
  }

  getQualifiedFeatureFlagValueByEmployeeId$(): Observable<boolean> {
    return of(true);
  }
}
