import { TmsServiceCode, tenantServiceUrl, type TmsTenant } from '@frame/contracts';

/** Address of a company's mobile gateway: the one for outside where there is one. */
export function getMobileGatewayUrl(tenant: TmsTenant | null | undefined): string | null {
  return tenantServiceUrl(tenant, TmsServiceCode.gatewayExternal) ?? tenantServiceUrl(tenant, TmsServiceCode.gateway);
}
