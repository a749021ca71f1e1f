/*
 * Declares the requests about tenants, structures, tree nodes and positions, and collects their
 * reducers and effects. A declaration goes through `sliceOf`, which stores both under the slice's
 * type while the module loads, so a slice declared below `requestsReducer` would have no state.
 * Dispatching a slice's `load` runs its send function, and the answer returns as `success` or
 * `fail` with the ticket of that load. Send functions run in an injection context, so they may
 * call `inject`, but only until they return, not in the callback of an operator.
 */
import { inject } from '@angular/core';
import type { FunctionalEffect } from '@ngrx/effects';
import { Store, combineReducers, type ActionReducer, type ActionReducerMap } from '@ngrx/store';
import { last, map, tap, timeout, type Observable } from 'rxjs';
import { PositionHistoryApiService } from '../clients/position-lists-api.service';
import { PositionsApiService, type PositionLookup, type PositionVersionKey } from '../clients/positions-api.service';
import {
  AddStructureApiService,
  BsPaTenantApiService,
  BusinessStructureListApiService,
} from '../clients/structures-api.service';
import { TreeGenerationApiService, TreeNodeApiService, TreeSearchApiService } from '../clients/tree-api.service';
import type * as Positions from '../positions-api';
import {
  StructureStatus,
  isStableStatus,
  type CreateNodePayload,
  type StructureCreationRequest,
  type StructureSaveRecord,
  type TreeSearchQuery,
} from '../structure-api';
import { poll } from './poll';
import { requestEffect, requestSlice, type RequestMode, type RequestSlice, type RequestState } from './request-slice';
import { TreeActions } from './tree.slice';

const NODE_POLL_INTERVAL = 400;
/**
 * In milliseconds: a node that isn't synced after one minute counts as failed.
 */
const NODE_POLL_LIMIT = 60_000;

/**
 * Filled by `sliceOf`. The keys must be the slices' types, because `select` looks up the state by
 * type. Two slices of the same type would replace each other's reducer and effect.
 */
const reducers: ActionReducerMap<Record<string, RequestState<unknown>>> = {};
/** Send the requests below. */
export const requestEffects: Record<string, FunctionalEffect> = {};

/**
 * A null or otherwise falsy answer ends in `fail` with an `UnconfirmedError`. A request that may
 * succeed without content must therefore map its response to something truthy, as `loadPath` and
 * `deleteVersion` do.
 */
type Send<Request, Answer> = (request: Request) => Observable<Answer | null>;

/** Declares a kind of request: what happens to earlier ones, the start of its actions' types, and how it is sent. */
const sliceOf =
  (mode: RequestMode) =>
  <Request extends object, Answer>(type: string, send: Send<Request, Answer>): RequestSlice<Request, Answer> => {
    const made = requestSlice<Request, Answer>(type);
    // The cast drops the answer's type, since one map holds the reducers of slices with different
    // answers. Callers still get the exact type from the returned slice.
    reducers[type] = made.reducer as ActionReducer<RequestState<unknown>>;
    // This only creates the effect. As it is functional, its own `inject` calls wait until NgRx
    // runs it.
    requestEffects[type] = requestEffect(made, mode, send);
    return made;
  };
const write = sliceOf('write');
const each = sliceOf('each');
/**
 * Not for `Requests.answerTo`: a cancelled request gives neither `success` nor `fail`, so the
 * promise would stay pending.
 */
const latest = sliceOf('latest');

/**
 * `structureOf` finds the id by this property name. Writes with `structureId` 'S1' share the queue
 * key 'structure S1', whichever slice they belong to; under another name they would wait only for
 * their own slice.
 */
interface OfStructure {
  structureId: string;
}

interface OfNode extends OfStructure {
  nodeId: string;
}

export const rights = latest('[BS Tenant] Load Access Rights', () => inject(BsPaTenantApiService).getAccessRights());
/**
 * Its success also makes `TenantEffects` pass on the features and, if localization is among them,
 * load `locales`.
 */
