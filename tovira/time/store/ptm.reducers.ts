/*
 * Gathers the reducers of the ptm slices under their keys in the state; `time.reducer.ts` combines
 * them into `time.ptm`, so a renamed key moves the state that selectors read.
 */
import { ptmSettingsReducer } from '../ptm/settings/ptm-settings.slice';
import { ptmTimesheetsReducer } from '../ptm/timesheets/ptm-timesheets.slice';
import { ptmTimeClockReducer } from '../time-clock/ptm/ptm-time-clock.slice';
import { ptmTeamTimeOffReducer } from '../time-off/ptm-team/ptm-team-time-off.slice';
import { ptmTimeOffReducer } from '../time-off/ptm/ptm-time-off.slice';

export const ptmReducers = {
  timeOff: ptmTimeOffReducer,
  timeClock: ptmTimeClockReducer,
  settings: ptmSettingsReducer,
  teamTimeOff: ptmTeamTimeOffReducer,
  timesheets: ptmTimesheetsReducer,
};
