import { makeEnvironmentProviders, type EnvironmentProviders } from '@angular/core';
import { holdsUserData } from '@frame/state';
import { provideState } from '@ngrx/store';
import { appFeature } from './state/app.reducer';
import { coreFeature } from './state/core.feature';
import { employeePreferencesFeature } from './state/employee-preferences.feature';

/** The product app's own part of the store, and what runs with it from the start. */
export function provideCore(): EnvironmentProviders {
  return makeEnvironmentProviders([
    provideState(appFeature),
    provideState(coreFeature),
    provideState(employeePreferencesFeature),
    holdsUserData('core', 'employeePreferences'),
  ]);
}
