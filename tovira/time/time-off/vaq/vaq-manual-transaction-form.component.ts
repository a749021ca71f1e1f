/*
 * Turns a signed balance transaction into form fields, and the fields back into a change with an
 * amount and a record type. If a transaction is passed in, the form opens filled and saving
 * dispatches an update; otherwise saving dispatches an addition. The chosen policy decides whether
 * the amount is a single number or hours and minutes. The same test, countsHours, steers the
 * template, the disabling of the unused fields and the value that is sent, so the three have to
 * stay in step.
 */
import { Component, Input, computed, inject, type OnInit } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { Store } from '@ngrx/store';
import { makeUniqueId } from '@tovira/core/people';
import { FormSubmission, PlaDatePipe, PlaForms, PlaSharedModule } from '@tovira/ui';
import { SelectorMode } from '@tovira/ui/option-selector';
import { selectSelectedVaqPersona } from '../../vaq/personas/vaq-personas.slice';
import type { VaqBalanceTransaction, VaqManualChange, VaqRecordType } from './vaq-toa-api';
import * as Toa from './vaq-toa.actions';
import { selectVaqCurrentBalances } from './vaq-toa.selectors';

/**
 * Zero passes, but an empty field doesn't. The sign is never entered here, since the record type
 * carries it.
 */
const amount = (max: number) =>
  new FormControl<number | null>(null, [Validators.required, Validators.min(0), Validators.max(max)]);

/**
 * Splits the sign from the amount: -7.5 in HOURS becomes SUBTRACTION with 7 hours and 30 minutes.
 * The result has either the two hour fields or the single value, so patching the form with it
 * leaves the other amount fields as they are.
 */
export function formValuesOf({ policy, notes, effectiveDate, value }: VaqBalanceTransaction) {
  const size = Math.abs(value);
  // Rounding the total before it is split keeps the minutes below 60. For 1.9999 hours this gives
  // 120 minutes, so 2 h 0 m; rounding the minutes by themselves would give 1 h 60 m, which the
  // form rejects.
  const minutes = Math.round(size * 60);
  // Missing notes become a single space, which valuesToSend trims away again.
  return {
    timeOffType: policy.id,
    notes: notes || ' ',
    date: effectiveDate,
    recordType: (value > 0 ? 'ADDITION' : 'SUBTRACTION') as VaqRecordType,
    ...(policy.accrualUnit === 'HOURS'
      ? { valueHours: Math.floor(minutes / 60), valueMinutes: minutes % 60 }
      : { value: size }),
  };
}

