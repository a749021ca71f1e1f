import type { PayFrequency } from '../statements/pay-statements-api';

export const RetirementPath = {
  all: '/api/v1/employees/myself/retirement-plans',
  /** Takes {`data`: `ContributionChange`, `approvers`}. */
  one: '/api/v1/employees/myself/retirement-plans/:deductionCode/companies/:companyId',
} as const;

export enum ContributionType {
  AMOUNT = 'Amount',
  /** Held as a fraction. */
  PERCENT = 'Percent',
  RATE = 'Rate',
  NONE = 'None',
}

export enum ContributionGoalRule {
  YEARLY = 'Y',
  MONTHLY = 'M',
  CONTINUING = 'C',
  RECURRING = 'R',
}

/** Fields that begin with "ee" are the employee's, those with "er" the employer's. Days are "YYYY-MM-DD". */
export interface RetirementPlan {
  companyId: string;
  countryCode?: string;
  currencyCode?: string;
  payFrequency?: PayFrequency;
  deductionCode: string;
  employeeDescription: string;
  inactive?: boolean;
  eePayPerContributionType: ContributionType;
  eePayPerContributionAmt: number;
  erPayPerContributionType: ContributionType;
  erPayPerContributionAmt: number;
  eeYtdContributionAmt: number;
  erYtdContributionAmt: number;
  eeGoalRule: ContributionGoalRule | null;
  /** Null if the employee has no goal yet. */
  eeMaxGoalAmt: number | null;
  eeUseEeRate: boolean;
  eeUseEeRule: boolean;
  /** How the contribution is calculated; may hold HTML, as may the next two. */
  eeFormula?: string | null;
  erFormula?: string | null;
  goalDescription?: string | null;
  deductionStartDate: string;
  deductionStopDate?: string | null;
}

export interface RetirementTotals {
  companyId: string;
  currencyCode?: string;
  eeYtdContributionAmt: number;
  erYtdContributionAmt: number;
}

export interface RetirementAnswer {
  companies: { id: string; name: string }[];
  plans: RetirementPlan[];
  totalsPerCompany: RetirementTotals[];
}

/** Fields that are left out stay the same. */
export interface ContributionChange {
  amountOrPercent?: number;
  eeGoalAmt?: number | null;
}
