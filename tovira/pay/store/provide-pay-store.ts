import { InjectionToken, makeEnvironmentProviders, type EnvironmentProviders } from '@angular/core';
import { holdsUserData } from '@frame/state';
import { provideState, type ActionReducerMap } from '@ngrx/store';
import { payReducers, type PayState } from './pay.slice';

const PAY_REDUCERS = new InjectionToken<ActionReducerMap<PayState>>('Reducers', { factory: () => payReducers });

/** The store feature `pay`. Given again, it keeps the state that is there. */
export function providePayStore(): EnvironmentProviders {
  // The declared overloads leave out the token, which NgRx resolves all the same.
  const reducers = PAY_REDUCERS as unknown as ActionReducerMap<PayState>;
  return makeEnvironmentProviders([provideState('pay', reducers), holdsUserData('pay')]);
}
