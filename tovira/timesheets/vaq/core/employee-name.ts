import { computed, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { selectOpenedEmployee, selectTimesheet } from './vaq-timesheet.selectors';

/** The team member whose timesheet is open. The address names them only until the timesheet itself does. */
export function injectEmployeeName() {
  const opened = inject(Store).selectSignal(selectOpenedEmployee);
  const timesheet = inject(Store).selectSignal(selectTimesheet);
  return computed(() => {
    const employee = opened();
    if (!employee) return undefined;
    const { firstName, lastName } = employee;
    return (
      timesheet()?.persona.employee.preferredName ?? (firstName && lastName ? `${firstName} ${lastName}` : undefined)
    );
  });
}
