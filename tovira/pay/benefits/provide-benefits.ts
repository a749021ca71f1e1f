/*
 * Bundles what the benefits area needs at run time: its store state, its registration with
 * `holdsUserData` and its effects.
 */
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
  // `provideState` and `holdsUserData` must name the same feature, which the slice's selectors
  // look up too.
  return makeEnvironmentProviders([
    provideState('benefits', BENEFITS_REDUCERS),
    holdsUserData('benefits'),
    provideEffects(BenefitsEffects),
  ]);
}
