/*
 * Wraps an `IntersectionObserver` in an observable that starts watching on subscription and
 * disconnects after the first visible entry or an early unsubscribe.
 */
import { Observable } from 'rxjs';

/** Emits once, when the element becomes visible. */
export const whenSeen = (element: Element) =>
  new Observable<void>(subscriber => {
    const observer = new IntersectionObserver(entries => {
      if (!entries.some(({ isIntersecting }) => isIntersecting)) return;
      subscriber.next();
      subscriber.complete();
    });
    observer.observe(element);
    return () => observer.disconnect();
  });
