import { NgModule } from '@angular/core';
import { PtmEmployeeTimesheetComponent } from './employee/ptm-employee-timesheet.component';
import { PtmEmployeeTimesheetsHeaderComponent } from './employee/ptm-employee-timesheets-header.component';
import { PtmTeamTimesheetsHeaderComponent } from './team/ptm-team-timesheets-header.component';
import { PtmTeamTimesheetsListComponent } from './team/ptm-team-timesheets-list.component';

const COMPONENTS = [
  PtmEmployeeTimesheetComponent,
  PtmEmployeeTimesheetsHeaderComponent,
  PtmTeamTimesheetsHeaderComponent,
  PtmTeamTimesheetsListComponent,
];

/** What the shared timesheet pages place. The forms and the filters load when they are opened. */
@NgModule({ imports: COMPONENTS, exports: COMPONENTS })
export class PtmTimesheetsComponentsModule {}
