import { inject, Injectable } from '@angular/core';
import { LoggerService } from '@frame/contracts/logger';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import {
  catchError,
  combineLatest,
  defer,
  distinctUntilChanged,
  filter,
  map,
  merge,
  of,
  take,
  tap,
  throwError,
  type Observable,
} from 'rxjs';
import type { FeatureFlag, FeatureFlagValues } from './feature-flag';
import type { FeatureFlagId } from './feature-flag-directory';
import { FeatureFlagsApiService } from './feature-flags-api.service';
import { FeatureFlagsDataService } from './feature-flags-data.service';
import * as Flags from './feature-flags.actions';
import { featureFlagsFeature } from './feature-flags.slice';

type FlagsToCheck = FeatureFlagId | readonly FeatureFlagId[];

const asList = (flags: FlagsToCheck) => (typeof flags === 'string' ? [flags] : flags);
const sameIds = (a: readonly FeatureFlagId[], b: readonly FeatureFlagId[]) => a.join() === b.join();

/** Whether features are on. The streams emit again when their result has changed. */
@Injectable({ providedIn: 'root' })
export class FeatureFlagsService {
  private readonly logger = inject(LoggerService);
  private readonly flagSource = inject(FeatureFlagsDataService);
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly api = inject(FeatureFlagsApiService);

  /** True if all listed flags are on, also for an empty list. */
  isOn(flags?: FlagsToCheck | ''): Observable<boolean> {
    if (!flags) {
      this.logger.debug('FeatureFlagsService isOn() called without any flags input');
      return of(false);
    }
    const ids = asList(flags);
    return this.flagSource.getFeatureFlagValues$().pipe(
      map(values => {
        const failing = ids.filter(id => !values?.[id]);
        if (failing.length) {
          this.logger.debug(`FeatureFlagsService isOn() failed feature flag check for ${JSON.stringify(failing)}`);
        }
        return failing.length === 0;
      }),
      this.falseOnError('isOn', ids),
      distinctUntilChanged(),
    );
  }

  /** True if at least one listed flag is on, so never for an empty list. */
  hasAny(flags?: FlagsToCheck | ''): Observable<boolean> {
    if (!flags) {
      this.logger.debug('FeatureFlagsService hasAny() called without any flags input');
      return of(false);
    }
    const ids = asList(flags);
    return this.flagSource.getFeatureFlagValues$().pipe(
      map(values => ids.some(id => values?.[id] === true)),
      tap(any => {
        if (!any) this.logger.debug(`FeatureFlagsService hasAny() failed check for ${JSON.stringify(ids)}`);
      }),
      this.falseOnError('hasAny', ids),
      distinctUntilChanged(),
    );
  }

  /** Whether a flag is on whose id contains the text. Waits until flags are loaded. */
  hasAnyContaining(text: string): Observable<boolean> {
    return this.knownValues().pipe(
      map(values => Object.entries(values).some(([id, value]) => value === true && id.includes(text))),
      distinctUntilChanged(),
    );
  }

  /** Which of the listed flags are on, in the same order. Waits until flags are loaded. */
  getEnabledFlags(ids?: readonly FeatureFlagId[]): Observable<readonly FeatureFlagId[]> {
    if (!ids?.length) {
      this.logger.debug('FeatureFlagsService getEnabledFlags() called without any flags input');
      return of([]);
    }
    return this.knownValues().pipe(
      map(values => ids.filter(id => values[id] === true)),
      tap(enabled => {
        if (enabled.length) return;
        this.logger.debug(`FeatureFlagsService getEnabledFlags() failed check for ${JSON.stringify(ids)}`);
      }),
      catchError((error: unknown) => {
        this.warnOfError('getEnabledFlags', ids, error);
        return of([]);
      }),
      distinctUntilChanged(sameIds),
    );
  }

  /** Emits once `loadEmployeeFeatureFlags` has loaded the flag. */
  isOnForEmployee(id: FeatureFlagId, employeeId: string): Observable<boolean> {
    return this.flagSource.getQualifiedFeatureFlagValueByEmployeeId$(employeeId, id);
  }

  getIsQualifiedFeatureFlagByEmployeeIdLoaded(id: FeatureFlagId, employeeId: string): Observable<boolean> {
    return this.flagSource.getQualifiedFeatureFlagByEmployeeId$(employeeId, id).pipe(
      map(flag => (flag?.loadedOn ?? 0) > 0),
      distinctUntilChanged(),
    );
  }

