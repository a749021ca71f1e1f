/*
 * Stacks the header, the scrolling timesheet and the decision buttons of one pay period. The three
 * get no inputs here: each reads the same store, so they stay in step without passing data through
 * this view.
 */
import { Component } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { PtmEmployeeTimesheetComponent } from './ptm-employee-timesheet.component';
import { PtmEmployeeTimesheetsHeaderComponent } from './ptm-employee-timesheets-header.component';
import { PtmTimesheetDecisionsComponent } from './ptm-timesheet-decisions.component';

/**
 * With display: contents the host has no box of its own, so the Ionic header and content take part
 * in the layout of the host's parent.
 */
@Component({
  selector: 'ptm-employee-timesheet-view',
  imports: [
    PlaSharedModule,
    PtmEmployeeTimesheetComponent,
    PtmEmployeeTimesheetsHeaderComponent,
    PtmTimesheetDecisionsComponent,
  ],
  template: `
    <ion-header><ptm-employee-timesheets-header /></ion-header>
    <ion-content><ptm-employee-timesheet /></ion-content>
    <ptm-timesheet-decisions />
  `,
  styles: ':host { display: contents; }',
})
export class PtmEmployeeTimesheetView {}
