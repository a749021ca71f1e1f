/*
 * Prepares an authorization-code request with PKCE and builds the address that carries it. `start`
 * comes first: it records the attempt and returns the challenge, the state, the return address and
 * whether a password is due. `addressOf` then puts these into the query. Opening the address is
 * left to the caller. Both methods read the tenant and the re-authentication flag afresh, so a
 * request fits its address only if neither changes in between.
 */
import { Injectable, inject } from '@angular/core';
import {
  OAUTH_CLIENT_ID,
  OAUTH_SCOPES,
  appReturnAddress,
  currentTenant$,
  pageWindow,
  runningInLumeno,
} from '@frame/contracts';
import { StateSyncService } from '@frame/state';
import { Store } from '@ngrx/store';
import { firstValueFrom } from 'rxjs';
import { SignInProblem } from './auth-constants';
import { authFeature } from './auth.slice';
import { LumenoTokensService } from './lumeno-tokens.service';
import { openIdConfigFeature } from './open-id-config.slice';
import { OpenIdConfigService } from './open-id-config.service';
import { identityBrowserOf } from './reauthentication-window.service';
import { SignInAttemptService } from './sign-in-attempt.service';
import { hasValue } from './token-entry';

interface AuthorizationRequest {
  /** The PKCE code challenge. */
  challenge: string;
  /**
   * If null, the query gets no `state` parameter.
   */
  state: string | null;
  /**
   * The same value goes into the recorded attempt and into the query, because OAuth expects the
   * later exchange of the code to repeat it exactly.
   */
  redirectUri: string;
  /**
   * True asks the server for a fresh login even if it still has a session for the user.
   */
  isPasswordDue: boolean;
}

/** Asks the company's identity server to sign the user in, and to return to the app with a code. */
@Injectable({ providedIn: 'root' })
export class AuthorizationRequestService {
  private readonly openIdConfig = inject(OpenIdConfigService);
  private readonly attempts = inject(SignInAttemptService);
  private readonly lumenoTokens = inject(LumenoTokensService);
  private readonly currentTenant$ = inject(currentTenant$);
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly page = inject(pageWindow);
  private readonly stateSync = inject(StateSyncService);
  private readonly store = inject(Store);
  private readonly userLoggedOut = this.store.selectSignal(authFeature.selectUserLoggedOut);
  private readonly isReauthenticating = this.store.selectSignal(authFeature.selectIsReauthenticating);
  private readonly userName = this.store.selectSignal(authFeature.selectUserName);
  private readonly heldIssuer = this.store.selectSignal(openIdConfigFeature.selectIssuer);

  /** The scheme of the addresses that open the app on a phone. */
  readonly appScheme = this.runningInLumeno ? 'lumeno' : 'tovira';

  async start(): Promise<AuthorizationRequest> {
    const isOnPhone = Boolean(identityBrowserOf(this.page));
    const leavesPage = !isOnPhone && !this.isReauthenticating();
    // If the page is about to be left, the attempt has to survive that. This is checked before
    // anything is recorded, so blocked storage stops the sign-in here and not after the user comes
    // back.
    if (leavesPage && !(await this.attempts.outlivePage())) throw new Error(SignInProblem.StorageBlocked);
    const tenant = await firstValueFrom(this.currentTenant$);
    const isAuthN = tenant?.authN === true;
    const { origin, pathname } = this.page.location;
    // Outside the phone's identity browser, this is the page's own address without query and
    // fragment: a page at `/start?x=1` gives the path `/start`.
    const redirectUri = isOnPhone
      ? appReturnAddress(this.appScheme, isAuthN ? 'authn-callback' : 'oauth-callback')
      : origin + pathname;
    // A re-authentication settles this at once. The slower look for an earlier sign-out runs only
    // without one.
    const isPasswordDue = this.isReauthenticating() || (await this.hasSignedOut());
    const proof = await this.attempts.start({
      tenantId: tenant?.id ?? null,
      issuer: this.heldIssuer(),
      redirectUri,
      isPasswordDue,
      withState: isAuthN,
    });
    return { ...proof, redirectUri, isPasswordDue };
  }

  /** The identity server's address with the request in its query. */
  async addressOf({ challenge, state, redirectUri, isPasswordDue }: AuthorizationRequest): Promise<string> {
    // The page's address is the base for a relative endpoint: `/authorize` resolves to the app's
    // own origin. An absolute endpoint ignores the base.
    const address = new URL(await this.authorizationEndpoint(), this.page.location.href);
    // Other schemes, such as `javascript:`, stop here and are not returned for opening.
    if (!/^https?:$/.test(address.protocol)) throw new Error('The identity server has no web address.');
    // False or empty unless a named user is re-authenticating; the spread below then adds no
    // `login_hint`.
    const hint = this.isReauthenticating() && this.userName();
    const query = {
      client_id: OAUTH_CLIENT_ID,
      response_type: 'code',
      scope: OAUTH_SCOPES,
      redirect_uri: redirectUri,
      code_challenge: challenge,
      code_challenge_method: 'S256',
      ...(state && { state }),
      ...(hint && { login_hint: hint }),
      // Users could remove `prompt` from this address. Because of `max_age`, the id token tells whether they have.
      ...(isPasswordDue && { prompt: 'login', max_age: '0' }),
    };
    // `set` encodes the value and replaces a parameter of the same name. Other parameters that the
    // endpoint already has are kept.
    for (const [name, value] of Object.entries(query)) address.searchParams.set(name, value);
    return address.href;
  }

  /**
   * Rejects without a tenant or an identity address, and `addressOf` passes the rejection on to
   * its caller.
   */
  private async authorizationEndpoint(): Promise<string> {
    const tenant = await firstValueFrom(this.currentTenant$);
    const identityUrl = await firstValueFrom(this.openIdConfig.currentTenantIdentityUrl$);
    if (!tenant || !identityUrl) throw new Error('The company has no identity server.');
    return firstValueFrom(
      tenant.authN
        ? this.openIdConfig.getAuthNEndpoint(identityUrl)
        : this.openIdConfig.getSafeAuthorizationEndpoint(identityUrl, tenant.id),
    );
  }

  /** After a sign-out the server may still have a session, if it couldn't be reached. */
  private async hasSignedOut(): Promise<boolean> {
    if (this.userLoggedOut()) return true;
    // The user may have signed out in another tab, or in another web view.
    if (!this.runningInLumeno) {
      // Only an explicit true counts, so a missing entry doesn't force a login.
      const forAllTabs = await firstValueFrom(this.stateSync.fetchState());
      return forAllTabs['auth.userLoggedOut'] === true;
    }
    // A failed read becomes null and doesn't count as a sign-out. Only an entry that exists but
    // has no access token does.
    const stored = await firstValueFrom(this.lumenoTokens.read()).catch(() => null);
    return stored !== null && !hasValue(stored.accessToken);
  }
}
