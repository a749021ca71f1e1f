import { Injectable, inject } from '@angular/core';
import { LumenoPersistenceService } from '@shell/common/client';
import { Products } from '@shell/common/constants';
import { filter, map, type Observable } from 'rxjs';

export interface TenantProducts {
  /** The main product. */
  hasTov: boolean;
  /** The workforce product. */
  hasVlq: boolean;
  /** The messaging product. */
  hasVocora: boolean;
  velquistUrl: string;
  vocoraUrl: string;
}

/** The company's products, as stored by the shell. Only for pages inside the shell. */
@Injectable({ providedIn: 'root' })
export class TenantProductsService {
  private readonly persistence = inject(LumenoPersistenceService);

  /** Reads the products once. Completes without a value if the company has none. */
  get(): Observable<TenantProducts> {
    return this.persistence.getCurrentTenant().pipe(
      filter(tenant => !!tenant?.products?.length),
      map(({ products, attributes }) => ({
        hasTov: products.includes(Products.TOV),
        hasVlq: products.includes(Products.VELQUIST),
        hasVocora: products.includes(Products.VOCORA),
        velquistUrl: attributes?.velquist?.vanityUrl ?? '',
        vocoraUrl: attributes?.vocora?.vanityUrl ?? '',
      })),
    );
  }
}
