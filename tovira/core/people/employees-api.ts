/**
 * The gateway's employee endpoints. Plain data, shared with the stand-in server. ":eeid" may be "myself" in every path.
 */
export const EmployeePath = {
  /** GET with `coid` returns a `ProfileAnswer`. */
  profile: '/api/v2/employees/:eeid/profile',
  /** POST of an `EditProfileRequest`, with the header "High-Risk-Feature". */
  editProfile: '/api/v1/employees/:eeid/profile',
  /** GET with `coid` returns the picture. */
  photo: '/api/v2/employees/:eeid/photo',
  /** GET with `coid` returns an `EmploymentAnswer`. */
  employment: '/api/v2/employees/:eeid/employment',
  /**
   * GET with `employeeCoid`, `limit`, `page` or `focusEeid`, `filterOrgChartExclusions` returns an `EmployeePageAnswer`.
   */
  relation: '/api/v2/employees/:eeid/:relation',
  /** GET returns a `CompanyAnswer`; ":coid" may be "_home". */
  company: '/api/v2/employees/:eeid/companies/:coid',
  /** GET with `coid` returns the signed-in user's relationship to that employee, a `TeamAssociation`. */
  teamAssociation: '/api/v2/employees/myself/team/:eeid',
  /** GET with `query`, `page` and `limit` returns an `EmployeePageAnswer`. */
  search: '/api/v2/employees/search',
  /** The same, including former employees. */
  searchWithTerminated: '/api/v2/employees/all/search',
} as const;

export type EmployeeRelation = 'directreports' | 'managers';

export interface Code {
  code: string;
  description: string;
}

export interface NameFields {
  firstName: string;
  lastName: string;
  middleName?: string | null;
  preferredName?: string | null;
}

export interface EmployeeSummary extends NameFields {
  eeid: string;
  coid: string;
  fullName?: string;
  jobTitle?: string | null;
  directReports?: number | null;
  /** Null if the employee has no picture. */
  photoId?: string | null;
  employmentStatus?: string | null;
  terminationInfo?: { terminationDate?: string | null } | null;
}

export interface EmployeePageAnswer {
  employees?: EmployeeSummary[] | null;
  /** From 1. */
  page?: number;
  limit?: number;
  totalCount?: number;
  hasMore?: boolean;
}

export interface PhoneNumber {
  /** "Work", "Home", "Cellular", "Fax", ... */
  type: string;
  number: string;
  countryCode?: string;
  extension?: string;
  primary?: boolean;
  private?: boolean | null;
}

export interface EmailAddress {
  /** A `ContactPriority`. */
  type: string;
  address: string;
}

export interface Address {
  /** "Home", "Mailing" or "Work". */
  type: string;
  /** The name of a place of work. */
  description?: string | null;
  addressLine1: string;
  addressLine2?: string;
  city: string;
  county?: string;
  stateCode: string;
  zip: string;
  countryCode: string;
}

/** Private data is included only for the employee and their managers. */
export interface ProfileAnswer extends Omit<EmployeeSummary, 'coid'> {
  employeeId: string;
  companyId: string;
  homeCompanyId: string;
  otherCompanies?: { companyId: string }[] | null;
  companyCountryCode?: string;
  employeeNumber?: string;
  employeeStatus?: { description: string } | null;
  fullOrPartTime?: Code | null;
  hireDate?: string;
  /** The employee's id in ptm, where the company uses it. */
  ptmEmpId?: string | null;
  phoneNumbers?: PhoneNumber[];
  emails?: EmailAddress[];
  /** Colleagues see only that of the place of work. */
  addresses?: Address[];
  /** `value` is the description of the level's value. */
  orgLevels?: { level: string; label?: string; value: string }[];
}

export interface EditProfileRequest {
  profile: { eeid: string };
}

export interface PayRates {
  hourly: number;
  weekly: number;
  period: number;
  annual: number;
}

export interface PayStep {
  stepNo: number;
  stepAmount: number;
}

export interface SalaryInfoAnswer {
  currencyCode: string;
  /** Those in force, if they aren't in the history. */
  rates?: PayRates;
  /** Newest first; the first is the one in force. */
  historicalSalaryInfo?: { rates: PayRates; currencyCode: string; dateChanged: string }[] | null;
}

export interface JobInfoAnswer {
  employeeNumber?: string | null;
  altJobTitle?: string | null;
  /** A `PayTypeCode`. */
  payType: string;
  /** "W" weekly, "B" every two weeks, "S" twice a month, "M" monthly. */
  payPeriodCode: string;
  payScaleCode?: Partial<Code> | null;
  payScalesStepDetails?: PayStep | null;
  payGroupCode?: string | null;
  payGroupDescription?: string | null;
  usePayScales?: boolean;
  /** For one pay period; negative when there are none. */
  scheduledWorkHours?: number | null;
  employeeTypeCode?: Partial<Code> | null;
  fullOrPartTimeCode?: Partial<Code> | null;
  salaryOrHourlyCode?: Partial<Code> | null;
  jobCode?: string | null;
  jobGroupCode?: string | null;
}

export interface EmploymentAnswer {
  jobInfo?: JobInfoAnswer | null;
  /** Null for a user who may not see it. */
  salaryInfo?: SalaryInfoAnswer | null;
}

export interface CompanyAnswer {
  companyId: string;
  companyName: string;
  country: string;
}

export interface TeamAssociation {
  /** Whether the user manages the employee: directly, through others or as an administrator. */
  isManager: boolean;
  isDirectReport: boolean;
}
