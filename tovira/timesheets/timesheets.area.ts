import { makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';
import { provideEffects } from '@ngrx/effects';
import { providePta } from '@tovira/time';
import timeTexts from '@tovira/time/texts.en.json';
import { provideTexts } from '@tovira/ui/area-kit';
import { PtaTimesheetScreensEffects } from './pta/pta-timesheet-screens.effects';
import { providePtmTimesheets } from './ptm/provide-ptm-timesheets';
import texts from './texts.en.json';
import { provideVaqTimesheets } from './vaq/provide-vaq-timesheets';

const ptaEntryPages = () => import('./pta/day/pta-entry.pages');

export * from '@tovira/ui/area-kit';

export const routes = pageRoutes({
  // Shared by the products
  EmployeeTimesheetsPage: {
    loadComponent: () => import('./pages/employee-timesheets.page').then(file => file.EmployeeTimesheetsPage),
  },
  TeamTimesheetsPage: {
    loadComponent: () => import('./pages/team-timesheets.page').then(file => file.TeamTimesheetsPage),
  },

  // Pta
  PtaTimesheetDayPage: {
    loadComponent: () => import('./pta/day/pta-timesheet-day.page').then(file => file.PtaTimesheetDayPage),
  },
  PtaClockDetailPage: { loadComponent: () => ptaEntryPages().then(file => file.PtaClockDetailPage) },
  PtaElapsedTimePage: { loadComponent: () => ptaEntryPages().then(file => file.PtaElapsedTimePage) },
  PtaWorkDetailPage: { loadComponent: () => ptaEntryPages().then(file => file.PtaWorkDetailPage) },

  // Ptm
  PtmTimesheetDayPage: {
    loadComponent: () => import('./ptm/day/ptm-timesheet-day.page').then(file => file.PtmTimesheetDayPage),
  },

  // Vaq
  VaqTimesheetDayPage: {
    loadComponent: () => import('./vaq/day/vaq-timesheet-day.page').then(file => file.VaqTimesheetDayPage),
  },
});

export const provideArea = () =>
  makeEnvironmentProviders([
    provideTexts(timeTexts, texts),
    providePta(),
    provideEffects(PtaTimesheetScreensEffects),
    providePtmTimesheets(),
    provideVaqTimesheets(),
  ]);
