import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import type { Code } from '@tovira/core/people';
import type { Observable } from 'rxjs';
import { PlacePath } from './records-api';

/** The countries and their states or provinces, for addresses and phone numbers. */
@Injectable({ providedIn: 'root' })
export class CountriesService {
  private readonly gateway = inject(GatewayClient);

  getCountries(): Observable<Code[]> {
    return this.gateway.getList(PlacePath.countries);
  }

  /** Empty for a country whose regions the gateway does not list. */
  getStates(countryCode: string): Observable<Code[]> {
    return this.gateway.getList(PlacePath.states, { params: { countryCode } });
  }
}
