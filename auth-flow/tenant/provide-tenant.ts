import {
  inject,
  makeEnvironmentProviders,
  provideEnvironmentInitializer,
  type EnvironmentProviders,
} from '@angular/core';
import { apiBaseUrl$, currentTenant$, isPkceAuthFlow$, runningInLumeno, tenantId$ } from '@frame/contracts';
import { PersistedPathsAdded, PersistedState } from '@frame/state';
import { provideEffects } from '@ngrx/effects';
import { Store, provideState } from '@ngrx/store';
import { CompSettingsEffects } from './comp-settings.effects';
import { compSettingsFeature } from './comp-settings.reducer';
import { TenantAssociationEffects } from './tenant-association.effects';
import { TenantDataService } from './tenant-data.service';
import { tenantFeature } from './tenant.reducer';

/**
 * The current company for an app: its store, how it is found, kept and forgotten, and the streams of the contracts that
 * follow it. Takes its place after `provideFrame`.
 * @param hasScreens false for a page without screens of its own, which leaves the company's settings and the talk about
 * them to the apps
 */
export function provideTenant({ hasScreens = true } = {}): EnvironmentProviders {
  return makeEnvironmentProviders([
    provideState(tenantFeature),
    provideState(compSettingsFeature),
    provideEffects(TenantAssociationEffects, ...(hasScreens ? [CompSettingsEffects] : [])),
    { provide: currentTenant$, useFactory: () => inject(TenantDataService).getCurrentTenant() },
    { provide: apiBaseUrl$, useFactory: () => inject(Store).select(tenantFeature.selectMobileGatewayUrl) },
    { provide: tenantId$, useFactory: () => inject(Store).select(tenantFeature.selectTenantId) },
    { provide: isPkceAuthFlow$, useFactory: () => inject(TenantDataService).getIsPKCEAuthFlow() },
    provideEnvironmentInitializer(() => {
      // Inside the shell the company is read from the shell's own record.
      if (inject(runningInLumeno)) return;
      inject(PersistedState).register({ persist: ['tenant.held'] });
      inject(Store).dispatch(PersistedPathsAdded());
    }),
  ]);
}
