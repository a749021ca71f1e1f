import {
  HttpContextToken,
  type HttpEvent,
  type HttpHandler,
  type HttpInterceptor,
  type HttpRequest,
} from '@angular/common/http';
import { DOCUMENT, Injectable, inject } from '@angular/core';
import { accessToken$, apiBaseUrl$ } from '@frame/contracts';
import { of, switchMap, take, type Observable } from 'rxjs';
import { isAtGateway } from './gateway-url';

/** Set it on requests to a server that must not have the access token, even if it shares the gateway's origin. */
export const NEEDS_NO_ACCESS_TOKEN = new HttpContextToken(() => false);

/** Adds the user's access token to requests to the company's gateway, and to no others. */
@Injectable()
export class AccessTokenInterceptor implements HttpInterceptor {
  private readonly apiBaseUrl$ = inject(apiBaseUrl$);
  private readonly accessToken$ = inject(accessToken$);
  private readonly document = inject(DOCUMENT);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    // GraphQL requests already have theirs.
    if (request.headers.has('Authorization') || request.context.get(NEEDS_NO_ACCESS_TOKEN)) return next.handle(request);
    return this.apiBaseUrl$.pipe(
      take(1),
      switchMap(apiBaseUrl => {
        const address = new URL(request.url, this.document.baseURI).href;
        const isForGateway = Boolean(apiBaseUrl) && isAtGateway(address, apiBaseUrl!);
        // Subscribe only for the gateway, because this renews an expired token.
        return isForGateway ? this.accessToken$.pipe(take(1)) : of(null);
      }),
      switchMap(token =>
        next.handle(token?.value ? request.clone({ setHeaders: { Authorization: `Bearer ${token.value}` } }) : request),
      ),
    );
  }
}
