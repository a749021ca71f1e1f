/** The vaq timesheets. Plain data, shared with the server. */
import type { VaqLaborMetricConfig, VaqLaborMetricData, VaqLaborMetricMap } from '../labor-metrics/labor-metrics-api';
import type { VaqChoice, VaqEmployee, VaqPersona, VaqTeam } from '../vaq-api';
import type { DurationTimeFormatDisplayOption, VaqPunchType } from '../vaq-values';

/** For the signed-in user, `MY_PERSONA` can be used as the `:personaId` of a path. */
export const MY_PERSONA = 'myself';

export const VaqTimesheetPath = {
  /** Returns `VaqLaborMetric[]`. */
  laborMetrics: '/api/v1/vaq/labor-metric',
  /** Returns `VaqTaShift[]`. */
  shifts: '/api/v1/vaq/ta/shifts',
  /** Query `date`, `teamUuids`, `isAdminTeam`; returns `VaqPayGroupInfo`. */
  payGroups: '/api/v1/vaq/pay-groups/info-for-teams',
  /** Returns `VaqTaCompanyPreferences`. */
  preferences: '/api/v1/vaq/ta/companies',
  /** Query `includeDelegateTeam`; returns `VaqTaTeam[]`. */
  teams: '/api/v1/vaq/teams/myself',
  issueTypes: '/api/v1/ta/issue-types',
  resolutionTypes: '/api/v1/ta/resolution-types',
  /** Query: a `VaqTeamFilters`; returns `VaqTeamTimesheet`. */
  teamTimesheet: '/api/v1/ta/team-timesheets',
  /** POST `startDate` and `personaIds`. */
  teamApproval: '/api/v1/ta/team-timesheets/approvals',

  /** Returns the `VaqTimesheetRecord` of the pay period that holds the date. */
  timesheet: '/api/v1/ta/personas/:personaId/timesheets/:date',
  configGroup: '/api/v1/ta/personas/:personaId/timesheets/:date/config-group',
  /** POST `days`, a `VaqAggregateDay[]`. */
  submit: '/api/v1/ta/personas/:personaId/timesheets/:date/submission',
  /** PUT a `VaqStatusChange`. */
  status: '/api/v1/ta/personas/:personaId/timesheets/:date/status',
  /** POST `fromDate`. */
  copy: '/api/v1/ta/personas/:personaId/timesheets/:date/copies',
  processPunches: '/api/v1/ta/personas/:personaId/timesheets/:date/punch-processing',
  /** Query `startDate`, `endDate`; returns `VaqTimesheetChange[]`. */
  history: '/api/v1/ta/personas/:personaId/timesheet-history',
  /** POST a `VaqTimeEditBody`. */
  edits: '/api/v1/ta/personas/:personaId/timesheet-days/:date/parts/:dayPartIndex/edits',
  /** DELETE */
  edit: '/api/v1/ta/personas/:personaId/timesheet-days/:date/parts/:dayPartIndex/edits/:editId',
  /** PUT a `VaqScheduledShift`. */
  scheduledShift: '/api/v1/ta/personas/:personaId/timesheet-days/:date/scheduled-shift',
  /** POST a `VaqIssueResolution`. */
  resolutions: '/api/v1/ta/personas/:personaId/timesheet-issue-resolutions',
  /** POST a `VaqPunchRequest`: it adds, changes and deletes. */
  punches: '/api/v1/ta/personas/:personaId/timesheet-punches',
  /** POST a `VaqNewNote`. */
  notes: '/api/v1/ta/personas/:personaId/timesheet-notes/:kind',
} as const;

/** The built-in labor metrics, and their fields in an entry. */
export const LABOR_METRIC_FIELDS = {
  JOB: 'job',
  LOCATION: 'location',
  ORGLVL1: 'orgLevel1',
  ORGLVL2: 'orgLevel2',
  ORGLVL3: 'orgLevel3',
  ORGLVL4: 'orgLevel4',
  PROJECT: 'project',
  SHIFT: 'payShift',
} as const;

/**
 * The names of changed fields in the history. With the prefix "vaq.ta.", they are the translation keys of their labels.
 */
export const HistoryField = {
  duration: 'domain.time.duration',
  startTime: 'domain.shift.startTime',
  endTime: 'domain.shift.endTime',
  timeCode: 'domain.timeCode.entity',
  currency: 'domain.timeCode.datatype.currency',
  numeric: 'domain.timeCode.datatype.numeric',
} as const;

export interface VaqLaborMetric {
  id: string;
  code: string;
  /** A translation key without its "vaq.ta.". */
  nameKey: string;
  valueTypeNameKey: string;
}

export type VaqBookedLabor = Partial<
  Record<(typeof LABOR_METRIC_FIELDS)[keyof typeof LABOR_METRIC_FIELDS], VaqChoice>
> & {
  customLmValues?: { value: VaqLaborMetricMap[string]; laborMetric: { id: string; code: string } }[];
};

