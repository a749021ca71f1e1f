/*
 * Supplies the standing setup of a payroll: what is deducted from each pay, by country, and the
 * accounts that receive the money. Both functions compare the given company id with `company.coid`
 * to tell the main job from a second one, which gets a reduced setup. They return fresh objects,
 * so a caller can change the result without affecting later calls.
 */
import { type Company, currencyOf, type Person } from '@stand-ins/records';
import {
  type DirectDeposit,
  DirectDepositAccountType as Kind,
  DirectDepositAllocationType as Share,
  DirectDepositPaymentApp,
} from '@tovira/pay/direct-deposit/direct-deposit-api';

/** Deducted from every pay: an `amount`, or a `percent` of the gross pay as a fraction. */
export interface Deduction {
  /**
   * Links a statement line to its setup when pay is modelled, so it has to be unique within a
   * country.
   */
  code: string;
  name: string;
  /**
   * Decides whether a second job can have the deduction and, if it is pre-tax, which tax category
   * it gets in a modelled pay.
   */
  kind: 'benefit' | 'retirement';
  preTax: boolean;
  /**
   * An entry has either this or `percent`. The employer's value follows the choice: 0.05 goes with
   * 0.03, both fractions, and 84.5 with 261.3, both amounts.
   */
  amount?: number;
  percent?: number;
  /** The employer's contribution, in the same unit. */
  employer: number;
}

/**
 * The order matters: a second job gets the first retirement entry of its country, so moving ROTH
 * above 401K would change what is deducted there.
 */
const DEDUCTIONS: Record<Company['country'], Deduction[]> = {
  USA: [
    { code: 'MED', name: 'Medical', kind: 'benefit', preTax: true, amount: 84.5, employer: 261.3 },
    { code: 'DEN', name: 'Dental', kind: 'benefit', preTax: true, amount: 11.2, employer: 14.8 },
    { code: 'VIS', name: 'Vision', kind: 'benefit', preTax: true, amount: 3.65, employer: 2.1 },
    { code: '401K', name: '401(k)', kind: 'retirement', preTax: true, percent: 0.05, employer: 0.03 },
    { code: 'ROTH', name: 'Roth 401(k)', kind: 'retirement', preTax: false, amount: 25, employer: 0 },
  ],
  CAN: [
    { code: 'MED', name: 'Extended health', kind: 'benefit', preTax: false, amount: 38.4, employer: 76.8 },
    { code: 'DEN', name: 'Dental', kind: 'benefit', preTax: false, amount: 14.75, employer: 22.1 },
    { code: 'RRSP', name: 'Group RRSP', kind: 'retirement', preTax: true, amount: 90, employer: 45 },
  ],
  GBR: [{ code: 'PEN', name: 'Workplace pension', kind: 'retirement', preTax: true, percent: 0.05, employer: 0.03 }],
};

/** A second job has no benefits, only the first retirement plan. */
export function deductionsOf(company: Company, coid: string): Deduction[] {
  // A deep copy, so that changes to a returned deduction do not reach the shared table.
  const all = structuredClone(DEDUCTIONS[company.country]);
  return coid === company.coid ? all : all.filter(({ kind }) => kind === 'retirement').slice(0, 1);
}

export function accountsOf(company: Company, person: Person, companyId: string): DirectDeposit[] {
  const inCanada = company.country === 'CAN';
  // Fills in an active savings account, and `more` comes last so that it can override any default.
  // The account number depends only on `eeid` and `sequence`, so it is the same at each call: 1
  // and 1 give 7919 + 104729 = 112648, hence 700112648.
  const account = (
    sequence: number,
    description: string,
    type: Share,
    value: number,
    more?: Partial<DirectDeposit>,
  ): DirectDeposit => ({
    companyId,
    sequence,
    description,
    active: true,
    inPrenote: false,
    countryCode: company.country,
    currencyCode: currencyOf(company),
    accountType: Kind.Savings,
    paymentApp: DirectDepositPaymentApp.None,
    bankName: inCanada ? 'Caisse des Forges' : 'Millrace Credit Union',
    ...(inCanada ? { routingNumber: '30512', institutionNumber: '899' } : { routingNumber: '990000013' }),
    accountNumber: String(700_000_000 + ((Number(person.eeid) * 7919 + sequence * 104_729) % 99_999_999)),
    allocation: { type, value },
    ...more,
  });
  // Used in both cases: it is the sole account at a second company and the first of four at the
  // main one.
  const everyday = account(1, 'Everyday', Share.AvailableAmount, 0, { accountType: Kind.Checking });
  // He receives a check from his second company.
  if (companyId !== company.coid) return person.account?.userName === 'owen.castellanos' ? [] : [everyday];
  // The bank fields are set to undefined on purpose. Left out, they would keep the defaults of
  // `account`, and the wallet would appear to belong to a bank.
  const wallet = {
    accountType: Kind.Checking,
    bankName: undefined,
    routingNumber: undefined,
    paymentApp: DirectDepositPaymentApp.PayPal,
  };
  // The list mixes active, prenote and inactive accounts. The percentage is a whole number here,
  // 10 for a tenth, unlike the fractions in `Deduction`.
  return [
    everyday,
    account(2, 'Rainy day fund', Share.Percent, 10),
    account(3, 'Holiday savings', Share.DollarAmount, 50, { inPrenote: true }),
    account(4, inCanada ? 'Old savings' : 'Online wallet', Share.DollarAmount, 25, {
      active: false,
      ...(!inCanada && wallet),
    }),
  ];
}
