/*
 * Defines the controls of the 2020 W-4 form, the conversion of saved settings into its values, and
 * the sum claimed for dependents. createW4Form gives an empty form, which formValueOf's result can
 * be patched into; claimedDependentsTotal then recalculates the amount as its parts change.
 * Nothing here keeps state, so these functions can be used without a component.
 */
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { roundDecimal } from '@tovira/ui/formats/round-decimal';
import { NO_FILING_STATUS, type FederalTaxSettings, type FilingStatus } from '../model-my-pay-api';

export const MAX_CLAIMED_AMOUNT = 999_999_999_999;

/** Step 3 of the W-4, the newest form first. */
const AMOUNTS_PER_DEPENDENT = [
  { from: 2026, child: 2200, other: 500 },
  { from: 0, child: 2000, other: 500 },
];

/**
 * Null means that nothing was entered; it counts as 0 in the sum.
 */
export type DependentOperands = Record<'qualifyingChildren' | 'otherDependents' | 'otherTaxCredits', number | null>;

export function claimedDependentsTotal(
  { qualifyingChildren, otherDependents, otherTaxCredits }: DependentOperands,
  taxYear: number,
): number {
  // The first row whose start year has been reached wins, so the rows must stay in descending
  // order: 2026 gives 2200 per child, 2025 gives 2000. The row from 0 matches every real year,
  // which justifies the non-null assertion.
  const { child, other } = AMOUNTS_PER_DEPENDENT.find(({ from }) => taxYear >= from)!;
  // For 2025, 2 children, 1 other dependent and 150.50 in credits give 4000 + 500 + 150.50 =
  // 4650.50.
  return roundDecimal((qualifyingChildren ?? 0) * child + (otherDependents ?? 0) * other + (otherTaxCredits ?? 0), 2);
}

/**
 * A nonNullable control goes back to its initial value on reset instead of to null, and its type
 * excludes null.
 */
const held = <Value>(value: Value) => new FormControl(value, { nonNullable: true });

/**
 * The yes/no questions may hold null so that "not answered" differs from "No". exemptFromIncomeTax
 * starts that way and is required, so a new form is invalid until it is answered.
 */
export const createW4Form = () =>
  new FormGroup({
    selectorFilingStatus: held<string>(''),
    hasTwoJobs: new FormControl(false),
    federalFilingStatus: held<string>(NO_FILING_STATUS),
    exemptFromTaxes: held<boolean>(false),
    exemptFromIncomeTax: new FormControl<boolean | null>(null, Validators.required),
    socTaxExempt: held<boolean>(false),
    medicareTaxExempt: held<boolean>(false),
    has2020FederalW4Field: held<boolean>(true),
    qualifyingChildren: new FormControl<number | null>(null),
    otherDependents: new FormControl<number | null>(null),
    otherTaxCredits: new FormControl<number | null>(null),
    dependentAmount: new FormControl(0, { nonNullable: true, validators: Validators.max(MAX_CLAIMED_AMOUNT) }),
    otherIncome: new FormControl(0),
    deductionAmount: new FormControl(0),
    additionalWithholding: new FormControl(0),
    hasIncomeUnder: new FormControl<boolean | null>(null),
    hasMultipleJobs: new FormControl<boolean | null>(null),
  });

export type W4FormValue = ReturnType<ReturnType<typeof createW4Form>['getRawValue']>;

/**
 * Turns saved settings into form answers. Missing exemption flags become false, which counts as an
 * answered "No", so the questions after it are shown for saved settings that have a filing status.
 */
export function formValueOf(
  settings: Partial<FederalTaxSettings>,
  statuses: readonly FilingStatus[],
): Partial<W4FormValue> {
  const { filingStatus = NO_FILING_STATUS } = settings;
  const exemptFromIncomeTax = !!settings.exemptFromIncomeTax;
  const socTaxExempt = !!settings.socTaxExempt;
  const medicareTaxExempt = !!settings.medicareTaxExempt;
  const dependentAmount = settings.dependentAmount ?? 0;
  const { qualifyingChildren = null, otherDependents = null, otherTaxCredits = null } = settings;
  // If only the total is known, it must stay when the employee adds something.
  const isOnlyTotalKnown = [qualifyingChildren, otherDependents, otherTaxCredits].every(part => part === null);
  // Undoes what setFilingStatusCode derives: a saved 'M2' that is the two-jobs code of status 'M'
  // selects 'M' and sets hasTwoJobs. A code that matches no such status is used as it is.
  const withTwoJobs = statuses.find(status => status.twoJobsFilingStatusCode === filingStatus);
  const code = withTwoJobs?.filingStatusCode ?? filingStatus;
  // A total of 2500 without parts is put in otherTaxCredits, so adding one child in 2025 gives
  // 4500 and not 2000. hasIncomeUnder becomes true or null, as a zero amount doesn't prove that
  // the employee answered "No".
  return {
    selectorFilingStatus: code === NO_FILING_STATUS ? '' : code,
    hasTwoJobs: !!withTwoJobs,
    hasMultipleJobs: exemptFromIncomeTax ? null : !!withTwoJobs,
    hasIncomeUnder: dependentAmount > 0 || null,
    exemptFromIncomeTax,
    exemptFromTaxes: socTaxExempt || medicareTaxExempt,
    socTaxExempt,
    medicareTaxExempt,
    qualifyingChildren,
    otherDependents,
    otherTaxCredits: isOnlyTotalKnown && dependentAmount ? dependentAmount : otherTaxCredits,
    dependentAmount,
    otherIncome: settings.otherIncome ?? 0,
    deductionAmount: settings.deductionAmount ?? 0,
    additionalWithholding: settings.additionalWithholding ?? 0,
  };
}
