import { ElementRef, afterRenderEffect, inject } from '@angular/core';

/** Scrolls to the day marked with `aria-current` when its week appears, unless it is in view. Not when the week reloads. */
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
