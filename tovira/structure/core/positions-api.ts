/** Paths and records of positions. Plain data: the stand-in gateway imports this file. Dates are "YYYY-MM-DD". */
import type { OrgUnit, SortOrder } from './structure-api';

export const PositionPath = {
  nodeSummary: '/api/pa/node-summary/v1/structure-node/:structureNodeId/on-date/:effectiveDate',
  createJobNode: '/api/bs/v1/structures/:structureId/jobs/on-date/:effectiveDate',
  create: '/api/pa/v1/positions',
  createLocalised: '/api/pa/v2/positions',
  update: '/api/pa/v1/positions/update',
  updateLocalised: '/api/pa/v2/positions/update',
  /** Assigns exactly these employees; all others are removed from the position. */
  assignEmployees: '/api/pa/v1/position-employees/on-date/:effectiveDate',
  jobs: '/api/pa/v1/jobs/on-date/:effectiveDate',
  eligibleEmployees: '/api/pa/BEFE/v1/eligible-employees',
  position: '/api/pa/v1/positions/:positionId',
  localisedPosition: '/api/pa/v2/positions/:positionId',
  delete: '/api/pa/v1/positions/:positionId/delete',
  deleteVersion: '/api/pa/v1/positions/:positionId/delete/position-version',
  incumbents: '/api/pa/v1/positions/:positionId/employees/on-date/:effectiveDate',
  validateMovement: '/api/pa/v1/positions/:positionId/validate-movement',
  validatePath: '/api/pa/v1/structures/:structureId/validate-path',
  move: '/api/orchestrator/v1/positions/:positionId/move',
  groupedOrgUnits: '/api/pa/v1/grouped-org-units',
  locations: '/api/bs/v1/locations',
  jobNodeValidation: '/api/pa/v1/job-nodes/:jobNodeId/positions/:positionId',
  versionStatus: '/api/pa/v1/positions/:positionId/show-popup',
  /** With "structure-node-id", only the positions at and below that node. */
  list: '/api/pa/BEFE/v1/structures/:structureId/positions',
  download: '/api/pa/BEFE/v1/structures/:structureId/positions/download',
  /** All versions except the one in the list. */
  versions: '/api/pa/BEFE/v1/positions/:positionId/versions',
  historyYears: '/api/pa/v1/positions/:positionId/history/years',
  history: '/api/pa/v1/positions/:positionId/history',
} as const;

export const PositionStatusCode = { ACTIVE: 'ACTIVE', INACTIVE: 'INACTIVE', PROPOSED: 'PROPOSED' } as const;
export type PositionStatusCode = keyof typeof PositionStatusCode;

/** The `status` of a row: how an active position is staffed, or else its status code. */
export type StaffingStatus = 'OPEN' | 'FILLED' | 'PARTIALLY_FILLED' | 'OVERSTAFFED' | 'PROPOSED' | 'INACTIVE';

/** The status of an assignment that hasn't started yet. */
export const APPROVED = 'APPROVED';

export const DEFAULT_SORT_FIELD = 'positionNumber';
export const DEFAULT_PER_PAGE_COUNT = 25;

export interface EffectivePeriod {
  start: string;
  end?: string | null;
}

export interface PositionQuery {
  structureId: string;
  structureNodeId?: string;
  searchValue: string;
  fromEffectiveDate?: string;
  toEffectiveDate?: string;
  fteStart?: number | string;
  fteEnd?: number | string;
  pageNumber: number;
  perPageCount: number;
  /** Values of `StaffingStatus`, joined by commas. */
  statusFilter: string;
  /** Titles of the job's parent levels, joined by commas. */
  orgLevelFilter?: string;
  /** A field of `PositionRecord`, or "startDate". */
  sortField: string;
  sortOrder: SortOrder;
}

