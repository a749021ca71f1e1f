import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { catchError, defer, finalize, throwError, type Observable } from 'rxjs';
import { NEEDS_NO_ACCESS_TOKEN } from './access-token.interceptor';
import { CHANGES_NOTHING, NotSentError, isNotSent } from './not-sent';
import { isUnansweredStatus } from './request-timeout.interceptor';
import { Writes } from './writes';

/**
 * Tells `Writes` about each change. Doesn't send any while the device is offline: they would look like those whose
 * response was lost. Provide it before the other interceptors, so that it sees their errors, too.
 */
@Injectable()
export class WriteInterceptor implements HttpInterceptor {
  private readonly writes = inject(Writes);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (!isWrite(request)) return next.handle(request);
    return defer(() => {
      this.writes.sentAt = Date.now();
      const end = this.writes.begin();
      const answer$ = navigator.onLine ? next.handle(request) : throwError(() => new NotSentError());
      return answer$.pipe(finalize(end));
    }).pipe(
      catchError((error: { name: string; status: number }) => {
        const isLost = error.name === 'TimeoutError' || isUnansweredStatus(error.status);
        if (isLost && !isNotSent(error)) throw this.writes.lose(error.status);
        if (error.status >= 500) this.writes.reload();
        throw error;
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
