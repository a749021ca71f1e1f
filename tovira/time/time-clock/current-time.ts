import { effect, inject, signal, type Signal } from '@angular/core';
import { PageLoads } from '../pages/page-loads';

/** The current time, updated at an interval while the page is in view. */
export function injectCurrentTime(milliseconds = 5000): Signal<Date> {
  const { inView } = inject(PageLoads);
  const now = signal(new Date());
  effect(onCleanup => {
    if (!inView()) return;
    now.set(new Date());
    const timer = setInterval(() => now.set(new Date()), milliseconds);
    onCleanup(() => clearInterval(timer));
  });
  return now.asReadonly();
}
