/*
 * Gathers the reducers of the pta slices under their keys in the state, which `time.reducer.ts`
 * combines into `time.pta`.
 */
import { combineReducers } from '@ngrx/store';
import { ptaMyStaffReducer } from '../my-staff/pta-my-staff.slice';
import { ptaEmployeesReducer } from '../pta/employees/pta-employees.slice';
import { ptaTeamsReducer } from '../pta/employees/pta-teams.slice';
import { ptaErrorReducer } from '../pta/error/pta-error.slice';
import { ptaTimesheetTablesReducers } from '../pta/timesheets/pta-timesheet-tables.slice';
import { ptaUserContextReducer } from '../pta/user-context/pta-user-context.slice';
import { ptaSchedulingReducer } from '../pta/scheduling/pta-scheduling.slice';
import { ptaTimesheetsReducers } from '../pta/timesheets/pta-timesheets.slice';
import { ptaTimeClockReducer } from '../time-clock/pta/pta-time-clock.slice';
import { ptaTimeOffReducer } from '../time-off/pta/pta-time-off.slice';

/**
 * The keys are parts of state paths. `persist` names
 * `time.pta.timesheets.teamTimesheets.currentFilters.teamName`, so renaming `timesheets` here
 * means changing that path too. Both timesheet maps are spread into one level, where a key in both
 * would keep the reducer of the second.
 */
export const ptaReducers = {
  employees: ptaEmployeesReducer,
  teams: ptaTeamsReducer,
  userContext: ptaUserContextReducer,
  error: ptaErrorReducer,
  timesheets: combineReducers({ ...ptaTimesheetTablesReducers, ...ptaTimesheetsReducers }),
  timeOff: ptaTimeOffReducer,
  scheduling: ptaSchedulingReducer,
  timeClock: ptaTimeClockReducer,
  myStaff: ptaMyStaffReducer,
};
