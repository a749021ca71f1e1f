import { retry, tap, throwError, timer, type MonoTypeOperatorFunction } from 'rxjs';

export interface RetryOptions {
  /** The maximum number of retries. */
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

/** Retries a failed request. Only for requests that may safely reach the server twice. */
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
