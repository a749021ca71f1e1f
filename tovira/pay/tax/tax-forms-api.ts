/** Withholding and year-end forms at the gateway: paths and records. */

/** The United States' forms, or Canada's. */
export type FormFamily = 'w4' | 'td1';

const BASE = '/api/v1/withholding-forms/:family';

export const TaxPath = {
  current: `${BASE}/current`,
  history: `${BASE}/history/all`,
  historyPdf: `${BASE}/history/:historyId/pdf`,
  pendingCount: `${BASE}/pending/count`,
  available: `${BASE}/available`,
  /** GET gives the questionnaire, POST submits. */
  form: `${BASE}/tax-codes/:taxCode/fe-forms/:formId`,
  preview: '/api/v1/form-engine/:tenantId/getFormPdf',
  yearEndForms: '/api/v1/year-end-forms',
  yearEndPdf: '/api/v1/year-end-forms/:id/pdf',
} as const;

export enum TaxType {
  Federal = 'Federal',
  State = 'State',
  Province = 'Province',
}

/** What the app adds to the server's record. */
interface OfCountry {
  family: FormFamily;
}

export interface WithholdingForm extends OfCountry {
  /** Of this submission. */
  formId: string;
  typeOfTax: TaxType;
  formName: string;
  /** A text key. */
  formLabel?: string | null;
  effectiveDate: string;
  /** Only forms that were filled in the form engine have one, and a PDF. */
  formEngineRoute?: string | null;
  filingStatus?: string;
  isExempt?: boolean;
  allowancesCount?: number | null;
  dependentAmount?: number | null;
  otherIncome?: number | null;
  deductionAmount?: number | null;
  totalClaimAmount?: number | null;
  additionalAmount?: number | null;
}

/** A form that the employee may fill in. */
export interface AvailableForm extends OfCountry {
  taxCode: string;
  /** In the form engine. */
  formId: string;
  formName: string;
  typeOfTax: TaxType;
}

export interface WithholdingFormQuestionnaire {
  baseUrl: string;
  formPath: string;
  prefillData?: unknown;
}

export interface WithholdingFormSubmitBody {
  /** The form data as JSON text. */
  formToSave: string;
  approvers: unknown[];
}

export interface YearEndForm {
  id: string;
  formType: string;
  year: number;
  companyName?: string;
}

/** Companies in the USA have W-4 forms, all others TD1 forms. */
export const familyOf = (countryCode: string): FormFamily => (countryCode === 'USA' ? 'w4' : 'td1');
