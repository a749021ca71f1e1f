import { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { runningInLumeno, type AuthTokens, type TokenResponse } from '@frame/contracts';
import { retryStrategy } from '@frame/http';
import { of, switchMap, type Observable } from 'rxjs';
import { LumenoTokensService } from './lumeno-tokens.service';
import { OidcService } from './oidc.service';
import { isUsable } from './token-entry';

/** Gets new tokens for a session, once for all web views. */
@Injectable({ providedIn: 'root' })
export class TokenRenewalService {
  private readonly oidcService = inject(OidcService);
  private readonly lumenoTokens = inject(LumenoTokensService);
  private readonly runningInLumeno = inject(runningInLumeno);

  /** The new tokens, or null when none were issued. */
  renew(
    gatewayUrl: string,
    { tokens, userName }: { tokens: AuthTokens; userName: string | null },
  ): Observable<TokenResponse | null> {
    const username = userName ?? '';
    if (!this.runningInLumeno) {
      return this.ask(gatewayUrl, tokens.refreshToken?.value, username);
    }
    return this.lumenoTokens.inTurn(() =>
      this.lumenoTokens.read().pipe(
        switchMap(stored => {
          const held = this.responseOf(stored);
          // Another web view has been here in the meantime.
          if (held.accessToken?.value !== tokens.accessToken?.value && isUsable(held.accessToken)) return of(held);
          return this.ask(gatewayUrl, held.refreshToken?.value, held.userName ?? username);
        }),
      ),
    );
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
