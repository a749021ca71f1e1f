import { Injectable, computed, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { injectAnswer } from '@tovira/core/http/inject-answer';
import type { Code } from '@tovira/core/people';
import type { Observable } from 'rxjs';
import { failureKeyOf } from '../logged-read';
import { PlacePath } from './records-api';

/** `injectAnswer` with the translation key of its failure, for example for the lists of a form. */
export function injectRead<Value>(stream: () => Observable<Value>) {
  const answer = injectAnswer(stream);
  return { ...answer, errorKey: computed(() => failureKeyOf(answer.error())) };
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
