import type { Products } from './constants';
import type { TmsTenant } from './tms-tenant';

export type ProductId = (typeof Products)[keyof typeof Products];

/** The company, which the shell keeps for all web views. It stores `attributes` as Base64 of their JSON. */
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
