export const BenefitsPath = {
  summaries: '/api/v1/benefits/companies',
  company: '/api/v1/benefits/companies/:companyId',
  enrollment: '/api/v1/benefits/enrollment',
  keywords: '/api/v1/benefits/keywords',
} as const;

/** One benefit in which the employee is enrolled. Dates are calendar days. */
export interface Benefit {
  /** Its id within the company. */
  deductionCode: string;
  benefitType: string;
  plan: string;
  employeeLastAmount?: number | null;
  employerLastAmount?: number | null;
  /** The share of the gross pay, in percent, if the deduction isn't a fixed amount. */
  employeePercent?: number;
  /** Who is covered, in words. */
  coverageOption?: string;
  /** The sum insured. */
  coverageAmount?: number;
  coverageStart?: string;
  coverageStop?: string;
  deductionStart?: string;
  deductionStop?: string;
}

export interface BenefitCompanySummary {
  companyId: string;
  currencyCode?: string;
  seniorityDate?: string;
  benefits?: Benefit[] | null;
}

export interface BenefitsEnrollment {
  /** Where the enrollment flow begins. */
  url: string;
}
