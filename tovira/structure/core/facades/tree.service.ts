import { Injectable, inject } from '@angular/core';
import { Store, createSelector } from '@ngrx/store';
import { BehaviorSubject, filter, type Observable } from 'rxjs';
import { BS_TREE_STRUCTURE } from '../route-names';
import type {
  CreateNodePayload,
  NodeAssignmentStatus,
  OrgTypeRule,
  OrgUnit,
  TreeSearchQuery,
  TreeSearchResults,
} from '../structure-api';
import { StructureNavigation } from '../structure-navigation';
import type { BusinessStructureNode, NodeQuery } from '../store/business-structure-node';
import { TreeActions, treeFeature } from '../store/tree.slice';
import type { RequestError } from '../store/request-slice';
import { Requests } from '../store/requests';
import * as slices from '../store/requests.slice';

@Injectable({ providedIn: 'root' })
export class BusinessStructureService {
  private readonly requests = inject(Requests);
  private readonly store = inject(Store);
  readonly isTreeLoading = this.store.selectSignal(createSelector(treeFeature.selectLoading, loading => loading > 0));

  /** Emits the rows as the user left them, and reloads the top level. */
  getBusinessStructureNodes$(structureId: string): Observable<readonly BusinessStructureNode[]> {
    this.fetchAllBsNodes(structureId);
    return this.getStoredNodes$(structureId);
  }

  getStoredNodes$(structureId: string): Observable<readonly BusinessStructureNode[]> {
    return this.store
      .select(createSelector(treeFeature.selectTrees, trees => trees[structureId]))
      .pipe(filter(Boolean));
  }

  fetchAllBsNodes(structureId: string): void {
    this.store.dispatch(TreeActions.loadNodes({ structureId }));
  }

  fetchNodes(structureId: string, { id }: BusinessStructureNode): void {
    this.store.dispatch(TreeActions.loadNodes({ structureId, parentNodeId: id }));
  }

  getBusinessStructureErrors$(): Observable<boolean> {
    return this.store.select(createSelector(treeFeature.selectError, error => !!error));
  }

  clearParentsChildren(structureId: string, nodes: readonly BusinessStructureNode[]): void {
    this.store.dispatch(TreeActions.replaceNodes({ structureId, nodes }));
  }

  updateTreeWithSearcResult$(structureId: string, nodeId: string): Observable<true> {
    return this.requests.ask(slices.searchedNodePath, { structureId, nodeId });
  }

  /** Emits when the tree has opened at a search result. @public */
  updateTreeWithSearchResultSuccess$(): Observable<true> {
    return this.requests.data$(slices.searchedNodePath);
  }

  updateTreeWithSearchResultError$(): Observable<RequestError | null> {
    return this.requests.error$(slices.searchedNodePath);
  }

  /** Adds a node below another one, and emits once it is there. @public */
  createNodeByOrgUnitDispatch$(structureId: string, payload: CreateNodePayload): Observable<object> {
    return this.requests.ask(slices.createNode, { structureId, payload });
  }

  /** Emits once a node has been added. @public */
  createNodeByOrgUnit$(): Observable<object> {
    return this.requests.data$(slices.createNode);
  }

  /** Whether adding a node has failed. @public */
  createNodeByOrgUnitErrors$(): Observable<boolean> {
    return this.requests.failed$(slices.createNode);
  }

  // Like the other writes of the pages, these resolve to their own response, or reject with its error.

  addNode(structureId: string, payload: CreateNodePayload): Promise<object> {
    return this.requests.answerTo(slices.createNode, { structureId, payload });
  }

  removeNode(structureId: string, { id }: BusinessStructureNode): Promise<object> {
    return this.requests.answerTo(slices.removeNode, { structureId, nodeId: id });
  }

  /** Emits once a node has been removed. @public */
  removeNodeByOrgUnit$(): Observable<object> {
    return this.requests.data$(slices.removeNode);
  }

  /** Whether removing a node has failed. @public */
  removeNodeByOrgUnitErrors$(): Observable<boolean> {
    return this.requests.failed$(slices.removeNode);
  }

  getEmployeeAssignStatusByNodeId({ id }: BusinessStructureNode): void {
    this.requests.load(slices.nodeAssignments, { nodeId: id });
  }

  getEmployeeAssignStatusByNodeId$(): Observable<NodeAssignmentStatus> {
    return this.requests.data$(slices.nodeAssignments);
  }

  getEmployeeAssignStatusByNodeIdError$(): Observable<boolean> {
    return this.requests.failed$(slices.nodeAssignments);
  }

