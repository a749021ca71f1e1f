/** Paths and records of job and salary changes. Plain data: the stand-in gateway imports this file. */
import type { Code, PayRates, PayStep } from '@tovira/core/people/employees-api';

export const JobPath = {
  /** GET returns {`reasons`}, or just the list of `Code`. */
  reasons: '/api/v1/job-change-reasons',
  /** GET returns {`jobGroups`}. */
  jobGroups: '/api/v1/job-groups/:countryCode',
  /** GET, perhaps with `jobGroupCode`, returns {`jobs`}. */
  jobs: '/api/v2/jobs/:countryCode',
  /** GET returns {`orgLevels`}. */
  orgLevels: '/api/v1/org-levels',
  /** GET with `coid` returns {`payGroups`}. */
  payGroups: '/api/v1/pay-groups',
  /** GET returns {`payScales`}. */
  payScales: '/api/v1/pay-scales',
  /** GET returns {`codes`}. */
  genericCodes: '/api/v1/codes/:codeType',
  /** POST with `coid` of a `WorkflowRequest<JobChange>`. */
  change: '/api/v1/employees/:eeid/job-changes',
  /** GET with `coid` and a `WorkflowJobCode` as `jobCode` returns {`count`}. */
  pendingCount: '/api/v1/employees/:eeid/pending-requests/count',
} as const;

export enum GenericCodeType {
  SalaryOrHourly = 'SalaryOrHourly',
  EmployeeType = 'EmployeeType',
  FullOrPartTime = 'FullOrPartTime',
}

export type JobGroup = Code;
export type OrgLevelValue = Code;

export interface JobRecord extends Code {
  jobGroupCodes?: string[] | null;
  usePayScales?: boolean;
  payScalesCodes?: string[] | null;
}

/**
 * A level of the company's organisation, such as the department, the location or the team, with its values. Users can
 * choose all values that the server lists, so one that is closed must be left out there.
 */
export interface OrgLevel {
  level: string;
  /** The company's name for it: "Department". */
  label: string;
  values: OrgLevelValue[];
}

export interface PayGroup extends Code {
  currencyCode?: string;
  /** Its code is that of a pay period. */
  payFrequency?: Code | null;
}

export enum RateFrequency {
  HOURLY = 'hourly',
  WEEKLY = 'weekly',
  PERIOD = 'period',
  ANNUAL = 'annual',
}

export interface PayScaleStepInfo {
  effectiveDate: string;
  paySteps: PayStep[];
}

export interface PayScale extends Code {
  /** The pay frequency of its steps' amounts; see `payOfStep` for scales without one. */
  frequency?: keyof PayRates;
  /** Newest first. */
  stepInfos?: PayScaleStepInfo[] | null;
}

export const COMMENT_MAX_LENGTH = 500;

/** The terms of employment that a change can contain. */
export interface JobTerms {
  /** People may have no scheduled hours, such as those who are on call or salaried. */
  payroll: { payGroupCode: string | null; scheduledHours: number | null };
  job: {
    jobCode: string;
    jobGroupCode: string | null;
    alternateTitle: string | null;
    salaryOrHourlyCode: string | null;
    fullOrPartTimeCode: string | null;
    employeeTypeCode: string | null;
    employeeNumber: string | null;
    /** "<eeid>|<coid>" */
    managerId: string | null;
    /** The value's code by level; empty for none. */
    orgLevels: Record<string, string>;
  };
  salary: {
    rate: number;
    frequency: keyof PayRates;
    currencyCode: string | null;
    payScaleCode: string | null;
    stepNo: number | null;
  };
}

/**
 * Holds only the terms that change: it may take effect, or be approved, after other changes. `job` and `salary` say which
 * parts of the form were open. A change of pay has the whole `salary`.
 */
export interface JobChange {
  /** "YYYY-MM-DD" */
  effectiveDate: string;
  reasonCode: string;
  comments: string;
  payroll: Partial<JobTerms['payroll']>;
  job?: Partial<JobTerms['job']>;
  salary?: Partial<JobTerms['salary']>;
}
