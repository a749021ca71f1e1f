import { Component, Input, inject, type OnInit } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { TranslatePipe } from '@frame/language';
import {
  PtaDateHelperApi,
  ptaFieldElement,
  SavePtaDetail,
  type PtaDetail,
  type PtaDetailType,
  type PtaElapsedTime,
} from '@tovira/time/pta';
import { PlaForms, wallTimeOf } from '@tovira/ui';
import moment, { type Moment } from 'moment';
import { primaryElapsedTimeOf } from '../day-changes.service';
import { PtaEntryForm, codeControls, codeNamesOf, codeValuesOf, totalMinutes, type CodeRow } from './entry-form';
import { PtaCodeFieldsComponent, PtaDurationFieldsComponent } from './pta-entry-fields';

const WALL_TIME = 'YYYY-MM-DDTHH:mm:ss';

const DETAIL_TITLES: Record<PtaDetailType, { add: string; edit: string }> = {
  Premiums: { add: 'pta.mob_add_premiums', edit: 'pta.mob_edit_premiums' },
  WorkDetails: { add: 'pta.mob_add_work_details', edit: 'pta.mob_edit_work_details' },
  ElapsedDetails: { add: 'pta.mob_add_elapsed_times', edit: 'pta.mob_edit_elapsed_times' },
};

const minuteOfDay = (time: Moment) => time.hours() * 60 + time.minutes();

/** The instant at which this device shows a time: only instants tell how long a night is in which the clocks change. */
const instantOf = (time: Moment) => moment(time.format(WALL_TIME));
const minutesBetween = (start: Moment, end: Moment) => instantOf(end).diff(instantOf(start), 'minutes');
/** The time that this device shows so many minutes later. */
const later = (time: Moment, minutes: number) => moment.utc(instantOf(time).add(minutes, 'minutes').format(WALL_TIME));

/** Adds or changes a work detail, a premium or an elapsed time, depending on `mode`. */
@Component({
  selector: 'pta-timesheet-detail-form',
  imports: [PlaForms, PtaCodeFieldsComponent, PtaDurationFieldsComponent, TranslatePipe],
  template: `
    <pla-form
      [title]="title | translate"
      [subtitle]="[employeeName(), titleDay]"
      [submission]="submission"
      [submitLabel]="'pta.mob_save' | translate">
      <form [formGroup]="form" (ngSubmit)="save()">
        <pla-form-row>
          @for (picker of pickers; track picker.name) {
            @if (shows(picker.name)) {
              <pla-form-col>
                <pla-form-item>
                  <pla-datetime-picker
                    [formControlName]="picker.name"
                    [required]="isTimed"
                    [label]="picker.label | translate"
                    [displayFormat]="timeFormat()"
                    [displayTimezone]="timezone" />
                  @if (picker.name === 'startTime' && nextDay) {
                    <p>{{ nextDay }}</p>
                  }
                </pla-form-item>
              </pla-form-col>
            }
          }
        </pla-form-row>
        @if (shows('hours')) {
          <pta-duration-fields label="pellora.Hours" [hours]="form.controls.hours" [minutes]="form.controls.minutes" />
        }
        @if (shows('rate') && (form.controls.rate.enabled || form.controls.rate.value !== null)) {
          <pla-form-item>
            <pla-decimal-input
              formControlName="rate"
              digitsInfo="1.2-2"
              [minValue]="0"
              [label]="'pta.form.mob_timesheet.field_timesheet_details_workdetails_rate' | translate" />
          </pla-form-item>
        }
        <pta-code-fields [rows]="codeRows" />
      </form>
    </pla-form>
  `,
})
export class PtaTimesheetDetailFormPage extends PtaEntryForm implements OnInit {
  private readonly dateHelper = inject(PtaDateHelperApi);

  @Input() mode: PtaDetailType = 'WorkDetails';
  /** For an elapsed time, `id` is its `ovrId`. */
  @Input() detail?: PtaDetail;

