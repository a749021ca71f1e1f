/*
 * Registers the pay reducers as a store feature and marks the feature's state as user data.
 */
import { InjectionToken, makeEnvironmentProviders, type EnvironmentProviders } from '@angular/core';
import { holdsUserData } from '@frame/state';
import { provideState, type ActionReducerMap } from '@ngrx/store';
import { payReducers, type PayState } from './pay.slice';

const PAY_REDUCERS = new InjectionToken<ActionReducerMap<PayState>>('Reducers', { factory: () => payReducers });

/** The store feature `pay`. Providing it again keeps the state. */
export function providePayStore(): EnvironmentProviders {
  // Both calls must use the name that `getPayFeatureState` selects, or the selectors would find no
  // state.
  return makeEnvironmentProviders([provideState('pay', PAY_REDUCERS), holdsUserData('pay')]);
}
