export const PayStatementsPath = {
  summary: '/api/v1/pay/summary',
  /** With the query `page`, counted from 1. */
  list: '/api/v1/pay/statements',
  one: '/api/v1/pay/statements/:coid/:payId',
  pdf: '/api/v1/pay/statements/:coid/:payId/pdf',
} as const;

export enum PayFrequency {
  DAILY = 'D',
  BI_WEEKLY = 'B',
  MONTHLY = 'M',
  SEMI_MONTHLY = 'S',
  NFL_17_WEEKLY = 'T',
  WEEKLY = 'W',
}

export enum PtoType {
  Hours = 'Hours',
  Currency = 'Currency',
}

export type PayCategory = 'GROSS_PAY' | 'DEDUCTIONS' | 'TAXES' | 'NET_PAY' | 'TOTAL_HOURS';

export interface PayAmount {
  amount: number;
  /** The sum of the calendar year, this statement included. */
  ytdAmount?: number;
}

export interface PayItem extends PayAmount {
  code?: string;
  name: string;
  hours?: number;
  /** For an hour. */
  rate?: number;
}

export interface PayInsight {
  title: string;
  /** HTML, to be sanitised. */
  message: string;
}

export interface PayStatementDetails {
  summary: Partial<Record<PayCategory, PayAmount>>;
  earnings: PayItem[];
  deductions: PayItem[];
  taxes: PayItem[];
  directDeposit: PayItem[];
  paidTimeOff: { type: PtoType; name: string; amount: number }[];
  insights: PayInsight[];
}

/** In which currency amounts are, and how they are written. */
export interface PayCurrency {
  currencyCode?: string | null;
  currencySymbol?: string | null;
  cultureIsoCode?: string | null;
}

/** Days are "YYYY-MM-DD". Only the answer for one statement has `details`. */
export interface PayStatementAnswer extends PayCurrency {
  payId: string;
  coid: string;
  payDate: string;
  beginPayPeriod?: string;
  endPayPeriod?: string;
  netPay: number;
  hours?: number | null;
  companyName?: string;
  /** What is empty may be missing. */
  details?: { [Name in keyof PayStatementDetails]?: PayStatementDetails[Name] | null } | null;
}

export interface PaySummaryAnswer {
  nextPayDate?: string | null;
  statements?: PayStatementAnswer[] | null;
}

export interface PayStatementsPageAnswer {
  /** Newest first. */
  statements?: PayStatementAnswer[] | null;
  hasMore?: boolean;
}