/** The modal in which a manager adds to an employee's balance or subtracts from it. */
@Component({
  selector: 'vaq-manual-transaction-form',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [title]="'vaq.toa.domain.transactionType.manual' | translate"
      [submitLabel]="'pellora.Save' | translate"
      [employeeId]="employeeId()"
      [submission]="submission">
      <form [formGroup]="form" (ngSubmit)="save()">
        <pla-form-item
          ><pla-select
            formControlName="timeOffType"
            required
            [label]="'vaq.toa.page.timeOff.history.edit.labels.timeOffType' | translate"
            [config]="policyChoice()"
        /></pla-form-item>
        <pla-form-item
          ><pla-date-input
            formControlName="date"
            required
            [label]="'vaq.toa.page.timeOff.history.edit.labels.date' | translate"
        /></pla-form-item>
        <pla-form-item
          ><pla-select
            formControlName="recordType"
            required
            [label]="'vaq.toa.page.timeOff.history.edit.labels.recordType' | translate"
            [config]="recordTypes"
        /></pla-form-item>
        @if (isInHours()) {
          <pla-form-row>
            <pla-form-col
              ><pla-form-item
                ><pla-decimal-input
                  formControlName="valueHours"
                  required
                  [label]="'vaq.ta.domain.time.hours' | translate" /></pla-form-item
            ></pla-form-col>
            <pla-form-col
              ><pla-form-item
                ><pla-decimal-input
                  formControlName="valueMinutes"
                  [label]="'vaq.ta.domain.time.minutes' | translate" /></pla-form-item
            ></pla-form-col>
          </pla-form-row>
        } @else {
          <pla-form-item
            ><pla-decimal-input
              formControlName="value"
              required
              [label]="'vaq.toa.page.timeOff.history.edit.labels.value' | translate"
          /></pla-form-item>
        }
        <pla-form-item>
          <zuv-label>{{ 'vaq.toa.page.timeOff.history.edit.labels.notes' | translate }}</zuv-label>
          <zuv-textarea formControlName="notes" />
        </pla-form-item>
      </form>
    </pla-form>
  `,
})
export class VaqManualTransactionFormComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly dates = inject(PlaDatePipe);
  private readonly persona = this.store.selectSignal(selectSelectedVaqPersona);
  private readonly personaId = computed(() => this.persona()?.id);
  private readonly balances = this.store.selectSignal(selectVaqCurrentBalances);

  /**
   * Decides between editing and adding. It has to be set before ngOnInit, which fills the form
   * from it once.
   */
  @Input() selectedBalanceTransaction?: VaqBalanceTransaction;

  /** What the form would have sent when it opened. */
  private shown?: VaqManualChange;

  /**
   * Stays undefined until the persona has both ids, because the unique id is made from the two
   * together.
   */
  protected readonly employeeId = computed(() => {
    const { eeId, coId } = this.persona()?.employee ?? {};
    return eeId && coId ? makeUniqueId(eeId, coId) : undefined;
  });
  protected readonly submission = new FormSubmission();
  /**
   * Controls take over their value on blur unless they ask for 'change'. The type needs 'change'
   * so that the amount fields switch as soon as another type is picked. Minutes aren't required:
   * valuesToSend counts an empty field as 0.
   */
  protected readonly form = new FormGroup(
    {
      timeOffType: new FormControl<string | null>(null, { validators: Validators.required, updateOn: 'change' }),
      date: new FormControl<string | null>(null, { validators: Validators.required, updateOn: 'change' }),
      recordType: new FormControl<VaqRecordType | null>(null, Validators.required),
      value: amount(9999999),
      valueHours: amount(9999999),
      valueMinutes: new FormControl<number | null>(null, [Validators.min(0), Validators.max(59)]),
      notes: new FormControl('', { validators: Validators.maxLength(200), updateOn: 'change' }),
    },
    { updateOn: 'blur' },
  );

  /**
   * Empty until the balances are there, so the choice of types is empty until then too.
   */
  private readonly policies = computed(() => this.balances()?.map(({ policy }) => policy) ?? []);
  /**
   * Undefined until the type first changes. It subscribes while the fields are initialised, so it
   * doesn't miss the value that ngOnInit patches in.
   */
  private readonly selectedTimeOffTypeId = toSignal(this.form.controls.timeOffType.valueChanges);
  protected readonly isInHours = computed(() => this.countsHours(this.selectedTimeOffTypeId()));
  protected readonly policyChoice = computed(() => ({
    mode: SelectorMode.SINGLE_SELECT,
    options: this.policies().map(({ id, name }) => ({ value: id, label: { value: name } })),
  }));
  protected readonly recordTypes = {
    mode: SelectorMode.SINGLE_SELECT,
    options: [
      { value: 'ADDITION', label: { translationKey: 'vaq.toa.domain.recordType.addition' } },
      { value: 'SUBTRACTION', label: { translationKey: 'vaq.toa.domain.recordType.subtraction' } },
    ],
  };

  /**
   * Subscribing here, before ngOnInit, lets the patched type of an existing transaction enable the
   * right amount fields. It is also the injection context that takeUntilDestroyed needs when it
   * gets no argument.
   */
  constructor() {
    this.form.controls.timeOffType.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe(id => this.disableValueFormControl(id));
  }

  /**
   * The form must be filled before the snapshot is taken, because valuesToSend reads both the
   * fields and isInHours. The snapshot goes through the same rounding as a later save: 2.33 hours
   * is shown as 2 h 20 m and kept as 2.3333, so an untouched amount gives the same number both
   * times.
   */
  ngOnInit(): void {
    if (this.selectedBalanceTransaction) {
      this.form.patchValue(formValuesOf(this.selectedBalanceTransaction));
      this.shown = this.valuesToSend();
    }
  }

  /**
   * An invalid form sends nothing. Past this check the type, date, record type and the amount in
   * use are filled, which the non-null assertions in valuesToSend rely on.
   */
  protected save(): void {
    if (!this.form.valid) return;
    const change = this.valuesToSend();
    const personaId = this.personaId()!;
    // Names the submission by policy and date. The name is undefined if the policy isn't among the
    // current balances.
    this.submission.about = [
      this.policies().find(({ id }) => id === change.policyId)?.name,
      this.dates.transform(change.effectiveDate),
    ];
    // An update carries the id and the values first shown besides the new ones; an addition has
    // just the new ones. Both share one failure action.
    void (this.selectedBalanceTransaction
      ? this.submission.send(
          Toa.UpdateVaqManualChange({ personaId, id: this.selectedBalanceTransaction.id!, change, shown: this.shown! }),
          Toa.UpdateVaqManualChangeSuccess,
          Toa.VaqManualChangeFail,
        )
      : this.submission.send(
          Toa.AddVaqManualChange({ personaId, change }),
          Toa.AddVaqManualChangeSuccess,
          Toa.VaqManualChangeFail,
        ));
  }

  /**
   * Reads the raw values, since disabled controls are missing from form.value, and lets isInHours
   * pick the amount: 7 hours and 30 minutes become 7.5. The amount keeps no sign; a subtraction is
   * marked by the record type alone.
   */
  private valuesToSend(): VaqManualChange {
    const { timeOffType, date, recordType, value, valueHours, valueMinutes, notes } = this.form.getRawValue();
    return {
      policyId: timeOffType!,
      effectiveDate: date!,
      recordType: recordType!,
      value: this.isInHours() ? valueHours! + (valueMinutes ?? 0) / 60 : value!,
      notes: notes?.trim() ?? '',
    };
  }

  /**
   * Falls back to the transaction's own policy if the balances don't contain the id, for instance
   * before they have loaded. Without that, an existing transaction in hours would open with the
   * single value field.
   */
  private countsHours(policyId: string | null | undefined): boolean {
    const policy = this.policies().find(({ id }) => id === policyId) ?? this.selectedBalanceTransaction?.policy;
    return policy?.accrualUnit === 'HOURS';
  }

  /**
   * Enables the amount fields that the policy uses as well as disabling the rest. A disabled
   * control doesn't count towards validity; if it stayed enabled, a required field that isn't on
   * screen would keep the form from being saved.
   */
  private disableValueFormControl(policyId: string | null): void {
    const { value, valueHours, valueMinutes } = this.form.controls;
    const used = this.countsHours(policyId) ? [valueHours, valueMinutes] : [value];
    for (const control of [value, valueHours, valueMinutes]) control[used.includes(control) ? 'enable' : 'disable']();
  }
}
