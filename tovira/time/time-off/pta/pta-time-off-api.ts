import { PtaService, ptaPath, type PtaEmployeeLookup, type PtaPageAnswer } from '../../pta/pta-api';

const path = (endpoint: string) => ptaPath(PtaService.TIME_OFF, endpoint);

/** Lists take the query `index` and `max`. Writes return a `PtaTimeOffAnswer`, even if they are refused. */
export const PtaTimeOffPath = {
  types: path('types'),
  reasons: path('types/:typeName/reasons'),
  /** Query `start`, the day of the balance as "YYYY-MM-DD"; returns `PtaTypeBalance`, or nothing for a type without a balance. */
  typeBalance: path('types/:typeName/balance'),
  /** Query `empName`, by default the signed-in user. */
  balances: path('balances'),
  requests: path('requests'),
  request: path('requests/:id'),
  cancellation: path('requests/:id/cancellation'),
  decision: path('requests/:id/decision'),
  teamRequests: path('team-requests'),
} as const;

/** Elements of the form `TIME_OFF_CALENDAR`. */
export const PtaTimeOffElement = {
  BALANCES: 'FIELD_TIMEOFF_BALANCES',
  CANCEL: 'ACTION_TIMEOFF_CANCEL',
  DECIDE: 'ACTION_TIMEOFF_APPROVE',
} as const;

export interface PtaTimeOffReason {
  name: string;
  desc: string | null;
  locName: string;
}

export interface PtaTimeOffType {
  name: string;
  locName: string;
  /** Only whole days can be requested. */
  fullDay: boolean;
  /** It can be paid in advance. */
  payCurrent: boolean;
  reasonRequired?: boolean;
  commentRequired?: boolean;
  /** Undefined until they are loaded. */
  reasons?: PtaTimeOffReason[];
}

export interface PtaTypeBalance {
  empbalValue: string;
  /** The unit. */
  balTypeName: string;
}

export interface PtaBalance extends PtaTypeBalance {
  name: string;
  locName: string;
  yearEndValue?: string;
}

export interface PtaBalancesAnswer extends PtaPageAnswer<PtaBalance> {
  /** Whether to show `yearEndValue`. */
  canViewYearEnd?: boolean;
}

export type PtaTimeOffStatus = 'PENDING' | 'CANCEL_PENDING' | 'APPROVED' | 'DENIED' | 'CANCELLED';

export interface PtaTimeOffDay {
  id: number;
  /** "YYYY-MM-DD" */
  date: string;
  status: PtaTimeOffStatus;
  type: { name: string; locName: string };
  reason?: Partial<PtaTimeOffReason>;
  /** Hours and minutes without a separator: 930. Missing for a whole day. */
  from?: number | string | null;
  to?: number | string | null;
  payInAdv?: boolean | null;
  empComment?: string;
  conclusionComment?: string;
  conclusionEmployeeApprover?: { fullname: string };
}

export interface PtaTimeOffRequest {
  id: number;
  /** Whose request it is, unless it is the user's own. */
  employee?: PtaEmployeeLookup;
  /** "YYYY-MM-DD" */
  submitDate: string;
  /** In order, and never empty. */
  days: PtaTimeOffDay[];
}

/** "Vacation, Unpaid Leave": the days of one request may be of several types. */
export const typesOf = ({ days }: PtaTimeOffRequest): string =>
  [...new Set(days.map(({ type }) => type.locName))].join(', ');

/** A row of a list of requests. */
export interface PtaRequestEntry {
  id: number;
  value: PtaTimeOffRequest;
}

export interface PtaNewTimeOffDay {
  date: string;
  empComment: string;
  /** "HHmm" */
  from?: string | null;
  to?: string | null;
  fullDay: boolean;
  payInAdv: boolean | null;
  reason: Partial<PtaTimeOffReason>;
  status: 'UNSUBMITTED';
  type: { name: string; locName: string };
}

export interface PtaNewTimeOffRequest {
  days: PtaNewTimeOffDay[];
  type: 'REQUEST';
}

export interface PtaApproveRequest {
  todIdsToApprove: number[];
  todIdsToDeny: number[];
  comments: string | undefined;
}

export interface PtaCancelRequest {
  todIdsToCancel: number[];
}

export interface PtaTimeOffAnswer {
  messages?: { error: boolean; text: string }[];
}
