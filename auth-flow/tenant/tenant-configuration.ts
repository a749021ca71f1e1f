import { DOCUMENT, InjectionToken, inject } from '@angular/core';
import type { TmsTenant } from '@frame/contracts';
import configuration from './tenant-configuration.json';

/** The servers outside any company, by which companies are found. Fixed when an app is built. */
export interface TenantConfiguration {
  tenantManagement: {
    production: string;
    development: string;
    /** Installations that an access code chooses by the text before its colon. */
    byPrefix: { prefix: string; url: string }[];
  };
  /** Stands for every company that signs in through the AuthN identity service. */
  authNTenant: TmsTenant;
  homeHub: { production: string; development: string };
  /** Ends of the host names, dot included, at which a company's web address may lie. */
  companyHosts: { mainProduct: string[]; others: string[] };
  /** Host that delivers the design system's illustrations. */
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
