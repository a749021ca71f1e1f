/*
 * Gives the employment pages one place to read and request an employee's job, salary and load
 * state. Reads are store selections that go on emitting as the state changes, and `load` merely
 * dispatches an action, so its result arrives through those streams and not as a return value.
 */
import { Injectable, inject } from '@angular/core';
import type { Loadable } from '@frame/state/loadable';
import { Store } from '@ngrx/store';
import {
  MyselfDataService,
  type EmployeeId,
  type EmploymentInfo,
  type JobInfo,
  type SalaryInfo,
} from '@tovira/core/people';
import type { Observable } from 'rxjs';
import { employmentRecords, getJobInfoByEmployeeId, getSalaryInfoByEmployeeId } from '../people.slice';

/** An employee's job and pay, by complete id. They load when the employment page opens. */
@Injectable({ providedIn: 'root' })
export class EmployeeInfoService {
  private readonly store = inject(Store);
  private readonly myself = inject(MyselfDataService);

  /**
   * Null stands for no job information under this id. It doesn't tell why; `getLoad$` has the
   * state of the request.
   */
  getJobInfo$(employeeId: EmployeeId): Observable<JobInfo | null> {
    return this.store.select(getJobInfoByEmployeeId({ employeeId }));
  }

  getSalaryInfo$(employeeId: EmployeeId): Observable<SalaryInfo | null> {
    return this.store.select(getSalaryInfoByEmployeeId({ employeeId }));
  }

  getLoad$(employeeId: EmployeeId): Observable<Loadable<EmploymentInfo | undefined> | undefined> {
    return this.store.select(employmentRecords.select(employeeId));
  }

  isMyself$(id: EmployeeId): Observable<boolean> {
    return this.myself.isMyself(id);
  }

  /**
   * Dispatching again for the same id requests a refresh, and effects that listen for this action
   * run again too.
   */
  load(id: EmployeeId): void {
    this.store.dispatch(employmentRecords.load({ eeid: id }));
  }
}
