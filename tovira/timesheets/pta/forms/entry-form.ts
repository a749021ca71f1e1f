import { DestroyRef, Directive, Input, computed, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, type AbstractControl } from '@angular/forms';
import { Store, type Action } from '@ngrx/store';
import {
  PtaDateFormats,
  ptaFieldElement,
  PtaFormName,
  PtaPermissionsService,
  PtaTimesheetWriteFail,
  PtaTimesheetWriteSuccess,
  selectPtaEmployeeTimesheets,
  selectPtaTime12h,
  workDayOf,
  SavePtaElapsedTimes,
  type PtaChangedDay,
  type PtaCodeNames,
  type PtaCodes,
  type PtaDetailType,
  type PtaElapsedTime,
  type PtaElapsedTimeEntry,
  type PtaWorkSummary,
} from '@tovira/time/pta';
import { PlaDatePipe, PlaDurationPipe, PlaTimePipe, SelectorMode } from '@tovira/ui';
import { filter } from 'rxjs';
import { CODE_FIELDS } from '../code-fields';
import { injectTimesheetRights } from '../shown-timesheet';
import { injectLookupChooser } from './lookup-chooser';
import { injectTimesheetSubmission } from '../../timesheet-submission';
import { injectEmployeeName } from './employee-name';

type CodeControls = Record<(typeof CODE_FIELDS)[number]['control'], FormControl<string | null>>;

export const codeControls = () =>
  Object.fromEntries(CODE_FIELDS.map(({ control }) => [control, new FormControl<string | null>(null)])) as CodeControls;

/** Reads the controls, because a group's value doesn't contain disabled ones. */
export const codeNamesOf = (controls: CodeControls) =>
  Object.fromEntries(CODE_FIELDS.map(({ control, field }) => [field, controls[control].value || null])) as PtaCodeNames;

/** An empty field counts as 0. */
export const totalMinutes = (hours: AbstractControl, minutes: AbstractControl) =>
  60 * Number(hours.value) + Number(minutes.value);

/** Shared by the forms for a work day. */
@Directive()
export abstract class PtaEntryForm {
  private readonly permissions = inject(PtaPermissionsService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly dates = inject(PlaDatePipe);
  private readonly times = inject(PlaTimePipe);
  private readonly durations = inject(PlaDurationPipe);
  protected readonly store = inject(Store);
  protected readonly rights = injectTimesheetRights();
  protected readonly chooser = injectLookupChooser();
  private readonly timesheet = this.store.selectSignal(selectPtaEmployeeTimesheets)().current;
  /** The employee's name; undefined for the user's own day. */
  protected readonly employeeName = injectEmployeeName();
  protected readonly submission = injectTimesheetSubmission('pta.timesheets.save_failed');
  private readonly time12h = this.store.selectSignal(selectPtaTime12h);
  protected readonly timeFormat = computed(() =>
    this.time12h() ? PtaDateFormats.AM_PM : PtaDateFormats.MILITARY_TIME,
  );

  @Input() workSummary!: PtaWorkSummary;

  /** @param entry what tells it from the day's other entries */
  protected send(write: Action, { startTime, minutes }: { startTime?: string | null; minutes?: number } = {}): void {
    this.submission.subtitle = [this.employeeName(), this.dayText(startTime?.slice(0, 10) ?? this.workDay)];
    this.submission.about = [this.times.transform(startTime, 'UTC'), this.durations.transform(minutes)];
    void this.submission.send(write, PtaTimesheetWriteSuccess, PtaTimesheetWriteFail);
  }

  /**
   * @param shown the entry with which the form opened; undefined for a new one
   * @param primary the day's primary entry, with which a new one is sent
   */
  protected saveElapsedTime(
    entry: Omit<PtaElapsedTimeEntry, 'ovrDate'>,
    shown: PtaElapsedTime | undefined,
    primary: PtaElapsedTime | null,
  ): void {
    const { id: workSummaryId, empId, workDate } = this.workSummary;
    const elapsedtimes = [...(primary ? [primary] : []), { ...entry, ovrDate: workDate }];
    const elapsedTimes = { empId, worksDate: workDate, elapsedtimes };
    this.send(SavePtaElapsedTimes({ ...this.changedDay, workSummaryId, elapsedTimes, shown }), entry);
  }

  /** Whose day a change belongs to. */
  protected get changedDay(): PtaChangedDay {
    return { empName: this.timesheet!.empName, day: this.workDay };
  }

  protected get workDay(): string {
    return workDayOf(this.workSummary);
  }

  protected dayText(day: string): string {
    return this.dates.transform(day, 'materialDate');
  }

  protected onChange(control: AbstractControl, handle: () => void): void {
    control.valueChanges.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(() => handle());
  }

  /** Disables the controls when the user may only view the element. */
  protected guard(element: string, ...controls: AbstractControl[]): void {
    this.permissions
      .isView(PtaFormName.TIMESHEET, element)
      .pipe(filter(Boolean), takeUntilDestroyed(this.destroyRef))
      .subscribe(() => controls.forEach(control => control.disable({ emitEvent: false })));
  }

  /** Sets the error `invalidDuration` on the minutes if hours and minutes add up to zero. */
  protected requireDuration(hours: AbstractControl, minutes: AbstractControl): void {
    minutes.addValidators(() => (totalMinutes(hours, minutes) > 0 ? null : { invalidDuration: true }));
    minutes.updateValueAndValidity({ emitEvent: false });
    this.onChange(hours, () => minutes.updateValueAndValidity({ emitEvent: false }));
  }

  /** The rows for choosing the codes of an entry, with those that it has. Disabled where the user may only view them. */
  protected codeRowsOf(entryType: PtaDetailType, controls: CodeControls, entry: PtaCodes = {}) {
    return CODE_FIELDS.map(({ control: name, field, lookup, label, elapsedLabel }) => {
      const [control, element, stored] = [controls[name], ptaFieldElement(entryType, name), entry[field]];
      if (stored) control.setValue(stored.name);
      this.guard(element, control);
      // The server fills in defaults for all other codes.
      const required = entryType === 'Premiums' && lookup === 'TimeCode';
      return {
        control,
        element,
        label: entryType === 'ElapsedDetails' ? elapsedLabel : label,
        required,
        /** Only for the name of the stored code: the selector loads its own options. */
        config: {
          mode: SelectorMode.SINGLE_SELECT,
          options: stored ? [{ value: stored.name, label: { value: stored.locName } }] : [],
        },
        showSelector: () =>
          this.chooser({
            entryType,
            entryField: lookup,
            workSummary: this.workSummary,
            selected: control.value,
            extra: control.value && !required ? { value: '', label: { translationKey: 'pellora.None' } } : undefined,
            onChoice: code => control.setValue(code || null),
          }),
      };
    });
  }
}

export type CodeRow = ReturnType<PtaEntryForm['codeRowsOf']>[number];
