import { computed, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { vaqNameOf } from '@tovira/time/vaq';
import { selectOpenedEmployee, selectTimesheet } from './vaq-timesheet.selectors';

/** The name of the team member whose timesheet is open. Comes from the address until the timesheet is loaded. */
export function injectEmployeeName() {
  const opened = inject(Store).selectSignal(selectOpenedEmployee);
  const timesheet = inject(Store).selectSignal(selectTimesheet);
  return computed(() => {
    const employee = opened();
    if (!employee) return undefined;
    const { firstName, lastName } = employee;
    return (
      vaqNameOf(timesheet()?.persona?.employee) || (firstName && lastName ? `${firstName} ${lastName}` : undefined)
    );
  });
}
