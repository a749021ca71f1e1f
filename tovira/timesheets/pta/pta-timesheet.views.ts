/*
 * Puts together the two timesheet pages, for one employee and for a team, from components that do
 * the actual work.
 */
import { Component } from '@angular/core';
import { PtaSharedModule } from '@tovira/time/pta';
import { PlaSharedModule } from '@tovira/ui';
import { PtaTimesheetsModule } from './pta-timesheets.module';

/**
 * The header gets the response of a request from its sibling through the `decisions` template
 * variable, so both must stay in the same template.
 */
@Component({
  selector: 'pta-employee-timesheet-view',
  imports: [PlaSharedModule, PtaSharedModule, PtaTimesheetsModule],
  template: `
    <pta-error-detection>
      <ion-header>
        <pta-employee-timesheets-header [requestResponse]="decisions.requestResponse()" />
      </ion-header>
      <ion-content><pta-employee-timesheet /></ion-content>
      <pta-timesheet-decisions #decisions />
    </pta-error-detection>
  `,
  styles: ':host { display: contents; }',
})
export class PtaEmployeeTimesheetView {}

/**
 * Needs no link between header and list, as neither takes an input here.
 */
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
