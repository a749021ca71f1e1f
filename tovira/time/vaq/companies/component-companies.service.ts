/*
 * Fetches the user's companies for a tenant alias and brings the answer into a complete shape.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { map } from 'rxjs';
import { readAnswer } from '../vaq-answers';
import { VaqPath, type VaqProductComponentCompanies } from '../vaq-api';

@Injectable({ providedIn: 'root' })
export class ComponentCompaniesService {
  private readonly gateway = inject(GatewayClient);

  /** The user's companies in each area of the product. */
  getVaqComponentCompanies(alias: string) {
    // An area left out of the answer becomes an empty list: `{ ta: [a] }` gives `{ toa: [], ta:
    // [a], sched: [] }`.
    return this.gateway
      .get<Partial<VaqProductComponentCompanies>>(VaqPath.componentCompanies, { params: { alias } })
      .pipe(
        map(readAnswer),
        map(({ toa = [], ta = [], sched = [] }): VaqProductComponentCompanies => ({ toa, ta, sched })),
      );
  }
}
