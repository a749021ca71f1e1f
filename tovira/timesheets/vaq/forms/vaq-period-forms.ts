/*
 * Two modal forms act on a whole timesheet: one copies an earlier period into it, the other
 * returns it with a reason. Both take the timesheet, the employee id and the `submission` object
 * from the `TimesheetForm` base class. On submit, each checks its form and then hands
 * `submission.send` a request action together with the success and failure actions that belong to
 * it.
 */
import { Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { Store } from '@ngrx/store';
import {
  VAQ_NOTE_LENGTH,
  vaqApiCopyTimesheet,
  vaqApiCopyTimesheetFailure,
  vaqApiCopyTimesheetSuccess,
  vaqApiRejectTimesheet,
  vaqApiRejectTimesheetFailure,
  vaqApiRejectTimesheetSuccess,
} from '@tovira/time/vaq';
import { DateRangePipe, PlaForms, PlaSharedModule } from '@tovira/ui';
import { selectTimesheet } from '../core/vaq-timesheet.selectors';
import { singleChoice } from './single-choice';
import { textControl } from './text-control';
import { TimesheetForm } from './timesheet-form';

/** Copies the entries of an earlier period to the one on the screen. */
@Component({
  selector: 'vaq-copy-from-form',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [title]="'vaq.ta.domain.timesheet.action.copyFrom' | translate"
      [employeeId]="employeeId()"
      [submission]="submission"
      [submitLabel]="'vaq.ta.controls.form.action.copy' | translate">
      <form [formGroup]="form" (ngSubmit)="copy()">
        <pla-form-item>
          <pla-select
            formControlName="fromDate"
            required
            [label]="'vaq.ta.domain.payPeriod.entity' | translate"
            [config]="periods" />
          <p>{{ 'vaq.ta.page.employee.timesheet.copyFrom.hint' | translate }}</p>
        </pla-form-item>
      </form>
    </pla-form>
  `,
})
export class VaqCopyFromFormComponent extends TimesheetForm {
  private readonly ranges = inject(DateRangePipe);
  /**
   * The store is read once, when the form is created, so periods that arrive later don't show up
   * here. Without a timesheet or a list this is empty: the select then has no options, `fromDate`
   * starts as '' and fails `required`, and `copy` sends nothing.
   */
  private readonly earlier = inject(Store).selectSignal(selectTimesheet)()?.earlierPeriods ?? [];

  /**
   * A period is identified by its start date; the formatted range is just its label.
   */
  protected readonly periods = singleChoice(
    this.earlier.map(period => ({ value: period.startDate, label: { value: this.ranges.transform(period) ?? '' } })),
  );
  /**
   * Reads `earlier`, so it must stay below that field. The first period in the list is
   * preselected.
   */
  protected readonly form = new FormGroup({
    fromDate: new FormControl(this.earlier.at(0)?.startDate ?? '', {
      nonNullable: true,
      validators: Validators.required,
    }),
  });

  /**
   * The form value is spread into the action, so the control name `fromDate` is also the name of
   * the action's property. Renaming the control changes the request.
   */
  protected copy(): void {
    if (this.form.valid)
      void this.submission.send(
        vaqApiCopyTimesheet({ timesheet: this.timesheet, ...this.form.getRawValue() }),
        vaqApiCopyTimesheetSuccess,
        vaqApiCopyTimesheetFailure,
      );
  }
}

/** Returns a timesheet to the employee, with the reason. */
@Component({
  selector: 'vaq-reject-form',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [title]="'vaq.ta.page.manager.timesheet.reject.title' | translate"
      [employeeId]="employeeId()"
      [submission]="submission"
      [submitLabel]="'vaq.ta.domain.timesheet.action.reject' | translate">
      <form [formGroup]="form" (ngSubmit)="reject()">
        <pla-form-item>
          <zuv-label>{{ 'vaq.ta.page.manager.timesheet.reject.reason' | translate }}</zuv-label>
          <zuv-textarea formControlName="reason" required />
        </pla-form-item>
      </form>
    </pla-form>
  `,
})
export class VaqRejectFormComponent extends TimesheetForm {
  protected readonly form = new FormGroup({ reason: textControl(VAQ_NOTE_LENGTH) });

  /**
   * The reason is trimmed in the request alone; the text area keeps what was typed.
   */
  protected reject(): void {
    if (this.form.valid)
      void this.submission.send(
        vaqApiRejectTimesheet({ timesheet: this.timesheet, reason: this.form.getRawValue().reason.trim() }),
        vaqApiRejectTimesheetSuccess,
        vaqApiRejectTimesheetFailure,
      );
  }
}
