import { Injectable, inject } from '@angular/core';
import { withPayload } from '@frame/contracts';
import { Actions, ofType } from '@ngrx/effects';
import { Store, createAction, createSelector } from '@ngrx/store';
import {
  EmployeeApiLoadDirectReportSuccess,
  EmployeeDataService,
  ReportingLinesOutdated,
  extractIds,
  isSamePersonById,
  selectDirectReportsById,
  selectDirectReportsErrorById,
  type EmployeeId,
  type EmployeeRecord,
} from '@tovira/core/people';
import { defer, filter, map, merge, mergeMap, of, startWith, switchMap, take, type Observable } from 'rxjs';
import type { PeopleByIndex } from './org-chart-model';

export const OrgChartEmployeeFocused = createAction('[Org Chart] Employee Focused', withPayload<{ id: EmployeeId }>());

/** Somebody with two jobs may be in the list twice. If this job isn't, they are found by the other. */
export function indexOfPerson(list: PeopleByIndex | null, id: EmployeeId | undefined): number {
  const index = list?.findIndex(entry => !!entry && entry.id === id) ?? -1;
  return index < 0 ? (list?.findIndex(entry => isSamePersonById(entry?.id, id)) ?? -1) : index;
}
export const employeesContains = (list: PeopleByIndex | null, id: EmployeeId) => indexOfPerson(list, id) >= 0;

const firstOrFailure = <T>(value$: Observable<T>, error$: Observable<unknown>) =>
  merge(
    value$,
    error$.pipe(
      filter(Boolean),
      map(error => {
        throw error;
      }),
    ),
  ).pipe(take(1));

/**
 * What the chart reads from the people store. Each stream emits one value once it is loaded, or fails with the load.
 */
@Injectable({ providedIn: 'root' })
export class OrgChartDataService {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly employees = inject(EmployeeDataService);

  /** Who reports to whom may have changed since the chart was last open. */
  forgetReportingLines(): void {
    this.store.dispatch(ReportingLinesOutdated());
  }

  /** Loads the person, their manager, reports and peers, unless they are in the store. */
  focus(id: EmployeeId): void {
    this.store.dispatch(OrgChartEmployeeFocused({ id }));
  }

  getEmployeeFromStore(id: EmployeeId): Observable<EmployeeRecord> {
    return firstOrFailure(
      this.employees.getEmployeeById(id).pipe(filter(Boolean)),
      this.employees.getEmployeeError(id),
    );
  }

  getManagerFromStore(id: EmployeeId): Observable<EmployeeRecord | null> {
    return this.employees.getLoadedManager(id);
  }

  getDirectReportsFromStore(id: EmployeeId): Observable<PeopleByIndex> {
    return this.getEmployeeFromStore(id).pipe(
      switchMap(({ directReports }) => (directReports ? this.reportsOf(id, () => true) : of([]))),
    );
  }

  /** The manager's reports. They lack the person only when the gateway leaves them out of the chart. */
  getPeersFromStore(id: EmployeeId): Observable<PeopleByIndex> {
    const answered$ = this.actions.pipe(
      ofType(EmployeeApiLoadDirectReportSuccess),
      filter(({ payload }) => payload.focusEeid === extractIds(id).eeid),
      map(() => true),
      startWith(false),
    );
    return this.getManagerFromStore(id).pipe(
      switchMap(manager =>
        manager
          ? answered$.pipe(
              switchMap(isAnswered => this.reportsOf(manager.id, list => isAnswered || employeesContains(list, id))),
            )
          : this.getEmployeeFromStore(id).pipe(map(person => [person])),
      ),
      take(1),
    );
  }

  loadReportsPage(
    id: EmployeeId,
    page: number,
    holdsPage: (list: PeopleByIndex) => boolean,
  ): Observable<PeopleByIndex> {
    return defer(() => {
      this.employees.loadDirectReport({ id, page, filterOrgChartExclusions: true });
      return this.reportsOf(id, holdsPage);
    });
  }

  private reportsOf(id: EmployeeId, isEnough: (list: PeopleByIndex) => boolean): Observable<PeopleByIndex> {
    const selectReports = createSelector(
      selectDirectReportsById(id),
      selectDirectReportsErrorById(id),
      (list, error) => ({ list, error }),
    );
    return this.store.select(selectReports).pipe(
      mergeMap(({ list, error }) => {
        if (list && isEnough(list) && (list.length || !error)) return [list];
        if (error) throw error;
        return [];
      }),
      take(1),
    );
  }
}
