import { Injectable, inject } from '@angular/core';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { last, map, mergeMap, timeout, type Observable } from 'rxjs';
import { TreeNodeApiService, TreeSearchApiService } from '../clients/tree-api.service';
import { poll } from './poll';
import { injectAnswering, toRequestError } from './request-slice';
import * as slices from './requests.slice';
import { TreeActions } from './tree.slice';

const NODE_POLL_INTERVAL = 400;
const NODE_POLL_LIMIT = 60_000;

@Injectable()
export class TreeSearchEffects {
  private readonly api = inject(TreeSearchApiService);

  readonly getSearchData$ = injectAnswering().latest(slices.treeSearch, ({ queryInfo }) =>
    this.api.getTreeSearchResults(queryInfo),
  );
}

@Injectable()
export class TreeNodeEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly settle = injectSettle();
  private readonly answer = injectAnswering();
  private readonly api = inject(TreeNodeApiService);

  readonly getNodes$ = createEffect(() =>
    this.actions.pipe(
      ofType(TreeActions.loadNodes),
      mergeMap(({ structureId, parentNodeId }) =>
        this.settle(
          this.api.getNodes(structureId, parentNodeId),
          records => TreeActions.loadNodesSuccess({ structureId, parentNodeId, records }),
          error => TreeActions.loadNodesFail({ error: toRequestError(error) }),
        ),
      ),
    ),
  );

  readonly openAtNode$ = this.answer.latest(slices.searchedNodePath, ({ structureId, nodeId }) =>
    this.loadPath(structureId, nodeId, true),
  );
  readonly reloadDownToNode$ = this.answer.latest(slices.changedNodePath, ({ structureId, nodeId }) =>
    this.loadPath(structureId, nodeId, false),
  );
  readonly getOrgTypes$ = this.answer.latest(slices.nodeOrgTypes, ({ structureId, nodeId }) =>
    this.api.getOrgTypes(structureId, nodeId),
  );
  readonly getOrgUnits$ = this.answer.latest(slices.orgUnits, ({ structureId, orgTypeId, nodeId }) =>
    this.api.getOrgUnits(structureId, orgTypeId, nodeId),
  );
  readonly getAssignmentStatus$ = this.answer.latest(slices.nodeAssignments, ({ nodeId }) =>
    this.api.getAssignmentStatus(nodeId),
  );
  readonly createNode$ = this.answer.write(slices.createNode, ({ structureId, payload }) =>
    this.api.createNode(structureId, payload),
  );
  readonly removeNode$ = this.answer.write(slices.removeNode, ({ structureId, nodeId }) =>
    this.api.removeNode(structureId, nodeId),
  );
  readonly archiveNode$ = this.answer.write(slices.archiveNode, ({ structureId, nodeId }) =>
    this.api.archiveNode(structureId, nodeId),
  );
  readonly pollNode$ = this.answer.latest(slices.polledNode, ({ structureId, nodeId }) =>
    poll(this.api.getSyncStatus(structureId, nodeId), ({ isSynced }) => isSynced, NODE_POLL_INTERVAL).pipe(
      last(),
      timeout(NODE_POLL_LIMIT),
    ),
  );

  private loadPath(structureId: string, nodeId: string, select: boolean): Observable<true> {
    return this.api.getPathToNode(structureId, nodeId).pipe(
      map(records => {
        this.store.dispatch(TreeActions.pathLoaded({ structureId, nodeId, records, select }));
        return true;
      }),
    );
  }
}
