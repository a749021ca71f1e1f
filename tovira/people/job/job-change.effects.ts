import { Injectable, inject } from '@angular/core';
import { ShowToastLocalized, ToastType } from '@frame/contracts';
import { mayShowAfterReload } from '@frame/http';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { EmployeeApiLoadEmployee } from '@tovira/core/people';
import { WorkflowJobCode, WorkflowService, workflowPendingToast } from '@tovira/core/workflow';
import { mergeMap } from 'rxjs';
import { employmentRecords } from '../people.slice';
import {
  JobSalaryActionsService,
  SubmitJobChange,
  SubmitJobChangeFail,
  SubmitJobChangePending,
  SubmitJobChangeSuccess,
} from './job-salary-actions.service';

@Injectable()
export class JobChangeEffects {
  private readonly actions = inject(Actions);
  private readonly workflow = inject(WorkflowService);
  private readonly jobSalaryActions = inject(JobSalaryActionsService);

  readonly submit$ = createEffect(() =>
    this.actions.pipe(
      ofType(SubmitJobChange),
      mergeMap(({ payload: { id, change } }) =>
        this.workflow.submit(
          approvers => this.jobSalaryActions.send(id, change, approvers),
          {
            onSuccess: () => [
              SubmitJobChangeSuccess({ id }),
              ShowToastLocalized({
                id: 'JobChangeSaved',
                translationKey: 'mobile.people.changeSaved',
                type: ToastType.Success,
              }),
              EmployeeApiLoadEmployee({ id }),
              employmentRecords.load({ eeid: id }),
            ],
            onPending: () => [SubmitJobChangePending({ id }), workflowPendingToast('JobChangeRequestPending')],
            onFail: error => [
              SubmitJobChangeFail({ id, error }),
              ...(mayShowAfterReload(error) ? [employmentRecords.load({ eeid: id })] : []),
            ],
          },
          { employeeId: id, jobCode: change.job ? WorkflowJobCode.JobPosition : WorkflowJobCode.Salary, data: change },
        ),
      ),
    ),
  );
}
