/** Time off in ptm. Plain data, shared with the server. Responses are wrapped in a `PtmAnswer`. */
import { PTM_BASE_PATH } from '../../ptm/ptm-api';

const OWN = `${PTM_BASE_PATH}/time-off`;
const TEAM = `${PTM_BASE_PATH}/team-time-off`;

export const PtmTimeOffPath = {
  /** Returns `PtmTimeOffSummary`. */
  summary: `${OWN}/summary`,
  /** Query `startDate` and `endDate`; returns a `PtmWorkDay` for each day. */
  workDays: `${OWN}/work-days`,
  /** GET with `page` and `pageSize` returns an `ItemPageAnswer` of `PtmTimeOffRequest`; POST takes a `PtmNewTimeOffRequest`. */
  requests: `${OWN}/requests`,
  request: `${OWN}/requests/:id`,

  /** Returns `PtmTeamRequestCounts`. */
  teamCounts: `${TEAM}/counts`,
  /** Query `type`, `name`, `page` and `pageSize`; returns an `ItemPageAnswer` of `PtmTeamRequest`. */
  teamRequests: `${TEAM}/requests`,
  /** Returns `PtmTeamRequestDetail`. */
  teamRequest: `${TEAM}/requests/:id`,
  /** Query `empId`; returns that employee's `PtmBalance[]`. */
  teamBalances: `${TEAM}/balances`,
  /** POST `PtmDecision`. Applies to all of its requests or to none. */
  approve: `${TEAM}/approve`,
  deny: `${TEAM}/deny`,
} as const;

export interface PtmPolicyRule {
  showPtoInDays: boolean;
  /** How many hours of the balance make a day; 0 if the scheduled hours do. */
  ptoBalanceWorkDayHours: number;
  scheduleRequestHours: number;
}

export interface PtmBalance {
  empId: number;
  payCodeId: number;
  payCodeDescription: string;
  hours: number;
  /** Whether users can request time off from it. They can unless this is false. */
  isRequestable?: boolean;
}

export interface PtmTimeOffSummary {
  policyRule: PtmPolicyRule;
  balances: PtmBalance[];
}

export interface PtmWorkDay {
  /** "YYYY-MM-DD" */
  date: string;
  isWeekend: boolean;
  /** No time off can be taken on it. */
  isReadonly: boolean;
  /** The scheduled hours. */
  hours: number;
}

interface PtmRequestedDay {
  date: string;
  requestedHours: number;
  /** The days of one request may be of several types. */
  requestType: { payCodeId?: number; description: string };
}

export const PTM_REQUEST_STATUSES = {
  PENDING: 'Pending',
  MODIFIED: 'Modified',
  CANCELLATION_PENDING: 'Cancellation pending',
  APPROVED: 'Approved',
  DENIED: 'Denied',
  CANCELLED: 'Cancelled',
} as const;
export type PtmRequestStatus = (typeof PTM_REQUEST_STATUSES)[keyof typeof PTM_REQUEST_STATUSES];

export interface PtmTimeOffRequest {
  id: number;
  requestType: { payCodeId: number; description: string };
  fromDate: string;
  toDate: string;
  totalHours: number;
  totalDays: number;
  requestStatus: PtmRequestStatus;
  comment?: string;
  managerComment?: string;
  requestDetails: PtmRequestedDay[];
}

/** "Vacation, Sick Leave" */
export const typesOf = ({ requestType, requestDetails }: PtmTimeOffRequest): string =>
  [...new Set(requestDetails.map(day => day.requestType.description))].join(', ') || requestType.description;

export interface PtmNewTimeOffRequest {
  payCodeId: number;
  days: { date: string; hours: number }[];
  comment: string | undefined;
}

export const REQUEST_TYPES = {
  NEW: 'new',
  MODIFIED_PENDING: 'modified-pending',
  CANCEL_PENDING: 'cancel-pending',
  HISTORY: 'history',
} as const;
export type PtmRequestKind = (typeof REQUEST_TYPES)[keyof typeof REQUEST_TYPES];

export interface PtmTeamRequestCounts {
  new: number;
  modifiedPending: number;
  cancelPending: number;
  history: number;
}

export interface PtmTeamRequest extends PtmTimeOffRequest {
  kind: PtmRequestKind;
  /** `eeid` and `coid` are for the picture. */
  employeeInfo: { empId: number; employeeName: string; eeid?: string; coid?: string };
  /** The employee's policy. Without it, amounts are in hours. */
  policyRule?: PtmPolicyRule;
}

export interface PtmTeamRequestDetail extends PtmTeamRequest {
  alerts?: { title: string; description: string }[] | null;
}

export interface PtmDecision {
  requestIds: number[];
}
