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
 * For the app bar of a page that the hub opens: the address of the hub, or null while the page is shown beside it. When
 * the window becomes too narrow for both, as when a tablet is turned, the page covers the hub and needs the way back.
 */
export function injectHubHref(id: Signal<EmployeeId>): () => string | null {
  const isInSplitView = !!inject(splitViewOutlet, { optional: true });
  const hasRoom = toSignal(inject(isSplitViewSupported$));
  return () => (isInSplitView && hasRoom() ? null : `/person/${encodeURIComponent(id() || MYSELF)}`);
}
