import { HttpErrorResponse } from '@angular/common/http';
import type { MonoTypeOperatorFunction } from 'rxjs';
import { retryStrategy, type RetryOptions } from './retry-strategy';

/** Time-out, too many requests. */
const PASSING = [0, 408, 429];

/** Whether the same request may succeed in a moment. A refusal stays one. */
export const mayPass = (error: unknown): boolean =>
  !(error instanceof HttpErrorResponse) || PASSING.includes(error.status) || error.status >= 500;

/** How a request is repeated that is only to be read. */
export const defaultRetryOptions: RetryOptions = {
  maxAttempts: 3,
  interval: 1000,
  scaleInterval: true,
  retryIf: mayPass,
};

/**
 * Repeats a failed read, as `GatewayClient` does by itself. For reads that go elsewhere.
 * @param options where they differ from `defaultRetryOptions`
 */
export const retryRead = <T>(options?: RetryOptions): MonoTypeOperatorFunction<T> =>
  retryStrategy({ ...defaultRetryOptions, ...options });
