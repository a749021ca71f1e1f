import { AuthActions, TenantActions, type AuthTokens, type TokenEntry, type TokenResponse } from '@frame/contracts';
import { pelloraToIsoCultureCodes } from '@frame/language';
import { createFeature, createReducer, createSelector, on } from '@ngrx/store';
import { LocalAuthMethod } from './auth-constants';
import { refreshTokenErrorOf } from './refresh-token-error';
import { hasValue, identityOf, isUsable } from './token-entry';

interface LocalAuthSettings {
  enrolledInLocalAuth: boolean;
  skippedLocalAuthEnrollment: boolean;
  localAuthMethod: LocalAuthMethod | null;
}

interface AuthState {
  /** Whether it is known if a user is signed in. */
  isRestored: boolean;
  tokens: AuthTokens;
  isLoggedIn: boolean;
  /** The user has signed out, or a server has refused to sign them in. The next sign-in must ask for a password. */
  userLoggedOut: boolean;
  /** A signed-in user is confirming their identity. */
  isReauthenticating: boolean;
  isIdentityBrowserOpened: boolean;
  isAuthCodeFlowCompleted: boolean;
  /** Whether the user unlocks the app by fingerprint or face. Inside the shell, this is in the shell's user data. */
  localAuth: LocalAuthSettings;
  rebrandWelcomeShown: boolean;
  userName: string | null;
  userLanguageTag: string | null;
  legacyLanguageCode: string | null;
}

const noTokens: AuthTokens = { accessToken: null, refreshToken: null, idToken: null };
const noLocalAuth: LocalAuthSettings = {
  enrolledInLocalAuth: false,
  skippedLocalAuthEnrollment: false,
  localAuthMethod: null,
};
const noUser = { userName: null, userLanguageTag: null, legacyLanguageCode: null };

const initialState: AuthState = {
  isRestored: false,
  tokens: noTokens,
  isLoggedIn: false,
  userLoggedOut: false,
  isReauthenticating: false,
  isIdentityBrowserOpened: false,
  isAuthCodeFlowCompleted: false,
  localAuth: noLocalAuth,
  rebrandWelcomeShown: false,
  ...noUser,
};

/** Keeps the entry of an unchanged token, whose `expiresAt` was set when it was issued. */
const held = (current: TokenEntry | null, next: TokenEntry | null) =>
  current?.value && current.value === next?.value ? current : next;

const subjectOf = (tokens: AuthTokens): string | null => identityOf(tokens).sub ?? null;

function withTokens(state: AuthState, response: TokenResponse): AuthState {
  const { accessToken, refreshToken, idToken } = response;
  const isNewUser = response.subject !== null && response.subject !== subjectOf(state.tokens);
  const languageTag = response.languageTag ?? (isNewUser ? null : state.userLanguageTag);
  return {
    ...state,
    tokens: {
      accessToken: held(state.tokens.accessToken, accessToken),
      refreshToken: held(state.tokens.refreshToken, refreshToken),
      idToken: held(state.tokens.idToken, idToken),
    },
    userName: response.userName ?? (isNewUser ? null : state.userName),
    userLanguageTag: languageTag,
    legacyLanguageCode: legacyCodeOf(languageTag),
  };
}

const legacyCodeOf = (languageTag: string | null) =>
  Object.keys(pelloraToIsoCultureCodes).find(code => pelloraToIsoCultureCodes[code] === languageTag) ?? languageTag;

/** What stays after a sign-out: at most the refresh token, for users who unlock the app by fingerprint. */
function withoutSession(state: AuthState, keepRefreshToken: boolean): AuthState {
  return {
    ...state,
    ...noUser,
    tokens: keepRefreshToken ? { ...noTokens, refreshToken: state.tokens.refreshToken } : noTokens,
    userName: keepRefreshToken ? state.userName : null,
  };
}

const signedIn = { isLoggedIn: true, userLoggedOut: false };

