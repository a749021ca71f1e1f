import { computed, effect, inject, untracked } from '@angular/core';
import { Store } from '@ngrx/store';
import { getThirdPartyPay, LoadThirdPartyPay, type ThirdPartyPayRequest } from './third-party-pay.slice';

/** For a component: loads what `request` names, again whenever that changes, and returns the state of the load. */
export function followRequest<Request extends ThirdPartyPayRequest>(request: () => Request | null) {
  const store = inject(Store);
  const asked = computed(request);
  const selected = computed(() => {
    const current = asked();
    return current && store.selectSignal(getThirdPartyPay(current));
  });
  const held = computed(() => selected()?.());
  const reload = () => {
    const current = asked();
    if (current) untracked(() => store.dispatch(LoadThirdPartyPay({ request: current })));
  };
  effect(reload);
  return {
    value: computed(() => held()?.value),
    error: computed(() => held()?.error),
    loading: computed(() => held()?.loading || !(held()?.loaded || held()?.error)),
    reload,
  };
}
