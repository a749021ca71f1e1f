/**
 * The mobile gateway's paths for signing in and staying signed in, relative to its address. All are POST requests.
 * Plain data without framework imports, because the stand-in server uses this file, too.
 */
export const AuthPath = {
  /** Form-encoded `CodeExchangeRequest`; answers `TokenAnswer`. */
  codeExchange: 'api/v1/auth/token',
  /** Form-encoded `RefreshRequest`; answers `TokenAnswer`, or 401 with a problem whose `type` names the token error. */
  refresh: 'api/v1/auth/refresh',
  /** Form-encoded {`token`: the access token}; answers the JSON value true when the token was revoked, else false. */
  revoke: 'api/v1/auth/revoke',
  /** Form-encoded {`id_token_hint`: the id token}; any 2xx answer means that the identity session has ended. */
  endSession: 'api/v1/auth/end-session',
} as const;

/** Path of the code exchange under the AuthN address; form-encoded `AuthNCodeExchangeRequest`, answers `TokenAnswer`. */
export const AUTHN_CODE_EXCHANGE_PATH = 'token';

/** Fields common to both ways of exchanging an authorisation code. */
interface CodeExchangeFields {
  grant_type: 'authorization_code';
  client_id: string;
  code: string;
  /** The PKCE verifier whose challenge went out with the authorisation request. */
  code_verifier: string;
  /** Exactly the redirect address of the authorisation request. */
  redirect_uri: string;
}

export interface CodeExchangeRequest extends CodeExchangeFields {
  /** The issuer that came back with the code. */
  iss: string;
}

export interface AuthNCodeExchangeRequest extends CodeExchangeFields {
  state: string;
}

export interface RefreshRequest {
  grant_type: 'refresh_token';
  client_id: string;
  refresh_token: string;
  username: string;
}

/** The id token is a JWT. The others may be any text. */
export interface TokenAnswer {
  access_token: string;
  /** How long the access token lasts, in seconds. Without it, the token must say so itself. */
  expires_in?: number;
  /** A new refresh token replaces the one that was sent. */
  refresh_token?: string | null;
  id_token?: string | null;
}
