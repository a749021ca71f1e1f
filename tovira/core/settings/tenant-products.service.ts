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

/** What the company has, as the shell knows it. Only for pages inside the shell. */
@Injectable({ providedIn: 'root' })
export class TenantProductsService {
  private readonly persistence = inject(LumenoPersistenceService);

  /** Asks the shell once. Nothing comes of a company without products. */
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
