import { ElementRef, afterRenderEffect, inject } from '@angular/core';

/** When a week appears, but not when it reloads, scrolls the day marked with `aria-current` into view. */
export function scrollToToday(isReady: () => unknown): void {
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  let shown: Element | null = null;
  afterRenderEffect(() => {
    if (!isReady()) return;
    const today = host.querySelector('[aria-current=date]');
    if (today !== shown) today?.scrollIntoView({ block: 'nearest' });
    shown = today;
  });
}
