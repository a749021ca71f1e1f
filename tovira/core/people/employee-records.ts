import { isoDay } from '../../ui/formats/local-days';
import { initialsOf } from '../../ui/person-avatar/initials.pipe';
import type { EmployeeId } from './employee-id';
import type {
  Code,
  EmployeeSummary,
  JobInfoAnswer,
  NameFields,
  PayRates,
  ProfileAnswer,
  SalaryInfoAnswer,
} from './employees-api';
import { EmploymentStatusCode } from './people-constants';

/** An employee as lists, avatars and headers show them. */
export interface EmployeeRecord {
  id: EmployeeId;
  fullName: string;
  initials: string;
  firstName: string;
  lastName: string;
  /** What to call them: the preferred name, else the first. */
  preferredName: string;
  preferredNameOrEmpty: string;
  /** Null until the picture is in the cache. */
  photoUrl: string | null;
  /** Null if the employee has no picture. */
  photoId?: string | null;
  jobTitle: string;
  directReports: number;
  companyId: string;
  /** An `EmploymentStatusCode`. */
  employmentStatus: string | null;
  /** Null for everybody who works here, even if they will leave, or have come back. */
  terminationInfo: { terminationDate: string | null } | null;
  loadedOn: number;
}

export interface EmployeeProfile extends ProfileAnswer {
  id: EmployeeId;
  defaultCompanyId: string;
  companies: string[];
  loadedOn: number;
}

export interface EmployeeWithProfile {
  employee: EmployeeRecord;
  profile: EmployeeProfile;
}

export interface EmployeeSummaryPage {
  employees: EmployeeRecord[];
  /** From 1. */
  page: number;
  limit: number;
  totalCount: number;
  hasMore: boolean;
}

type CodeField = 'payScaleCode' | 'employeeTypeCode' | 'fullOrPartTimeCode' | 'salaryOrHourlyCode';

export type JobInfo = Omit<JobInfoAnswer, 'scheduledWorkHours' | CodeField> &
  Record<CodeField, Code | null> & { scheduledHours: number };

export interface SalaryInfo extends SalaryInfoAnswer {
  /** Those in force. */
  rates: PayRates;
  historicalSalaryInfo: NonNullable<SalaryInfoAnswer['historicalSalaryInfo']>;
}

export interface EmploymentInfo {
  salaryInfo: SalaryInfo | null;
  jobInfo: JobInfo | null;
}

export interface CompanyRecord {
  /** The `coid`. */
  id: string;
  name: string;
  country: string;
}

export function composeNames({ firstName, lastName, preferredName }: NameFields) {
  const preferred = preferredName?.trim() ?? '';
  const names = [firstName, lastName].map(name => name?.trim()).filter(Boolean);
  const fullName = names.join(' ');
  return {
    fullName,
    initials: initialsOf(fullName).toUpperCase(),
    preferredName: preferred || firstName,
    preferredNameOrEmpty: preferred,
  };
}

const STILL_EMPLOYED: (string | undefined)[] = [
  EmploymentStatusCode.ACTIVE,
  EmploymentStatusCode.LEAVE,
  EmploymentStatusCode.SUSPENDED,
  EmploymentStatusCode.ON_STRIKE,
];

/** The termination of somebody who has left. */
export function terminationOf({
  employmentStatus,
  terminationInfo,
}: Pick<EmployeeSummary, 'employmentStatus' | 'terminationInfo'>): EmployeeRecord['terminationInfo'] {
  if (!terminationInfo || STILL_EMPLOYED.includes(employmentStatus?.toUpperCase())) return null;
  const { terminationDate } = terminationInfo;
  return { terminationDate: terminationDate ? isoDay(terminationDate) : null };
}

/** A code without a value becomes null; one without a description is shown as it is. */
export function normalizeCode(value: Partial<Code> | null | undefined): Code | null {
  const code = value?.code?.trim();
  return code ? { code, description: value?.description?.trim() || code } : null;
}

export function normalizeJobInfo({ scheduledWorkHours, ...job }: JobInfoAnswer): JobInfo {
  return {
    ...job,
    scheduledHours: scheduledWorkHours ?? -1,
    payScaleCode: normalizeCode(job.payScaleCode),
    employeeTypeCode: normalizeCode(job.employeeTypeCode),
    fullOrPartTimeCode: normalizeCode(job.fullOrPartTimeCode),
    salaryOrHourlyCode: normalizeCode(job.salaryOrHourlyCode),
  };
}

/** Null if there is no salary. */
export function normalizeSalaryInfo(salary: SalaryInfoAnswer | null | undefined): SalaryInfo | null {
  const historicalSalaryInfo = salary?.historicalSalaryInfo ?? [];
  const rates = salary?.rates ?? historicalSalaryInfo.at(0)?.rates;
  return salary && rates ? { ...salary, rates, historicalSalaryInfo } : null;
}
