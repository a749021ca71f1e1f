/*
 * Adds or changes a timesheet entry that is a duration, a pair of times, a currency amount or a
 * number. The chosen time code decides the kind: its control feeds the `timeCode` signal, from
 * which `timeEditType` is computed. One form group holds the fields for the four kinds, and `save`
 * checks and reads just those of the current kind, then adds the labor metrics. For an existing
 * entry, `ngOnInit` keeps a snapshot of the filled fields, so that values the user left alone are
 * sent back exactly as they were rather than recomputed from rounded fields.
 */
import { Component, Input, computed, inject, signal, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, FormRecord, Validators, type AbstractControl, type ValidatorFn } from '@angular/forms';
import {
  laborMetricMapOfEntry,
  VAQ_DURATION_PRECISION,
  vaqApiAddTimesheetEdit,
  vaqApiAddTimesheetEditFailure,
  vaqApiAddTimesheetEditSuccess,
  VaqLaborMetricModule,
  VaqTimeHelperService,
  type LaborMetricFormValues,
  type VaqLaborMetricMap,
  type VaqTimeCode,
  type VaqTimeEdit,
  type VaqTimeEditType,
} from '@tovira/time/vaq';
import { PlaForms, PlaSharedModule, following, roundDecimal } from '@tovira/ui';
import { DatedTimeComponent, correctedDateOf, endDateOf } from '../../dated-time.component';
import { numericOf, partIndexOf } from '../core/entry-values';
import { VaqEntryTextsService } from '../core/vaq-entry-texts.service';
import * as Select from '../core/vaq-timesheet.selectors';
import { rangeOn, timeOfDay, toPickerValue } from '../core/zoned-times';
import { singleChoice } from './single-choice';
import { TimesheetForm } from './timesheet-form';
import { laborMetricsOf, setLaborMetricsOnBody } from './time-edit-labor';

const amount = (...validators: ValidatorFn[]) => new FormControl<number | null>(null, validators);
const time = () => new FormControl<string | null>(null, Validators.required);
/**
 * The optional chaining matters: Angular runs a control's validators once on creation, before it
 * has a parent.
 */
const siblingOf = (control: AbstractControl, name: string): unknown => control.parent?.get(name)?.value;

/** Either the hours or the minutes may be empty, but not both. */
const someTime: ValidatorFn = control =>
  control.value || siblingOf(control, 'durationMinute') ? null : { required: true };
/**
 * Rejects just equal times of day: 08:00 to 08:00 fails, while 22:00 to 06:00 passes as a range
 * over midnight. Empty values pass here, as `required` reports them.
 */
const afterStart: ValidatorFn = control => {
  const start = siblingOf(control, 'hourlyStartTime') as string | null;
  return start && control.value && timeOfDay(start) === timeOfDay(control.value as string)
    ? { sameAsStart: true }
    : null;
};

/** Adds an entry of hours, an amount or a number to the day on screen, or changes one. */
@Component({
  selector: 'vaq-time-edit-form',
  imports: [DatedTimeComponent, PlaForms, PlaSharedModule, VaqLaborMetricModule],
  templateUrl: './vaq-time-edit-form.component.html',
})
export class VaqTimeEditFormComponent extends TimesheetForm implements OnInit {
  private readonly texts = inject(VaqEntryTextsService);
  private readonly vaqTimeHelperService = inject(VaqTimeHelperService);
  /**
   * The configured codes plus, if needed, the code of the entry being changed.
   * `setTimeCodeForTimeEdit` looks codes up here, so it must be filled before the control gets a
   * value.
   */
  private timeCodes: VaqTimeCode[] = [];
  /** The initial values of an existing entry. */
  private initial?: ReturnType<VaqTimeEditFormComponent['fields']['getRawValue']>;

  @Input() edit?: VaqTimeEdit;
  /** What a new entry has at first: hours, an amount or a number. */
  @Input() dataType?: VaqTimeCode['timeCodeDataType'];

