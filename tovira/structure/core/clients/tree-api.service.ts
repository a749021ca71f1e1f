/*
 * Loads and changes the tree of a structure: generating it, searching it, and reading, adding,
 * removing or archiving its nodes. Node records get the same form in nodesOf before they are
 * emitted. If a change to a node fails, the tree is read again: a new node is looked for among the
 * children of its parent, and a removed one by its path. The error is passed on just if the tree
 * shows that nothing has changed, or can't tell.
 */
import { Injectable } from '@angular/core';
import { isoDay } from '@tovira/ui/formats/local-days';
import { map, type Observable } from 'rxjs';
import {
  StructurePath,
  type CreateNodePayload,
  type NodeAssignmentStatus,
  type OrgTypeRule,
  type OrgUnit,
  type StructureNodeRecord,
  type TreeNodeRecord,
  type TreeSearchHit,
  type TreeSearchQuery,
  type TreeSearchResults,
} from '../structure-api';
import { StructureClient } from './structure-client';

@Injectable({ providedIn: 'root' })
export class TreeGenerationApiService extends StructureClient {
  /**
   * The response itself is dropped, and any success emits 200. A failure arrives as an error and
   * not as another number.
   */
  generateTreeByStructureId(structureId: string): Observable<number> {
    return this.post('TreeGenerationApiService.generateTreeByStructureId', StructurePath.generateTree, {
      params: { structureId },
    }).pipe(map(() => 200));
  }
}

@Injectable({ providedIn: 'root' })
export class TreeSearchApiService extends StructureClient {
  /**
   * The total is in a header and not in the body, so this needs the whole response from send().
   * With 57 hits and a page size of 20, count is 57 and data has up to 20 rows. Without the
   * header, count is NaN, and without a body, data is empty.
   */
  getTreeSearchResults(query: TreeSearchQuery): Observable<TreeSearchResults> {
    return this.send<TreeSearchHit[]>('TreeSearchApiService.getTreeSearchResults', 'GET', StructurePath.search, {
      params: { structureId: query.id, effectiveDate: isoDay() },
      query: {
        page: query.pageNumber,
        pageSize: query.perPageCount,
        sort: query.sortOrder.apiValue + query.sortField,
        search: query.searchValue,
      },
      failure: 'TreeSearchApiService.getTreeSearchResults(): failed.',
    }).pipe(
      map(({ headers, body }) => ({ count: parseInt(headers.get('X-Total-Count') ?? '', 10), data: body ?? [] })),
    );
  }
}

/**
 * Nodes at the top may come without a parentNodeId. They get null, so that a missing parent has
 * one form: a record with just an id of "1" gets a parentNodeId of null.
 */
const nodesOf = (records: StructureNodeRecord[]): TreeNodeRecord[] =>
  records.map(({ parentNodeId = null, ...record }) => ({ ...record, parentNodeId }));

@Injectable({ providedIn: 'root' })
export class TreeNodeApiService extends StructureClient {
  /** The children of a node, or without a node the top of the tree. */
  getNodes(structureId: string, parentNodeId?: string): Observable<TreeNodeRecord[]> {
    return this.getList<StructureNodeRecord>('TreeNodeApiService.getNodes', StructurePath.nodes, {
      params: { structureId },
      query: { 'parent-node-id': parentNodeId },
    }).pipe(map(nodesOf));
  }

  /** The top of the tree, and the children of the node and of all nodes above it. */
  getPathToNode(structureId: string, nodeId: string): Observable<TreeNodeRecord[]> {
    return this.getList<StructureNodeRecord>('TreeNodeApiService.getPathToNode', StructurePath.nodePath, {
      params: { structureId, nodeId },
    }).pipe(map(nodesOf));
  }

  getOrgTypes(structureId: string, nodeId: string): Observable<OrgTypeRule[]> {
    return this.getList('TreeNodeApiService.getOrgTypes', StructurePath.nodeOrgTypes, {
      params: { structureId, nodeId },
    });
  }

  /** With a node, only the locations of its component company. */
  getOrgUnits(structureId: string, orgTypeId: string, nodeId?: string): Observable<OrgUnit[]> {
    // Some units have their name in orgUnitTitle. It is used if orgUnitName is missing, but an
    // empty orgUnitName stays.
    return this.getList<OrgUnit & { orgUnitTitle?: string }>('TreeNodeApiService.getOrgUnits', StructurePath.orgUnits, {
      params: { structureId, orgTypeId },
      query: { 'node-id': nodeId },
    }).pipe(map(units => units.map(unit => ({ ...unit, orgUnitName: unit.orgUnitName ?? unit.orgUnitTitle }))));
  }

  /**
   * After a failure, the new node is searched among the children of the same parent. If it is
   * there, it is emitted as the answer, and otherwise the error stands.
   */
  createNode(structureId: string, body: CreateNodePayload): Observable<object> {
    const create$ = this.post<object>('TreeNodeApiService.createNode', StructurePath.nodes, {
      params: { structureId },
      body,
    });
    // A node has each unit only once.
    const isThisOne = ({ unitId }: StructureNodeRecord) => unitId === body.orgUnitId;
    return this.orFound(
      create$,
      this.getNodes(structureId, body.parentStructureNodeId).pipe(map(children => children.find(isThisOne))),
    );
  }

  removeNode(structureId: string, nodeId: string): Observable<object> {
    return this.unlessGone(
      this.post('TreeNodeApiService.removeNode', StructurePath.removeNode, { params: { structureId, nodeId } }),
      structureId,
      nodeId,
    );
  }

  archiveNode(structureId: string, nodeId: string): Observable<object> {
    return this.unlessGone(
      this.post('TreeNodeApiService.archiveNode', StructurePath.archiveNode, { params: { structureId, nodeId } }),
      structureId,
      nodeId,
    );
  }

  /**
   * Shared by removing and archiving, since both take the node out of the tree. If the path to the
   * node gives a 404, the change has been made and the id is emitted. If the path can still be
   * read, the failure is real.
   */
  private unlessGone(removal$: Observable<object>, structureId: string, id: string): Observable<object> {
    return this.orFound(removal$, this.ifGone(this.getPathToNode(structureId, id), { id }));
  }

  /** Whether the positions side also has the last change to the node's children. */
  getSyncStatus(structureId: string, nodeId: string): Observable<{ isSynced: boolean }> {
    return this.get('TreeNodeApiService.getSyncStatus', StructurePath.nodeSync, { params: { structureId, nodeId } });
  }

  /**
   * Without a body, the node counts as having neither active positions nor employees on them.
   */
  getAssignmentStatus(nodeId: string): Observable<NodeAssignmentStatus> {
    return this.getIfAny<NodeAssignmentStatus>(
      'TreeNodeApiService.getAssignmentStatus',
      StructurePath.nodeAssignments,
      { hasActivePositions: false, hasActiveEmployeesOnActivePosition: false },
      { params: { nodeId } },
    );
  }
}
