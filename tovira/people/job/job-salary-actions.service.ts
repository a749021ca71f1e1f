import { Injectable, inject } from '@angular/core';
import { ShowToastLocalized, ToastType, withPayload } from '@frame/contracts';
import { GatewayClient, mayShowAfterReload } from '@frame/http';
import { TranslationService } from '@frame/language';
import { ModalController } from '@frame/ui/overlays';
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
import { LoadEmploymentInfo } from '../employment/employment.store';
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
  private readonly modals = inject(ModalController);
  private readonly gateway = inject(GatewayClient);
  private readonly translation = inject(TranslationService);
  private readonly pendoService = inject(PendoService);
  private readonly workflow = inject(WorkflowService);
  private isOpen = false;

  /** Nobody changes their own job or pay. */
  canEditJobAndSalary(id: EmployeeId): Observable<boolean> {
    return this.rights.may(id, { own: false, team: ['CORE_TEAM_EMPLOYEE_JOB_AND_SALARY_EDIT'] });
  }

  openForm(id: EmployeeId, initialState: JobSalaryFormState): void {
    this.auth.performHighRiskTask(() => {
      if (this.isOpen) return;
      this.isOpen = true;
      this.pendoService.track({ eventName: 'Job and salary form opened', initialState });
      void this.present(id, initialState).finally(() => (this.isOpen = false));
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

  private async present(id: EmployeeId, initialState: JobSalaryFormState): Promise<void> {
    this.workflow.begin(id);
    const { JobSalaryFormComponent } = await import('./job-salary-form.component');
    const modal = await this.modals.create({
      component: JobSalaryFormComponent,
      componentProps: { id, initialState },
      cssClass: 'tmb-form',
      backdropDismiss: false,
      htmlAttributes: { 'aria-label': this.translation.instant('mobile.people.changeJobOrSalary') },
    });
    await modal.present();
    await modal.onDidDismiss();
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
              LoadEmploymentInfo({ id }),
            ],
            onPending: () => [SubmitJobChangePending({ id }), workflowPendingToast('JobChangeRequestPending')],
            onFail: error => [
              SubmitJobChangeFail({ id, error }),
              ...(mayShowAfterReload(error) ? [LoadEmploymentInfo({ id })] : []),
            ],
          },
          { employeeId: id, jobCode: change.job ? WorkflowJobCode.JobPosition : WorkflowJobCode.Salary, data: change },
        ),
      ),
    ),
  );
}
