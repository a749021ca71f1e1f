/**
 * The pta timesheets. Plain data, shared with the server. Unless a field says otherwise, times are the employee's local
 * time as if it were UTC, and a work day is its midnight.
 */
import type { MaybeEmpty } from '@frame/http/lenient-reading';
import { PtaService, ptaPath, type PtaEmployeeLookup, type PtaNamedRecord, type PtaTransactionType } from '../pta-api';

/** A text or, as some servers send it, milliseconds. It is sent back as it came. */
export type PtaWorkDate = string | number;

const path = (endpoint: string) => ptaPath(PtaService.TIMESHEET, endpoint);

export const PtaTimesheetPath = {
  /** Query `empName`, `from`, `to`, `authStatus`, and `full` for the days without entries too. */
  workSummaries: path('/work-summaries'),
  /** The same with `teamName`, `index` and `max`; returns `entities` of `PtaTeamWorkSummaries`. */
  teamWorkSummaries: path('/team-work-summaries'),
  managedTeams: path('/managed-teams'),
  codeSummary: path('/code-summary'),
  /** GET with `empName`, `from`, `to`; POST `PtaTimeApprovals`, returns validation messages. */
  attestations: path('/time-attestations'),
  /** POST `PtaSendWorkmailRequest`, returns validation messages. */
  workmail: path('/workmail'),
  authorize: path('/work-summary-authorized'),
  authorizeTeam: path('/work-summary-authorized-team'),
  weeklyTimesheet: path('/weekly-timesheet'),
  comments: path('/work-summary-comments'),
  absent: path('/absent'),
  partialAbsent: path('/partial-absent'),
  clocks: path('/clocks'),
  elapsedTimes: path('/elapsed-times'),
  details: path('/details'),
  deleteEntry: path('/delete-entry'),
} as const;

/** The kinds of entries that a work day has. */
export const PtaLookupEntryType = {
  Clocks: 'Clocks',
  WorkDetails: 'WorkDetails',
  Premiums: 'Premiums',
  ElapsedDetails: 'ElapsedDetails',
  AbsentLta: 'AbsentLta',
} as const;
export type PtaLookupEntryType = keyof typeof PtaLookupEntryType;
export type PtaDetailType = 'WorkDetails' | 'Premiums' | 'ElapsedDetails';

/** In upper case, five of these are the clock types that carry such a code. */
export const PtaLookupField = {
  TimeCode: 'TimeCode',
  HourType: 'HourType',
  Job: 'Job',
  Project: 'Project',
  Team: 'Team',
  Department: 'Department',
  Docket: 'Docket',
} as const;
export type PtaLookupField = keyof typeof PtaLookupField;

/** Elements of the form `TIMESHEET`; those of the entries' fields come from `ptaFieldElement`. */
export const PtaTimesheetElement = {
  submit: 'ACTION_TIMESHEET_SUBMIT',
  attest: 'ACTION_TIMESHEET_ATTEST',
  authorize: 'ACTION_TIMESHEET_AUTHORIZE',
  codeSummary: 'ACTION_TIMESHEET_CODE_SUMMARY',
  comments: 'FIELD_TIMESHEET_COMMENTS',
  lta: 'FIELD_TIMESHEET_LTA',
  clocksAdd: 'ACTION_TIMESHEET_DETAILS_CLOCKS_ADD',
  elapsedTimesAdd: 'ACTION_TIMESHEET_DETAILS_ELAPSEDTS_ADD',
  ltaDetailsAdd: 'ACTION_TIMESHEET_DETAILS_LTA_ADD',
  workDetailsAdd: 'ACTION_TIMESHEET_DETAILS_WORKDETAILS_ADD',
  workPremiumsAdd: 'ACTION_TIMESHEET_DETAILS_WORKPREMIUMS_ADD',
  entryEdit: 'ACTION_TIMESHEET_DETAILS_EDIT',
  entryDelete: 'ACTION_TIMESHEET_DETAILS_DELETE',
} as const;

const SECTIONS = {
  Clocks: 'CLOCKS',
  WorkDetails: 'WORKDETAILS',
  Premiums: 'WORKPREMIUMS',
  ElapsedDetails: 'ELAPSEDTS_ELAPSEDTIMES',
};

/** "FIELD_TIMESHEET_DETAILS_WORKDETAILS_RATE" */
export const ptaFieldElement = (entryType: keyof typeof SECTIONS, field: string) =>
  `FIELD_TIMESHEET_DETAILS_${SECTIONS[entryType]}_${field.toUpperCase()}`;

export const PTA_CODE_FIELDS = ['timecode', 'hourType', 'job', 'project', 'team', 'department', 'docket'] as const;
export type PtaCodeField = (typeof PTA_CODE_FIELDS)[number];
/** What an entry is booked on, as the server returns it. */
export type PtaCodes = Partial<Record<PtaCodeField, PtaNamedRecord | null>>;
/** What an entry is booked on, as it is sent to the server. */
export type PtaCodeNames = Record<PtaCodeField, string | null>;

