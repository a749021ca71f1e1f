import { Component } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { PtmTimesheetsComponentsModule } from '../ptm/ptm-timesheets-components.module';
import { VaqEmployeeTimesheetComponent } from '../vaq/period/vaq-employee-timesheet.component';
import { VaqEmployeeTimesheetsHeaderComponent } from '../vaq/period/vaq-employee-timesheets-header.component';
import { VaqTimesheetDecisionsComponent } from '../vaq/period/vaq-timesheet-decisions.component';
import { VaqTeamTimesheetsHeaderComponent } from '../vaq/team/vaq-team-timesheets-header.component';
import { VaqTeamTimesheetsComponent } from '../vaq/team/vaq-team-timesheets.component';

@Component({
  selector: 'pla-vaq-and-ptm-employee-timesheet-view',
  imports: [
    PlaSharedModule,
    PtmTimesheetsComponentsModule,
    VaqEmployeeTimesheetComponent,
    VaqEmployeeTimesheetsHeaderComponent,
    VaqTimesheetDecisionsComponent,
  ],
  template: `
    <ion-header>
      <vaq-employee-timesheets-header />
      <ptm-employee-timesheets-header />
    </ion-header>
    <ion-content><vaq-employee-timesheet /></ion-content>
    <vaq-timesheet-decisions />
    <ion-content><ptm-employee-timesheet /></ion-content>
    <ptm-timesheet-decisions />
  `,
  styles: ':host { display: contents; }',
})
export class VaqAndPtmEmployeeTimesheetView {}

@Component({
  selector: 'pla-vaq-and-ptm-team-timesheets-view',
  imports: [
    PlaSharedModule,
    PtmTimesheetsComponentsModule,
    VaqTeamTimesheetsComponent,
    VaqTeamTimesheetsHeaderComponent,
  ],
  template: `
    <ion-header>
      <ptm-team-timesheets-header />
      <vaq-team-timesheets-header />
    </ion-header>
    <ion-content>
      <pla-section>
        <ptm-team-timesheets-list />
        <vaq-team-timesheets />
      </pla-section>
    </ion-content>
  `,
  styles: ':host { display: contents; }',
})
export class VaqAndPtmTeamTimesheetsView {}
