/** The ptm timesheets. Plain data, shared with the server. Responses are wrapped in a `PtmAnswer`. */
import type { ItemPage, ItemPageAnswer } from '../../item-page';
import { PTM_BASE_PATH, type PtmGroupOption } from '../ptm-api';
import type { PtmTimesheetEditMode } from '../ptm-constants';

export const PtmTimesheetPath = {
  /** Query `date`, and `empId` for a team member; returns the `PtmTimesheetAnswer` of the period around the date. */
  timesheet: `${PTM_BASE_PATH}/timesheets`,
  /** POST `PtmEntryRequest`. */
  saveEntry: `${PTM_BASE_PATH}/timesheets/save-entry`,
  /** POST `PtmNotesRequest`. */
  saveNotes: `${PTM_BASE_PATH}/timesheets/save-notes`,
  /** POST `PtmEntryKey`. */
  deleteEntry: `${PTM_BASE_PATH}/timesheets/delete-entry`,
  /** POST `PtmSubmitRequest`. */
  submit: `${PTM_BASE_PATH}/timesheets/submit`,
  /** POST `PtmTimesheetKey`: reopens a submitted or approved timesheet. */
  open: `${PTM_BASE_PATH}/timesheets/open`,
  /** POST `PtmApprovalRequest`; returns a `PtmApprovalResult` or nothing. */
  approve: `${PTM_BASE_PATH}/team-timesheets/approve`,
  managerSettings: `${PTM_BASE_PATH}/team-timesheets/settings`,
  /** Returns `PtmTeamMember[]`. */
  teamMembers: `${PTM_BASE_PATH}/team-timesheets/members`,
  /** POST `PtmPayCycleRequest`; returns `PtmPayCycleSummary`. */
  payCycleSummary: `${PTM_BASE_PATH}/team-timesheets/pay-cycle-summary`,
  /** POST `PtmTeamSummariesRequest`; returns `PtmTeamSummariesAnswer`. */
  teamSummaries: `${PTM_BASE_PATH}/team-timesheets/summaries`,
} as const;

export const MAX_EMPLOYEE_GROUPS = 7;
export const ALL_STATUS_ID = 0;
export const PtmTimesheetStatus = { OPEN: 1, SUBMITTED: 2, APPROVED: 3 } as const;
export const PtmAttestationState = { NONE: 0, REQUIRED: 1, AGREED: 2, DISAGREED: 3, CHANGED_SINCE: 4 } as const;
export const ATTEST_AGREE = 'agree';
export const ATTEST_DISAGGREE = 'disagree';

/** A detail entry may have times; an hourly entry has only a number of hours. */
export type PtmEntryKind = 'DETAIL' | 'HOURLY';
export type PtmOvertimeIndex = 0 | 1 | 2 | 3 | 4;
type OvertimeLevel = 1 | 2 | 3 | 4 | 5;

export interface PtmPayCode {
  id: number;
  description: string;
  /** The hours are calculated from the times. */
  isCalculated: boolean;
  /** Users may enter times instead of a duration. */
  allowCalcHours: boolean;
  isHours: boolean;
  /** Paid by the piece: the amount follows from the quantity. */
  isQuantity?: boolean;
}

interface PtmReasonCode {
  reasonCode: string;
  description: string;
}

/** A labor metric, with the options that the user may book time on. */
export interface PtmTimesheetGroup {
  groupType: PtmEntryKind;
  groupNumber: number;
  groupName: string;
  /** Null for a group that may stay empty. */
  defaultGroup: PtmGroupOption | null;
  options: PtmGroupOption[];
}

export interface PtmTimesheetSettings {
  timesheetView: `${PtmTimesheetEditMode}`;
  hasTimesheetEditFlag: boolean;
  detail?: { allowEdit: boolean };
  hourly?: { allowEdit: boolean; allowCalcOr: boolean };
  /** The pay codes that the user may enter. Time off and holidays are entered elsewhere. */
  paycodes: PtmPayCode[];
  reasonCodes: PtmReasonCode[];
  /** A caption for each level of overtime in use. */
  overtime: string[];
  quantityCaption: string;
  currencySymbol: string;
}

export interface PtmDayPart extends Partial<Record<`dayOvertime${PtmOvertimeIndex}`, number>> {
  /** Without it, the entry can't be changed. */
  id?: string;
  date: string;
  kind: PtmEntryKind;
  payCodeId: number;
  payCodeDescription: string;
  /** With the offset of the place of work. */
  timeIn?: string;
  timeOut?: string;
  isMissingPunch?: boolean;
  /** The hours that were entered, unless they are calculated from the times. */
  duration?: number;
  dayRegHours: number;
  amount?: number;
  quantityGoods?: number;
  /** By group number. */
  groups: Record<number, PtmGroupOption>;
  reasonCode?: string;
  notes?: string;
}

