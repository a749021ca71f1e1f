/*
 * Shows timesheets to users who have both VAQ and PTM. The employee view chooses one product for
 * header, content and decisions together, from the address first and the user's flag second. The
 * team view makes no choice and puts the lists of both products below each other in one section.
 * Both hosts use `display: contents`, so that the header and content are laid out as if they were
 * direct children of the surrounding page.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService } from '@frame/feature-flags';
import { injectQuery } from '@frame/navigation';
import { PlaSharedModule } from '@tovira/ui';
import { PtmTimesheetsComponentsModule } from '../ptm/ptm-timesheets-components.module';
import { VaqEmployeeTimesheetComponent } from '../vaq/period/vaq-employee-timesheet.component';
import { VaqEmployeeTimesheetsHeaderComponent } from '../vaq/period/vaq-employee-timesheets-header.component';
import { VaqTimesheetDecisionsComponent } from '../vaq/period/vaq-timesheet-decisions.component';
import { VaqTeamTimesheetsHeaderComponent } from '../vaq/team/vaq-team-timesheets-header.component';
import { VaqTeamTimesheetsComponent } from '../vaq/team/vaq-team-timesheets.component';

/** A manager's own timesheet may be in one product, and those of the team in the other. */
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
    @if (isPtm()) {
      <ion-header><ptm-employee-timesheets-header /></ion-header>
      <ion-content><ptm-employee-timesheet /></ion-content>
      <ptm-timesheet-decisions />
    } @else {
      <ion-header><vaq-employee-timesheets-header /></ion-header>
      <ion-content><vaq-employee-timesheet /></ion-content>
      <vaq-timesheet-decisions />
    }
  `,
  styles: ':host { display: contents; }',
})
export class VaqAndPtmEmployeeTimesheetView {
  private readonly ptmEmployee = injectQuery('empId');
  private readonly vaqEmployee = injectQuery('plaEmployeeId');
  /**
   * Undefined until the flag service answers, which is why `isPtm` compares with `false` and
   * doesn't just negate it.
   */
  private readonly hasOwnInVaq = toSignal(inject(FeatureFlagsService).isOn('VAQ_MYSELF_TIMESHEETS_VIEW'));

  /**
   * `empId` decides for PTM, even if `plaEmployeeId` is there too. With only `plaEmployeeId` it is
   * VAQ. With neither, it is PTM once the flag is known to be off, and VAQ while the flag is on or
   * still unanswered.
   */
  protected readonly isPtm = computed(
    () => !!this.ptmEmployee() || (!this.vaqEmployee() && this.hasOwnInVaq() === false),
  );
}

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
      <vaq-team-timesheets-header [hasAppBar]="false" />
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
