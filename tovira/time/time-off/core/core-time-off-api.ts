/** The main product's own time off. Plain data, shared with the server. */

const BASE = '/api/v2/time-off';

export const CoreTimeOffPath = {
  /** Query `noCache`; returns `CorePtoSummary`. */
  summary: `${BASE}/summary`,
  /** Returns the `CoreTimeOffPlan[]` that the user can request time off from. */
  requestablePlans: `${BASE}/requestable-plans`,
  /** GET with a `CoreTimeOffQuery` returns an `ItemPageAnswer` of `CoreTimeOffRequestRecord`, the newest first; POST takes a `CoreTimeOffRequest`. */
  requests: `${BASE}/requests`,
  /** With a `CoreTimeOffQuery`; returns an `ItemPageAnswer` of `CoreTimeOffAccrual`, the newest first. */
  accruals: `${BASE}/accruals`,
} as const;

export enum CorePlanType {
  Hours = 'Hours',
  Currency = 'Currency',
}

export const UNLIMITED_PLAN_CODE = 'UNLIM';

export interface CorePlanIdentifier {
  planCode: string;
  companyId: string;
}

export interface CoreTimeOffPlan extends CorePlanIdentifier {
  planName: string;
  companyName: string;
  type: CorePlanType;
  /** Hours or money, as are `earned` and `taken`. */
  available: number;
  earned: number;
  taken: number;
  /** Whether the user may see the balance. */
  userCanView: boolean;
  isUnlimitedPto: boolean;
  includeWeekends: boolean;
  dailyHours: number;
}

export const isUnlimited = ({ planCode, isUnlimitedPto }: CoreTimeOffPlan) =>
  isUnlimitedPto || planCode === UNLIMITED_PLAN_CODE;

/** The name of a plan. People who work for several companies may have plans of the same name: these get their company, too. */
export const planNameAmong = (
  { planName, companyId, companyName }: CoreTimeOffPlan,
  plans: readonly CoreTimeOffPlan[],
): string =>
  plans.some(other => other.planName === planName && other.companyId !== companyId)
    ? `${planName} (${companyName})`
    : planName;

export interface CorePtoSummary {
  pendingRequests: number;
  plans: CoreTimeOffPlan[];
}

export interface CoreTimeOffRequest extends CorePlanIdentifier {
  hoursRequested: number;
  /** Milliseconds since 1970. */
  startDate: number;
  endDate: number;
  planName: string;
  companyName: string;
  notes?: string;
}

/** The time zone in which the instants of a request are days. */
export const TIME_ZONE_HEADER = 'X-Time-Zone';

/** The response body if the request is refused. */
export interface CoreTimeOffFailure {
  /** Whether the message is meant for the user. */
  shouldDisplay?: boolean;
  message?: string;
}

export type CoreRequestStatus = 'Pending' | 'Approved' | 'Denied' | 'Cancelled';

export interface CoreTimeOffRequestRecord {
  id: number;
  planCode: string;
  planName: string;
  /** "YYYY-MM-DD" */
  startDate: string;
  endDate: string;
  hoursRequested: number;
  status: CoreRequestStatus;
  notes?: string;
}

export interface CoreTimeOffAccrual {
  id: number;
  planCode: string;
  planName: string;
  type: CorePlanType;
  /** "YYYY-MM-DD" */
  date: string;
  amount: number;
}

/** Accruals have no status. */
export interface CoreTimeOffFilter {
  planCode?: string;
  status?: string;
  year?: string;
}

export interface CoreTimeOffQuery extends CoreTimeOffFilter {
  /** The first is 1. */
  page: number;
  pageSize: number;
}
