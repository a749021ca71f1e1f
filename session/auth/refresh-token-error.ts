import { HttpErrorResponse } from '@angular/common/http';
import { GatewayRefreshTokenError } from './auth-constants';

type RefreshTokenError = (typeof GatewayRefreshTokenError)[keyof typeof GatewayRefreshTokenError];

/** Why the gateway refuses the refresh token. Null for all other errors. */
export function refreshTokenErrorOf(error: unknown): RefreshTokenError | null {
  const type = (error as { error?: { type?: unknown } | null } | null)?.error?.type;
  return Object.values(GatewayRefreshTokenError).find(known => known === type) ?? null;
}

/** How servers refuse a refresh token. OAuth's "invalid_grant" comes with 400. */
const REFUSALS = [400, 401, 403];

/**
 * Whether the tokens can't be renewed any more, so that the session ends. False during an outage (no network, a timeout,
 * a 5xx): the refresh token may still be valid, and the next request tries again.
 */
export const isRenewalRefused = (error: unknown): boolean =>
  refreshTokenErrorOf(error) !== null || (error instanceof HttpErrorResponse && REFUSALS.includes(error.status));
