/*
 * Lets the user choose a deposit type and, for a fixed amount or a percentage, enter the number
 * that goes with it. A change of type runs through one subscription, which updates the type signal
 * and then resets the number field; the template and the validator both read that signal. The
 * opening values take the same path, after which they are kept as a snapshot for comparison on
 * submit. The parent supplies the other accounts, the types allowed beside them and their sum of
 * percentages.
 */
import { Component, computed, inject, input, signal, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { PlaForms, PlaSharedModule, roundDecimal, SelectorMode } from '@tovira/ui';
import { DirectDepositAllocationType, type DirectDeposit, type DirectDepositAllocation } from '../direct-deposit-api';
import type { DirectDepositTypeOption } from '../direct-deposit-rules';
import { EntireRemainingNamePipe } from '../direct-deposit.pipes';

/** How much an account receives. Its group joins the enclosing form. */
@Component({
  selector: 'pla-direct-deposit-edit-amount-form',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <div nestedForm="directDepositAmountForm" [formGroup]="form">
      <pla-form-item>
        <pla-select
          formControlName="depositType"
          required
          [label]="'mobile.pay.directDeposit.depositType' | translate"
          [config]="choices()" />
        <p>{{ 'mobile.pay.directDeposit.selectAmount' | translate }}</p>
      </pla-form-item>
      @if (type() === Type.DollarAmount) {
        <pla-form-item>
          <pla-currency-input
            formControlName="amountOrPercent"
            required
            [label]="'pellora.Amount' | translate"
            [currencyCode]="currencyCode()"
            [minValue]="0" />
        </pla-form-item>
      } @else if (type() === Type.Percent) {
        <pla-form-item
          [messages]="{
            aboveTheWhole: 'mobile.pay.directDeposit.validation.percentAccountsCannotExceed100' | translate,
          }">
          <pla-percent-input
            formControlName="amountOrPercent"
            required
            [label]="'pellora.Percent' | translate"
            [minValue]="0" />
        </pla-form-item>
      }
    </div>
  `,
})
export class DirectDepositEditAmountFormComponent implements OnInit {
  private readonly names = inject(EntireRemainingNamePipe);

  /** The company's other accounts. */
  readonly directDeposits = input.required<readonly DirectDeposit[]>();
  readonly depositTypes = input.required<readonly DirectDepositTypeOption[]>();
  /** What the other accounts take. */
  readonly currentSumOfPercent = input(0);
  readonly currencyCode = input<string>();
  /** The values that the form starts with. */
  readonly allocation = input<DirectDepositAllocation>();

  /** The values with which the form opened. */
  shown!: { allocation: DirectDepositAllocation };

  protected readonly Type = DirectDepositAllocationType;
  /**
   * Copies the control's value into a signal, so that the template can switch the number field and
   * the validator knows what the number means.
   */
  protected readonly type = signal<DirectDepositAllocationType | null>(null);
  /**
   * The number starts disabled, because no type is chosen yet. For a percentage, the validator
   * adds what the other accounts take: beside 60, an entry of 40 gives 100 and passes, while 40.01
   * gives 100.01 and fails. Rounding to two decimals keeps floating-point noise from rejecting an
   * exact 100.
   */
  protected readonly form = new FormGroup({
    depositType: new FormControl<DirectDepositAllocationType | null>(null, Validators.required),
    amountOrPercent: new FormControl<number | null>({ value: null, disabled: true }, ({ value }) =>
      this.type() === this.Type.Percent && roundDecimal(this.currentSumOfPercent() + value, 2) > 100
        ? { aboveTheWhole: true }
        : null,
    ),
  });
  /**
   * The option for the rest is called the entire amount if there are no other accounts, and the
   * remaining amount otherwise.
   */
  protected readonly choices = computed(() => ({
    mode: SelectorMode.SINGLE_SELECT,
    options: this.depositTypes().map(({ id, translationKey }) => ({
      value: id,
      label: { translationKey: this.names.transform(translationKey, this.directDeposits()) },
    })),
  }));

  constructor() {
    const { depositType, amountOrPercent } = this.form.controls;
    depositType.valueChanges.pipe(takeUntilDestroyed()).subscribe(type => {
      // valueChanges can emit the same type again; without this line, that would reset a number
      // the user has typed.
      if (type === this.type()) return;
      // Must come before the reset below, which runs the validator, and the validator reads this
      // signal.
      this.type.set(type);
      const stored = this.allocation();
      // $50 must not become 50 %.
      const value = stored?.type === type ? stored.value : null;
      // With a stored 25 %, switching to a dollar amount empties the field, and switching back
      // brings the 25 again. The available amount needs no number, so the control is disabled and
      // doesn't count for the form's validity.
      amountOrPercent.reset({ value, disabled: type === this.Type.AvailableAmount });
    });
  }

  /**
   * The inputs can be read from here on, but not yet in the constructor.
   */
  ngOnInit(): void {
    const allocation = this.allocation();
    // A stored type that is no longer on offer isn't preselected, so the required select stays
    // empty and the user has to choose.
    if (this.depositTypes().some(({ id }) => id === allocation?.type))
      this.form.controls.depositType.setValue(allocation!.type);
    // Taken after setValue(), whose subscription has by then filled in the number synchronously.
    this.shown = { allocation: this.value() };
  }

  /** The values of a valid form. */
  value(): DirectDepositAllocation {
    // form.value leaves out disabled controls, so the available amount gets the value 0. The
    // service stores the same 0 for such accounts, so an untouched form compares as unchanged.
    return { type: this.form.value.depositType!, value: this.form.value.amountOrPercent ?? 0 };
  }
}
