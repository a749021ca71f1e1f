import { Component, inject } from '@angular/core';
import { PtaSharedModule } from '@tovira/time/pta';
import { PlaSharedModule } from '@tovira/ui';
import { EmployeeTimesheetsPage } from '../pages/employee-timesheets.page';
import { PtaTimesheetsModule } from './pta-timesheets.module';

@Component({
  selector: 'pta-employee-timesheet-view',
  imports: [PlaSharedModule, PtaSharedModule, PtaTimesheetsModule],
  template: `
    <pta-error-detection>
      <ion-header>
        <pta-employee-timesheets-header
          [activatedRoute]="activatedRoute"
          [requestResponse]="decisions.requestResponse()" />
      </ion-header>
      <ion-content><pta-employee-timesheet [activatedRoute]="activatedRoute" /></ion-content>
      <pta-timesheet-decisions #decisions [activatedRoute]="activatedRoute" />
    </pta-error-detection>
  `,
  styles: ':host { display: contents; }',
})
export class PtaEmployeeTimesheetView {
  protected readonly activatedRoute = inject(EmployeeTimesheetsPage).activatedRoute;
}

@Component({
  selector: 'pta-team-timesheets-view',
  imports: [PlaSharedModule, PtaSharedModule, PtaTimesheetsModule],
  template: `
    <pta-error-detection>
      <ion-header><pta-team-timesheets-header /></ion-header>
      <ion-content
        ><pla-section><pta-team-timesheets-list /></pla-section
      ></ion-content>
    </pta-error-detection>
  `,
  styles: ':host { display: contents; }',
})
export class PtaTeamTimesheetsView {}
