import { Injectable, inject } from '@angular/core';
import { createEffect, ofType } from '@ngrx/effects';
import * as Time from '@tovira/time';
import { mergeMap, switchMap } from 'rxjs';
import { ScheduleEffectsBase } from '../core/schedule-effects-base';
import { VaqChangeRequestService } from '../core/schedule.services';

const DECIDED = {
  APPROVE: 'vaq.sched.mobile.page.request.notification.approved',
  DENY: 'vaq.sched.mobile.page.request.notification.denied',
  CANCEL: 'vaq.sched.mobile.page.request.notification.cancelled',
};

@Injectable()
export class VaqChangeRequestEffects extends ScheduleEffectsBase {
  private readonly requests = inject(VaqChangeRequestService);

  readonly loadRequests$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadRequestApprovals, Time.LoadEmployeeScheduleRangeExtras, Time.LoadTeamScheduleRangeExtras),
      switchMap(() =>
        this.load(
          this.requests.getRequests(),
          Time.LoadRequestApprovalsSuccess,
          'Unable to load the change requests',
          Time.LoadRequestApprovalsFailure,
        ),
      ),
    ),
  );

  readonly loadMatches$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadShiftMatchPersonas),
      switchMap(({ payload }) =>
        this.load(
          this.requests.getMatches(payload),
          personas => Time.LoadShiftMatchPersonasSuccess({ personas }),
          'Unable to load the co-workers for the shift',
          Time.LoadShiftMatchPersonasFailure,
        ),
      ),
    ),
  );

  readonly loadShiftsToSwap$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadEmployeeShiftsToSwap),
      switchMap(({ payload: { teamId, personaId, ...range } }) =>
        this.load(
          this.requests.getShiftsToSwap(teamId, personaId, range),
          shifts => Time.LoadEmployeeShiftsToSwapSuccess({ shifts }),
          'Unable to load the shifts of the co-worker',
          Time.LoadEmployeeShiftsToSwapFailure,
        ),
      ),
    ),
  );

  readonly submit$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.SubmitScheduleChangeRequest),
      mergeMap(({ payload }) =>
        this.write(
          this.requests.submit(payload.requestBody, payload.requestType),
          () => [
            Time.SubmitScheduleChangeRequestSuccess(),
            Time.successToast('vaq.sched.mobile.page.request.notification.submitted'),
          ],
          'Unable to submit the change request',
          Time.SubmitScheduleChangeRequestFailure,
        ),
      ),
    ),
  );

  readonly decide$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.DecideScheduleChangeRequest),
      mergeMap(({ payload: { requestId, ...decision } }) =>
        this.write(
          this.requests.decide(requestId, decision),
          () => [Time.DecideScheduleChangeRequestSuccess(), Time.successToast(DECIDED[decision.action])],
          'Unable to decide the change request',
          Time.DecideScheduleChangeRequestFailure,
        ),
      ),
    ),
  );

  /**
   * Shifts may have changed hands, also after a failure: somebody else was faster, or only the answer got lost.
   * A schedule that has not been opened has no range, and loads nothing.
   */
  readonly reloadAfterChange$ = createEffect(() =>
    this.actions.pipe(
      ofType(
        Time.SubmitScheduleChangeRequestSuccess,
        Time.SubmitScheduleChangeRequestFailure,
        Time.DecideScheduleChangeRequestSuccess,
        Time.DecideScheduleChangeRequestFailure,
      ),
      mergeMap(() => [
        Time.LoadRequestApprovals(),
        Time.EmployeeScheduleFilterChanged(),
        Time.TeamScheduleFilterChanged(),
      ]),
    ),
  );
}
