/*
 * Turns change request actions into server calls, and their outcomes into success or failure
 * actions. The reads fetch the requests, the matching co-workers and a co-worker's shifts. The two
 * writes, submitting and deciding, share one queue and also raise a toast when they succeed.
 * Either outcome of a write triggers reloads, and the one for the requests comes back in here as
 * an ordinary load action.
 */
import { Injectable, inject } from '@angular/core';
import { createEffect, ofType } from '@ngrx/effects';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { successToast } from '@tovira/time';
import {
  DecideScheduleChangeRequest,
  DecideScheduleChangeRequestFailure,
  DecideScheduleChangeRequestSuccess,
  EmployeeScheduleFilterChanged,
  LoadEmployeeScheduleRangeExtras,
  LoadEmployeeShiftsToSwap,
  LoadEmployeeShiftsToSwapFailure,
  LoadEmployeeShiftsToSwapSuccess,
  LoadRequestApprovals,
  LoadRequestApprovalsFailure,
  LoadRequestApprovalsSuccess,
  LoadShiftMatchPersonas,
  LoadShiftMatchPersonasFailure,
  LoadShiftMatchPersonasSuccess,
  LoadTeamScheduleRangeExtras,
  SubmitScheduleChangeRequest,
  SubmitScheduleChangeRequestFailure,
  SubmitScheduleChangeRequestSuccess,
  TeamScheduleFilterChanged,
} from '@tovira/time/vaq';
import { mergeMap, switchMap } from 'rxjs';
import { ScheduleEffectsBase } from '../core/schedule-effects-base';
import { VaqChangeRequestService } from '../core/schedule.services';

/**
 * Keyed by what the user did, not by what is sent: ACCEPT exists only for the toast, as `decide$`
 * explains.
 */
const DECIDED = {
  ACCEPT: 'vaq.sched.mobile.page.request.notification.accepted',
  APPROVE: 'vaq.sched.mobile.page.request.notification.approved',
  DENY: 'vaq.sched.mobile.page.request.notification.denied',
  CANCEL: 'vaq.sched.mobile.page.request.notification.cancelled',
};

@Injectable()
export class VaqChangeRequestEffects extends ScheduleEffectsBase {
  /**
   * Must stay above `submit$` and `decide$`: `createEffect` runs its callback at once, while the
   * fields are being initialized, and the callbacks call this function. One instance serves both,
   * so submissions and decisions go through the same queue.
   */
  private readonly queueWrites = injectWriteQueue();
  private readonly requests = inject(VaqChangeRequestService);

  /**
   * Loading the extras of either schedule also refreshes the requests. With `switchMap`, a newer
   * trigger drops the answer still awaited for an older one, so a late response can't overwrite a
   * fresher list.
   */
  readonly loadRequests$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadRequestApprovals, LoadEmployeeScheduleRangeExtras, LoadTeamScheduleRangeExtras),
      switchMap(() =>
        this.settle(
          this.requests.getRequests(),
          LoadRequestApprovalsSuccess,
          error => LoadRequestApprovalsFailure({ error }),
          'Unable to load the change requests',
        ),
      ),
    ),
  );

  readonly loadMatches$ = this.loadOn(
    LoadShiftMatchPersonas,
    ({ payload }) => this.requests.getMatches(payload),
    personas => LoadShiftMatchPersonasSuccess({ personas }),
    error => LoadShiftMatchPersonasFailure({ error }),
    'Unable to load the co-workers for the shift',
  );

  /**
   * Whatever is left of the payload after the two ids is passed on as the range, here `startDate`
   * and `endDate`. A field added to the payload would end up in it as well.
   */
  readonly loadShiftsToSwap$ = this.loadOn(
    LoadEmployeeShiftsToSwap,
    ({ payload: { teamId, personaId, ...range } }) => this.requests.getShiftsToSwap(teamId, personaId, range),
    shifts => LoadEmployeeShiftsToSwapSuccess({ shifts }),
    error => LoadEmployeeShiftsToSwapFailure({ error }),
    'Unable to load the shifts of the co-worker',
  );

  /**
   * Success yields two actions, the result and the toast. Both outcomes carry the original
   * `write`, which tells a listener which submission was answered.
   */
  readonly submit$ = createEffect(() =>
    this.actions.pipe(
      ofType(SubmitScheduleChangeRequest),
      this.queueWrites(write =>
        this.settle(
          this.requests.submit(write.payload.requestBody, write.payload.requestType),
          () => [
            SubmitScheduleChangeRequestSuccess({ write }),
            successToast('vaq.sched.mobile.page.request.notification.submitted'),
          ],
          error => SubmitScheduleChangeRequestFailure({ write, error }),
          'Unable to submit the change request',
        ),
      ),
    ),
  );

  readonly decide$ = createEffect(() =>
    this.actions.pipe(
      ofType(DecideScheduleChangeRequest),
      this.queueWrites(write => {
        // `byManager` is taken out here because it only selects the toast and isn't part of the
        // decision for the server.
        const { requestId, byManager, ...decision } = write.payload;
        // After a co-worker has accepted, a manager may still have to approve.
        const decided = decision.action === 'APPROVE' && !byManager ? 'ACCEPT' : decision.action;
        // The service still gets the action as it was dispatched. For APPROVE with `byManager`
        // false, it receives APPROVE while the toast says "accepted"; with `byManager` true, the
        // toast says "approved".
        return this.settle(
          this.requests.decide(requestId, decision),
          () => [DecideScheduleChangeRequestSuccess({ write }), successToast(DECIDED[decided])],
          error => DecideScheduleChangeRequestFailure({ write, error }),
          'Unable to decide the change request',
        );
      }),
    ),
  );

  /**
   * Shifts may have been reassigned, even after a failure: somebody else was faster, or only the response was lost. A
   * schedule that hasn't been opened has no range and doesn't load.
   */
  readonly reloadAfterChange$ = createEffect(() =>
    this.actions.pipe(
      ofType(
        SubmitScheduleChangeRequestSuccess,
        SubmitScheduleChangeRequestFailure,
        DecideScheduleChangeRequestSuccess,
        DecideScheduleChangeRequestFailure,
      ),
      mergeMap(() => [LoadRequestApprovals(), EmployeeScheduleFilterChanged(), TeamScheduleFilterChanged()]),
    ),
  );
}
