/*
 * Builds the reactive form of one entry, keeps it consistent while the user types, and turns it
 * back into the values to send. `fill` has to run first, because it creates the controls and group
 * lists that the other methods look up. After that, each change of a control copies all values
 * into the `values` signal, from which the display rules are derived. These rules decide both
 * which controls are enabled and which values `entered` returns, so a field that isn't shown is
 * neither validated nor sent.
 */
import { DestroyRef, Injectable, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormRecord, type AbstractControl, type ValidatorFn } from '@angular/forms';
import { Store } from '@ngrx/store';
import {
  getPtmEmployeeGroups,
  getPtmManagerEmployeeGroups,
  type PtmEntryKind,
  type PtmGroupOption,
  type PtmOvertimeIndex,
  type PtmPayCode,
  type PtmTimesheetGroup,
} from '@tovira/time/ptm';
import { filter, map, take, type Observable } from 'rxjs';
import { isSplitByServer } from './entry-hours';
import { injectEntryNumbers } from './entry-numbers';
import { findPayCodeById, type EntryViewModel } from './entry-rules';

/**
 * `initialOption` is the group's default, which only a new entry takes over.
 */
export type EntryGroup = PtmTimesheetGroup & { initialOption: PtmGroupOption | null };

/**
 * Enabled or disabled together, depending on `canEdit`. `kind` and `reasonCode` aren't among them
 * and stay enabled. Each name needs a control from `fill`, or the lookup gives undefined and
 * enabling it throws.
 */
const ENTRY_FIELDS = ['payCodeId', 'startTime', 'endTime', 'duration', 'earnings', 'quantityGoods'];

/**
 * The kind is part of the name, because a detail group and an hourly group may have the same
 * number: "detail-group1" and "hourly-group1".
 */
export const controlNameOf = ({ groupType, groupNumber }: EntryGroup) =>
  `${groupType === 'DETAIL' ? 'detail' : 'hourly'}-group${groupNumber}`;

/**
 * The fields of an entry: which ones are shown, how they are validated, and what is sent. This depends on the kind of
 * entry, the pay code and the times. The component that shows them lists this class among its providers.
 */
@Injectable()
export class EntryForm {
  private readonly store = inject(Store);
  private readonly destroyRef = inject(DestroyRef);
  private readonly numbers = injectEntryNumbers();
  /**
   * Both lists are filled once, in `fill`, and keep their groups even if the store changes later.
   */
  private detailGroups: EntryGroup[] = [];
  private hourlyGroups: EntryGroup[] = [];

  readonly controls = new FormRecord<AbstractControl>({});
  /** The controls' values as a signal, because dialogs change them outside the template. */
  readonly values = signal<Record<string, unknown>>({});

  /** Adds a control for each field, with the values of the entry. */
  fill(vm: EntryViewModel): void {
    const { dayPart } = vm;
    const { textOf, amountText, isNumber } = this.numbers;
    // `addControl` keeps an existing control of the same name, so filling the form again wouldn't
    // replace its values.
    const add = (name: string, value: unknown, validator?: ValidatorFn) =>
      this.controls.addControl(name, new FormControl(value, validator));
    // Leaves the field empty for 0 as well as for a missing number.
    const text = (value: number | undefined) => (value ? textOf(value) : '');

    add('kind', dayPart.kind);
    // A new entry starts with the first pay code offered, or with none if the list is empty.
    add('payCodeId', dayPart.payCodeId ?? vm.paycodes.at(0)?.id);
    // The local time at the place of work.
    add('startTime', dayPart.timeIn?.slice(11, 16) ?? '');
    add('endTime', dayPart.timeOut?.slice(11, 16) ?? '');
    // Unlike the other numbers, a duration of 0 is written out, with two decimals, so that it can
    // be told from a missing one.
    add('duration', dayPart.duration === 0 ? textOf(0, '1.2-2') : text(dayPart.duration));
    add('earnings', dayPart.amount ? amountText(dayPart.amount) : '', isNumber);
    add('quantityGoods', text(dayPart.quantityGoods), isNumber);
    // The position in `vm.overtime` links the control to the entry: `ot0` holds `dayOvertime0`.
    vm.overtime.forEach((_, index) =>
      add(`ot${index}`, text(dayPart[`dayOvertime${index as PtmOvertimeIndex}`]), isNumber),
    );
    add('reasonCode', dayPart.reasonCode ?? '');
    // The loop below reads both lists right after this, so it relies on the store emitting its
    // current state during the subscription. Groups that arrived later would get no controls.
    this.filterEmployeeGroups(vm, 'DETAIL').subscribe(groups => (this.detailGroups = groups));
    this.filterEmployeeGroups(vm, 'HOURLY').subscribe(groups => (this.hourlyGroups = groups));
    for (const group of [...this.detailGroups, ...this.hourlyGroups]) {
      // An existing entry without an option stays without one. Giving it the default would change
      // the entry just by opening it.
      add(controlNameOf(group), vm.isNew ? group.initialOption : (dayPart.groups?.[group.groupNumber] ?? null));
    }

    // Needs all controls, and has to come before `followValues`, which then disables those that
    // the pay code doesn't use.
    if (vm.canEdit) this.enableFormControls(vm);
    else this.disableFormControls(vm);
    // Called once directly, because the subscription below only reports later changes, and
    // `values` would be empty until then.
    this.followValues(vm);
    this.controls.valueChanges.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(() => this.followValues(vm));
  }

