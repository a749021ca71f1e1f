/** Time off in vaq. Plain data, shared with the server. Days are "YYYY-MM-DD". */
import type { VaqChoice, VaqEmployee, VaqPersona } from '../../vaq/vaq-api';
import type { DurationTimeFormatDisplayOption } from '../../vaq/vaq-values';

export const VaqToaPath = {
  displayPreferences: '/api/v1/vaq/companies/:companyKey/display-preferences/toa',
  policies: '/api/v1/toa/personas/:personaId/policies',
  balances: '/api/v1/toa/personas/:personaId/balances',
  /** GET with `page` and `per_page`; POST a `VaqTimeOffRequest`. */
  requests: '/api/v1/toa/personas/:personaId/time-off-requests',
  teamTimeOff: '/api/v1/toa/personas/:personaId/team-time-off-requests',
  /** GET with the page and a `VaqTransactionsFilter`; POST a `VaqManualChange`. */
  transactions: '/api/v1/toa/personas/:personaId/balance-transactions',
  /** PUT a `VaqManualChange`, or DELETE. */
  transaction: '/api/v1/toa/personas/:personaId/balance-transactions/:id',
  myTimeCodes: '/api/v1/toa/employee/get-my-request-policies',
  employeeTimeCodes: '/api/v1/toa/employee/get-request-persona-policies',
  /** GET with the page, `teamIds` and `sort`; returns `VaqApprovalsPage`. */
  approvals: '/api/v1/toa/manager/time-off-requests',
} as const;

export type VaqAccrualUnit = 'HOURS' | 'DAYS' | 'DOLLARS';
type VaqPolicyVisibility = 'REQUEST_AND_BALANCE' | 'REQUEST_ONLY' | 'BALANCE_ONLY';

/** Only what the policy sets. */
interface VaqPolicyConfig {
  /** Part of a day is entered as start and end time, otherwise as one of the `increments`. */
  allowTimeBase?: boolean;
  /** Values are in the policy's accrual unit. */
  increments?: { name: string; value: number }[];
  hoursPerDay?: number;
  showEndOfYearBalance?: boolean;
}

export interface VaqPolicy {
  id: string;
  name: string;
  accrualUnit: VaqAccrualUnit;
  displayUnit: VaqAccrualUnit;
  decimalPrecision?: number;
  /** Without it, the policy counts as `REQUEST_AND_BALANCE`. */
  visibilityType?: VaqPolicyVisibility;
  config?: VaqPolicyConfig;
}

type VaqBalanceKind = 'current' | 'pending' | 'taken' | 'endOfYear';

export interface VaqBalanceType {
  code: VaqBalanceKind;
  /** A translation key without its "vaq.toa.". */
  description: string;
}

/** With the amount of each type. */
export interface VaqPersonaBalance extends Partial<Record<VaqBalanceKind, number>> {
  policy: VaqPolicy;
  /** The main one first. */
  balanceTypes?: VaqBalanceType[];
}

export type VaqRequestStatus = 'PENDINGAPPROVAL' | 'PENDINGCANCELLATION' | 'APPROVED' | 'DENIED' | 'CANCELLED';

/** Times are "HH:mm" on the employee's clock. */
export type VaqPartialDay = { startTime: string; endTime: string } | { increment: number };

/** The body of a new request. */
export interface VaqTimeOffRequest {
  persona: { id: string; employee: null; componentCompany: null };
  policy: Required<Pick<VaqPolicy, 'id' | 'name' | 'accrualUnit' | 'decimalPrecision'>>;
  startDate: string;
  endDate: string;
  type: 'DAYS' | 'PARTIAL' | 'PARTIAL_SPECIFIC';
  status: 'PENDINGAPPROVAL';
  partial: VaqPartialDay | undefined;
  timeCodeId: string | undefined;
  comments: string | undefined;
}

/** All that an employee may see of a team member's time off. */
export interface VaqTeamTimeOff {
  persona: { id?: string; employee?: VaqEmployee };
  startDate: string;
  endDate: string;
}

export interface VaqRequest extends VaqTeamTimeOff {
  id?: string;
  persona: VaqPersona;
  policy: VaqPolicy;
  status: VaqRequestStatus;
  /** In the policy's accrual unit. */
  amount: number;
  comments?: string;
  decisionComments?: string;
}

export interface VaqApprovalsPage {
  requests: VaqRequest[];
  /** Counts all pages. */
  pendingCount?: number;
}

export enum VaqRequestSort {
  START_DATE = 'startDate',
  SUBMITTED = 'submittedAt',
}

export interface VaqTeamRequestsFilter {
  sortBy: keyof typeof VaqRequestSort;
  teamIds?: string[];
}

export interface VaqPolicyTimeCodes {
  policyId: string;
  timeCodes: { timeCode: VaqChoice; usedForRequest: boolean }[];
}

export type VaqTransactionType = 'ACCRUAL' | 'TAKEN' | 'MANUAL';

export interface VaqBalanceTransaction {
  /** Only transactions with an id can be changed and deleted. */
  id?: string;
  type: VaqTransactionType;
  /** Signed, in the policy's accrual unit. */
  value: number;
  policy: VaqPolicy;
  effectiveDate: string;
  notes?: string;
}

export interface VaqTransactionsFilter {
  policyIds?: string[];
  transactionTypes?: string[];
  year?: number | null;
}

export type VaqRecordType = 'ADDITION' | 'SUBTRACTION';

export interface VaqManualChange {
  policyId: string;
  effectiveDate: string;
  recordType: VaqRecordType;
  /** Without a sign. */
  value: number;
  notes: string;
}

export interface VaqDisplayPreferences {
  displayPreferences?: { durationDisplayOption?: `${DurationTimeFormatDisplayOption}` };
}
