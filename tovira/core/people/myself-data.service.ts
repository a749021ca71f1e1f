import { Injectable, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { defer, filter, map, of, type Observable } from 'rxjs';
import * as Select from './employee-data.selectors';
import { MYSELF, isSamePersonById, type EmployeeId } from './employee-id';
import type { EmployeeProfile, EmployeeRecord } from './employee-records';
import { EmployeeApiLoadEmployee, LoadMyself, PostLoginLoadMyself } from './people.actions';

/** The signed-in employee. Every stream is empty or null until they are loaded. */
@Injectable({ providedIn: 'root' })
export class MyselfDataService {
  private readonly store = inject(Store);

  /** The signed-in employee's complete id, "eeid|coid". */
  getMyDefaultId(): Observable<EmployeeId> {
    return this.store.select(Select.selectMyDefaultId);
  }

  /** The same as `getMyDefaultId`. */
  getMyId(): Observable<EmployeeId> {
    return this.getMyDefaultId();
  }

  getMyEeid(): Observable<string | null> {
    return this.store.select(Select.selectMyEeid);
  }

  getMyselfDefaultCompanyId(): Observable<string | null> {
    return this.store.select(Select.selectMyCoid);
  }

  getMulticompanyStatus(): Observable<boolean> {
    return this.store.select(Select.selectMulticompanyStatus);
  }

  getMyself(): Observable<EmployeeRecord | null> {
    return this.store.select(Select.selectEmployeeById(MYSELF));
  }

  getMyProfile(): Observable<EmployeeProfile | null> {
    return this.store.select(Select.selectProfileById(MYSELF));
  }

  /** With a complete id, emits once the signed-in employee is known. */
  isMyself(id: EmployeeId): Observable<boolean> {
    if (id === MYSELF) return of(true);
    return this.getMyDefaultId().pipe(
      filter(Boolean),
      map(myId => isSamePersonById(id, myId)),
    );
  }

  /** Any employee, for headers and forms that show their name. Loads the record if it isn't in the store. */
  getById(id: EmployeeId): Observable<EmployeeRecord | null> {
    return defer(() => {
      const employee = this.store.selectSignal(Select.selectEmployeeById(id));
      if (id !== MYSELF && !employee()) this.store.dispatch(EmployeeApiLoadEmployee({ id }));
      return this.store.select(Select.selectEmployeeById(id));
    });
  }

  load(): void {
    this.store.dispatch(LoadMyself());
  }

  /** Loads the user's own record after a sign-in. @public */
  postLoginLoadMyself(): void {
    this.store.dispatch(PostLoginLoadMyself());
  }
}
