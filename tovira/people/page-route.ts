import { inject, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { isSplitViewSupported$ } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { MYSELF, selectCompleteId, type EmployeeId } from '@tovira/core/people';
import { splitViewOutlet } from '@tovira/core/root/ion-activated-route.service';

/** The complete id of the employee whom a page is about; empty until it is known. */
export function injectPersonId(param = 'id'): Signal<EmployeeId> {
  const id = inject(ActivatedRoute).snapshot.paramMap.get(param) ?? MYSELF;
  return inject(Store).selectSignal(selectCompleteId(id));
}

/**
 * For the app bar of a page behind the hub: beside the hub there is no way back. Once the window is too narrow for both,
 * as after a tablet was turned, the page covers the hub.
 */
export function injectHubHref(id: Signal<EmployeeId>): () => string | null {
  const isInSplitView = !!inject(splitViewOutlet, { optional: true });
  const hasRoom = toSignal(inject(isSplitViewSupported$));
  return () => (isInSplitView && hasRoom() ? null : `/person/${encodeURIComponent(id() || MYSELF)}`);
}
