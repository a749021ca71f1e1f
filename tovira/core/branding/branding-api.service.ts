import { HttpClient } from '@angular/common/http';
import { Injectable, InjectionToken, inject } from '@angular/core';
import { BRANDING_PATH, apiBaseUrl$, type CustomBranding } from '@frame/contracts';
import { joinUrl } from '@frame/http';
import { filter, switchMap, take, type Observable } from 'rxjs';

export interface CustomBrandingApi {
  getCustomBranding(): Observable<CustomBranding>;
}

export const customBrandingApi = new InjectionToken<CustomBrandingApi>('customBrandingApi');

@Injectable({ providedIn: 'root' })
export class BrandingApiService implements CustomBrandingApi {
  private readonly http = inject(HttpClient);
  private readonly apiBaseUrl$ = inject(apiBaseUrl$);

  getCustomBranding(): Observable<CustomBranding> {
    return this.apiBaseUrl$.pipe(
      filter(Boolean),
      take(1),
      switchMap(gatewayUrl => this.http.get<CustomBranding>(joinUrl(gatewayUrl, BRANDING_PATH))),
    );
  }
}
