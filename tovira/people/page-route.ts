import { inject, type Signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { Store } from '@ngrx/store';
import { MYSELF, selectCompleteId, type EmployeeId } from '@tovira/core/people';

/** The complete id of the employee whom a page is about; empty until it is known. */
export function injectPersonId(param = 'id'): Signal<EmployeeId> {
  const id = inject(ActivatedRoute).snapshot.paramMap.get(param) ?? MYSELF;
  return inject(Store).selectSignal(selectCompleteId(id));
}

/** For the app bar of a page that the hub opens: the address of the hub. Beside the hub, there is no back button. */
export const hubHrefOf = (id: Signal<EmployeeId>) => () => `/person/${encodeURIComponent(id() || MYSELF)}`;
