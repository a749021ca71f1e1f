/*
 * Connects the retirement actions with the server. `LoadRetirementPlans` is where things meet:
 * entering either page and an accepted change both dispatch it, and it starts both the request for
 * the plans and the count of pending changes. A change passes through the write queue and the
 * approval workflow, and ends as accepted or failed.
 */
import { inject, Injectable } from '@angular/core';
import { navigatedToPage } from '@frame/navigation';
import { injectLoadOn } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { LoadPendingInboxItemsById } from '@tovira/communication';
import { MYSELF } from '@tovira/core/people';
import { changeFields } from '@tovira/core/http/record-writes';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { WorkflowJobCode, workflowPendingToast, WorkflowService } from '@tovira/core/workflow';
import { map } from 'rxjs';
import { savedNotice } from '../shared/change-notices';
import { RetirementService } from './retirement.service';
import * as Retirement from './retirement.slice';

@Injectable()
export class RetirementEffects {
  private readonly actions = inject(Actions);
  private readonly service = inject(RetirementService);
  private readonly workflow = inject(WorkflowService);
  private readonly loadOn = injectLoadOn();
  private readonly queueWrites = injectWriteQueue();

  readonly loadOnEntry$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage(['RetirementHubPage', 'RetirementDetailPage']),
      map(() => Retirement.LoadRetirementPlans()),
    ),
  );

  /**
   * The accepted action brings no new values, so the plans are fetched again to show them.
   */
  readonly loadAfterChange$ = createEffect(() =>
    this.actions.pipe(
      ofType(Retirement.ChangeContributionAccepted),
      map(() => Retirement.LoadRetirementPlans()),
    ),
  );

  readonly load$ = this.loadOn(
    Retirement.LoadRetirementPlans,
    () => this.service.getPlans(),
    answer => Retirement.LoadRetirementPlansSuccess({ answer }),
    error => Retirement.LoadRetirementPlansFail({ error }),
  );

  /**
   * Tied to the load rather than to page entry, so that the count is also renewed by a manual
   * reload and after a change that now waits for approval.
   */
  readonly loadPendingChanges$ = createEffect(() =>
    this.actions.pipe(
      ofType(Retirement.LoadRetirementPlans),
      map(() => LoadPendingInboxItemsById({ employeeId: MYSELF, jobCode: WorkflowJobCode.Retirement })),
    ),
  );

  readonly change$ = createEffect(() =>
    this.actions.pipe(
      ofType(Retirement.ChangeContribution),
      this.queueWrites(write => {
        // The action itself travels on in the results, which tells listeners which change was
        // settled.
        const { id, shown, entered } = write;
        return this.workflow.submit(
          approvers =>
            changeFields(this.service.getContribution(id), shown, entered, changes =>
              this.service.change(id, changes, approvers),
            ),
          {
            // Applied and pending changes both count as accepted and so both reload the plans;
            // they differ only in the message to the user.
            onSuccess: () => [
              Retirement.ChangeContributionAccepted({ write }),
              savedNotice('mobile.retirement.planChanged'),
            ],
            onPending: () => [
              Retirement.ChangeContributionAccepted({ write }),
              workflowPendingToast('retirement-pending'),
            ],
            onFail: error => Retirement.ChangeContributionFail({ write, error }),
          },
          {
            employeeId: MYSELF,
            jobCode: WorkflowJobCode.Retirement,
            data: { id, entered },
          },
        );
      }),
    ),
  );
}
