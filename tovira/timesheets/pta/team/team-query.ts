import { computed, inject } from '@angular/core';
import { injectQuery } from '@frame/navigation';
import { Store, createSelector } from '@ngrx/store';
import {
  ptaWeekFrom,
  selectPtaTeamTimesheets,
  SetPtaTeamTimesheetFilters,
  type PtaTeamTimesheetsQuery,
} from '@tovira/time/pta';
import { dayAfter, isDay } from '@tovira/ui/formats/local-days';
import { selectPtaWeekOf } from '../shown-timesheet';

/** The last selected team (kept across restarts) if the user still manages it, otherwise their first one. */
const selectTeamName = createSelector(
  selectPtaTeamTimesheets,
  ({ currentFilters, teams }) =>
    (teams.value.find(({ name }) => name === currentFilters.teamName) ?? teams.value.at(0))?.name,
);

/** What the team's page shows: the week and the status come from its address. */
export function injectTeamQuery() {
  const store = inject(Store);
  const [startDate, status] = [injectQuery('startDate'), injectQuery('authorized')];
  const teamName = store.selectSignal(selectTeamName);
  const thisWeek = store.selectSignal(selectPtaWeekOf());
  const week = computed(() => {
    const day = startDate();
    return isDay(day) ? ptaWeekFrom(day) : thisWeek();
  });
  /** Only the authorized days, or only the others. */
  const authStatus = computed(() => (['true', 'false'].includes(status() ?? '') ? status() === 'true' : null));

  return {
    teamName,
    week,
    authStatus,
    /** Null until the teams have loaded. */
    query: computed(
      (): PtaTeamTimesheetsQuery | null => {
        const name = teamName();
        return name ? { teamName: name, ...week(), authStatus: authStatus() } : null;
      },
      { equal: (one, other) => JSON.stringify(one) === JSON.stringify(other) },
    ),
    moveBy: (days: number) => startDate.set(dayAfter(week().startDate, days)),
    filter: (team: string | null, authorized: boolean | null) => {
      store.dispatch(SetPtaTeamTimesheetFilters({ teamName: team }));
      status.set(authorized === null ? null : String(authorized));
    },
  };
}
