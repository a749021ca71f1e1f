/*
 * Lets the user add, change and delete the deductions of the model. The form rows and
 * deductionsArray run in parallel, with one entry for each row in the same order; the array also
 * keeps what a row cannot hold, such as the full tax category. Adding and deleting first copy the
 * typed values into the array and then change both sides. Record ids link the two and are given
 * out from a counter that only rises.
 */
import { Component, computed, input, type OnChanges, type SimpleChanges } from '@angular/core';
import { FormArray, FormGroup } from '@angular/forms';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import type { Deduction, TaxCategory } from '../model-my-pay-api';
import { ModelSelectComponent, type ModelOption } from '../model-select.component';
import { DeductionPayType } from '../pay-types';
import { newDeduction, taxCategoryOf, type DeductionFormValue } from './new-rows';
import { enableIf, rowGroupOf, RowsForm, type RowGroup } from './rows-form';

@Component({
  selector: 'pla-model-my-pay-deductions-form',
  imports: [ModelSelectComponent, PlaForms, PlaSharedModule],
  templateUrl: './deductions-form.component.html',
  styleUrl: './rows-form.css',
})
export class ModelMyPayDeductionsFormComponent extends RowsForm implements OnChanges {
  /**
   * A new array rebuilds all rows, which discards what was typed into them.
   */
  readonly deductions = input.required<readonly Deduction[]>();
  readonly deductionsFromLastPayStatement = input<readonly Deduction[]>([]);
  readonly taxCategories = input<readonly TaxCategory[]>([]);

  readonly AMOUNT_MIN_VALUE = 0;
  readonly PERCENT_MIN_VALUE = 0;
  readonly PERCENT_MAX_VALUE = 100;
  readonly PayType = DeductionPayType;
  /**
   * Rows hold the tax category as a code, not as the object found in a deduction.
   */
  readonly form = new FormGroup({ deductions: new FormArray<RowGroup<DeductionFormValue>>([]) });
  /** The rows as of the last addition or deletion. */
  deductionsArray: Deduction[] = [];
  protected readonly rows = this.form.controls.deductions;
  protected readonly payTypes = [
    { value: DeductionPayType.FLAT_AMOUNT, label: { translationKey: 'mobile.pay.flatAmount' } },
    { value: DeductionPayType.PERCENT, label: { translationKey: 'mobile.pay.modelMyPay.PercentOfGrossPay' } },
  ];
  protected readonly categoryOptions = computed(() => this.taxCategories().map(category => this.optionOf(category)));
  /** Also names the categories of the last pay that cannot be chosen any more. */
  protected readonly fixedCategoryOptions = computed(() =>
    this.deductions().flatMap(({ taxCategory }) => (taxCategory ? [this.optionOf(taxCategory)] : [])),
  );

  /**
   * Only new deductions rebuild the rows; other inputs leave the typed values alone. The list is
   * copied because a deletion later splices it, which must not alter the parent's array.
   */
  ngOnChanges(changes: SimpleChanges): void {
    if (changes['deductions']) {
      this.deductionsArray = [...this.deductions()];
      this.rows.clear();
      this.deductionsArray.forEach(deduction => this.addRow(deduction));
    }
    // The last pay counts too, since a deduction deleted earlier may be missing from the current
    // list. With 3 left of 3 and 7, the next id is 8 and not 4, and 7 is not given out again.
    const ids = [...this.deductionsArray, ...this.deductionsFromLastPayStatement()].map(({ recordId }) => recordId);
    this.currentMaxRecordId = Math.max(this.currentMaxRecordId, this.deductionsArray.length - 1, ...ids);
  }

  addDeduction(): void {
    const deduction = newDeduction(++this.currentMaxRecordId);
    // The typed values are collected before the new deduction joins either side, as the result has
    // one entry for each existing form row.
    this.deductionsArray = [...this.getDeductionsWithFormValues(this.deductionsArray), deduction];
    this.rows.markAsDirty();
    this.addRow(deduction);
    // Must follow addRow, so that the number of rows is also the position of the new one.
    this.announceAdded(
      deduction.recordId,
      this.translation.instant('mobile.pay.modelMyPay.deductionAddedStatus', { index: this.rows.length }),
    );
  }

