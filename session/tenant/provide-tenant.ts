import {
  inject,
  makeEnvironmentProviders,
  provideEnvironmentInitializer,
  type EnvironmentProviders,
} from '@angular/core';
import { runningInLumeno } from '@frame/contracts';
import { keepPaths } from '@frame/state';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { CompSettingsEffects } from './comp-settings.effects';
import { compSettingsFeature } from './comp-settings.slice';
import { provideTenantState } from './provide-tenant-state';
import { TenantAssociationEffects } from './tenant-association.effects';

/** Finds, stores and clears an app's current company. Provide it after `provideFrame`. */
export function provideTenant(): EnvironmentProviders {
  return makeEnvironmentProviders([
    provideTenantState(),
    provideState(compSettingsFeature),
    provideEffects(TenantAssociationEffects, CompSettingsEffects),
    provideEnvironmentInitializer(() => {
      // Inside the shell, the company is read from the shell's own record. In a browser, it is kept beside the tokens: a
      // reload must not send them to a company that was chosen in another tab.
      const paths = ['tenant.held'];
      if (!inject(runningInLumeno)) keepPaths({ persist: paths, persistForAllTabs: paths });
    }),
  ]);
}