  readonly form = new FormGroup({
    startTime: new FormControl<string | null>(null),
    endTime: new FormControl<string | null>(null),
    hours: new FormControl<number | null>(null),
    minutes: new FormControl<number | null>(null),
    rate: new FormControl<number | null>(null),
    ...codeControls(),
  });
  protected readonly pickers = [
    { name: 'startTime', label: 'pta.form.mob_timesheet.field_timesheet_details_workdetails_starttime' },
    { name: 'endTime', label: 'pta.form.mob_timesheet.field_timesheet_details_workdetails_endtime' },
  ] as const;
  protected codeRows: CodeRow[] = [];
  /** The minutes between the stored times that don't count, because the server subtracts unpaid breaks. */
  private storedBreak = 0;
  /** The same for the entered times: 0 while they are too close for the break. */
  private unpaid = 0;
  /** The same object at each try (`changeRecord`). */
  private shownElapsedTime?: PtaElapsedTime;

  protected get title(): string {
    return DETAIL_TITLES[this.mode][this.detail ? 'edit' : 'add'];
  }

  /** Stored times are in UTC, new ones in the device's time zone. */
  protected get timezone(): string | null {
    return this.detail ? 'utc' : null;
  }

  /** An absence for the rest of a shift has no times. */
  protected get isTimed(): boolean {
    return this.mode === 'WorkDetails' && (!this.detail || !!this.detail.startTime);
  }

  /** The date of a start after midnight, because the title names the work day. */
  protected get nextDay(): string | null {
    const day = this.dated(this.read(this.form.controls.startTime))?.format('YYYY-MM-DD');
    return day && day !== this.workDay ? this.dayText(day) : null;
  }

  ngOnInit(): void {
    const { startTime, endTime, hours, minutes, rate } = this.form.controls;
    this.fill();
    for (const [name, controls] of Object.entries({
      startTime: [startTime],
      endTime: [endTime],
      hours: [hours, minutes],
      rate: [rate],
    })) {
      this.guard(ptaFieldElement(this.mode, name), ...controls);
    }
    this.codeRows = this.codeRowsOf(this.mode, this.form.controls);
    // Not required if the fields are hidden, because nobody could fix the error. In work details, the times set the
    // duration. A premium may be a flat amount.
    const hasDuration = !this.detail || this.detail.minutes > 0;
    if (hasDuration && (this.mode === 'WorkDetails' || this.shows('hours'))) this.requireDuration(hours, minutes);
    this.onChange(hours, () => this.followDuration());
    if (this.mode !== 'WorkDetails') return;
    this.onChange(minutes, () => this.followDuration());
    this.onChange(startTime, () => this.followSpan());
    this.onChange(endTime, () => this.followSpan());
  }

  save(): void {
    if (this.form.invalid) return;
    const { controls } = this.form;
    const [id, minutes, codes] = [
      this.detail?.id ?? null,
      totalMinutes(controls.hours, controls.minutes),
      codeNamesOf(controls),
    ];
    if (this.mode === 'ElapsedDetails') {
      this.shownElapsedTime ??= this.detail && { ...this.detail, ovrId: id, ovrDate: this.workSummary.workDate };
      const primary = this.detail ? null : primaryElapsedTimeOf(this.workSummary);
      return this.saveElapsedTime({ ovrId: id, minutes, ...codes }, this.shownElapsedTime, primary);
    }
    const start = this.dated(this.read(controls.startTime));
    const picked = this.read(controls.endTime);
    const end = this.mode === 'WorkDetails' ? start && later(start, minutes + this.unpaid) : this.endAt(picked, start);
    const times = this.isSpanUntouched(minutes)
      ? { startTime: this.detail!.startTime ?? null, endTime: this.detail!.endTime ?? null }
      : { startTime: start?.toISOString() ?? null, endTime: end?.toISOString() ?? null };
    const detail = {
      workSummaryId: this.workSummary.id,
      entryType: this.mode,
      id,
      ...times,
      minutes,
      rate: this.isRateOfOtherJob() ? null : controls.rate.value,
      ...codes,
    };
    this.send(SavePtaDetail({ ...this.changedDay, detail, shown: this.detail }), detail);
  }

  protected shows(field: string): boolean {
    return this.rights.maySee(ptaFieldElement(this.mode, field));
  }

