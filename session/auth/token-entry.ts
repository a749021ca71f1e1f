import type { AuthTokens, TokenEntry } from '@frame/contracts';

type TokenClaims = Record<string, unknown> & { exp?: number; iat?: number; sub?: string };

/** The claims of a token, or null if it can't be read. Doesn't check the signature: the servers do. */
export function claimsOf(token: string | null | undefined): TokenClaims | null {
  const payload = token?.split('.')[1];
  if (!payload) return null;
  try {
    const bytes = Uint8Array.from(atob(payload.replace(/-/g, '+').replace(/_/g, '/')), char => char.charCodeAt(0));
    const claims: unknown = JSON.parse(new TextDecoder().decode(bytes));
    return typeof claims === 'object' ? (claims as TokenClaims | null) : null;
  } catch {
    return null;
  }
}

/** Who has signed in, and when. Not every access token can be read, but every id token can. */
export const identityOf = (tokens: Partial<AuthTokens> | null): TokenClaims => ({
  ...claimsOf(tokens?.idToken?.value),
  ...claimsOf(tokens?.accessToken?.value),
});

/** When a token expires, in milliseconds since the epoch, or null if it doesn't say. */
export function endOf(token: string): number | null {
  const end = claimsOf(token)?.exp;
  return typeof end === 'number' ? end * 1000 : null;
}

/** How long a token lasts from the moment it is issued, in milliseconds, or null if it doesn't say. */
export function lifetimeOf(token: string): number | null {
  const { exp, iat } = claimsOf(token) ?? {};
  return typeof exp === 'number' && typeof iat === 'number' ? (exp - iat) * 1000 : null;
}

/** Phones correct their clocks by less than this all the time. In milliseconds. */
const CLOCK_TOLERANCE = 1000;

/** Whether a token has expired. False for a missing token: use `hasValue` for that. */
export function isExpired(entry: TokenEntry | null | undefined, now = Date.now()): boolean {
  if (!hasValue(entry)) return false;
  // Entries from the shell may have no `expiresAt`.
  if (!entry.expiresAt) return (endOf(entry.value) ?? Infinity) <= now;
  const timeLeft = entry.expiresAt - now;
  // With more time left than the token lasts, the clock has been set back, and nobody knows when the token expires.
  return timeLeft <= 0 || timeLeft > (lifetimeOf(entry.value) ?? Infinity) + CLOCK_TOLERANCE;
}

export function hasValue(entry: TokenEntry | null | undefined): entry is TokenEntry & { value: string } {
  return Boolean(entry?.value);
}

export const isUsable = (entry: TokenEntry | null | undefined, now = Date.now()): boolean =>
  hasValue(entry) && !isExpired(entry, now);
