/** The vaq schedules. Plain data, shared with the server. Days are "YYYY-MM-DD". */
import type { VaqChoice, VaqComponentCompany, VaqEmployee } from '../vaq-api';
import type { LaborMetricDisplayType } from '../vaq-values';

export const VaqSchedulePath = {
  /** Query `personaIds`, `startDate`, `endDate`; returns the user's `VaqScheduleTeam[]`. */
  myTeams: '/api/v1/sched/my-schedule-teams',
  /** Query `coids`, `startDate`, `endDate`; returns `VaqScheduleTeam[]`. */
  managedTeams: '/api/v1/sched/schedule-teams',
  team: '/api/v1/sched/schedule-teams/:teamId',
  /** Returns `VaqScheduleTeamConfig`. */
  configuration: '/api/v1/sched/schedule-teams/:teamId/configuration',
  /** Returns `VaqScheduleLaborMetric[]`. */
  laborMetrics: '/api/v1/sched/schedule-teams/:teamId/labor-metrics',
  /** Query `asOfDate`; returns `VaqScheduleTeamMember[]`. */
  members: '/api/v1/sched/schedule-teams/:teamId/members',
  /** Returns all of the team's `VaqScheduleOutline[]`, newest first. */
  scheduleList: '/api/v1/sched/schedule-teams/:teamId/schedule-list',
  /** Query `startDate`, `endDate`; returns `VaqSchedule[]`. */
  teamSchedules: '/api/v1/sched/schedule-teams/:teamId/schedules',
  /** Query `startDate`, `endDate`; returns `VaqScheduleCost`. */
  cost: '/api/v1/sched/schedule-teams/:teamId/cost',
  /** Query `startDate`, `endDate`; returns `VaqCoworkerDay[]`. */
  coworkers: '/api/v1/sched/schedule-teams/:teamId/co-workers',
  /** Query `personaId`, `startDate`, `endDate`; returns that co-worker's `VaqShift[]`. */
  shiftsToSwap: '/api/v1/sched/schedule-teams/:teamId/shifts-to-swap',
  /** PUT `{ startDate, endDate, postStatus }`; returns `{ status }`. */
  teamStatus: '/api/v1/sched/schedule-teams/:teamId/status',
  /** PUT `{ startDate, endDate, comment }`. */
  teamDayNote: '/api/v1/sched/schedule-teams/:teamId/days/:dayId/note',
  /** Query `VaqShiftMatch`; returns `VaqMatchPersona[]`. */
  matches: '/api/v1/sched/shift-matches',

  /** Query `startDate`, `endDate`; returns `VaqEmployeeSchedule`. */
  employeeSchedule: '/api/v1/sched/personas/:personaId/schedule',
  /** Returns `VaqSchedulePersonaData`. */
  personaData: '/api/v1/sched/personas/:personaId/settings',
  /** POST `{ startDate, endDate }`. */
  acknowledgements: '/api/v1/sched/acknowledgements',

  /** POST `VaqCreateSchedule`; returns the `VaqScheduleOutline`. */
  schedules: '/api/v1/sched/schedules',
  /** POST `VaqCopySchedule`; returns the new `VaqScheduleOutline`. */
  copies: '/api/v1/sched/schedule-copies',
  /** PUT `{ postStatus }`; returns `{ status }`. */
  status: '/api/v1/sched/schedules/:scheduleId/status',
  /** PUT `{ comment }`. */
  dayNote: '/api/v1/sched/schedules/:scheduleId/days/:dayId/note',
  /** POST `VaqShiftRequest`. */
  shifts: '/api/v1/sched/shifts',
  /** DELETE. */
  shift: '/api/v1/sched/shifts/:shiftId',

  /** GET returns `VaqChangeRequestList`; POST takes a swap or fill-in as `VaqScheduleChangeRequest`. */
  changeRequests: '/api/v1/sched/change-requests',
  /** POST a give-away as `VaqScheduleChangeRequest`. */
  giveaways: '/api/v1/sched/unassigned-shift-requests',
  /** POST `VaqRequestDecision`. */
  decisions: '/api/v1/sched/change-requests/:requestId/decisions',

  /** GET returns the user's `VaqAvailability[]`; POST takes a `VaqAvailabilityRequest`. */
  availabilities: '/api/v1/sched/availabilities',
  /** PUT `VaqAvailabilityRequest`. */
  availability: '/api/v1/sched/availabilities/:id',
  /** Returns `VaqAvailabilityConfiguration`. */
  availabilityConfiguration: '/api/v1/sched/availability-configuration',

  templates: '/api/v1/sched/templates',
  complianceRules: '/api/v1/sched/compliance-rules',
  complianceRuleTypes: '/api/v1/sched/compliance-rules/types',
  skills: '/api/v1/sched/skill',
} as const;

