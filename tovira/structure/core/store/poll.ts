import { repeat, takeWhile, type Observable } from 'rxjs';

const POLL_INTERVAL = 1000;

/** Asks at once, then again after each answer, up to and including the answer that ends it. A failure ends it too. */
export const poll = <T>(
  request: Observable<T>,
  hasEnded: (answer: T) => boolean,
  interval = POLL_INTERVAL,
): Observable<T> =>
  request.pipe(
    repeat({ delay: interval }),
    takeWhile(answer => !hasEnded(answer), true),
  );
