/*
 * Works out the addresses at which a company's users sign in. The company's identity address is
 * trimmed and, for some hosts, extended by "/v2"; together with the company's id it makes the
 * issuer, the base of both the discovery document's address and the fallback sign-in address. An
 * endpoint from the document in the store takes precedence over a fallback. The service fetches
 * the document but leaves storing it to the effects.
 */
import { HttpClient } from '@angular/common/http';
import { Injectable, InjectionToken, inject } from '@angular/core';
import { LoggerService, TmsServiceCode, currentTenant$, tenantServiceUrl } from '@frame/contracts';
import { pathSegment, retryRead } from '@frame/http';
import { Store } from '@ngrx/store';
import { catchError, distinctUntilChanged, map, take, throwError, withLatestFrom, type Observable } from 'rxjs';
import { openIdConfigFeature, type OpenIdConfig } from './open-id-config.slice';

/** Identity servers whose endpoints are under "/v2": the ends of their host names, in lower case. */
export const versionedIdentityHosts = new InjectionToken<readonly string[]>('versionedIdentityHosts', {
  providedIn: 'root',
  // With an empty list no address gets "/v2", so an app has to provide its own list to have any
  // host versioned.
  factory: () => [],
});

/** Where a company's users sign in. */
@Injectable({ providedIn: 'root' })
export class OpenIdConfigService {
  private readonly http = inject(HttpClient);
  private readonly store = inject(Store);
  private readonly logger = inject(LoggerService);
  private readonly currentTenant$ = inject(currentTenant$);
  private readonly versionedHosts = inject(versionedIdentityHosts);

  readonly currentTenantIdentityUrl$: Observable<string | null> = this.currentTenant$.pipe(
    map(tenant => tenantServiceUrl(tenant, TmsServiceCode.identity)),
    distinctUntilChanged(),
    map(url => url && this.updateIdentityUrl(url)),
  );

  readonly currentTenantIssuerUri$: Observable<string | null> = this.currentTenantIdentityUrl$.pipe(
    withLatestFrom(this.currentTenant$),
    map(([identityUrl, tenant]) => (identityUrl && tenant?.id ? issuerOf(identityUrl, tenant.id) : null)),
  );

  /**
   * Only an error that gets past retryRead is logged. It is thrown again because the load effect
   * has to turn it into a failure action.
   */
  getOpenIdConfig(issuerUri: string): Observable<OpenIdConfig> {
    return this.http.get<OpenIdConfig>(`${issuerUri}/.well-known/openid-configuration`).pipe(
      retryRead(),
      catchError((error: unknown) => {
        this.logger.warn('OpenIdConfigService: Error getting OpenID Configuration from server.', { context: error });
        return throwError(() => error);
      }),
    );
  }

  updateIdentityUrl(url: string): string {
    const trimmed = url.replace(/\/+$/, '');
    const isVersioned = this.versionedHosts.some(ending => trimmed.toLowerCase().endsWith(ending));
    return isVersioned ? `${trimmed}/v2` : trimmed;
  }

  /** Where users sign in at a company without the AuthN service. Works without the discovery document, too. */
  getSafeAuthorizationEndpoint(identityUrl: string, tenantId: string): Observable<string> {
    return this.heldAuthorizationEndpoint().pipe(
      map(endpoint => {
        if (endpoint) return endpoint;
        const normalized = this.updateIdentityUrl(identityUrl);
        this.logger.warn(`OpenID Config not available, using fallback authorization endpoint: ${normalized}`);
        return `${issuerOf(normalized, tenantId)}/authorize`;
      }),
    );
  }

  getAuthNEndpoint(authNUrl: string): Observable<string> {
    return this.heldAuthorizationEndpoint().pipe(map(endpoint => endpoint ?? `${authNUrl}/authorize`));
  }

  /**
   * Takes one reading and completes, so a document that arrives later doesn't alter an address
   * already given out. Null while the document is loading, after a failure, or if it lacks the
   * field.
   */
  private heldAuthorizationEndpoint(): Observable<string | null> {
    return this.store.select(openIdConfigFeature.selectAuthorizationEndpoint).pipe(take(1));
  }
}

const issuerOf = (identityUrl: string, tenantId: string) => `${identityUrl}/oauth2/t/${pathSegment(tenantId)}`;
