/*
 * Edits the three values of a donation and hands them to the enclosing form's component on
 * request. On init the controls are filled from the donation being changed, or with the first
 * company and its first date for a new one. From then on the company control leads: a new value
 * updates the company signal, from which the date choices and the currency follow, and a
 * subscription fits the chosen date to that company. The parent calls submit() for the values and,
 * when editing, changes() for the difference from what was first shown.
 */
import { Component, computed, inject, input, signal, viewChild, type OnInit } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { changesOf } from '@tovira/core/http/record-writes';
import { PlaForms, PlaSharedModule, SelectorMode, type FormItemComponent } from '@tovira/ui';
import { PayMoneyPipe } from '../../shared/pay-money.pipe';
import { MAX_DONATION_AMOUNT, type Donation, type DonationCompany, type DonationDetails } from '../giving-api';
import { CorePreferenceDatePipe, isSameDay } from '../giving-formats';
import { PresetAmountInputComponent } from './preset-amount-input.component';

/** Amount, company and first pay date, as a part of the enclosing form. */
@Component({
  selector: 'pla-donation-details-form',
  imports: [PayMoneyPipe, PlaForms, PlaSharedModule, PresetAmountInputComponent],
  providers: [CorePreferenceDatePipe],
  template: `
    @let amountLabel = 'mobile.giving.donationAmount' | translate;
    <form [formGroup]="form" [nestedForm]="formName()">
      <pla-form-item [wrapInItem]="false" [showMessage]="!otherIsSelected()">
        <pla-preset-amount-input
          formControlName="amount"
          [label]="amountLabel + ' *'"
          [presetAmounts]="presetAmounts"
          [currencyCode]="company()?.currencyCode"
          (showingAmountInput)="selectedOtherChip($event)" />
      </pla-form-item>
      @if (otherIsSelected()) {
        <pla-form-item
          #freeAmount
          [messages]="{
            required: 'mobile.input.validation.required' | translate: { label: amountLabel },
            min: 'mobile.giving.amountMustBeGreaterThan0' | translate,
            max:
              'mobile.common.fieldCannotBeGreaterThan'
              | translate: { field: amountLabel, amount: maxAmount | payMoney: company() ?? {} | async },
          }">
          <pla-currency-input
            formControlName="amount"
            required
            [label]="amountLabel"
            [currencyCode]="company()?.currencyCode" />
        </pla-form-item>
      }
      @if (companies().length) {
        <pla-form-item>
          <pla-select
            formControlName="companyId"
            required
            [label]="'pellora.Company' | translate"
            [config]="companyChoices()" />
          <p>{{ 'mobile.giving.companySelectInfo' | translate }}</p>
        </pla-form-item>
      }
      @if (company()) {
        <pla-form-item>
          <pla-select
            formControlName="deductionStartDate"
            required
            [label]="'mobile.giving.deductionStartDate' | translate"
            [config]="dateChoices()" />
        </pla-form-item>
      }
    </form>
  `,
})
export class DonationDetailsFormComponent implements OnInit {
  private readonly dates = inject(CorePreferenceDatePipe);
  private readonly freeAmount = viewChild<FormItemComponent>('freeAmount');

  readonly formName = input.required<string>();
  readonly companies = input.required<DonationCompany[]>();
  /** The donation that is being changed. */
  readonly donation = input<Donation>();

  /**
   * What the controls held at the end of ngOnInit; the baseline for changes().
   */
  private shown: Partial<DonationDetails> = {};
  protected readonly presetAmounts = [5, 10, 25, 50];
  protected readonly maxAmount = MAX_DONATION_AMOUNT;
  /**
   * The chips and the free input are bound to the same amount control. While this is true, the
   * item around the chips hides its message, so that an error appears once, at the free input.
   */
  protected readonly otherIsSelected = signal(false);
  /**
   * The control names match the keys of DonationDetails, which the satisfies clause enforces and
   * the casts of getRawValue() rely on. The validators read maxAmount at once, so that field has
   * to stay above this one. An amount of 0 fails, 0.01 passes.
   */
  protected readonly form = new FormGroup({
    amount: new FormControl<number | null>(null, [
      Validators.required,
      Validators.min(0.01),
      Validators.max(this.maxAmount),
    ]),
    companyId: new FormControl<string | null>(null, Validators.required),
    deductionStartDate: new FormControl<string | null>(null, Validators.required),
  } satisfies Record<keyof DonationDetails, FormControl>);

