import { computed, effect, inject, untracked, type Signal } from '@angular/core';
import { injectQuery } from '@frame/navigation';
import { isAwaited } from '@frame/state/loadable';
import { Store } from '@ngrx/store';
import { loadWithPage } from '@tovira/time';
import {
  getPtmIsTeamMemberTimesheet,
  getPtmTimesheetDenied,
  getPtmTimesheetLoad,
  getPtmTimesheetOpening,
  RefreshPtmTimesheet,
  ShowPtmTimesheet,
  type PtmTimesheetOpening,
} from '@tovira/time/ptm';
import { isoDay } from '@tovira/ui';
import { titleLine } from '@tovira/ui/app-bar/title-line';
import { DateRangePipe } from '@tovira/ui/formats/date.pipe';

function openingOf(empId: string | null, day: string | null): PtmTimesheetOpening {
  const isDay = !!day && /^\d{4}-\d\d-\d\d/.test(day) && !Number.isNaN(Date.parse(day));
  return { empId: empId && /^\d+$/.test(empId) ? Number(empId) : null, currentDay: isoDay(isDay ? day : undefined) };
}

const isSame = (one: PtmTimesheetOpening | null, other: PtmTimesheetOpening) =>
  one?.empId === other.empId && one.currentDay === other.currentDay;

/** Returns whose timesheet is shown, unless it is the user's own, and its days. */
export function injectPtmTimesheetTitle(): () => string {
  const store = inject(Store);
  const load = store.selectSignal(getPtmTimesheetLoad);
  const isTeamMember = store.selectSignal(getPtmIsTeamMemberTimesheet);
  const ranges = inject(DateRangePipe);
  return () => titleLine(isTeamMember() ? load().value?.employeeName : null, ranges.transform(load().value));
}

/**
 * For a page's body: loads the timesheet given by the query (`empId`, `currentDate`), and again when the page comes back
 * into view, at the day that the user has moved to on the page above.
 */
export function showWantedTimesheet(): { reload: () => void; isLoading: Signal<boolean>; emptyToken: Signal<string> } {
  const store = inject(Store);
  const [empId, day] = [injectQuery('empId'), injectQuery('currentDate')];
  const opening = store.selectSignal(getPtmTimesheetOpening);
  const load = store.selectSignal(getPtmTimesheetLoad);
  const isDenied = store.selectSignal(getPtmTimesheetDenied);
  const isLoading = computed(() => load().loading || isAwaited(load()));
  const wanted = computed(() => openingOf(empId(), day()), { equal: isSame });
  let shown: PtmTimesheetOpening | null = null;

  const show = () => {
    shown = wanted();
    store.dispatch(ShowPtmTimesheet(shown));
    // That doesn't reload a timesheet that is still in the store, but there may be new punches.
    if (load().value) store.dispatch(RefreshPtmTimesheet());
  };
  const reload = () => {
    const current = opening();
    if (shown && current?.empId === shown.empId && !isSame(current, wanted())) day.set(current.currentDay);
    show();
  };

  loadWithPage(reload, isLoading);
  effect(() => {
    if (!isSame(shown, wanted())) untracked(show);
  });

  const emptyToken = computed(() => (isDenied() ? 'mobile.http.noPermission' : 'mobile.time.noRecordsToDisplay'));
  return { reload, isLoading, emptyToken };
}
