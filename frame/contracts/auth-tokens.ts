/** One token as the apps hold it. A missing entry, or one without a value, counts as no token. */
export interface TokenEntry {
  value: string | null;
  /** When the token ends, in milliseconds since the epoch; absent when the token does not say. */
  expiresAt?: number | null;
}

/** The tokens of a sign-in, in the store and, inside the shell, in the shell's user data. */
export interface AuthTokens {
  accessToken: TokenEntry | null;
  refreshToken: TokenEntry | null;
  idToken: TokenEntry | null;
}

/** What the OpenID Connect client makes of a token answer. */
export interface TokenResponse extends AuthTokens {
  /** The subject that the access token names. */
  subject: string | null;
  /** Name with which the user signs in. */
  userName: string | null;
  /** The user's language as a language tag ("en-US"). */
  languageTag: string | null;
}
