/*
 * Holds three forms around a comment: for submitting a week, for one work day and for a step of an
 * attestation. The first two dispatch a store action through a shared submission and wait for the
 * write's success or failure action. The third is given a function that does the sending, and
 * turns a failed outcome into an error, so that its submission counts as failed.
 */
import { Component, Input, computed, inject, type OnInit } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import {
  COMMENT_MAX_LENGTH,
  DateHelper,
  PtaTimesheetWriteFail,
  PtaTimesheetWriteSuccess,
  SubmitPtaWeeklyTimesheet,
  UpdatePtaWorkSummaryComments,
  minutesById,
  ptaTimesheetId,
  selectPtaEmployeeTimesheets,
  workDayOf,
  type PtaTimesheetParams,
  type PtaWorkSummary,
} from '@tovira/time/pta';
import { Store } from '@ngrx/store';
import { FormSubmission, PlaForms, PlaSharedModule } from '@tovira/ui';
import type { AttestationOutcome } from '../attestation-requests';
import { injectTimesheetSubmission } from '../../timesheet-submission';
import { PtaTimesheetsMinutesPipe } from '../pta-timesheets.pipes';
import { injectEmployeeName } from './employee-name';

/**
 * Creates a new group at each call, so that the forms don't share their state. An empty comment is
 * valid.
 */
const commentForm = () => new FormGroup({ comment: new FormControl('', Validators.maxLength(COMMENT_MAX_LENGTH)) });

/** Submits the user's week, with an optional comment. */
@Component({
  selector: 'pta-timesheet-submit-comment',
  imports: [PlaForms, PlaSharedModule, PtaTimesheetsMinutesPipe],
  template: `
    <pla-form
      [title]="'pta.timesheets.submit_timesheet' | translate"
      [subtitle]="week | plaDateRange"
      [submission]="submission"
      [submitLabel]="'pta.mob_submit' | translate">
      <pla-figure [label]="'pta.timesheets.hours_worked' | translate">{{
        { minutes: timesheet()?.totalMinsWorked ?? 0 } | ptaTimesheetsMinutes: true
      }}</pla-figure>
      <form [formGroup]="form" (ngSubmit)="save()">
        <pla-form-item>
          <zuv-label>{{ 'pta.pto.comment_optional' | translate }}</zuv-label>
          <zuv-textarea formControlName="comment" [maxlength]="maxLength" />
        </pla-form-item>
      </form>
    </pla-form>
  `,
})
export class PtaTimesheetSubmitCommentComponent {
  private readonly dateHelper = inject(DateHelper);
  private readonly timesheets = inject(Store).selectSignal(selectPtaEmployeeTimesheets);
  protected readonly submission = injectTimesheetSubmission('pta.timesheets.submit_failed');

  /**
   * The employee and the dates from which the timesheet's key in the store is made.
   */
  @Input({ required: true }) week!: PtaTimesheetParams;

  protected readonly form = commentForm();
  protected readonly maxLength = COMMENT_MAX_LENGTH;
  /** Reloads if the hours turn out to have changed, while the form stays open. */
  protected readonly timesheet = computed(() => this.timesheets().byId[ptaTimesheetId(this.week)]?.value);

  save(): void {
    // Angular emits ngSubmit for an invalid form, too.
    if (this.form.invalid) return;
    const { comment } = this.form.value;
    // Read at the moment of saving, not when the form opened, so that another try after a reload
    // refers to the hours now on screen.
    const days = this.timesheet()?.workSummaries ?? [];
    // An empty comment is left out, and days marked as daily contribute no id. The minutes on
    // screen go along as seen: if the form showed 480 and the server now has 540, the week isn't
    // submitted until the form has shown 9:00.
    void this.submission.send(
      SubmitPtaWeeklyTimesheet({
        ptaWeeklyTimesheetSubmitDto: {
          comment: comment || undefined,
          empName: this.week.empName,
          submitted: true,
          weekStartsFrom: this.dateHelper.toApiDateFormat(this.week.startDate),
          workSummaryIds: days.filter(({ daily }) => !daily).map(({ id }) => id),
        },
        seen: { ...this.week, minutes: minutesById(days) },
      }),
      PtaTimesheetWriteSuccess,
      PtaTimesheetWriteFail,
    );
  }
}

