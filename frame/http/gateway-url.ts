import { TmsServiceCode, tenantServiceUrl, type TmsTenant } from '@frame/contracts';
import { insideFolder, joinUrl } from './paths';

/** The address of a company's mobile gateway. Prefers the external one. */
export function getMobileGatewayUrl(tenant: TmsTenant | null | undefined): string | null {
  return tenantServiceUrl(tenant, TmsServiceCode.gatewayExternal) ?? tenantServiceUrl(tenant, TmsServiceCode.gateway);
}

/** The gateways of several companies may share a host, so their paths count, too. */
export function isAtGateway(address: string, gateway: string): boolean {
  if (!URL.canParse(address)) return false;
  const { origin, pathname } = new URL(address);
  const { origin: gatewayOrigin, pathname: gatewayPath } = new URL(gateway);
  return origin === gatewayOrigin && `${pathname}/`.startsWith(gatewayPath.replace(/\/*$/, '/'));
}

/**
 * Whether a link can lead to the company's gateway, whatever its host: behind a proxy, a server may know the gateway by
 * another one, or without its path.
 */
export function mayBeAtGateway(link: string, gateway: string): boolean {
  const { pathname } = new URL(link, gateway);
  return pathname.startsWith('/api/') || isAtGateway(new URL(gateway).origin + pathname, gateway);
}

/**
 * The gateway's address for a link in a record. Only the link's path and query count: behind a proxy, a server may know the
 * gateway by another scheme or host, without its path, or with one of its own before "/api/".
 */
export function addressAtGateway(link: string, gateway: string): string {
  const { pathname, search } = new URL(link, gateway);
  const address = new URL(gateway);
  const isComplete = isAtGateway(address.origin + pathname, gateway);
  address.pathname = insideFolder(
    isComplete ? pathname : joinUrl(address.pathname, pathname.replace(/^.*?(?=\/api\/)/, '')),
  );
  address.search = search;
  return address.href;
}
