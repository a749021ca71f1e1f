import { InjectionToken, makeEnvironmentProviders, type EnvironmentProviders } from '@angular/core';
import { holdsUserData } from '@frame/state';
import { provideState, type ActionReducerMap } from '@ngrx/store';
import { payReducers, type PayState } from './pay.slice';

const PAY_REDUCERS = new InjectionToken<ActionReducerMap<PayState>>('Reducers', { factory: () => payReducers });

/** The store feature `pay`. Providing it again keeps the state. */
export function providePayStore(): EnvironmentProviders {
  // NgRx also resolves an injection token, although the types of `provideState` don't allow one.
  const reducers = PAY_REDUCERS as unknown as ActionReducerMap<PayState>;
  return makeEnvironmentProviders([provideState('pay', reducers), holdsUserData('pay')]);
}
