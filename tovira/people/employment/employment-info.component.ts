/*
 * Renders the job section of the employment page from inputs alone, apart from asking whether the
 * employee is the user. Rows whose value is missing are left out, and some values fall back from
 * the job information to the profile. Editing is not done here: the heading's action emits
 * `editJob`, and the parent opens the form. `editAction` builds that heading action and is shared
 * with the salary section.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import type { EmployeeId, EmployeeProfile, EmployeeRecord, JobInfo } from '@tovira/core/people';
import { WorkflowJobCode } from '@tovira/core/workflow';
import { PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { FULL_OR_PART_TIME_TEXTS } from '../code-texts';
import { follow } from '../follow';
import { EmployeeInfoService } from './employee-info.service';
import { PendingJobChangesComponent } from './pending-changes.component';

/** An employee's job: in full if the job information is available, otherwise what the profile contains. */
@Component({
  selector: 'pla-employment-info',
  imports: [PendingJobChangesComponent, PlaSharedModule],
  template: `
    <pla-section-heading [label]="'pellora.Job' | translate" [actions]="actions()" />
    <div class="pla-surface">
      <pla-pending-job-changes
        *plaRequiredFlags="[viewPendingWorkflowRequestsFlag]"
        [id]="id()"
        [jobCode]="jobWorkflowJobCode" />
      <div class="pla-divided">
        @let job = jobInfo();
        <pla-detail [label]="'pellora.Title' | translate">{{ employee().jobTitle }}</pla-detail>
        @if (job?.employeeNumber ?? profile().employeeNumber; as number) {
          <pla-detail [label]="'pellora.EmployeeNumber' | translate">{{ number }}</pla-detail>
        }
        @if ((job || isMyself()) && profile().employeeStatus; as status) {
          <pla-detail [label]="'pellora.EmployeeStatus' | translate">{{ status.description }}</pla-detail>
        }
        @if (job?.altJobTitle; as title) {
          <pla-detail [label]="'pellora.AlternateTitle' | translate">{{ title }}</pla-detail>
        }
        @if (job?.payType; as payType) {
          <pla-detail [label]="'pellora.HourlySalaried' | translate">{{ payType | plaPayTypeLabel }}</pla-detail>
        }
        @if (job?.fullOrPartTimeCode; as code) {
          @let text = fullOrPartTimeTexts[code.code];
          <pla-detail [label]="'pellora.FullPartTime' | translate">{{
            text ? (text | translate) : code.description
          }}</pla-detail>
        }
        @if (job?.employeeTypeCode; as code) {
          <pla-detail [label]="'pellora.EmployeeType' | translate">{{ code.description }}</pla-detail>
        }
        @if (workAddress()) {
          <pla-detail [label]="'pellora.Location' | translate">{{ workAddress() }}</pla-detail>
        }
        @for (row of rows(); track $index) {
          <pla-detail [label]="row.label">{{ row.value }}</pla-detail>
        }
      </div>
    </div>
  `,
})
export class EmploymentInfoComponent {
  private readonly employeeInfoService = inject(EmployeeInfoService);

  readonly id = input.required<EmployeeId>();
  readonly profile = input.required<EmployeeProfile>();
  readonly employee = input.required<EmployeeRecord>();
  /**
   * Null or undefined leaves the rows that come from the profile and the employee record. The
   * employee number then falls back to the profile's, while the status is shown only if there is
   * job information or the record is the user's own.
   */
  readonly jobInfo = input<JobInfo | null>();
  /**
   * An empty string hides the location row.
   */
  readonly workAddress = input('');
  /** Further facts, with ready labels. */
  readonly rows = input<readonly { label?: string; value: string }[] | undefined>([]);
  /**
   * Undefined is accepted because the parent's value may not have arrived yet; it counts as false.
   */
  readonly canEdit = input<boolean | undefined>(false);
  readonly editJob = output();

  protected readonly jobWorkflowJobCode = WorkflowJobCode.JobPosition;
  protected readonly viewPendingWorkflowRequestsFlag = 'INBOX_COUNTS_PELLORA';
  /**
   * Translation keys by code. A code without an entry is shown with its own description instead of
   * a translated text.
   */
  protected readonly fullOrPartTimeTexts = FULL_OR_PART_TIME_TEXTS;
  /**
   * Follows the id, so the answer changes along with the employee. Until it is known the status
   * row depends on the job information alone.
   */
  protected readonly isMyself = follow(this.id, id => this.employeeInfoService.isMyself$(id));
  /**
   * An empty list leaves the heading without a button. The click is passed on as an event, so this
   * component needs no knowledge of the form.
   */
  protected readonly actions = computed(() =>
    this.canEdit() ? [editAction('edit-job', () => this.editJob.emit())] : [],
  );
}

/**
 * `daKey` is what tells the edit buttons apart, since label and prominence are the same for each:
 * the job section passes 'edit-job', the salary section 'edit-salary'.
 */
export const editAction = (daKey: string, handler: () => void): AppBarAction => ({
  label: { translationKey: 'pellora.Edit' },
  isPrimary: true,
  daKey,
  handler,
});