  /**
   * Emits a value change, so `values` and the enabled fields are up to date when this returns.
   * Throws if there is no such control.
   */
  set(name: string, value: unknown): void {
    this.controls.controls[name].setValue(value);
  }

  isDetail(): boolean {
    return this.values()['kind'] === 'DETAIL';
  }

  /** The labor metrics for the selected kind of entry. */
  groups(): EntryGroup[] {
    // The controls of both kinds exist side by side, so switching the kind and back keeps the
    // options chosen before.
    return this.isDetail() ? this.detailGroups : this.hourlyGroups;
  }

  /**
   * Searches only the groups of the selected kind. A number that exists only in the other kind
   * gives undefined.
   */
  groupNumbered(number: number | undefined): EntryGroup | undefined {
    return this.groups().find(({ groupNumber }) => groupNumber === number);
  }

  optionIn(group: EntryGroup): PtmGroupOption | null {
    return (this.values()[controlNameOf(group)] as PtmGroupOption | undefined) ?? null;
  }

  getSelectedGroupItem(controlName: string): string {
    return (this.values()[controlName] as PtmGroupOption | undefined)?.description ?? '';
  }

  getCurrentPayCodeId(): number | undefined {
    return this.values()['payCodeId'] as number | undefined;
  }

  payCode(vm: EntryViewModel): PtmPayCode | undefined {
    return findPayCodeById(vm, this.getCurrentPayCodeId());
  }

  /**
   * Only detail entries have times. A pay code either always works with them (`isCalculated`) or
   * allows them beside the hours (`allowCalcHours`).
   */
  displayTimeRange(vm: EntryViewModel): boolean {
    const payCode = this.payCode(vm);
    return this.isDetail() && !!payCode && (payCode.isCalculated || payCode.allowCalcHours);
  }

  /**
   * A calculated pay code shows no duration in a detail entry, which has times instead, but does
   * in an hourly one.
   */
  displayDuration(vm: EntryViewModel): boolean {
    const payCode = this.payCode(vm);
    if (!payCode) return false;
    return this.isDetail() ? payCode.isHours && !payCode.isCalculated : payCode.isHours || payCode.isCalculated;
  }

  /**
   * The remaining case: a pay code that counts neither hours nor a quantity is entered as an
   * amount.
   */
  displayEarnings(vm: EntryViewModel): boolean {
    const payCode = this.payCode(vm);
    return !!payCode && !payCode.isHours && !payCode.isCalculated && !payCode.isQuantity;
  }

  /** The duration isn't required if there are times. */
  isRequiredDuration(vm: EntryViewModel): boolean {
    // If both are shown, typing a start of "08:00" is enough to make the duration optional, which
    // also disables it and leaves it out of the request.
    const { startTime, endTime } = this.values();
    return this.displayDuration(vm) && !(this.displayTimeRange(vm) && (startTime || endTime));
  }

  /** If there are times, or if the duration includes the overtime, the server calculates it. */
  isNoEditOt(vm: EntryViewModel): boolean {
    // A duration of 10 with 8 regular hours and 2 of overtime counts as split by the server. This
    // applies only to the entry's own pay code: after choosing another one, the overtime can be
    // entered again.
    const isCalculated = isSplitByServer(vm.dayPart) && this.getCurrentPayCodeId() === vm.dayPart.payCodeId;
    return !this.displayDuration(vm) || this.displayTimeRange(vm) || isCalculated;
  }

  formatEarnings(vm: EntryViewModel): void {
    // Empty text gives undefined and unreadable text NaN. Both fail the check below, so what the
    // user typed stays for the validator to report.
    const amount = this.numbers.numberOf(this.values()['earnings']);
    if (vm.canEdit && amount) this.set('earnings', this.numbers.amountText(amount));
  }

