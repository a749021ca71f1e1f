import { TmsServiceCode, tenantServiceUrl, type TmsTenant } from '@frame/contracts';

/** The address of a company's mobile gateway. Prefers the external one. */
export function getMobileGatewayUrl(tenant: TmsTenant | null | undefined): string | null {
  return tenantServiceUrl(tenant, TmsServiceCode.gatewayExternal) ?? tenantServiceUrl(tenant, TmsServiceCode.gateway);
}