/** The comment of one work day. */
@Component({
  selector: 'pta-work-summary-comments',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [title]="'pta.mob_comment' | translate"
      [subtitle]="employeeName()"
      [submission]="submission"
      [submitLabel]="'pta.mob_save' | translate"
      [hideSubmitButton]="readOnly">
      <form [formGroup]="form" (ngSubmit)="save()">
        <pla-form-item>
          <zuv-label>{{ 'pta.mob_comment' | translate }}</zuv-label>
          <zuv-textarea formControlName="comment" [maxlength]="maxLength" [readonly]="readOnly" />
        </pla-form-item>
      </form>
    </pla-form>
  `,
})
export class PtaWorkSummaryCommentsComponent implements OnInit {
  protected readonly employeeName = injectEmployeeName();
  protected readonly submission = injectTimesheetSubmission('pta.timesheets.save_failed');
  /**
   * The second pair of brackets reads the signal once, at creation. If another timesheet becomes
   * the current one later, the comment is still saved for the employee with whom the form opened.
   */
  private readonly timesheet = inject(Store).selectSignal(selectPtaEmployeeTimesheets)().current;

  @Input({ required: true }) workSummary!: PtaWorkSummary;
  /**
   * Hides the button and locks the text; save checks it as well, since the form's submit event
   * doesn't depend on that button.
   */
  @Input() readOnly = false;

  protected readonly form = commentForm();
  protected readonly maxLength = COMMENT_MAX_LENGTH;

  /**
   * The work summary is an input and not yet set when the form's field is initialized, so the text
   * is filled in here.
   */
  ngOnInit(): void {
    this.form.setValue({ comment: this.workSummary.comments ?? '' });
  }

  protected save(): void {
    if (this.readOnly || this.form.invalid) return;
    // Unlike the comment of a week, an emptied one is sent as an empty string, and trim turns mere
    // blanks into one as well.
    void this.submission.send(
      UpdatePtaWorkSummaryComments({
        empName: this.timesheet!.empName,
        day: workDayOf(this.workSummary),
        comments: (this.form.value.comment ?? '').trim(),
        shown: this.workSummary,
      }),
      PtaTimesheetWriteSuccess,
      PtaTimesheetWriteFail,
    );
  }
}

/** A step of an attestation that needs a comment: an employee's rejection or a manager's reply. */
@Component({
  selector: 'pta-attestation-comment',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [title]="label | translate"
      [subtitle]="employeeName()"
      [submission]="submission"
      [submitLabel]="label | translate">
      <p>{{ question | translate }}</p>
      <form [formGroup]="form" (ngSubmit)="save()">
        <pla-form-item>
          <zuv-label>{{ commentLabel | translate }}</zuv-label>
          <zuv-textarea formControlName="comment" required [maxlength]="maxLength" />
          <p>{{ form.controls.comment.value.length }} / {{ maxLength }}</p>
        </pla-form-item>
      </form>
    </pla-form>
  `,
})
export class PtaAttestationCommentComponent {
  protected readonly employeeName = injectEmployeeName();
  /**
   * The text of the latest failure. The submission reads it through a function, so it sees the
   * value at that moment and not the initial empty one.
   */
  private failure = '';
  protected readonly submission = new FormSubmission(() => this.failure);

  @Input({ required: true }) label!: string;
  @Input({ required: true }) question!: string;
  @Input({ required: true }) commentLabel!: string;
  /**
   * Set by the opener, unlike the fixed limit of the other two forms.
   */
  @Input({ required: true }) maxLength!: number;
  /**
   * Resolves to an outcome whose failed flag marks a refusal; undefined counts as no failure here.
   */
  @Input({ required: true }) answer!: (comment: string) => Promise<AttestationOutcome | undefined>;

  /**
   * The required validator alone accepts blanks. The pattern asks for one character that isn't
   * whitespace, so trimming in save can't leave an empty comment.
   */
  protected readonly form = new FormGroup({
    comment: new FormControl('', { nonNullable: true, validators: [Validators.required, Validators.pattern(/\S/)] }),
  });

  protected save(): void {
    if (this.form.invalid) return;
    const send = async () => {
      const outcome = await this.answer(this.form.getRawValue().comment.trim());
      if (!outcome?.failed) return;
      // Must be set before the throw, because the submission asks for the text once the run has
      // failed.
      this.failure = outcome.text;
      throw outcome.error ?? new Error(outcome.text);
    };
    // No success message is passed along, as an undefined outcome doesn't prove that the answer
    // was accepted.
    void this.submission.run(send, { saved: null });
  }
}