export const authFeature = createFeature({
  name: 'auth',
  reducer: createReducer(
    initialState,
    on(AuthActions.AuthStateRestored, (state, { payload }) => ({
      ...state,
      // Inside the shell, the names are still those of the user who has signed out.
      ...(!payload.isLoggedIn && { ...noUser, userName: state.tokens.refreshToken && state.userName }),
      isRestored: true,
      isLoggedIn: payload.isLoggedIn,
      userLoggedOut: state.userLoggedOut && !payload.isLoggedIn,
    })),

    on(AuthActions.AuthTokensIssued, (state, { payload }) => withTokens(state, payload.response)),
    on(AuthActions.RefreshAccessTokenSuccess, (state, { payload: { response, isLogin } }) => {
      const renewed = withTokens(state, {
        ...response,
        // A server may renew only the access token.
        refreshToken: response.refreshToken ?? state.tokens.refreshToken,
        idToken: response.idToken ?? state.tokens.idToken,
      });
      if (isLogin) return { ...renewed, ...signedIn };
      // The user signed out while the request was running.
      return state.userLoggedOut ? withoutSession(renewed, state.tokens.refreshToken !== null) : renewed;
    }),
    on(AuthActions.AuthTokensFromLumeno, (state, { payload: { response, currentTime } }) => {
      const isSession = isUsable(response.accessToken, currentTime) && hasValue(response.idToken);
      const next = withTokens(state, response);
      return isSession ? { ...next, ...signedIn } : next;
    }),

    on(AuthActions.InitiateBrowserSignIn, state => ({
      ...state,
      isAuthCodeFlowCompleted: false,
      isReauthenticating: false,
    })),
    on(AuthActions.ReauthenticationBrowserSignIn, state => ({ ...state, isReauthenticating: true })),
    on(AuthActions.OpenIdentityBrowser, state => ({ ...state, isIdentityBrowserOpened: true })),
    on(AuthActions.IdentityBrowserClosed, AuthActions.BrowserSignInFailure, state => ({
      ...state,
      isIdentityBrowserOpened: false,
    })),
    on(AuthActions.LoginFailure, (state, { payload }) => ({
      // Keep `isReauthenticating`: effects still read it, and `ReauthenticationAttemptCompleted` resets it.
      ...state,
      isIdentityBrowserOpened: false,
      // If the server has refused the user, the next sign-in must ask for a password: it may be somebody else.
      userLoggedOut: state.userLoggedOut || (!state.isLoggedIn && Boolean(payload?.message)),
    })),
    on(AuthActions.LoginSuccess, state => ({
      ...state,
      ...signedIn,
      isIdentityBrowserOpened: false,
      isAuthCodeFlowCompleted: true,
    })),
    on(AuthActions.ReauthenticationAttemptCompleted, state => ({ ...state, isReauthenticating: false })),
    on(AuthActions.PostLoginFeatureFlagsFailure, state => ({ ...state, isLoggedIn: false })),
    on(AuthActions.RefreshAccessTokenFailure, (state, { payload }) =>
      refreshTokenErrorOf(payload) ? { ...state, tokens: { ...state.tokens, refreshToken: null } } : state,
    ),
    on(AuthActions.LumenoBiometricAuthSuccess, AuthActions.PostLoginFeatureFlagsLoaded, state => ({
      ...state,
      ...signedIn,
    })),

    on(AuthActions.EnableBiometricAuthSuccess, state => ({
      ...state,
      localAuth: {
        enrolledInLocalAuth: true,
        skippedLocalAuthEnrollment: false,
        localAuthMethod: LocalAuthMethod.BIOMETRIC,
      },
    })),
    on(AuthActions.SkipBiometricEnrollment, state => ({
      ...state,
      localAuth: { ...noLocalAuth, skippedLocalAuthEnrollment: true },
    })),
    on(AuthActions.ClearLocalAuthEnrollment, state => ({ ...state, localAuth: noLocalAuth })),
    on(AuthActions.RebrandWelcomeShown, state => ({ ...state, rebrandWelcomeShown: true })),
    on(AuthActions.UpdateLanguagePreference, (state, { language }) => ({
      ...state,
      legacyLanguageCode: language,
      userLanguageTag: pelloraToIsoCultureCodes[language] ?? language,
    })),

    // Keep the tokens: they are needed to end the session at the servers.
    on(AuthActions.Logout, state => ({
      ...state,
      isLoggedIn: false,
      userLoggedOut: true,
      isReauthenticating: false,
      isIdentityBrowserOpened: false,
      isAuthCodeFlowCompleted: false,
    })),
    on(TenantActions.ClearTenant, state => ({
      ...state,
      isLoggedIn: false,
      isReauthenticating: false,
      isIdentityBrowserOpened: false,
      isAuthCodeFlowCompleted: false,
      localAuth: noLocalAuth,
      tokens: { ...state.tokens, refreshToken: null },
    })),
    on(AuthActions.DiscardAuthTokens, (state, { payload }) =>
      state.isLoggedIn ? state : withoutSession(state, payload.keepRefreshToken),
    ),
  ),
  extraSelectors: ({ selectTokens, selectLocalAuth, selectIsRestored, selectIsLoggedIn }) => ({
    /** Null until it is known. */
    selectKnownIsLoggedIn: createSelector(selectIsRestored, selectIsLoggedIn, (isKnown, isLoggedIn) =>
      isKnown ? isLoggedIn : null,
    ),
    selectAccessToken: createSelector(selectTokens, ({ accessToken }) => accessToken ?? NO_TOKEN),
    selectAccessTokenSubject: createSelector(selectTokens, subjectOf),
    selectRefreshToken: createSelector(selectTokens, ({ refreshToken }) => refreshToken),
    selectRefreshTokenValue: createSelector(selectTokens, ({ refreshToken }) => refreshToken?.value ?? null),
    selectIsEnrolledInLocalAuth: createSelector(selectLocalAuth, ({ enrolledInLocalAuth }) => enrolledInLocalAuth),
    selectIdToken: createSelector(selectTokens, ({ idToken }) => idToken),
  }),
});

const NO_TOKEN: TokenEntry = { value: null };

/** What the sign-in knows about the user. */
export const persistedNamePaths = ['auth.userName', 'auth.userLanguageTag', 'auth.legacyLanguageCode'];

/** The paths that are stored on the device. Inside the shell, the shell stores the tokens. */
export const persistedAuthPaths = {
  // Also after a reload, the next sign-in must ask for the password: the identity server may have missed the sign-out.
  persistForAllTabs: ['auth.localAuth', 'auth.rebrandWelcomeShown', 'auth.userLoggedOut'],
  persistSecurely: ['auth.tokens', ...persistedNamePaths],
};
