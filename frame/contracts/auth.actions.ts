import { createAction } from '@ngrx/store';
import { withOptionalPayload, withPayload } from './action-payload';
import type { TokenResponse } from './auth-tokens';

// Start
export const RestoreAuthState = createAction('[Auth] Restore Auth State');
export const AuthStateRestored = createAction('[Auth] Auth State Restored', withPayload<{ isLoggedIn: boolean }>());
export const NoSessionAfterRestore = createAction('[Auth] No Session After Restore');
export const PreAuthCheck = createAction('[Auth] Pre Auth Check');

// Tokens
/** Renews the access token. What keeps an idle user signed in is `StaySignedIn`. */
export const KeepSessionAlive = createAction('[Auth] Keep Session Alive');
export const RefreshAccessToken = createAction(
  '[Auth] Refresh Access Token',
  withOptionalPayload<{ isLogin: boolean }>(),
);
export const RefreshAccessTokenSuccess = createAction(
  '[Auth] Refresh Access Token Success',
  withPayload<{ response: TokenResponse; currentTime: number; isLogin: boolean }>(),
);
/** An authorisation code was exchanged for tokens. `LoginSuccess` follows. */
export const AuthTokensIssued = createAction(
  '[Auth] Auth Tokens Issued',
  withPayload<{ response: TokenResponse; currentTime: number }>(),
);
export const RefreshAccessTokenFailure = createAction('[Auth] Refresh Access Token Failure', withPayload<unknown>());
/** The shell's stored tokens have changed. */
export const AuthTokensFromLumeno = createAction(
  '[Auth] Auth Tokens From Lumeno',
  withPayload<{ response: TokenResponse; currentTime: number }>(),
);

// Browser sign-in
export const BrowserLoginContainerInit = createAction('[Auth] Browser Login Container Init');
export const InitiateBrowserSignIn = createAction('[Auth] Initiate Browser Sign In');
export const BrowserSignInFailure = createAction('[Auth] Browser Sign In Failure', withPayload<{ message: string }>());
/** A signed-in user has to confirm their identity, on this device or with `ReauthenticationBrowserSignIn`. */
export const UserInitiateReauthentication = createAction('[Auth] User Initiate Reauthentication');
export const ReauthenticationBrowserSignIn = createAction('[Auth] Reauthentication Browser Sign In');
/** The PKCE code verifier has been generated. Only its challenge leaves the app. */
export const PkceTokensGenerated = createAction(
  '[Auth] Pkce Tokens Generated',
  withPayload<{ challenge: string; state: string | null; redirectUri: string; isPasswordDue: boolean }>(),
);
/** The identity server's page opens over the app. */
export const OpenIdentityBrowser = createAction('[Auth] Open Identity Browser', withPayload<{ address: string }>());
/** The user has closed the identity server's page without signing in. */
export const IdentityBrowserClosed = createAction('[Auth] Identity Browser Closed');
export const OAuthCallbackReceived = createAction(
  '[Auth] OAuth Callback Received',
  withPayload<{
    authorizationCode: string | null;
    issuerUri: string | null;
    error?: string | null;
    errorDescription?: string | null;
  }>(),
);
export const AuthNCallbackReceived = createAction(
  '[Auth] AuthN Callback Received',
  withPayload<{ authorizationCode: string | null; state: string | null }>(),
);
export const AuthorizeByCode = createAction(
  '[Auth] Authorize By Code',
  withPayload<{ authorizationCode: string; issuerUri: string; gatewayUrl: string }>(),
);
export const AuthorizeByAuthNCode = createAction(
  '[Auth] Authorize By AuthN Code',
  withPayload<{ authorizationCode: string; state: string; authNUrl: string }>(),
);

