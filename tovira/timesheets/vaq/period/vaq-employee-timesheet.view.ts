import { Component } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { VaqEmployeeTimesheetComponent } from './vaq-employee-timesheet.component';
import { VaqEmployeeTimesheetsHeaderComponent } from './vaq-employee-timesheets-header.component';

@Component({
  selector: 'vaq-employee-timesheet-view',
  imports: [PlaSharedModule, VaqEmployeeTimesheetComponent, VaqEmployeeTimesheetsHeaderComponent],
  template: `
    <ion-header><vaq-employee-timesheets-header /></ion-header>
    <ion-content><vaq-employee-timesheet /></ion-content>
  `,
  styles: ':host { display: contents; }',
})
export class VaqEmployeeTimesheetView {}
