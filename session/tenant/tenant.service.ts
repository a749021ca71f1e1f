import { HttpClient, HttpErrorResponse, HttpHeaders } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { LoggerService, environment, type TmsTenant } from '@frame/contracts';
import { joinUrl, retryStrategy } from '@frame/http';
import { catchError, map, of, throwError, type Observable } from 'rxjs';
import { tenantConfiguration } from './tenant-configuration';

interface ParsedAccessCode {
  /** Chooses the installation of tenant management. Missing if the code has no colon. */
  prefix?: string;
  companyAccessCode: string;
}

const API_VERSION = 'v2';
const AUTHN_PREFIX = 'authn';
const PRODUCTION_PREFIX = 'prod';

/** Finds the company for an access code. Codes are case-sensitive and never trimmed. */
@Injectable({ providedIn: 'root' })
export class TenantService {
  private readonly http = inject(HttpClient);
  private readonly logger = inject(LoggerService);
  private readonly environment = inject(environment);
  private readonly configuration = inject(tenantConfiguration);

  lookupTenantByAccessCode(accessCode: string): Observable<TmsTenant> {
    const parsed = this.parsePrefixFromAccessCode(accessCode);
    if (parsed.prefix?.toLowerCase() === AUTHN_PREFIX) return of(this.configuration.authNTenant);
    return this.getTmsTenantByAccessCode(this.getTmsApiUrlByPrefix(parsed.prefix), parsed);
  }

  parsePrefixFromAccessCode(accessCode: string): ParsedAccessCode {
    const [first, second] = accessCode.split(':', 2);
    return second === undefined ? { companyAccessCode: first } : { prefix: first, companyAccessCode: second };
  }

  getTmsApiUrlByPrefix(prefix?: string): string {
    const { production, development, byPrefix } = this.configuration.tenantManagement;
    const chosen = prefix ? byPrefix.find(installation => installation.prefix === prefix) : undefined;
    return chosen?.url ?? (this.environment.production ? production : development);
  }

  isProductionTenant(accessCode: string): boolean {
    const { prefix } = this.parsePrefixFromAccessCode(accessCode);
    return !prefix || prefix === PRODUCTION_PREFIX;
  }

  /** Retries up to three times, except after a 404: then the code is unknown. */
  getTmsTenantByAccessCode(tmsApiUrl: string, parsed: ParsedAccessCode): Observable<TmsTenant> {
    // Headers can't contain such characters, so there is no such code.
    if (/[^\x20-\x7e\xa0-\xff]/.test(parsed.companyAccessCode)) {
      return throwError(() => new HttpErrorResponse({ status: 400, statusText: 'Not an access code' }));
    }
    const headers = new HttpHeaders({ 'Activation-Code': parsed.companyAccessCode });
    return this.http.get<TmsTenant | null>(joinUrl(tmsApiUrl, API_VERSION, 'activation'), { headers }).pipe(
      map(tenant => {
        if (!tenant?.id) throw new Error('The answer is not a company.');
        return tenant;
      }),
      retryStrategy({
        maxAttempts: 3,
        interval: 1000,
        retryIf: error => !(error instanceof HttpErrorResponse && error.status === 404),
        onRetry: error => this.logger.info('TenantService.lookupTenantByAccessCode: Retrying request.', { error }),
      }),
      catchError((error: unknown) => {
        this.logger.warn(`TenantService.lookupTenantByAccessCode() failed for TMS ${API_VERSION}`, {
          error,
          context: { ...parsed, tmsApiUrl },
        });
        return throwError(() => error);
      }),
    );
  }
}
