/*
 * Bundles the providers of the timesheet state with the effects for single and team timesheets.
 * Being environment providers, they fit a route or the application but not a component.
 */
import { makeEnvironmentProviders } from '@angular/core';
import { provideEffects } from '@ngrx/effects';
import { providePtm } from '@tovira/time/ptm';
import { PtmEmployeeTimesheetEffects } from './ptm-timesheet.effects';
import { PtmTeamTimesheetsEffects } from './team/ptm-team-timesheets.effects';

export const providePtmTimesheets = () =>
  makeEnvironmentProviders([providePtm(), provideEffects(PtmEmployeeTimesheetEffects, PtmTeamTimesheetsEffects)]);
