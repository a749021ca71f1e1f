import type { HttpErrorResponse, HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { AuthActions, apiBaseUrl$ } from '@frame/contracts';
import { gatewayPathPattern } from '@frame/http';
import { Store } from '@ngrx/store';
import { catchError, filter, take, throwError, type Observable } from 'rxjs';

/** The performance product's gateway is reached through the company's gateway and accepts only its sessions. */
const WATCHED_PATH = '/performance/graphql';

/** Ends the session in the app when a product behind the gateway reports that it has expired. */
@Injectable()
export class SessionExpiryInterceptor implements HttpInterceptor {
  private readonly store = inject(Store);
  private readonly gatewayUrl$ = inject(apiBaseUrl$).pipe(filter(Boolean));

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    return next.handle(request).pipe(
      catchError((error: HttpErrorResponse) => {
        this.handleError(request, error);
        return throwError(() => error);
      }),
    );
  }

  handleError(request: HttpRequest<unknown>, error: HttpErrorResponse): void {
    if (error.status !== 401 || error.error instanceof ErrorEvent) return;
    this.gatewayUrl$.pipe(take(1)).subscribe(gatewayUrl => {
      if (gatewayPathPattern(gatewayUrl, WATCHED_PATH).test(request.url)) {
        const authorization = request.headers.get('Authorization');
        this.store.dispatch(AuthActions.UnauthorizedRequestDetected({ authorization }));
      }
    });
  }
}