export const PtaAttestationState = {
  PENDING: 'PENDING',
  /** Pending, and the employee has seen it. */
  SHOWN: 'SHOWN',
  APPROVE: 'APPROVE',
  REJECT: 'REJECT',
  RESOLVED: 'RESOLVED',
} as const;
export type PtaAttestationState = keyof typeof PtaAttestationState;

export const PTA_REJECT_COMMENT_MAX_LENGTH = 75;
export const COMMENT_MAX_LENGTH = 1500;

/** The employee's confirmation or rejection of their time on one work day. */
export interface PtaTimeAttestation {
  id: number;
  startWorkDate: PtaWorkDate;
  state: { name: PtaAttestationState };
  comment?: string | null;
  /** A real instant. */
  lastUpdated: string;
}

export interface PtaClockEntry {
  /** Its position in the list, which changes with the other clocks. */
  index: number;
  type: PtaTransactionType;
  time: string;
  /** The code that a transfer switches to. */
  data?: string | null;
  location?: string | null;
  extData?: string | null;
}

export interface PtaClockList {
  workSummaryId: number;
  clocks: PtaClockEntry[];
}

export interface PtaElapsedTime extends PtaCodes {
  /** Undefined for the day's primary entry. */
  ovrId?: number | null;
  ovrDate: PtaWorkDate;
  minutes: number;
}

/** A work detail or a premium. */
export interface PtaDetail extends PtaCodes {
  /** Without it, the entry can't be changed, for example because it follows from clocks or a holiday. */
  id?: number | null;
  startTime?: string | null;
  endTime?: string | null;
  minutes: number;
  rate?: number | null;
  comments?: string | null;
}

export interface PtaWorkSummary {
  id: number;
  empId: number;
  workDate: PtaWorkDate;
  /** The day's minutes of work. The server calculates them, and subtracts unpaid breaks. */
  wrkMins: number;
  /** Submitted day by day instead of weekly, with work details and premiums. */
  daily: boolean;
  readOnly: boolean;
  /** Undefined or empty if nothing is wrong. */
  exceptions?: { error: boolean; text: string }[] | null;
  authorized: boolean;
  comments?: string | null;
  /** The record, or only its name. */
  absentTimeCode?: PtaNamedRecord | string | null;
  /** `replyDate` is a real instant. */
  attestMessage?: { replyDate: string; message?: string | null }[] | null;
  clocks?: PtaClockList | null;
  elapsedTimes?: PtaElapsedTime[] | null;
  workDetails?: PtaDetail[] | null;
  premiums?: PtaDetail[] | null;
  /** Attached by the client. */
  timeAttestation?: PtaTimeAttestation;
}

export interface PtaWorkSummaries {
  from: PtaWorkDate;
  to: PtaWorkDate;
  workSummaries: PtaWorkSummary[];
}

/** As the server sends them. A week without entries may come without its list, or without anything. */
export type PtaWorkSummariesAnswer = MaybeEmpty<PtaWorkSummaries> | null;

export interface PtaTeamWorkSummaries {
  employee: PtaEmployeeLookup;
  timesheet?: PtaWorkSummariesAnswer;
  timeAttestations?: PtaTimeAttestation[] | null;
}

/** Minutes by time code (rows) and hour type (columns). */
export interface PtaCodeMatrix {
  cols: string[];
  rows: string[];
  matrix: { row?: (number | null)[] }[];
}

export interface PtaElapsedTimeEntry extends PtaCodeNames {
  ovrId: number | null;
  ovrDate: PtaWorkDate;
  minutes: number;
}

export interface PtaElapsedTimeRequest {
  empId: number;
  worksDate: PtaWorkDate;
  /** A new entry is sent together with the unchanged primary entry. */
  elapsedtimes: (PtaElapsedTimeEntry | PtaElapsedTime)[];
}

export interface PtaDetailRequest extends PtaCodeNames {
  workSummaryId: number;
  entryType: 'WorkDetails' | 'Premiums';
  /** Null for a new one. */
  id: number | null;
  startTime: string | null;
  endTime: string | null;
  minutes: number;
  rate: number | null;
}

export interface PtaEntryReference {
  workSummaryId: number;
  entryType: PtaDetailType;
  /** For an elapsed time, its `ovrId`. */
  id: number | null;
}

export interface PtaPartialAbsentRequest {
  workSummaryId: number;
  timecodeName: string;
  /** Real instants, in milliseconds. If null, the absence covers the rest of the shift. */
  startTime: number | null;
  endTime: number | null;
  comments: string | null;
}

export interface PtaWeeklyTimesheetSubmitRequest {
  comment: string | undefined;
  empName: string;
  submitted: true;
  weekStartsFrom: string;
  workSummaryIds: number[];
}

export interface PtaTimeApprovals {
  timeApprovals: { id: number; state: PtaAttestationState; comment: string | null }[];
}

/** A manager's reply to a rejection. */
export interface PtaSendWorkmailRequest {
  attestationId: number;
  message: string;
}
