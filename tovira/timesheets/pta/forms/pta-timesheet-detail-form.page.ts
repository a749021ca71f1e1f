import { Component, Input, inject, type OnInit } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { TranslatePipe } from '@frame/language';
import {
  PtaDateHelperApi,
  ptaFieldElement,
  SavePtaDetail,
  type PtaDetail,
  type PtaDetailType,
  type PtaElapsedTime,
} from '@tovira/time/pta';
import { PlaForms, following, wallTimeOf } from '@tovira/ui';
import moment, { type Moment } from 'moment';
import { DatedTimeComponent, correctedDateOf, endDateOf, nextDateOf } from '../../dated-time.component';
import { primaryElapsedTimeOf } from '../day-changes.service';
import { PtaEntryForm, codeControls, codeNamesOf, totalMinutes, type CodeRow } from './entry-form';
import { PtaCodeFieldsComponent, PtaDurationFieldsComponent } from './pta-entry-fields';

const WALL_TIME = 'YYYY-MM-DDTHH:mm:ss';

const DETAIL_TITLES: Record<PtaDetailType, { add: string; edit: string }> = {
  Premiums: { add: 'pta.mob_add_premiums', edit: 'pta.mob_edit_premiums' },
  WorkDetails: { add: 'pta.mob_add_work_details', edit: 'pta.mob_edit_work_details' },
  ElapsedDetails: { add: 'pta.mob_add_elapsed_times', edit: 'pta.mob_edit_elapsed_times' },
};

const isSameTime = (one: Moment, other: Moment | null) => one.format('HH:mm') === other?.format('HH:mm');

/** The instant at which this device shows a time: only instants tell how long a night is in which the clocks change. */
const instantOf = (time: Moment) => moment(time.format(WALL_TIME));
const minutesBetween = (start: Moment, end: Moment) => instantOf(end).diff(instantOf(start), 'minutes');
/** The time that this device shows so many minutes later. */
const later = (time: Moment, minutes: number) => moment.utc(instantOf(time).add(minutes, 'minutes').format(WALL_TIME));

