/*
 * Puts the values of the model form on top of the last regular pay, which gives the statement to
 * be calculated. A section whose form is missing keeps what the last pay had, and so do federal
 * elections that were left empty. Rows are handled in updatePayStatement, W-4 elections in
 * electionsOf, and stateElectionsOf decides between the possible state forms. The inputs
 * themselves are not modified.
 */
import { Injectable } from '@angular/core';
import type { WithAllFields } from '@tovira/core/http/with-all-fields';
import type { W4FormValue } from './federal/w4-form';
import type {
  Deduction,
  Earning,
  FederalTaxSettings,
  LastRegularPaySetting,
  LocalTax,
  ModelledPayStatement,
  StateTaxSettings,
  StateTaxValue,
  TaxCategory,
} from './model-my-pay-api';
import { taxCategoryOf, type DeductionFormValue } from './rows/new-rows';
import { mapTaxInputsToTaxSettings } from './state/state-tax-inputs';

/** The raw value of the model form. A form that is not shown is missing. */
interface ModelFormValue {
  earningsForm?: { earnings: Earning[] };
  deductionsForm?: { deductions: DeductionFormValue[] };
  federalTaxesForm?: W4FormValue;
  workStateForm?: { stateAbbreviation: string; useFederalElections: boolean };
  stateW4Form?: W4FormValue;
  stateTaxesForm?: Record<string, StateTaxValue>;
  localTaxesForm?: { taxes: { localTaxes: LocalTax[] } };
}

/**
 * Without providedIn, the service exists only where it is listed as a provider, as forRoot of the
 * module does.
 */
@Injectable()
export class PaySettingsAggregatorService {
  /** The last regular pay with the user's changes. */
  updatePayStatement(
    { payStatement: last }: LastRegularPaySetting,
    form: ModelFormValue,
    taxCategories: readonly TaxCategory[],
    lastDeductions: readonly Deduction[],
    usingLatestStateTaxForm: boolean,
  ): Promise<ModelledPayStatement> {
    // The form decides which rows exist and in what order, so deleted deductions drop out. Their
    // earlier data is found by record id, because positions shift with each deletion.
    const deductions = form.deductionsForm?.deductions.map(row => {
      const before = lastDeductions.find(({ recordId }) => recordId === row.recordId);
      // A row holds only the category code, or an empty text for none. If it still matches, the
      // earlier category is kept as it was, be it missing or no longer among the choices. Only
      // another code is looked up.
      const hasSameCategory = !!before && (before.taxCategory?.code ?? '') === row.taxCategory;
      const taxCategory = hasSameCategory ? before.taxCategory : taxCategoryOf(row, taxCategories);
      // The order matters: the row overrides the earlier data, and the category must follow the
      // row, whose own field is just a code.
      return { ...before, ...row, taxCategory, flatAmount: row.flatAmount ?? 0, rateOrPct: row.rateOrPct ?? 0 };
    });
    // Only a missing form falls back on the last pay. If the user has deleted all deductions, the
    // empty list is sent as it is.
    return Promise.resolve({
      ...last,
      earnings: form.earningsForm?.earnings.map(earningOf) ?? last.earnings,
      deductions: deductions ?? last.deductions,
      federalTaxSettings: isAnswered(form.federalTaxesForm)
        ? electionsOf(form.federalTaxesForm)
        : last.federalTaxSettings,
      stateAbbreviation: form.workStateForm?.stateAbbreviation ?? last.stateAbbreviation,
      stateTaxSettings: usingLatestStateTaxForm ? stateElectionsOf(form, last) : last.stateTaxSettings,
      localTaxes: form.localTaxesForm?.taxes.localTaxes ?? last.localTaxes,
    });
  }
}

/** Employees without elections see an empty form, and may leave it empty. */
const isAnswered = (form: W4FormValue | undefined): form is W4FormValue =>
  !!form?.exemptFromIncomeTax || !!form?.selectorFilingStatus;

/** The fields of the other pay type may have been left empty. */
const earningOf = (row: Earning): Earning => ({
  ...row,
  flatAmount: row.flatAmount ?? 0,
  hours: row.hours ?? 0,
  payRate: row.payRate ?? 0,
});

/**
 * Serves both the federal and the state W-4. Three amounts left empty become 0, whereas the fields
 * about dependents and credits pass through unchanged.
 */
const electionsOf = (form: W4FormValue): WithAllFields<FederalTaxSettings> => ({
  filingStatus: form.federalFilingStatus,
  has2020FederalW4: form.has2020FederalW4Field,
  exemptFromIncomeTax: !!form.exemptFromIncomeTax,
  socTaxExempt: form.socTaxExempt,
  medicareTaxExempt: form.medicareTaxExempt,
  qualifyingChildren: form.qualifyingChildren,
  otherDependents: form.otherDependents,
  otherTaxCredits: form.otherTaxCredits,
  dependentAmount: form.dependentAmount,
  otherIncome: form.otherIncome ?? 0,
  deductionAmount: form.deductionAmount ?? 0,
  additionalWithholding: form.additionalWithholding ?? 0,
  // Only on earlier forms.
  allowances: undefined,
});

/**
 * A form of the state's own comes first, then an answered W-4 for the state, and otherwise the
 * choice to use the federal elections counts.
 */
function stateElectionsOf(
  { workStateForm, stateW4Form, stateTaxesForm }: ModelFormValue,
  { stateAbbreviation, stateTaxSettings: last }: ModelledPayStatement,
): StateTaxSettings | null {
  if (stateTaxesForm) return { useFederalElections: false, ...mapTaxInputsToTaxSettings(stateTaxesForm) };
  if (isAnswered(stateW4Form)) {
    const elections = electionsOf(stateW4Form);
    // State settings name the exemption differently, so it is given under both names.
    return { ...elections, useFederalElections: false, exempt: elections.exemptFromIncomeTax };
  }
  // Missing elections count as using the federal ones, and elections without the flag as not using
  // them: null gives true, and an additionalWithholding of 40 alone gives false. If state and
  // choice are both as before, the last settings go back untouched, even null. Without a work
  // state form the result is the federal elections.
  const isUnchanged =
    workStateForm?.stateAbbreviation === stateAbbreviation &&
    workStateForm.useFederalElections === (last?.useFederalElections ?? !last);
  return isUnchanged ? last : { useFederalElections: true };
}
