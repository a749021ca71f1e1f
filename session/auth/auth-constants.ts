/** Kinds of sign-in failures in the servers' responses. Some have a text of their own, see `AuthEffects`. */
export const AuthErrorKind = {
  NoAccess: 'NoAccess',
  AccountOnHold: 'AccountOnHold',
  AccountLocked: 'AccountLocked',
} as const;
export type AuthErrorKind = (typeof AuthErrorKind)[keyof typeof AuthErrorKind];

/** Problems of a sign-in that the app notices itself. They have texts, too. */
export const SignInProblem = {
  /** The user has confirmed their identity as somebody else. */
  AnotherUser: 'AnotherUser',
  /** The identity server hasn't asked for the password, though it was due. */
  PasswordSkipped: 'PasswordSkipped',
  /** The browser stores nothing, so the page would come back from the identity server without knowing why. */
  StorageBlocked: 'StorageBlocked',
  /** The shell has refused to store who has signed in, probably because the phone is full. */
  NotStored: 'NotStored',
} as const;
export type SignInProblem = (typeof SignInProblem)[keyof typeof SignInProblem];

/** How the user unlocks the app. */
export const LocalAuthMethod = {
  BIOMETRIC: 'biometric',
  PIN_CODE: 'pin-code',
} as const;
export type LocalAuthMethod = (typeof LocalAuthMethod)[keyof typeof LocalAuthMethod];

/** Problems with the refresh token: the `type` in the mobile gateway's response. */
export const GatewayRefreshTokenError = {
  MISSING_REFRESH_TOKEN_ERROR: '/error.mobile-gateway.missing-refresh-token-error',
  INVALID_REFRESH_TOKEN_ERROR: '/error.mobile-gateway.invalid-refresh-token-error',
  EXPIRED_REFRESH_TOKEN_ERROR: '/error.mobile-gateway.expired-refresh-token-error',
} as const;

/** The same for the access token and the gateway's record of the last sign-in. @public */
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

/** The times that matter for a session, in milliseconds. */
export const SessionTiming = {
  SECOND,
  MINUTE,
  HOUR,
  DAY,
  /** A session ends if the user has been idle for this long. */
  IDLE_SESSION: 20 * MINUTE,
  /** The user is warned this long before. */
  IDLE_WARNING: 3 * MINUTE,
  /** How often the user's activity is recorded at most. */
  ACTIVITY_STEP: MINUTE / 2,
  /** The drawer's handler renews an access token this long before its end (`handlers/tov/session.effects.ts`). */
  RENEWAL_MARGIN: MINUTE,
  /** If it hasn't, a request that finds less than this left waits for a new token (`fresh-access-token.ts`). */
  REQUEST_MARGIN: 10 * SECOND,
  /** How long a refresh token lasts. */
  REFRESH_TOKEN_LIFETIME: 30 * DAY,
  /** How long a user may take to sign in at the identity server. */
  SIGN_IN_ATTEMPT: HOUR,
  /** After this time, users must confirm their identity again to see sensitive data. */
  HIGH_RISK_AUTHENTICATION: 3 * MINUTE,
} as const;
