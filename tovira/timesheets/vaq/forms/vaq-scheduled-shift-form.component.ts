/*
 * Replaces the scheduled shift of the day on screen with one of the listed shifts or with times
 * entered by hand. The selected shift and the two time pickers meet in `times`, from which both
 * the suggested date and `save` take their start and end. The constructor requests the shifts, and
 * the options fill up through signals once the store has them. On saving, date, start and end
 * become one range in the day's time zone.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { TranslationService } from '@frame/language';
import {
  vaqApiLoadShifts,
  vaqApiSetScheduledShift,
  vaqApiSetScheduledShiftFailure,
  vaqApiSetScheduledShiftSuccess,
} from '@tovira/time/vaq';
import { PlaForms, PlaSharedModule, dayAfter, following } from '@tovira/ui';
import { DatedTimeComponent, correctedDateOf } from '../../dated-time.component';
import { VaqEntryTextsService } from '../core/vaq-entry-texts.service';
import { selectCurrentDay, selectShifts } from '../core/vaq-timesheet.selectors';
import { instantOn, rangeOn, timeOfDay, toPickerValue } from '../core/zoned-times';
import { singleChoice } from './single-choice';
import { TimesheetForm } from './timesheet-form';

/**
 * Option value for times entered by hand. It must not equal the id of a shift, because
 * `selectedShift` relies on finding nothing for it.
 */
const CUSTOM = 'custom';

/** Lets a manager set the shift for the day on the screen: one of the company's shifts, or other times. */
@Component({
  selector: 'vaq-scheduled-shift-form',
  imports: [DatedTimeComponent, PlaForms, PlaSharedModule],
  template: `
    @let dateDisplay = day.date | plaDate: 'materialDate';
    <pla-form
      [title]="'vaq.ta.page.employee.timesheet.day.scheduledShift.update' | translate"
      [employeeId]="employeeId()"
      [subtitle]="dateDisplay"
      [submission]="submission"
      [submitLabel]="'vaq.ta.controls.form.action.save' | translate">
      <pla-detail [label]="'vaq.ta.page.employee.timesheet.day.scheduledShiftTitle' | translate: { dateDisplay }">{{
        current
      }}</pla-detail>
      <form [formGroup]="form" (ngSubmit)="save()">
        <pla-dated-time [date]="form.controls.date" [day]="day.date">
          <pla-form-item>
            <pla-select
              formControlName="shift"
              [label]="'vaq.ta.domain.employee.job.shift' | translate"
              [config]="shiftOptions()" />
          </pla-form-item>
        </pla-dated-time>
        @for (end of ends; track end.control) {
          @let fixed = selectedShift()?.[end.field];
          @if (isDefaultShift(fixed)) {
            <pla-detail [label]="end.label | translate">{{ obtainShiftTime(fixed) }}</pla-detail>
          } @else {
            <pla-form-item>
              <pla-datetime-picker
                presentation="time"
                required
                [formControlName]="end.control"
                [label]="end.label | translate"
                [displayTimezone]="day.timeZone" />
            </pla-form-item>
          }
        }
      </form>
    </pla-form>
  `,
  styles: 'pla-detail { padding: 0 0 var(--pla-gap); }',
})
export class VaqScheduledShiftFormComponent extends TimesheetForm {
  private readonly texts = inject(VaqEntryTextsService);
  private readonly translation = inject(TranslationService);
  /**
   * Kept as a signal, unlike `day`, because the shifts are requested by the constructor and may
   * arrive while the form is open.
   */
  private readonly shifts = this.store.selectSignal(selectShifts);
  /**
   * Must stay above `part`, `form` and `current`: their initialisers read it, directly or through
   * `timeControl`.
   */
  protected readonly day = this.store.selectSignal(selectCurrentDay)()!;
  private readonly part = this.day.parts.at(0);

  /**
   * Opens on the custom option with the present schedule in the pickers, so small changes start
   * from the existing times.
   */
  readonly form = new FormGroup({
    shift: new FormControl(CUSTOM, { nonNullable: true }),
    date: new FormControl('', { nonNullable: true, validators: Validators.required }),
    customStartTime: this.timeControl(this.part?.scheduleStartTime),
    customEndTime: this.timeControl(this.part?.scheduleEndTime),
  });

