/**
 * Schedules and shift swaps in pta. Plain data, shared with the server. Responses have the employee's local time as if
 * it were UTC; requests have it without a zone ("2031-03-05T14:30").
 */
import { PtaService, ptaPath, type PtaEmployeeLookup, type PtaNamedRecord } from '../pta-api';

const path = (endpoint: string) => ptaPath(PtaService.SCHEDULE, endpoint);

export const PtaSchedulePath = {
  /** Query `PtaDateRange`; returns a `PtaScheduleDayAnswer` for each day. */
  myWeek: path('myself'),
  /** Query `PtaDateRange`, `index`, `max`; returns a `PtaPageAnswer` of `PtaEmployeeSchedule`, by day and name. */
  coWorkers: path('co-workers'),
  /** The same for a manager; `teamId` narrows it to one team. */
  team: path('team'),
  /** Returns {`entities`} of `PtaTeam`. */
  teams: path('teams'),
  /** Returns `PtaCalendarLink`. */
  calendarLink: path('calendar-link'),
  /** POST; returns validation messages, as the other writes do. */
  claim: path('billboard/:id/claim'),
  /** Query `PtaFilterLookup`; returns {`entities`} of `PtaNamedRecord`. */
  lookup: path('shift-swaps/lookup'),
  /** Query `PtaSubstituteSearch`, `index`, `max`; returns a `PtaPageAnswer` of `PtaSubstituteEmployee`. */
  substitutes: path('shift-swaps/substitutes'),
  /** Query `PtaShiftSwapScheduleQuery`; returns a list with one `PtaEmployeeSchedule`. */
  employeeSchedule: path('shift-swaps/schedule'),
  /** POST `PtaShiftSwapRequest`. */
  swaps: path('shift-swaps'),
  /** Returns `PtaShiftSwap`. */
  swap: path('shift-swaps/:busObjId'),
  /** POST `PtaShiftSwapDecision`. */
  decision: path('shift-swaps/decision'),
} as const;

/** Elements of the form `SCHEDULE`. */
export const PtaScheduleElement = {
  SWAP: 'ACTION_MYSCHEDULE_SWAPSHIFT',
  BILLBOARD: 'ACTION_MYSCHEDULE_BILLBOARD',
  SHARE: 'ACTION_MYSCHEDULE_SHARE',
  CO_WORKERS: 'TAB_COWORKERS_SCHEDULES',
  CO_WORKER_DATE: 'FIELD_MYSCHEDULE_TAB_COWORKERS_SCHEDULES_DATE',
  CO_WORKER_TIMES: 'FIELD_MYSCHEDULE_TAB_COWORKERS_SCHEDULES_TIMES',
  CO_WORKER_JOB: 'FIELD_MYSCHEDULE_TAB_COWORKERS_SCHEDULES_JOB',
  CO_WORKER_TEAM: 'FIELD_MYSCHEDULE_TAB_COWORKERS_SCHEDULES_TEAM',
  CO_WORKER_DEPARTMENT: 'FIELD_MYSCHEDULE_TAB_COWORKERS_SCHEDULES_DEPARTMENT',
  CO_WORKER_PROJECT: 'FIELD_MYSCHEDULE_TAB_COWORKERS_SCHEDULES_PROJECT',
  CO_WORKER_DOCKET: 'FIELD_MYSCHEDULE_TAB_COWORKERS_SCHEDULES_DOCKET',
  JOB: 'FIELD_MYSCHEDULE_TAB_MYSCHEDULE_JOB',
  TEAM: 'FIELD_MYSCHEDULE_TAB_MYSCHEDULE_TEAM',
  DEPARTMENT: 'FIELD_MYSCHEDULE_TAB_MYSCHEDULE_DEPARTMENT',
  PROJECT: 'FIELD_MYSCHEDULE_TAB_MYSCHEDULE_PROJECT',
  DOCKET: 'FIELD_MYSCHEDULE_TAB_MYSCHEDULE_DOCKET',
} as const;

/** Both days belong to it. */
export interface PtaDateRange {
  startDate: string;
  endDate: string;
}

type PtaScheduleDetail = Partial<
  Record<'job' | 'team' | 'dept' | 'project' | 'docket' | 'activity', Partial<PtaNamedRecord> | null>
>;

