import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { environment } from '@frame/contracts';
import { timeout, type Observable } from 'rxjs';

/** The timeout of a request in milliseconds, or "none". */
export const REQUEST_TIMEOUT_HEADER = 'X-Request-Timeout';

/** Fails with a `TimeoutError` if the server doesn't send anything for too long. A download may take longer. */
@Injectable()
export class RequestTimeoutInterceptor implements HttpInterceptor {
  private readonly defaultRequestTimeout = inject(environment).defaultRequestTimeout;

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    const wanted = request.headers.get(REQUEST_TIMEOUT_HEADER);
    const answer = next.handle(
      request.clone({
        // Servers of another origin accept only known headers.
        headers: request.headers.delete(REQUEST_TIMEOUT_HEADER),
        // Each part of the response that arrives is an event, and restarts the timeout.
        reportDownloadProgress: true,
      }),
    );
    if (wanted === 'none') return answer;
    const milliseconds = Number(wanted);
    return answer.pipe(timeout({ each: milliseconds > 0 ? milliseconds : this.defaultRequestTimeout }));
  }
}

/** The gateway got no response from the server behind it. */
const NO_ANSWER_BEHIND = [502, 504];

/** Whether the status says that the server hasn't answered. 0 stands for a network error. */
export const isUnansweredStatus = (status: number): boolean => [0, ...NO_ANSWER_BEHIND].includes(status);