/** Used instead of a team's id for all of the employee's teams. */
export const ALL_SCHEDULE_TEAMS = 'ALL';
/** The longest comment or note, in characters. */
export const SCHEDULE_COMMENT_LIMIT = 250;

interface Reference {
  id: string;
}

export interface VaqDayRange {
  startDate: string;
  endDate: string;
}

export interface VaqScheduleTeam {
  id: string;
  name: string;
  /** The persona through which the user belongs to the team. */
  personaId: string;
  componentCompany?: VaqComponentCompany;
  timeZone?: string;
  /** 1 for Monday, which is the default, to 7 for Sunday. */
  startDayOfWeek?: number;
}

export interface VaqScheduleTeamConfig {
  name: string;
  managerApprovalRequiredForShiftSwapEnabled: boolean;
  scheduleExists: boolean;
  shiftSwappingEnabled: boolean;
  employeeGiveawayShiftToUnassignedEnabled: boolean;
  laborMetricDisplayType?: `${LaborMetricDisplayType}`;
  coverageRequirements?: { dayOfTheWeek: number; required: number }[];
  targetHours?: { dayOfTheWeek: number; hours: number }[];
}

export interface VaqScheduleLaborMetric {
  setting: { available: boolean; required: boolean; laborMetric: { code: string } };
  choices: VaqChoice[];
}

/** Employees are recognised by their `eeId`: a schedule has no ids of personas. */
export interface VaqScheduledPersona {
  employee: VaqEmployee & { eeId: string; preferredName: string };
}

export interface VaqScheduleTeamMember {
  preferredName: string;
  persona?: VaqScheduledPersona;
  skillIds?: string[];
}

/** A part of a schedule day. Its times are instants. */
export interface VaqShift {
  id: string;
  /** The day of the schedule, which the app adds: a night shift may begin or end on another one. */
  date?: string;
  startTime: string;
  endTime: string;
  inCharge: boolean;
  lmMap: Record<string, VaqChoice | undefined>;
  lastPersonaScheduleDay?: Reference;
  note?: string;
  scheduleTeam: Reference;
  /** References to the violations of the day. */
  complianceViolations: Reference[];
}

export interface VaqPersonaScheduleDay {
  /** The shifts of this day, with all their hours, also those after midnight. */
  parts: VaqShift[];
  complianceViolations: { id: string; complianceRule: Reference }[];
}

interface VaqPersonaSchedule {
  /** Undefined for the unassigned shifts. */
  persona?: VaqScheduledPersona;
  days: VaqPersonaScheduleDay[];
}

export interface VaqScheduleDay {
  id: string;
  date: string;
  note?: string;
  personaSchedules: VaqPersonaSchedule[];
}

export type VaqScheduleStatus = 'DRAFT' | 'POSTED';

/** One week of a team. */
export interface VaqScheduleOutline extends VaqDayRange {
  id: string;
  scheduleTeam: Reference;
  status: VaqScheduleStatus;
}

export interface VaqSchedule extends VaqScheduleOutline {
  days: VaqScheduleDay[];
  /** The `eeId`s of employees. */
  acknowledgedBy?: string[];
}

export interface VaqEmployeeSchedule {
  /** With the shifts of all of the employee's teams. */
  days: { id: string; date: string; parts: VaqShift[] }[];
  schedules: (VaqScheduleOutline & { awaitsAcknowledgement?: boolean })[];
}

export interface VaqSchedulePersonaData {
  laborMetricDisplayType?: `${LaborMetricDisplayType}`;
  teamManagerships: VaqTeamManagership[];
}

export interface VaqTeamManagership {
  scheduleTeam: Reference;
}

export interface VaqCoworker {
  personaDetails: VaqScheduledPersona;
  shifts: VaqShift[];
}

export interface VaqCoworkerDay {
  date: string;
  coworkers: VaqCoworker[];
}

export interface VaqScheduleCost {
  currencyCode?: string;
  days: { date: string; cost: number; budget?: number }[];
}

export type VaqComplianceErrorType = 'ERROR' | 'WARNING';

export interface VaqComplianceRule {
  id: string;
  errorType: VaqComplianceErrorType;
  /** The code of its `VaqComplianceRuleType`. */
  type?: string;
  hours?: number;
}

export interface VaqComplianceRuleType {
  code: string;
  /** The text may contain "{{hours}}". */
  messageKey: string;
}

export interface VaqScheduleTemplate {
  id: string;
  name: string;
}

