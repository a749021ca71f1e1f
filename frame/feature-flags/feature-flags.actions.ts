/*
 * Declares the store actions by which feature flags are requested, delivered, set and cleared.
 * Loading comes in three kinds, before sign-in, after sign-in and for one employee, each with a
 * request, a success and a failure action. The actions only carry data; the work is left to the
 * effects and reducers that listen for them.
 */
import { withPayload } from '@frame/contracts/action-payload';
import { createAction } from '@ngrx/store';
import type { FeatureFlag, FeatureFlagValues } from './feature-flag';
import type { FeatureFlagId } from './feature-flag-directory';

/** The payload has the flags that the build's settings turn on. */
export const InitFeatureFlags = createAction('[Feature Flags] Init Feature Flags', withPayload<FeatureFlagId[]>());

export const LoadPreLoginFeatureFlags = createAction('[Feature Flags] Load Pre Login Feature Flags');
export const LoadPreLoginFeatureFlagsSuccess = createAction(
  '[Feature Flags] Load Pre Login Feature Flags Success',
  withPayload<FeatureFlag[]>(),
);
/**
 * The payload is `unknown` because anything can be thrown, so narrow it before reading a message
 * from it.
 */
export const LoadPreLoginFeatureFlagsFailure = createAction(
  '[Feature Flags] Load Pre Login Feature Flags Failure',
  withPayload<unknown>(),
);

export const LoadPostLoginFeatureFlags = createAction('[Feature Flags] Load Post Login Feature Flags');
export const LoadPostLoginFeatureFlagsSuccess = createAction(
  '[Feature Flags] Load Post Login Feature Flags Success',
  withPayload<FeatureFlag[]>(),
);
export const LoadPostLoginFeatureFlagsFailure = createAction(
  '[Feature Flags] Load Post Login Feature Flags Failure',
  withPayload<unknown>(),
);

export const LoadEmployeeFeatureFlags = createAction(
  '[Feature Flags] Load Employee Feature Flags',
  withPayload<{ employeeId: string; featureFlags: readonly FeatureFlagId[] }>(),
);
/**
 * Repeats the employee's id from the request, so that answers for different employees can be told
 * apart when their loads overlap.
 */
export const LoadEmployeeFeatureFlagsSuccess = createAction(
  '[Feature Flags] Load Employee Feature Flags Success',
  withPayload<{ employeeId: string; featureFlags: FeatureFlag[] }>(),
);
export const LoadEmployeeFeatureFlagsFailure = createAction(
  '[Feature Flags] Load Employee Feature Flags Failure',
  withPayload<{
    employeeId: string;
    /**
     * The literal type `false` means that a failure can report the flags only as off.
     */
    featureFlags: { id: FeatureFlagId; employeeId: string; value: false }[];
    error: unknown;
  }>(),
);

export const ClearEmployeeFeatureFlags = createAction('[Feature Flags] Clear Employee Feature Flags');
export const ClearFeatureFlags = createAction('[Feature Flags] Clear Feature Flags');
/**
 * Takes a list whose entries may name their source, whereas `SetFeatureFlagValues` takes a plain
 * map without sources. `flagValues` turns the first form into the second: a list with flag A on
 * becomes a map from A to true.
 */
export const SetFeatureFlags = createAction('[Feature Flags] Set Feature Flags', withPayload<FeatureFlag[]>());
export const SetFeatureFlagValues = createAction(
  '[Feature Flags] Set Feature Flag Values',
  withPayload<FeatureFlagValues>(),
);
