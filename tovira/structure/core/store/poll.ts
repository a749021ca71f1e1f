import { repeat, takeWhile, type Observable } from 'rxjs';

const POLL_INTERVAL = 1000;

/** Repeats the request until `hasEnded` is true for a response, which is still emitted, or until it fails. */
export const poll = <T>(
  request: Observable<T>,
  hasEnded: (answer: T) => boolean,
  interval = POLL_INTERVAL,
): Observable<T> =>
  request.pipe(
    repeat({ delay: interval }),
    takeWhile(answer => !hasEnded(answer), true),
  );
