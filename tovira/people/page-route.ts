import { inject, type Signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { Store } from '@ngrx/store';
import { MYSELF, selectCompleteId, type EmployeeId } from '@tovira/core/people';
import { splitViewOutlet } from '@tovira/core/root/ion-activated-route.service';

/** The complete id of the employee whom a page is about; empty until it is known. */
export function injectPersonId(param = 'id'): Signal<EmployeeId> {
  const id = inject(ActivatedRoute).snapshot.paramMap.get(param) ?? MYSELF;
  return inject(Store).selectSignal(selectCompleteId(id));
}

/** For the app bar of a page behind the hub: beside the hub there is no way back. */
export function injectHubHref(id: Signal<EmployeeId>): () => string | null {
  const isBesideHub = !!inject(splitViewOutlet, { optional: true });
  return () => (isBesideHub ? null : `/person/${encodeURIComponent(id() || MYSELF)}`);
}
