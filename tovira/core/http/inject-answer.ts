import { DestroyRef, computed, effect, inject, signal, untracked } from '@angular/core';
import { Subscription, type Observable } from 'rxjs';

interface Answer<Value> {
  value?: Value;
  error?: unknown;
  loading: boolean;
}

/**
 * What one screen reads for itself, asked for when the screen's inputs are there. Angular's resources do the same, and
 * would come with the app's start.
 */
export function injectAnswer<Value>(ask: () => Observable<Value>) {
  const answer = signal<Answer<Value>>({ loading: true });
  let reading = Subscription.EMPTY;
  const reload = () => {
    reading.unsubscribe();
    answer.update(({ value }) => ({ value, loading: true }));
    reading = ask().subscribe({
      next: value => answer.set({ value, loading: false }),
      error: (error: unknown) => answer.set({ error, loading: false }),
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
