/*
 * Shows the form for one clock of a work day and, on saving, sends the day's whole list of clocks.
 * Init fills the controls from the stored clock or the present time, applies the user's rights,
 * and then links the fields: the type decides whether data is asked for, while time, type and the
 * day's clock-ins suggest the date. Saving joins date and time again and puts the clock into the
 * list.
 */
import { Component, Input, computed, inject, signal, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { ToastType } from '@frame/contracts';
import { TranslatePipe } from '@frame/language';
import { Actions, ofType } from '@ngrx/effects';
import {
  LoadPtaTransactionTypes,
  LoadPtaTransactionTypesFail,
  ptaFieldElement,
  PtaLookupField,
  ptaTimesheetsSelectors,
  SavePtaClocks,
  type PtaClockEntry,
} from '@tovira/time/pta';
import { PlaForms, SelectorMode, ToastService, following, isoDay } from '@tovira/ui';
import moment from 'moment';
import { DatedTimeComponent, punchDateOf } from '../../dated-time.component';
import { PtaEntryForm } from './entry-form';

const DATA_ELEMENT = ptaFieldElement('Clocks', 'data');

/**
 * Adds a clock to a work day or changes one. Works in UTC, because the product sends local times as if they were UTC.
 */
@Component({
  selector: 'pta-clock-form',
  imports: [DatedTimeComponent, PlaForms, TranslatePipe],
  template: `
    <pla-form
      [title]="(clock ? 'pta.mob_edit_clock' : 'pta.mob_add_clock') | translate"
      [subtitle]="[employeeName(), dayText(workDay)]"
      [submission]="submission"
      [submitLabel]="'pta.mob_save' | translate">
      <form [formGroup]="form" (ngSubmit)="save()">
        <pla-dated-time [date]="form.controls.date" [day]="workDay">
          <pla-form-item required>
            <pla-datetime-picker
              formControlName="time"
              displayTimezone="utc"
              [label]="'pta.form.mob_timesheet.field_timesheet_details_clocks_time' | translate"
              [displayFormat]="timeFormat()" />
          </pla-form-item>
        </pla-dated-time>
        <pla-form-item required>
          <pla-select
            formControlName="type"
            [label]="'pta.form.mob_timesheet.field_timesheet_details_clocks_type' | translate"
            [config]="typeChoice()"
            [getConfigFn]="typeSelector" />
        </pla-form-item>
        @if (dataField()) {
          <pla-form-item required>
            <pla-select
              formControlName="data"
              [label]="'pta.form.mob_timesheet.field_timesheet_details_clocks_data' | translate"
              [getConfigFn]="dataSelector" />
          </pla-form-item>
        }
      </form>
    </pla-form>
  `,
})
export class PtaClockFormComponent extends PtaEntryForm implements OnInit {
  private readonly types = this.store.selectSignal(ptaTimesheetsSelectors.selectPtaTransactionTypes);
  private readonly areTypesLoaded = this.store.selectSignal(ptaTimesheetsSelectors.selectPtaTransactionTypesLoaded);
  private readonly typesByName = this.store.selectSignal(ptaTimesheetsSelectors.selectPtaTransactionTypeEntities);

  /**
   * Missing when a clock is added. Then the time may start with the present one, and saving
   * appends instead of replacing.
   */
  @Input() clock?: PtaClockEntry;
  /**
   * Called before the request is sent, so it doesn't mean that the server has accepted the clock.
   */
  @Input() onSave?: (entered: PtaClockEntry) => void;

  /**
   * Data starts disabled. Angular leaves disabled controls out of the form's validity, so the
   * required validator counts only for a type that has a list.
   */
  readonly form = new FormGroup({
    date: new FormControl<string | null>(null, Validators.required),
    time: new FormControl<string | null>(null, Validators.required),
    type: new FormControl<string | null>(null, Validators.required),
    data: new FormControl<string | null>({ value: null, disabled: true }, Validators.required),
  });
  /** The list from which the chosen type takes its data, such as the jobs. Other types have none. */
  protected readonly dataField = signal<PtaLookupField | undefined>(undefined);
  /** With the stored type, even if it is no longer offered. */
  protected readonly typeChoice = computed(() => {
    // A copy, because push and sort would change the array in the store.
    const types = [...this.types()];
    const stored = this.clock?.type;
    if (stored && !types.some(({ name }) => name === stored.name)) types.push({ ...stored, label: stored.locName });
    const options = types
      .sort((one, other) => one.id - other.id)
      .map(({ name, label }) => ({ value: name, label: { translationKey: label } }));
    // Undefined options mean that the types are still missing, which differs from a loaded but
    // empty list.
    return { mode: SelectorMode.SINGLE_SELECT, options: this.areTypesLoaded() ? options : undefined };
  });

  constructor() {
    super();
    const toasts = inject(ToastService);
    const failure = { translationKey: 'mobile.error.landingErrorMessage', type: ToastType.Danger };
    // Without an argument, takeUntilDestroyed needs the injection context of the constructor.
    inject(Actions)
      .pipe(ofType(LoadPtaTransactionTypesFail), takeUntilDestroyed())
      .subscribe(() => toasts.showToastLocalized(failure));
  }

  /** If the types failed to load, opening the selector tries again. */
  protected readonly typeSelector = () => {
    this.store.dispatch(LoadPtaTransactionTypes());
    return this.typeChoice();
  };

  /**
   * The template shows this selector only while dataField is set, hence the assertion below.
   */
  protected readonly dataSelector = () => {
    const { data } = this.form.controls;
    return this.chooser({
      entryType: 'Clocks',
      entryField: this.dataField()!,
      workSummary: this.workSummary,
      selected: data.value,
      onChoice: code => data.setValue(code),
    });
  };

  ngOnInit(): void {
    const { date, time, type, data } = this.form.controls;
    // utc(true) keeps the clock reading and changes only the zone, so 19:24 on the device becomes
    // 19:24Z. On a day other than today a new clock starts without a time.
    const now = this.workDay === isoDay() ? moment().utc(true) : null;
    const start = this.clock ? moment.utc(this.clock.time) : now;
    const stored = this.clock?.time.slice(0, 16);
    this.store.dispatch(LoadPtaTransactionTypes());
    // The order matters: followType reads the type and resets data, so the stored data can be
    // filled in only afterwards.
    type.setValue(this.clock?.type.name ?? null);
    this.followType();
    this.form.patchValue({ time: start?.toISOString() ?? null, data: this.clock?.data ?? null });
    for (const [name, control] of Object.entries({ date, time, type, data }))
      this.guard(ptaFieldElement('Clocks', name), control);
    // Remembers the last type, because setting the same one again would otherwise reset the data
    // already entered.
    let typeBefore = type.value;
    this.onChange(type, () => {
      if (type.value !== typeBefore) this.followType();
      typeBefore = type.value;
    });
    const clocks = this.workSummary.clocks?.clocks ?? [];
    const clockIns = clocks.filter(one => one.type.name.toUpperCase() === 'ON').map(one => one.time.slice(0, 16));
    // Finds the date that fits the entered time. After a clock-on at 22:00, an OFF at 06:00 falls
    // on the next day; after one at 07:00, an OFF at 15:30 stays on the work day.
    const known = () =>
      punchDateOf(this.workDay, {
        time: time.value?.slice(11, 16) ?? '',
        isClockOut: type.value?.toUpperCase() === 'OFF',
        clockIns,
        stored,
      });
    // Users who may only view the date can't choose one.
    following(date, () => known() || (date.disabled ? (stored ?? this.workDay).slice(0, 10) : ''));
  }

  save(): void {
    // The raw value includes disabled controls, so a date or data that may only be viewed is sent
    // as well.
    const { date, time, type, data } = this.form.getRawValue();
    // Names are looked up in upper case, so job finds JOB. A stored type that is no longer offered
    // comes from the clock itself.
    const chosen = this.typesByName()[type?.toUpperCase() ?? ''] ?? this.clock?.type;
    if (this.form.invalid || !chosen || !time) return;
    // The picker's own date is dropped: 2031-03-04 with 2030-01-15T09:30:00+00:00 gives
    // 2031-03-04T09:30 in UTC.
    const at = moment.utc(`${date}${time.slice(10, 16)}`);
    // The fields have no seconds, so an unchanged time keeps its own.
    const isUntouched = !!this.clock && at.isSame(moment.utc(this.clock.time), 'minute');
    const values = {
      type: { id: chosen.id, name: chosen.name, locName: chosen.locName },
      time: isUntouched ? this.clock!.time : at.toISOString(),
      data: data || null,
      location: null,
      extData: null,
    };
    const list = this.workSummary.clocks ?? { workSummaryId: this.workSummary.id, clocks: [] };
    // Later spreads win: a new clock gets the next index, 2 after the clocks 0 and 1, while a
    // stored one keeps its own, and the entered values replace the old ones.
    const entered = { index: list.clocks.length, ...this.clock, ...values };
    const clocks = this.clock
      ? list.clocks.map(clock => (clock.index === entered.index ? entered : clock))
      : [...list.clocks, entered];
    this.onSave?.(entered);
    // The list from before the edit goes along as shown, so that the edit can be applied to the
    // day's latest clocks without undoing changes made by others.
    this.send(SavePtaClocks({ ...this.changedDay, clocks: { ...list, clocks }, shown: list }), {
      startTime: values.time,
    });
  }

  private followType(): void {
    const { type, data } = this.form.controls;
    const name = type.value?.toUpperCase();
    // A type has a list if its name equals a lookup field, whatever the case: JOB matches Job, but
    // ON and TRANSFER match none.
    this.dataField.set(Object.values(PtaLookupField).find(field => field.toUpperCase() === name));
    const isViewOnly = this.rights.maySee(DATA_ELEMENT) && !this.rights.mayAct(DATA_ELEMENT);
    const disabled = !this.dataField() || isViewOnly;
    // Users who choose the stored type again don't lose data that they can't enter.
    const kept = (disabled && type.value === this.clock?.type.name && this.clock.data) || null;
    data.reset({ value: kept, disabled });
  }
}
