import { Injectable, inject } from '@angular/core';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { combineLatest, filter, map, switchMap, take, type Observable } from 'rxjs';
import * as Select from './employee-data.selectors';
import type { EmployeeId } from './employee-id';
import type { EmployeeProfile, EmployeeRecord } from './employee-records';
import * as People from './people.actions';

/** Any employee, their manager and their direct reports, as far as the people store has loaded them. */
@Injectable({ providedIn: 'root' })
export class EmployeeDataService {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);

  getMyDefaultEmployeeId(): Observable<EmployeeId> {
    return this.store.select(Select.selectMyDefaultId);
  }

  onNavigatedToPersonHub() {
    return this.actions.pipe(ofType(People.NavigatedToPersonHub));
  }

  /** Null until a list or `loadEmployee` has loaded the record. */
  getEmployeeById(id: EmployeeId): Observable<EmployeeRecord | null> {
    return this.store.select(Select.selectEmployeeById(id));
  }

  getProfileById(id: EmployeeId): Observable<EmployeeProfile | null> {
    return this.store.select(Select.selectProfileById(id));
  }

  getEmployeeError(id: EmployeeId): Observable<unknown> {
    return this.store.select(Select.selectEmployeeErrorById(id));
  }

  getManagerById(): Observable<(id: EmployeeId) => EmployeeRecord | null> {
    return this.store.select(Select.selectManagerLookup);
  }

  getManagersLoadedById(): Observable<(id: EmployeeId) => boolean> {
    return this.store.select(Select.selectManagersLoadedLookup);
  }

  /** Emits once, when the manager has loaded: null for the head of the company. Errors if loading fails. */
  getLoadedManager(id: EmployeeId): Observable<EmployeeRecord | null> {
    return this.getManagersLoadedById().pipe(
      filter(isLoaded => isLoaded(id)),
      switchMap(() => combineLatest([this.getManagerById(), this.getManagerError(id)])),
      take(1),
      map(([managerOf, error]) => {
        if (error) throw error;
        return managerOf(id);
      }),
    );
  }

  getManagerError(id: EmployeeId): Observable<unknown> {
    return this.store.select(Select.selectManagerErrorById(id));
  }

  /**
   * The employee's reports by position in the complete list, with gaps for pages that haven't loaded. Null until the
   * first response. @public
   */
  getDirectReportsForEmployee(id: EmployeeId): Observable<(EmployeeRecord | undefined)[] | null> {
    return this.store.select(Select.selectDirectReportsById(id));
  }

  /** Loads the record and the profile, even if they are in the store already. */
  loadEmployee(id: EmployeeId): void {
    this.store.dispatch(People.EmployeeApiLoadEmployee({ id }));
  }

  loadManager(id: EmployeeId, filterOrgChartExclusions = false): void {
    this.store.dispatch(People.EmployeeApiLoadManager({ id, page: 1, filterOrgChartExclusions }));
  }

  loadDirectReport(request: People.DirectReportRequest): void {
    this.store.dispatch(People.EmployeeApiLoadDirectReport(request));
  }
}
