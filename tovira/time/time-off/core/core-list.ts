/*
 * Ties one named list in the store to the page that shows it, and hands back its state with the
 * functions that load it.
 */
import { computed, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { loadWithPage } from '../../pages/page-loads';
import { LoadCoreList, LoadMoreOfCoreList, selectCoreList, type CoreListName } from './core-time-off.slice';

/** One of the paged lists, loaded with the page that shows it. */
export function injectCoreList<Name extends CoreListName>(list: Name) {
  // inject() needs an injection context, so call this from a field initializer or a constructor.
  const store = inject(Store);
  const state = store.selectSignal(selectCoreList(list));
  const load = () => store.dispatch(LoadCoreList({ list }));
  loadWithPage(
    load,
    computed(() => state().loading),
  );
  return { state, load, loadMore: () => store.dispatch(LoadMoreOfCoreList({ list })) };
}
