import { withPayload } from '@frame/contracts';
import type { PageArrival } from '@frame/navigation';
import { createAction } from '@ngrx/store';

// Dispatched when the clock or a timesheet page opens. Each of these loads the user's companies.
export const navigatedToVaqEmployeeTimesheets = createAction(
  '[Router] Navigated to Vaq Employee Timesheets',
  withPayload<PageArrival>(),
);
export const navigatedToVaqEmployeeTimesheetDay = createAction(
  '[Router] Navigated to Vaq Employee Timesheet Day',
  withPayload<PageArrival>(),
);
export const navigatedToVaqTeamTimesheets = createAction(
  '[Router] Navigated to Vaq Team Timesheets',
  withPayload<PageArrival>(),
);
export const VaqTimeClockPageEntered = createAction('[Vaq Time Clock Page] Entered');