  /**
   * valueChanges doesn't replay, so this is undefined until ngOnInit sets the form. toSignal
   * subscribes right here, ahead of the constructor's subscription, so company() already gives the
   * new company when the date is fitted to it.
   */
  private readonly companyId = toSignal(this.form.controls.companyId.valueChanges);
  protected readonly company = computed(() => this.companies().find(({ companyId }) => companyId === this.companyId()));
  protected readonly companyChoices = computed(() => ({
    mode: SelectorMode.SINGLE_SELECT,
    options: this.companies().map(({ companyId, companyName }) => ({
      value: companyId,
      label: { value: companyName },
    })),
  }));
  protected readonly dateChoices = computed(() => ({
    mode: SelectorMode.SINGLE_SELECT,
    title: { translationKey: 'mobile.giving.deductionStartDateHeader' },
    options: this.datesOf(this.company()).map(date => ({
      value: date,
      label: { value: this.dates.transform(date) },
    })),
  }));

  constructor() {
    const { companyId, deductionStartDate } = this.form.controls;
    // Keeps the chosen day if the new company offers it, but in that company's own string, so that
    // the select finds its option. Otherwise the date becomes null and the required validator
    // blocks a submit. When the user then returns to the company of a donation being changed, the
    // null falls through to the donation's date, which is selected again.
    companyId.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => {
      const date = deductionStartDate.value ?? this.donation()?.donationDate ?? '';
      deductionStartDate.reset(this.datesOf(this.company()).find(offered => isSameDay(offered, date)) ?? null);
    });
  }

  ngOnInit(): void {
    const [donation, companies] = [this.donation(), this.companies()];
    // The gateway may not tell from which pay a donation is taken. Another company's would be wrong.
    const mayBeAny = !donation || (!donation.companyId && companies.length === 1);
    // If a donation names no company and there are several, nothing matches: the company stays
    // empty and the user must choose.
    const company = mayBeAny ? companies.at(0) : companies.find(({ companyId }) => companyId === donation.companyId);
    // Set the date first: setting the company clears a date that the company doesn't offer.
    this.form.setValue({
      amount: donation?.amount ?? null,
      deductionStartDate: donation?.donationDate ?? company?.possibleDeductionDates.at(0) ?? null,
      companyId: company?.companyId ?? null,
    });
    // Read back from the form, not copied from the donation: the subscription may have swapped the
    // date for the offered string of the same day, which must not count as a change by the user.
    this.shown = this.form.getRawValue() as DonationDetails;
  }

  /** What the user has changed. */
  changes(): Partial<DonationDetails> {
    return changesOf(this.shown, this.form.getRawValue() as DonationDetails);
  }

  /** For a submit: the values, or null while something is missing or wrong. */
  submit(): DonationDetails | null {
    // The form has focused the chips. The error is in the free input, which shares their control.
    if (this.form.controls.amount.invalid) this.freeAmount()?.focus();
    return this.form.valid ? (this.form.getRawValue() as DonationDetails) : null;
  }

  /** A donation that is being changed can keep its pay date, even if that is no longer offered. */
  private datesOf(company: DonationCompany | undefined): string[] {
    const [offered, donation] = [company?.possibleDeductionDates ?? [], this.donation()];
    // A donation without a company id counts as belonging to whichever company is asked about.
    const isOwnCompany = !!company && (donation?.companyId ?? company.companyId) === company.companyId;
    // With the 15th and 31st offered and a donation on the 10th, its own company gets the 10th,
    // 15th and 31st; another company gets just its own list. The sort works in place, but on the
    // new array, so the input's list is left alone.
    return donation && isOwnCompany && !offered.some(date => isSameDay(date, donation.donationDate))
      ? [donation.donationDate, ...offered].sort()
      : offered;
  }

  protected selectedOtherChip(isSelected: boolean): void {
    this.otherIsSelected.set(isSelected);
    // The free input opens empty; don't show that as an error yet.
    if (isSelected) this.form.controls.amount.markAsPristine();
  }
}