/** Adds or changes a work detail, a premium or an elapsed time, depending on `mode`. */
@Component({
  selector: 'pta-timesheet-detail-form',
  imports: [DatedTimeComponent, PlaForms, PtaCodeFieldsComponent, PtaDurationFieldsComponent, TranslatePipe],
  template: `
    <pla-form
      [title]="title | translate"
      [subtitle]="[employeeName(), dayText(workDay)]"
      [submission]="submission"
      [submitLabel]="'pta.mob_save' | translate">
      <form [formGroup]="form" (ngSubmit)="save()">
        @if (shows('startTime')) {
          <pla-dated-time [date]="form.controls.startDate" [day]="workDay">
            <pla-form-item>
              <pla-datetime-picker
                formControlName="startTime"
                [required]="isTimed"
                [label]="'pta.form.mob_timesheet.field_timesheet_details_workdetails_starttime' | translate"
                [displayFormat]="timeFormat()"
                [displayTimezone]="timezone" />
            </pla-form-item>
          </pla-dated-time>
        }
        <pla-form-row>
          @if (shows('endTime')) {
            <pla-form-col>
              <pla-form-item>
                <pla-datetime-picker
                  formControlName="endTime"
                  [required]="isTimed"
                  [label]="'pta.form.mob_timesheet.field_timesheet_details_workdetails_endtime' | translate"
                  [displayFormat]="timeFormat()"
                  [displayTimezone]="timezone" />
                @if (form.controls.startDate.value && endDate !== form.controls.startDate.value) {
                  <p>{{ dayText(endDate) }}</p>
                }
              </pla-form-item>
            </pla-form-col>
          }
          @if (shows('hours')) {
            <pla-form-col>
              <pta-duration-fields
                label="pellora.Hours"
                [hours]="form.controls.hours"
                [minutes]="form.controls.minutes" />
            </pla-form-col>
          }
        </pla-form-row>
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
    startDate: new FormControl('', { nonNullable: true, validators: Validators.required }),
    endTime: new FormControl<string | null>(null),
    hours: new FormControl<number | null>(null),
    minutes: new FormControl<number | null>(null),
    rate: new FormControl<number | null>(null),
    ...codeControls(),
  });
  private stored?: ReturnType<typeof this.form.getRawValue>;
  protected codeRows: CodeRow[] = [];
  /** The minutes between the stored times that don't count, because the server subtracts unpaid breaks. */
  private storedBreak = 0;
  /** The same for the entered times: 0 while they are too close for the break. */
  private unpaid = 0;
  /** The user has entered the duration last, and not the end. */
  private endFollows = false;
  /** The start with which the form opened, with its seconds, which the field doesn't show. */
  private shownStart?: string | null;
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

  protected get endDate(): string {
    return this.end?.format('YYYY-MM-DD') ?? this.form.controls.startDate.value;
  }

  ngOnInit(): void {
    const { startTime, startDate, endTime, hours, minutes, rate } = this.form.controls;
    this.fill();
    this.guard(ptaFieldElement(this.mode, 'startTime'), startTime, startDate);
    this.guard(ptaFieldElement(this.mode, 'endTime'), endTime);
    this.guard(ptaFieldElement(this.mode, 'hours'), hours, minutes);
    this.guard(ptaFieldElement(this.mode, 'rate'), rate);
    this.codeRows = this.codeRowsOf(this.mode, this.form.controls, this.detail);
    // Not required if the fields are hidden, because nobody could fix the error. In work details, the times set the
    // duration. A premium may be a flat amount.
    const hasDuration = !this.detail || this.detail.minutes > 0;
    if (hasDuration && (this.mode === 'WorkDetails' || this.shows('hours'))) this.requireDuration(hours, minutes);
    this.onChange(hours, () => {
      if (hours.value !== null && minutes.value === null) minutes.setValue(0);
    });
    if (this.mode !== 'WorkDetails') return;
    for (const control of [hours, minutes]) this.onChange(control, () => this.followDuration());
    this.onChange(endTime, () => this.followEnd());
    for (const control of [startTime, startDate])
      this.onChange(control, () => (this.endFollows ? this.followDuration() : this.followEnd()));
  }

  save(): void {
    if (this.form.invalid) return;
    const { controls } = this.form;
    const id = this.detail?.id ?? null;
    const minutes = totalMinutes(controls.hours, controls.minutes);
    const codes = codeNamesOf(controls);
    if (this.mode === 'ElapsedDetails') {
      this.shownElapsedTime ??= this.detail && { ...this.detail, ovrId: id, ovrDate: this.workSummary.workDate };
      const primary = this.detail ? null : primaryElapsedTimeOf(this.workSummary);
      return this.saveElapsedTime({ ovrId: id, minutes, ...codes }, this.shownElapsedTime, primary);
    }
    const times = this.isSpanUntouched()
      ? { startTime: this.detail!.startTime ?? null, endTime: this.detail!.endTime ?? null }
      : { startTime: this.startTime, endTime: this.end?.toISOString() ?? null };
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

  /** New work begins when the day's last work ended, which may be after midnight. */
  private fill(): void {
    const { detail, workDay } = this;
    const { startTime, startDate } = this.form.controls;
    const { workDetails = [] } = this.mode === 'WorkDetails' && !detail ? this.workSummary : {};
    const lastEnd = workDetails?.filter(({ endTime }) => endTime).at(-1)?.endTime;
    this.shownStart = detail ? detail.startTime : lastEnd;
    if (detail) this.fillStored(detail);
    else if (lastEnd) startTime.setValue(this.dateHelper.toLocalZoneFromUtc(lastEnd).toISOString());
    const old = (detail?.startTime ?? detail?.endTime)?.slice(0, 16);
    const time = () => wallTimeOf(startTime.value, this.timezone)?.slice(11) ?? '';
    following(startDate, () => (old ? correctedDateOf(workDay, old, time()) : nextDateOf(workDay, lastEnd, time())));
    if (detail) this.stored = this.form.getRawValue();
  }

  private fillStored({ startTime, endTime, minutes, rate }: PtaDetail): void {
    this.form.patchValue({ startTime, endTime, rate, hours: Math.floor(minutes / 60), minutes: minutes % 60 });
    if (startTime && endTime)
      this.storedBreak = Math.max(0, minutesBetween(moment.utc(startTime), moment.utc(endTime)) - minutes);
    this.unpaid = this.storedBreak;
  }

  private isSpanUntouched(): boolean {
    const entered = this.form.getRawValue();
    const names = ['startTime', 'startDate', 'endTime', 'hours', 'minutes'] as const;
    return names.every(name => entered[name] === this.stored?.[name]);
  }

  /** The server has filled in the rate, and does so again for another job. */
  private isRateOfOtherJob(): boolean {
    const { job, rate } = this.form.controls;
    if (!this.detail || this.mode !== 'WorkDetails') return false;
    return job.value !== (this.detail.job?.name ?? null) && rate.value === (this.detail.rate ?? null);
  }

  /** The times that the pickers show, on their dates. They give the duration also while the form asks for the date. */
  private get picked(): { start: Moment | null; end: Moment | null } {
    const { startTime, startDate, endTime } = this.form.controls;
    const [start, end] = [startTime, endTime].map(({ value }) => wallTimeOf(value, this.timezone)?.slice(11));
    const date = startDate.value || this.workDay;
    const at = (day: string, time?: string) => (time ? moment.utc(`${day}T${time}`) : null);
    return { start: at(date, start), end: at(endDateOf(date, start, end), end) };
  }

  /** An unchanged start keeps its seconds. Without them, it would overlap the work that ended in the same minute. */
  private get startTime(): string | null {
    const { start } = this.picked;
    const isUnchanged = this.shownStart && start?.isSame(moment.utc(this.shownStart), 'minute');
    return isUnchanged ? this.shownStart! : (start?.toISOString() ?? null);
  }

  /** The end of work follows from its duration, which may be longer than a day. */
  private get end(): Moment | null {
    const { start, end } = this.picked;
    const { hours, minutes } = this.form.controls;
    return this.mode === 'WorkDetails' ? start && later(start, totalMinutes(hours, minutes) + this.unpaid) : end;
  }

  // The end and the duration follow each other, whichever the user enters. The form writes into the other one without an
  // event, which would count as the user's.
  private followDuration(): void {
    const { endTime, hours, minutes } = this.form.controls;
    if (!totalMinutes(hours, minutes)) return;
    this.endFollows = true;
    const { end } = this;
    if (!end || isSameTime(end, this.picked.end)) return;
    const shown = this.detail ? end : this.dateHelper.toLocalZoneFromUtc(end);
    endTime.setValue(shown.toISOString(), { emitEvent: false });
  }

  private followEnd(): void {
    const { hours, minutes } = this.form.controls;
    const { start, end } = this.picked;
    this.endFollows = false;
    // In the night in which the clocks go back, two durations lead to the same time: keep the one that was entered.
    if (!start || !end || isSameTime(end, this.end)) return;
    const span = minutesBetween(start, end);
    this.unpaid = span > this.storedBreak ? this.storedBreak : 0;
    hours.setValue(Math.floor((span - this.unpaid) / 60), { emitEvent: false });
    minutes.setValue((span - this.unpaid) % 60, { emitEvent: false });
  }
}
