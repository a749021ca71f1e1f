/*
 * Submits changes of job and salary and reports the outcome to the store. `submit$` passes each
 * change through the write queue to the workflow service, then answers with success, pending or
 * failure actions, together with toasts and reloads where they apply. `refreshTeamAfterDecision$`
 * covers requests handled later in the inbox. In both, only changes to the job position refresh
 * the team.
 */
import { Injectable, inject } from '@angular/core';
import { ShowToastLocalized, ToastType } from '@frame/contracts';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { InboxActionSucceeded } from '@tovira/communication';
import { EmployeeApiLoadEmployee, TeamRefresh } from '@tovira/core/people';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { WorkflowJobCode, WorkflowService, workflowPendingToast } from '@tovira/core/workflow';
import { filter, map } from 'rxjs';
import { employmentRecords } from '../people.slice';
import { RecordChangesService } from '../records/record-changes.service';
import {
  JobSalaryActionsService,
  SubmitJobChange,
  SubmitJobChangeFail,
  SubmitJobChangePending,
  SubmitJobChangeSuccess,
} from './job-salary-actions.service';

/** An employee's new job may have another manager. The team's page loads its list only when it opens. */
const refreshTeam = () => TeamRefresh({ noCache: true });

@Injectable()
export class JobChangeEffects {
  private readonly actions = inject(Actions);
  private readonly workflow = inject(WorkflowService);
  private readonly jobSalaryActions = inject(JobSalaryActionsService);
  private readonly changes = inject(RecordChangesService);
  private readonly queueWrites = injectWriteQueue();

  /**
   * The queue gets two functions: one carries out a write, the other names the employee's record
   * that the write belongs to.
   */
  readonly submit$ = createEffect(() =>
    this.actions.pipe(
      ofType(SubmitJobChange),
      this.queueWrites(
        write => {
          const { id, change } = write.payload;
          // Read before the request is sent, so that the success and pending messages carry the
          // same header.
          const header = this.changes.headerOf(id);
          // A function, because it is used twice: directly after a success, and by the workflow
          // service, which receives it as `reload`. A change of salary alone leaves the team as it
          // is.
          const reload = () => [
            EmployeeApiLoadEmployee({ id }),
            employmentRecords.load({ eeid: id }),
            ...(change.job ? [refreshTeam()] : []),
          ];
          // The approvers come from the workflow service and go out with the change. A change with
          // both parts is submitted as a job position; only one without `job` counts as salary.
          return this.workflow.submit(
            approvers => this.jobSalaryActions.send(id, change, approvers),
            {
              onSuccess: () => [
                SubmitJobChangeSuccess({ write }),
                ShowToastLocalized({
                  id: 'JobChangeSaved',
                  header,
                  translationKey: 'mobile.people.changeSaved',
                  type: ToastType.Success,
                }),
                ...reload(),
              ],
              // Nothing is reloaded in this branch, since the change still awaits approval.
              onPending: () => [
                SubmitJobChangePending({ write, id }),
                workflowPendingToast('JobChangeRequestPending', header),
              ],
              reload,
              onFail: error => SubmitJobChangeFail({ write, error }),
            },
            {
              employeeId: id,
              jobCode: change.job ? WorkflowJobCode.JobPosition : WorkflowJobCode.Salary,
              data: change,
            },
          );
        },
        ({ payload }) => this.changes.recordOf(payload.id),
      ),
    ),
  );

  /**
   * The filter looks only at the kind of request, so any successful inbox action on a job position
   * refreshes the team, whichever decision it was.
   */
  readonly refreshTeamAfterDecision$ = createEffect(() =>
    this.actions.pipe(
      ofType(InboxActionSucceeded),
      filter(({ payload: { item } }) => item.jobCode === WorkflowJobCode.JobPosition),
      map(() => refreshTeam()),
    ),
  );
}