/** The labor metrics of an entry, by their codes. */
export function laborMetricMapOfEntry(entry: VaqBookedLabor): VaqLaborMetricMap {
  return Object.fromEntries([
    ...Object.entries(LABOR_METRIC_FIELDS).flatMap(([code, field]) =>
      entry[field] ? [[code, entry[field]] as const] : [],
    ),
    ...(entry.customLmValues ?? []).map(({ laborMetric, value }) => [laborMetric.code, value] as const),
  ]);
}

export interface VaqTimeCode extends VaqChoice {
  timeCodeDataType: 'TIME' | 'CURRENCY' | 'NUMERIC';
  currencyFormat?: string;
  numericUnit?: string;
  decimalPlaces?: number;
}

export interface VaqPayType extends Partial<VaqChoice> {
  code: string;
  /** False for unpaid time. */
  paid?: boolean;
}

export interface VaqTimesheetNote {
  text: string;
  creator?: VaqEmployee;
  createdTimestamp?: string;
}

/** The value of an entry. Times are instants, durations are in minutes. */
export interface VaqEntryValues {
  duration?: number;
  startTime?: string;
  endTime?: string;
  currency?: number;
  numeric?: number;
}

export type VaqTimeEditType = 'DURATION_EDIT' | 'HOURLY_TIME_EDIT' | 'CURRENCY_EDIT' | 'NUMERIC_EDIT';

export interface VaqTimeEdit extends VaqEntryValues, VaqBookedLabor {
  id: string;
  timeEditType: VaqTimeEditType;
  timeCode: VaqTimeCode;
  payType?: VaqPayType;
  notes?: VaqTimesheetNote[];
  /** Comes from approved time off or a holiday, and can't be changed on the timesheet. */
  systemGenerated?: boolean;
  holiday?: { name: string; eligible: boolean; rules: { nameKey: string; met: boolean }[] };
}

export interface VaqTimeEditBody extends Omit<VaqEntryValues, 'numeric'>, VaqBookedLabor {
  timeEditType: VaqTimeEditType;
  timeCode: VaqTimeCode;
  numeric?: number | string;
  /** The id of the entry to change. */
  id?: string;
}

export interface VaqPunchRequest {
  /** The id of the punch to change or delete. */
  id?: string;
  timestamp: string;
  type: `${VaqPunchType}`;
  timeZone: string | null;
  manuallyCreated: boolean;
  timestampUser: string | null;
  deleted: boolean;
  lmMap: VaqLaborMetricMap | null;
}

export interface VaqTimesheetPunch extends Pick<VaqPunchRequest, 'timestamp' | 'type'> {
  id: string;
  time?: string;
  timeZone?: string;
  /** Set if the server has rounded the time. */
  timestampRounded?: string;
  /** Set if the time was entered by hand. */
  timestampUser?: string | null;
  manuallyCreated?: boolean;
  deleted?: boolean;
  lmMap?: VaqLaborMetricMap;
  latitude?: number;
  longitude?: number;
  geofenceViolation?: 'WARNING' | 'ERROR';
  notes?: VaqTimesheetNote[];
}

/** A correction replaces the clock's time. */
export const timeOfPunch = ({ timestamp, timestampUser }: Pick<VaqTimesheetPunch, 'timestamp' | 'timestampUser'>) =>
  timestampUser ?? timestamp;

export interface VaqTimesheetIssue {
  /** The day that lists it. The app adds it. */
  date: string;
  type: string;
  /** True for an error, false for an exception. */
  error: boolean;
  startTime?: string;
  endTime?: string;
  timeZone: string;
  breakType?: string;
  breakIdentifier?: string;
  timeCode?: { code: string };
  duration?: number;
}

export interface VaqIssueType {
  code: string;
  nameKey: string;
}

export interface VaqResolutionType extends VaqIssueType {
  /** The codes of the issues that this resolves. Missing for all. */
  issueTypes?: string[];
  supplies?: 'TIME' | 'TIME_CODE';
}

export interface VaqIssueResolution {
  date: string;
  /** As the server listed it, because issues have no id. */
  issue: Omit<VaqTimesheetIssue, 'date'>;
  resolutionType: string;
  punchTime?: string;
  timeCode?: string;
}

export interface VaqTimesheetDayPart {
  edits?: VaqTimeEdit[];
  punches?: VaqTimesheetPunch[];
  scheduleStartTime?: string;
  scheduleEndTime?: string;
  issues?: VaqTimesheetIssue[];
}

/** Calculated by the server from punches and entries. */
export interface VaqWorkDetail extends VaqEntryValues, VaqBookedLabor {
  timeCode?: VaqTimeCode;
  payType?: VaqPayType;
}

export interface VaqTimesheetDay {
  date: string;
  type: 'TIME_CLOCK' | 'TIME_ENTRY';
  timeZone: string;
  notes?: VaqTimesheetNote[];
  parts: VaqTimesheetDayPart[];
  details: VaqWorkDetail[];
  canEdit: boolean;
  canEditPunches: boolean;
}

export type VaqTimesheetStatus = 'NOT_SUBMITTED' | 'SUBMITTED' | 'REJECTED' | 'APPROVED';

