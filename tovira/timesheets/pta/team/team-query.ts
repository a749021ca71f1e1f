import { createSelector } from '@ngrx/store';
import { selectPtaTeamTimesheets, type PtaTeamTimesheetsQuery } from '@tovira/time/pta';
import { selectPtaWeekOf, weekFrom } from '../shown-timesheet';

const selectFilters = createSelector(selectPtaTeamTimesheets, state => state.currentFilters);
export const selectManagedTeams = createSelector(selectPtaTeamTimesheets, state => state.teams.value);

/** The last selected team (kept across restarts) if the user still manages it, otherwise their first one. */
export const selectTeamName = createSelector(
  selectFilters,
  selectManagedTeams,
  ({ teamName }, teams) => (teams.find(({ name }) => name === teamName) ?? teams.at(0))?.name,
);

export const selectAuthStatus = createSelector(selectFilters, ({ authStatus }) => authStatus ?? null);

/** A factory, so that each page calculates "this week" again. */
export const selectTeamWeek = () =>
  createSelector(selectFilters, selectPtaWeekOf(), ({ startDate }, thisWeek) =>
    startDate ? weekFrom(startDate) : thisWeek,
  );

export const selectTeamQuery = () =>
  createSelector(
    selectTeamName,
    selectTeamWeek(),
    selectAuthStatus,
    (teamName, week, authStatus): PtaTeamTimesheetsQuery | null =>
      teamName ? { teamName, ...week, authStatus } : null,
  );
