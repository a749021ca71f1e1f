/*
 * Loads what the store lacks about an employee who comes into focus. First come the load actions
 * for the employee, the manager and the direct reports; then loadPeers waits for the manager and
 * asks for that manager's reports.
 */
import { Injectable, inject } from '@angular/core';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import {
  EmployeeApiLoadDirectReport,
  EmployeeApiLoadEmployee,
  EmployeeApiLoadManager,
  employeeDataFeature,
  extractIds,
  isSamePersonById,
  type EmployeeId,
} from '@tovira/core/people';
import { EMPTY, catchError, concat, defer, filter, map, mergeMap, switchMap } from 'rxjs';
import { OrgChartDataService, OrgChartEmployeeFocused } from './org-chart-data';

@Injectable()
export class OrgChartEffects {
  private readonly actions = inject(Actions);
  private readonly data = inject(OrgChartDataService);
  private readonly known = inject(Store).selectSignal(employeeDataFeature.selectEmployeeDataState);

  readonly loadFocusedEmployee$ = createEffect(() =>
    this.actions.pipe(
      ofType(OrgChartEmployeeFocused),
      mergeMap(({ payload: { id } }) => {
        const { employees, managers, directReports } = this.known();
        const request = { id, page: 1, filterOrgChartExclusions: true };
        // An earlier failure to load the manager is tried again. Reports are asked for unless
        // their count is known to be 0 or some are there; an employee who isn't loaded has no
        // count yet.
        const loads = [
          !employees[id] && EmployeeApiLoadEmployee({ id }),
          (!managers[id] || !!managers[id].error) && EmployeeApiLoadManager(request),
          employees[id]?.directReports !== 0 && !directReports[id]?.ids.length && EmployeeApiLoadDirectReport(request),
        ];
        // The actions go out in order before loadPeers starts, so the manager has been asked for
        // by then.
        return concat(
          loads.filter(load => load !== false),
          this.loadPeers(id),
        );
      }),
    ),
  );

  /**
   * Gives no action if there is no manager or the person is already among the loaded peers. An
   * error ends only this inner stream, and the effect goes on listening.
   */
  private loadPeers(id: EmployeeId) {
    // An earlier failure stays in the store until the new load action has been reduced.
    return defer(() => Promise.resolve()).pipe(
      switchMap(() => this.data.getManagerFromStore(id)),
      filter(Boolean),
      filter(manager => !this.known().directReports[manager.id]?.ids.some(peer => isSamePersonById(peer, id))),
      map(manager =>
        EmployeeApiLoadDirectReport({
          id: manager.id,
          page: 1,
          focusEeid: extractIds(id).eeid,
          filterOrgChartExclusions: true,
        }),
      ),
      // The chart reads the failure from the store.
      catchError(() => EMPTY),
    );
  }
}
