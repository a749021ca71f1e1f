/** One token. A missing entry, or one without a value, means that there is none. */
export interface TokenEntry {
  value: string | null;
  /** When the token expires, in milliseconds since the epoch. Missing if the token doesn't say. */
  expiresAt?: number | null;
}

/** The tokens of a sign-in, in the store and, inside the shell, in the shell's user data. */
export interface AuthTokens {
  accessToken: TokenEntry | null;
  refreshToken: TokenEntry | null;
  idToken: TokenEntry | null;
}

/** New tokens and their claims, from the OpenID Connect client. */
export interface TokenResponse extends AuthTokens {
  /** The subject (`sub`) of the access token. */
  subject: string | null;
  /** Name with which the user signs in. */
  userName: string | null;
  /** The user's language as a language tag ("en-US"). */
  languageTag: string | null;
}
