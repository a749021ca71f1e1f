import { Injectable, inject } from '@angular/core';
import { AuthActions } from '@frame/contracts';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { switchMap, takeUntil, tap } from 'rxjs';
import { PositionsApiService } from '../clients/positions-api.service';
import {
  AddStructureApiService,
  BsPaTenantApiService,
  BusinessStructureListApiService,
  ImportPositionsApiService,
} from '../clients/structures-api.service';
import { TreeGenerationApiService } from '../clients/tree-api.service';
import { AddStructureService } from '../facades/add-structure.service';
import { StructureRulesService } from '../facades/structure-rules.service';
import { IMPORT_IN_PROGRESS, StructureStatus, TenantFeature, isStableStatus } from '../structure-api';
import { ImportPageActions } from './import-positions.slice';
import { poll } from './poll';
import { injectAnswering, toRequestError } from './request-slice';
import { Requests } from './requests';
import * as slices from './requests.slice';

@Injectable()
export class TenantEffects {
  private readonly actions = inject(Actions);
  private readonly answer = injectAnswering();
  private readonly requests = inject(Requests);
  private readonly tenantApiService = inject(BsPaTenantApiService);
  private readonly positionsApiService = inject(PositionsApiService);
  private readonly rulesService = inject(StructureRulesService);

  readonly getRights$ = this.answer.latest(slices.rights, () => this.tenantApiService.getAccessRights());
  readonly getStatus$ = this.answer.latest(slices.tenantStatus, () => this.tenantApiService.getTenantStatus());
  readonly getLocales$ = this.answer.latest(slices.locales, () => this.tenantApiService.getLocales());

  readonly shareFeatures$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(slices.tenantStatus.success),
        tap(({ payload: { answer } }) => {
          const features = answer.features ?? [];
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
export class StructureListEffects {
  private readonly answer = injectAnswering();
  private readonly tenantApiService = inject(BsPaTenantApiService);
  private readonly listApi = inject(BusinessStructureListApiService);

  readonly getAllStructures$ = this.answer.each(slices.structureList, () => this.tenantApiService.getStructureList());
  readonly pollStructures$ = this.answer.latest(slices.polledStructureList, ({ isPaSide }) =>
    poll(this.tenantApiService.getStructureList(isPaSide), list =>
      list.every(({ status }) => status !== StructureStatus.GEN_IN_PROGRESS),
    ),
  );
  readonly getStructure$ = this.answer.latest(slices.structureRecord, ({ structureId, isLocalised }) =>
    this.listApi.getBsTree(structureId, isLocalised),
  );
  readonly getNotificationStatus$ = this.answer.latest(slices.notificationStatus, ({ structureId }) =>
    this.listApi.getNotificationStatus(structureId),
  );
  readonly publishStructure$ = this.answer.write(slices.publishStructure, ({ structureId }) =>
    this.listApi.publishTree(structureId),
  );
  readonly deactivateStructure$ = this.answer.write(slices.deactivateStructure, ({ structureId }) =>
    this.listApi.deactivateTree(structureId),
  );
}

@Injectable()
export class CreateStructureEffects {
  private readonly answer = injectAnswering();
  private readonly addStructureApiService = inject(AddStructureApiService);
  private readonly listApi = inject(BusinessStructureListApiService);

  readonly getDefaultOrgRules$ = this.answer.each(slices.defaultOrgRules, () =>
    this.addStructureApiService.getDefaultOrgRules(),
  );
  readonly validateCreation$ = this.answer.each(slices.creationCheck, () => this.listApi.validateStructureCreation());
  readonly createNewStructure$ = this.answer.write(
    slices.createStructure,
    ({ structureRequest, localizationEnabled }) =>
      this.addStructureApiService.createNewStructure(structureRequest, localizationEnabled),
  );
}

@Injectable()
export class SaveStructureEffects {
  private readonly actions = inject(Actions);
  private readonly answer = injectAnswering();
  private readonly addStructureApiService = inject(AddStructureApiService);
  private readonly settingsFacade = inject(AddStructureService);

  readonly getStructure$ = this.answer.latest(slices.structureDetails, ({ structureId }) =>
    this.addStructureApiService.getStructure(structureId),
  );
  readonly saveStructure$ = this.answer.write(slices.saveStructure, ({ data }) =>
    this.addStructureApiService.saveStructure(data),
  );
  readonly deletePositionsOnStructure$ = this.answer.write(slices.deleteStructurePositions, ({ structureId }) =>
    this.addStructureApiService.deletePositionsFromStructure(structureId),
  );
  readonly pollStructure$ = this.answer.latest(slices.polledStructure, ({ structureId, isBsSide }) =>
    poll(
      this.addStructureApiService.getStructure(structureId, isBsSide),
      ({ status }) =>
        isStableStatus(status) ||
        status === StructureStatus.GENERATIONCOMPLETED ||
        status === StructureStatus.GENERATIONFAILED,
    ),
  );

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
export class DeleteStructureEffects {
  private readonly businessStructureListApiService = inject(BusinessStructureListApiService);

  readonly deleteStructure$ = injectAnswering().write(slices.deleteStructure, ({ structureId }) =>
    this.businessStructureListApiService.deleteTree(structureId),
  );
}

@Injectable()
export class TreeGenerationEffects {
  private readonly api = inject(TreeGenerationApiService);

  readonly saveStructure$ = injectAnswering().write(slices.treeGeneration, ({ structureId }) =>
    this.api.generateTreeByStructureId(structureId),
  );
}

@Injectable()
export class ImportPositionsEffects {
  private readonly actions = inject(Actions);
  private readonly settle = injectSettle();
  private readonly api = inject(ImportPositionsApiService);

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
