import { Injectable } from '@angular/core';
import { extractIds, type EmployeeId } from '@tovira/core/people';
import type { Observable } from 'rxjs';
import { injectLoggedRead } from '../logged-read';
import { HISTORY_PATH, type JobHistoryRecord } from './history-api';

@Injectable({ providedIn: 'root' })
export class PelloraJobHistoryService {
  private readonly read = injectLoggedRead({
    retry: 'PelloraJobHistoryService.getEmployeeJobHistory: Retrying request.',
    failure: 'PelloraJobs.getEmployeeJobHistory() failed.',
  });

  getEmployeeJobHistory(id: EmployeeId): Observable<JobHistoryRecord[]> {
    const { eeid, coid } = extractIds(id);
    return this.read(HISTORY_PATH, { params: { eeid }, query: { coid } });
  }
}
