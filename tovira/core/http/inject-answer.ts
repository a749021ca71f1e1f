import { DestroyRef, computed, effect, inject, signal, untracked } from '@angular/core';
import { Subscription, type Observable } from 'rxjs';

interface Answer<Value> {
  value?: Value;
  error?: unknown;
  loading: boolean;
}

/**
 * Data that only one screen needs, requested once the screen's inputs are set. After a failed reload the old value is
 * still there. It works like Angular's `resource`, which would make the app's initial bundle larger.
 */
export function injectAnswer<Value>(ask: () => Observable<Value>) {
  const answer = signal<Answer<Value>>({ loading: true });
  let reading = Subscription.EMPTY;
  const reload = () => {
    reading.unsubscribe();
    answer.update(({ value }) => ({ value, loading: true }));
    reading = ask().subscribe({
      next: value => answer.set({ value, loading: false }),
      error: (error: unknown) => answer.update(({ value }) => ({ value, error, loading: false })),
    });
  };
  effect(() => untracked(reload));
  inject(DestroyRef).onDestroy(() => reading.unsubscribe());
  return {
    value: computed(() => answer().value),
    error: computed(() => answer().error),
    loading: computed(() => answer().loading),
    reload,
  };
}
