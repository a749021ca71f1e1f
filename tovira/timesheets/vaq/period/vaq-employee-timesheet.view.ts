/*
 * Arranges the timesheet page: the header on top, the period in the scrolling content and the
 * decisions below. It passes no inputs to these components and holds no state, so they share
 * nothing through it.
 */
import { Component } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { VaqEmployeeTimesheetComponent } from './vaq-employee-timesheet.component';
import { VaqEmployeeTimesheetsHeaderComponent } from './vaq-employee-timesheets-header.component';
import { VaqTimesheetDecisionsComponent } from './vaq-timesheet-decisions.component';

/**
 * With display: contents the host makes no box, so the Ionic header and content are laid out
 * directly by the element around it.
 */
@Component({
  selector: 'vaq-employee-timesheet-view',
  imports: [
    PlaSharedModule,
    VaqEmployeeTimesheetComponent,
    VaqEmployeeTimesheetsHeaderComponent,
    VaqTimesheetDecisionsComponent,
  ],
  template: `
    <ion-header><vaq-employee-timesheets-header /></ion-header>
    <ion-content><vaq-employee-timesheet /></ion-content>
    <vaq-timesheet-decisions />
  `,
  styles: ':host { display: contents; }',
})
export class VaqEmployeeTimesheetView {}
