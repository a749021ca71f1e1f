import { Injectable, inject } from '@angular/core';
import { createEffect, ofType } from '@ngrx/effects';
import { unlessMade } from '@tovira/core/http/second-tries';
import * as Time from '@tovira/time';
import { map, mergeMap, switchMap } from 'rxjs';
import { ScheduleEffectsBase } from '../core/schedule-effects-base';
import { VaqChangeRequestService } from '../core/schedule.services';
import { selectChangeRequests } from './change-requests';

const DECIDED = {
  APPROVE: 'vaq.sched.mobile.page.request.notification.approved',
  DENY: 'vaq.sched.mobile.page.request.notification.denied',
  CANCEL: 'vaq.sched.mobile.page.request.notification.cancelled',
};

@Injectable()
export class VaqChangeRequestEffects extends ScheduleEffectsBase {
  private readonly requests = inject(VaqChangeRequestService);
  private readonly shown = this.store.selectSignal(selectChangeRequests);

  readonly loadRequests$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadRequestApprovals, Time.LoadEmployeeScheduleRangeExtras),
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
      mergeMap(action =>
        this.write(
          () => this.submit(action).pipe(this.sentForms.follow(action)),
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
      mergeMap(action => {
        const { requestId, ...decision } = action.payload;
        return this.write(
          () => this.requests.decide(requestId, decision).pipe(this.sentForms.follow(action)),
          () => [Time.DecideScheduleChangeRequestSuccess(), Time.successToast(DECIDED[decision.action])],
          'Unable to decide the change request',
          Time.DecideScheduleChangeRequestFailure,
        );
      }),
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

  private submit(action: ReturnType<typeof Time.SubmitScheduleChangeRequest>) {
    const { requestBody, requestType } = action.payload;
    const [{ scheduleDayPartId }] = requestBody.changes;
    return unlessMade(
      this.requests.submit(requestBody, requestType),
      list =>
        list.filter(({ changes }) => changes.some(({ scheduleDayPart }) => scheduleDayPart.id === scheduleDayPartId)),
      this.sentForms.stateBefore(action, this.shown()),
      this.requests.getRequests().pipe(map(({ requests }) => requests)),
    );
  }
}
