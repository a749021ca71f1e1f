import { inject, makeEnvironmentProviders, type EnvironmentProviders } from '@angular/core';
import { apiBaseUrl$, currentTenant$, isPkceAuthFlow$, tenantId$ } from '@frame/contracts';
import { Store, provideState } from '@ngrx/store';
import { TenantDataService } from './tenant-data.service';
import { tenantFeature } from './tenant.slice';

/**
 * The current company in the store, and the streams of the contracts for it. Use it alone only for a page without
 * screens, which sets the company by itself. Apps use `provideTenant`.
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
