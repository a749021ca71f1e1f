import { effect, type ElementRef, type Signal } from '@angular/core';

/**
 * If the rows don't fill the screen, the user can't scroll, so `ion-infinite-scroll` would never load the next page.
 * This triggers it instead. Call it in a constructor.
 * @param mayLoad whether there are more rows, nothing is loading and nothing has failed
 */
export function loadMoreWhileShort(scroll: Signal<ElementRef<HTMLElement> | undefined>, mayLoad: () => boolean): void {
  let loadedAt: number | undefined;

  effect(onCleanup => {
    const isAllowed = mayLoad();
    const end = scroll()?.nativeElement;
    if (!end) return;
    const observer = new IntersectionObserver(([{ isIntersecting }]) => {
      // If a page had no visible rows, the end hasn't moved: stop here, or this would go on for ever.
      if (end.offsetTop === loadedAt) return;
      const loads = isIntersecting && isAllowed;
      // Once the list has grown, it may load at the same place again: a refresh leaves only its first page.
      loadedAt = loads ? end.offsetTop : undefined;
      if (loads) end.dispatchEvent(new CustomEvent('ionInfinite'));
    });
    observer.observe(end);
    onCleanup(() => observer.disconnect());
  });
}
