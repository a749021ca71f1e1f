import { Injectable, inject } from '@angular/core';
import { withPayload } from '@frame/contracts';
import { GatewayClient } from '@frame/http';
import { createAction, type Action } from '@ngrx/store';
import { AuthManagementService } from '@session/auth/auth-management.service';
import { PendoService } from '@tovira/core/analytics/pendo.service';
import { extractIds, type EmployeeId } from '@tovira/core/people';
import type { Approver, WorkflowAnswer } from '@tovira/core/workflow';
import type { Observable } from 'rxjs';
import { EmployeeRightsService } from '../employee-rights.service';
import { RecordChangesService } from '../records/record-changes.service';
import { JobPath, type JobChange } from './job-api';
import type { JobSalaryFormState } from './salary-change';

export const SubmitJobChange = createAction(
  '[Job Salary Form] Submit',
  withPayload<{ id: EmployeeId; change: JobChange }>(),
);
export const SubmitJobChangeSuccess = createAction('[Job Change API] Submit Success', withPayload<{ write: Action }>());
export const SubmitJobChangePending = createAction(
  '[Job Change API] Submit Pending',
  withPayload<{ write: Action; id: EmployeeId }>(),
);
export const SubmitJobChangeFail = createAction(
  '[Job Change API] Submit Fail',
  withPayload<{ write: Action; error: unknown }>(),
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
