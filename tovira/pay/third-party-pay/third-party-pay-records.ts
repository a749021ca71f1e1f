/*
 * Defines the statement as the app uses it and the view that the summary component draws. A single
 * statement goes straight into toStatementView; a year's summary is first given the shape of a
 * statement, so both end up in the same view. The rules for amounts that Vantrel doesn't know are
 * kept here too.
 */
import { roundDecimal } from '@tovira/ui/formats/round-decimal';
import type { PayCategory, PayCurrency } from '../statements/pay-statements-api';
import { VANTREL, type ThirdPartyPayAnswer, type YearSummary } from './third-party-pay-api';

export interface ThirdPartyPayStatement extends Omit<ThirdPartyPayAnswer, 'payDate'> {
  payDate: Date;
}

/** One statement, or the sum of a year's. */
type ThirdPartyPayTotals = Omit<ThirdPartyPayStatement, 'payId' | 'payDate'>;

export interface ThirdPartyPayStatementView extends PayCurrency {
  companyName: string;
  dateRange: { start: string; end: string } | null;
  /**
   * A category may be missing altogether, which differs from one that is present with a null
   * amount.
   */
  summary: Partial<Record<PayCategory, { amount: number | null }>>;
  isPayrollInUsa: boolean;
  isSourceSystemVantrel: boolean;
}

/**
 * Zero is a known amount, so 0 gives false; -10, null, undefined and NaN give true.
 */
export const isNullOrNegative = (amount: unknown) => !(typeof amount === 'number' && amount >= 0);

/** The net pay isn't known, so only the date is shown. */
export const showingYearOnly = ({ sourceSystem, netPay }: ThirdPartyPayStatement) =>
  sourceSystem === VANTREL && isNullOrNegative(netPay);

/**
 * Converts only the first summary, so callers with several currencies must call it once for each.
 * An empty list throws. What a year doesn't tell is set to null.
 */
export function toStatementFromYearSummary(summaries: readonly YearSummary[], coid: string): ThirdPartyPayTotals {
  if (!summaries.length) throw new Error('No summary provided');
  const [{ currencyCode, summary }] = summaries;
  return {
    coid,
    companyName: summary.companyName,
    currencyCode,
    netPay: summary.totalNetPayAmounts,
    earningsSummary: summary.totalEarnings,
    deductionsSummary: summary.totalEmployeeDeductions,
    taxesSummary: summary.totalEmployeeTaxes,
    cultureIsoCode: null,
    isPayrollInUsa: null,
    sourceSystem: null,
    beginPayPeriod: null,
    endPayPeriod: null,
    earnings: null,
    deductions: null,
    payDistributions: null,
    taxes: null,
  };
}

export function toStatementView(statement: ThirdPartyPayTotals): ThirdPartyPayStatementView {
  const {
    companyName,
    currencyCode,
    currencySymbol,
    cultureIsoCode,
    beginPayPeriod: start,
    endPayPeriod: end,
  } = statement;
  // Undefined without a list of earnings. Items without hours count as 0, so 7.5, none and 8 add
  // up to 15.5.
  const hours = statement.earnings?.reduce((sum, { hours = 0 }) => sum + hours, 0);
  // The four amounts always get their key, even when null, but the hours are added only if their
  // sum isn't zero. The date range needs both of its ends.
  return {
    companyName,
    currencyCode,
    currencySymbol,
    cultureIsoCode,
    dateRange: start && end ? { start, end } : null,
    summary: {
      GROSS_PAY: { amount: statement.earningsSummary },
      DEDUCTIONS: { amount: statement.deductionsSummary },
      TAXES: { amount: statement.taxesSummary },
      NET_PAY: { amount: statement.netPay },
      ...(hours && { TOTAL_HOURS: { amount: roundDecimal(hours, 2) } }),
    },
    // A year's summary doesn't name the payroll; without its taxes its figures would not add up.
    isPayrollInUsa: statement.isPayrollInUsa ?? !!statement.taxesSummary,
    isSourceSystemVantrel: statement.sourceSystem === VANTREL,
  };
}
