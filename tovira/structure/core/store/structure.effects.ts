/*
 * Holds the effects that need more than a request slice offers. Some react to the success of a
 * slice or to a logout by calling services, and emit no actions. The others turn a request action
 * into a success or failure action for a feature with its own reducer, after cutting the error
 * down to a `RequestError` with `toRequestError`. Polling for an import can also be stopped by an
 * action.
 */
import { Injectable, inject } from '@angular/core';
import { AuthActions } from '@frame/contracts';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { mergeMap, switchMap, takeUntil, tap } from 'rxjs';
import { AllPositionsApiService } from '../clients/position-lists-api.service';
import { PositionsApiService } from '../clients/positions-api.service';
import { ImportPositionsApiService } from '../clients/structures-api.service';
import { TreeNodeApiService } from '../clients/tree-api.service';
import { AddStructureService } from '../facades/add-structure.service';
import { StructureRulesService } from '../facades/structure-rules.service';
import { IMPORT_IN_PROGRESS, TenantFeature } from '../structure-api';
import { ImportPageActions } from './import-positions.slice';
import { AllPositionsActions } from './position-lists.slice';
import { poll } from './poll';
import { toRequestError } from './request-slice';
import { Requests } from './requests';
import * as slices from './requests.slice';
import { TreeActions } from './tree.slice';

/**
 * Hands what is learnt about the tenant to the rules service: first the features, then the
 * locales, which are requested only if the tenant has localization. A logout clears it again.
 */
@Injectable()
export class TenantEffects {
  /**
   * Has to stay above the effects: `createEffect` calls its function at once, while the fields are
   * still being initialized.
   */
  private readonly actions = inject(Actions);
  private readonly requests = inject(Requests);
  private readonly positionsApiService = inject(PositionsApiService);
  private readonly rulesService = inject(StructureRulesService);

  /**
   * `dispatch: false` is essential, since `tap` passes the success action on. If it were
   * dispatched again, this effect would trigger itself without end.
   */
  readonly shareFeatures$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(slices.tenantStatus.success),
        tap(({ payload: { answer } }) => {
          const features = answer.features ?? [];
          // The returned stream needs no subscriber, because `loadOnce` dispatches the load
          // itself. If the status is loaded a second time, locales that are present, loading or
          // failed aren't requested again.
          if (features.includes(TenantFeature.localization)) this.requests.loadOnce(slices.locales);
          this.rulesService.setFeatureFlagForFunctionality(features);
        }),
      ),
    { dispatch: false },
  );

  readonly shareLocales$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(slices.locales.success),
        tap(({ payload }) => this.rulesService.setSupportedLocales(payload.answer)),
      ),
    { dispatch: false },
  );

  readonly forgetUser$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.Logout),
        tap(() => {
          this.rulesService.forget();
          this.positionsApiService.updateEmployeeFailureError('');
        }),
      ),
    { dispatch: false },
  );
}

@Injectable()
export class SaveStructureEffects {
  private readonly actions = inject(Actions);
  private readonly settingsFacade = inject(AddStructureService);

  /**
   * Hangs on the action and not on a caller, so the list is refreshed after a successful save from
   * any page. A failed save leaves it as it is.
   */
  readonly refreshBsList$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(slices.saveStructure.success),
        tap(() => this.settingsFacade.updateBsListStoreByDispatchAction()),
      ),
    { dispatch: false },
  );
}

@Injectable()
export class ImportPositionsEffects {
  private readonly actions = inject(Actions);
  private readonly settle = injectSettle();
  private readonly api = inject(ImportPositionsApiService);

  /**
   * A new request replaces the poll that is running. `takeUntil` is inside `switchMap`, so a stop
   * ends only the current poll and the effect keeps listening for the next request. A stopped poll
   * emits neither of the result actions. The end of the import has no action of its own either:
   * whoever handles the progress must look at its status.
   */
  readonly pollUploadProgress$ = createEffect(() =>
    this.actions.pipe(
      ofType(ImportPageActions.pollForPositionsUploadProgressRequest),
      switchMap(({ structureId }) =>
        this.settle(
          poll(this.api.getUploadProgress(structureId), ({ status }) => status !== IMPORT_IN_PROGRESS),
          progress => ImportPageActions.pollForPositionsUploadProgressContinue({ structureId, progress }),
          error => ImportPageActions.pollForPositionsUploadProgressFailed({ error: toRequestError(error) }),
        ).pipe(takeUntil(this.actions.pipe(ofType(ImportPageActions.pollForPositionsUploadProgressStop)))),
      ),
    ),
  );
}

@Injectable()
export class TreeNodeEffects {
  /**
   * Must be initialized before `getNodes$`, which calls it straight away.
   */
  private readonly loadEachOn = injectLoadOn(run => mergeMap(run));
  private readonly api = inject(TreeNodeApiService);

  /**
   * The ids in the success action come from the request, so the reducer knows whose children to
   * replace even if `records` is empty. The failure names no parent, as the tree keeps a single
   * error.
   */
  readonly getNodes$ = this.loadEachOn(
    TreeActions.loadNodes,
    ({ structureId, parentNodeId }) => this.api.getNodes(structureId, parentNodeId),
    (records, { structureId, parentNodeId }) => TreeActions.loadNodesSuccess({ structureId, parentNodeId, records }),
    error => TreeActions.loadNodesFail({ error: toRequestError(error) }),
  );
}

@Injectable()
export class AllPositionsEffects {
  private readonly loadEachOn = injectLoadOn(run => mergeMap(run));
  private readonly allPositionsApiService = inject(AllPositionsApiService);

  /**
   * Several queries can be under way at once, so both results carry their `queryInfo` to show
   * which one they belong to.
   */
  readonly getAllPositions$ = this.loadEachOn(
    AllPositionsActions.loadAllPositionsData,
    ({ queryInfo, canEnableEffectiveDatingFeature: isDated, canEnableLocalizationFeature: isLocalised }) =>
      this.allPositionsApiService.getAllPositions(queryInfo, isDated, isLocalised),
    (payload, { queryInfo }) => AllPositionsActions.loadAllPositionsDataSuccess({ queryInfo, payload }),
    (error, { queryInfo }) => AllPositionsActions.loadAllPositionsDataFail({ queryInfo, error: toRequestError(error) }),
  );

  /**
   * `queryInfo` isn't sent to the server here. It only travels along to the result, which must
   * tell both the list and the parent row that the children belong to.
   */
  readonly getChildPositions$ = this.loadEachOn(
    AllPositionsActions.loadChildPositionsData,
    ({ parentPosition }) => this.allPositionsApiService.getChildPositionsListByParentId(parentPosition.positionId),
    (payload, { queryInfo, parentPosition }) =>
      AllPositionsActions.loadChildPositionsDataSuccess({ queryInfo, payload, parentPosition }),
    (error, { queryInfo, parentPosition }) =>
      AllPositionsActions.loadChildPositionsDataFail({ queryInfo, parentPosition, error: toRequestError(error) }),
  );
}
