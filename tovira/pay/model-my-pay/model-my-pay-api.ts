import type { DeductionPayType, EarningPayType, ModelMyPayFrequency } from './pay-types';

export const ModelMyPayPath = {
  lastRegularPay: '/api/v1/mmp/companies/:companyId/last-regular-pay',
  /** With the query `language`. */
  choices: '/api/v1/mmp/choices',
  calculate: '/api/v1/mmp/calculate',
  currentW4: '/api/v1/mmp/w4/current',
  /** Followed by the form's path. */
  formTemplate: '/api/v1/form-engine/:tenantId/getFormPdfTemplate',
  // These take the query `stateAbbreviation`.
  stateTaxInputs: '/api/v1/mmp/taxes/inputs/latest',
  stateFilingStatuses: '/api/v1/mmp/taxes/filing-statuses',
  countiesWithLocalTaxes: '/api/v1/mmp/taxes/counties',
  /** Also takes `search`. */
  addresses: '/api/v1/mmp/addresses',
  /** With the query `address`. */
  addressTaxes: '/api/v1/mmp/taxes/local',
} as const;

export interface Earning {
  recordId: number;
  description: string;
  payType: EarningPayType;
  flatAmount: number;
  hours: number;
  payRate: number;
  calculatedAmount: number;
  regularPay: boolean;
  taxExempt: boolean;
  exemptFromFIT: boolean;
  exemptFromState: boolean;
  exemptFromLocal: boolean;
  exemptFromSOC: boolean;
  exemptFromMED: boolean;
  isSupplementalWages: boolean;
  taxCategory: string;
  taxReportingType: string;
  fromLastPayStatement: boolean;
}

export interface TaxCategory {
  code: string;
  description: string;
}

export interface Deduction {
  recordId: number;
  code: string;
  description: string;
  payType: DeductionPayType;
  flatAmount: number;
  /** A fraction of the gross pay: 0.05 for 5 %. */
  rateOrPct: number;
  calcMethod: string;
  calculatedAmount: number;
  taxCategory?: TaxCategory | null;
  fromLastPayStatement: boolean;
}

export interface CalculatedLine {
  description: string;
  calculatedAmount: number;
  /** Of a tax. */
  taxType?: string;
}

export interface CalculatedPayStatement {
  earnings: CalculatedLine[];
  deductions: CalculatedLine[];
  taxes: CalculatedLine[];
}

/** The code for "no filing status chosen". */
export const NO_FILING_STATUS = 'T';

export interface FilingStatus {
  filingStatusCode: string;
  text: string;
  /** Applies instead when the two-jobs box is ticked. */
  twoJobsFilingStatusCode?: string;
  hasSpouse?: boolean;
}

/** The elections of a W-4. Amounts are for a year, except `additionalWithholding`. */
export interface FederalTaxSettings {
  filingStatus: string;
  has2020FederalW4: boolean;
  exemptFromIncomeTax?: boolean;
  socTaxExempt?: boolean;
  medicareTaxExempt?: boolean;
  additionalWithholding?: number;
  /** Only on forms before 2020; the rest only on later ones. */
  allowances?: number;
  qualifyingChildren?: number | null;
  otherDependents?: number | null;
  otherTaxCredits?: number | null;
  dependentAmount?: number;
  otherIncome?: number;
  deductionAmount?: number;
}

export type StateTaxValue = string | number | boolean | null | undefined;

/** Only states that use the W-4 have the fields of the federal elections, too. */
export interface StateTaxSettings extends Partial<FederalTaxSettings> {
  useFederalElections?: boolean;
  exempt?: boolean;
  totalAllowancesClaimed?: number | null;
  /** By id, the inputs that only this state has. */
  otherInputs?: Record<string, StateTaxValue>;
}

export enum StateTaxInputType {
  currency = 'currency',
  number = 'number',
  list = 'list',
  boolean = 'boolean',
}

export interface StateTaxInput {
  id: string;
  type: StateTaxInputType;
  /** A translation key. */
  text: string;
  defaultValue?: StateTaxValue;
  options?: { code: string; text: string }[];
  /** The state takes this amount in whole dollars. */
  wholeDollars?: boolean;
}

export interface StateTaxInfoSetup {
  stateTaxInputs: StateTaxInput[];
}

export interface LocalTax {
  taxCode: string;
  description: string;
  typeDescription: string;
  isNonResident: boolean;
  isEmployerTax: boolean;
}

export interface AddressTaxes {
  stateAbbreviation: string;
  /** The taxes that may apply, by the name of their group. */
  groups: Record<string, LocalTax[]>;
}

/** What a calculation is made from. */
export interface ModelledPayStatement {
  companyId: string;
  payFrequency: ModelMyPayFrequency;
  earnings: Earning[];
  deductions: Deduction[];
  /** Null if the employee hasn't elected anything yet. */
  federalTaxSettings: FederalTaxSettings | null;
  stateAbbreviation: string;
  stateTaxSettings: StateTaxSettings | null;
  localTaxes: LocalTax[];
}

export interface LastRegularPaySetting {
  payDate: string;
  payStatement: ModelledPayStatement;
  /** What was really paid. */
  paid: CalculatedPayStatement;
  workAddress: string | null;
  /** The form on which the state elections were made, when the state has a newer one. */
  outdatedStateForm: StateTaxInfoSetup | null;
}

export interface ModelChoices {
  taxCategories: TaxCategory[];
  federalFilingStatuses: FilingStatus[];
  federal2020FilingStatuses: FilingStatus[];
  states: { abbreviation: string; name: string }[];
}

export interface CurrentW4Info {
  /** The form engine's path of the form. */
  federal: string;
}
