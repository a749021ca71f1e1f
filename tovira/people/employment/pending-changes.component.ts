import { Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NavigationDataService, PagesService } from '@frame/navigation';
import { Actions, ofType } from '@ngrx/effects';
import type { EmployeeId } from '@tovira/core/people';
import { WorkflowJobCode } from '@tovira/core/workflow';
import { PlaSharedModule } from '@tovira/ui';
import { filter, map, merge, startWith, switchMap } from 'rxjs';
import { follow } from '../follow';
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
  private readonly actions = inject(Actions);
  private readonly changedId$ = merge(
    this.actions.pipe(
      ofType(SubmitJobChangePending),
      map(({ payload }) => payload.id),
    ),
    this.actions.pipe(
      ofType(employmentRecords.load),
      map(({ payload }) => payload.eeid),
    ),
  );

  readonly id = input.required<EmployeeId>();
  readonly jobCode = input.required<WorkflowJobCode.JobPosition | WorkflowJobCode.Salary>();

  protected readonly canOpenRequests = toSignal(inject(PagesService).isPageEnabled('PendingWorkflowRequestsPage'));
  protected readonly count = follow(
    computed(() => ({ id: this.id(), isSalary: this.jobCode() === WorkflowJobCode.Salary })),
    ({ id, isSalary }) =>
      this.changedId$.pipe(
        filter(changedId => changedId === id),
        startWith(null),
        switchMap(() =>
          isSalary
            ? this.counter.getPendingSalaryChangeRequestsCount(id)
            : this.counter.getPendingJobChangeRequestsCount(id),
        ),
        map(count => (typeof count === 'number' ? count : 0)),
      ),
  );

  protected openRequests(): void {
    this.navigation.forward('PendingWorkflowRequestsPage', {
      queryParams: { employeeId: this.id(), jobCode: this.jobCode() },
    });
  }
}
