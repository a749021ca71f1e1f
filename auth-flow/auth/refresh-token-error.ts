import { GatewayRefreshTokenError } from './auth-constants';

export type RefreshTokenError = (typeof GatewayRefreshTokenError)[keyof typeof GatewayRefreshTokenError];

/** Why the gateway no longer takes the refresh token; null for every other failure, which may pass. */
export function refreshTokenErrorOf(error: unknown): RefreshTokenError | null {
  const type = (error as { error?: { type?: unknown } | null } | null)?.error?.type;
  return Object.values(GatewayRefreshTokenError).find(known => known === type) ?? null;
}
