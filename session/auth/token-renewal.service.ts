import { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { runningInLumeno, type AuthTokens, type TokenEntry, type TokenResponse } from '@frame/contracts';
import { retryStrategy } from '@frame/http';
import { Store } from '@ngrx/store';
import { EMPTY, catchError, defer, map, of, switchMap, throwError, type Observable } from 'rxjs';
import { authFeature } from './auth.slice';
import { LumenoTokensService } from './lumeno-tokens.service';
import { OidcService } from './oidc.service';
import { SessionOfPageService } from './session-of-page.service';
import { hasValue, isUsable } from './token-entry';

interface Session {
  tokens: AuthTokens;
  userName: string | null;
}

/** Gets new tokens for a session, only once for all web views. */
@Injectable({ providedIn: 'root' })
export class TokenRenewalService {
  private readonly oidcService = inject(OidcService);
  private readonly lumenoTokens = inject(LumenoTokensService);
  private readonly sessionOfPage = inject(SessionOfPageService);
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly tokens = inject(Store).selectSignal(authFeature.selectTokens);

  /**
   * The new tokens, or null if none were issued. Completes without a value if the session has ended meanwhile.
   *
   * Inside the shell, the drawer's handler may try first: if this page were closed before the response arrives, the
   * refresh token would be lost, since it can be used only once.
   */
  renew(gatewayUrl: string, session: Session): Observable<TokenResponse | null> {
    if (!this.runningInLumeno || !hasValue(session.tokens.accessToken)) return this.renewHere(gatewayUrl, session);
    return defer(() => this.lumenoTokens.askHandlerToRenew(session.tokens.accessToken?.value)).pipe(
      switchMap(() => this.renewHere(gatewayUrl, session)),
    );
  }

  /** Like `renew`, but without waiting for the handler. */
  renewHere(gatewayUrl: string, { tokens, userName }: Session): Observable<TokenResponse | null> {
    const username = userName ?? '';
    if (!this.runningInLumeno) {
      return this.askForThisSession(gatewayUrl, tokens.refreshToken?.value, username);
    }
    return this.lumenoTokens.inTurn(() =>
      this.lumenoTokens.read().pipe(
        switchMap(stored => {
          const held = this.responseOf(stored);
          // Another web view has renewed the tokens meanwhile.
          if (held.accessToken?.value !== tokens.accessToken?.value && isUsable(held.accessToken)) {
            return this.ifOfThisSession(held);
          }
          return this.askForThisSession(gatewayUrl, held.refreshToken?.value, held.userName ?? username);
        }),
      ),
    );
  }

  /**
   * Ignores the response, even an error, if another refresh token has been stored meanwhile: another user may have
   * signed in. If the session goes on, emits its stored tokens then.
   */
  private askForThisSession(gatewayUrl: string, sent: string | null | undefined, username: string) {
    return this.ask(gatewayUrl, sent, username).pipe(
      map(response => of(response)),
      catchError((error: unknown) => of(throwError(() => error))),
      switchMap(outcome$ =>
        this.storedTokens().pipe(
          switchMap(stored => {
            if ((stored?.refreshToken?.value ?? '') === (sent ?? '')) return outcome$;
            const held = this.responseOf(stored);
            return isUsable(held.accessToken) ? this.ifOfThisSession(held) : EMPTY;
          }),
        ),
      ),
    );
  }

  private ifOfThisSession(held: TokenResponse): Observable<TokenResponse> {
    return this.sessionOfPage.includes(held) ? of(held) : EMPTY;
  }

  private storedTokens(): Observable<Partial<AuthTokens> | null> {
    if (!this.runningInLumeno) return of(this.tokens());
    // If the shell doesn't answer, use the store, which has a copy of the stored tokens.
    return this.lumenoTokens.read().pipe(catchError(() => of(this.tokens())));
  }

  /**
   * Tries again after a short network failure, for the writes that wait for the token: nothing else repeats them. If the
   * server has already received the refresh token, it refuses it now, as it would at the next request.
   */
  private ask(gatewayUrl: string, refreshToken: string | null | undefined, username: string) {
    return this.oidcService
      .authByRefreshToken(gatewayUrl, { refresh_token: refreshToken ?? '', username })
      .pipe(retryStrategy({ retryIf: isPassing }));
  }

  /** Reads the claims of the tokens stored in the shell, and keeps the times at which they expire by the phone's clock. */
  responseOf(stored: Partial<AuthTokens> | null): TokenResponse {
    const { accessToken = null, refreshToken = null, idToken = null } = stored ?? {};
    const response = this.oidcService.handleAuthResponse({
      access_token: accessToken?.value,
      refresh_token: refreshToken?.value,
      id_token: idToken?.value,
    });
    const orNone = (entry: TokenEntry | null) => (hasValue(entry) ? entry : null);
    return {
      ...response,
      accessToken: orNone(accessToken),
      refreshToken: orNone(refreshToken),
      idToken: orNone(idToken),
    };
  }
}

const isPassing = (error: unknown) => error instanceof HttpErrorResponse && (error.status === 0 || error.status >= 500);
