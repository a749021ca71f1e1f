import { HttpErrorResponse } from '@angular/common/http';
import { Injectable, computed, signal } from '@angular/core';
import { defer, finalize, retry, tap, throwError, timer, type MonoTypeOperatorFunction } from 'rxjs';

export interface RetryOptions {
  /** How often to retry. The first request doesn't count: 3 means up to four requests. */
  maxAttempts?: number;
  /** Milliseconds before a retry. */
  interval?: number;
  /** Whether the nth retry waits n times as long. */
  scaleInterval?: boolean;
  /** Return false to stop retrying. */
  retryIf?: (error: unknown) => boolean;
  /** Called for every error. */
  onCatch?: (error: unknown) => void;
  /** Called for an error before a retry. */
  onRetry?: (error: unknown) => void;
}

/**
 * Retries a failed request, by default after 1, 2 and 3 seconds and whatever the error is. Only for requests that may
 * safely reach the server twice.
 */
export function retryStrategy<T>({
  maxAttempts = 3,
  interval = 1000,
  scaleInterval = true,
  retryIf = () => true,
  onCatch,
  onRetry,
}: RetryOptions = {}): MonoTypeOperatorFunction<T> {
  return retry({
    delay: (error: unknown, failures) => {
      onCatch?.(error);
      if (failures > maxAttempts || !retryIf(error)) return throwError(() => error);
      return timer(scaleInterval ? failures * interval : interval).pipe(tap(() => onRetry?.(error)));
    },
  });
}

/** Network error, timeout, too many requests. */
const TEMPORARY = [0, 408, 429];

/** Whether the same request may succeed a moment later. */
export const isTemporaryFailure = (error: unknown): boolean =>
  !(error instanceof HttpErrorResponse) || TEMPORARY.includes(error.status) || error.status >= 500;

/** A request wasn't sent, because its access token has expired. Looks like a network error. */
export class TokenExpiredError extends HttpErrorResponse {
  readonly isNotSent = true;

  constructor(error?: unknown) {
    super({ status: 0, error });
  }
}

/** The token couldn't be renewed. The request isn't retried: the renewal has been. */
export class TokenNotRenewedError extends TokenExpiredError {}

/** Reads are retried only after temporary failures. The rest is as in `retryStrategy`. */
export const defaultRetryOptions: RetryOptions = {
  retryIf: error => isTemporaryFailure(error) && !(error instanceof TokenNotRenewedError),
};

/**
 * Retries a failed read, for requests that don't go through `GatewayClient`, which does this by itself.
 * @param options override `defaultRetryOptions`
 */
export const retryRead = <T>(options?: RetryOptions): MonoTypeOperatorFunction<T> =>
  retryStrategy({ ...defaultRetryOptions, ...options });

/** Knows whether reads have failed and are being tried again: the page still shows what was loaded before. */
@Injectable({ providedIn: 'root' })
export class RetriedReads {
  private readonly count = signal(0);
  readonly areRunning = computed(() => this.count() > 0);

  /** Retries a read as `retryRead` does. */
  retry<T>(options?: RetryOptions): MonoTypeOperatorFunction<T> {
    return read =>
      defer(() => {
        let hasFailed = false;
        const onError = () => {
          if (!hasFailed) this.count.update(count => count + 1);
          hasFailed = true;
        };
        return read.pipe(
          tap({ error: onError }),
          retryRead(options),
          finalize(() => hasFailed && this.count.update(count => count - 1)),
        );
      });
  }
}
