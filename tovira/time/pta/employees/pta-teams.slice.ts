/*
 * Collects the teams that timesheet and schedule responses bring into one table by `id`. Both
 * actions go through the same case, so a team loaded by one area is there for the other too.
 */
import { withPayload } from '@frame/contracts';
import { createAction, createReducer, createSelector, on } from '@ngrx/store';
import { emptyTable, upsert } from '@tovira/core/state/table';
import { selectPtaState } from '../../store/time.selectors';
import type { PtaTeam } from '../pta-api';

/**
 * Only the type is fixed here, without a call: each action calls it for its own payload.
 */
const withTeams = withPayload<{ teams: { entities: PtaTeam[] } }>;

export const PtaTimesheetTeamsLoaded = createAction('[PTA Timesheets] Teams Loaded', withTeams());
export const PtaScheduleTeamsLoaded = createAction('[PTA Schedule] Teams Loaded', withTeams());

export const ptaTeamsReducer = createReducer(
  emptyTable<PtaTeam, number>(),
  on(PtaTimesheetTeamsLoaded, PtaScheduleTeamsLoaded, (state, action) =>
    upsert(state, action.payload.teams.entities, ({ id }) => id),
  ),
);

/** The teams by id. @public */
export const selectPtaTeams = createSelector(selectPtaState, ({ teams }) => teams.entities);
