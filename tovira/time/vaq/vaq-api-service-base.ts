import { HttpErrorResponse, type HttpResponse } from '@angular/common/http';
import { inject } from '@angular/core';
import { AuthActions, apiBaseUrl$ } from '@frame/contracts';
import { GatewayClient, requiredBody, requiredList, type GatewayPath, type GatewayRequest } from '@frame/http';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { acceptedAnswer, type ValidationAnswer } from '@tovira/ui/forms/validation-issues';
import { combineLatest, filter, map, switchMap, take, takeUntil, tap, type Observable } from 'rxjs';
import { selectCompanyOfVaqRequest } from './personas/vaq-personas.slice';
import { readAnswer } from './vaq-answers';
import { VAQ_COMPANY_HEADER } from './vaq-api';
import type { VaqProduct } from './vaq-values';

export interface VaqGatewayAndHeaders {
  gatewayUrl: string;
  headers: Record<string, string>;
}

interface VaqRequest extends GatewayRequest {
  /** For lists that a whole company shares: whose company. Without it, the area's current one. */
  personaId?: string;
}

/**
 * The base class of the vaq clients. A request for a persona goes to that persona's company, others to the area's current
 * company. They wait until there is one.
 */
export abstract class VaqApiServiceBase {
  private readonly gateway = inject(GatewayClient);
  private readonly gatewayUrl$ = inject(apiBaseUrl$).pipe(filter(Boolean));
  private readonly companies = inject(Store);
  private readonly signedOut$ = inject(Actions).pipe(ofType(AuthActions.Logout));

  mobileGatewayAndHeaders(area: VaqProduct, personaId?: string): Observable<VaqGatewayAndHeaders> {
    const companyId$ = this.companies.select(selectCompanyOfVaqRequest(area, personaId)).pipe(filter(Boolean));
    return combineLatest([this.gatewayUrl$, companyId$]).pipe(
      take(1),
      // Requests that are still waiting must not be sent for the next user.
      takeUntil(this.signedOut$),
      map(([gatewayUrl, coId]) => ({
        gatewayUrl,
        headers: { 'Content-Type': 'application/json', [VAQ_COMPANY_HEADER]: coId },
      })),
    );
  }

  protected get<T>(area: VaqProduct, path: GatewayPath, options?: VaqRequest): Observable<T> {
    const bodyOf = options?.mayBeEmpty ? ({ body }: HttpResponse<T>) => body as T : requiredBody;
    return this.request<T>(area, 'GET', path, options).pipe(map(bodyOf), map(readAnswer));
  }

  /** Like that of `GatewayClient`. */
  protected getList<Row>(area: VaqProduct, path: GatewayPath, options?: VaqRequest): Observable<Row[]> {
    return this.request<Row[]>(area, 'GET', path, options).pipe(map(requiredList), map(readAnswer));
  }

  /**
   * Any successful answer means that the change is made, unless it has messages that are errors. It may be empty. Status
   * 207 counts as a failure: a part of the change, such as the approval of one of many timesheets, was refused.
   */
  protected send<T = unknown>(
    area: VaqProduct,
    method: string,
    path: GatewayPath,
    options?: GatewayRequest,
  ): Observable<T | null> {
    return this.request<T>(area, method, path, options).pipe(
      tap(({ status, url, body }) => {
        acceptedAnswer(body as ValidationAnswer | null);
        if (status === 207) throw new HttpErrorResponse({ status, url: url ?? undefined, error: body });
      }),
      map(({ body }) => readAnswer(body)),
    );
  }

  private request<T>(area: VaqProduct, method: string, path: GatewayPath, { personaId, ...options }: VaqRequest = {}) {
    const persona = personaId ?? options.params?.['personaId'] ?? options.query?.['personaId'];
    return this.mobileGatewayAndHeaders(area, persona ? String(persona) : undefined).pipe(
      switchMap(({ headers }) =>
        this.gateway.request<T>(method, path, { ...options, headers: { ...headers, ...options.headers } }),
      ),
    );
  }
}
