import { inject, type Signal } from '@angular/core';
import { Store, createSelector } from '@ngrx/store';
import { selectPtaEmployeeLookups, selectPtaEmployeeTimesheets, selectPtaUserName } from '@tovira/time/pta';

const selectEmployeeName = createSelector(
  selectPtaEmployeeTimesheets,
  selectPtaUserName,
  selectPtaEmployeeLookups,
  ({ current }, userName, lookups) =>
    current && current.empName !== userName ? (lookups[current.empName]?.fullname ?? '') : undefined,
);

/** The name of the employee whose timesheet a manager has opened, empty until it has loaded. Undefined for one's own. */
export const injectEmployeeName = (): Signal<string | undefined> => inject(Store).selectSignal(selectEmployeeName);
