import type { PayCurrency, PayItem } from '../statements/pay-statements-api';

export const ThirdPartyPayPath = {
  /** The latest statements of all of the user's companies. */
  recent: '/api/v1/third-party-pay/statements',
  history: '/api/v1/third-party-pay/:coId/statements',
  yearSummary: '/api/v1/third-party-pay/:coId/years/:year',
  one: '/api/v1/third-party-pay/:coId/statements/:payId',
  pdf: '/api/v1/third-party-pay/:coId/statements/:payId/pdf',
} as const;

/** This source system sends a negative amount, or none, if it doesn't know the amount. */
export const VANTREL = 'VANTREL';

/** Days are "YYYY-MM-DD". Only the answer for one statement has the lists. */
export interface ThirdPartyPayAnswer extends PayCurrency {
  coid: string;
  payId: string;
  payDate: string;
  companyName: string;
  isPayrollInUsa: boolean | null;
  sourceSystem: string | null;
  beginPayPeriod: string | null;
  endPayPeriod: string | null;
  netPay: number | null;
  earningsSummary: number | null;
  deductionsSummary: number | null;
  taxesSummary: number | null;
  earnings?: PayItem[] | null;
  deductions?: PayItem[] | null;
  employerDeductions?: PayItem[] | null;
  payDistributions?: PayItem[] | null;
  taxes?: PayItem[] | null;
}

export interface YearSummary {
  currencyCode: string;
  summary: {
    companyName: string;
    totalNetPayAmounts: number;
    totalEarnings: number;
    totalEmployeeDeductions: number;
    totalEmployeeTaxes: number;
  };
}
