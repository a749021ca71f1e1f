import { computed, inject, type Signal } from '@angular/core';
import { Store } from '@ngrx/store';
import { injectIsChanging } from '@tovira/core/state/write-queue';
import { selectVaqShownTimesheet, vaqClockPunchesOf, vaqTimesheetKey } from '@tovira/time/vaq';
import { selectIsLoading } from './vaq-timesheet.selectors';

/** Whether the timesheet on screen is loading or being changed, so that it can't be submitted or approved yet. */
export function injectIsBusy(): Signal<boolean> {
  const store = inject(Store);
  const isLoading = store.selectSignal(selectIsLoading);
  const shown = store.selectSignal(selectVaqShownTimesheet);
  const isChanging = injectIsChanging(() => {
    const timesheet = shown();
    return timesheet && [vaqTimesheetKey(timesheet), vaqClockPunchesOf(timesheet.personaId)];
  });
  return computed(() => isLoading() || isChanging());
}
