import { filter, fromEvent, merge, take, timer, type Observable } from 'rxjs';

/** Emits when the network is back. Phones send the event to the document, browsers to the window. */
export const networkReturns = (page: Window): Observable<unknown> =>
  merge(fromEvent(page, 'online'), fromEvent(page.document, 'online')).pipe(filter(() => page.navigator.onLine));

const FIRST_DELAY = 5000;
const MINUTE = 60_000;

/**
 * Emits once when it is time for the next try: after 5 s, then after 10, 20, 40 and every 60 s, and when the network is
 * back.
 * @param failures how many tries have failed before the last one
 */
export const timeToRetry = (page: Window, failures: number): Observable<unknown> =>
  merge(networkReturns(page), timer(Math.min(FIRST_DELAY * 2 ** failures, MINUTE), MINUTE)).pipe(
    filter(() => page.navigator.onLine),
    take(1),
  );