export const tenantStatus = latest('[BS Tenant] Load Status', () => inject(BsPaTenantApiService).getTenantStatus());
export const locales = latest('[BS Tenant] Load Locales', () => inject(BsPaTenantApiService).getLocales());
/**
 * Loads that overlap all run to the end, but the state takes only the answer to the last one. With
 * tickets 5 and 6 under way, answer 5 is ignored by the reducer, while an `answerTo` that waits
 * for ticket 5 still resolves.
 */
export const structureList = each('[BS Tenant] Load Structure List', () =>
  inject(BsPaTenantApiService).getStructureList(),
);
/**
 * The condition holds once no structure is being generated. It also holds for an empty list,
 * because `every` is true when there is nothing to check.
 */
export const polledStructureList = latest('[BS Tenant] Poll Structure List', ({ isPaSide }: { isPaSide: boolean }) =>
  poll(inject(BsPaTenantApiService).getStructureList(isPaSide), list =>
    list.every(({ status }) => status !== StructureStatus.GEN_IN_PROGRESS),
  ),
);

export const defaultOrgRules = each('[BS Settings] Load Default Org Rules', () =>
  inject(AddStructureApiService).getDefaultOrgRules(),
);
export const creationCheck = each('[BS Settings] Validate Structure Creation', () =>
  inject(BusinessStructureListApiService).validateStructureCreation(),
);
/**
 * `structureOf` finds no id in this request, as it doesn't look into `structureRequest`. A
 * creation therefore waits only for earlier creations.
 */
export const createStructure = write(
  '[BS Settings] Create Structure',
  (request: { structureRequest: StructureCreationRequest; localizationEnabled: boolean }) =>
    inject(AddStructureApiService).createNewStructure(request.structureRequest, request.localizationEnabled),
);
/**
 * There is no `structureId` at the top level here, so the queue key comes from `data.structureId`.
 */
export const saveStructure = write('[BS Settings] Save Structure', ({ data }: { data: StructureSaveRecord }) =>
  inject(AddStructureApiService).saveStructure(data),
);
export const deleteStructurePositions = write('[BS Settings] Delete Positions', ({ structureId }: OfStructure) =>
  inject(AddStructureApiService).deletePositionsFromStructure(structureId),
);
export const structureDetails = latest('[BS Settings] Load Structure', ({ structureId }: OfStructure) =>
  inject(AddStructureApiService).getStructure(structureId),
);
/**
 * A failed generation also meets the condition. It arrives as an answer with that status, not as a
 * `fail`, so readers must check `status` and not only the slice's error.
 */
export const polledStructure = latest(
  '[BS Settings] Poll Structure',
  ({ structureId, isBsSide }: OfStructure & { isBsSide: boolean }) =>
    poll(
      inject(AddStructureApiService).getStructure(structureId, isBsSide),
      ({ status }) =>
        isStableStatus(status) ||
        status === StructureStatus.GENERATIONCOMPLETED ||
        status === StructureStatus.GENERATIONFAILED,
    ),
);
export const treeGeneration = write('[BS Settings] Generate Tree', ({ structureId }: OfStructure) =>
  inject(TreeGenerationApiService).generateTreeByStructureId(structureId),
);

export const structureRecord = latest(
  '[BS List] Load Structure',
  ({ structureId, isLocalised }: OfStructure & { isLocalised: boolean }) =>
    inject(BusinessStructureListApiService).getBsTree(structureId, isLocalised),
);
export const notificationStatus = latest('[BS List] Load Notification', ({ structureId }: OfStructure) =>
  inject(BusinessStructureListApiService).getNotificationStatus(structureId),
);
export const deleteStructure = write('[BS List] Delete Structure', ({ structureId }: OfStructure) =>
  inject(BusinessStructureListApiService).deleteTree(structureId),
);
export const deactivateStructure = write('[BS List] Deactivate Structure', ({ structureId }: OfStructure) =>
  inject(BusinessStructureListApiService).deactivateTree(structureId),
);

export const treeSearch = latest('[BS Tree] Search', ({ queryInfo }: { queryInfo: TreeSearchQuery }) =>
  inject(TreeSearchApiService).getTreeSearchResults(queryInfo),
);

/**
 * Puts the path into the tree's own state and answers only `true`, so the slice tells whether the
 * path has arrived but doesn't hold it. Those who need the nodes read them from the tree feature.
 */
