import { Injectable, inject } from '@angular/core';
import { LoggerService } from '@frame/contracts';
import type { Observable } from 'rxjs';
import { TenantDataService } from '../tenant/tenant-data.service';

/** The addresses of the current company's workforce product. */
@Injectable()
export class PzrUrlProvider {
  private readonly tenants = inject(TenantDataService);
  private readonly logger = inject(LoggerService);

  /** Starts a single sign-on into the product's web pages. */
  getPzrSsoInitiationUrl(): Observable<string | null> {
    return this.tenants.getWorkforceVelquistSsoUrl();
  }

  /** The address of the product's web pages. @public */
  getPzrWebUrl(): Observable<string | null> {
    return this.tenants.getWorkforceVelquistWebUrl();
  }

  /** The address under the company's own name, or undefined if it is unknown. */
  getPzrVanityUrl(): Observable<string | null> | undefined {
    try {
      return this.tenants.getPzrVanityUrl();
    } catch (error) {
      this.logger.error(`[QDL] PzrUrlProvider: Cannot determine mobile vanity url: ${String(error)}`);
      return undefined;
    }
  }
}
