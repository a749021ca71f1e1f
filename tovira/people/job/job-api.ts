/** What the job and salary form and the gateway agree on. Plain data, shared with the server that answers it. */
import type { Code, PayRates, PayStep } from '@tovira/core/people/employees-api';

export const JobPath = {
  /** GET answers a list of `Code`. */
  reasons: '/api/v1/job-change-reasons',
  /** GET answers {`jobGroups`}. */
  jobGroups: '/api/v1/job-groups/:countryCode',
  /** GET, perhaps with `jobGroupCode`, answers {`jobs`}. */
  jobs: '/api/v2/jobs/:countryCode',
  /** GET answers {`orgLevels`}. */
  orgLevels: '/api/v1/org-levels',
  /** GET with `coid` answers {`payGroups`}. */
  payGroups: '/api/v1/pay-groups',
  /** GET answers {`payScales`}. */
  payScales: '/api/v1/pay-scales',
  /** GET answers {`codes`}. */
  genericCodes: '/api/v1/codes/:codeType',
  /** POST with `coid` of a `WorkflowRequest<JobChange>`. */
  change: '/api/v1/employees/:eeid/job-changes',
  /** GET with `coid` and a `WorkflowJobCode` as `jobCode` answers {`count`}. */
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
  jobGroupCodes: string[];
  usePayScales?: boolean;
  payScalesCodes?: string[];
}

export interface OrgLevel {
  level: string;
  label: string;
  values: OrgLevelValue[];
}

export interface PayGroup extends Code {
  currencyCode: string;
  /** Its code is a pay period's. */
  payFrequency: Code;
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
  /** What the amounts of its steps pay for. */
  frequency: keyof PayRates;
  /** Newest first. */
  stepInfos?: PayScaleStepInfo[];
}

export const COMMENT_MAX_LENGTH = 500;

export interface JobChange {
  /** "YYYY-MM-DD" */
  effectiveDate: string;
  reasonCode: string;
  comments: string;
  payroll: { payGroupCode: string | null; scheduledHours: number };
  job?: {
    jobCode: string;
    jobGroupCode: string | null;
    alternateTitle: string | null;
    salaryOrHourlyCode: string | null;
    fullOrPartTimeCode: string | null;
    employeeTypeCode: string | null;
    employeeNumber: string | null;
    /** "<eeid>|<coid>" */
    managerId: string | null;
    /** The value's code by level; empty for none. A level that is left out stays as it is. */
    orgLevels: Record<string, string>;
  };
  salary?: { rate: number; frequency: keyof PayRates; payScaleCode: string | null; stepNo: number | null };
}
