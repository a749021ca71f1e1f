import { HttpErrorResponse } from '@angular/common/http';
import type { MonoTypeOperatorFunction } from 'rxjs';
import { retryStrategy, type RetryOptions } from './retry-strategy';

/** Network error, timeout, too many requests. */
const PASSING = [0, 408, 429];

/** Whether the same request may succeed a moment later. */
export const mayPass = (error: unknown): boolean =>
  !(error instanceof HttpErrorResponse) || PASSING.includes(error.status) || error.status >= 500;

/** How reads are retried. */
export const defaultRetryOptions: RetryOptions = {
  maxAttempts: 3,
  interval: 1000,
  scaleInterval: true,
  retryIf: mayPass,
};

/**
 * Retries a failed read, for requests that don't go through `GatewayClient`, which does this by itself.
 * @param options override `defaultRetryOptions`
 */
export const retryRead = <T>(options?: RetryOptions): MonoTypeOperatorFunction<T> =>
  retryStrategy({ ...defaultRetryOptions, ...options });
