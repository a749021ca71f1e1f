import {
  inject,
  makeEnvironmentProviders,
  provideEnvironmentInitializer,
  type EnvironmentProviders,
} from '@angular/core';
import { runningInLumeno } from '@frame/contracts';
import { PersistedPathsAdded, PersistedState } from '@frame/state';
import { provideEffects } from '@ngrx/effects';
import { Store, provideState } from '@ngrx/store';
import { CompSettingsEffects } from './comp-settings.effects';
import { compSettingsFeature } from './comp-settings.reducer';
import { provideTenantState } from './provide-tenant-state';
import { TenantAssociationEffects } from './tenant-association.effects';

/** The current company for an app: how it is found, kept and forgotten. Takes its place after `provideFrame`. */
export function provideTenant(): EnvironmentProviders {
  return makeEnvironmentProviders([
    provideTenantState(),
    provideState(compSettingsFeature),
    provideEffects(TenantAssociationEffects, CompSettingsEffects),
    provideEnvironmentInitializer(() => {
      // Inside the shell the company is read from the shell's own record.
      if (inject(runningInLumeno)) return;
      inject(PersistedState).register({ persist: ['tenant.held'] });
      inject(Store).dispatch(PersistedPathsAdded());
    }),
  ]);
}
