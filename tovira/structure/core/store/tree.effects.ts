/*
 * Turns a request for a node's children into a call of the API and reports the records or the
 * error to the tree's reducer.
 */
import { Injectable, inject } from '@angular/core';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { mergeMap } from 'rxjs';
import { TreeNodeApiService } from '../clients/tree-api.service';
import { toRequestError } from './request-slice';
import { TreeActions } from './tree.slice';

@Injectable()
export class TreeNodeEffects {
  private readonly actions = inject(Actions);
  private readonly settle = injectSettle();
  private readonly api = inject(TreeNodeApiService);

  /**
   * Several parents may load at once. With `switchMap`, a cancelled load would never lower the
   * reducer's `loading` count.
   */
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
}
