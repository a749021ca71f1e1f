/** Paths and records of business structures. Plain data: the stand-in gateway imports this file. */

/** "/api/bs" is the structure side, which generates trees; "/api/pa" is the positions side, which follows it. */
export const StructurePath = {
  rights: '/api/pa/v1/access-rights',
  tenant: '/api/pa/v1/tenant',
  activatePaSide: '/api/pa/v1/tenant/activate',
  activateBsSide: '/api/bs/v1/tenant/activate',
  locales: '/api/pa/v1/tenant/locales',
  defaultOrgRules: '/api/bs/v1/default-org-rules',
  creationCheck: '/api/bs/v1/structure-creation-check',
  bsStructures: '/api/bs/v1/structures',
  localisedStructures: '/api/bs/v2/structures',
  bsStructure: '/api/bs/v1/structures/:structureId',
  paStructures: '/api/pa/v1/structures',
  paStructure: '/api/pa/v1/structures/:structureId',
  update: '/api/bs/v1/structures/:structureId/update',
  delete: '/api/bs/v1/structures/:structureId/delete',
  publish: '/api/bs/v1/structures/:structureId/publish',
  deactivate: '/api/bs/v1/structures/:structureId/deactivate',
  generateTree: '/api/bs/v1/generate-tree/structures/:structureId',
  deletePositions: '/api/pa/v1/structures/:structureId/delete-positions',
  notificationStatus: '/api/pa/v1/structures/:structureId/notification-status',
  search: '/api/pa/BEFE/search/v1/load/structures/:structureId/on-date/:effectiveDate',
  /** GET returns the top nodes, or with "parent-node-id" the children of a node. POST adds a node. */
  nodes: '/api/bs/v1/structures/:structureId/nodes',
  nodePath: '/api/bs/v1/structures/:structureId/nodes/:nodeId/path',
  nodeOrgTypes: '/api/bs/v1/structures/:structureId/nodes/:nodeId/org-types',
  removeNode: '/api/bs/v1/structures/:structureId/nodes/:nodeId/remove',
  archiveNode: '/api/bs/v1/structures/:structureId/nodes/:nodeId/archive',
  orgUnits: '/api/bs/v1/structures/:structureId/org-types/:orgTypeId/org-units',
  nodeSync: '/api/pa/v1/structures/:structureId/nodes/:nodeId/sync-status',
  nodeAssignments: '/api/pa/v1/structure-nodes/:nodeId/assignment-status',
  /** GET returns the progress. POST uploads the file in the field "file". */
  import: '/api/pa/v1/structures/:structureId/import',
  importTemplate: '/api/pa/v1/structures/:structureId/import/template',
  importResult: '/api/pa/v1/structures/:structureId/import/result',
  importInstructions: '/api/pa/v1/import-instructions',
} as const;

export const PositionsPermission = {
  canViewPaPositionEmployee: 'ACCESSIBLE_FOR_PA_POSITION_EMPLOYEE_VIEW',
  canEditPaPositionEmployee: 'ACCESSIBLE_FOR_PA_POSITION_EMPLOYEE_EDIT',
  canViewPaBusinessStructure: 'ACCESSIBLE_FOR_PA_BUSINESS_STRUCTURE_VIEW',
  canEditPaBusinessStructure: 'ACCESSIBLE_FOR_PA_BUSINESS_STRUCTURE_EDIT',
  canViewStructureDetails: 'ACCESSIBLE_FOR_STRUCTURE_DETAILS_VIEW',
  canViewPaPositions: 'ACCESSIBLE_FOR_PA_POSITIONS_VIEW',
  canEditPaPositions: 'ACCESSIBLE_FOR_PA_POSITIONS_EDIT',
  /** Contrary to its name: if it is on, the job node is created before the position. */
  canCreateJobNode: 'DISABLE_JOB_STRUCTURE_NODE_CREATION',
  canAddBusinessStructure: 'PA_BUSINESS_STRUCTURES_WEB_ACCESS_ADD',
  canViewBusinessStructure: 'PA_BUSINESS_STRUCTURES_WEB_ACCESS_VIEW',
  canEditBusinessStructure: 'PA_BUSINESS_STRUCTURES_WEB_ACCESS_EDIT',
  canAddPositions: 'PA_POSITIONS_WEB_ACCESS_ADD',
  canViewPositions: 'PA_POSITIONS_WEB_ACCESS_VIEW',
  canEditPositions: 'PA_POSITIONS_WEB_ACCESS_EDIT',
  canEnableJobTypeColumn: 'ENABLE_SECONDARY_JOB_FEATURE',
  /** Not a right of the user, despite its name: if it is on, nobody can archive a company within a structure. */
  canDisableArchiveForComponentCompany: 'DISABLE_COMPONENT_COMPANY_ARCHIVE_FEATURE',
  canEnableEffectiveDatingFeature: 'ENABLE_EFFECTIVE_DATING_FEATURE',
} as const;
export type PositionsPermission = (typeof PositionsPermission)[keyof typeof PositionsPermission];
export type AccessRights = Partial<Record<PositionsPermission, boolean>>;

