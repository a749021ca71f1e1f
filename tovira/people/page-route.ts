import { inject, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { ActivatedRoute } from '@angular/router';
import { Store } from '@ngrx/store';
import { MYSELF, selectCompleteId, type EmployeeId } from '@tovira/core/people';
import { IonActivatedRouteService, splitViewOutlet } from '@tovira/core/root/ion-activated-route.service';
import { map, switchMap, type Observable } from 'rxjs';

/** A page's route, also when it is shown beside another page. */
export function injectPageRoute(page: object): Observable<ActivatedRoute> {
  return inject(IonActivatedRouteService).getActivatedRoute(page, inject(splitViewOutlet, { optional: true }));
}

export function injectRouteParam(page: object, name: string): Observable<string | null> {
  return injectPageRoute(page).pipe(
    switchMap(({ paramMap }) => paramMap),
    map(params => params.get(name)),
  );
}

/** The complete id of the employee whom a page is about; empty until it is known. */
export function injectPersonId(page: object, param = 'id'): Signal<EmployeeId> {
  const store = inject(Store);
  const id$ = injectRouteParam(page, param).pipe(switchMap(id => store.select(selectCompleteId(id ?? MYSELF))));
  return toSignal(id$, { initialValue: '' });
}

/** For the app bar of a page behind the hub: beside the hub there is no way back. */
export function injectHubHref(id: Signal<EmployeeId>): () => string | null {
  const isBesideHub = !!inject(splitViewOutlet, { optional: true });
  return () => (isBesideHub ? null : `/person/${encodeURIComponent(id() || MYSELF)}`);
}
