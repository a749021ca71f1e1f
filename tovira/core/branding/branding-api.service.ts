/*
 * Loads the company's branding through the gateway, behind a token that lets its users depend on
 * the interface alone.
 */
import { Injectable, InjectionToken, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import type { Observable } from 'rxjs';
import { BRANDING_PATH, type CustomBranding } from './branding-api';

interface CustomBrandingApi {
  getCustomBranding(): Observable<CustomBranding>;
}

/**
 * The token has no default, so a provider has to bind it to an implementation.
 */
export const customBrandingApi = new InjectionToken<CustomBrandingApi>('customBrandingApi');

@Injectable({ providedIn: 'root' })
export class BrandingApiService implements CustomBrandingApi {
  private readonly gateway = inject(GatewayClient);

  getCustomBranding(): Observable<CustomBranding> {
    return this.gateway.get(BRANDING_PATH);
  }
}
