/*
 * Collects a time code, an optional pair of times and a comment, and sends them as one partial
 * absence. The pickers contribute only their time of day: the start takes its date from a control,
 * and the end's date is worked out from that date and both times. A change of either time runs
 * through one method, which ties the two together and checks the end again, so that saving can
 * rely on the form's validity. Initialization has to come before the first edit, because it sets
 * the date and registers the end check and both listeners.
 */
import { Component, Input, type OnInit } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { TranslatePipe } from '@frame/language';
import { COMMENT_MAX_LENGTH, SetPtaPartialAbsent, type PtaLookupEntryType } from '@tovira/time/pta';
import { PlaForms, wallTimeOf } from '@tovira/ui';
import { DatedTimeComponent, endDateOf } from '../../dated-time.component';
import { PtaEntryForm } from './entry-form';

/** "HH:mm" on the device. */
const timeOfDay = ({ value }: FormControl<string | null>) => wallTimeOf(value)?.slice(11);

/** Books an absence for a part of a work day. Unlike in the other forms, the times are real instants. */
@Component({
  selector: 'pta-lta-detail-form',
  imports: [DatedTimeComponent, PlaForms, TranslatePipe],
  template: `
    <pla-form
      [title]="'pta.timesheets.add_lta' | translate"
      [subtitle]="[employeeName(), dayText(workDay)]"
      [submission]="submission"
      [submitLabel]="'pta.mob_save' | translate">
      <form [formGroup]="form" (ngSubmit)="save()">
        <pla-form-item required>
          <pla-select
            formControlName="timeCode"
            [label]="'pta.form.mob_timesheet.field_timesheet_details_workdetails_timecode' | translate"
            [getConfigFn]="clickedLta" />
        </pla-form-item>
        <pla-dated-time [date]="form.controls.startDate" [day]="workDay">
          <pla-form-item>
            <pla-datetime-picker
              formControlName="startTime"
              [label]="'pta.form.mob_timesheet.field_timesheet_details_workdetails_starttime' | translate"
              [displayFormat]="timeFormat()" />
          </pla-form-item>
        </pla-dated-time>
        <pla-form-row>
          <pla-form-col>
            <pla-form-item [messages]="{ startEqualsEnd: 'pta.timesheets.start_equals_end' | translate }">
              <pla-datetime-picker
                formControlName="endTime"
                [label]="'pta.form.mob_timesheet.field_timesheet_details_workdetails_endtime' | translate"
                [displayFormat]="timeFormat()" />
              @if (endDate !== form.value.startDate) {
                <p>{{ dayText(endDate) }}</p>
              }
            </pla-form-item>
          </pla-form-col>
          <pla-form-col>
            <p class="pla-note">{{ 'pta.timesheets.lta_without_times' | translate }}</p>
          </pla-form-col>
        </pla-form-row>
        <pla-form-item>
          <zuv-label>{{ 'pta.mob_comment' | translate }}</zuv-label>
          <zuv-textarea formControlName="comments" [maxlength]="maxLength" />
          <p>{{ form.controls.comments.value?.length ?? 0 }} / {{ maxLength }}</p>
        </pla-form-item>
      </form>
    </pla-form>
  `,
  styles: '.pla-note { margin: 0; }',
})
export class PtaLtaDetailFormComponent extends PtaEntryForm implements OnInit {
  /** The section from which the form was opened. The time codes are always those for absences. */
  @Input() mode?: PtaLookupEntryType;

  readonly form = new FormGroup({
    timeCode: new FormControl<string | null>(null, Validators.required),
    startTime: new FormControl<string | null>(null),
    startDate: new FormControl('', { nonNullable: true }),
    endTime: new FormControl<string | null>(null),
    comments: new FormControl('', Validators.maxLength(COMMENT_MAX_LENGTH)),
  });
  protected readonly maxLength = COMMENT_MAX_LENGTH;
  /**
   * Stays true after the first one-sided change, so later edits no longer clear a time.
   */
  private timeChanged = false;

  /**
   * An arrow function, because the template passes it on as a value and it still needs `this`.
   */
  protected readonly clickedLta = () =>
    this.chooser({
      entryType: 'AbsentLta',
      entryField: 'TimeCode',
      workSummary: this.workSummary,
      onChoice: code => this.form.controls.timeCode.setValue(code),
    });

  ngOnInit(): void {
    const { startTime, startDate, endTime } = this.form.controls;
    startDate.setValue(this.workDay);
    endTime.addValidators(() => (this.hasStartEqualEndError() ? { startEqualsEnd: true } : null));
    this.onChange(startTime, () => this.requireOther(startTime, endTime));
    this.onChange(endTime, () => this.requireOther(endTime, startTime));
  }

  save(): void {
    const { timeCode, startTime, startDate, endTime, comments } = this.form.controls;
    // Also guarantees the time code that is asserted as non-null below.
    if (this.form.invalid) return;
    const [start, end] = [timeOfDay(startTime), timeOfDay(endTime)];
    // A date and time without an offset is read in the device's zone, so 08:30 becomes the instant
    // of 08:30 there, in milliseconds. A missing time is sent as null.
    const partialAbsentDto = {
      workSummaryId: this.workSummary.id,
      timecodeName: timeCode.value!,
      startTime: start ? +new Date(`${startDate.value}T${start}`) : null,
      endTime: end ? +new Date(`${this.endDate}T${end}`) : null,
      comments: comments.value,
    };
    // The second argument carries the start as shown, marked as UTC: 08:30 stays 08:30Z in any
    // zone, unlike the instant in the DTO.
    this.send(SetPtaPartialAbsent({ ...this.changedDay, partialAbsentDto }), {
      startTime: start && `${startDate.value}T${start}Z`,
    });
  }

  protected get endDate(): string {
    const { startTime, startDate, endTime } = this.form.controls;
    return endDateOf(startDate.value, timeOfDay(startTime), timeOfDay(endTime));
  }

  /**
   * Compares times of day without their dates, so 08:00 to 08:00 is an error even if a full day is
   * meant. Without the test for a start, two empty times would count as equal.
   */
  private hasStartEqualEndError(): boolean {
    const { startTime, endTime } = this.form.controls;
    return !!startTime.value && timeOfDay(startTime) === timeOfDay(endTime);
  }

  /** Both times or none: the first change of one clears the other and makes it required. */
  private requireOther(changed: FormControl<string | null>, other: FormControl<string | null>): void {
    // If the user picks 08:00 as the start first, the end is emptied and required. Picking 10:00
    // as the end then clears nothing.
    if (!this.timeChanged && changed.dirty && !other.dirty) {
      this.timeChanged = true;
      other.addValidators(Validators.required);
      // Comes after the new validator, because adding one doesn't run it, while the reset does.
      other.reset();
    }
    // Angular doesn't check the end again when only the start changes. No event is emitted, since
    // a change of the end leads back here.
    this.form.controls.endTime.updateValueAndValidity({ emitEvent: false });
  }
}
