import { createReducer } from '@ngrx/store';

export interface PtaTeamTimesheetsState {
  currentFilters: { teamName: string | null };
}

/** What the timesheet screens keep in `time.pta.timesheets`, beside the tables that they share with the clock. */
export const ptaTimesheetsReducers = {
  teamTimesheets: createReducer<PtaTeamTimesheetsState>({ currentFilters: { teamName: null } }),
};
