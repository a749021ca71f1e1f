/**
 * The company, as the tenant management service returns it for an access code.
 * Plain data without framework imports, because the stand-in server uses this file, too.
 */
export interface TmsTenant {
  /** Tenant id; sent to the gateway as "X-Tenant-Id" and part of the identity server's issuer address. */
  id: string;
  /** The code under which tenant management knows the company. */
  activationCode: string;
  /** Company alias that the time products expect with their requests. */
  alias?: string;
  /** True when the company signs in with the PKCE flow that needs no gateway before sign-in. */
  pkceAuthFlow?: boolean;
  /** True when the company signs in through the AuthN identity service. */
  authN?: boolean;
  /** The company's services and their addresses. Products that the company doesn't have are missing. */
  instances?: TmsServiceInstance[];
  /** Other fields are passed on unchanged. */
  [field: string]: unknown;
}

export interface TmsServiceInstance {
  serviceCode: string;
  url: string;
}

/** Service codes of `instances`. They aren't case-sensitive. */
export const TmsServiceCode = {
  gatewayExternal: 'mobile.app.gateway.external',
  gateway: 'mobile.app.gateway',
  /** Identity server; for an AuthN company the AuthN address. */
  identity: 'identity.server',
  /** Address of the workforce product under the company's own name. */
  workforceVanity: 'velquist.vanity',
  /** Address that starts a single sign-on into the workforce product. */
  workforceSso: 'velquist.sso',
  /** The workforce product's web pages. */
  workforceWeb: 'velquist.web',
  /** Address of the messaging product under the company's own name. */
  messagingVanity: 'vocora.vanity',
  /** GraphQL gateway of check-ins and feedback; "/graphql" is appended to it. */
  performanceGateway: 'performance.gateway',
} as const;

/** The address of a company's service, or null when the company does not have it. */
export function tenantServiceUrl(tenant: TmsTenant | null | undefined, serviceCode: string): string | null {
  const instances = Array.isArray(tenant?.instances) ? tenant.instances : [];
  const wanted = serviceCode.toLowerCase();
  return instances.find(instance => instance?.serviceCode?.toLowerCase() === wanted)?.url || null;
}
