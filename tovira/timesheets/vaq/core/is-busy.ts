import { computed, inject, type Signal } from '@angular/core';
import { Store } from '@ngrx/store';
import { injectIsChanging } from '@tovira/core/state/write-queue';
import { selectVaqShownTimesheet, vaqClockPunchesOf, vaqTimesheetKey } from '@tovira/time/vaq';
import { selectIsTimesheetOutdated } from './vaq-timesheet.selectors';

/** Whether the timesheet on screen is outdated or being changed, so that it can't be submitted or approved yet. */
export function injectIsBusy(): Signal<boolean> {
  const store = inject(Store);
  const isOutdated = store.selectSignal(selectIsTimesheetOutdated);
  const shown = store.selectSignal(selectVaqShownTimesheet);
  const isChanging = injectIsChanging(() => {
    const timesheet = shown();
    return timesheet && [vaqTimesheetKey(timesheet), vaqClockPunchesOf(timesheet.personaId)];
  });
  return computed(() => isOutdated() || isChanging());
}
