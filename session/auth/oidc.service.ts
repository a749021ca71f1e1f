import { HttpBackend, HttpClient } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import {
  AUTHN_CODE_EXCHANGE_PATH,
  FORM_CONTENT_TYPE,
  AuthPath,
  OAUTH_CLIENT_ID,
  environment,
  type AuthNCodeExchangeRequest,
  type CodeExchangeRequest,
  type RefreshRequest,
  type TokenAnswer,
  type TokenEntry,
  type TokenResponse,
} from '@frame/contracts';
import { joinUrl } from '@frame/http';
import { catchError, map, of, timeout, type Observable } from 'rxjs';
import type { SignInAttempt } from './sign-in-attempt.service';
import { claimsOf, endOf, lifetimeOf } from './token-entry';

type TokenTexts = { [Token in 'access_token' | 'refresh_token' | 'id_token']?: string | null };

/** The app's OpenID Connect client: requests to the servers, without the store or navigation. */
@Injectable({ providedIn: 'root' })
export class OidcService {
  // Without the interceptors: one answers requests to the gateway by itself if no user is signed in, another would
  // react to a refused sign-out by signing the user out again.
  private readonly http = new HttpClient(inject(HttpBackend));
  private readonly requestTimeout = inject(environment).defaultRequestTimeout;

  /** Exchanges an authorisation code for tokens. Null if none were issued. */
  authByCode(
    { authorizationCode, issuerUri, gatewayUrl }: { authorizationCode: string; issuerUri: string; gatewayUrl: string },
    attempt: SignInAttempt,
  ): Observable<TokenResponse | null> {
    const request: CodeExchangeRequest = { ...exchangeFields(authorizationCode, attempt), iss: issuerUri };
    return this.askForTokens(joinUrl(gatewayUrl, AuthPath.codeExchange), request);
  }

  /** The same at the AuthN identity service. */
  authByAuthNCode(
    { authorizationCode, state, authNUrl }: { authorizationCode: string; state: string; authNUrl: string },
    attempt: SignInAttempt,
  ): Observable<TokenResponse | null> {
    const request: AuthNCodeExchangeRequest = { ...exchangeFields(authorizationCode, attempt), state };
    return this.askForTokens(joinUrl(authNUrl, AUTHN_CODE_EXCHANGE_PATH), request);
  }

  /** New tokens, or null if none were issued. A refresh token can be used only once; the response has the next one. */
  authByRefreshToken(
    gatewayUrl: string,
    { refresh_token, username }: { refresh_token: string; username: string },
  ): Observable<TokenResponse | null> {
    const request: RefreshRequest = {
      grant_type: 'refresh_token',
      client_id: OAUTH_CLIENT_ID,
      refresh_token,
      username,
    };
    return this.askForTokens(joinUrl(gatewayUrl, AuthPath.refresh), request);
  }

  /** Whether the access token was revoked. Never fails. */
  revokeAuthToken(gatewayUrl: string, accessToken: string): Observable<boolean> {
    return this.post<unknown>(joinUrl(gatewayUrl, AuthPath.revoke), { token: accessToken }).pipe(
      map(answer => answer === true),
      catchError(() => of(false)),
    );
  }

  /** Emits once the identity session has ended. */
  endIdentitySession(gatewayUrl: string, idToken: string): Observable<true> {
    return this.post<unknown>(joinUrl(gatewayUrl, AuthPath.endSession), { id_token_hint: idToken }).pipe(
      map(() => true as const),
    );
  }

  /** Reads the claims of tokens that the app already has. */
  handleAuthResponse(tokens: TokenTexts): TokenResponse {
    return this.describe(tokens, endOf);
  }

  private askForTokens(url: string, request: object): Observable<TokenResponse | null> {
    return this.post<TokenAnswer | null>(url, request).pipe(
      map(answer => {
        if (!answer?.access_token) return null;
        const response = this.describe(answer, endOfNewToken);
        const seconds = Number(answer.expires_in);
        if (seconds) response.accessToken!.expiresAt = Date.now() + seconds * 1000;
        return response;
      }),
    );
  }

  private describe(tokens: TokenTexts, end: (token: string) => number | null): TokenResponse {
    const entry = (value: string | null | undefined): TokenEntry | null =>
      value ? { value, expiresAt: end(value) } : null;
    const access = claimsOf(tokens.access_token);
    const id = claimsOf(tokens.id_token);
    return {
      accessToken: entry(tokens.access_token),
      refreshToken: entry(tokens.refresh_token),
      idToken: entry(tokens.id_token),
      subject: textOf(access?.sub ?? id?.sub),
      userName: textOf(access?.['username'] ?? id?.['preferred_username']),
      languageTag: textOf(id?.['locale']),
    };
  }

  private post<Answer>(url: string, fields: object): Observable<Answer> {
    const body = new URLSearchParams(fields as Record<string, string>).toString();
    return this.http
      .post<Answer>(url, body, { headers: { 'Content-Type': FORM_CONTENT_TYPE } })
      .pipe(timeout(this.requestTimeout));
  }
}

const exchangeFields = (code: string, { verifier, redirectUri }: SignInAttempt) => ({
  grant_type: 'authorization_code' as const,
  client_id: OAUTH_CLIENT_ID,
  code,
  code_verifier: verifier,
  redirect_uri: redirectUri,
});

/** Calculated from its lifetime, so that it isn't taken for expired if the phone's clock is wrong. */
function endOfNewToken(token: string): number | null {
  const lifetime = lifetimeOf(token);
  return lifetime === null ? endOf(token) : Date.now() + lifetime;
}

const textOf = (claim: unknown): string | null => (typeof claim === 'string' && claim ? claim : null);
