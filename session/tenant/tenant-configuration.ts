import { DOCUMENT, InjectionToken, inject } from '@angular/core';
import type { TmsTenant } from '@frame/contracts';
import configuration from './tenant-configuration.json';

/** The servers that find companies. Built into the app. */
export interface TenantConfiguration {
  tenantManagement: {
    production: string;
    development: string;
    /** Installations for access codes with a prefix before a colon. */
    byPrefix: { prefix: string; url: string }[];
  };
  /** Used for all companies with the AuthN identity service. */
  authNTenant: TmsTenant;
  homeHub: { production: string; development: string };
  /** The ends of the host names that a company's web address may have, with the dot. */
  companyHosts: { mainProduct: string[]; others: string[] };
  /** Host of the design system's illustrations. */
  illustrations: string;
}

export const tenantConfiguration = new InjectionToken<TenantConfiguration>('tenantConfiguration', {
  providedIn: 'root',
  factory: () => {
    // The shell and the identity browser need whole addresses.
    const { baseURI } = inject(DOCUMENT);
    const whole = (address: string) => new URL(address, baseURI).href.replace(/\/$/, '');
    const { tenantManagement, authNTenant, homeHub, companyHosts, illustrations } = configuration;
    return {
      tenantManagement: {
        production: whole(tenantManagement.production),
        development: whole(tenantManagement.development),
        byPrefix: tenantManagement.byPrefix.map(({ prefix, url }) => ({ prefix, url: whole(url) })),
      },
      authNTenant: {
        ...authNTenant,
        instances: authNTenant.instances.map(({ serviceCode, url }) => ({ serviceCode, url: whole(url) })),
      },
      homeHub: { production: whole(homeHub.production), development: whole(homeHub.development) },
      companyHosts,
      illustrations: whole(illustrations),
    };
  },
});