  protected readonly day = this.store.selectSignal(Select.selectCurrentDay)()!;
  /**
   * Fields of the other kinds stay empty and required, so the group as a whole is normally
   * invalid; judge single controls instead. In `someTime` a zero counts as empty, so 0 hours with
   * 0 minutes is refused.
   */
  readonly fields = new FormGroup({
    timeCode: new FormControl('', { nonNullable: true, validators: Validators.required }),
    durationHour: amount(someTime),
    durationMinute: amount(),
    durationHourMinute: amount(Validators.required),
    currencyDuration: amount(Validators.required),
    numericDuration: amount(Validators.required),
    hourlyStartTime: time(),
    startDate: new FormControl('', { nonNullable: true, validators: Validators.required }),
    hourlyEndTime: new FormControl<string | null>(null, [Validators.required, afterStart]),
  });
  readonly laborMetrics = new FormRecord<FormControl<LaborMetricFormValues[string]>>({});

  protected readonly personaId = this.store.selectSignal(Select.selectPersonaId)()!;
  protected readonly timesheetConfigurationGroup = this.store.selectSignal(Select.selectConfigGroup)()!;
  protected readonly hasMinutesField = this.store.selectSignal(Select.selectDurationOption)() === 'HOURS_AND_MINUTES';
  protected readonly timeCode = signal<VaqTimeCode | undefined>(undefined);
  /**
   * Recomputed when the time code changes. `edit` is a plain input, so a change to it alone would
   * not be noticed.
   */
  protected readonly timeEditType = computed(() => this.kindOf(this.timeCode()));
  protected timeCodeOptions = singleChoice([]);
  protected laborMetricMap: VaqLaborMetricMap = {};

  /** Corrections may be negative, but their kind of amount has no smallest one. */
  protected get isNegative(): boolean {
    // Looks at the entry as it was opened, not at the fields. A new entry has no values and gives
    // false.
    const { duration = 0, currency = 0, numeric = 0 } = this.edit ?? {};
    return duration < 0 || currency < 0 || numeric < 0;
  }

  protected get endDate(): string {
    const { startDate, hourlyStartTime: start, hourlyEndTime: end } = this.fields.getRawValue();
    return endDateOf(startDate, start && timeOfDay(start), end && timeOfDay(end));
  }

