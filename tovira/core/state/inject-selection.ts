import { computed, inject, type Signal } from '@angular/core';
import { Store } from '@ngrx/store';

/**
 * Selects from the store by a key that can change, such as the id of the record that a component shows:
 * `injectSelection(() => getCategory(this.categoryId()))`.
 */
export function injectSelection<Value>(selectorOf: () => (state: object) => Value): Signal<Value> {
  const store = inject(Store);
  const selection = computed(() => store.selectSignal(selectorOf()));
  return computed(() => selection()());
}
