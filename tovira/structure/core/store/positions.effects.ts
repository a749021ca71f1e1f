/*
 * Turns the load actions for positions and their versions into requests, and each outcome into a
 * success or failure action. The first class serves the positions of a node, the second the list
 * of all positions, and both use the same API service. Requests run side by side, so answers can
 * arrive in any order; each therefore carries the `queryInfo` of its load, and version answers
 * also the parent row.
 */
import { Injectable, inject } from '@angular/core';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { mergeMap } from 'rxjs';
import { AllPositionsApiService } from '../clients/position-lists-api.service';
import { AllPositionsActions, NodePositionsActions } from './position-lists.slice';
import { toRequestError } from './request-slice';

@Injectable()
export class PositionsEffects {
  private readonly actions = inject(Actions);
  private readonly settle = injectSettle();
  private readonly lists = inject(AllPositionsApiService);

  /**
   * Passes on the very `queryInfo` object it received, so that an answer can be matched to its
   * load.
   */
  readonly getPositions$ = createEffect(() =>
    this.actions.pipe(
      ofType(NodePositionsActions.loadPositions),
      mergeMap(({ queryInfo, canEnableEffectiveDatingFeature, canEnableLocalizationFeature }) =>
        this.settle(
          this.lists.getAllPositions(queryInfo, canEnableEffectiveDatingFeature, canEnableLocalizationFeature),
          payload => NodePositionsActions.loadPositionsSuccess({ queryInfo, payload }),
          error => NodePositionsActions.loadPositionsFail({ queryInfo, error: toRequestError(error) }),
        ),
      ),
    ),
  );

  /**
   * The answer holds just the versions, so `parentPosition` is added to say which row they belong
   * to.
   */
  readonly getVersions$ = createEffect(() =>
    this.actions.pipe(
      ofType(NodePositionsActions.loadVersions),
      mergeMap(({ queryInfo, parentPosition }) =>
        this.settle(
          this.lists.getChildPositionsListByParentId(parentPosition.positionId),
          payload => NodePositionsActions.loadVersionsSuccess({ queryInfo, payload, parentPosition }),
          error => NodePositionsActions.loadVersionsFail({ queryInfo, parentPosition, error: toRequestError(error) }),
        ),
      ),
    ),
  );
}

@Injectable()
export class AllPositionsEffects {
  private readonly actions = inject(Actions);
  private readonly settle = injectSettle();
  private readonly allPositionsApiService = inject(AllPositionsApiService);

  /**
   * `mergeMap` doesn't cancel an earlier load. If S1 is answered after S2 was requested, its
   * success action is still dispatched, and the reducer drops it because the query is no longer
   * the current one.
   */
  readonly getAllPositions$ = createEffect(() =>
    this.actions.pipe(
      ofType(AllPositionsActions.loadAllPositionsData),
      mergeMap(({ queryInfo, canEnableEffectiveDatingFeature, canEnableLocalizationFeature }) =>
        this.settle(
          this.allPositionsApiService.getAllPositions(
            queryInfo,
            canEnableEffectiveDatingFeature,
            canEnableLocalizationFeature,
          ),
          payload => AllPositionsActions.loadAllPositionsDataSuccess({ queryInfo, payload }),
          error => AllPositionsActions.loadAllPositionsDataFail({ queryInfo, error: toRequestError(error) }),
        ),
      ),
    ),
  );

  /**
   * Several rows can be opened in quick succession. With `switchMap` the second would cancel the
   * first, whose row would then stay in its loading state.
   */
  readonly getChildPositions$ = createEffect(() =>
    this.actions.pipe(
      ofType(AllPositionsActions.loadChildPositionsData),
      mergeMap(({ queryInfo, parentPosition }) =>
        this.settle(
          this.allPositionsApiService.getChildPositionsListByParentId(parentPosition.positionId),
          payload => AllPositionsActions.loadChildPositionsDataSuccess({ queryInfo, payload, parentPosition }),
          error =>
            AllPositionsActions.loadChildPositionsDataFail({ queryInfo, parentPosition, error: toRequestError(error) }),
        ),
      ),
    ),
  );
}
