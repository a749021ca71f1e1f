/*
 * Joins the history in the store with the user's rights and hands out streams for the list, the
 * details and the load state. load only dispatches an action; its outcome comes back through the
 * store selections, so callers stay subscribed instead of waiting for a result. Changes of pay are
 * left out of entries and details unless the salary switch is on.
 */
import { Injectable, inject } from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import type { EmployeeId } from '@tovira/core/people';
import { combineLatest, distinctUntilChanged, map, mergeMap, of, type Observable } from 'rxjs';
import { EmployeeRightsService } from '../employee-rights.service';
import { getJobHistoryByEmployeeId, getJobHistoryRecordById, jobHistoryRecords } from '../people.slice';
import { HistoryType } from './history-api';
import {
  isListed,
  transformHistoryData,
  transformHistoryItemDetails,
  type EmploymentHistoryItem,
  type HistoryItemDetails,
  type HistorySwitches,
} from './history-items';

interface HistoryLoad {
  loading: boolean;
  error: unknown;
}

/** The list shows it like the gateway's own refusal. */
const FORBIDDEN = { status: 403 };

/** An employee's history, by complete id, as far as the user may see it. */
@Injectable({ providedIn: 'root' })
export class EmploymentHistoryService {
  private readonly store = inject(Store);
  private readonly rights = inject(EmployeeRightsService);
  private readonly navigation = inject(NavigationDataService);

  canView(id: EmployeeId): Observable<boolean> {
    const team = ['CORE_TEAM_JOB_HISTORY_SUMMARY'] as const;
    // One true answer is enough. distinctUntilChanged holds back a repeat when one right changes
    // but the result stays the same.
    return combineLatest([
      this.rights.hasAnyFor(id, team),
      this.rights.may(id, { own: ['CORE_MYSELF_JOB_HISTORY_SUMMARY'], team: [] }),
    ]).pipe(
      map(rights => rights.includes(true)),
      distinctUntilChanged(),
    );
  }

  /** Emits nothing while the history loads. */
  getEmploymentHistoryByEmployeeId(
    employeeId: EmployeeId,
    type = HistoryType.All,
  ): Observable<EmploymentHistoryItem[]> {
    return combineLatest([
      this.store.select(getJobHistoryByEmployeeId({ employeeId })),
      this.switchesFor(employeeId),
    ]).pipe(
      mergeMap(([entry, switches]) => {
        // An empty array makes mergeMap emit nothing, so subscribers keep the last list during a
        // reload. An empty history is still an array, passes this check and is emitted as an empty
        // list.
        if (!entry?.value || entry.loading) return [];
        // The wrapper emits the list as one value; a bare array would make mergeMap emit its
        // entries one by one.
        return of(
          transformHistoryData(
            entry.value.filter(record => isListed(record, type)),
            switches,
          ),
        );
      }),
    );
  }

  getHistoryItemDetails(employeeId: EmployeeId, recordId: string): Observable<HistoryItemDetails | null> {
    return combineLatest([
      this.store.select(getJobHistoryRecordById({ employeeId, recordId })),
      this.switchesFor(employeeId),
    ]).pipe(map(([record, switches]) => record && transformHistoryItemDetails(record, switches)));
  }

  getLoad(employeeId: EmployeeId): Observable<HistoryLoad> {
    // The switches don't enter the result, but combineLatest waits for them: loading can't turn
    // false before the list, which needs them too, can be built. A missing store entry counts as
    // loading.
    return combineLatest([
      this.canView(employeeId),
      this.store.select(getJobHistoryByEmployeeId({ employeeId })),
      this.switchesFor(employeeId),
    ]).pipe(
      map(([canView, entry]) =>
        canView ? { loading: entry?.loading ?? true, error: entry?.error } : { loading: false, error: FORBIDDEN },
      ),
    );
  }

  load(id: EmployeeId): void {
    this.store.dispatch(jobHistoryRecords.load({ eeid: id }));
  }

  /**
   * Needs an item with an id; the timeline doesn't emit others.
   */
  openRecord(id: EmployeeId, item: EmploymentHistoryItem): void {
    this.navigation.forward('JobHistoryDetailPage', { params: { id, recordId: item.id } });
  }

  /**
   * Only salary depends on a right here, so transformHistoryItemDetails never returns null for
   * these switches.
   */
  private switchesFor(id: EmployeeId): Observable<HistorySwitches> {
    return this.rights
      .may(id, { own: true, team: ['CORE_TEAM_SALARY_VIEW', 'CORE_TEAM_EMPLOYEE_JOB_AND_SALARY_EDIT'] })
      .pipe(map(salary => ({ salary, job: true, status: true })));
  }
}
