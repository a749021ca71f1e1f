import { Injectable, inject } from '@angular/core';
import { AuthActions, TenantActions } from '@frame/contracts';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { map, type Observable } from 'rxjs';
import { authFeature } from './auth.slice';

/**
 * The auth state for the rest of the app, which must not read it from the store itself. The `on...` streams emit later
 * events, the `get...` streams the current value and every new one.
 */
@Injectable({ providedIn: 'root' })
export class AuthDataService {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);

  onLogin(): Observable<void> {
    return this.signal(AuthActions.LoginSuccess);
  }

  /** Another name for `onLogin`. @public */
  onAuthLoginSuccess(): Observable<void> {
    return this.onLogin();
  }

  /** Emits when the native shell has recognised the user's finger or face. @public */
  onLumenoBiometricAuthSuccess() {
    return this.actions.pipe(ofType(AuthActions.LumenoBiometricAuthSuccess));
  }

  /** Emits the access code of every company that is found. */
  onTenantLoadSuccess(): Observable<string> {
    return this.actions.pipe(
      ofType(TenantActions.LoadTenantSuccess),
      map(({ payload }) => payload.companyAccessCode),
    );
  }

  /** Emits when the user chooses another language. @public */
  onUpdateLanguageRequest(): Observable<void> {
    return this.signal(AuthActions.UpdateLanguagePreference);
  }

  /** Emits when the user signs out. @public */
  onLogout(): Observable<void> {
    return this.signal(AuthActions.Logout);
  }

  onLogoutOrTenantCleared(): Observable<void> {
    return this.signal(AuthActions.Logout, TenantActions.ClearTenant);
  }

  /** Emits when a new access token is requested. @public */
  onAuthTokenRefresh() {
    return this.actions.pipe(ofType(AuthActions.RefreshAccessToken));
  }

  onAuthTokenRefreshSuccess() {
    return this.actions.pipe(ofType(AuthActions.RefreshAccessTokenSuccess));
  }

  onAuthTokenRefreshFail() {
    return this.actions.pipe(ofType(AuthActions.RefreshAccessTokenFailure));
  }

  /** Emits when the phone starts to check the user's finger or face. @public */
  onBiometricCheckInProgress() {
    return this.actions.pipe(ofType(AuthActions.LocalAuthByBiometric));
  }

  /** Emits when the phone hasn't recognised the user. @public */
  onBiometricFail() {
    return this.actions.pipe(ofType(AuthActions.LocalAuthByBiometricFailure));
  }

  getTokens() {
    return this.store.select(authFeature.selectTokens);
  }

  /**
   * Before the first sign-in, an entry without a value. The token may have expired, and with such a token a server signs
   * the user out: for requests, use `accessToken$`, which renews it first.
   */
  getAccessToken() {
    return this.store.select(authFeature.selectAccessToken);
  }

  getAccessTokenSubject() {
    return this.store.select(authFeature.selectAccessTokenSubject);
  }

  /** The refresh token's text. @public */
  getRefreshTokenValue() {
    return this.store.select(authFeature.selectRefreshTokenValue);
  }

  /** Like the access token, it may have expired. Both are renewed together. */
  getIdToken() {
    return this.store.select(authFeature.selectIdToken);
  }

  getIsLoggedIn() {
    return this.store.select(authFeature.selectIsLoggedIn);
  }

  /** Whether the user has signed out, or the server has refused their sign-in. @public */
  getUserLoggedOut() {
    return this.store.select(authFeature.selectUserLoggedOut);
  }

  /** Whether the last sign-in has succeeded. @public */
  getIsAuthCodeFlowCompleted() {
    return this.store.select(authFeature.selectIsAuthCodeFlowCompleted);
  }

  getUserLanguageTag() {
    return this.store.select(authFeature.selectUserLanguageTag);
  }

  /** The user's language by the main product's code. */
  getLegacyPelloraLanguageCode() {
    return this.store.select(authFeature.selectLegacyLanguageCode);
  }

  /** Whether the user is signing in again. @public */
  getIsReauthenticating() {
    return this.store.select(authFeature.selectIsReauthenticating);
  }

  getIsIdentityBrowserOpened() {
    return this.store.select(authFeature.selectIsIdentityBrowserOpened);
  }

  getIsEnrolledInLocalAuth() {
    return this.store.select(authFeature.selectIsEnrolledInLocalAuth);
  }

  clearLocalAuthEnrollment(): void {
    this.store.dispatch(AuthActions.ClearLocalAuthEnrollment());
  }

  /** Ends the session because a server has refused its token. @public */
  unauthorizedRequestDetected(): void {
    this.store.dispatch(AuthActions.UnauthorizedRequestDetected());
  }

  logout(): void {
    this.store.dispatch(AuthActions.Logout());
  }

  /** Call it when the user has signed out in another web view. @public */
  handleExternalLogout(): void {
    this.store.dispatch(AuthActions.ExternalLogout());
  }

  /** Continues a sign-in with what the identity server has added to the callback's address. @public */
  navigatedToOAuthCallback(
    authorizationCode: string | null,
    issuerUri: string | null,
    error?: string | null,
    errorDescription?: string | null,
  ): void {
    this.store.dispatch(AuthActions.OAuthCallbackReceived({ authorizationCode, issuerUri, error, errorDescription }));
  }

  /** The same for companies that sign in through the AuthN server. @public */
  navigatedToAuthNCallback(authorizationCode: string | null, state: string | null): void {
    this.store.dispatch(AuthActions.AuthNCallbackReceived({ authorizationCode, state }));
  }

  keepSessionAlive(): void {
    this.store.dispatch(AuthActions.KeepSessionAlive());
  }

  updateLanguagePreference(language: string, description?: string): void {
    this.store.dispatch(AuthActions.UpdateLanguagePreference(language, description));
  }

  private signal(...creators: { type: string }[]): Observable<void> {
    const types = creators.map(({ type }) => type);
    return this.actions.pipe(
      ofType(...types),
      map(() => undefined),
    );
  }
}
