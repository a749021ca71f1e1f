import { withPayload } from '@frame/contracts';
import type { PageArrival } from '@frame/navigation';
import { createAction } from '@ngrx/store';

// The pages of time and attendance. Each of these actions has the user's companies loaded.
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
