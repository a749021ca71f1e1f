/** Kinds of sign-in failures that the servers name and that have a text of their own. */
export const AuthErrorKind = {
  NoAccess: 'NoAccess',
  AccountOnHold: 'AccountOnHold',
  AccountLocked: 'AccountLocked',
} as const;
export type AuthErrorKind = (typeof AuthErrorKind)[keyof typeof AuthErrorKind];

/** How the user unlocks the app on his device. */
export const LocalAuthMethod = {
  BIOMETRIC: 'biometric',
  PIN_CODE: 'pin-code',
} as const;
export type LocalAuthMethod = (typeof LocalAuthMethod)[keyof typeof LocalAuthMethod];

/** What the mobile gateway calls a problem with the refresh token, in the `type` of its answer. */
export const GatewayRefreshTokenError = {
  MISSING_REFRESH_TOKEN_ERROR: '/error.mobile-gateway.missing-refresh-token-error',
  INVALID_REFRESH_TOKEN_ERROR: '/error.mobile-gateway.invalid-refresh-token-error',
  EXPIRED_REFRESH_TOKEN_ERROR: '/error.mobile-gateway.expired-refresh-token-error',
} as const;

/** The same for the access token and for the gateway's record of the user's last sign-in. */
export const GatewayAuthError = {
  INVALID_ACCESS_TOKEN_ERROR: '/error.mobile-gateway.invalid-access-token-error',
  MISSING_LAST_LOGIN_MAP_ERROR: '/error.mobile-gateway.missing-last-login-error',
  INVALID_LAST_LOGIN_MAP_ERROR: '/error.mobile-gateway.invalid-last-login-error',
  EXPIRED_LAST_LOGIN_MAP_ERROR: '/error.mobile-gateway.expired-last-login-error',
} as const;

/** The steps after a sign-in, as `WizardService` knows them. */
export const POST_LOGIN_WIZARD = 'postLoginWizard';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

/** How long things of a session last, in milliseconds. */
export const SessionTiming = {
  SECOND,
  MINUTE,
  HOUR,
  DAY,
  /** A session ends when its user has done nothing for this long. */
  IDLE_SESSION: 20 * MINUTE,
  /** The idle warning comes this long before that end. */
  IDLE_WARNING: 3 * MINUTE,
  /** Activity is noted at most this often. */
  ACTIVITY_STEP: MINUTE / 2,
  /** The drawer's handler renews an access token this long before its end (`handlers/tov/session.effects.ts`). */
  RENEWAL_MARGIN: MINUTE,
  /** If it hasn't, a request that finds less than this left waits for a new token (`fresh-access-token.ts`). */
  REQUEST_MARGIN: 10 * SECOND,
  /** A refresh token lasts this long. */
  REFRESH_TOKEN_LIFETIME: 30 * DAY,
  /** A started sign-in must come back within this time. */
  SIGN_IN_ATTEMPT: HOUR,
  /** Sensitive data asks for the user again after this time. */
  HIGH_RISK_AUTHENTICATION: 3 * MINUTE,
} as const;
