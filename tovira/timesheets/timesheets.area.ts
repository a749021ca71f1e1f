/*
 * Connects the page ids of timesheets to their components, and gathers the texts and the providers
 * of the three products. The two shared pages are imported with the area itself, and each has a
 * guard that gets the product views for it. The day and entry pages are imported only when their
 * route needs them, which keeps their code out of the area's own.
 */
import { makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';
import { provideEffects } from '@ngrx/effects';
import { withProductView } from '@tovira/core/root/product-view';
import { providePta } from '@tovira/time/pta';
import timeTexts from '@tovira/time/texts.en.json';
import { provideTexts } from '@tovira/ui/area-kit';
import { EmployeeTimesheetsPage } from './pages/employee-timesheets.page';
import { TeamTimesheetsPage } from './pages/team-timesheets.page';
import { employeeTimesheetViews, teamTimesheetViews } from './pages/timesheet-views';
import { PtaTimesheetScreensEffects } from './pta/pta-timesheet-screens.effects';
import { providePtmTimesheets } from './ptm/provide-ptm-timesheets';
import texts from './texts.en.json';
import type { timesheetsPages } from './timesheets.pages';
import { provideVaqTimesheets } from './vaq/provide-vaq-timesheets';

/**
 * One import serves three pages. The module is loaded once, whichever of them is opened first.
 */
const ptaEntryPages = () => import('./pta/day/pta-entry.pages');

export * from '@tovira/ui/area-kit';

/**
 * The type argument ties this table to the list of ids that the app reads at its start. That list
 * is imported as a type, so it adds no code here.
 */
export const routes = pageRoutes<typeof timesheetsPages>({
  // Shared by the products
  EmployeeTimesheetsPage: { component: EmployeeTimesheetsPage, canActivate: [withProductView(employeeTimesheetViews)] },
  TeamTimesheetsPage: { component: TeamTimesheetsPage, canActivate: [withProductView(teamTimesheetViews)] },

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

/**
 * Environment providers can be given to the app or to a route but not to a component, so the
 * effects here don't belong to a single screen.
 */
export const provideArea = () =>
  makeEnvironmentProviders([
    provideTexts(timeTexts, texts),
    providePta(),
    provideEffects(PtaTimesheetScreensEffects),
    providePtmTimesheets(),
    provideVaqTimesheets(),
  ]);
