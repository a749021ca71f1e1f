import { computed, inject, type Signal } from '@angular/core';
import { Store } from '@ngrx/store';

/**
 * For a component: what the store holds for a key that can change, such as the id of the shown record:
 * `injectSelection(() => getCategory(this.categoryId()))`.
 */
export function injectSelection<Value>(selectorOf: () => (state: object) => Value): Signal<Value> {
  const store = inject(Store);
  const selection = computed(() => store.selectSignal(selectorOf()));
  return computed(() => selection()());
}
