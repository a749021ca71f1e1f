import { Injectable, inject } from '@angular/core';
import { TenantActions, TmsServiceCode, tenantServiceUrl, type TmsTenant } from '@frame/contracts';
import { Actions, ofType } from '@ngrx/effects';
import { Store, createSelector } from '@ngrx/store';
import { map, type Observable } from 'rxjs';
import { tenantFeature } from './tenant.slice';

const { selectTmsTenant } = tenantFeature;
const selectUrlOf = (serviceCode: string) =>
  createSelector(selectTmsTenant, tenant => tenantServiceUrl(tenant, serviceCode));

const selectIsPopulated = createSelector(selectTmsTenant, tenant => tenant !== null);
const selectAlias = createSelector(selectTmsTenant, tenant => tenant?.alias ?? '');
const selectPzrVanityUrl = selectUrlOf(TmsServiceCode.workforceVanity);
const selectVelquistSsoUrl = selectUrlOf(TmsServiceCode.workforceSso);
const selectVelquistWebUrl = selectUrlOf(TmsServiceCode.workforceWeb);
const selectVocoraVanityUrl = selectUrlOf(TmsServiceCode.messagingVanity);
const selectPerformanceGatewayUrl = selectUrlOf(TmsServiceCode.performanceGateway);

/**
 * The current company for the rest of the app. The streams emit the current value at once and every new one. An address
 * is null if there is no company, or if it doesn't have the product.
 */
@Injectable({ providedIn: 'root' })
export class TenantDataService {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);

  getCurrentTenant(): Observable<TmsTenant | null> {
    return this.store.select(selectTmsTenant);
  }

  /** Whether a company has been found. @public */
  getTenantIsPopulated(): Observable<boolean> {
    return this.store.select(selectIsPopulated);
  }

  /** Emits each time the company is cleared. @public */
  onClearCurrentTenant(): Observable<void> {
    return this.actions.pipe(
      ofType(TenantActions.ClearTenant),
      map(() => undefined),
    );
  }

  /** The company's alias, or an empty text until it is known. */
  getCurrentTenantAlias(): Observable<string> {
    return this.store.select(selectAlias);
  }

  /** The workforce product's address under the company's own name. */
  getPzrVanityUrl(): Observable<string | null> {
    return this.store.select(selectPzrVanityUrl);
  }

  getWorkforceVelquistSsoUrl(): Observable<string | null> {
    return this.store.select(selectVelquistSsoUrl);
  }

  getWorkforceVelquistWebUrl(): Observable<string | null> {
    return this.store.select(selectVelquistWebUrl);
  }

  /** The messaging product's address under the company's own name. */
  getCurrentTenantVocoraVanityUrl(): Observable<string | null> {
    return this.store.select(selectVocoraVanityUrl);
  }

  getIsPKCEAuthFlow(): Observable<boolean> {
    return this.store.select(tenantFeature.selectIsPkceAuthFlow);
  }

  getPerformanceGatewayUrl(): Observable<string | null> {
    return this.store.select(selectPerformanceGatewayUrl);
  }
}
