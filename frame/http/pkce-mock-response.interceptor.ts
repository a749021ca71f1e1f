import { HttpHeaders, HttpResponse } from '@angular/common/http';
import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { apiBaseUrl$, isPkceAuthFlow$, tenantId$ } from '@frame/contracts';
import { combineLatest, of, switchMap, take, type Observable } from 'rxjs';

/** The response to all requests: allows the app, and has no feature flags. */
const PKCE_ANSWER = { mobileAppEnabled: true, oneMobileAppEnabled: true };

/**
 * Answers the sign-in app's requests to the gateway for companies that sign in with PKCE, which have no gateway before
 * the sign-in. Requests for tokens are real: `OidcService` sends them without interceptors.
 */
@Injectable()
export class PkceMockResponseInterceptor implements HttpInterceptor {
  private readonly apiBaseUrl$ = inject(apiBaseUrl$);
  private readonly tenantId$ = inject(tenantId$);
  private readonly isPkceAuthFlow$ = inject(isPkceAuthFlow$);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    return combineLatest([this.apiBaseUrl$, this.tenantId$, this.isPkceAuthFlow$]).pipe(
      take(1),
      switchMap(([apiBaseUrl, tenantId, isPkceAuthFlow]) =>
        tenantId && apiBaseUrl && request.url.includes(apiBaseUrl) && isPkceAuthFlow
          ? of(
              new HttpResponse({
                status: 200,
                headers: new HttpHeaders({ 'Content-Type': 'application/json' }),
                body: { ...PKCE_ANSWER },
                url: request.urlWithParams,
              }),
            )
          : next.handle(request),
      ),
    );
  }
}
