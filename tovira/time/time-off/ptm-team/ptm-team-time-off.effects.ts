import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { NavigationDataService } from '@frame/navigation';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { injectSettle } from '@tovira/core/state/settle';
import { concatMap, filter, groupBy, map, mergeMap, switchMap, tap } from 'rxjs';
import { changeFailedToast, successToast } from '../../pages/notices';
import { PTM_PAGE_SIZE } from '../../ptm/ptm-constants';
import { PtmTimeOffService } from '../ptm/ptm-time-off.service';
import { SUMMARY_ROWS } from '../view-all';
import * as Team from './ptm-team-time-off.slice';

/** Loads what a manager sees of the team's requests. */
@Injectable()
export class PtmTeamRequestsEffects {
  private readonly actions = inject(Actions);
  private readonly service = inject(PtmTimeOffService);
  private readonly settle = injectSettle();

  readonly loadCounts$ = createEffect(() =>
    this.actions.pipe(
      ofType(Team.LoadPtmPendingRequestCount, Team.ApprovePtmRequestsSuccess, Team.DenyPtmRequestsSuccess),
      switchMap(() =>
        this.settle(
          this.service.getTeamCounts(),
          Team.LoadPtmPendingRequestCountSuccess,
          Team.LoadPtmPendingRequestCountFail,
        ),
      ),
    ),
  );

  readonly loadRequests$ = createEffect(() =>
    this.actions.pipe(
      ofType(Team.LoadPtmTeamRequests),
      groupBy(({ payload }) => payload.list),
      mergeMap(loads => loads.pipe(switchMap(({ payload }) => this.loadPage(payload)))),
    ),
  );

  readonly loadRequest$ = createEffect(() =>
    this.actions.pipe(
      ofType(Team.LoadPtmTeamRequest),
      switchMap(({ payload }) =>
        this.settle(
          this.service.getTeamRequest(payload.id),
          Team.LoadPtmTeamRequestSuccess,
          Team.LoadPtmTeamRequestFail,
        ),
      ),
    ),
  );

  readonly requestLoaded$ = createEffect(() =>
    this.actions.pipe(
      ofType(Team.LoadPtmTeamRequestSuccess),
      map(({ payload }) => Team.LoadPtmAccrualBalance({ empId: payload.employeeInfo.empId })),
    ),
  );

  readonly loadBalances$ = createEffect(() =>
    this.actions.pipe(
      ofType(Team.LoadPtmAccrualBalance),
      switchMap(({ payload }) =>
        this.settle(
          this.service.getBalancesOf(payload.empId),
          Team.LoadPtmAccrualBalanceSuccess,
          Team.LoadPtmAccrualBalanceFail,
        ),
      ),
    ),
  );

  private loadPage(query: Team.PtmTeamListQuery) {
    const { list, type, name, page } = query;
    return this.settle(
      this.service.getTeamRequests(type, name, page, list === 'list' ? PTM_PAGE_SIZE : SUMMARY_ROWS),
      answer => Team.LoadPtmTeamRequestsSuccess({ ...query, ...answer }),
      error => Team.LoadPtmTeamRequestsFail({ list, error }),
    );
  }
}

/** Sends a manager's decisions. */
@Injectable()
export class PtmTeamTimeOffEffects {
  private readonly actions = inject(Actions);
  private readonly service = inject(PtmTimeOffService);
  private readonly router = inject(Router);
  private readonly navigation = inject(NavigationDataService);
  private readonly settle = injectSettle();

  readonly approveTimeOffRequests$ = createEffect(() =>
    this.actions.pipe(
      ofType(Team.ApprovePtmRequests),
      concatMap(({ payload }) =>
        this.settle(
          this.service.approve(payload),
          () => Team.ApprovePtmRequestsSuccess(payload),
          Team.ApprovePtmRequestsFail,
        ),
      ),
    ),
  );

  readonly approveTimeOffRequestsSuccess$ = createEffect(() =>
    this.actions.pipe(
      ofType(Team.ApprovePtmRequestsSuccess),
      map(({ payload }) =>
        successToast(
          payload.requestIds.length > 1
            ? 'mobile.time.teamTimeOff.approvedSeveral'
            : 'mobile.time.teamTimeOff.approvedOne',
        ),
      ),
    ),
  );

  readonly approveTimeOffRequestsFail$ = createEffect(() =>
    this.actions.pipe(
      ofType(Team.ApprovePtmRequestsFail),
      map(({ payload }) => changeFailedToast(payload, 'mobile.time.teamTimeOff.approveFailed')),
    ),
  );

  readonly declinePtoRequest = createEffect(() =>
    this.actions.pipe(
      ofType(Team.DenyPtmRequests),
      concatMap(({ payload }) =>
        this.settle(this.service.deny(payload), () => Team.DenyPtmRequestsSuccess(payload), Team.DenyPtmRequestsFail),
      ),
    ),
  );

  readonly denyTimeOffRequestsSuccess$ = createEffect(() =>
    this.actions.pipe(
      ofType(Team.DenyPtmRequestsSuccess),
      map(({ payload }) =>
        successToast(
          payload.requestIds.length > 1 ? 'mobile.time.teamTimeOff.deniedSeveral' : 'mobile.time.teamTimeOff.deniedOne',
        ),
      ),
    ),
  );

  readonly denyTimeOffRequestsFail$ = createEffect(() =>
    this.actions.pipe(
      ofType(Team.DenyPtmRequestsFail),
      map(({ payload }) => changeFailedToast(payload, 'mobile.time.teamTimeOff.denyFailed')),
    ),
  );

  readonly timeOffSuccessNavBack$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(Team.ApprovePtmRequestsSuccess, Team.DenyPtmRequestsSuccess),
        // The manager may have left the page before the response came.
        filter(() => /team-time-off-(detail|requests-list)/.test(this.router.url)),
        tap(() => this.navigation.back()),
      ),
    { dispatch: false },
  );
}
