/** The path and records of the employment history. Plain data: the stand-in gateway imports this file. */
import type { PayRates } from '@tovira/core/people/employees-api';

/** GET with `coid` returns a list of `JobHistoryRecord`, the newest first. */
export const HISTORY_PATH = '/api/v1/history/:eeid';

export enum HistoryType {
  /** For filtering only. */
  All = 'All',
  Job = 'JobChange',
  Organization = 'OrgChange',
  Compensation = 'SalaryChange',
  Promotion = 'Promotion',
  Reviews = 'Reviews',
  Transfer = 'Transfer',
  Hire = 'Hire',
  Rehire = 'Rehire',
  Termination = 'Termination',
  Status = 'StatusChange',
}

export interface Change<Value> {
  /** Rely on this instead of comparing the values: they may differ although the field hasn't changed. */
  changed: boolean;
  oldValue?: Value | null;
  newValue?: Value | null;
}

type CodeChange = Change<{ description?: string | null }>;

export interface JobHistoryRecord {
  historyId?: string;
  effectiveDate: string;
  reasonCode?: { description?: string | null } | null;
  historyTypes: HistoryType[];
  isStatusChange?: boolean;
  statusHistoryDetailDto?: { employeeStatusCode?: CodeChange } | null;
  jobHistoryDetail?: {
    jobCode?: CodeChange;
    altJobTitle?: Change<string>;
    payScaleCode?: CodeChange;
    payScaleStepNumber?: Change<number>;
    scheduledWorkHours?: Change<number>;
    payPeriod?: CodeChange;
    fullOrPartTime?: CodeChange;
    salaryOrHourly?: CodeChange;
    manager?: CodeChange;
    orgLevels?: ({ label: string } & CodeChange)[];
  } | null;
  salaryHistoryDetail?: {
    rates?: Change<PayRates>;
    currencyCode?: Change<string>;
    otherRates?: Partial<Record<'otherRate1' | 'otherRate2' | 'otherRate3' | 'otherRate4', Change<number | ''>>>;
  } | null;
}
