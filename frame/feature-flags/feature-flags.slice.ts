/*
 * Holds the values of the user's flags, the progress of their loading and, apart from them, the
 * flags of single employees. A load before or after the sign-in replaces all values, whereas
 * employee flags are merged one by one into what is held for that employee. The marks set here
 * when an employee load starts decide what the effects request, so both must change together.
 */
import { createFeature, createReducer, on } from '@ngrx/store';
import {
  flagValues,
  isValidEmployeeId,
  type FeatureFlagValues,
  type QualifiedFeatureFlag,
  type QualifiedFeatureFlags,
} from './feature-flag';
import type { FeatureFlagId } from './feature-flag-directory';
import * as Flags from './feature-flags.actions';

interface FeatureFlagsState {
  /** Null until any flag is known. */
  values: FeatureFlagValues | null;
  /**
   * Time of the last successful load in milliseconds. Values that are set directly leave it
   * unchanged.
   */
  loadedOn: number | null;
  /**
   * Concerns the load after the sign-in. The one before it doesn't touch this mark.
   */
  isLoading: boolean;
  preloginLoaded: boolean;
  preloginError: boolean;
  postloginLoaded: boolean;
  /**
   * The key is the complete employee id, then the id of the flag.
   */
  employeeFlags: Record<string, QualifiedFeatureFlags>;
}

const initialState: FeatureFlagsState = {
  values: null,
  loadedOn: null,
  isLoading: false,
  preloginLoaded: false,
  preloginError: false,
  postloginLoaded: false,
  employeeFlags: {},
};

/**
 * Applies `change` to the listed flags and keeps the employee's others, as well as other
 * employees. With A held and ids [B], the result has A as it was and B as `change` returns it,
 * with `held` undefined.
 */
function withEmployeeFlags(
  state: FeatureFlagsState,
  employeeId: string,
  ids: readonly FeatureFlagId[],
  change: (id: FeatureFlagId, held?: QualifiedFeatureFlag) => QualifiedFeatureFlag,
): FeatureFlagsState {
  const held = state.employeeFlags[employeeId] ?? {};
  const changed = Object.fromEntries(ids.map(id => [id, change(id, held[id])]));
  return { ...state, employeeFlags: { ...state.employeeFlags, [employeeId]: { ...held, ...changed } } };
}

export const featureFlagsFeature = createFeature({
  name: 'featureFlags',
  reducer: createReducer(
    initialState,
    on(Flags.InitFeatureFlags, (state, { payload }) =>
      payload.length
        ? { ...state, values: { ...state.values, ...Object.fromEntries(payload.map(id => [id, true])) } }
        : state,
    ),
    on(Flags.LoadPreLoginFeatureFlags, state => ({ ...state, preloginError: false })),
    on(Flags.LoadPreLoginFeatureFlagsSuccess, (state, { payload }) => ({
      ...state,
      values: flagValues(payload),
      loadedOn: Date.now(),
      preloginLoaded: true,
      preloginError: false,
    })),
    on(Flags.LoadPreLoginFeatureFlagsFailure, state => ({ ...state, preloginLoaded: false, preloginError: true })),
    on(Flags.LoadPostLoginFeatureFlags, state => ({ ...state, isLoading: true })),
    on(Flags.LoadPostLoginFeatureFlagsSuccess, (state, { payload }) => ({
      ...state,
      values: flagValues(payload),
      loadedOn: Date.now(),
      isLoading: false,
      postloginLoaded: true,
    })),
    on(Flags.LoadPostLoginFeatureFlagsFailure, state => ({ ...state, isLoading: false, postloginLoaded: false })),
    on(Flags.LoadEmployeeFeatureFlags, (state, { payload: { employeeId, featureFlags } }) => {
      // Returning the same object keeps selectors from emitting.
      if (!employeeId || !featureFlags?.length) return state;
      // Nothing is requested for an id without its company. That counts as a failure, otherwise pages would wait for ever.
      const loading = isValidEmployeeId(employeeId);
      // A loaded flag stays as it is, so the effect doesn't request it again. One that failed has
      // no `loadedOn` and starts anew.
      return withEmployeeFlags(state, employeeId, featureFlags, (_id, held) =>
        held?.loadedOn ? held : { loading, value: false },
      );
    }),
    on(Flags.LoadEmployeeFeatureFlagsSuccess, (state, { payload: { employeeId, featureFlags } }) => {
      const values = flagValues(featureFlags);
      // Just the flags in the payload are changed. A requested flag that is absent from it would
      // stay marked as loading, so the payload has to name those that are off, too.
      const ids = featureFlags.map(({ id }) => id);
      const loadedOn = Date.now();
      return withEmployeeFlags(state, employeeId, ids, id => ({ loading: false, loadedOn, value: !!values[id] }));
    }),
    // No `loadedOn`, so that the flags are loaded again.
    on(Flags.LoadEmployeeFeatureFlagsFailure, (state, { payload: { employeeId, featureFlags } }) => {
      const ids = featureFlags.map(({ id }) => id);
      return withEmployeeFlags(state, employeeId, ids, () => ({ loading: false, value: false }));
    }),
    on(Flags.ClearEmployeeFeatureFlags, state => ({ ...state, employeeFlags: {} })),
    on(Flags.ClearFeatureFlags, () => initialState),
    on(Flags.SetFeatureFlags, (state, { payload }) => ({ ...state, values: flagValues(payload) })),
    on(Flags.SetFeatureFlagValues, (state, { payload }) => ({ ...state, values: payload })),
  ),
});
