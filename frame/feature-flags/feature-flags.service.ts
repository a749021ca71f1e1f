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
import { featureFlagsFeature } from './feature-flags.reducer';

type FlagsToCheck = FeatureFlagId | readonly FeatureFlagId[];

const asList = (flags: FlagsToCheck) => (typeof flags === 'string' ? [flags] : flags);
const sameIds = (a: readonly FeatureFlagId[], b: readonly FeatureFlagId[]) => a.join() === b.join();

/** Whether features are on. Every answer is a stream that follows the flags and gives a result only when it changes. */
@Injectable({ providedIn: 'root' })
export class FeatureFlagsService {
  private readonly logger = inject(LoggerService);
  private readonly flagSource = inject(FeatureFlagsDataService);
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly api = inject(FeatureFlagsApiService);

  /** True when every listed flag is on, and so for an empty list. */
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

  /** True when at least one listed flag is on, and so never for an empty list. */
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

  /** Whether some flag is on whose id contains the text. Waits until flags are known. */
  hasAnyContaining(text: string): Observable<boolean> {
    return this.knownValues().pipe(
      map(values => Object.entries(values).some(([id, value]) => value === true && id.includes(text))),
      distinctUntilChanged(),
    );
  }

  /** The listed flags that are on, in the order given. Waits until flags are known. */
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

  /** Waits for the flag's answer, which `loadEmployeeFeatureFlags` asks for. */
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

  /** Marks the load at once; the request goes out when the stream is subscribed. */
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

  /** Asks for what the flags say about one employee; `employeeId` is the complete id. */
  loadEmployeeFeatureFlags(employeeId: string, featureFlags: readonly FeatureFlagId[]): void {
    this.store.dispatch(Flags.LoadEmployeeFeatureFlags({ employeeId, featureFlags }));
  }

  clearEmployeeFeatureFlags(): void {
    this.store.dispatch(Flags.ClearEmployeeFeatureFlags());
  }

  clearFeatureFlags(): void {
    this.store.dispatch(Flags.ClearFeatureFlags());
  }

  setFeatureFlags(flags: FeatureFlag[]): void {
    this.logger.debug(`FeatureFlagsService setFeatureFlags() called to set ${JSON.stringify(flags)}`);
    this.store.dispatch(Flags.SetFeatureFlags(flags));
  }

  setFeatureFlagValues(values: FeatureFlagValues): void {
    this.logger.debug(`FeatureFlagsService setFeatureFlagValues() called to set ${JSON.stringify(values)}`);
    this.store.dispatch(Flags.SetFeatureFlagValues(values));
  }

  onAnyFeatureFlagsLoaded() {
    return this.actions.pipe(ofType(Flags.LoadPreLoginFeatureFlagsSuccess, Flags.LoadPostLoginFeatureFlagsSuccess));
  }

  onPostLoginFeatureFlagsLoadFailure() {
    return this.actions.pipe(ofType(Flags.LoadPostLoginFeatureFlagsFailure));
  }

  /** Gives a value once: when it is known what the user may do, or when nobody can tell. */
  whenLoaded(): Observable<unknown> {
    const loaded$ = combineLatest([this.flagSource.getFeatureFlagValues$(), this.getFeatureFlagsIsLoading()]).pipe(
      filter(([values, isLoading]) => values !== null && !isLoading),
    );
    return merge(loaded$, this.onPostLoginFeatureFlagsLoadFailure()).pipe(take(1));
  }

  getFeatureFlagPreloginError(): Observable<boolean> {
    return this.store.select(featureFlagsFeature.selectPreloginError);
  }

  getFeatureFlagPreloginLoaded(): Observable<boolean> {
    return this.store.select(featureFlagsFeature.selectPreloginLoaded);
  }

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
