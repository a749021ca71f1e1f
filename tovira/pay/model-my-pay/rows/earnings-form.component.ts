/*
 * Keeps an editable list of earnings in a form array, with one group of controls for each record.
 * A new list from the parent rebuilds the rows, and after that the user's additions, deletions and
 * edits go straight into the same array. `earningsArray` reads the records back from it. The base
 * class supplies the highest record id so far, the required messages, and the focus and status
 * text after a row comes or goes.
 */
import { Component, input, type OnChanges } from '@angular/core';
import { FormArray, FormGroup, Validators } from '@angular/forms';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import type { Earning } from '../model-my-pay-api';
import { ModelSelectComponent } from '../model-select.component';
import { EarningPayType } from '../pay-types';
import { newEarning } from './new-rows';
import { enableIf, rowGroupOf, RowsForm, type RowGroup } from './rows-form';

const EXEMPTIONS = [
  { name: 'exemptFromFIT', label: 'mobile.pay.modelMyPay.federalIncomeTax' },
  { name: 'exemptFromState', label: 'mobile.pay.modelMyPay.stateIncomeTax' },
  { name: 'exemptFromLocal', label: 'pellora.localTaxes' },
  { name: 'exemptFromSOC', label: 'mobile.pay.modelMyPay.socialSecurity' },
  { name: 'exemptFromMED', label: 'mobile.pay.modelMyPay.employeeMedicare' },
] as const;

@Component({
  selector: 'pla-model-my-pay-earnings-form',
  imports: [ModelSelectComponent, PlaForms, PlaSharedModule],
  templateUrl: './earnings-form.component.html',
  styleUrl: './rows-form.css',
})
export class ModelMyPayEarningsFormComponent extends RowsForm implements OnChanges {
  readonly earnings = input.required<readonly Earning[]>();

  readonly AMOUNT_MIN_VALUE = -999999999.99;
  readonly HOURS_MIN_VALUE = -999999999;
  readonly HOURS_MAX_VALUE = 99999.9999;
  readonly RATE_MIN_VALUE = 0;
  readonly RATE_MAX_VALUE = 1e14;
  readonly PayType = EarningPayType;
  readonly form = new FormGroup({ earnings: new FormArray<RowGroup<Earning>>([]) });
  protected readonly rows = this.form.controls.earnings;
  protected readonly exemptions = EXEMPTIONS;
  protected readonly payTypes = [
    { value: EarningPayType.FlatAmount, label: { translationKey: 'mobile.pay.flatAmount' } },
    { value: EarningPayType.HoursPayRate, label: { translationKey: 'mobile.pay.modelMyPay.hoursTimesRate' } },
  ];

  /**
   * Uses the raw value because `value` leaves out disabled controls. A flat amount row, for
   * example, still returns its `hours` and `payRate`, so each entry is a complete record.
   */
  get earningsArray(): Earning[] {
    return this.rows.getRawValue();
  }

  /**
   * Clears first, or the old rows would stay beside the new ones. Edits that the parent did not
   * put into its new list are lost here, while `currentMaxRecordId` is kept.
   */
  ngOnChanges(): void {
    this.rows.clear();
    this.earnings().forEach(earning => this.addRow(earning));
  }

  addEarning(): void {
    // With records 0 and 3 loaded the new id is 4; in a list that never had a row it is 0, as the
    // counter starts at -1.
    const earning = newEarning(this.currentMaxRecordId + 1);
    this.rows.markAsDirty();
    this.addRow(earning);
    const earningHeader = this.headerOf(earning, this.rows.length - 1);
    this.announceAdded(
      earning.recordId,
      this.translation.instant('mobile.pay.modelMyPay.earningAddedStatus', { earningHeader }),
    );
  }

  /**
   * The index and the id must point to the same record. A call whose index no longer fits the list
   * does nothing.
   */
  deleteEarning(index: number, recordId: number): void {
    const earning = this.earningsArray.at(index);
    if (earning?.recordId !== recordId) return;
    const status = this.translation.instant('mobile.pay.modelMyPay.earningDeletedStatus', {
      earningHeader: this.headerOf(earning, index),
    });
    this.rows.markAsDirty();
    this.rows.removeAt(index);
    // After the removal the next row has taken this index, so it is tried first, then the row
    // before, then the add button. Deleting the last of three rows (index 2) thus moves on to
    // header 1.
    this.announceDeleted(status, [
      `earning-header-id-${index}`,
      `earning-header-id-${index - 1}`,
      'add-earning-button-id',
    ]);
  }

  setErrorMessages(): void {
    this.setRequiredMessages({
      hours: 'pellora.Hours',
      flatAmount: 'pellora.Amount',
      payRate: 'pellora.PayRate',
      description: 'pellora.Description',
    });
  }

  /**
   * A description of only spaces counts as empty, and the row is then named by its position: index
   * 0 gives number 1.
   */
  protected headerOf({ description }: Earning, index: number): string {
    return description.trim() || this.translation.instant('mobile.pay.modelMyPay.earningNumber', { index: index + 1 });
  }

  private addRow(earning: Earning): void {
    const row = rowGroupOf(earning);
    const { description, payType, flatAmount, hours, payRate, taxExempt } = row.controls;
    // Only the fields of the chosen pay type stay enabled, so an empty `payRate` can't make a flat
    // amount row invalid.
    const followPayType = () => {
      enableIf(payType.value === EarningPayType.FlatAmount, flatAmount);
      enableIf(payType.value === EarningPayType.HoursPayRate, hours, payRate);
    };
    // `valueChanges` doesn't emit the value a control starts with, so the first run has to be made
    // by hand.
    followPayType();
    payType.valueChanges.subscribe(followPayType);
    // Overwrites all the single exemptions, but only when the switch changes. A loaded record with
    // a mix of exemptions keeps it until then.
    taxExempt.valueChanges.subscribe(isExempt =>
      EXEMPTIONS.forEach(({ name }) => row.controls[name].setValue(isExempt)),
    );
    description.addValidators(Validators.maxLength(this.descriptionMaxLength));
    // Disabling also takes the description out of validation, so a record from the last pay
    // statement can't fail on a text the user is unable to edit.
    enableIf(!earning.fromLastPayStatement, description);
    this.currentMaxRecordId = Math.max(this.currentMaxRecordId, earning.recordId);
    this.rows.push(row);
  }
}
