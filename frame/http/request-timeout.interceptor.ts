import {
  HttpErrorResponse,
  type HttpEvent,
  type HttpHandler,
  type HttpInterceptor,
  type HttpRequest,
} from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { environment } from '@frame/contracts';
import { timeout, type Observable } from 'rxjs';

/** A request's own time-out in milliseconds, or "none" for a request that may take as long as it likes. */
export const REQUEST_TIMEOUT_HEADER = 'X-Request-Timeout';

/** Ends a request with a "TimeoutError" when nothing has come from the server for too long. */
@Injectable()
export class RequestTimeoutInterceptor implements HttpInterceptor {
  private readonly defaultRequestTimeout = inject(environment).defaultRequestTimeout;

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    const wanted = request.headers.get(REQUEST_TIMEOUT_HEADER);
    // Servers of another origin take only the headers that they know.
    const answer = next.handle(
      wanted === null ? request : request.clone({ headers: request.headers.delete(REQUEST_TIMEOUT_HEADER) }),
    );
    if (wanted === 'none') return answer;
    const milliseconds = Number(wanted);
    return answer.pipe(timeout({ each: milliseconds > 0 ? milliseconds : this.defaultRequestTimeout }));
  }
}

/** The gateway had no answer from the server behind it. */
const NO_ANSWER_BEHIND = [502, 504];

/** Of an answer that is none from the server itself: 0 where the request broke off. */
export const isUnansweredStatus = (status: number): boolean => [0, ...NO_ANSWER_BEHIND].includes(status);

/** Whether no answer came: a change may have arrived all the same, and would be made twice if it were simply sent again. */
export const isUnanswered = (error: unknown): boolean =>
  (error instanceof HttpErrorResponse && isUnansweredStatus(error.status)) ||
  (error instanceof Error && error.name === 'TimeoutError');

/** Whether to load anew what an unanswered change may have changed. Offline, that would only lose what is shown. */
export const mayShowAfterReload = (error: unknown): boolean => isUnanswered(error) && navigator.onLine;
