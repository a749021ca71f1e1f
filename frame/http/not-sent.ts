import { HttpContextToken, type HttpHandler, type HttpInterceptor, type HttpRequest } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { defer, throwError } from 'rxjs';
import { ExplainedError } from './explained-error';

/** A change never left the device, so the server knows nothing of it. */
export class NotSentError extends ExplainedError {
  readonly isNotSent = true;

  constructor(message = 'The device is offline.', translationKey = 'mobile.common.notSent') {
    super(message, translationKey);
  }
}

/** Whether the request never left the device. Errors of several libraries say so with `isNotSent`. */
export const isNotSent = (error: unknown): boolean => !!(error as { isNotSent?: boolean } | null)?.isNotSent;

/** Set it on a request that changes nothing although its method says so, such as a search by POST. */
export const CHANGES_NOTHING = new HttpContextToken(() => false);

/** How many changes have left the device: a form that sends several requests may fail after the first. */
@Injectable({ providedIn: 'root' })
export class SentWrites {
  count = 0;
}

/** Doesn't send changes while the device is offline: they would look like those whose response was lost. */
@Injectable()
export class OfflineWriteInterceptor implements HttpInterceptor {
  private readonly sentWrites = inject(SentWrites);

  intercept(request: HttpRequest<unknown>, next: HttpHandler) {
    if (!isWrite(request)) return next.handle(request);
    return defer(() => {
      if (!navigator.onLine) return throwError(() => new NotSentError());
      this.sentWrites.count++;
      return next.handle(request);
    });
  }
}

function isWrite({ method, body, context }: HttpRequest<unknown>): boolean {
  if (method === 'GET' || context.get(CHANGES_NOTHING)) return false;
  const { query } = (body ?? {}) as { query?: unknown };
  return typeof query !== 'string' || /^\s*mutation\b/m.test(query);
}
