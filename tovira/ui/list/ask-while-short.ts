import { effect, type ElementRef, type Signal } from '@angular/core';

/**
 * If the rows don't fill the screen, the user can't scroll, so `ion-infinite-scroll` would never load the next page.
 * This triggers it instead. Call it in a constructor.
 * @param mayAsk whether there are more rows, nothing is loading and nothing has failed
 */
export function askWhileShort(scroll: Signal<ElementRef<HTMLElement> | undefined>, mayAsk: () => boolean): void {
  let askedAt: number | undefined;

  effect(onCleanup => {
    const isAllowed = mayAsk();
    const end = scroll()?.nativeElement;
    if (!end) return;
    const observer = new IntersectionObserver(([{ isIntersecting }]) => {
      // If a page had no visible rows, the end hasn't moved: stop here, or this would go on for ever.
      if (end.offsetTop === askedAt) return;
      const asks = isIntersecting && isAllowed;
      // Once the list has grown, it may ask at the same place again: a refresh leaves only its first page.
      askedAt = asks ? end.offsetTop : undefined;
      if (asks) end.dispatchEvent(new CustomEvent('ionInfinite'));
    });
    observer.observe(end);
    onCleanup(() => observer.disconnect());
  });
}
