import { computed, inject } from '@angular/core';
import { ModalController, oneAtATime } from '@frame/ui/overlays';
import { Store } from '@ngrx/store';
import type { AppBarAction, Chip } from '@tovira/ui';
import { REQUEST_STATUSES } from '../request-status.component';
import type { CoreTimeOffFilter } from './core-time-off-api';
import { LoadCoreList, selectCoreList, selectCorePlans } from './core-time-off.slice';

type FilterChip = Chip<keyof CoreTimeOffFilter>;

/** The filter of the requests or of the accruals: its button, its dialog and its chips. */
export function injectCoreFilter(list: 'requests' | 'accruals') {
  const store = inject(Store);
  const modals = inject(ModalController);
  const state = store.selectSignal(selectCoreList(list));
  const plans = store.selectSignal(selectCorePlans);
  const filter = computed(() => state().filter);
  const apply = (filter: CoreTimeOffFilter) => store.dispatch(LoadCoreList({ list, filter }));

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

  const showFilterDialog = oneAtATime(async () => {
    const { CoreTimeOffFilterComponent } = await import('./core-time-off-filter.component');
    const componentProps = { filter: filter(), hasStatus: list === 'requests' };
    const modal = await modals.create({
      component: CoreTimeOffFilterComponent,
      componentProps,
      cssClass: 'tmb-filter',
    });
    void modal.onWillDismiss<CoreTimeOffFilter>().then(({ data }) => data && apply(data));
    await modal.present();
  });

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
    handleChipRemoval: ({ value }: FilterChip) => apply({ ...filter(), [value]: undefined }),
  };
}
