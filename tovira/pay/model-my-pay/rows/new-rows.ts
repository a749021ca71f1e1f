/*
 * Builds blank earnings and deductions under a record id that the caller chooses, and turns the
 * category code held by the form back into a full tax category.
 */
import type { Deduction, Earning, TaxCategory } from '../model-my-pay-api';
import { DeductionPayType, EarningPayType } from '../pay-types';

/** The form holds only the code of the tax category. */
export type DeductionFormValue = Omit<Deduction, 'taxCategory'> & { taxCategory: string };

/**
 * Each field needs a value here, even an unused one, because `rowGroupOf` creates controls from
 * the entries of this object. A field left out would have no control in the row.
 */
export const newEarning = (recordId: number): Earning => ({
  recordId,
  description: '',
  payType: EarningPayType.FlatAmount,
  flatAmount: 0,
  hours: 0,
  payRate: 0,
  calculatedAmount: 0,
  regularPay: false,
  taxExempt: false,
  exemptFromFIT: false,
  exemptFromState: false,
  exemptFromLocal: false,
  exemptFromSOC: false,
  exemptFromMED: false,
  isSupplementalWages: false,
  taxCategory: '',
  taxReportingType: '',
  fromLastPayStatement: false,
});

export const newDeduction = (recordId: number): Deduction & { taxCategory: TaxCategory } => ({
  recordId,
  code: '',
  description: '',
  payType: DeductionPayType.FLAT_AMOUNT,
  flatAmount: 0,
  rateOrPct: 0,
  calcMethod: '',
  calculatedAmount: 0,
  taxCategory: { code: 'VOL', description: 'Voluntary withholding' },
  fromLastPayStatement: false,
});

/**
 * For a code that is not in `categories`, the deduction's own description stands in for that of
 * the category.
 */
export const taxCategoryOf = (
  { taxCategory: code, description }: DeductionFormValue,
  categories: readonly TaxCategory[],
): TaxCategory => ({
  code,
  description: categories.find(category => category.code === code)?.description ?? description,
});
