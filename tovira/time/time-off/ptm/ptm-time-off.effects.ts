/*
 * Connects the time off actions to the service: each load or submission calls the server and
 * answers with a success or fail action. The summary, the request pages and the request detail
 * share one pattern through `loadOn`. Work days have a stream of their own because they can be
 * cancelled, and submissions go through a write queue.
 */
import { Injectable, inject } from '@angular/core';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { switchMap, takeUntil } from 'rxjs';
import { successToast } from '../../pages/notices';
import { PtmTimeOffService } from './ptm-time-off.service';
import * as Ptm from './ptm-time-off.slice';

/** Shows a new request on the hub, also one that may have been saved although its response was lost. */
const RELOADS = [Ptm.LoadPtmTimeOffSummary(), Ptm.LoadPtmRequests({ page: 1 })];

@Injectable()
export class PtmTimeOffEffects {
  private readonly actions = inject(Actions);
  private readonly service = inject(PtmTimeOffService);
  private readonly settle = injectSettle();
  private readonly loadOn = injectLoadOn();
  private readonly queueWrites = injectWriteQueue();

  readonly loadSummary$ = this.loadOn(
    Ptm.LoadPtmTimeOffSummary,
    () => this.service.getSummary(),
    Ptm.LoadPtmTimeOffSummarySuccess,
    error => Ptm.LoadPtmTimeOffSummaryFail({ error }),
  );

  /**
   * The requested page is added to the answer, after the spread so that it wins over a `page` in
   * the answer itself.
   */
  readonly loadRequests$ = this.loadOn(
    Ptm.LoadPtmRequests,
    ({ payload: { page } }) => this.service.getRequests(page),
    (answer, { payload: { page } }) => Ptm.LoadPtmRequestsSuccess({ ...answer, page }),
    error => Ptm.LoadPtmRequestsFail({ error }),
  );

  readonly loadRequestDetail$ = this.loadOn(
    Ptm.LoadPtmRequestDetail,
    ({ payload }) => this.service.getRequest(payload.id),
    Ptm.LoadPtmRequestDetailSuccess,
    error => Ptm.LoadPtmRequestDetailFail({ error }),
  );

  /**
   * `switchMap` drops the load of an earlier range when the dates change again, so a slow answer
   * for the 1st to 5th cannot replace that for the 1st to 9th. `takeUntil` has to stay on the
   * inner stream: on the outer one, the first clear, which the form dispatches on opening, would
   * end the effect for good.
   */
  readonly loadWorkDays$ = createEffect(() =>
    this.actions.pipe(
      ofType(Ptm.LoadPtmWorkDays),
      switchMap(({ payload: { startDate, endDate } }) =>
        this.settle(this.service.getWorkDays(startDate, endDate), Ptm.LoadPtmWorkDaysSuccess, error =>
          Ptm.LoadPtmWorkDaysFail({ error }),
        ).pipe(takeUntil(this.actions.pipe(ofType(Ptm.ClearPtmWorkDays)))),
      ),
    ),
  );

  /**
   * Both outcomes carry the `write` they answer. Success also shows a toast and reloads the
   * summary and the first page of requests, as the new request can change both; a failure
   * dispatches only its own action.
   */
  readonly submitRequest$ = createEffect(() =>
    this.actions.pipe(
      ofType(Ptm.SubmitPtmRequest),
      this.queueWrites(write =>
        this.settle(
          this.service.submitRequest(write.payload),
          () => [
            Ptm.SubmitPtmRequestSuccess({ write }),
            successToast('mobile.core.successfullySubmittedRequest'),
            ...RELOADS,
          ],
          error => Ptm.SubmitPtmRequestFail({ write, error }),
        ),
      ),
    ),
  );
}
