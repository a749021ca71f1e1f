import { InjectionToken, makeEnvironmentProviders, type EnvironmentProviders } from '@angular/core';
import { holdsUserData } from '@frame/state';
import { provideEffects } from '@ngrx/effects';
import { provideState, type ActionReducerMap } from '@ngrx/store';
import { BenefitsEffects } from './benefits.effects';
import { benefitsReducers, type BenefitsState } from './benefits.slice';

const BENEFITS_REDUCERS = new InjectionToken<ActionReducerMap<BenefitsState>>('Reducers', {
  factory: () => benefitsReducers,
});

export function provideBenefits(): EnvironmentProviders {
  // NgRx also resolves an injection token, although the types of `provideState` don't allow one.
  const reducers = BENEFITS_REDUCERS as unknown as ActionReducerMap<BenefitsState>;
  return makeEnvironmentProviders([
    provideState('benefits', reducers),
    holdsUserData('benefits'),
    provideEffects(BenefitsEffects),
  ]);
}
