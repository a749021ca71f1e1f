import { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { runningInLumeno, type AuthTokens, type TokenResponse } from '@frame/contracts';
import { retryStrategy } from '@frame/http';
import { Store } from '@ngrx/store';
import { EMPTY, catchError, defer, map, of, switchMap, throwError, type Observable } from 'rxjs';
import { authFeature } from './auth.reducer';
import { LumenoTokensService } from './lumeno-tokens.service';
import { OidcService } from './oidc.service';
import { hasValue, isUsable } from './token-entry';

interface Session {
  tokens: AuthTokens;
  userName: string | null;
}

/** Gets new tokens for a session, once for all web views. */
@Injectable({ providedIn: 'root' })
export class TokenRenewalService {
  private readonly oidcService = inject(OidcService);
  private readonly lumenoTokens = inject(LumenoTokensService);
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly tokens = inject(Store).selectSignal(authFeature.selectTokens);

  /**
   * The new tokens, or null when none were issued. Ends without a value when the session has ended meanwhile.
   *
   * Inside the shell the drawer's handler gets the first try: this page may be left before the answer comes, and the
   * refresh token would be spent for nothing.
   */
  renew(gatewayUrl: string, session: Session): Observable<TokenResponse | null> {
    if (!this.runningInLumeno || !hasValue(session.tokens.accessToken)) return this.renewHere(gatewayUrl, session);
    return defer(() => this.lumenoTokens.askHandlerToRenew(session.tokens.accessToken?.value)).pipe(
      switchMap(() => this.renewHere(gatewayUrl, session)),
    );
  }

  /** As `renew`, for the web view that stays. */
  renewHere(gatewayUrl: string, { tokens, userName }: Session): Observable<TokenResponse | null> {
    const username = userName ?? '';
    if (!this.runningInLumeno) {
      return this.askForThisSession(gatewayUrl, tokens.refreshToken?.value, username);
    }
    return this.lumenoTokens.inTurn(() =>
      this.lumenoTokens.read().pipe(
        switchMap(stored => {
          const held = this.responseOf(stored);
          // Another web view has been here in the meantime.
          if (held.accessToken?.value !== tokens.accessToken?.value && isUsable(held.accessToken)) return of(held);
          return this.askForThisSession(gatewayUrl, held.refreshToken?.value, held.userName ?? username);
        }),
      ),
    );
  }

  /**
   * Neither tokens nor a refusal count once the refresh token that was sent is no longer the stored one: they would be
   * taken for those of whoever has signed in since. Whoever waits then gets the tokens of the present session, if any.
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
            return isUsable(held.accessToken) ? of(held) : EMPTY;
          }),
        ),
      ),
    );
  }

  private storedTokens(): Observable<Partial<AuthTokens> | null> {
    if (!this.runningInLumeno) return of(this.tokens());
    // The store follows the shell's record, so it serves when the shell does not answer.
    return this.lumenoTokens.read().pipe(catchError(() => of(this.tokens())));
  }

  /**
   * Asks again after a short break of the connection, as a failure ends the session. Should the server have taken the
   * token already, it refuses it now: then nothing is lost that was not lost before.
   */
  private ask(gatewayUrl: string, refreshToken: string | null | undefined, username: string) {
    return this.oidcService
      .authByRefreshToken(gatewayUrl, { refresh_token: refreshToken ?? '', username })
      .pipe(retryStrategy({ retryIf: isPassing }));
  }

  /** What a record of the shell says. */
  responseOf(stored: Partial<AuthTokens> | null): TokenResponse {
    return this.oidcService.handleAuthResponse({
      access_token: stored?.accessToken?.value,
      refresh_token: stored?.refreshToken?.value,
      id_token: stored?.idToken?.value,
    });
  }
}

const isPassing = (error: unknown) => error instanceof HttpErrorResponse && (error.status === 0 || error.status >= 500);
