import { Injectable, inject } from '@angular/core';
import { navigatedToPage } from '@frame/navigation';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { PLEmployeeService, extractIds, type EmployeeId } from '@tovira/core/people';
import { injectSettle } from '@tovira/core/state/settle';
import { filter, groupBy, map, merge, mergeMap, switchMap, take, type Observable } from 'rxjs';
import { LoadEmploymentInfo } from '../employment/employment.store';
import { injectLoggedRead } from '../logged-read';
import { EmploymentHistoryService } from './employment-history.service';
import { HISTORY_PATH, type JobHistoryRecord } from './history-api';
import { LoadJobHistory, LoadJobHistoryFail, LoadJobHistorySuccess } from './job-history.store';

@Injectable({ providedIn: 'root' })
export class PelloraJobHistoryService {
  private readonly read = injectLoggedRead({
    retry: 'PelloraJobHistoryService.getEmployeeJobHistory: Retrying request.',
    failure: 'PelloraJobs.getEmployeeJobHistory() failed.',
  });

  getEmployeeJobHistory(id: EmployeeId): Observable<JobHistoryRecord[] | null> {
    const { eeid, coid } = extractIds(id);
    return this.read(HISTORY_PATH, { params: { eeid }, query: { coid } });
  }
}

@Injectable()
export class JobHistoryEffects {
  private readonly actions = inject(Actions);
  private readonly client = inject(PelloraJobHistoryService);
  private readonly history = inject(EmploymentHistoryService);
  private readonly employees = inject(PLEmployeeService);
  private readonly settle = injectSettle();

  /** The employment page shows the beginning of the history. */
  readonly loadWhenShown$ = createEffect(() =>
    merge(
      this.actions.pipe(
        navigatedToPage(['EmploymentHistoryPage', 'JobHistoryPage', 'JobHistoryDetailPage']),
        switchMap(({ params }) => this.employees.getCompleteEmployeeId(params['id'])),
      ),
      this.actions.pipe(
        ofType(LoadEmploymentInfo),
        map(({ payload }) => payload.id),
      ),
    ).pipe(
      switchMap(id =>
        this.history.canView(id).pipe(
          filter(Boolean),
          take(1),
          map(() => LoadJobHistory({ id })),
        ),
      ),
    ),
  );

  readonly load$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadJobHistory),
      groupBy(({ payload }) => payload.id),
      mergeMap(loads =>
        loads.pipe(
          switchMap(({ payload: { id } }) =>
            this.settle(
              this.client.getEmployeeJobHistory(id),
              records => LoadJobHistorySuccess({ id, jobHistory: records ?? [] }),
              error => LoadJobHistoryFail({ id, error }),
            ),
          ),
        ),
      ),
    ),
  );
}
