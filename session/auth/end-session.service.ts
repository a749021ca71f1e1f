import { Injectable, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { apiBaseUrl$, type TokenEntry } from '@frame/contracts';
import { EMPTY, filter, type Observable } from 'rxjs';
import { LumenoTokensService } from './lumeno-tokens.service';
import { OidcService } from './oidc.service';

/**
 * Ends a session in the shell and at the company's servers. Two use it: `SignOutEffects` in the apps, and in the drawer
 * `handlers/tov/session.effects.ts`, which is there even if no page of the main product is open.
 */
@Injectable({ providedIn: 'root' })
export class EndSessionService {
  private readonly oidcService = inject(OidcService);
  private readonly lumenoTokens = inject(LumenoTokensService);

  /** The last known one: a session outlives its company in the store. */
  readonly gatewayUrl = toSignal(inject(apiBaseUrl$).pipe(filter(Boolean)));

  /** Signs all web views out. A refresh token may stay, so that the user can unlock the app again. */
  clearTokensInLumeno(refreshToken: TokenEntry | null): void {
    this.lumenoTokens.write({ accessToken: null, refreshToken, idToken: null });
  }

  /** Whether the token was revoked. Completes without a value if there is no token or no gateway. */
  revokeAccessToken(token: string | null | undefined): Observable<boolean> {
    const gatewayUrl = this.gatewayUrl();
    return token && gatewayUrl ? this.oidcService.revokeAuthToken(gatewayUrl, token) : EMPTY;
  }

  /** Ends the session at the identity server: the next user must enter their password. */
  endIdentitySession(idToken: string, gatewayUrl = this.gatewayUrl()): Observable<true> {
    return gatewayUrl ? this.oidcService.endIdentitySession(gatewayUrl, idToken) : EMPTY;
  }
}
