import { NgModule } from '@angular/core';
import { PtaTimesheetsPageKitModule } from './pta-timesheets-page-kit.module';
import { PtaTeamTimesheetsHeaderComponent } from './team/pta-team-timesheets-header.component';
import { PtaTeamTimesheetsListComponent } from './team/pta-team-timesheets-list.component';
import { PtaEmployeeTimesheetComponent } from './week/pta-employee-timesheet.component';
import { PtaEmployeeTimesheetsHeaderComponent } from './week/pta-employee-timesheets-header.component';
import { PtaTimesheetDecisionsComponent } from './week/pta-timesheet-decisions.component';

/** The components of the two shared pages. The forms open as modals and need no module. */
@NgModule({
  imports: [
    PtaEmployeeTimesheetComponent,
    PtaEmployeeTimesheetsHeaderComponent,
    PtaTeamTimesheetsHeaderComponent,
    PtaTeamTimesheetsListComponent,
    PtaTimesheetDecisionsComponent,
    PtaTimesheetsPageKitModule,
  ],
  exports: [
    PtaEmployeeTimesheetComponent,
    PtaEmployeeTimesheetsHeaderComponent,
    PtaTeamTimesheetsHeaderComponent,
    PtaTeamTimesheetsListComponent,
    PtaTimesheetDecisionsComponent,
  ],
})
export class PtaTimesheetsModule {}
