import { Injectable, inject } from '@angular/core';
import { ShowToastLocalized, ToastType, withPayload } from '@frame/contracts';
import { GatewayClient, mayShowAfterReload } from '@frame/http';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { createAction } from '@ngrx/store';
import { PendoService } from '@tovira/core/analytics/pendo.service';
import { EmployeeApiLoadEmployee, extractIds, type EmployeeId } from '@tovira/core/people';
import { AuthManagementService } from '@tovira/core/session';
import {
  WorkflowJobCode,
  WorkflowService,
  workflowPendingToast,
  type Approver,
  type WorkflowAnswer,
} from '@tovira/core/workflow';
import { mergeMap, type Observable } from 'rxjs';
import { EmployeeRightsService } from '../employee-rights.service';
import { employmentRecords } from '../people.slice';
import { RecordChangesService } from '../records/record-changes.service';
import { JobPath, type JobChange } from './job-api';
import type { JobSalaryFormState } from './salary-change';

export const SubmitJobChange = createAction(
  '[Job Salary Form] Submit',
  withPayload<{ id: EmployeeId; change: JobChange }>(),
);
export const SubmitJobChangeSuccess = createAction(
  '[Job Change API] Submit Success',
  withPayload<{ id: EmployeeId }>(),
);
export const SubmitJobChangePending = createAction(
  '[Job Change API] Submit Pending',
  withPayload<{ id: EmployeeId }>(),
);
export const SubmitJobChangeFail = createAction(
  '[Job Change API] Submit Fail',
  withPayload<{ id: EmployeeId; error: unknown }>(),
);

@Injectable({ providedIn: 'root' })
export class JobSalaryActionsService {
  private readonly rights = inject(EmployeeRightsService);
  private readonly auth = inject(AuthManagementService);
  private readonly gateway = inject(GatewayClient);
  private readonly pendoService = inject(PendoService);
  private readonly changes = inject(RecordChangesService);

  /** Nobody changes their own job or pay. */
  canEditJobAndSalary(id: EmployeeId): Observable<boolean> {
    return this.rights.may(id, { own: false, team: ['CORE_TEAM_EMPLOYEE_JOB_AND_SALARY_EDIT'] });
  }

  openForm(id: EmployeeId, initialState: JobSalaryFormState): void {
    this.auth.performHighRiskTask(() => {
      this.pendoService.track({ eventName: 'Job and salary form opened', initialState });
      const form = async () => (await import('./job-salary-form.component')).JobSalaryFormComponent;
      void this.changes.openForm(id, form, { id, initialState });
    });
  }

  send(id: EmployeeId, data: JobChange, approvers: Approver[]): Observable<WorkflowAnswer> {
    const { eeid, coid } = extractIds(id);
    return this.gateway.post(
      JobPath.change,
      { data, approvers },
      { params: { eeid }, query: { coid }, headers: { 'High-Risk-Feature': 'true' } },
    );
  }
}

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
