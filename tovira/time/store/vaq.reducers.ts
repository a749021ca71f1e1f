/*
 * Gathers the reducers of the vaq slices under their keys in the state, combined into `time.vaq`
 * by `time.reducer.ts`. `persist` refers to paths below `componentCompanies` and `toa`, so those
 * keys can't be renamed here alone.
 */
import { vaqTimeClockReducer } from '../time-clock/vaq/vaq-time-clock.slice';
import { vaqCompanyDisplayPreferencesReducer, vaqToaReducer } from '../time-off/vaq/vaq-toa.slice';
import { vaqComponentCompaniesReducer } from '../vaq/companies/vaq-component-companies.slice';
import { vaqPersonasReducer } from '../vaq/personas/vaq-personas.slice';
import { vaqScheduleReducer } from '../vaq/schedule/vaq-schedule.slice';
import { vaqTimesheetsReducer } from '../vaq/timesheets/vaq-timesheets.slice';

export const vaqReducers = {
  toa: vaqToaReducer,
  companyDisplayPreferences: vaqCompanyDisplayPreferencesReducer,
  personas: vaqPersonasReducer,
  componentCompanies: vaqComponentCompaniesReducer,
  timeClock: vaqTimeClockReducer,
  schedule: vaqScheduleReducer,
  timesheets: vaqTimesheetsReducer,
};