// Outcome of a sign-in
export const LoginSuccess = createAction('[Auth] Login Success');
/** `message` is the kind of failure, if the server has named one. */
export const LoginFailure = createAction('[Auth] Login Failure', withOptionalPayload<{ message?: string }>());
export const LoginSuccessFollowUp = createAction('[Auth] Login Success Follow Up');
export const ReauthenticationAttemptCompleted = createAction('[Auth] Reauthentication Attempt Completed');
export const FreshLoginCompleted = createAction('[Auth] Fresh Login Completed');
export const PostLoginFeatureFlagsLoaded = createAction('[Auth] Post Login Feature Flags Loaded');
export const PostLoginFeatureFlagsFailure = createAction(
  '[Auth] Post Login Feature Flags Failure',
  withPayload<unknown>(),
);
export const LogonComplete = createAction('[Auth] Logon Complete');
export const AttemptPostLoginModalSequence = createAction('[Auth] Attempt Post Login Modal Sequence');
export const RebrandWelcomeShown = createAction('[Auth] Rebrand Welcome Shown');
/** For servers that announce a change of the sign-in. None does yet. */
export const ShowSecurityUpdateMessage = createAction('[Auth] Show Security Update Message');

// Biometric unlock
export const EnableBiometricAuth = createAction('[Auth] Enable Biometric Auth');
export const EnableBiometricAuthSuccess = createAction('[Auth] Enable Biometric Auth Success');
export const EnableBiometricAuthFailure = createAction('[Auth] Enable Biometric Auth Failure');
export const SkipBiometricEnrollment = createAction('[Auth] Skip Biometric Enrollment');
export const ClearLocalAuthEnrollment = createAction('[Auth] Clear Local Auth Enrollment');
export const LoginWithBiometricsClicked = createAction('[Auth] Login With Biometrics Clicked');
export const LocalAuthByBiometric = createAction('[Auth] Local Auth By Biometric');
export const LocalAuthByBiometricSuccess = createAction('[Auth] Local Auth By Biometric Success');
export const LocalAuthByBiometricFailure = createAction(
  '[Auth] Local Auth By Biometric Failure',
  withPayload<{ biometricType: string }>(),
);
export const LumenoBiometricAuthSuccess = createAction('[Auth] Lumeno Biometric Auth Success');

// Session end
export const SessionTimeoutWarning = createAction('[Auth] Session Timeout Warning');
/**
 * An idle user has answered the warning that they want to stay. The payload is the time of the choice, in milliseconds
 * since the epoch.
 */
export const StaySignedIn = createAction('[Auth] Stay Signed In', withPayload<number>());
export const SessionTimedOut = createAction('[Auth] Session Timed Out');
/**
 * The gateway refused a request with 401. `authorization` is the header that the request had: without it, the refusal
 * concerns the current session, otherwise only if the session still has this token.
 */
export const UnauthorizedRequestDetected = createAction(
  '[Auth] Unauthorized Request Detected',
  withOptionalPayload<{ authorization: string | null }>(),
);
/** `external`: the shell already knows of the sign-out. */
export const Logout = createAction(
  '[Auth] Logout',
  withOptionalPayload<{ restoreAuthComplete?: true; external?: true }>(),
);
/** The user has signed out in another web view. */
export const ExternalLogout = createAction('[Auth] External Logout');
export const RevokeAccessToken = createAction('[Auth] Revoke Access Token');
/** The tokens are no longer needed to end the session at the servers. The refresh token may stay for an unlock. */
export const DiscardAuthTokens = createAction(
  '[Auth] Discard Auth Tokens',
  withPayload<{ keepRefreshToken: boolean }>(),
);
export const RevokeAuthToken = createAction('[Auth] Revoke Auth Token', withPayload<{ authToken: string }>());
export const RevokeAuthTokenSuccess = createAction('[Auth] Revoke Auth Token Success');
export const RevokeAuthTokenFailure = createAction('[Auth] Revoke Auth Token Failure');
export const EndIdentitySession = createAction(
  '[Auth] End Identity Session',
  (idToken: string, gatewayUrl: string) => ({ idToken, gatewayUrl }),
);
export const EndIdentitySessionSuccess = createAction(
  '[Auth] End Identity Session Success',
  withPayload<{ idToken: string }>(),
);
export const EndIdentitySessionFailure = createAction(
  '[Auth] End Identity Session Failure',
  withPayload<{ idToken: string }>(),
);

// Language
/** The chosen language, and its description from the settings page. */
export const UpdateLanguagePreference = createAction(
  '[Auth] Update Language Preference',
  (language: string, description?: string) => ({ language, description }),
);
