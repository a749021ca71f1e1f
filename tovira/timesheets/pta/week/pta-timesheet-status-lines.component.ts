/*
 * Shows one line that sums up a list of work summaries, then a check mark for each authorized day.
 * The summary is the first case that applies: errors, then a rejection, then days that await
 * attestation, so a rejection stays hidden while there are errors. The counts come from a computed
 * signal and follow the input, while the check marks don't depend on which summary is shown.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import { awaitsAttestation, countStatuses, type PtaWorkSummary } from '@tovira/time/pta';
import { injectEmployeeName } from '../forms/employee-name';
import { PtaStatusLineComponent } from '../pta-status-line.component';

/** Shows the errors of some days, and a check mark for each authorized one. */
@Component({
  selector: 'pta-timesheet-status-lines',
  imports: [PtaStatusLineComponent, TranslatePipe],
  template: `
    @let counts = statuses();
    @if (counts.errorCount === 1) {
      <pta-status-line kind="error">{{ 'pta.timesheets.status_error' | translate: counts }}</pta-status-line>
    } @else if (counts.errorCount) {
      <pta-status-line kind="error">{{ 'pta.timesheets.status_error_plural' | translate: counts }}</pta-status-line>
    } @else if (counts.rejectedCount) {
      <pta-status-line kind="rejected">{{
        'pta.timesheets.emp_status_rejected' | translate: { name: employeeName() ?? ('pta.timesheets.you' | translate) }
      }}</pta-status-line>
    } @else if (showsPending() && workSummaries().some(awaitsAttestation)) {
      <pta-status-line kind="pending">{{ 'pta.timesheets.emp_status_pending' | translate }}</pta-status-line>
    }
    @for (day of workSummaries(); track day.id) {
      @if (day.authorized) {
        <pta-status-line kind="done"
          ><span class="pla-sr-only">{{ 'pta.mob_authorize' | translate }}</span></pta-status-line
        >
      }
    }
  `,
  styles: ':host { display: flex; flex-wrap: wrap; column-gap: var(--zuv_ref_spacing_16); }',
})
export class PtaTimesheetStatusLinesComponent {
  /**
   * The check marks are tracked by `id`, so each summary in the list needs its own.
   */
  readonly workSummaries = input.required<readonly PtaWorkSummary[]>();
  /** Whether to say that days aren't confirmed yet. */
  readonly showsPending = input(false);

  /**
   * A template reaches only members of its class, so the imported function has to be a field.
   */
  protected readonly awaitsAttestation = awaitsAttestation;
  /**
   * Without a name, the rejection line says "you" in the user's language.
   */
  protected readonly employeeName = injectEmployeeName();
  /**
   * Also passed to the translations as their parameters, so its property names have to match the
   * placeholders there.
   */
  protected readonly statuses = computed(() => countStatuses(this.workSummaries()));
}
