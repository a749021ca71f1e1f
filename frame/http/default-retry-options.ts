import { HttpErrorResponse } from '@angular/common/http';
import type { RetryOptions } from './retry-strategy';

/** Time-out, too many requests. */
const PASSING = [0, 408, 429];

/**
 * How the clients of the gateway repeat a request: with what may have passed in a moment. A refusal stays one.
 * They add their own `onRetry`.
 */
export const defaultRetryOptions: RetryOptions = {
  maxAttempts: 3,
  interval: 1000,
  scaleInterval: true,
  retryIf: error => !(error instanceof HttpErrorResponse) || PASSING.includes(error.status) || error.status >= 500,
};