export const TenantFeature = { localization: 'LOCALIZATION', effectiveDating: 'EFFECTIVE_DATING' } as const;

/** The status of a tenant that uses the feature, and of a position in use. */
export const ACTIVE = 'ACTIVE';
/** The status of a tenant that is being activated. */
export const PENDING = 'PENDING';
export const DEFAULT_LOCALE = 'en-US';

export interface TenantStatus {
  statusCode?: string;
  features?: string[] | null;
}

/** The service account is only sent the first time. A repeated request only has the status code. */
export interface ActivationRequest {
  data: { statusCode: string; username?: string; password?: string };
}

export interface ActivationAnswer {
  data: { statusCode: string };
}

export interface SupportedLocale {
  header: string;
  localeCode: string;
}

export interface TenantLocale {
  language: string;
  localeCode: string;
}

export const StructureStatus = {
  DRAFT: 'DRAFT',
  PUBLISHED: 'PUBLISHED',
  DEACTIVATED: 'DEACTIVATED',
  GEN_IN_PROGRESS: 'GEN_IN_PROGRESS',
  GENERATIONCOMPLETED: 'GENERATIONCOMPLETED',
  GENERATIONFAILED: 'GENERATIONFAILED',
} as const;
export type StructureStatus = keyof typeof StructureStatus;

/** Whether a structure has its tree on both sides. */
export const isStableStatus = (status: string | undefined): boolean =>
  status === StructureStatus.DRAFT || status === StructureStatus.PUBLISHED || status === StructureStatus.DEACTIVATED;

/** The codes of the org levels that every company has. */
export const MAST = 'MAST';
export const COMP = 'COMP';
export const LOC = 'LOC';
export const JOB = 'JOB';
/** Their titles. */
export const MASTER_COMPANY = 'Master Company';
export const COMPONENT_COMPANY = 'Component Company';
export const LOCATION = 'Location';

/** The server gets a rule back with all fields that it has sent. */
export interface OrgTypeRule {
  orgTypeId: string;
  orgTypeCode: string;
  /** The position of the level, counted from the top. */
  order: number;
  // One of these has the title.
  translation?: { title?: string };
  orgTypeTitle?: string;
}

export const titleOfLevel = ({ translation, orgTypeTitle, orgTypeCode }: OrgTypeRule): string =>
  translation?.title || orgTypeTitle || orgTypeCode;

/** A rule as lists show it. */
export interface OrgLevel extends OrgTypeRule {
  orgTypeTitle: string;
}

export interface StructureTranslation {
  title: string;
  description: string;
  localeCode?: string;
  /** In place of `localeCode` without localisation. */
  language?: string;
}