  /** New work begins when the day's last work ended. */
  private fill(): void {
    if (this.detail) {
      const { startTime, endTime, minutes, rate } = this.detail;
      this.form.patchValue({
        ...codeValuesOf(this.detail),
        startTime,
        endTime,
        rate,
        hours: Math.floor(minutes / 60),
        minutes: minutes % 60,
      });
      if (startTime && endTime)
        this.storedBreak = Math.max(0, minutesBetween(moment.utc(startTime), moment.utc(endTime)) - minutes);
      this.unpaid = this.storedBreak;
    } else if (this.mode === 'WorkDetails') {
      const lastEnd = this.workSummary.workDetails?.filter(({ endTime }) => endTime).at(-1)?.endTime;
      if (lastEnd) this.form.controls.startTime.setValue(this.dateHelper.toLocalZoneFromUtc(lastEnd).toISOString());
    }
  }

  private isSpanUntouched(minutes: number): boolean {
    const { startTime, endTime } = this.form.controls;
    return (
      !!this.detail &&
      this.detail.minutes === minutes &&
      (this.detail.startTime ?? null) === startTime.value &&
      (this.detail.endTime ?? null) === endTime.value
    );
  }

  /** The server has filled in the rate, and does so again for another job. */
  private isRateOfOtherJob(): boolean {
    const { job, rate } = this.form.controls;
    if (!this.detail || this.mode !== 'WorkDetails') return false;
    return job.value !== (this.detail.job?.name ?? null) && rate.value === (this.detail.rate ?? null);
  }

  /** The time that a picker shows, as UTC. */
  private read({ value }: FormControl<string | null>): Moment | null {
    const wallTime = wallTimeOf(value, this.timezone);
    return wallTime ? moment.utc(wallTime) : null;
  }

  /** A start on its day: pickers only choose a time. An unchanged one keeps its seconds. */
  private dated(time: Moment | null): Moment | null {
    if (!time) return null;
    const start = `${this.dateOf(time.format('HH:mm'), this.detail)}T${time.format('HH:mm')}`;
    return moment.utc(this.knownTimes(this.detail).find(one => one.startsWith(start)) ?? start);
  }

  /** An end before the start is on the next day. */
  private endAt(time: Moment | null, start: Moment | null): Moment | null {
    if (!time || !start) return this.dated(time);
    const end = start.clone().startOf('day').add(minuteOfDay(time), 'minutes');
    return end.isBefore(start, 'minute') ? end.add(1, 'day') : end;
  }

  // The two handlers trigger each other. That ends because each only writes values that differ, and one write emits no
  // event.
  private followDuration(): void {
    const { startTime, endTime, hours, minutes } = this.form.controls;
    if (hours.value === null) return;
    if (minutes.value === null) return minutes.setValue(0);
    const [start, end] = [this.read(startTime), this.read(endTime)];
    const startOnDay = this.dated(start);
    if (this.mode !== 'WorkDetails' || !start || !startOnDay) return;
    const candidate = start.add(later(startOnDay, totalMinutes(hours, minutes) + this.unpaid).diff(startOnDay));
    if (end && minuteOfDay(end) === minuteOfDay(candidate)) return;
    endTime.setValue((this.detail ? candidate : this.dateHelper.toLocalZoneFromUtc(candidate)).toISOString());
  }

  private followSpan(): void {
    const { startTime, endTime, hours, minutes } = this.form.controls;
    const [start, picked] = [this.dated(this.read(startTime)), this.read(endTime)];
    if (!start || !picked) return;
    // In the night in which the clocks go back, two durations lead to the same time: keep the one that was entered.
    const entered = later(start, totalMinutes(hours, minutes) + this.unpaid);
    if (hours.value !== null && minutes.value !== null && minuteOfDay(entered) === minuteOfDay(picked)) return;
    const span = minutesBetween(start, this.endAt(picked, start)!);
    this.unpaid = span > this.storedBreak ? this.storedBreak : 0;
    const [paidHours, paidMinutes] = [Math.floor((span - this.unpaid) / 60), (span - this.unpaid) % 60];
    if (minutes.value !== paidMinutes) {
      hours.setValue(paidHours, { emitEvent: false });
      minutes.setValue(paidMinutes);
    }
    if (hours.value !== paidHours) hours.setValue(paidHours);
  }
}
