import type { Products } from './constants';
import type { TmsTenant } from './tms-tenant';

export type ProductId = (typeof Products)[keyof typeof Products];

/** The company as the shell keeps it for every web view. In the shell `attributes` is the Base64 of its JSON text. */
export interface LumenoTenant {
  name: string;
  products: ProductId[];
  attributes: LumenoTenantAttributes;
}

export interface LumenoTenantAttributes {
  tov?: {
    tmsTenant: TmsTenant;
    /** The access code as it was typed, prefix included. */
    companyAccessCode: string;
    prod: boolean;
    homeHubUrl: string;
  };
  parentProduct?: ProductId;
  velquist?: { vanityUrl: string };
  vocora?: { tenantId: string; vanityUrl: string };
}
