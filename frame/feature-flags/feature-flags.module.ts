/*
 * Registers the reducer and effects of the flags and adds their state paths to the ones to
 * persist. Creating the module also turns on the flags that the environment enables.
 */
import { inject, NgModule } from '@angular/core';
import { environment, persistedStatePaths } from '@frame/contracts/injection-tokens';
import { provideEffects } from '@ngrx/effects';
import { provideState, Store } from '@ngrx/store';
import { isFeatureFlagId } from './feature-flag-directory';
import * as Flags from './feature-flags.actions';
import { FeatureFlagsEffects } from './feature-flags.effects';
import { featureFlagsFeature } from './feature-flags.slice';

/**
 * Covers just the values and their load time, not the loading marks or the flags of employees.
 */
const PERSISTED_PATHS = [
  'core.featureFlags.values',
  'core.featureFlags.loadedOn',
  'featureFlags.values',
  'featureFlags.loadedOn',
];

/** The store feature of the flags. Import it once, with `importProvidersFrom`. */
@NgModule({
  providers: [
    provideState(featureFlagsFeature),
    provideEffects(FeatureFlagsEffects),
    { provide: persistedStatePaths, useValue: PERSISTED_PATHS, multi: true },
  ],
})
export class FeatureFlagsModule {
  constructor() {
    const enabled = inject(environment).enabledFeatureFlags ?? [];
    // Ids that aren't in the directory are dropped. An empty list leaves the state as it is.
    inject(Store).dispatch(Flags.InitFeatureFlags(enabled.filter(isFeatureFlagId)));
  }
}