export interface PtaScheduleShift {
  /** The day that lists the shift, also if a night shift ends on the next one. */
  workDate: string;
  startTime?: string;
  endTime?: string;
  details?: PtaScheduleDetail[];
  /** Set if the entry is an absence. Without times it lasts the whole day. Co-workers can't see its `timeCode`. */
  ltaDetail?: { timeCode?: PtaNamedRecord };
}

/** An open shift. The first employee to claim it gets it. */
export interface PtaBillboardShift extends PtaScheduleShift {
  /** For claiming it. */
  id: number;
  comment?: string | null;
}

export interface PtaScheduleDayAnswer {
  workDate?: string;
  schedules?: PtaScheduleShift[] | null;
  billboardShifts?: PtaBillboardShift[] | null;
  /** The name of the holiday. */
  holiday?: string | null;
}

/** The same as the client returns it. */
export interface PtaScheduleDay extends PtaScheduleDayAnswer {
  workDate: string;
  schedules: PtaScheduleShift[];
}

export type PtaWorkTexts = Partial<Record<'job' | 'team' | 'department' | 'project' | 'docket', string>>;

/** One employee's entries: in the lists those of one day, for a swap those of the whole range. */
export interface PtaEmployeeSchedule {
  empName?: string;
  fullName?: string;
  schedules: (PtaScheduleShift & PtaWorkTexts)[];
}

export interface PtaCalendarLink {
  url: string;
}

export interface PtaSubstituteEmployee {
  empName: string;
  empId: number;
  fullName: string;
}

export type PtaSwapFilterType = 'team' | 'department' | 'project' | 'docket';

/** The four values are `locName`s. */
export interface PtaSwapFilters extends Partial<Record<PtaSwapFilterType, string>> {
  jobQualified?: boolean;
  notScheduled?: boolean;
}

export interface PtaSubstituteSearch extends PtaSwapFilters {
  /** When the shift begins that is offered, as the server has sent it. */
  startTime: string | undefined;
}

export interface PtaFilterLookup {
  /** Words, all of which a value has to contain. */
  searchTokens: string;
  workDate: string;
  filterType: PtaSwapFilterType;
}

/** Its days are written "MM/DD/YYYY". */
export interface PtaShiftSwapScheduleQuery extends PtaDateRange {
  empName: string;
}

export const PtaShiftSwapType = { GIVE_AWAY: 1, REQUEST: 2 } as const;
export type PtaShiftSwapType = (typeof PtaShiftSwapType)[keyof typeof PtaShiftSwapType];

export const PtaShiftSwapStatus = {
  PENDING: 'PENDING',
  ACCEPTED: 'ACCEPTED',
  EXCEPTION: 'EXCEPTION',
  REJECTED: 'REJECTED',
} as const;
export type PtaShiftSwapStatus = keyof typeof PtaShiftSwapStatus;

export interface PtaTimeSpan {
  startTime: string;
  endTime: string;
}

export interface PtaShiftSwapRequest {
  type: PtaShiftSwapType;
  substitute: PtaEmployeeLookup;
  myShift: PtaTimeSpan;
  otherShift: PtaTimeSpan;
  comments: string | undefined;
  clientDate: string;
}

export const SWAP_NOTE_LENGTH = 100;

export interface PtaSwapViolation {
  violationMessage: string;
  severity: 'WARNING' | 'ERROR' | 'APPROVED';
}

export type PtaWorkflowBranch = [code: string, label: string];

export interface PtaShiftSwap {
  busObjId: number;
  type: PtaShiftSwapType;
  status: PtaShiftSwapStatus;
  requester: Omit<PtaEmployeeLookup, 'id'>;
  substitute: PtaEmployeeLookup;
  myShift: PtaTimeSpan & { affectedDate: string };
  /** `affectedDate` is in milliseconds, as a number or as its text. */
  otherShift: PtaTimeSpan & { affectedDate: number | string };
  /** Only present if it is the user's turn to decide. */
  workflowNode?: { nodeId: number; branches: [deny: PtaWorkflowBranch, approve: PtaWorkflowBranch] };
  comments?: string;
  violations: PtaSwapViolation[];
}

export interface PtaShiftSwapDecision {
  busobjId: number;
  nodeId: number;
  branch: string;
  comments: string | null;
  dateAffected: string;
  startTime: string;
  substituteDateAffected: string | undefined;
  substituteStartTime: string | undefined;
}
