/*
 * Reads flags from the gateway in three variants: for the signed-in user, before the sign-in, and
 * for one employee of a company. Each takes the current address, sends a request with retries and
 * turns the answer into flags whose ids are still unchecked. They differ in how they fail: the
 * load before the sign-in gives null, while the other two pass the error on to the caller.
 */
import { HttpClient, HttpContext } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { apiBaseUrl$ } from '@frame/contracts/injection-tokens';
import { LoggerService } from '@frame/contracts/logger';
import { retryRead } from '@frame/http/retry-strategy';
import { FAILS_WHEN_OUTDATED } from '@frame/http/failure.interceptors';
import { joinUrl, query } from '@frame/http/paths';
import { catchError, map, of, switchMap, take, tap, throwError, type Observable } from 'rxjs';
import { FeatureFlagSource, type GatewayFlag, type UncheckedFeatureFlag } from './feature-flag';

const PATH = 'api/v1/featureflags';
const RETRIEVED = 'Retrieved user-specific feature flags from server.';
const NO_GATEWAY = 'Could not determine feature flags endpoint: No mobile gateway service instance.';
const FAILED = 'PlFeatureFlagsService: Error getting feature flags from server';

/** Loads feature flags from the company's gateway. */
@Injectable({ providedIn: 'root' })
export class PlFeatureFlagsService {
  private readonly apiBaseUrl$ = inject(apiBaseUrl$);
  private readonly http = inject(HttpClient);
  private readonly logger = inject(LoggerService);

  get(): Observable<UncheckedFeatureFlag[]> {
    return this.gatewayUrl().pipe(
      switchMap(url => {
        if (!url) {
          this.logger.error(NO_GATEWAY);
          return invalidGateway();
        }
        return this.request(joinUrl(url, PATH)).pipe(
          tap(flags => this.logger.debug(RETRIEVED, { context: flags })),
          catchError((error: unknown) => {
            // Logged here and thrown again, so the caller still learns of the failure.
            this.logger.error(FAILED, { error });
            return throwError(() => error);
          }),
        );
      }),
    );
  }

  /** The flags before the sign-in, or null if they can't be loaded. */
  getPreLogin(): Observable<UncheckedFeatureFlag[] | null> {
    return this.gatewayUrl().pipe(
      switchMap(url => {
        if (!url) {
          this.logger.error(NO_GATEWAY);
          // Null tells a failed load from an empty list, which means that the server named no
          // flags.
          return of(null);
        }
        return this.request(joinUrl(url, PATH, 'pre-login')).pipe(
          tap(flags => this.logger.debug('Retrieved pre-login feature flags from server', { context: flags })),
          catchError((error: unknown) => {
            this.logger.warn('PlFeatureFlagsService: Error getting pre-login feature flags from server', { error });
            return of(null);
          }),
        );
      }),
    );
  }

  /** What the signed-in user may see or do for an employee of a company. */
  getQualifiedFeatureFlags(eeid: string, coid: string, ids: readonly string[]): Observable<UncheckedFeatureFlag[]> {
    return this.gatewayUrl().pipe(
      switchMap(url => {
        if (!url) return invalidGateway();
        // For ANN and ACME the address ends in "?qualifiedForEeid=ANN&qualifiedForCoid=ACME".
        const address = joinUrl(url, PATH) + query({ qualifiedForEeid: eeid, qualifiedForCoid: coid });
        // The wanted ids travel in a header, joined by commas, such as "CORE_TEAM_VIEW,GOALS".
        return this.request(address, { 'X-Feature-Flags': ids.join(',') }).pipe(
          tap(() => this.logger.debug(RETRIEVED)),
          catchError((error: unknown) => {
            this.logger.warn(FAILED, { error });
            return throwError(() => error);
          }),
        );
      }),
    );
  }

  /** Returns no flags if the response isn't a list. */
  normalizeGatewayFlags(items: GatewayFlag[] | null | undefined): UncheckedFeatureFlag[] {
    if (!Array.isArray(items)) return [];
    // `{ key: 'GOALS', active: true }` becomes the flag GOALS with the value true and the server
    // as its source.
    return items.map(({ key, active }) => ({ id: key, value: active, source: FeatureFlagSource.SERVER }));
  }

  /**
   * Waits for the first address and then completes. Without `take(1)`, a later change of the
   * address would make `switchMap` send the request again.
   */
  private gatewayUrl() {
    return this.apiBaseUrl$.pipe(take(1));
  }

  private request(address: string, headers: Record<string, string> = {}) {
    const context = new HttpContext().set(FAILS_WHEN_OUTDATED, true);
    // The retries come before the callers' `catchError`, so a failure is logged once, after the
    // last attempt, and not at all if a retry succeeds. An answer that isn't a list becomes an
    // empty one and causes no error.
    return this.http.get<GatewayFlag[] | null>(address, { headers, context }).pipe(
      retryRead(),
      map(items => this.normalizeGatewayFlags(items)),
    );
  }
}

/**
 * Defined below the class that uses it, which works because it is called when a request is made,
 * long after the constant has been set.
 */
const invalidGateway = () => throwError(() => new Error('Invalid gateway url.'));
