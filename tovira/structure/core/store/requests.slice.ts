import { combineReducers, type ActionReducer, type ActionReducerMap } from '@ngrx/store';
import type { PositionLookup, PositionVersionKey } from '../clients/positions-api.service';
import type * as Positions from '../positions-api';
import type * as Structures from '../structure-api';
import { requestSlice, type RequestSlice, type RequestState } from './request-slice';

const reducers: ActionReducerMap<Record<string, RequestState<unknown>>> = {};

function slice<Request extends object, Answer>(type: string): RequestSlice<Request, Answer> {
  const made = requestSlice<Request, Answer>(type);
  reducers[type] = made.reducer as ActionReducer<RequestState<unknown>>;
  return made;
}

interface OfStructure {
  structureId: string;
}

interface OfNode extends OfStructure {
  nodeId: string;
}

type Structure = Structures.Structure;

export const rights = slice<object, Structures.AccessRights>('[BS Tenant] Load Access Rights');
export const tenantStatus = slice<object, Structures.TenantStatus>('[BS Tenant] Load Status');
export const locales = slice<object, Structures.SupportedLocale[]>('[BS Tenant] Load Locales');
export const structureList = slice<object, Structure[]>('[BS Tenant] Load Structure List');
export const polledStructureList = slice<{ isPaSide: boolean }, Structure[]>('[BS Tenant] Poll Structure List');

export const defaultOrgRules = slice<object, Structures.DefaultOrgRules>('[BS Settings] Load Default Org Rules');
export const creationCheck = slice<object, { isValid: boolean }>('[BS Settings] Validate Structure Creation');
export const createStructure = slice<
  { structureRequest: Structures.StructureCreationRequest; localizationEnabled: boolean },
  Partial<OfStructure>
>('[BS Settings] Create Structure');
export const saveStructure = slice<{ data: Structures.StructureSaveRecord }, Partial<Structure>>(
  '[BS Settings] Save Structure',
);
export const deleteStructurePositions = slice<OfStructure, object>('[BS Settings] Delete Positions');
export const structureDetails = slice<OfStructure, Structure>('[BS Settings] Load Structure');
export const polledStructure = slice<OfStructure & { isBsSide: boolean }, Structure>('[BS Settings] Poll Structure');
export const treeGeneration = slice<OfStructure, number>('[BS Settings] Generate Tree');

export const structureRecord = slice<OfStructure & { isLocalised: boolean }, Structure>('[BS List] Load Structure');
export const notificationStatus = slice<OfStructure, Structures.NotificationStatus>('[BS List] Load Notification');
export const deleteStructure = slice<OfStructure, object>('[BS List] Delete Structure');
export const deactivateStructure = slice<OfStructure, object>('[BS List] Deactivate Structure');

export const treeSearch = slice<{ queryInfo: Structures.TreeSearchQuery }, Structures.TreeSearchResults>(
  '[BS Tree] Search',
);
export const searchedNodePath = slice<OfNode, true>('[BS Tree] Open At Node');
export const changedNodePath = slice<OfNode, true>('[BS Tree] Reload Down To Node');
export const nodeOrgTypes = slice<OfNode, Structures.OrgTypeRule[]>('[BS Tree] Load Org Types');
export const orgUnits = slice<OfStructure & { orgTypeId: string; nodeId?: string }, Structures.OrgUnit[]>(
  '[BS Tree] Load Org Units',
);
export const createNode = slice<OfStructure & { payload: Structures.CreateNodePayload }, object>(
  '[BS Tree] Create Node',
);
export const removeNode = slice<OfNode, object>('[BS Tree] Remove Node');
export const archiveNode = slice<OfNode, object>('[BS Tree] Archive Node');
export const polledNode = slice<OfNode, { isSynced: boolean }>('[BS Tree] Poll Node');
export const nodeAssignments = slice<{ nodeId: string }, Structures.NodeAssignmentStatus>(
  '[BS Tree] Load Assignment Status',
);
export const publishStructure = slice<OfStructure, object>('[BS Tree] Publish Structure');

interface PositionWrite {
  data: Positions.PositionPayload;
  /** Whether the request body contains translations. */
  featureFlag: boolean;
}

interface OfRow {
  row: PositionVersionKey;
  isDated: boolean;
}

export const nodeSummary = slice<{ structureNodeId: string }, Positions.NodeSummary>('[PS] Load Node Summary');
export const jobs = slice<{ status?: string }, Positions.JobRecord[]>('[PS] Load Jobs');
export const eligibleEmployees = slice<Positions.EligibleEmployeesQuery, Positions.EligibleEmployee[]>(
  '[PS] Load Eligible Employees',
);
export const createJobNode = slice<{ payload: Positions.JobNodeRequest; featureFlag: boolean }, { id?: string }>(
  '[PS] Create Job Node',
);
export const createPosition = slice<
  PositionWrite & { employees: Positions.EmployeeFteAssignment[] },
  Positions.SavedPosition
>('[PS] Create Position');
export const createEmployees = slice<Positions.PlannedAssignment, Positions.AssignmentAnswer>('[PS] Assign Employees');
export const editPosition = slice<PositionLookup, Positions.PositionDetails>('[PS] Load Position');
export const versionStatus = slice<
  { positionId: string; payload: Positions.ShowPopupPayload },
  Positions.VersionStatus
>('[PS] Load Version Status');
/** `shown` is the version with which the form opened. */
export const savePosition = slice<
  PositionWrite & { shown?: Positions.PositionDetails; basedOn?: string },
  Positions.SavedPosition
>('[PS] Save Edited Position');
export const saveEmployees = slice<
  { assignEmpPayload: Positions.PlannedAssignment; shown?: Positions.StaffedPosition },
  Positions.AssignmentAnswer
>('[PS] Save Assignments After Edit');
export const deletePosition = slice<OfRow, Positions.DeletionAnswer>('[PS] Delete Position');
export const deleteVersion = slice<{ row: PositionVersionKey }, Positions.DeletionAnswer>(
  '[PS] Delete Position Version',
);
export const movementValidation = slice<OfRow, Positions.MovementValidation>('[PS] Validate Movement');
export const jobNodeValidation = slice<{ row: Positions.JobNodeValidationRequest }, Positions.JobNodeValidation>(
  '[PS] Validate Job Node',
);
export const positionYears = slice<{ positionId: string }, number[]>('[PS History] Load Position Years');
export const positionHistory = slice<
  { queryInfo: Positions.PositionHistoryQuery; canEnableEffectiveDatingFeature: boolean },
  Positions.PositionHistory
>('[PS History] Load Position History');

/** Keeps the state of every request above under its type. */
export const requestsReducer = combineReducers(reducers);
