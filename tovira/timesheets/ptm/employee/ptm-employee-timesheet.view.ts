import { Component } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { PtmEmployeeTimesheetComponent } from './ptm-employee-timesheet.component';
import { PtmEmployeeTimesheetsHeaderComponent } from './ptm-employee-timesheets-header.component';

@Component({
  selector: 'ptm-employee-timesheet-view',
  imports: [PlaSharedModule, PtmEmployeeTimesheetComponent, PtmEmployeeTimesheetsHeaderComponent],
  template: `
    <ion-header><ptm-employee-timesheets-header /></ion-header>
    <ion-content><ptm-employee-timesheet /></ion-content>
  `,
  styles: ':host { display: contents; }',
})
export class PtmEmployeeTimesheetView {}
