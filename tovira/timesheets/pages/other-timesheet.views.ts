/*
 * Puts the PTM and VAQ versions of the timesheet pages side by side and lets feature flags decide
 * which of them is rendered. There is one view for an employee and one for a team, each with its
 * header and content. The views hold no data; they only hand their flags to the template.
 */
import { Component } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { PtmTimesheetsComponentsModule } from '../ptm/ptm-timesheets-components.module';
import { VaqEmployeeTimesheetComponent } from '../vaq/period/vaq-employee-timesheet.component';
import { VaqEmployeeTimesheetsHeaderComponent } from '../vaq/period/vaq-employee-timesheets-header.component';
import { VaqTeamTimesheetsHeaderComponent } from '../vaq/team/vaq-team-timesheets-header.component';
import { VaqTeamTimesheetsComponent } from '../vaq/team/vaq-team-timesheets.component';
import { employeeTimesheetFlags, teamTimesheetFlags } from './timesheet-views';

/**
 * Each product has its own `ion-content` here, so header and content must be tied to the same
 * flags, or one would appear without the other. The host has `display: contents` and so no box of
 * its own, which lets the header and content take part in the parent's layout directly.
 */
@Component({
  selector: 'pla-employee-timesheet-view',
  imports: [
    PlaSharedModule,
    PtmTimesheetsComponentsModule,
    VaqEmployeeTimesheetComponent,
    VaqEmployeeTimesheetsHeaderComponent,
  ],
  template: `
    <ion-header>
      <vaq-employee-timesheets-header *plaHasAnyFlags="flags.vaq" />

      <ptm-employee-timesheets-header *plaHasAnyFlags="flags.ptm" />
    </ion-header>
    <ion-content *plaHasAnyFlags="flags.vaq"><vaq-employee-timesheet /></ion-content>

    <ion-content *plaHasAnyFlags="flags.ptm"><ptm-employee-timesheet /></ion-content>
  `,
  styles: ':host { display: contents; }',
})
export class EmployeeTimesheetView {
  protected readonly flags = employeeTimesheetFlags;
}

/**
 * Unlike in the employee view, both products share one `ion-content` and section, so the flags are
 * on the lists inside. It also uses `plaRequiredFlags` instead of `plaHasAnyFlags`.
 */
@Component({
  selector: 'pla-team-timesheets-view',
  imports: [
    PlaSharedModule,
    PtmTimesheetsComponentsModule,
    VaqTeamTimesheetsComponent,
    VaqTeamTimesheetsHeaderComponent,
  ],
  template: `
    <ion-header>
      <ptm-team-timesheets-header *plaRequiredFlags="flags.ptm" />

      <vaq-team-timesheets-header *plaRequiredFlags="flags.vaq" />
    </ion-header>
    <ion-content>
      <pla-section>
        <ptm-team-timesheets-list *plaRequiredFlags="flags.ptm" />

        <vaq-team-timesheets *plaRequiredFlags="flags.vaq" />
      </pla-section>
    </ion-content>
  `,
  styles: ':host { display: contents; }',
})
export class TeamTimesheetsView {
  protected readonly flags = teamTimesheetFlags;
}
