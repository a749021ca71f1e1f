/*
 * Defines the actions for submitting a job or salary change, and the service that checks the right
 * to make one and sends it. A change is posted together with its approvers. Along with the
 * request, the service hands over a way to find the change in the employee's job history, where it
 * is recognised by its day, pay and some of its terms.
 */
import { Injectable, inject } from '@angular/core';
import { withPayload } from '@frame/contracts';
import { GatewayClient } from '@frame/http';
import { createAction, type Action } from '@ngrx/store';
import { contentsOf } from '@tovira/core/http/contents-of';
import type { FindableChange } from '@tovira/core/http/record-writes';
import { SecondTries } from '@tovira/core/http/second-tries';
import { extractIds, type EmployeeId } from '@tovira/core/people';
import type { Approver, WorkflowAnswer } from '@tovira/core/workflow';
import type { Observable } from 'rxjs';
import { EmployeeRightsService } from '../employee-rights.service';
import { HISTORY_PATH, type Change, type JobHistoryRecord } from '../history/history-api';
import { JobPath, type JobChange } from './job-api';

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

/** Whether a history record matches a change. It doesn't contain all terms. */
function hasTermsOf({ job, payroll, salary }: JobChange, record: JobHistoryRecord): boolean {
  const { jobHistoryDetail, salaryHistoryDetail } = record;
  // The new pay is looked up in the frequency of the change, so that both numbers mean the same
  // period. A deviation below 0.01 percent is accepted: a rate of 50000 matches 50004 (0.00008)
  // but not 50010 (0.0002). If the change has no rate, pay isn't compared; if it has one and the
  // record lacks it, the record doesn't match.
  const pay = salary?.frequency && salaryHistoryDetail?.rates?.newValue?.[salary.frequency];
  // The server may have converted the pay, and rounded it.
  const hasPay = !salary?.rate || (!!pay && Math.abs(pay / salary.rate - 1) < 0.0001);
  const terms: [unknown, Change<unknown> | undefined][] = [
    [job?.alternateTitle, jobHistoryDetail?.altJobTitle],
    [payroll.scheduledHours, jobHistoryDetail?.scheduledWorkHours],
  ];
  // A term that the change leaves undefined is not compared. Null is compared, and doesn't match a
  // record in which the term is absent.
  return hasPay && terms.every(([value, change]) => value === undefined || value === change?.newValue);
}

@Injectable({ providedIn: 'root' })
export class JobSalaryActionsService {
  private readonly rights = inject(EmployeeRightsService);
  private readonly gateway = inject(GatewayClient);
  private readonly tries = new SecondTries<JobHistoryRecord[]>();

  /** Nobody changes their own job or pay. */
  canEditJobAndSalary(id: EmployeeId): Observable<boolean> {
    return this.rights.may(id, { own: false, team: ['CORE_TEAM_EMPLOYEE_JOB_AND_SALARY_EDIT'] });
  }

  send(id: EmployeeId, data: JobChange, approvers: Approver[]): FindableChange<WorkflowAnswer> {
    // The same address serves the POST and the read of the history, so both concern the same
    // employee and company.
    const { eeid, coid } = extractIds(id);
    const address = { params: { eeid }, query: { coid } };
    // The effective dates are compared by their beginning, so a day also matches a record that
    // adds a time to it. A match is turned into an answer with the status 'applied'; its id is the
    // historyId or, if there is none, one made from the record's contents. The history is read
    // with retry switched off.
    return this.tries.make(
      { id, data },
      this.gateway.post<WorkflowAnswer>(
        JobPath.change,
        { data, approvers },
        { ...address, headers: { 'High-Risk-Feature': 'true' } },
      ),
      // The history has descriptions instead of codes.
      history =>
        history
          .filter(({ effectiveDate }) => effectiveDate.startsWith(data.effectiveDate))
          .filter(record => hasTermsOf(data, record))
          .map(record => ({ id: record.historyId ?? contentsOf(record), workflowStatus: 'applied' as const })),
      this.gateway.getList(HISTORY_PATH, { ...address, retry: false }),
    );
  }
}
