import type { HttpErrorResponse, HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, inject, signal } from '@angular/core';
import { catchError, defer, throwError, type Observable } from 'rxjs';
import { NEEDS_NO_ACCESS_TOKEN } from './access-token.interceptor';
import { CHANGES_NOTHING, NotSentError } from './not-sent';
import { isUnanswered, ofRead } from './request-timeout.interceptor';

/**
 * Counts the changes that may have been made although their request failed. What the app has loaded before is outdated
 * then: see `keepCurrent`.
 */
@Injectable({ providedIn: 'root' })
export class LostWrites {
  readonly count = signal(0);
}

/**
 * Doesn't send changes while the device is offline: they would look like those whose response was lost. Provide it before
 * the other interceptors, so that it sees their errors, too.
 */
@Injectable()
export class WriteInterceptor implements HttpInterceptor {
  private readonly lostWrites = inject(LostWrites);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (!isWrite(request)) return next.handle(request).pipe(catchError(error => throwError(() => ofRead(error))));
    return defer(() => (navigator.onLine ? next.handle(request) : throwError(() => new NotSentError()))).pipe(
      catchError((error: HttpErrorResponse) => {
        if (isUnanswered(error) || error.status >= 500) this.lostWrites.count.update(count => count + 1);
        return throwError(() => error);
      }),
    );
  }
}

function isWrite({ method, body, context }: HttpRequest<unknown>): boolean {
  // Those of the log.
  if (context.get(NEEDS_NO_ACCESS_TOKEN)) return false;
  if (method === 'GET' || context.get(CHANGES_NOTHING)) return false;
  const { query } = (body ?? {}) as { query?: unknown };
  return typeof query !== 'string' || /^\s*mutation\b/m.test(query);
}
