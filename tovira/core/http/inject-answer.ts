import { DestroyRef, computed, effect, inject, signal, untracked } from '@angular/core';
import { isGone } from '@frame/state/loadable';
import { keepCurrent } from '@frame/state/shown-data';
import { Subscription, type Observable } from 'rxjs';

interface Answer<Value> {
  value?: Value;
  error?: unknown;
  loading: boolean;
}

/**
 * Data that only one screen needs, requested once the screen's inputs are set, and again whenever it is outdated
 * (`keepCurrent`). After a failed reload the old value is still there, unless the record is gone (`isGone`). It works like
 * Angular's `resource`, which would make the app's initial bundle larger.
 *
 * @param key whose data it is, if that can change while the screen is open: the id of an employee, a week, a filter. With
 * another key, the data is requested again and the old value disappears.
 */
export function injectAnswer<Value, Key = void>(ask: (key: Key) => Observable<Value>, key?: () => Key) {
  const answer = signal<Answer<Value>>({ loading: true });
  let reading = Subscription.EMPTY;
  const reload = () => {
    reading.unsubscribe();
    answer.update(({ value }) => ({ value, loading: true }));
    reading = ask(untracked(() => key?.()) as Key).subscribe({
      next: value => answer.set({ value, loading: false }),
      error: (error: unknown) =>
        answer.update(({ value }) => ({ value: isGone(error) ? undefined : value, error, loading: false })),
    });
  };
  effect(() => {
    key?.();
    untracked(() => {
      answer.set({ loading: true });
      reload();
    });
  });
  inject(DestroyRef).onDestroy(() => reading.unsubscribe());
  keepCurrent(() => {
    const { value, loading, error } = answer();
    return { loaded: value !== undefined, loading, error };
  }, reload);
  return {
    value: computed(() => answer().value),
    error: computed(() => answer().error),
    loading: computed(() => answer().loading),
    reload,
  };
}
