/*
 * Works out what is withheld from a single pay. Federal and state settings are turned into the
 * same set of elections, and a country then decides which taxes apply. Income taxes go through one
 * bracket calculation that scales the pay up to a year, taxes it there and divides the result by
 * the pay periods, while social contributions are flat shares of the gross pay. Nothing is kept
 * between calls.
 */
import { type Company, PAY_PERIODS_A_YEAR } from '@stand-ins/records';
import type { FederalTaxSettings, StateTaxSettings } from '@tovira/pay/model-my-pay/model-my-pay-api';
import { roundDecimal } from '@tovira/ui/formats/round-decimal';
import { HOME_STATE, WORK_STATES } from './work-states';

export const cents = (amount: number) => roundDecimal(amount, 2);
export const sumOf = (items: readonly { amount: number }[]) =>
  cents(items.reduce((sum, { amount }) => sum + amount, 0));

export type FilingStatus = 'single' | 'married' | 'headOfHousehold';

/** A person's declarations to one tax authority. Amounts are yearly, except `extraPerPay`. */
export interface Elections {
  filingStatus?: FilingStatus;
  exempt?: boolean;
  multipleJobs?: boolean;
  allowances?: number;
  credits?: number;
  otherIncome?: number;
  deductions?: number;
  extraPerPay?: number;
}

export interface TaxedPay {
  country: Company['country'];
  gross: number;
  /** Deductions that reduce the taxable income. */
  preTax: number;
  periodsAYear?: number;
  federal?: Elections;
  /** Elections for the state or province. */
  state?: Elections;
  /** In the USA, if it isn't the home state. */
  workState?: string;
}

/**
 * Keyed by the first letter of a status code. A code that starts with another letter gives
 * undefined, which incomeTax treats as single.
 */
const STATUSES: Partial<Record<string, FilingStatus>> = { M: 'married', H: 'headOfHousehold' };

/**
 * Reads two facts from one status code: 'M2' becomes married with multiple jobs, because the
 * letter gives the status and a final 2 the second job. An `exempt` of false wins over
 * `exemptFromIncomeTax`, since only a missing value falls through.
 */
export const electionsOf = (w4: Partial<FederalTaxSettings> & StateTaxSettings): Elections => ({
  filingStatus: STATUSES[w4.filingStatus?.[0] ?? ''],
  multipleJobs: w4.filingStatus?.endsWith('2'),
  exempt: w4.exempt ?? w4.exemptFromIncomeTax,
  allowances: (w4.totalAllowancesClaimed ?? 0) + (w4.allowances ?? 0),
  credits: w4.dependentAmount,
  otherIncome: w4.otherIncome,
  deductions: w4.deductionAmount,
  extraPerPay: w4.additionalWithholding,
});

interface Tax {
  code: string;
  name: string;
  amount: number;
}

type Brackets = [from: number, rate: number][];

const ALLOWANCE = 4300;
const STATUS_FACTOR: Record<FilingStatus, number> = { single: 1, headOfHousehold: 1.5, married: 2 };

/** The income tax for one pay. `taxFree` and the brackets are yearly amounts for a single person. */
export function incomeTax(pay: TaxedPay, elections: Elections, taxFree: number, brackets: Brackets): number {
  if (elections.exempt) return 0;
  const { filingStatus = 'single', allowances = 0, credits = 0, otherIncome = 0, deductions = 0 } = elections;
  const periods = pay.periodsAYear ?? PAY_PERIODS_A_YEAR;
  // The factor squeezes the income into the brackets for a single person and stretches the tax
  // back afterwards. Married gives 2, and married with multiple jobs gives 1, the same as single.
  const factor = STATUS_FACTOR[filingStatus] / (elections.multipleJobs ? 2 : 1);
  const income = (pay.gross - pay.preTax) * periods + otherIncome - deductions - allowances * ALLOWANCE;
  const taxable = income / factor - taxFree;
  // Each bracket taxes only the slice between its start and the next one, so the brackets must be
  // in ascending order. Single, 3000 gross in 24 periods: 72,000 less 15,000 leaves 57,000, taxed
  // in the USA as 1200 + 4320 + 1980 = 7500, or 312.50 per pay.
  const yearly = brackets.reduce(
    (sum, [from, rate], index) =>
      sum + rate * Math.max(0, Math.min(taxable, brackets[index + 1]?.[0] ?? Infinity) - from),
    0,
  );
  // Credits can lower the yearly tax to zero but not below it. The extra amount is added after the
  // division because it is already per pay, so it is withheld even if the credits use up the tax.
  return cents(Math.max(0, yearly * factor - credits) / periods + (elections.extraPerPay ?? 0));
}

const US_FEDERAL: Brackets = [
  [0, 0.1],
  [12_000, 0.12],
  [48_000, 0.22],
  [103_000, 0.24],
  [197_000, 0.32],
];
const CANADA_FEDERAL: Brackets = [
  [0, 0.15],
  [41_000, 0.205],
  [98_000, 0.26],
];

/** The taxes for one pay, calculated by much simpler rules than the real ones. */
export function taxesOn(pay: TaxedPay): Tax[] {
  const { gross, federal = {}, state = {} } = pay;
  const share = (rate: number) => cents(gross * rate);
  switch (pay.country) {
    case 'USA': {
      // The state code must be a key of WORK_STATES, or the destructuring throws. A state without
      // `tax` gets no line at all instead of one with a zero.
      const { name, tax } = WORK_STATES.get(pay.workState ?? HOME_STATE)!;
      return [
        { code: 'FIT', name: 'Federal income tax', amount: incomeTax(pay, federal, 15_000, US_FEDERAL) },
        { code: 'SOC', name: 'Social Security', amount: share(0.062) },
        { code: 'MED', name: 'Medicare', amount: share(0.0145) },
        ...(tax
          ? [{ code: 'SIT', name: `${name} income tax`, amount: incomeTax(pay, state, tax[0], [[0, tax[1]]]) }]
          : []),
      ];
    }
    case 'CAN':
      return [
        { code: 'FIT', name: 'Federal income tax', amount: incomeTax(pay, federal, 16_000, CANADA_FEDERAL) },
        { code: 'PIT', name: 'Quebec income tax', amount: incomeTax(pay, state, 18_500, [[0, 0.14]]) },
        { code: 'QPP', name: 'Quebec Pension Plan', amount: share(0.06) },
        { code: 'EI', name: 'Employment Insurance', amount: share(0.0131) },
      ];
    case 'GBR':
      return [
        {
          code: 'FIT',
          name: 'Income tax',
          amount: incomeTax(pay, federal, 12_570, [
            [0, 0.2],
            [37_700, 0.4],
          ]),
        },
        { code: 'NI', name: 'National Insurance', amount: share(0.06) },
      ];
  }
}
