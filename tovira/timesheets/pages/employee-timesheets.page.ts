import { Component, inject } from '@angular/core';
import { splitViewOutlet } from '@tovira/core/root/ion-activated-route.service';
import { PageLoads, PtaSharedModule } from '@tovira/time';
import { PlaSharedModule } from '@tovira/ui';
import { PtaTimesheetsModule } from '../pta/pta-timesheets.module';
import { PtmTimesheetsComponentsModule } from '../ptm/ptm-timesheets-components.module';
import { VaqEmployeeTimesheetComponent } from '../vaq/period/vaq-employee-timesheet.component';
import { VaqEmployeeTimesheetsHeaderComponent } from '../vaq/period/vaq-employee-timesheets-header.component';
import { TimesheetsPageBase } from './timesheets-page-base';

/** The user's own timesheet, or that of one member of their team. */
@Component({
  selector: 'pla-employee-timesheets-page',
  imports: [
    PlaSharedModule,
    PtaSharedModule,
    PtaTimesheetsModule,
    PtmTimesheetsComponentsModule,
    VaqEmployeeTimesheetComponent,
    VaqEmployeeTimesheetsHeaderComponent,
  ],
  providers: [PageLoads],
  template: `
    @if (showsPta()) {
      <pta-error-detection>
        <ion-header><pta-employee-timesheets-header [activatedRoute]="activatedRoute()" /></ion-header>
        <ion-content><pta-employee-timesheet [activatedRoute]="activatedRoute()" /></ion-content>
      </pta-error-detection>
    } @else {
      <ion-header>
        <vaq-employee-timesheets-header *plaHasAnyFlags="flags.vaq" />

        <ptm-employee-timesheets-header *plaHasAnyFlags="flags.ptm" />
      </ion-header>
      <ion-content *plaHasAnyFlags="flags.vaq"><vaq-employee-timesheet /></ion-content>

      <ion-content *plaHasAnyFlags="flags.ptm"><ptm-employee-timesheet /></ion-content>
    }
  `,
})
export class EmployeeTimesheetsPage extends TimesheetsPageBase {
  constructor() {
    super(
      {
        pta: ['PTA_MYSELF_TIMESHEET_VIEW', 'PTA_TEAM_TIMESHEET_VIEW'],
        vaq: ['VAQ_MYSELF_TIMESHEETS_VIEW', 'VAQ_TEAM_TIMESHEET_APPROVAL_VIEW', 'VAQ_TEAM_EMPLOYEE_TIMESHEET_VIEW'],
        ptm: ['PTM_MYSELF_TIMESHEET_VIEW', 'PTM_TEAM_TIMESHEET_VIEW'],
      },
      inject(splitViewOutlet, { optional: true }),
    );
  }
}
