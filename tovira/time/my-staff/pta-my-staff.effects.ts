/*
 * Turns the actions of the staff page into requests, and the answers into success or fail actions
 * that the slice stores. Opening the page loads the summary; the page itself then asks for the
 * list of a tab. Employees that arrive are also passed on to the shared employees slice. Last
 * clocks and schedules load for one employee at a time, apart from the list.
 */
import { Injectable, inject } from '@angular/core';
import { FeatureFlagsService } from '@frame/feature-flags';
import { navigatedToPage } from '@frame/navigation';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { injectPageSize } from '@tovira/core/page-size';
import { defer, filter, finalize, map, mergeMap, switchMap, withLatestFrom } from 'rxjs';
import { AddPtaEmployees } from '../pta/employees/pta-employees.slice';
import { LoadPtaUserContext } from '../pta/user-context/pta-user-context.slice';
import type { PtaStaffStatus } from './pta-my-staff-api';
import { PtaMyStaffApi } from './pta-my-staff-api.service';
import * as Staff from './pta-my-staff.slice';

@Injectable()
export class PtaMyStaffEffects {
  /**
   * `createEffect` runs its factory at once, so the injected fields have to stand above the
   * effects that use them.
   */
  private readonly actions = inject(Actions);
  private readonly api = inject(PtaMyStaffApi);
  private readonly flags = inject(FeatureFlagsService);
  private readonly settle = injectSettle();
  /**
   * With `mergeMap`, the requests for several employees run side by side instead of cancelling
   * each other.
   */
  private readonly loadEachOn = injectLoadOn(run => mergeMap(run));
  private readonly loadOn = injectLoadOn();
  private readonly pageSize = injectPageSize();
  private readonly list = inject(Store).selectSignal(Staff.selectMyStaffList);
  private runningStatus?: PtaStaffStatus;

  readonly navigatedToMyStaff$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('PtaMyStaffPage'),
      withLatestFrom(this.flags.isOn('PTA_TEAM_STAFF_VIEW')),
      mergeMap(([, isOn]) => (isOn ? [Staff.LoadAttendanceSummary(), LoadPtaUserContext()] : [])),
    ),
  );

  readonly loadAttendanceSummary$ = this.loadOn(
    Staff.LoadAttendanceSummary,
    () => this.api.getAttendanceSummary(),
    attendanceSummaryDto => Staff.LoadAttendanceSummarySuccess({ attendanceSummaryDto }),
    err => Staff.LoadAttendanceSummaryFail({ err }),
  );

  /** Further pages load one after the other. The first page of a tab cancels what is still loading. */
  readonly ptaMyStaffEmployees$ = createEffect(() =>
    this.actions.pipe(
      ofType(Staff.LoadMyStaffEmployees),
      filter(({ payload }) => payload.index === 0 || payload.status !== this.runningStatus),
      switchMap(({ payload }) =>
        this.settle(
          defer(() => {
            // Set on subscription, and cleared by `finalize` on success, failure or cancellation.
            // While page 1 of AtWork loads, the filter drops another request for page 1, but page
            // 0 passes and cancels it. `switchMap` ends the old request before it starts the new
            // one, so the old `finalize` can't clear the new status.
            this.runningStatus = payload.status;
            return this.api.getEmployees(payload.status, payload.index, payload.max);
          }).pipe(finalize(() => (this.runningStatus = undefined))),
          employees => Staff.LoadMyStaffEmployeesSuccess({ ...payload, employees }),
          error => Staff.LoadMyStaffEmployeesFail({ error }),
        ),
      ),
    ),
  );

  readonly addEmployees$ = createEffect(() =>
    this.actions.pipe(
      ofType(Staff.LoadMyStaffEmployeesSuccess),
      map(({ payload }) => AddPtaEmployees({ employees: payload.employees.entities })),
    ),
  );

  /**
   * Reducers run before effects, so this reads the current list. Without a status or a next page
   * there is nothing to ask for, and no action follows.
   */
  readonly loadMoreEmployees$ = createEffect(() =>
    this.actions.pipe(
      ofType(Staff.LoadMoreMyStaffEmployees),
      map(() => this.list()),
      mergeMap(({ status, next }) =>
        status && next ? [Staff.LoadMyStaffEmployees({ status, index: next, max: this.pageSize })] : [],
      ),
    ),
  );

  readonly loadEmpLastClock$ = this.loadEachOn(
    Staff.LoadMyStaffLastClock,
    ({ payload: { empName } }) => this.api.getEmployeeLastClock(empName),
    (lastClockDto, { payload: { empName } }) => Staff.LoadMyStaffLastClockSuccess({ lastClockDto, empName }),
    (error, { payload: { empName } }) => Staff.LoadMyStaffEmployeeDetailFail({ error, empName, detail: 'lastClocks' }),
  );

  /**
   * Last clocks share this fail action; `detail` tells the reducers which of the two has failed.
   */
  readonly loadEmpImmediateSchedules$ = this.loadEachOn(
    Staff.LoadMyStaffSchedule,
    ({ payload: { empName } }) => this.api.getImmediateSchedules(empName),
    (schedule, { payload: { empName } }) => Staff.LoadMyStaffScheduleSuccess({ schedule, empName }),
    (error, { payload: { empName } }) => Staff.LoadMyStaffEmployeeDetailFail({ error, empName, detail: 'schedules' }),
  );
}