  archiveNode(structureId: string, { id }: BusinessStructureNode): Promise<object> {
    return this.requests.answerTo(slices.archiveNode, { structureId, nodeId: id });
  }

  /** Emits once a node has been archived. @public */
  archiveNodeById$(): Observable<object> {
    return this.requests.data$(slices.archiveNode);
  }

  /** Whether archiving a node has failed. @public */
  archiveNodeByIdError$(): Observable<boolean> {
    return this.requests.failed$(slices.archiveNode);
  }

  getTreeAfterNodeRemove$(structureId: string, { id }: BusinessStructureNode): Observable<true> {
    return this.requests.ask(slices.changedNodePath, { structureId, nodeId: id });
  }

  /** Emits when the tree has reloaded after a removal. @public */
  getTreeAfterNodeRemoveSuccess$(): Observable<true> {
    return this.requests.data$(slices.changedNodePath);
  }

  getTreeAfterNodeRemoveError$(): Observable<boolean> {
    return this.requests.failed$(slices.changedNodePath);
  }

  publishBusinessStructure(structureId: string): Promise<object> {
    return this.requests.answerTo(slices.publishStructure, { structureId });
  }

  /** Emits once a structure has been published. @public */
  publishBusinessStructureData$(): Observable<object> {
    return this.requests.data$(slices.publishStructure);
  }

  publishBusinessStructureError$(): Observable<boolean> {
    return this.requests.failed$(slices.publishStructure);
  }

  /** Stops polling, and clears the errors of an earlier visit. */
  resetTreeRequests(): void {
    this.requests.reset(slices.searchedNodePath, slices.changedNodePath, slices.polledNode, slices.publishStructure);
  }
}

@Injectable({ providedIn: 'root' })
export class TreeNodeService {
  private readonly requests = inject(Requests);

  /** The org types that may be added below the node. */
  getTreeNodesData$({ structureId, nodeDetails }: NodeQuery): Observable<OrgTypeRule[]> {
    return this.requests.load(slices.nodeOrgTypes, { structureId, nodeId: nodeDetails.id });
  }

  getTreeNodesDataError$(): Observable<boolean> {
    return this.requests.failed$(slices.nodeOrgTypes);
  }

  getOrgUnitsData$(
    { structureId, orgDetails }: { structureId: string; orgDetails: string },
    nodeId?: string,
  ): Observable<OrgUnit[]> {
    return this.requests.load(slices.orgUnits, { structureId, orgTypeId: orgDetails, nodeId });
  }

  getOrgUnitsDataError$(): Observable<boolean> {
    return this.requests.failed$(slices.orgUnits);
  }

  invalidateNodesCache(): void {
    this.requests.reset(slices.nodeOrgTypes, slices.orgUnits);
  }

  /** Polls until the positions side also has the change to the node's children. */
  pollModifyTreeNodeData(isOn: boolean, { structureId, nodeDetails }: NodeQuery): void {
    if (isOn) this.requests.load(slices.polledNode, { structureId, nodeId: nodeDetails.id });
    else this.requests.reset(slices.polledNode);
  }

  /** Also emits if polling fails, because the change itself has already been made. */
  getModifyTreeNodePollEnd$(): Observable<unknown> {
    return this.requests.state$(slices.polledNode).pipe(filter(({ value, error }) => !!(value ?? error)));
  }
}

/** The node at which the tree page is to open. */
export interface TreeQueryState {
  query: { id: string };
  structureNodeId: string;
}

@Injectable({ providedIn: 'root' })
export class TreeSearchService {
  private readonly requests = inject(Requests);
  private readonly navigation = inject(StructureNavigation);
  readonly queryState$ = new BehaviorSubject<TreeQueryState | null>(null);

  updateQueryParamOnSearch(queryState: TreeQueryState | null): void {
    this.queryState$.next(queryState);
    if (!queryState) this.requests.reset(slices.treeSearch);
  }

  /** Opens the tree page, expands the tree down to the node and highlights it. */
  openTreeAt(structureId: string, structureNodeId: string): void {
    this.updateQueryParamOnSearch({ query: { id: structureId }, structureNodeId });
    this.navigation.go(BS_TREE_STRUCTURE, { structureId });
  }

  search(queryInfo: TreeSearchQuery): void {
    this.requests.send(slices.treeSearch, { queryInfo });
  }

  getSearchResults$(): Observable<TreeSearchResults> {
    return this.requests.data$(slices.treeSearch);
  }

  getSearchLoading$(): Observable<boolean> {
    return this.requests.loading$(slices.treeSearch);
  }

  getSearchErrors$(): Observable<boolean> {
    return this.requests.failed$(slices.treeSearch);
  }
}
