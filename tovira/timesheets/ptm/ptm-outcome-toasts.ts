/*
 * Tells the outcome toasts whose timesheet and which period they are about. Must be called in an
 * injection context, since it injects the store.
 */
import { inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { getPtmEmployeeTimesheet, getPtmIsTeamMemberTimesheet } from '@tovira/time/ptm';
import { injectOutcomeToasts } from '../outcome-toasts';

export function injectPtmOutcomeToasts() {
  const store = inject(Store);
  const timesheet = store.selectSignal(getPtmEmployeeTimesheet);
  const isTeamMember = store.selectSignal(getPtmIsTeamMemberTimesheet);
  // The signals are read when the callback runs, not when it is created. For the user's own
  // timesheet the name is null.
  return injectOutcomeToasts(() => {
    const { employeeName, start: startDate, end: endDate } = timesheet() ?? {};
    return { name: isTeamMember() ? employeeName : null, startDate, endDate };
  });
}
