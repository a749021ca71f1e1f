import { HttpClient, HttpContext } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { LoggerService, apiBaseUrl$, type TmsTenant } from '@frame/contracts';
import { GATEWAY_CLIENT_NAME } from '@frame/contracts/sign-in';
import { FAILS_WHEN_OUTDATED, getMobileGatewayUrl, joinUrl, retryRead } from '@frame/http';
import { Store } from '@ngrx/store';
import { catchError, defer, of, switchMap, take, throwError, type Observable } from 'rxjs';
import type { PreLoginCompSettings } from './comp-settings.actions';
import { compSettingsFeature } from './comp-settings.slice';

/** Used if the settings can't be loaded. Never store them. */
export const defaultCompSettings: PreLoginCompSettings = { mobileAppEnabled: true, realmClientId: GATEWAY_CLIENT_NAME };

type RequestOptions = NonNullable<Parameters<HttpClient['get']>[1]>;

/** The company's settings and its general information, from its mobile gateway. */
@Injectable({ providedIn: 'root' })
export class CompSettingsService {
  private readonly http = inject(HttpClient);
  private readonly store = inject(Store);
  private readonly logger = inject(LoggerService);
  private readonly apiBaseUrl$ = inject(apiBaseUrl$);

  /** The current company's settings. Never fails. */
  getPreLoginCompSettings(): Observable<PreLoginCompSettings> {
    return this.withCurrentController(controller => this.preLoginCompSettingsFrom(controller)).pipe(
      catchError((error: unknown) => this.handleGetCompSettingsError(error)),
    );
  }

  /** The settings of a company that isn't the current one yet. Fails if they can't be loaded, even after retries. */
  getPreLoginCompSettingsFor(tenant: TmsTenant): Observable<PreLoginCompSettings> {
    // The gateways of these companies can't be used before the sign-in.
    if (tenant.pkceAuthFlow) return of({ ...defaultCompSettings, oneMobileAppEnabled: true });
    return defer(() =>
      this.preLoginCompSettingsFrom(this.companyControllerUrlFrom(getMobileGatewayUrl(tenant)), {
        headers: { 'X-Tenant-Id': tenant.id },
      }),
    ).pipe(
      retryRead(),
      catchError((error: unknown) => {
        // The caller would take the server's own error for an answer about the access code.
        const message = 'CompSettingsService: the company’s settings can’t be loaded.';
        return throwError(() => new Error(message, { cause: error }));
      }),
    );
  }

  getCompanyInfo(): Observable<unknown> {
    return this.withCurrentController(controller => this.http.get(joinUrl(controller, 'current/info')));
  }

  /** The company's settings that are known before the sign-in. @public */
  getCompSettings(): Observable<PreLoginCompSettings | null> {
    return this.store.select(compSettingsFeature.selectSettingsValue);
  }

  /** What the unified API knows about the company. @public */
  getUnifiedApiCompanyInfo(): Observable<unknown> {
    return this.store.select(compSettingsFeature.selectCompanyInfoValue);
  }

  /** When that information was loaded, in milliseconds since 1970. @public */
  getUnifiedApiCompanyInfoLoadedOn(): Observable<number | null> {
    return this.store.select(compSettingsFeature.selectCompanyInfoLoadedOn);
  }

  /** Why that information couldn't be loaded. @public */
  getUnifiedApiCompanyInfoError(): Observable<unknown> {
    return this.store.select(compSettingsFeature.selectCompanyInfoError);
  }

  /** The id of the company that the information is about. @public */
  getUnifiedApiCompanyInfoTenantId(): Observable<string | null> {
    return this.store.select(compSettingsFeature.selectCompanyInfoTenantId);
  }

  companyControllerUrlFrom(gatewayUrl: string | null): string {
    if (!gatewayUrl) throw new Error('CompSettingsService: the company has no mobile gateway.');
    return joinUrl(gatewayUrl, '/api/v1/companies/');
  }

  preLoginCompSettingsFrom(controllerUrl: string, options: RequestOptions = {}): Observable<PreLoginCompSettings> {
    // An empty response would mean that the company has disabled the app.
    const context = new HttpContext().set(FAILS_WHEN_OUTDATED, true);
    const url = joinUrl(controllerUrl, 'master/settings/pre-login');
    return this.http.get<PreLoginCompSettings>(url, { ...options, context });
  }

  handleGetCompSettingsError(error: unknown): Observable<PreLoginCompSettings> {
    this.logger.warn('CompSettingsService: Error getting pre-login comp settings from server.', { error });
    return of(defaultCompSettings);
  }

  private withCurrentController<T>(request: (controllerUrl: string) => Observable<T>): Observable<T> {
    return this.apiBaseUrl$.pipe(
      take(1),
      switchMap(gatewayUrl => request(this.companyControllerUrlFrom(gatewayUrl))),
    );
  }
}
