import { computed, inject, type Signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, type Params } from '@angular/router';
import { Store } from '@ngrx/store';
import { isAwaited } from '@tovira/core/state/loadable';
import { loadWithPage } from '@tovira/time';
import {
  getPtmTimesheetDenied,
  getPtmTimesheetLoad,
  getPtmTimesheetOpening,
  RefreshPtmTimesheet,
  ShowPtmTimesheet,
  type PtmTimesheetOpening,
} from '@tovira/time/ptm';
import { isoDay } from '@tovira/ui';
import { distinctUntilChanged, map, skip } from 'rxjs';

function openingOf({ empId, currentDate }: Params): PtmTimesheetOpening {
  const isDay = /^\d{4}-\d\d-\d\d/.test(currentDate) && !Number.isNaN(Date.parse(currentDate));
  return { empId: /^\d+$/.test(empId) ? Number(empId) : null, currentDay: isoDay(isDay ? currentDate : undefined) };
}

/**
 * For a page's body: loads the timesheet given by the query (`empId`, `currentDate`). Reloads it when the page comes
 * back into view, at the day that the user has moved to.
 */
export function showWantedTimesheet(): { reload: () => void; isLoading: Signal<boolean>; emptyToken: Signal<string> } {
  const store = inject(Store);
  const route = inject(ActivatedRoute);
  const opening = store.selectSignal(getPtmTimesheetOpening);
  const load = store.selectSignal(getPtmTimesheetLoad);
  const isDenied = store.selectSignal(getPtmTimesheetDenied);
  const isLoading = computed(() => load().loading || isAwaited(load()));
  let wanted = openingOf(route.snapshot.queryParams);
  let wasShown = false;

  const show = (next: PtmTimesheetOpening) => {
    store.dispatch(ShowPtmTimesheet(next));
    // That doesn't reload a timesheet that is still in the store, but there may be new punches.
    if (load().value) store.dispatch(RefreshPtmTimesheet());
    wasShown = true;
  };
  const reload = () => {
    const current = opening();
    show(wasShown && current?.empId === wanted.empId ? current : wanted);
  };

  loadWithPage(reload, isLoading);
  route.queryParams
    .pipe(
      map(openingOf),
      distinctUntilChanged((one, other) => one.empId === other.empId && one.currentDay === other.currentDay),
      skip(1),
      takeUntilDestroyed(),
    )
    .subscribe(next => show((wanted = next)));

  const emptyToken = computed(() => (isDenied() ? 'mobile.http.noPermission' : 'mobile.time.noRecordsToDisplay'));
  return { reload, isLoading, emptyToken };
}
