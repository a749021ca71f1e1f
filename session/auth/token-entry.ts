import type { TokenEntry } from '@frame/contracts';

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

/** When a token expires, in milliseconds since the epoch, or null if it doesn't say. */
export function endOf(token: string): number | null {
  const end = claimsOf(token)?.exp;
  return typeof end === 'number' ? end * 1000 : null;
}

/** Whether a token has expired. False for a missing token: use `hasValue` for that. */
export function isExpired(entry: TokenEntry | null | undefined, now = Date.now()): boolean {
  if (!hasValue(entry)) return false;
  // Entries from the shell may have no `expiresAt`.
  const end = entry.expiresAt ?? endOf(entry.value);
  return end !== null && end <= now;
}

export function hasValue(entry: TokenEntry | null | undefined): entry is TokenEntry & { value: string } {
  return Boolean(entry?.value);
}

export const isUsable = (entry: TokenEntry | null | undefined, now = Date.now()): boolean =>
  hasValue(entry) && !isExpired(entry, now);
