import { Injectable, inject } from '@angular/core';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { injectSettle } from '@tovira/core/state/settle';
import * as Time from '@tovira/time';
import { exhaustMap, groupBy, map, mergeMap, switchMap } from 'rxjs';
import { PtaScheduleService } from './pta-schedule.service';

@Injectable()
export class PtaScheduleEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly api = inject(PtaScheduleService);
  private readonly settle = injectSettle();
  private readonly lists = this.store.selectSignal(Time.selectPtaScheduleLists);
  private readonly ownRange = this.store.selectSignal(Time.selectPtaScheduleRange('employee'));

  readonly loadWeek$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadPtaWeekSchedule),
      switchMap(({ payload }) =>
        this.settle(
          this.api.getWeek(payload),
          days => Time.LoadPtaWeekScheduleSuccess({ days }),
          error => Time.LoadPtaWeekScheduleFail({ error }),
        ),
      ),
    ),
  );

  readonly loadGroup$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadPtaGroupSchedules, Time.LoadMorePtaGroupSchedules),
      groupBy(({ payload }) => payload.group),
      mergeMap(
        switchMap(({ type, payload: { group } }) => {
          const { query, next } = this.lists()[group];
          const index = type === Time.LoadPtaGroupSchedules.type ? 0 : (next ?? 0);
          return this.settle(
            this.api.getGroupSchedules(group, query as Time.PtaGroupQuery, index),
            page => Time.LoadPtaGroupSchedulesSuccess({ group, page }),
            error => Time.LoadPtaGroupSchedulesFail({ group, error }),
          );
        }),
      ),
    ),
  );

  readonly loadTeams$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadPtaScheduleTeams),
      exhaustMap(() =>
        this.settle(
          this.api.getTeams(),
          teams => Time.PtaScheduleTeamsLoaded({ teams }),
          error => Time.LoadPtaScheduleExtraFail({ error }),
        ),
      ),
    ),
  );

  readonly loadCalendarLink$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadPtaCalendarLink),
      exhaustMap(() =>
        this.settle(
          this.api.getCalendarLink(),
          calendarLink => Time.LoadPtaCalendarLinkSuccess({ calendarLink }),
          error => Time.LoadPtaScheduleExtraFail({ error }),
        ),
      ),
    ),
  );

  readonly claim$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.ClaimBillboardShift),
      groupBy(({ payload }) => payload.id),
      mergeMap(
        exhaustMap(({ payload }) =>
          this.settle(
            this.api.claimBillboardShift(payload.id),
            response =>
              response.hasErrors
                ? Time.ClaimBillboardShiftFail({ error: response })
                : Time.ClaimBillboardShiftSuccess({ response }),
            error => Time.ClaimBillboardShiftFail({ error }),
          ),
        ),
      ),
    ),
  );

  readonly tellClaimed$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.ClaimBillboardShiftSuccess),
      map(({ payload: { response } }) =>
        Time.hasIssues(response) ? Time.validationToast(response) : Time.successToast('pta.schedule.claim_success'),
      ),
    ),
  );

  /** After a failure too: somebody else may have been faster, or only the answer was lost. */
  readonly reloadAfterClaim$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.ClaimBillboardShiftSuccess, Time.ClaimBillboardShiftFail),
      map(() => Time.LoadPtaWeekSchedule(this.ownRange())),
    ),
  );
}
