import type { Loadable } from '@frame/state/loadable';
import { createSelector } from '@ngrx/store';
import { selectVaqState } from '@tovira/time';
import { selectSchedComponentCompanies, selectVaqContextError } from '@tovira/time/vaq';

export const selectVaqScheduleState = createSelector(selectVaqState, ({ schedule }) => schedule);
export const selectScheduleTeamConfigs = createSelector(selectVaqScheduleState, ({ configs }) => configs);
export const selectScheduleLaborMetrics = createSelector(selectVaqScheduleState, ({ laborMetrics }) => laborMetrics);

/** Whether the page's address names another team than the selected one, and the teams aren't loaded yet. */
export const isAwaitingTeam = (linkedId: string | undefined, selectedId: string | null, teams: Loadable<unknown>) =>
  !!linkedId && linkedId !== selectedId && (teams.loading || !!teams.error);

/** Requests wait for a company, and most for a persona. Without these, nothing is loading even if the state says so. */
export const selectIsSchedContextMissing = createSelector(
  selectVaqContextError,
  selectSchedComponentCompanies,
  (error, companies) => !!error || companies?.length === 0,
);

export const selectConfigOfTeam = (teamId: string) =>
  createSelector(selectScheduleTeamConfigs, configs => configs[teamId]?.value);
export const selectLaborMetricsOfTeam = (teamId: string) =>
  createSelector(selectScheduleLaborMetrics, metrics => metrics[teamId]?.value);
