import { computed, effect, inject, signal, type Signal } from '@angular/core';
import { isoDay } from '@tovira/ui/formats/local-days';
import { PageLoads } from '../pages/page-loads';

/** The current time, updated at an interval while the page is in view. A dialog has no page, and is always in view. */
export function injectCurrentTime(milliseconds = 5000): Signal<Date> {
  const page = inject(PageLoads, { optional: true });
  const now = signal(new Date());
  effect(onCleanup => {
    if (page && !page.inView()) return;
    now.set(new Date());
    const timer = setInterval(() => now.set(new Date()), milliseconds);
    onCleanup(() => clearInterval(timer));
  });
  return now.asReadonly();
}

/** Today as "YYYY-MM-DD", also after midnight. */
export function injectToday(): Signal<string> {
  const now = injectCurrentTime();
  return computed(() => isoDay(now()));
}
