import { inject, makeEnvironmentProviders, type EnvironmentProviders } from '@angular/core';
import { apiBaseUrl$, currentTenant$, isPkceAuthFlow$, tenantId$ } from '@frame/contracts';
import { Store, provideState } from '@ngrx/store';
import { TenantDataService } from './tenant-data.service';
import { tenantFeature } from './tenant.reducer';

/**
 * The current company in the store, and the streams of the contracts that follow it. Alone it is for a page without
 * screens, which puts the company there itself; apps take `provideTenant`.
 */
export function provideTenantState(): EnvironmentProviders {
  return makeEnvironmentProviders([
    provideState(tenantFeature),
    { provide: currentTenant$, useFactory: () => inject(TenantDataService).getCurrentTenant() },
    { provide: apiBaseUrl$, useFactory: () => inject(Store).select(tenantFeature.selectMobileGatewayUrl) },
    { provide: tenantId$, useFactory: () => inject(Store).select(tenantFeature.selectTenantId) },
    { provide: isPkceAuthFlow$, useFactory: () => inject(TenantDataService).getIsPKCEAuthFlow() },
  ]);
}
