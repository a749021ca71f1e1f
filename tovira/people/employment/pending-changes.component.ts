/*
 * Shows one number of pending requests for an employee, for salary or job changes depending on
 * jobCode. Both inputs feed a computed pair, the pair selects the counter's method, and the
 * answer's value goes to the template. Two store actions about the same employee make the answer
 * reload. The item handles clicks only while the page of pending requests is enabled.
 */
import { Component, computed, inject, input } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { NavigationDataService, PagesService } from '@frame/navigation';
import { Actions, ofType } from '@ngrx/effects';
import { injectAnswer } from '@tovira/core/http/inject-answer';
import type { EmployeeId } from '@tovira/core/people';
import { WorkflowJobCode } from '@tovira/core/workflow';
import { PlaSharedModule } from '@tovira/ui';
import { map } from 'rxjs';
import { SubmitJobChangePending } from '../job/job-salary-actions.service';
import { employmentRecords } from '../people.slice';
import { PendingRequestsCounterService } from './pending-requests-counter.service';

/** Says how many job or salary changes wait for approval, and leads to them. */
@Component({
  selector: 'pla-pending-job-changes',
  imports: [PlaSharedModule],
  template: `
    @if (canOpenRequests()) {
      <pla-pending-items-list-item [pendingItems]="count()" (pendingItemsClicked)="openRequests()" />
    } @else {
      <pla-pending-items-list-item [pendingItems]="count()" />
    }
  `,
})
export class PendingJobChangesComponent {
  private readonly counter = inject(PendingRequestsCounterService);
  private readonly navigation = inject(NavigationDataService);

  readonly id = input.required<EmployeeId>();
  readonly jobCode = input.required<WorkflowJobCode.JobPosition | WorkflowJobCode.Salary>();

  protected readonly canOpenRequests = toSignal(inject(PagesService).isPageEnabled('PendingWorkflowRequestsPage'));
  private readonly pending = injectAnswer(
    ({ id, isSalary }) =>
      (isSalary
        ? this.counter.getPendingSalaryChangeRequestsCount(id)
        : this.counter.getPendingJobChangeRequestsCount(id)
      ).pipe(
        map(count => {
          // The counter delivers a failed request as a value, not as an error of the stream.
          // Throwing it here makes the stream fail, so the object can't pass as a count. A count
          // of 0 is a number and goes through.
          if (typeof count !== 'number') throw count.error;
          return count;
        }),
      ),
    computed(() => ({ id: this.id(), isSalary: this.jobCode() === WorkflowJobCode.Salary })),
  );
  protected readonly count = this.pending.value;

  constructor() {
    inject(Actions)
      .pipe(ofType(SubmitJobChangePending, employmentRecords.load), takeUntilDestroyed())
      .subscribe(({ payload }) => {
        // The two payloads name the employee differently, under id or eeid. The input is read when
        // an action arrives, not in the constructor, where a required input has no value yet.
        if (('id' in payload ? payload.id : payload.eeid) === this.id()) this.pending.reload();
      });
  }

  protected openRequests(): void {
    this.navigation.forward('PendingWorkflowRequestsPage', {
      queryParams: { employeeId: this.id(), jobCode: this.jobCode() },
    });
  }
}
