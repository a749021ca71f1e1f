/*
 * Keeps the sign-in state as one NgRx feature: tokens, signed-in flags, the progress of a browser
 * sign-in, the biometric choice and the user's name and language. Token responses pass through
 * withTokens, which merges them into the state, while withoutSession clears them out again.
 * Holding tokens and being signed in are tracked separately. A sign-out therefore takes two steps:
 * Logout lowers isLoggedIn but leaves the tokens, then DiscardAuthTokens removes them, unless
 * somebody has signed in again by then.
 */
import { AuthActions, TenantActions, type AuthTokens, type TokenEntry, type TokenResponse } from '@frame/contracts';
import { pelloraToIsoCultureCodes } from '@frame/language';
import { createFeature, createReducer, createSelector, on } from '@ngrx/store';
import { LocalAuthMethod } from './auth-constants';
import { refreshTokenErrorOf } from './refresh-token-error';
import { claimsOf, isUsable } from './token-entry';

/**
 * The reducer replaces the three fields together, so enrolled and skipped are not both set by it,
 * and a method comes only with an enrolment.
 */
export interface LocalAuthSettings {
  enrolledInLocalAuth: boolean;
  skippedLocalAuthEnrollment: boolean;
  localAuthMethod: LocalAuthMethod | null;
}

export interface AuthState {
  /** Whether the app knows by now if its user is signed in. */
  isRestored: boolean;
  /**
   * Tokens can be here while nobody is signed in, as after Logout; isLoggedIn tells whether there
   * is a session.
   */
  tokens: AuthTokens;
  isLoggedIn: boolean;
  /**
   * Raised by Logout alone, and left as it is by ClearTenant and DiscardAuthTokens. A sign-in
   * lowers it, as does a restore that finds the user signed in.
   */
  userLoggedOut: boolean;
  /** A sign-in runs on top of a session. */
  isReauthenticating: boolean;
  isIdentityBrowserOpened: boolean;
  isAuthCodeFlowCompleted: boolean;
  /** The user's choice on biometric unlock; inside the shell, the shell's user data holds it instead. */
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
const nobody = { userName: null, userLanguageTag: null, legacyLanguageCode: null };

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
  ...nobody,
};

/** The same token keeps its entry: its end was fixed when it was issued. */
const held = (current: TokenEntry | null, next: TokenEntry | null) =>
  current?.value && current.value === next?.value ? current : next;

const subjectOf = ({ accessToken }: AuthTokens): string | null => claimsOf(accessToken?.value)?.sub ?? null;

/**
 * Takes over all three entries, so a null in the response clears what was stored; a caller that
 * wants to keep an old token must fill it in first. The signed-in flags are left to the caller.
 */
function withTokens(state: AuthState, response: TokenResponse): AuthState {
  const { accessToken, refreshToken, idToken } = response;
  // A response without a subject counts as the same user; without a stored access token, any
  // subject counts as new. If the stored token belongs to 'a' and the response names 'b' but no
  // userName, the name becomes null, so that b does not inherit the name of a.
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

/**
 * Reverse lookup: the first code whose culture equals the tag. A tag that no code maps to is
 * returned unchanged, and null stays null.
 */
const legacyCodeOf = (languageTag: string | null) =>
  Object.keys(pelloraToIsoCultureCodes).find(code => pelloraToIsoCultureCodes[code] === languageTag) ?? languageTag;

/** What stays when the user has gone: at most the token with which he can unlock the app again. */
function withoutSession(state: AuthState, keepRefreshToken: boolean): AuthState {
  // userName has to follow the spread of nobody, which would otherwise wipe it. The language goes
  // in both cases; the flags and localAuth stay.
  return {
    ...state,
    ...nobody,
    tokens: keepRefreshToken ? { ...noTokens, refreshToken: state.tokens.refreshToken } : noTokens,
    userName: keepRefreshToken ? state.userName : null,
  };
}

/**
 * Both flags change together, so that an earlier sign-out does not live on beside a new session.
 */
const signedIn = { isLoggedIn: true, userLoggedOut: false };

/**
 * The name is also the first part of each path in persistedAuthPaths; the two must change
 * together.
 */
export const authFeature = createFeature({
  name: 'auth',
  reducer: createReducer(
    initialState,
    on(AuthActions.AuthStateRestored, (state, { payload }) => ({
      ...state,
      isRestored: true,
      isLoggedIn: payload.isLoggedIn,
      userLoggedOut: state.userLoggedOut && !payload.isLoggedIn,
    })),

    on(AuthActions.AuthTokensIssued, (state, { payload }) => withTokens(state, payload.response)),
    on(AuthActions.RefreshAccessTokenSuccess, (state, { payload: { response, isLogin } }) => {
      const renewed = withTokens(state, {
        ...response,
        // A server that renews only the access token leaves the others as they are.
        refreshToken: response.refreshToken ?? state.tokens.refreshToken,
        idToken: response.idToken ?? state.tokens.idToken,
      });
      // Asked before userLoggedOut, because a login that follows a sign-out must win over it.
      // After a sign-out the old state's refresh token decides: if it has been removed meanwhile,
      // the renewed one is dropped as well, otherwise the renewed one takes its place.
      if (isLogin) return { ...renewed, ...signedIn };
      // The user has signed out while the request was under way.
      return state.userLoggedOut ? withoutSession(renewed, state.tokens.refreshToken !== null) : renewed;
    }),
    on(AuthActions.AuthTokensFromLumeno, (state, { payload: { response, currentTime } }) => {
      // A session needs both tokens usable. If one is not, the entries are still stored but the
      // flags keep their values, so this signs nobody out. The time comes with the action, which
      // keeps the reducer free of a clock.
      const isSession = isUsable(response.accessToken, currentTime) && isUsable(response.idToken, currentTime);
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
    on(
      AuthActions.IdentityBrowserClosed,
      AuthActions.BrowserSignInFailure,
      // Whether this was a re-authentication is still asked for; its completion resets that.
      AuthActions.LoginFailure,
      state => ({ ...state, isIdentityBrowserOpened: false }),
    ),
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

    // The tokens stay until the session has been ended at the servers with them.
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
    /** Null while the app does not know yet. */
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

/**
 * One shared object, so that selectAccessToken gives the same reference while there is no access
 * token, even if the other tokens change. It can stand below authFeature because the selector
 * reads it only when it runs.
 */
const NO_TOKEN: TokenEntry = { value: null };

/** What of it outlasts the app. Inside the shell, the shell keeps the tokens. */
export const persistedAuthPaths = {
  // A sign-out counts after a reload, too: the identity server may have missed it.
  persist: ['auth.localAuth', 'auth.rebrandWelcomeShown', 'auth.userLoggedOut'],
  persistSecurely: ['auth.tokens', 'auth.userName', 'auth.userLanguageTag', 'auth.legacyLanguageCode'],
};
