import { makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';
import { providePta } from '@tovira/time';
import { providePtmTimesheets } from './ptm/provide-ptm-timesheets';

export const routes = pageRoutes({
  // Shared by the products
  EmployeeTimesheetsPage: {
    loadComponent: () => import('./pages/employee-timesheets.page').then(file => file.EmployeeTimesheetsPage),
  },
  TeamTimesheetsPage: {
    loadComponent: () => import('./pages/team-timesheets.page').then(file => file.TeamTimesheetsPage),
  },

  // Pta

  // Ptm
  PtmTimesheetDayPage: {
    loadComponent: () => import('./ptm/day/ptm-timesheet-day.page').then(file => file.PtmTimesheetDayPage),
  },

  // Vaq
});

export const provideArea = () => makeEnvironmentProviders([providePta(), providePtmTimesheets()]);
