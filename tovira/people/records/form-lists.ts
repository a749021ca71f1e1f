import { Injectable, computed, inject } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { GatewayClient } from '@frame/http';
import type { Code } from '@tovira/core/people';
import type { Observable } from 'rxjs';
import { failureKeyOf } from '../logged-read';
import { PlacePath } from './records-api';

/** What one screen reads for itself, such as the lists of a form. */
export function injectRead<Value>(stream: () => Observable<Value>) {
  const read = rxResource({ stream });
  return {
    value: computed(() => (read.hasValue() ? read.value() : undefined)),
    loading: read.isLoading,
    error: read.error,
    errorKey: computed(() => failureKeyOf(read.error()?.cause ?? read.error())),
    reload: () => void read.reload(),
  };
}

@Injectable({ providedIn: 'root' })
export class AddressSharedUtilsService {
  private readonly gateway = inject(GatewayClient);

  getCountries(): Observable<Code[]> {
    return this.gateway.get(PlacePath.countries);
  }

  /** Empty for a country whose regions the gateway does not list. */
  getStates(countryCode: string): Observable<Code[]> {
    return this.gateway.get(PlacePath.states, { params: { countryCode } });
  }
}
