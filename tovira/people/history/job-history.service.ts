/*
 * Reads a person's job history from the server and passes the effectiveDate of its records through
 * withDays.
 */
import { Injectable } from '@angular/core';
import { extractIds, type EmployeeId } from '@tovira/core/people';
import { withDays } from '@tovira/ui/formats/with-days';
import { map, type Observable } from 'rxjs';
import { injectLoggedRead } from '../logged-read';
import { HISTORY_PATH, type JobHistoryRecord } from './history-api';

@Injectable({ providedIn: 'root' })
export class PelloraJobHistoryService {
  private readonly read = injectLoggedRead({
    retry: 'PelloraJobHistoryService.getEmployeeJobHistory: Retrying request.',
    failure: 'PelloraJobs.getEmployeeJobHistory() failed.',
  });

  /**
   * The id is split because the request needs its parts in different places: eeid in the path
   * parameters, coid in the query. A null body becomes an empty list.
   */
  getEmployeeJobHistory(id: EmployeeId): Observable<JobHistoryRecord[]> {
    const { eeid, coid } = extractIds(id);
    return this.read<JobHistoryRecord[] | null>(HISTORY_PATH, { params: { eeid }, query: { coid } }).pipe(
      map(records => (records ?? []).map(record => withDays(record, 'effectiveDate'))),
    );
  }
}