function loadPath({ structureId, nodeId }: OfNode, select: boolean): Observable<true> {
  // Injected here because the callback of `map` runs after the injection context has ended.
  const store = inject(Store);
  return inject(TreeNodeApiService)
    .getPathToNode(structureId, nodeId)
    .pipe(
      map(records => {
        // Dispatched before the answer is emitted, so the tree already contains the path when the
        // slice's `success` is reduced.
        store.dispatch(TreeActions.pathLoaded({ structureId, nodeId, records, select }));
        return true;
      }),
    );
}

/**
 * Selects the node as well, whereas `changedNodePath` passes false and leaves no node of the tree
 * selected.
 */
export const searchedNodePath = latest('[BS Tree] Open At Node', (node: OfNode) => loadPath(node, true));
export const changedNodePath = latest('[BS Tree] Reload Down To Node', (node: OfNode) => loadPath(node, false));
export const nodeOrgTypes = latest('[BS Tree] Load Org Types', ({ structureId, nodeId }: OfNode) =>
  inject(TreeNodeApiService).getOrgTypes(structureId, nodeId),
);
export const orgUnits = latest(
  '[BS Tree] Load Org Units',
  ({ structureId, orgTypeId, nodeId }: OfStructure & { orgTypeId: string; nodeId?: string }) =>
    inject(TreeNodeApiService).getOrgUnits(structureId, orgTypeId, nodeId),
);
export const createNode = write(
  '[BS Tree] Create Node',
  ({ structureId, payload }: OfStructure & { payload: CreateNodePayload }) =>
    inject(TreeNodeApiService).createNode(structureId, payload),
);
export const removeNode = write('[BS Tree] Remove Node', ({ structureId, nodeId }: OfNode) =>
  inject(TreeNodeApiService).removeNode(structureId, nodeId),
);
export const archiveNode = write('[BS Tree] Archive Node', ({ structureId, nodeId }: OfNode) =>
  inject(TreeNodeApiService).archiveNode(structureId, nodeId),
);
/**
 * `last` holds back the interim statuses, so there is one `success`, when polling has ended.
 * `timeout` has to come after it: it then limits the whole wait, while before it the minute would
 * start again with each status. Running out of time gives a `TimeoutError`, which isn't an HTTP
 * error and so is kept as status 0.
 */
export const polledNode = latest('[BS Tree] Poll Node', ({ structureId, nodeId }: OfNode) =>
  poll(
    inject(TreeNodeApiService).getSyncStatus(structureId, nodeId),
    ({ isSynced }) => isSynced,
    NODE_POLL_INTERVAL,
  ).pipe(last(), timeout(NODE_POLL_LIMIT)),
);
export const nodeAssignments = latest('[BS Tree] Load Assignment Status', ({ nodeId }: Pick<OfNode, 'nodeId'>) =>
  inject(TreeNodeApiService).getAssignmentStatus(nodeId),
);
/**
 * Shares the structure's queue with `createNode`, `removeNode` and `archiveNode`. If a node is
 * being added to 'S1', publishing 'S1' is sent only after that request has ended.
 */
export const publishStructure = write('[BS Tree] Publish Structure', ({ structureId }: OfStructure) =>
  inject(BusinessStructureListApiService).publishTree(structureId),
);

/**
 * `data` isn't just the body to send: `structureOf` also reads the structure's id from it, which
 * makes the write wait for other writes to that structure.
 */
interface PositionWrite {
  data: Positions.PositionPayload;
  /** Whether the request body contains translations. */
  featureFlag: boolean;
}

interface OfRow {
  row: PositionVersionKey;
  isDated: boolean;
}

