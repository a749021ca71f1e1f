/*
 * Joins the employee and team reducers into one state and re-exports both slices and the API
 * types. The selectors of the slices read `timesheets.employee` and `timesheets.team`, so the two
 * keys must keep these names.
 */
import { combineReducers } from '@ngrx/store';
import { employeeTimesheetReducer, type PtmEmployeeTimesheetState } from './ptm-employee-timesheet.slice';
import { teamTimesheetsReducer, type PtmTeamTimesheetsState } from './ptm-team-timesheets.slice';

export * from './ptm-employee-timesheet.slice';
export * from './ptm-team-timesheets.slice';
export * from './ptm-timesheets-api';

/** `time.ptm.timesheets` */
interface PtmTimesheetsState {
  employee: PtmEmployeeTimesheetState;
  team: PtmTeamTimesheetsState;
}

export const ptmTimesheetsReducer = combineReducers<PtmTimesheetsState>({
  employee: employeeTimesheetReducer,
  team: teamTimesheetsReducer,
});
