import { Injectable, inject } from '@angular/core';
import { AuthActions, TenantActions } from '@frame/contracts';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { map, type Observable } from 'rxjs';
import { authFeature } from './auth.slice';

/**
 * The auth state for the rest of the app, which must not read it from the store itself. So methods without a caller are
 * kept for later screens. The `on...` streams emit later events, the `get...` streams the current value and every new
 * one.
 */
@Injectable({ providedIn: 'root' })
export class AuthDataService {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);

  onLogin(): Observable<void> {
    return this.signal(AuthActions.LoginSuccess);
  }

  onAuthLoginSuccess(): Observable<void> {
    return this.onLogin();
  }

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

  onUpdateLanguageRequest(): Observable<void> {
    return this.signal(AuthActions.UpdateLanguagePreference);
  }

  onLogout(): Observable<void> {
    return this.signal(AuthActions.Logout);
  }

  onLogoutOrTenantCleared(): Observable<void> {
    return this.signal(AuthActions.Logout, TenantActions.ClearTenant);
  }

  onAuthTokenRefresh() {
    return this.actions.pipe(ofType(AuthActions.RefreshAccessToken));
  }

  onAuthTokenRefreshSuccess() {
    return this.actions.pipe(ofType(AuthActions.RefreshAccessTokenSuccess));
  }

  onAuthTokenRefreshFail() {
    return this.actions.pipe(ofType(AuthActions.RefreshAccessTokenFailure));
  }

  onBiometricCheckInProgress() {
    return this.actions.pipe(ofType(AuthActions.LocalAuthByBiometric));
  }

  onBiometricFail() {
    return this.actions.pipe(ofType(AuthActions.LocalAuthByBiometricFailure));
  }

  getTokens() {
    return this.store.select(authFeature.selectTokens);
  }

  /** Before the first sign-in, an entry without a value. */
  getAccessToken() {
    return this.store.select(authFeature.selectAccessToken);
  }

  getAccessTokenSubject() {
    return this.store.select(authFeature.selectAccessTokenSubject);
  }

  getRefreshTokenValue() {
    return this.store.select(authFeature.selectRefreshTokenValue);
  }

  getIdToken() {
    return this.store.select(authFeature.selectIdToken);
  }

  getIsLoggedIn() {
    return this.store.select(authFeature.selectIsLoggedIn);
  }

  getUserLoggedOut() {
    return this.store.select(authFeature.selectUserLoggedOut);
  }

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

  unauthorizedRequestDetected(): void {
    this.store.dispatch(AuthActions.UnauthorizedRequestDetected());
  }

  logout(): void {
    this.store.dispatch(AuthActions.Logout());
  }

  /** Call it when the user has signed out in another web view. */
  handleExternalLogout(): void {
    this.store.dispatch(AuthActions.ExternalLogout());
  }

  navigatedToOAuthCallback(
    authorizationCode: string | null,
    issuerUri: string | null,
    error?: string | null,
    errorDescription?: string | null,
  ): void {
    this.store.dispatch(AuthActions.OAuthCallbackReceived({ authorizationCode, issuerUri, error, errorDescription }));
  }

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
