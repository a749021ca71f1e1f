/*
 * Ties a request held in signals to its response in the store. It has to be called where `inject`
 * works, such as in a field initializer.
 */
import { computed, effect, inject, untracked } from '@angular/core';
import { Store } from '@ngrx/store';
import { injectSelection } from '@tovira/core/state/inject-selection';
import { getThirdPartyPay, LoadThirdPartyPay, type ThirdPartyPayRequest } from './third-party-pay.slice';

/** For a component: sends the request, again whenever it changes, and returns the state of its response. */
export function followRequest<Request extends ThirdPartyPayRequest>(shownRequest: () => Request | null) {
  const store = inject(Store);
  const current = computed(shownRequest);
  const response = injectSelection(() => {
    const request = current();
    return request ? getThirdPartyPay(request) : () => undefined;
  });
  // Only the request is tracked. Without `untracked`, signals read during the dispatch could make
  // the effect send it again.
  const reload = () => {
    const request = current();
    if (request) untracked(() => store.dispatch(LoadThirdPartyPay({ request })));
  };
  effect(reload);
  // With no request or no response yet, `loading` is true.
  return {
    value: computed(() => response()?.value),
    error: computed(() => response()?.error),
    loading: computed(() => response()?.loading || !(response()?.loaded || response()?.error)),
    reload,
  };
}