/** One version of a position, as the tables list it. */
export interface PositionRecord {
  positionId: string;
  jobStructureNodeId: string;
  parentStructureNodeId: string;
  positionNumber: string;
  alternatePositionNumber?: string;
  title: string;
  fte: number;
  status: StaffingStatus;
  /** `start` is empty if the server sends no period. */
  effectivePeriod: EffectivePeriod;
  employeeCount: number;
  incumbents?: { incumbent: string; employeeFte: number; jobType?: string }[];
  // The positions of one job node have none of these: they are the same for all.
  structureId?: string;
  jobCode?: string;
  jobTitle?: string;
  /** The names of the nodes down to the job, joined by "/". */
  path?: string;
}

export interface PositionRow extends PositionRecord {
  /** The row's key in its table. */
  nodeId: string;
  isLoading?: boolean;
  isExpanded?: boolean;
  children?: PositionRow[];
}

export interface PositionsPage<Row = PositionRow> {
  list: Row[];
  totalCount: number;
}

export interface NodeSummary {
  name: string;
  path: string;
}

export interface JobRecord {
  jobOrgUnitId: string;
  jobCode: string;
  jobTitle: string;
}

export interface JobNodeRequest {
  structureId: string;
  parentStructureNodeId: string;
  orgUnitId: string;
}

export interface EligibleEmployeesQuery {
  structureId: string;
  structureNodeId: string;
  jobOrgUnitId: string;
}

export interface EligibleEmployee {
  employeeId: string;
  employeeName: string;
  employeeNumber: string;
  jobType?: string;
  /** 1 minus the FTE of all of the employee's positions in the structure. */
  availableFte: number;
}

/** An employee of the position that is being edited. Their number and job type are those of the eligible employee. */
export interface PositionEmployee {
  employeeId: string;
  employeeName?: string;
  employeeFirstName?: string;
  employeeLastName?: string;
  employeeFte: number;
  availableFte?: number;
  positionEmployeeStatusCode?: string;
}

/** An employee in the list of a position's incumbents. */
export interface Incumbent {
  employeeNumber: string;
  employeeName: string;
  employeeFte: number;
  jobType?: string;
}

export interface EmployeeFteAssignment {
  employeeId: string;
  employeeFte: number;
}

export interface EmployeeAssignment {
  positionId: string;
  employees: EmployeeFteAssignment[];
}

export interface AssignmentAnswer {
  /** One entry for each employee. */
  employeeResponse?: { status?: string | number | null }[];
}

/** Whether an employee of an `AssignmentAnswer` wasn't assigned. A success may have no status. */
export const isFailedAssignment = ({ status }: { status?: string | number | null }): boolean =>
  !/^(success|ok|2\d\d)?$/i.test(String(status ?? ''));

export interface PositionTexts {
  title: string;
  description: string;
  alternatePositionNumber: string;
  reason: string | null;
  reasonDescription: string;
}

export interface PositionTranslation extends PositionTexts {
  localeCode: string;
}

interface PositionBody {
  /** Only in an update. */
  positionId?: string;
  structureId: string;
  fte: number;
  /** Undefined if nobody knows it: the position's job may be missing in the list of jobs. */
  jobCode: string | undefined;
  jobOrgUnitId: string;
  parentStructureNodeId: string;
  jobStructureNodeId?: string;
  /** If no version starts on this day, the update creates a new version. */
  effectiveDate: string;
  statusCode: string;
}

export interface PositionSavePayload extends PositionBody, PositionTexts {}

export interface LocalisedPositionSavePayload extends PositionBody {
  translations: PositionTranslation[];
}

export type PositionPayload = PositionSavePayload | LocalisedPositionSavePayload;

export interface AddPositionSaveEvent {
  jobNodePayload: JobNodeRequest;
  positionsPayload: PositionPayload;
  employee: EmployeeFteAssignment[];
}

export interface SavedPosition {
  positionId?: string;
}

/** The texts of a saved position. Those that are empty may be missing. */
type SavedTexts = Pick<PositionTexts, 'title'> & Partial<PositionTexts>;