  /**
   * Ties each picker to the shift field that can replace it. The start must come first, since
   * `times` keeps this order and its callers destructure it as start and end.
   */
  protected readonly ends = [
    { control: 'customStartTime', field: 'startTime', label: 'vaq.ta.domain.shift.startTime' },
    { control: 'customEndTime', field: 'endTime', label: 'vaq.ta.domain.shift.endTime' },
  ] as const;
  protected readonly current =
    this.part?.scheduleStartTime && this.part.scheduleEndTime
      ? this.texts.timesOnDay(this.part.scheduleStartTime, this.part.scheduleEndTime)
      : this.translation.instant('vaq.ta.page.employee.timesheet.day.scheduledShift.none');
  /**
   * Undefined until the first change, which has the same effect as the custom option: no shift is
   * found and the pickers are shown.
   */
  private readonly chosenId = toSignal(this.form.controls.shift.valueChanges);
  protected readonly selectedShift = computed(() => this.shifts()?.find(({ id }) => id === this.chosenId()));
  protected readonly shiftOptions = computed(() =>
    singleChoice([
      { value: CUSTOM, label: { translationKey: 'vaq.ta.page.employee.timesheet.day.scheduledShift.custom' } },
      ...(this.shifts() ?? []).map(({ id, description }) => ({ value: id, label: { value: description } })),
    ]),
  );

  /** The start and the end, as "HH:mm". */
  private get times(): string[] {
    // A shift that lacks one of its times falls back to the picker for that end. The template
    // follows the same rule through `isDefaultShift`, so what is shown is what gets saved.
    return this.ends.map(
      ({ control, field }) => this.selectedShift()?.[field] || timeOfDay(this.form.controls[control].value),
    );
  }

  constructor() {
    super();
    this.store.dispatch(vaqApiLoadShifts());
    const { date, customStartTime } = this.form.controls;
    // `stored` is the scheduled start at opening, cut to the minute, or '' without a schedule. It
    // stays fixed while the pickers change.
    const [day, stored] = [this.day.date, customStartTime.value.slice(0, 16)];
    following(date, () => {
      const [start, end] = this.times;
      // With another start, only a shift over midnight that replaces one of the evening before may begin then, too.
      const isOverMidnight = '00:00' < end && end < start;
      // Times are compared as text, which works for zero-padded "HH:mm". 22:00 to 06:00 runs over
      // midnight, as '00:00' < '06:00' < '22:00'; 16:00 to 00:00 doesn't, because an end at
      // exactly midnight fails the first comparison.
      const isOfEvening = isOverMidnight && stored.startsWith(dayAfter(day, -1));
      // `endsWith` tells whether the start is still the stored time of day. The check on `start`
      // is needed because every string ends with ''. In the remaining cases the date is simply the
      // day on screen.
      return isOfEvening || (start && stored.endsWith(start)) ? correctedDateOf(day, stored, start) : day;
    });
  }

  /**
   * Checks the resulting times instead of the form's validity. When a shift supplies both times on
   * a day without a schedule, the hidden pickers are still empty and required, so the form is
   * invalid although there is enough to save.
   */
  save(): void {
    const [start, end] = this.times;
    const { date: startDate } = this.form.getRawValue();
    if (!startDate || !start || !end) return;
    const shift = rangeOn(startDate, start, end, this.day.timeZone);
    void this.submission.send(
      vaqApiSetScheduledShift({ timesheet: this.timesheet, shift, shown: this.day }),
      vaqApiSetScheduledShiftSuccess,
      vaqApiSetScheduledShiftFailure,
    );
  }

  /**
   * Written as a type guard so that the template may pass the time on as a string. Null and ''
   * both lead to a picker.
   */
  protected isDefaultShift(time?: string | null): time is string {
    return !!time;
  }

  /**
   * The shift has a bare time of day, while `texts.time` takes an instant, so the time is first
   * placed on the day on screen.
   */
  protected obtainShiftTime(time: string): string {
    return this.texts.time(instantOn(this.day.date, time, this.day.timeZone), this.day.timeZone);
  }

  /**
   * Without an instant the control holds '' instead of null, so `slice` and `timeOfDay` can be
   * called on its value directly.
   */
  private timeControl(instant?: string) {
    return new FormControl(instant ? toPickerValue(instant, this.day.timeZone) : '', {
      nonNullable: true,
      validators: Validators.required,
    });
  }
}

/** Another name of the modal. @public */
export { VaqScheduledShiftFormComponent as VaqScheduleShiftModal };