  /**
   * The emptied fields are sent as 0 and not left out, so this removes overtime that was saved
   * before.
   */
  clearOvertime(vm: EntryViewModel): void {
    for (const control of this.overtimeControls(vm)) control.setValue('');
  }

  /** Only the fields that the selected pay code shows: the others may still have values entered for another one. */
  entered(vm: EntryViewModel) {
    const { numberOf } = this.numbers;
    // The raw value includes disabled controls, which the form's `value` would omit.
    const values = this.controls.getRawValue();
    const groups = this.groups().flatMap(group => {
      const option = this.optionIn(group);
      return option ? [[group.groupNumber, option.id] as const] : [];
    });
    // Keeps the entry's options in groups that the user doesn't see.
    const unseen = Object.entries(vm.dayPart.groups ?? {}).flatMap(([number, { id }]) =>
      this.groupNumbered(Number(number)) ? [] : [[number, id] as const],
    );
    // Spreading `false` adds nothing, so a field that isn't shown has no key at all. Overtime
    // keeps its positions: an empty first level and "1" in the second give [0, 1].
    return {
      kind: values['kind'],
      payCodeId: values['payCodeId'],
      reasonCode: values['reasonCode'],
      groups: Object.fromEntries([...unseen, ...groups]),
      ...(this.displayTimeRange(vm) && {
        startTime: values['startTime'] || undefined,
        endTime: values['endTime'] || undefined,
      }),
      ...(this.isRequiredDuration(vm) && { duration: numberOf(values['duration']) }),
      ...(!this.isNoEditOt(vm) && { overtime: this.overtimeControls(vm).map(({ value }) => numberOf(value) ?? 0) }),
      ...(this.displayEarnings(vm) && { amount: numberOf(values['earnings']) }),
      ...(this.payCode(vm)?.isQuantity && { quantityGoods: numberOf(values['quantityGoods']) }),
    };
  }

  /** Enables and validates the fields that are shown. */
  private followValues(vm: EntryViewModel): void {
    // Comes first, because the rules below read this signal and not the controls.
    this.values.set(this.controls.getRawValue());
    // Otherwise the steps below would enable fields of an entry that can't be edited.
    if (!vm.canEdit) return;
    const { earnings, quantityGoods, duration } = this.controls.controls;
    // Without `emitEvent: false`, enabling a control would emit a value change and call
    // `followValues` again from within itself.
    const use = (control: AbstractControl, isUsed: boolean | undefined) => {
      if (control.enabled !== !!isUsed) control[isUsed ? 'enable' : 'disable']({ emitEvent: false });
    };
    for (const control of this.overtimeControls(vm)) use(control, !this.isNoEditOt(vm));
    use(earnings, this.displayEarnings(vm));
    use(quantityGoods, this.payCode(vm)?.isQuantity);
    use(duration, this.isRequiredDuration(vm));
    // New validators have no effect until the validity is calculated again, which the next line
    // does without emitting.
    duration.setValidators(this.isRequiredDuration(vm) ? this.numbers.durationValidators : []);
    duration.updateValueAndValidity({ emitEvent: false });
  }

  private disableFormControls(vm: EntryViewModel): void {
    for (const control of this.entryControls(vm)) control.disable();
  }

  private enableFormControls(vm: EntryViewModel): void {
    for (const control of this.entryControls(vm)) control.enable();
  }

  /**
   * The overtime controls are added separately, because their number depends on the settings.
   */
  private entryControls(vm: EntryViewModel): AbstractControl[] {
    const names = [...ENTRY_FIELDS, ...[...this.detailGroups, ...this.hourlyGroups].map(controlNameOf)];
    return [...names.map(name => this.controls.controls[name]), ...this.overtimeControls(vm)];
  }

  private overtimeControls({ overtime }: EntryViewModel): AbstractControl[] {
    return overtime.map((_, index) => this.controls.controls[`ot${index}`]);
  }

  private getCurrentEmployeeGroup({ isManager }: EntryViewModel): Observable<PtmTimesheetGroup[] | undefined> {
    return this.store.select(isManager ? getPtmManagerEmployeeGroups : getPtmEmployeeGroups);
  }

  /**
   * Waits for the first list that isn't empty of a value, and ends there, so that the groups don't
   * change under an open form.
   */
  private filterEmployeeGroups(vm: EntryViewModel, groupType: PtmEntryKind): Observable<EntryGroup[]> {
    return this.getCurrentEmployeeGroup(vm).pipe(
      filter(Boolean),
      take(1),
      map(groups =>
        groups
          .filter(group => group.groupType === groupType)
          .map(group => ({ ...group, initialOption: group.defaultGroup })),
      ),
      takeUntilDestroyed(this.destroyRef),
    );
  }
}
