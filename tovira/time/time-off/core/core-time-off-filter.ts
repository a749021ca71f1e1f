/*
 * Connects the filter of one list with its button, dialog and chips. The store holds the filter:
 * the chips are derived from it, and both the dialog and the removal of a chip dispatch a load
 * with a new one.
 */
import { computed, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { FormOpener, type AppBarAction, type Chip } from '@tovira/ui';
import { REQUEST_STATUSES } from '../request-status.component';
import type { CoreTimeOffFilter } from './core-time-off-api';
import { LoadCoreList, selectCoreList, selectCorePlans } from './core-time-off.slice';

type FilterChip = Chip<keyof CoreTimeOffFilter>;

/** The filter of the requests or of the accruals: its button, its dialog and its chips. */
export function injectCoreFilter(list: 'requests' | 'accruals') {
  const store = inject(Store);
  const forms = inject(FormOpener);
  const state = store.selectSignal(selectCoreList(list));
  const plans = store.selectSignal(selectCorePlans);
  const filter = computed(() => state().filter);
  const apply = (filter: CoreTimeOffFilter) => store.dispatch(LoadCoreList({ list, filter }));

  // A plan that is not loaded, or not known, is shown by its code. Three chips are built first,
  // then those whose field is unset are dropped, so their blank labels never show.
  const chips = computed(() => {
    const { planCode, status, year } = filter();
    const planName = plans().find(plan => plan.planCode === planCode)?.planName ?? planCode;
    const chips: FilterChip[] = [
      { value: 'planCode', label: { value: planName } },
      { value: 'status', label: { translationKey: REQUEST_STATUSES[status ?? '']?.key } },
      { value: 'year', label: { value: year } },
    ];
    return chips.filter(({ value }) => filter()[value]);
  });

  // The dialog's code is imported on opening. Closing without a result changes nothing, but an
  // empty filter counts as a choice. Only requests have a status to filter by.
  const showFilterDialog = async () => {
    const load = () => import('./core-time-off-filter.component').then(file => file.CoreTimeOffFilterComponent);
    const chosen = await forms.open(load, { filter: filter(), hasStatus: list === 'requests' });
    if (chosen) apply(chosen as CoreTimeOffFilter);
  };

  const action: AppBarAction = {
    icon: 'filter',
    description: { translationKey: 'mobile.filter.filters' },
    isPrimary: true,
    handler: showFilterDialog,
  };

  return {
    action,
    chips,
    showFilterDialog,
    // The field is set to undefined while the others stay, so its chip disappears and the list
    // loads again.
    handleChipRemoval: ({ value }: FilterChip) => apply({ ...filter(), [value]: undefined }),
  };
}
