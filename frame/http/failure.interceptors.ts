import { HttpContextToken, HttpResponse } from '@angular/common/http';
import type { HttpErrorResponse, HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, InjectionToken, inject } from '@angular/core';
import { AuthActions, LoggerService, apiBaseUrl$ } from '@frame/contracts';
import { Store, createAction } from '@ngrx/store';
import { catchError, filter, of, take, throwError, type Observable } from 'rxjs';

/** The server no longer supports this version of the app. */
export const AppVersionNotSupported = createAction('[App] Version Not Supported');

/** On these gateway paths, a 401 means that the session has ended. "/v#/" stands for any version of the API. */
const GUARDED_PATHS = ['/api/v#/', '/graphql'];

/** Reports unexpected failures to the app's analytics. */
export const trackHttpError = new InjectionToken<(error: HttpErrorResponse) => void>('trackHttpError', {
  providedIn: 'root',
  factory: () => () => undefined,
});

/** Set it on a request that must fail after HTTP 426, instead of succeeding with an empty body. */
export const FAILS_WHEN_OUTDATED = new HttpContextToken(() => false);

/** Set it on a request that finds out whether the session has ended: a 401 is its answer, and doesn't sign the user out. */
export const ASKS_FOR_SESSION = new HttpContextToken(() => false);

/** Signs the user out after HTTP 426, which asks for a newer app. The request succeeds with an empty body. */
@Injectable()
export class AppVersionInterceptor implements HttpInterceptor {
  private readonly store = inject(Store);
  private readonly logger = inject(LoggerService);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    return next.handle(request).pipe(
      catchError((error: HttpErrorResponse) => {
        if (error.status !== 426) return throwError(() => error);
        this.logger.warn(`HttpResponseError ${error.status} (APP VERSION NOT SUPPORTED)`);
        this.store.dispatch(AuthActions.Logout());
        this.store.dispatch(AppVersionNotSupported());
        if (request.context.get(FAILS_WHEN_OUTDATED)) return throwError(() => error);
        // Must be an `HttpResponse`: `HttpClient` ignores anything else.
        return of(new HttpResponse({ status: 200, body: null, url: request.urlWithParams }));
      }),
    );
  }
}

/**
 * Dispatches `UnauthorizedRequestDetected` after a 401 from the gateway, and reports unexpected failures. Provide it
 * after `AccessTokenInterceptor`, so that it sees the token that was refused.
 */
@Injectable()
export class UnauthorizedInterceptor implements HttpInterceptor {
  private readonly store = inject(Store);
  private readonly gatewayUrl$ = inject(apiBaseUrl$).pipe(filter(Boolean));
  private readonly trackError = inject(trackHttpError);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    return next.handle(request).pipe(
      catchError((error: HttpErrorResponse) => {
        if (error.status !== 401 || !request.context.get(ASKS_FOR_SESSION)) this.handleError(request, error);
        return throwError(() => error);
      }),
    );
  }

  handleError(request: HttpRequest<unknown>, error: HttpErrorResponse): void {
    if (error.error instanceof ErrorEvent) {
      this.trackError(error);
      return;
    }
    if (error.status === 401) {
      this.gatewayUrl$.pipe(take(1)).subscribe(gatewayUrl => {
        if (GUARDED_PATHS.some(path => gatewayPathPattern(gatewayUrl, path).test(request.url))) {
          const authorization = request.headers.get('Authorization');
          this.store.dispatch(AuthActions.UnauthorizedRequestDetected({ authorization }));
        } else {
          this.trackError(error);
        }
      });
    }
    if (error.status >= 500 && error.status <= 599) this.trackError(error);
  }
}

/** A regular expression that finds a path of the gateway in an address. */
export function gatewayPathPattern(gatewayUrl: string, path: string): RegExp {
  const address = gatewayUrl.replace(/\/+$/, '').replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
  return new RegExp(address + path.replace('/v#/', '/v\\d+/'));
}
