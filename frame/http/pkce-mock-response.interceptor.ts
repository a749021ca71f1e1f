import { HttpHeaders, HttpResponse } from '@angular/common/http';
import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { apiBaseUrl$, isPkceAuthFlow$, tenantId$ } from '@frame/contracts';
import { combineLatest, of, switchMap, take, type Observable } from 'rxjs';

/** Allows the app and has no feature flags, whatever the gateway was asked. */
const PKCE_ANSWER = { mobileAppEnabled: true, oneMobileAppEnabled: true };

/**
 * Answers the sign-in app's gateway requests itself for companies that sign in with PKCE: they have no gateway before
 * the sign-in. The requests for tokens are real, so their client sends past the interceptors.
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
