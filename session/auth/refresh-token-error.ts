import { GatewayRefreshTokenError } from './auth-constants';

type RefreshTokenError = (typeof GatewayRefreshTokenError)[keyof typeof GatewayRefreshTokenError];

/** Why the gateway refuses the refresh token. Null for all other errors, after which it may still be valid. */
export function refreshTokenErrorOf(error: unknown): RefreshTokenError | null {
  const type = (error as { error?: { type?: unknown } | null } | null)?.error?.type;
  return Object.values(GatewayRefreshTokenError).find(known => known === type) ?? null;
}
