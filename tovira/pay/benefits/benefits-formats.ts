import type { Benefit } from './benefits-api';

/** A date in figures. @public */
export const FULL_DATE_WITH_YEAR = 'MM/dd/y';
export const MEDIUM_DATE = 'MMM d, y';
export const EXACTLY_FOUR_DECIMAL_DIGITS = '1.4-4';

/** A new benefit may not have been deducted yet. */
export const isNumber = (amount: unknown): amount is number => typeof amount === 'number';

/** Who is covered and for what sum; empty for a plan that has neither. */
export function formatCoverage({ coverageOption, coverageAmount }: Benefit, money: (amount: number) => string): string {
  return [coverageOption, coverageAmount && money(coverageAmount)].filter(Boolean).join(', ');
}
