import { effect, type ElementRef, type Signal } from '@angular/core';

/**
 * Rows that don't fill the screen cannot be scrolled, so their `ion-infinite-scroll` would never ask for the next page.
 * This asks in its place. Call it in a constructor.
 * @param mayAsk whether there is more, no load is under way and none has failed
 */
export function askWhileShort(scroll: Signal<ElementRef<HTMLElement> | undefined>, mayAsk: () => boolean): void {
  let askedAt: number | undefined;

  effect(onCleanup => {
    const end = scroll()?.nativeElement;
    if (!end || !mayAsk()) return;
    const observer = new IntersectionObserver(([{ isIntersecting }]) => {
      // A page that brought nothing has not moved the end: asking on would never stop.
      if (!isIntersecting || end.offsetTop === askedAt) return;
      askedAt = end.offsetTop;
      end.dispatchEvent(new CustomEvent('ionInfinite'));
    });
    observer.observe(end);
    onCleanup(() => observer.disconnect());
  });
}
