import { retry, tap, throwError, timer, type MonoTypeOperatorFunction } from 'rxjs';

export interface RetryOptions {
  /** The most retries after the first failure. */
  maxAttempts?: number;
  /** Milliseconds before a retry. */
  interval?: number;
  /** Whether the n-th retry waits n times as long. */
  scaleInterval?: boolean;
  /** False ends the retries at once. */
  retryIf?: (error: unknown) => boolean;
  /** Hears of every failure. */
  onCatch?: (error: unknown) => void;
  /** Hears of a failure when the request is about to be repeated. */
  onRetry?: (error: unknown) => void;
}

/** Repeats a failed request. Only for requests that may safely reach the server twice. */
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
