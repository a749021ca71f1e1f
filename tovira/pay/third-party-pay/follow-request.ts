import { computed, effect, inject, untracked } from '@angular/core';
import { Store } from '@ngrx/store';
import { injectSelection } from '@tovira/core/state/inject-selection';
import { getThirdPartyPay, LoadThirdPartyPay, type ThirdPartyPayRequest } from './third-party-pay.slice';

/** For a component: loads what `request` names, again whenever that changes, and returns the state of the load. */
export function followRequest<Request extends ThirdPartyPayRequest>(request: () => Request | null) {
  const store = inject(Store);
  const asked = computed(request);
  const held = injectSelection(() => {
    const current = asked();
    return current ? getThirdPartyPay(current) : () => undefined;
  });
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