  constructor() {
    super();
    const { timeCode, durationHour, durationMinute, hourlyStartTime, hourlyEndTime } = this.fields.controls;
    // Subscribed before `ngOnInit` sets the time code, so that the signal receives the first code
    // too.
    timeCode.valueChanges.pipe(takeUntilDestroyed()).subscribe(code => this.setTimeCodeForTimeEdit(code));
    // Angular revalidates the changed control and its parents, not its siblings. Without this,
    // typing 30 minutes with the hours empty would leave the hours marked as required.
    durationMinute.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => durationHour.updateValueAndValidity());
    // The end is checked against the start, so a new start has to trigger that check again.
    hourlyStartTime.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => hourlyEndTime.updateValueAndValidity());
  }

  ngOnInit(): void {
    // The order matters: the codes are loaded first, then a default is selected, and the values of
    // an existing entry finally replace it.
    this.initForm();
    this.setDefaultTimeCode();
    if (this.edit) this.initEditDetails(this.edit);
    const { startDate, hourlyStartTime } = this.fields.controls;
    const { date } = this.day;
    // Undefined for a new entry or one without a start time; the start date then is the day on
    // screen.
    const stored = hourlyStartTime.value?.slice(0, 16);
    following(startDate, () => (stored ? correctedDateOf(date, stored, timeOfDay(hourlyStartTime.value ?? '')) : date));
    // Taken last, so that it includes a start date set by `following`. In an earlier snapshot that
    // date would be missing and would look like a change by the user.
    if (this.edit) this.initial = this.fields.getRawValue();
  }

  save(): void {
    const { controls } = this.fields;
    // `values` are functions so that just the current kind is read, and not before its fields have
    // passed the check below. The other readers would meet empty fields.
    const { shown, values } = {
      DURATION_EDIT: {
        shown: this.hasMinutesField ? [controls.durationHour, controls.durationMinute] : [controls.durationHourMinute],
        values: () => this.upsertDuration(),
      },
      HOURLY_TIME_EDIT: {
        shown: [controls.hourlyStartTime, controls.startDate, controls.hourlyEndTime],
        values: () => this.upsertHourly(),
      },
      CURRENCY_EDIT: { shown: [controls.currencyDuration], values: () => this.upsertCurrency() },
      NUMERIC_EDIT: { shown: [controls.numericDuration], values: () => this.upsertNumeric() },
    }[this.timeEditType()];
    const timeCode = this.timeCode();
    // Also stops when the selected code isn't among the known ones. The labor metrics must be
    // valid for each kind of entry.
    if (!timeCode || [...shown, this.laborMetrics].some(control => control.invalid)) return;
    // The entry's stored metrics are passed just when one is being changed. Its own custom values
    // are listed along with the configured settings, so both reach the body.
    const body = setLaborMetricsOnBody(
      { timeEditType: this.timeEditType(), timeCode, ...values() },
      laborMetricsOf(this.laborMetrics, this.edit && this.laborMetricMap),
      [...this.timesheetConfigurationGroup.laborMetricSettings, ...(this.edit?.customLmValues ?? [])],
    );
    // The id marks the body as a change to an existing entry; a new one has none.
    const addTimeBody = this.edit ? { ...body, id: this.edit.id } : body;
    this.submission.about = [this.texts.entryTitle(addTimeBody, this.day.timeZone), this.texts.timeCodeLabel(timeCode)];
    void this.submission.send(
      vaqApiAddTimesheetEdit({
        timesheet: this.timesheet,
        date: this.day.date,
        dayPartIndex: partIndexOf(this.day, this.edit),
        addTimeBody,
        shown: this.edit,
      }),
      vaqApiAddTimesheetEditSuccess,
      vaqApiAddTimesheetEditFailure,
    );
  }

  protected withUnit(label: string, unit: string): string {
    return unit ? `${label} (${unit})` : label;
  }

  /**
   * Formats a zero and strips digits, separators and spaces, so that the symbol remains: "$0.00"
   * gives "$". If there is no formatted text, the unit is '' and `withUnit` leaves the label as it
   * is.
   */
  protected getCurrencyUnit(): string {
    return this.vaqTimeHelperService.currencyFormat(0, this.timeCode()?.currencyFormat)?.replace(/[\d.,\s]/g, '') ?? '';
  }

  protected getNumericUnit(): string {
    return this.timeCode()?.numericUnit ?? '';
  }

  /** An entry may have a code that is no longer in the configuration. */
  private initForm(): void {
    const { timeCodeSettings, defaultLaborMetrics = {} } = this.timesheetConfigurationGroup;
    const initialTimeCode = this.edit?.timeCode;
    this.timeCodes = timeCodeSettings.map(({ timeCode }) => timeCode);
    // Codes are compared by `code`, not by object. `map` has made a new array, so the push doesn't
    // touch the configuration held in the store.
    if (initialTimeCode && !this.timeCodes.some(({ code }) => code === initialTimeCode.code))
      this.timeCodes.push(initialTimeCode);
    this.timeCodeOptions = singleChoice(
      this.timeCodes.map(item => ({ value: item.code, label: { value: this.texts.timeCodeLabel(item) } })),
    );
    // An existing entry shows its own labor metrics; the defaults are for new ones.
    this.laborMetricMap = this.edit ? laborMetricMapOfEntry(this.edit) : defaultLaborMetrics;
  }

  private setDefaultTimeCode(): void {
    // Without a code of the wanted data type, the first one is taken. With no codes at all the
    // value is '', so no time code is set and `save` stops.
    const suitable = this.timeCodes.find(({ timeCodeDataType }) => timeCodeDataType === this.dataType);
    this.fields.controls.timeCode.setValue((suitable ?? this.timeCodes.at(0))?.code ?? '');
  }

  private initEditDetails({ timeCode, currency, numeric, duration, startTime, endTime }: VaqTimeEdit): void {
    // `trunc` and `%` keep the same sign, so negative durations survive the split: -90 gives -1
    // hour and -30 minutes, which add up to -90 again. `floor` would give -2 hours. A duration of
    // 0 is shown as empty fields.
    const minutes = Math.round(duration ?? 0);
    this.fields.patchValue({
      timeCode: timeCode.code,
      durationHour: duration ? Math.trunc(minutes / 60) : null,
      durationMinute: duration ? minutes % 60 : null,
      durationHourMinute: duration ? roundDecimal(duration / 60, VAQ_DURATION_PRECISION) : null,
      currencyDuration: currency || null,
      numericDuration: numeric || null,
      hourlyStartTime: startTime ? toPickerValue(startTime, this.day.timeZone) : null,
      hourlyEndTime: endTime ? toPickerValue(endTime, this.day.timeZone) : null,
    });
  }

  private setTimeCodeForTimeEdit(code: string): void {
    this.timeCode.set(this.timeCodes.find(item => item.code === code));
  }

  /** An entry keeps its kind until it gets another time code, even if its own is now entered differently. */
  private kindOf(timeCode?: VaqTimeCode): VaqTimeEditType {
    if (this.edit && this.edit.timeCode.code === timeCode?.code) return this.edit.timeEditType;
    if (timeCode?.timeCodeDataType === 'CURRENCY') return 'CURRENCY_EDIT';
    if (timeCode?.timeCodeDataType === 'NUMERIC') return 'NUMERIC_EDIT';
    // Whether a code is entered as times or as a duration is stored in its setting, not in the
    // code. Anything but `HOURLY`, including a code without a setting, becomes a duration.
    const setting = this.timesheetConfigurationGroup.timeCodeSettings.find(
      item => item.timeCode.code === timeCode?.code,
    );
    return setting?.timeCodeEntryType === 'HOURLY' ? 'HOURLY_TIME_EDIT' : 'DURATION_EDIT';
  }

  /**
   * For a new entry `initial` is undefined, which differs from the null of an empty field, so its
   * fields count as touched and their values are used.
   */
  private isUntouched(...names: (keyof NonNullable<typeof this.initial>)[]): boolean {
    return names.every(name => this.initial?.[name] === this.fields.controls[name].value);
  }

  /** The fields show a rounded duration: saving it unchanged would turn 20 minutes into 19.8. */
  private upsertDuration() {
    const { durationHour, durationMinute, durationHourMinute } = this.fields.getRawValue();
    // Both ways of showing a duration are compared, so the check holds whichever one is on screen,
    // and the exact stored duration goes back.
    if (this.isUntouched('durationHour', 'durationMinute', 'durationHourMinute'))
      return { duration: this.edit?.duration };
    // The result is in minutes: 1 hour and 30 minutes give 90, and 1.25 hours give 75.
    return {
      duration: this.hasMinutesField
        ? 60 * (durationHour ?? 0) + (durationMinute ?? 0)
        : roundDecimal(60 * durationHourMinute!, 4),
    };
  }

  private upsertHourly() {
    const { hourlyStartTime, startDate, hourlyEndTime } = this.fields.getRawValue();
    // Changing any of the three rebuilds both ends from the date and times of day. Left alone, the
    // stored instants go back, with details the fields can't express.
    if (this.isUntouched('hourlyStartTime', 'startDate', 'hourlyEndTime'))
      return { startTime: this.edit?.startTime, endTime: this.edit?.endTime };
    return rangeOn(startDate, timeOfDay(hourlyStartTime!), timeOfDay(hourlyEndTime!), this.day.timeZone);
  }

  private upsertCurrency() {
    return { currency: this.fields.controls.currencyDuration.value! };
  }

  private upsertNumeric() {
    // Both values are present because `save` has already checked the field and the time code.
    return { numeric: numericOf(this.fields.controls.numericDuration.value!, this.timeCode()!) };
  }
}

/** Another name of the modal. @public */
export { VaqTimeEditFormComponent as VaqAddTimeFormModal };