export interface PositionDetails extends Partial<SavedTexts> {
  positionId: string;
  positionNumber: string;
  jobStructureNodeId: string;
  fte?: number;
  statusCode?: PositionStatusCode;
  /** The first day of this version. Companies without effective dating may have none. */
  effectiveDate?: string;
  positionCreationDate?: string;
  jobOrgUnitId: string;
  jobCode?: string;
  /** Only returned by the path with translations. */
  translations?: (SavedTexts & { localeCode: string })[];
  employees?: PositionEmployee[];
}

/** A change of a position's employees, as the app makes it. */
export interface PlannedAssignment extends EmployeeAssignment {
  /** When it takes effect: today, if this is missing or in the past. */
  startsOn?: string;
}

/** What is needed to change a position's employees. */
export interface StaffedPosition extends Pick<PositionDetails, 'positionId' | 'effectiveDate'> {
  employees?: readonly EmployeeFteAssignment[];
}

/** Who is assigned to a position on a day. */
export interface Staffing {
  /** With the employees who hold it on that day, and those who start later. */
  position: PositionDetails;
  /** Only those who hold it on that day. */
  holders: Incumbent[];
}

export interface ShowPopupPayload extends PositionTexts {
  fte: number;
  effectiveDate: string;
  statusCode: string;
}

export interface VersionStatus {
  /** The version that is valid on the date, and starts on `effectiveDate`, differs from the values that were sent. */
  showPopup?: boolean;
}

export interface DeletionAnswer {
  /** If missing, the list shows whether the node has any left. */
  isLastPosition?: boolean;
}

export interface MovementValidation {
  hasActiveEmployees?: boolean;
  hasFutureDatedEmployees?: boolean;
}

export interface JobNodeValidationRequest {
  positionId: string;
  jobStructureNodeId: string;
  structureNodeId?: string;
  parentStructureNodeId?: string;
  effectivePeriod?: EffectivePeriod | '';
}

export interface JobNodeValidation {
  /** "FOUND" or "NOT_FOUND". */
  status: string;
}

export interface PathCheckRequest {
  orderedOrgUnitIds: string[];
  newJobOrgUnitId: string;
  structureId: string;
  existingJobNodeId: string;
}

export interface PathCheck {
  /** The move creates missing nodes. */
  pathExists?: boolean;
  isSamePath?: boolean;
}

export interface MovePositionRequest {
  orderedOrgUnitIds: string[];
  jobOrgUnitId: string;
  structureId: string;
  positionId: string;
}

export interface OrgUnitGroup {
  orgTypeCode: string;
  orgUnits: OrgUnit[];
}

export interface GroupedOrgUnits {
  groupedOrgUnits: OrgUnitGroup[];
}

export type ChangeEventType =
  | 'CREATE_POSITION'
  | 'PUBLISH_POSITION'
  | 'MOVE_POSITION'
  | 'CREATE_POSITION_VERSION'
  | 'ASSIGN_EMPLOYEES'
  | 'VACATE_EMPLOYEES'
  | 'UPDATE_EMPLOYEES_FTE'
  | 'UPDATE_EMPLOYEES_JOB_TYPE';

export interface PositionHistoryQuery {
  positionId: string;
  year?: number | string;
  /** If missing, all are returned. */
  changeEventTypes?: string[];
  /** Compared with the day of the transaction. */
  fromDate?: string;
  toDate?: string;
  fromEffectiveDate?: string;
  toEffectiveDate?: string;
}

export interface PositionHistoryRecord {
  positionHistoryId: string;
  header: { createdDate: string; createdBy?: string };
  metaData: { changeEventType: ChangeEventType; effectiveDate?: string };
  detail: {
    reason?: string;
    employees?: string;
    currentPositionNumber?: string;
    previousPositionNumber?: string;
    fte?: number;
    alternatePositionNumber?: string;
    statusCode?: string;
    notes?: string;
    currentPositionPath?: string;
    previousPositionPath?: string;
  };
}

export interface PositionHistoryYear {
  year: string;
  recordDetails: PositionHistoryRecord[];
}

export interface PositionHistory {
  title?: string;
  positionNumber?: string;
  historyRecords?: PositionHistoryYear[];
}