  deleteDeduction(index: number, recordId: number): void {
    // Index and id must belong to the same row, otherwise nothing is deleted. That covers a call
    // with an index that has gone stale because the rows have shifted.
    if (this.rows.at(index)?.value.recordId !== recordId) return;
    // Copying the form values first makes the announcement use the description as typed. The
    // announcement in turn has to precede the splice, because it looks up the deduction in the
    // array.
    this.deductionsArray = this.getDeductionsWithFormValues(this.deductionsArray);
    this.updateDeleteDeductionStatus(index, recordId);
    this.deductionsArray.splice(index, 1);
    this.rows.markAsDirty();
    this.rows.removeAt(index);
  }

  updateDeleteDeductionStatus(index: number, recordId: number): void {
    const deduction = this.deductionsArray.find(row => row.recordId === recordId);
    if (!deduction) return;
    const status = this.translation.instant('mobile.pay.modelMyPay.deductionDeletedStatus', {
      index: index + 1,
      description: deduction.description,
    });
    // After the removal, the following row takes over the header id with this index. If the last
    // row was deleted there is none, and the second id, which does not depend on a row, remains.
    this.announceDeleted(status, [`deduction-header-${index}`, 'add-deduction']);
  }

  getDeductionsWithFormValues(deductions: readonly Deduction[]): Deduction[] {
    if (!deductions.length) return [];
    // The raw value includes disabled controls. Rows from the last pay have their description, pay
    // type and category disabled, and the plain value would leave these out.
    return this.rows.getRawValue().map(value => {
      const stored = deductions.find(({ recordId }) => recordId === value.recordId);
      // An empty code in the row keeps the stored category, while any other code is looked up
      // among the current categories.
      const taxCategory =
        stored && !value.taxCategory ? stored.taxCategory : taxCategoryOf(value, this.taxCategories());
      return { ...stored, ...value, taxCategory };
    });
  }

  setErrorMessages(): void {
    this.setRequiredMessages({
      flatAmount: 'pellora.Amount',
      rateOrPct: 'mobile.pay.modelMyPay.PercentOfGrossPay',
      description: 'pellora.Description',
    });
  }

  /**
   * A blank description falls back on the position, so the row at index 1 is titled as number 2.
   */
  protected headerOf({ description }: DeductionFormValue, index: number): string {
    return (
      description.trim() || this.translation.instant('mobile.pay.modelMyPay.deductionNumber', { index: index + 1 })
    );
  }

  private optionOf({ code, description }: TaxCategory): ModelOption {
    // A text equal to its key counts as not translated. The description then serves as the label
    // itself, without the prefix.
    const key = `pellora.${description}`;
    const text = this.translation.instant(key);
    return { value: code, label: { value: text && text !== key ? text : description } };
  }

  private addRow(deduction: Deduction): void {
    // The select works with plain texts, so the category is reduced to its code, or to an empty
    // text without one.
    const row = rowGroupOf<DeductionFormValue>({ ...deduction, taxCategory: deduction.taxCategory?.code ?? '' });
    const { description, payType, taxCategory, flatAmount, rateOrPct } = row.controls;
    // Just one of the two amounts is enabled at a time. Angular does not validate disabled
    // controls, so the amount not in use cannot make the form invalid.
    const followPayType = () => {
      enableIf(payType.value === DeductionPayType.FLAT_AMOUNT, flatAmount);
      enableIf(payType.value === DeductionPayType.PERCENT, rateOrPct);
    };
    // The employer has set up what a deduction of the last pay is; only its size can be modelled.
    enableIf(!deduction.fromLastPayStatement, description, payType, taxCategory);
    followPayType();
    // The call before this sets the state for the initial pay type, and the subscription handles
    // later changes. It hangs on the row's own control and goes away together with it.
    payType.valueChanges.subscribe(followPayType);
    this.rows.push(row);
  }
}