export interface VaqStatusChange {
  status: Exclude<VaqTimesheetStatus, 'SUBMITTED'>;
  /** The reason for a rejection. */
  reason?: string;
}

export interface VaqPeriod {
  startDate: string;
  endDate: string;
}

export interface VaqTimesheet extends VaqPeriod {
  persona?: VaqPersona;
  status: VaqTimesheetStatus;
  rejectionReason?: string;
  days: VaqTimesheetDay[];
  /** Latest first. Without them, there may be some, but nothing can be copied. */
  earlierPeriods?: VaqPeriod[];
  /** False for the latest period. */
  hasNextPeriod?: boolean;
  employmentStatusHistory?: { startDate: string; status: string }[];
  hasDaysOutsideEmployment?: boolean;
  /** Punches arrived from a clock after the timesheet was submitted and aren't included yet. */
  hasUnprocessedPunches?: boolean;
  /** The key of a remark on the export to payroll. */
  payrollExportResult?: string;
}

type Lacking<Known, Added extends keyof Known> = Omit<Known, Added> & Partial<Pick<Known, Added>>;

export type VaqIssueRecord = Lacking<VaqTimesheetIssue, 'date' | 'timeZone'>;

export interface VaqDayRecord extends Omit<Lacking<VaqTimesheetDay, 'timeZone' | 'details'>, 'parts'> {
  parts?: (Omit<VaqTimesheetDayPart, 'issues'> & { issues?: VaqIssueRecord[] })[];
}

/** A timesheet as the server sends it. The app adds what follows from the rest. */
export interface VaqTimesheetRecord extends Omit<Lacking<VaqTimesheet, 'startDate' | 'endDate'>, 'days'> {
  days?: VaqDayRecord[];
}

/** The minutes of a day that the employee saw when they submitted the timesheet. */
export interface VaqAggregateDay {
  date: string;
  duration: number;
}

export interface VaqTimesheetConfigGroup extends VaqLaborMetricConfig {
  id: string;
  name: string;
  timeCodeSettings: { timeCode: VaqTimeCode; timeCodeEntryType: 'HOURLY' | 'DURATION' }[];
  laborMetricSettings: { laborMetric: VaqLaborMetric; required?: boolean }[];
  timeCodeDisplayType?: string;
  payTypeDisplayType?: string;
  /** Which punches can be added. Missing for all types. */
  punchTypes?: `${VaqPunchType}`[];
  /** What the employee's time is booked on by default. */
  defaultLaborMetrics?: VaqLaborMetricMap;
  /** What the employee agrees to when submitting. */
  attestationText?: string;
}

export type VaqNoteKind = 'day' | 'edit' | 'punch';

export interface VaqNewNote {
  date: string;
  text: string;
  timesheetEditUuid?: string;
  punchUuid?: string;
}

export const VAQ_NOTE_LENGTH = 500;

export type VaqHistoryValue = VaqLaborMetricMap[string] | VaqChoice[] | undefined;

export interface VaqTimesheetChange {
  type: 'ADDED' | 'CHANGED' | 'DELETED';
  /** The day of the entry or punch. */
  date: string;
  updatedBy: string;
  timeZone: string;
  currentEdit: VaqEntryValues & {
    createdTimestamp: string;
    punch?: { type: string };
    timestamp?: string;
    timeCode?: VaqTimeCode;
  };
  /** A field is a `HistoryField`, a punch type or the `nameKey` of a labor metric. */
  changedValues: { field: string; oldValue?: VaqHistoryValue; newValue?: VaqHistoryValue }[];
}

export interface VaqTaCompanyPreferences {
  durationTimeFormatDisplayOption: `${DurationTimeFormatDisplayOption}`;
}

/** Times are "HH:mm". If a shift has none, the manager enters them. */
export interface VaqTaShift extends VaqChoice {
  startTime?: string;
  endTime?: string;
}

export interface VaqScheduledShift {
  startTime: string;
  endTime: string;
}

export interface VaqTaTeam extends VaqTeam {
  adminTeam: boolean;
}

export interface VaqPayGroupInfo {
  payGroups: { id: string; description?: string }[];
  configGroups: { id: string; name: string }[];
}

export interface VaqTeamFilters {
  /** A day of the period; today without one. */
  date?: string;
  /** Ids, joined by ",". */
  teamUuids?: string;
  payGroupId?: string;
  configGroupId?: string;
}

export interface VaqTeamRow {
  persona: VaqPersona;
  status: VaqTimesheetStatus;
  totalMinutes: number;
  exceptionTotal: number;
  errorTotal: number;
}

export interface VaqTeamTimesheet extends VaqPeriod {
  /** False for the first and the last period. */
  hasPreviousPeriod?: boolean;
  hasNextPeriod?: boolean;
  bucketSummary: {
    /** Minutes, under a translation key. */
    buckets: { label: string; value: number }[];
    employeeTimesheetSummaryRows: VaqTeamRow[];
  };
  /** Summed over the team and the period. */
  details: VaqWorkDetail[];
  laborMetricChoices: VaqLaborMetricData['choices'];
}
