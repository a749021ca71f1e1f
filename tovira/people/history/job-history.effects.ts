/*
 * Turns a visit to a history page, or a load of the employment records, into a load of the job
 * history. Both triggers are reduced to an employee id, and the load action follows only once
 * canView allows that id.
 */
import { Injectable, inject } from '@angular/core';
import { navigatedToPage } from '@frame/navigation';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { PLEmployeeService } from '@tovira/core/people';
import { filter, map, merge, switchMap, take } from 'rxjs';
import { employmentRecords, jobHistoryRecords } from '../people.slice';
import { EmploymentHistoryService } from './employment-history.service';

@Injectable()
export class JobHistoryEffects {
  private readonly actions = inject(Actions);
  /**
   * A false from canView is skipped and the wait goes on; take(1) limits a trigger to one load,
   * and switchMap drops the wait when another id arrives.
   */
  private readonly history = inject(EmploymentHistoryService);
  private readonly employees = inject(PLEmployeeService);

  /** The employment page shows the beginning of the history. */
  readonly loadWhenShown$ = createEffect(() =>
    merge(
      this.actions.pipe(
        navigatedToPage(['EmploymentHistoryPage', 'JobHistoryPage', 'JobHistoryDetailPage']),
        switchMap(({ params }) => this.employees.getCompleteEmployeeId(params['id'])),
      ),
      this.actions.pipe(
        ofType(employmentRecords.load),
        map(({ payload }) => payload.eeid),
      ),
    ).pipe(
      switchMap(id =>
        this.history.canView(id).pipe(
          filter(Boolean),
          take(1),
          map(() => jobHistoryRecords.load({ eeid: id })),
        ),
      ),
    ),
  );
}