export const nodeSummary = latest('[PS] Load Node Summary', ({ structureNodeId }: { structureNodeId: string }) =>
  inject(PositionsApiService).getNodeSummary(structureNodeId),
);
export const jobs = latest('[PS] Load Jobs', ({ status }: { status?: string }) =>
  inject(PositionsApiService).getAllJobs(status),
);
export const eligibleEmployees = latest('[PS] Load Eligible Employees', (query: Positions.EligibleEmployeesQuery) =>
  inject(PositionsApiService).getEligibleEmployeesData(query),
);
export const createJobNode = write(
  '[PS] Create Job Node',
  ({ payload }: { payload: Positions.JobNodeRequest; featureFlag: boolean }) =>
    inject(PositionsApiService).createJobNode(payload),
);
export const createEmployees = write('[PS] Assign Employees', (assignment: Positions.PlannedAssignment) =>
  inject(PositionsApiService).assignEmployees(assignment),
);
/** Assigns the employees once the position exists, even if the user has left the page by then. */
export const createPosition = write(
  '[PS] Create Position',
  ({ data, featureFlag, employees }: PositionWrite & { employees: Positions.EmployeeFteAssignment[] }) => {
    // Taken before the request is sent, since `tap` runs too late for `inject`.
    const store = inject(Store);
    return inject(PositionsApiService)
      .createPosition(data, featureFlag)
      .pipe(
        tap(({ positionId }) => {
          // With an empty `employees`, or a response without an id, the position is still created
          // and no second request follows. Otherwise the assignment runs as a request of its own:
          // if it fails, the error is in the state of `createEmployees`, and this slice still
          // succeeds.
          if (positionId && employees.length)
            store.dispatch(createEmployees.load({ positionId, employees, startsOn: data.effectiveDate }));
        }),
      );
  },
);
/**
 * Opening another position cancels the load of the one before, so a slow response can't replace
 * the newer one.
 */
export const editPosition = latest('[PS] Load Position', (lookup: PositionLookup) =>
  inject(PositionsApiService).getEditPositionDataById(lookup),
);
export const versionStatus = latest(
  '[PS] Load Version Status',
  ({ positionId, payload }: { positionId: string; payload: Positions.ShowPopupPayload }) =>
    inject(PositionsApiService).getPositionVersionStatus(positionId, payload),
);
/** `shown` is the version with which the form opened. */
export const savePosition = write(
  '[PS] Save Edited Position',
  ({ data, featureFlag, shown, basedOn }: PositionWrite & { shown?: Positions.PositionDetails; basedOn?: string }) =>
    inject(PositionsApiService).updatePosition(data, featureFlag, shown, basedOn),
);
export const saveEmployees = write(
  '[PS] Save Assignments After Edit',
  ({ assignEmpPayload, shown }: { assignEmpPayload: Positions.PlannedAssignment; shown?: Positions.StaffedPosition }) =>
    inject(PositionsApiService).assignEmployeesPostEdit(assignEmpPayload, shown),
);
/**
 * The position's key is nested in `row`, where `structureOf` doesn't look, so a deletion waits
 * only for earlier ones of this slice.
 */
export const deletePosition = write('[PS] Delete Position', ({ row, isDated }: OfRow) =>
  inject(PositionsApiService).deletePositionById(row, isDated),
);
/**
 * A successful deletion may have no body. The empty object stands in for it because null would be
 * turned into a failure.
 */
export const deleteVersion = write('[PS] Delete Position Version', ({ row }: Pick<OfRow, 'row'>) =>
  inject(PositionsApiService)
    .deletePositionVersionById(row)
    .pipe(map(({ body }) => body ?? {})),
);
export const movementValidation = latest('[PS] Validate Movement', ({ row, isDated }: OfRow) =>
  inject(PositionsApiService).validatePositionMovement(row, isDated),
);
export const jobNodeValidation = latest(
  '[PS] Validate Job Node',
  ({ row }: { row: Positions.JobNodeValidationRequest }) => inject(PositionsApiService).getJobNodeValidation(row),
);
/**
 * Years of several positions can be loaded at once, but the state holds one answer, that of the
 * last load. Callers that need the years of each position have to use `answerTo`.
 */
export const positionYears = each('[PS History] Load Position Years', ({ positionId }: { positionId: string }) =>
  inject(PositionHistoryApiService).getPositionYears(positionId),
);
export const positionHistory = each(
  '[PS History] Load Position History',
  (request: { queryInfo: Positions.PositionHistoryQuery; canEnableEffectiveDatingFeature: boolean }) =>
    inject(PositionHistoryApiService).getPositionHistoryData(
      request.queryInfo,
      request.canEnableEffectiveDatingFeature,
    ),
);

/** Keeps the state of every request above under its type. */
export const requestsReducer = combineReducers(reducers);
