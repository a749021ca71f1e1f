import { Component, Input, inject, type OnInit } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import {
  COMMENT_MAX_LENGTH,
  DateHelper,
  SubmitPtaWeeklyTimesheet,
  UpdatePtaWorkSummaryComments,
  injectSendForm,
} from '@tovira/time';
import { PlaForms, PlaSharedModule } from '@tovira/ui';

const commentForm = () => new FormGroup({ comment: new FormControl('', Validators.maxLength(COMMENT_MAX_LENGTH)) });

/** Submits the user's week, with a comment if they like. */
@Component({
  selector: 'pta-timesheet-submit-comment',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [title]="'pta.timesheets.submit_timesheet' | translate"
      [subtitle]="dateRange | plaDateRange"
      [submitLabel]="'pta.mob_submit' | translate">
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
  private readonly send = injectSendForm();

  @Input() empName!: string;
  @Input() dateRange!: { start: string; end: string };
  @Input() workSummaryIds: number[] = [];

  protected readonly form = commentForm();
  protected readonly maxLength = COMMENT_MAX_LENGTH;

  save(): void {
    if (this.form.invalid) return;
    const { comment } = this.form.value;
    this.send(
      SubmitPtaWeeklyTimesheet({
        ptaWeeklyTimesheetSubmitDto: {
          ...(comment && { comment }),
          empName: this.empName,
          submitted: true,
          weekStartsFrom: this.dateHelper.toApiDateFormat(this.dateRange.start),
          workSummaryIds: this.workSummaryIds,
        },
      }),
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
  private readonly send = injectSendForm();

  @Input() workSummaryId!: number;
  @Input() comment: string | null = null;
  @Input() readOnly = false;

  protected readonly form = commentForm();
  protected readonly maxLength = COMMENT_MAX_LENGTH;

  ngOnInit(): void {
    this.form.setValue({ comment: this.comment ?? '' });
  }

  protected save(): void {
    if (this.readOnly || this.form.invalid) return;
    this.send(
      UpdatePtaWorkSummaryComments({ workSummaryId: this.workSummaryId, comments: this.form.value.comment ?? '' }),
    );
  }
}
