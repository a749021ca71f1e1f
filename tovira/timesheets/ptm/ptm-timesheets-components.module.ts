/*
 * Gathers the employee and team timesheet components in one NgModule, so that a module gets all of
 * them with a single import.
 */
import { NgModule } from '@angular/core';
import { PtmEmployeeTimesheetComponent } from './employee/ptm-employee-timesheet.component';
import { PtmEmployeeTimesheetsHeaderComponent } from './employee/ptm-employee-timesheets-header.component';
import { PtmTimesheetDecisionsComponent } from './employee/ptm-timesheet-decisions.component';
import { PtmTeamTimesheetsHeaderComponent } from './team/ptm-team-timesheets-header.component';
import { PtmTeamTimesheetsListComponent } from './team/ptm-team-timesheets-list.component';

/**
 * The same list is imported and exported, so an entry added here reaches importing modules at
 * once. Entries must be standalone, as nothing is declared.
 */
const COMPONENTS = [
  PtmEmployeeTimesheetComponent,
  PtmEmployeeTimesheetsHeaderComponent,
  PtmTimesheetDecisionsComponent,
  PtmTeamTimesheetsHeaderComponent,
  PtmTeamTimesheetsListComponent,
];

/** The components of the shared timesheet pages. The forms and the filters load when they open. */
@NgModule({ imports: COMPONENTS, exports: COMPONENTS })
export class PtmTimesheetsComponentsModule {}