export interface PtmDay extends Partial<Record<`totalDayOvertime${OvertimeLevel}`, number>> {
  date: string;
  totalDayRegHours?: number;
  entries: PtmDayPart[];
}

export interface PtmAttestationDetail {
  state: number;
  message: string;
  mealPremiumSummary?: number;
  breakPremiumSummary?: number;
  /** Undefined until the employee has answered. */
  answer?: PtmAttestationAnswer;
}

export interface PtmAttestationAnswer {
  agree: boolean;
  comment?: string;
}

export interface PtmTimesheet extends Partial<Record<`totalOvertime${OvertimeLevel}`, number>> {
  empId: number;
  employeeName: string;
  start: string;
  end: string;
  statusId: number;
  totalRegHours?: number;
  /** Every day of the period. */
  days: PtmDay[];
  /** Absent where the employee submits without attesting. */
  attestationDetail?: PtmAttestationDetail;
  settings?: PtmTimesheetSettings;
  /** What the employee may choose, and what their manager may. Each user gets one of the two. */
  employeeGroups?: PtmTimesheetGroup[];
  managerGroups?: PtmTimesheetGroup[];
}

type Completed<Entry, Fields extends keyof Entry> = Omit<Entry, Fields> & Partial<Pick<Entry, Fields>>;

/** A timesheet as the server sends it. The client completes the entries. */
export interface PtmTimesheetAnswer extends Omit<PtmTimesheet, 'days'> {
  days?: (Omit<PtmDay, 'entries'> & { entries?: Completed<PtmDayPart, 'date' | 'kind' | 'groups'>[] | null })[] | null;
}

export interface PtmTimesheetKey {
  empId: number;
  /** Any day of the period. */
  date: string;
}

export interface PtmEntryKey extends PtmTimesheetKey {
  id: string;
}

export interface PtmNotesRequest extends PtmEntryKey {
  notes: string;
}

export interface PtmEntryRequest extends PtmTimesheetKey {
  /** Absent for a new entry. */
  id?: string;
  kind: PtmEntryKind;
  payCodeId: number;
  /** "HH:mm" at the place of work. An end before the start is on the next day. */
  startTime?: string;
  endTime?: string;
  duration?: number;
  overtime?: number[];
  amount?: number;
  quantityGoods?: number;
  /** Option ids by group number. */
  groups: Record<number, number>;
  reasonCode: string;
  notes: string;
}

export interface PtmSubmitRequest extends PtmTimesheetKey {
  attestation?: PtmAttestationAnswer;
}

export interface PtmApprovalRequest {
  timesheets: PtmTimesheetKey[];
  approvalStatusId: number;
}

/** The status is 200 even if a timesheet could not be approved. */
export interface PtmApprovalResult {
  failures?: { empId: number; description: string }[] | null;
}

export interface PtmPayCycle {
  name: string;
  /** The pay policies of its employees. */
  policies: number[];
}

export interface PtmManagerFilterGroup {
  groupNumber: number;
  groupName: string;
  groupCaption: string;
  options: PtmGroupOption[];
}

export interface PtmTimesheetManagerSettings {
  /** Today at the place of work. */
  currentDate: string;
  payCycles: PtmPayCycle[];
  filterGroups: PtmManagerFilterGroup[];
  /** The employees whose timesheets the manager may approve. */
  approvalList: number[];
}

export interface PtmTeamMember {
  empId: number;
  canApprove: boolean;
}

export interface PtmPayCycleRequest {
  date: string;
  policies: number[];
}

export interface PtmStatusCount {
  statusId: number;
  count: number;
}

export interface PtmPayCycleSummary {
  start: string;
  end: string;
  /** Includes `ALL_STATUS_ID`. */
  statuses: PtmStatusCount[];
}

export interface PtmTeamSummariesRequest extends PtmPayCycleRequest {
  status: number;
  /** The first is 1. */
  page: number;
  pageSize: number;
  /** Option ids by group number. Matches employees who have one option of each list. */
  groups?: Record<number, number[]>;
}

export interface PtmTeamSummary {
  empId: number;
  employeeName: string;
  currentDate: string;
  statusId: number;
  hasMissingPunch: boolean;
  /** `type` is "reg" or "ot". */
  lines: { payCode: string; type: string; hours: number }[];
}

export interface PtmTeamSummariesAnswer extends ItemPageAnswer<PtmTeamSummary> {
  /** Counts all pages. */
  employeeCount: number;
}

export type PtmTeamSummaries = PtmTeamSummariesAnswer & ItemPage<PtmTeamSummary>;