export interface VaqSkill {
  id: string;
  name: string;
}

export interface VaqCreateSchedule extends VaqDayRange {
  scheduleTeam: Reference;
  template: Reference | undefined;
}

export type VaqCopyType = 'SHIFTS_AND_ASSIGNEES' | 'SHIFTS_ONLY';

export interface VaqCopySchedule extends VaqDayRange {
  schedule: Reference;
  copyType: VaqCopyType;
}

export interface VaqShiftValues extends Pick<VaqShift, 'startTime' | 'endTime' | 'inCharge' | 'lmMap'> {
  /** Undefined for a new shift. */
  id?: string;
  /** The assignee; null for an unassigned shift. */
  eeId: string | null;
  note: string | null;
}

export interface VaqShiftRequest {
  scheduleDayId: string;
  shifts: VaqShiftValues[];
}

export enum VaqScheduleChangeRequestType {
  GIVE_TO_UNASSIGNED = 'GIVE_TO_UNASSIGNED',
  SWAP = 'SWAP',
  FILL_IN = 'FILL_IN',
}

export enum VaqScheduleChangeRequestStatus {
  PENDING = 'PENDING',
  APPROVED = 'APPROVED',
  DENIED = 'DENIED',
  CANCELLED = 'CANCELLED',
}

/** Who has to decide on a request next. */
export enum VaqScheduleChangeRequestStage {
  SUBMITTER = 'SUBMITTER',
  MANAGER = 'MANAGER',
  RECEIVER = 'RECEIVER',
}

export enum VaqShiftSwapType {
  SELECT_EMPLOYEES = 'SELECT_EMPLOYEES',
}

export interface VaqScheduleChange {
  scheduleDayPartId: string;
  fromId: string;
  /** Null for the unassigned shifts. */
  toId: string | null;
}

export type VaqScheduleChangeRequest =
  | { changes: VaqScheduleChange[]; scheduleTeamId: string; comment: string; shiftSwapType: VaqShiftSwapType }
  | { changes: VaqScheduleChange[]; scheduleTeam: Reference; comment: string };

export interface VaqShiftMatch {
  scheduleTeamId: string;
  matchAvailability: boolean;
  matchJob: boolean;
  matchSeniority: boolean;
  matchSwap: boolean;
  greatToLeast: boolean;
  scheduleDayPartIds: string[];
}

export interface VaqMatchPersona {
  id: string;
  preferredName: string;
}

/** A request as the server returns it. */
export interface VaqChangeRequestRecord {
  id: string;
  /** The server's name; see `toScheduleChangeRequestType`. */
  type: string;
  status: VaqScheduleChangeRequestStatus;
  stage: VaqScheduleChangeRequestStage;
  scheduleTeam?: Reference & { name?: string };
  /** Without one, it is the user. */
  submitter?: VaqMatchPersona;
  receiver?: VaqMatchPersona;
  /** The submitter's shift, then for a swap the receiver's. */
  changes: { scheduleDayPart: VaqShift }[];
  notes?: { name: string; date: string; content: string }[];
}

/** One step of a request. */
export interface VaqRequestApproval {
  id: string;
  request: Reference;
  status: VaqScheduleChangeRequestStatus;
  timestamp: string;
}

export interface VaqChangeRequestList {
  requests: VaqChangeRequestRecord[];
  approvals: VaqRequestApproval[];
}

export interface VaqRequestDecision {
  /** The step to decide on. The server refuses the decision if the request is already at another step. */
  approvalId: string;
  action: 'APPROVE' | 'DENY' | 'CANCEL';
  comment: string;
}

/** Times are local, "YYYY-MM-DDTHH:mm:ss.SSSS". Their dates only matter for windows that end after midnight. */
export interface VaqTimeWindow {
  startTime: string;
  endTime: string;
  preferred: boolean;
}

export interface VaqAvailabilityDay {
  week: number;
  /** 1 for Monday to 7 for Sunday. */
  dayOfTheWeek: number;
  details: VaqTimeWindow[];
}

export interface VaqAvailabilityRequest {
  name: string;
  validFrom: string | null;
  validTo: string | null;
  /** All seven days, in order. */
  days: VaqAvailabilityDay[];
}

export interface VaqAvailability extends Pick<VaqAvailabilityRequest, 'name' | 'days'> {
  id: string;
  validFrom?: string;
  validTo?: string;
}

export interface VaqAvailabilityConfiguration {
  /** False for employees who don't state their availability. */
  availabilityEnabled?: boolean;
  lockAvailabilityEnabled: boolean;
  lockAvailabilityBeforeDays: number;
}
