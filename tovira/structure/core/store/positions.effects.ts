import { Injectable, inject } from '@angular/core';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { map, mergeMap, tap } from 'rxjs';
import { AllPositionsApiService, PositionHistoryApiService } from '../clients/position-lists-api.service';
import { PositionsApiService } from '../clients/positions-api.service';
import { AllPositionsActions, NodePositionsActions } from './position-lists.slice';
import { injectAnswering, toRequestError } from './request-slice';
import { Requests } from './requests';
import * as slices from './requests.slice';

@Injectable()
export class CreatePositionEffects {
  private readonly answer = injectAnswering();
  private readonly requests = inject(Requests);
  private readonly api = inject(PositionsApiService);

  readonly getNodeSummary$ = this.answer.latest(slices.nodeSummary, ({ structureNodeId }) =>
    this.api.getNodeSummary(structureNodeId),
  );
  readonly getJobs$ = this.answer.latest(slices.jobs, ({ status }) => this.api.getAllJobs(status));
  readonly getEligibleEmployees$ = this.answer.latest(slices.eligibleEmployees, query =>
    this.api.getEligibleEmployeesData(query),
  );
  readonly createJobNode$ = this.answer.write(slices.createJobNode, ({ payload }) => this.api.createJobNode(payload));
  /** Assigns the employees once the position exists, even if the user has left the page by then. */
  readonly createPosition$ = this.answer.write(slices.createPosition, ({ data, featureFlag, employees }) =>
    this.api.createPosition(data, featureFlag).pipe(
      tap(created => {
        if (created.positionId && employees.length)
          this.requests.send(slices.createEmployees, {
            positionId: created.positionId,
            employees,
            startsOn: data.effectiveDate,
          });
      }),
    ),
  );
  readonly assignEmployees$ = this.answer.write(slices.createEmployees, assignment =>
    this.api.assignEmployees(assignment),
  );
}

@Injectable()
export class EditPositionEffects {
  private readonly answer = injectAnswering();
  private readonly api = inject(PositionsApiService);

  readonly getPosition$ = this.answer.latest(slices.editPosition, lookup => this.api.getEditPositionDataById(lookup));
  readonly getVersionStatus$ = this.answer.latest(slices.versionStatus, ({ positionId, payload }) =>
    this.api.getPositionVersionStatus(positionId, payload),
  );
  readonly updatePositionPostEdit$ = this.answer.write(slices.savePosition, ({ data, featureFlag, shown, basedOn }) =>
    this.api.updatePosition(data, featureFlag, shown, basedOn),
  );
  readonly assignPosition$ = this.answer.write(slices.saveEmployees, ({ assignEmpPayload, shown }) =>
    this.api.assignEmployeesPostEdit(assignEmpPayload, shown),
  );
}

@Injectable()
export class PositionsEffects {
  private readonly actions = inject(Actions);
  private readonly settle = injectSettle();
  private readonly answer = injectAnswering();
  private readonly api = inject(PositionsApiService);
  private readonly lists = inject(AllPositionsApiService);

  readonly deletePosition$ = this.answer.write(slices.deletePosition, ({ row, isDated }) =>
    this.api.deletePositionById(row, isDated),
  );
  readonly deleteVersion$ = this.answer.write(slices.deleteVersion, ({ row }) =>
    this.api.deletePositionVersionById(row).pipe(map(({ body }) => body ?? {})),
  );
  readonly validateMovement$ = this.answer.latest(slices.movementValidation, ({ row, isDated }) =>
    this.api.validatePositionMovement(row, isDated),
  );
  readonly validateJobNode$ = this.answer.latest(slices.jobNodeValidation, ({ row }) =>
    this.api.getJobNodeValidation(row),
  );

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

@Injectable()
export class PositionHistoryEffects {
  private readonly answer = injectAnswering();
  private readonly positionHistoryApiService = inject(PositionHistoryApiService);

  readonly fetchPositionYears$ = this.answer.each(slices.positionYears, ({ positionId }) =>
    this.positionHistoryApiService.getPositionYears(positionId),
  );
  readonly fetchPositionHistory$ = this.answer.each(
    slices.positionHistory,
    ({ queryInfo, canEnableEffectiveDatingFeature }) =>
      this.positionHistoryApiService.getPositionHistoryData(queryInfo, canEnableEffectiveDatingFeature),
  );
}