export interface Structure {
  id: string;
  title: string;
  description: string;
  status: StructureStatus;
  updatedOn?: string;
  /** Whether the record comes from the structure side. */
  isBsStructure: boolean;
  orgTypeRules: OrgTypeRule[];
  /** Every level of the main product. If missing, the settings only offer those of the structure. */
  toviraOrgTypes?: OrgTypeRule[];
  translations?: StructureTranslation[];
  // The list of structures may have these.
  positionCount?: number;
  openPositionCount?: number;
}

export type DefaultOrgRules = Pick<Structure, 'orgTypeRules' | 'toviraOrgTypes'>;

export interface StructureCreationRequest {
  orgTypeRules: Omit<OrgTypeRule, 'orgTypeCode'>[];
  title?: string;
  description?: string;
  translations?: StructureTranslation[];
}

export interface StructureUpdate {
  status: StructureStatus;
  orgTypeRules: OrgTypeRule[];
  rulesModified: true | null;
  translations: StructureTranslation[];
}

export interface StructureSaveRecord {
  structureId: string;
  data: StructureUpdate;
  /** The record with which the form opened. */
  shown?: Structure;
}

/** The types of the gateway's problem documents that have their own messages. */
export const StructureProblem = {
  nameTaken: '/error.structure.name-taken',
  invalidCredentials: '/error.structure.invalid-credentials',
  importRunning: '/error.structure.import-running',
} as const;

export interface NotificationStatus {
  showNotification?: boolean;
}

export const IMPORT_IN_PROGRESS = 'IMPORT_IN_PROGRESS';
export const IMPORT_FINISHED = 'IMPORT_FINISHED';

export interface ImportProgress {
  /** "IMPORT_IN_PROGRESS", "IMPORT_FINISHED", or something else if there is nothing to tell. */
  status?: string;
  lastImport?: { importedOn: string; addedCount: number; failedCount: number };
}

export interface StructureNodeRecord {
  id: string;
  unitId: string;
  name: string;
  type: string;
  typeCode: string;
  /** Null or missing at the top. */
  parentNodeId?: string | null;
  hasChildren: boolean;
  /** Its org unit no longer exists in the main product. */
  isInvalid?: boolean;
  /** A node below it is invalid. */
  isAffected?: boolean;
}

export interface TreeNodeRecord extends StructureNodeRecord {
  parentNodeId: string | null;
}

export interface OrgUnit {
  orgUnitId: string;
  orgUnitCode?: string;
  orgUnitName: string;
}

/** Returns the name of each of these units, with its code if others have the same name. */
export function labelsOf(units: readonly OrgUnit[]): (unit: OrgUnit) => string {
  const names = new Set<string>();
  const repeated = new Set(
    units.map(({ orgUnitName }) => orgUnitName).filter(name => names.size === names.add(name).size),
  );
  return ({ orgUnitName, orgUnitCode }) =>
    orgUnitCode && repeated.has(orgUnitName) ? `${orgUnitName} (${orgUnitCode})` : orgUnitName;
}

export interface ChosenOrgUnit {
  orgUnitId: string;
  orgUnitCode: string | undefined;
  orgUnitTitle: string;
}

export interface CreateNodePayload extends ChosenOrgUnit {
  parentStructureNodeId: string;
}

export interface NodeAssignmentStatus {
  hasActivePositions: boolean;
  hasActiveEmployeesOnActivePosition: boolean;
}

/** `apiValue` is the prefix of the field name in the query parameter "sort". */
export const SortOrder = {
  asc: { direction: 'asc', apiValue: '+' },
  desc: { direction: 'desc', apiValue: '-' },
} as const;
export type SortOrder = (typeof SortOrder)[keyof typeof SortOrder];

export interface TreeSearchQuery {
  id: string;
  pageNumber: number;
  perPageCount: number;
  sortOrder: SortOrder;
  sortField: string;
  searchValue: string;
}

export type TreeSearchHit = Pick<StructureNodeRecord, 'id' | 'name' | 'type' | 'typeCode' | 'parentNodeId'> & {
  path: string;
};

export interface TreeSearchResults {
  count: number;
  data: TreeSearchHit[];
}