  loadPreLoginFeatureFlags(): void {
    this.store.dispatch(Flags.LoadPreLoginFeatureFlags());
  }

  /** Tells the store of the load at once. The request is sent on subscription. */
  loadPostLoginFeatureFlags(): Observable<void> {
    this.store.dispatch(Flags.LoadPostLoginFeatureFlags());
    return defer(() => this.api.get()).pipe(
      map(flags => this.store.dispatch(Flags.LoadPostLoginFeatureFlagsSuccess(flags))),
      map(() => undefined),
      catchError((error: unknown) => {
        this.store.dispatch(Flags.LoadPostLoginFeatureFlagsFailure(error));
        return throwError(() => error);
      }),
    );
  }

  /** Loads the flags for one employee. `employeeId` is the complete id, "<employee>|<company>". */
  loadEmployeeFeatureFlags(employeeId: string, featureFlags: readonly FeatureFlagId[]): void {
    this.store.dispatch(Flags.LoadEmployeeFeatureFlags({ employeeId, featureFlags }));
  }

  clearEmployeeFeatureFlags(): void {
    this.store.dispatch(Flags.ClearEmployeeFeatureFlags());
  }

  /** Forgets all feature flags. @public */
  clearFeatureFlags(): void {
    this.store.dispatch(Flags.ClearFeatureFlags());
  }

  /** Replaces the flags by these. @public */
  setFeatureFlags(flags: FeatureFlag[]): void {
    this.logger.debug(`FeatureFlagsService setFeatureFlags() called to set ${JSON.stringify(flags)}`);
    this.store.dispatch(Flags.SetFeatureFlags(flags));
  }

  /** Replaces the flags by these values. @public */
  setFeatureFlagValues(values: FeatureFlagValues): void {
    this.logger.debug(`FeatureFlagsService setFeatureFlagValues() called to set ${JSON.stringify(values)}`);
    this.store.dispatch(Flags.SetFeatureFlagValues(values));
  }

  /** Emits whenever feature flags have loaded. @public */
  onAnyFeatureFlagsLoaded() {
    return this.actions.pipe(ofType(Flags.LoadPreLoginFeatureFlagsSuccess, Flags.LoadPostLoginFeatureFlagsSuccess));
  }

  onPostLoginFeatureFlagsLoadFailure() {
    return this.actions.pipe(ofType(Flags.LoadPostLoginFeatureFlagsFailure));
  }

  /** Emits once, when the user's flags have been loaded or could not be loaded. */
  whenLoaded(): Observable<unknown> {
    const loaded$ = combineLatest([this.flagSource.getFeatureFlagValues$(), this.getFeatureFlagsIsLoading()]).pipe(
      filter(([values, isLoading]) => values !== null && !isLoading),
    );
    return merge(loaded$, this.onPostLoginFeatureFlagsLoadFailure()).pipe(take(1));
  }

  /** Whether loading the flags of before the sign-in has failed. @public */
  getFeatureFlagPreloginError(): Observable<boolean> {
    return this.store.select(featureFlagsFeature.selectPreloginError);
  }

  /** Whether the flags of before the sign-in have loaded. @public */
  getFeatureFlagPreloginLoaded(): Observable<boolean> {
    return this.store.select(featureFlagsFeature.selectPreloginLoaded);
  }

  /** Whether the user's own flags have loaded. @public */
  getFeatureFlagPostloginLoaded(): Observable<boolean> {
    return this.store.select(featureFlagsFeature.selectPostloginLoaded);
  }

  getFeatureFlagsIsLoading(): Observable<boolean> {
    return this.store.select(featureFlagsFeature.selectIsLoading);
  }

  private knownValues() {
    return this.flagSource
      .getFeatureFlagValues$()
      .pipe(filter((values): values is FeatureFlagValues => values !== null && values !== undefined));
  }

  private falseOnError(query: string, ids: readonly FeatureFlagId[]) {
    return catchError<boolean, Observable<boolean>>((error: unknown) => {
      this.warnOfError(query, ids, error);
      return of(false);
    });
  }

  private warnOfError(query: string, ids: readonly FeatureFlagId[], error: unknown) {
    this.logger.warn(`FeatureFlagsService ${query}(): Error checking flags ${JSON.stringify(ids)}`, { error });
  }
}
