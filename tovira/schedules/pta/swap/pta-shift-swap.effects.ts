/*
 * Turns the shift-swap actions into requests and reports each outcome as a success or failure
 * action. Reads overlap or replace one another depending on the effect, while the two writes go
 * through a queue. A failed decision leads to a fresh load of the swap, so `reloadAfterFailure$`
 * feeds `loadShiftSwapById$`. The paging of co-workers also depends on the store, which holds the
 * index of the next page.
 */
import { Injectable, inject } from '@angular/core';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { InboxChanged } from '@tovira/communication';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { successToast } from '@tovira/time';
import {
  hasIssues,
  injectOutcomeToast,
  LoadFilterOptions,
  LoadFilterOptionsFail,
  LoadFilterOptionsSuccess,
  LoadMoreSubstituteEmployees,
  LoadShiftSwapById,
  LoadShiftSwapByIdFail,
  LoadShiftSwapByIdSuccess,
  LoadShiftSwapSchedule,
  LoadShiftSwapScheduleFail,
  LoadShiftSwapScheduleSuccess,
  LoadSubstituteEmployeesFail,
  LoadSubstituteEmployeesSuccess,
  PostShiftSwap,
  PostShiftSwapDecision,
  PostShiftSwapDecisionFail,
  PostShiftSwapDecisionSuccess,
  PostShiftSwapFail,
  PostShiftSwapSuccess,
  ReloadSubstituteEmployees,
  selectSubstitutes,
  validationToast,
} from '@tovira/time/pta';
import { map, mergeMap, switchMap } from 'rxjs';
import { PtaScheduleShiftSwapApiService, PtaScheduleShiftSwapService } from './pta-shift-swap.services';

@Injectable()
export class PtaScheduleShiftSwapEffects {
  private readonly actions = inject(Actions);
  private readonly lookups = inject(PtaScheduleShiftSwapService);
  private readonly api = inject(PtaScheduleShiftSwapApiService);
  private readonly settle = injectSettle();
  /**
   * With `mergeMap` a new action doesn't cancel a running load, so answers can arrive out of
   * order. The effects built on it therefore spread the request's payload into the result, which
   * tells the receiver what was asked for.
   */
  private readonly loadEachOn = injectLoadOn(run => mergeMap(run));
  private readonly loadOn = injectLoadOn();
  private readonly outcomeToast = injectOutcomeToast();
  private readonly queueWrites = injectWriteQueue();
  private readonly substitutes = inject(Store).selectSignal(selectSubstitutes);

  /** Loads the values of the filters, such as teams, and not the co-workers: `loadSubstitutePage$` does that. */
  readonly loadSubstituteEmployees$ = this.loadEachOn(
    LoadFilterOptions,
    ({ payload }) => this.lookups.getLookupData(payload.searchTokens, payload.workDate, payload.filterType),
    ({ entities }, { payload }) => LoadFilterOptionsSuccess({ ...payload, filterOptions: entities }),
    (error, { payload }) => LoadFilterOptionsFail({ ...payload, error }),
  );

  /**
   * `switchMap` drops the answer to an earlier request, so a late page of an old search can't mix
   * with the new list. A reload starts at index 0, and loading more starts at the `next` in the
   * store. With `next` at 40, for example, they ask for 0 and 40, and without a `next` both ask
   * for 0.
   */
  readonly loadSubstitutePage$ = createEffect(() =>
    this.actions.pipe(
      ofType(ReloadSubstituteEmployees, LoadMoreSubstituteEmployees),
      switchMap(({ type, payload }) =>
        this.settle(
          this.api.getSubstituteEmployees(
            payload,
            type === ReloadSubstituteEmployees.type ? 0 : (this.substitutes().next ?? 0),
          ),
          page => LoadSubstituteEmployeesSuccess({ page }),
          error => LoadSubstituteEmployeesFail({ error }),
        ),
      ),
    ),
  );

  /**
   * Schedules of several employees can load at the same time, and the query in the result tells
   * them apart.
   */
  readonly loadSchedule$ = this.loadEachOn(
    LoadShiftSwapSchedule,
    ({ payload }) => this.api.getSchedule(payload),
    (schedule, { payload }) => LoadShiftSwapScheduleSuccess({ ...payload, schedule }),
    (error, { payload }) => LoadShiftSwapScheduleFail({ ...payload, error }),
  );

  /**
   * One accepted answer becomes three actions in this order: the success, the toast and the
   * inbox's change. A failure shows no toast here and only passes on the error with its write.
   */
  readonly postShiftSwap$ = createEffect(() =>
    this.actions.pipe(
      ofType(PostShiftSwap),
      this.queueWrites(write =>
        this.settle(
          this.api.postShiftSwap(write.payload.shiftSwap),
          response => [
            PostShiftSwapSuccess({ write, response }),
            this.outcomeToast(response, 'pta.schedule.shift_swap_success'),
            InboxChanged(),
          ],
          error => PostShiftSwapFail({ write, error }),
        ),
      ),
    ),
  );

  readonly loadShiftSwapById$ = this.loadOn(
    LoadShiftSwapById,
    ({ payload }) => this.api.getShiftSwap(payload.busObjId),
    shiftSwap => LoadShiftSwapByIdSuccess({ shiftSwap }),
    error => LoadShiftSwapByIdFail({ error }),
  );

  readonly postDecision$ = createEffect(() =>
    this.actions.pipe(
      ofType(PostShiftSwapDecision),
      this.queueWrites(write => {
        const { decisionRequest, isApproval } = write.payload;
        // Both outcomes carry the id, because `reloadAfterFailure$` reads it from the failure's
        // payload. The request spells it `busobjId`, the actions `busObjId`.
        const outcome = { write, busObjId: decisionRequest.busobjId };
        // An accepted answer can still hold warnings, and these are then shown in place of the
        // success text.
        return this.settle(
          this.api.postDecision(decisionRequest, isApproval),
          response => [
            PostShiftSwapDecisionSuccess({ ...outcome, response }),
            hasIssues(response) ? validationToast(response) : successToast('pta.schedule.shift_swap_action_applied'),
          ],
          error => PostShiftSwapDecisionFail({ ...outcome, error }),
        );
      }),
    ),
  );

  /**
   * The decision may have been saved anyway, or somebody else decided first: the page below the form must no longer
   * offer it.
   */
  readonly reloadAfterFailure$ = createEffect(() =>
    this.actions.pipe(
      ofType(PostShiftSwapDecisionFail),
      map(({ payload: { busObjId } }) => LoadShiftSwapById({ busObjId })),
    ),
  );
}
