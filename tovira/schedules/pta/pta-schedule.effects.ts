/*
 * Turns the schedule's load and claim actions into calls of `PtaScheduleService`, and their
 * outcomes into success or failure actions. Group loads carry on from the query and position kept
 * in the store, whereas the week's range comes with its action. Claims pass through a write queue,
 * and the user's week is loaded again after each outcome.
 */
import { Injectable, inject } from '@angular/core';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import {
  ClaimBillboardShift,
  ClaimBillboardShiftFail,
  ClaimBillboardShiftSuccess,
  injectOutcomeToast,
  LoadMorePtaGroupSchedules,
  LoadPtaCalendarLink,
  LoadPtaCalendarLinkSuccess,
  LoadPtaGroupSchedules,
  LoadPtaGroupSchedulesFail,
  LoadPtaGroupSchedulesSuccess,
  LoadPtaScheduleExtraFail,
  LoadPtaScheduleTeams,
  LoadPtaWeekSchedule,
  LoadPtaWeekScheduleFail,
  LoadPtaWeekScheduleSuccess,
  PtaScheduleTeamsLoaded,
  selectPtaScheduleLists,
  selectPtaScheduleRange,
  type PtaGroupQuery,
} from '@tovira/time/pta';
import { exhaustMap, groupBy, map, mergeMap, switchMap } from 'rxjs';
import { PtaScheduleService } from './pta-schedule.service';

@Injectable()
export class PtaScheduleEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly api = inject(PtaScheduleService);
  private readonly settle = injectSettle();
  /**
   * With `exhaustMap`, a further action is ignored while a request is running. That suits the
   * teams and the calendar link, whose loads take no arguments: a second request would ask for the
   * same thing.
   */
  private readonly loadOnceOn = injectLoadOn(run => exhaustMap(run));
  private readonly loadOn = injectLoadOn();
  private readonly outcomeToast = injectOutcomeToast();
  private readonly queueWrites = injectWriteQueue();
  private readonly lists = this.store.selectSignal(selectPtaScheduleLists);
  /**
   * Read when a claim has ended, not when it was sent. If the user has moved to another week in
   * the meantime, the week now shown is the one loaded again.
   */
  private readonly ownRange = this.store.selectSignal(selectPtaScheduleRange('employee'));

  readonly loadWeek$ = this.loadOn(
    LoadPtaWeekSchedule,
    ({ payload }) => this.api.getWeek(payload),
    days => LoadPtaWeekScheduleSuccess({ days }),
    error => LoadPtaWeekScheduleFail({ error }),
  );

  /**
   * `groupBy` gives each group its own stream, so `switchMap` cancels only within a group. A new
   * load for `team` drops a running `team` request, including one for more rows, so that rows of
   * an old query don't arrive late. A request for `coWorkers` goes on undisturbed.
   */
  readonly loadGroup$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadPtaGroupSchedules, LoadMorePtaGroupSchedules),
      groupBy(({ payload }) => payload.group),
      mergeMap(
        switchMap(({ type, payload: { group } }) => {
          // Actions reach effects after the reducers have handled them, so this is the state that
          // follows the action.
          const { query, next } = this.lists()[group];
          // A fresh load starts at 0, and loading more continues at `next`. If `next` is 1, for
          // example, the request asks for index 1.
          const index = type === LoadPtaGroupSchedules.type ? 0 : (next ?? 0);
          // Failures are turned into actions inside the inner stream. An error that got through to
          // the outer one would end it for all groups.
          return this.settle(
            this.api.getGroupSchedules(group, query as PtaGroupQuery, index),
            page => LoadPtaGroupSchedulesSuccess({ group, page }),
            error => LoadPtaGroupSchedulesFail({ group, error }),
          );
        }),
      ),
    ),
  );

  /**
   * Shares its failure action with the calendar link, so the action alone doesn't tell which of
   * the two loads failed.
   */
  readonly loadTeams$ = this.loadOnceOn(
    LoadPtaScheduleTeams,
    () => this.api.getTeams(),
    teams => PtaScheduleTeamsLoaded({ teams }),
    error => LoadPtaScheduleExtraFail({ error }),
  );

  readonly loadCalendarLink$ = this.loadOnceOn(
    LoadPtaCalendarLink,
    () => this.api.getCalendarLink(),
    calendarLink => LoadPtaCalendarLinkSuccess({ calendarLink }),
    error => LoadPtaScheduleExtraFail({ error }),
  );

  /**
   * `write` is the claim action itself. Both outcomes carry it, which tells the reducers which
   * claim has ended when several are under way. A success yields two actions: the outcome and the
   * toast with the server's messages.
   */
  readonly claim$ = createEffect(() =>
    this.actions.pipe(
      ofType(ClaimBillboardShift),
      this.queueWrites(write =>
        this.settle(
          this.api.claimBillboardShift(write.payload.shift),
          response => [
            ClaimBillboardShiftSuccess({ write }),
            this.outcomeToast(response, 'pta.schedule.claim_success'),
          ],
          error => ClaimBillboardShiftFail({ write, error }),
        ),
      ),
    ),
  );

  /** After a failure too: somebody else may have claimed the shift first, or only the response was lost. */
  readonly reloadAfterClaim$ = createEffect(() =>
    this.actions.pipe(
      ofType(ClaimBillboardShiftSuccess, ClaimBillboardShiftFail),
      map(() => LoadPtaWeekSchedule(this.ownRange())),
    ),
  );
}
