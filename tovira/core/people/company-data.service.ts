import { Injectable, inject } from '@angular/core';
import { Store, createSelector } from '@ngrx/store';
import type { Observable } from 'rxjs';
import { employeeDataFeature } from './employee-data.slice';
import * as Select from './employee-data.selectors';
import type { EmployeeId } from './employee-id';
import type { CompanyRecord } from './employee-records';

const { selectCompanies } = employeeDataFeature;

/** The signed-in employee's companies, which load together with the employee. */
@Injectable({ providedIn: 'root' })
export class CompanyDataService {
  private readonly store = inject(Store);

  /** The country of the user's home company. @public */
  getHomeCompanyCountryCode(): Observable<string | null> {
    return this.store.select(createSelector(Select.selectHomeCompany, company => company?.country ?? null));
  }

  getMyselfMulticompanyStatus(): Observable<boolean> {
    return this.store.select(Select.selectMulticompanyStatus);
  }

  /** The country of the company that is in the employee's profile. @public */
  getEmployeeCountryIdFromProfile(id: EmployeeId): Observable<string | null> {
    return this.store.select(
      createSelector(Select.selectProfileById(id), profile => profile?.companyCountryCode ?? null),
    );
  }

  /** Why companies couldn't be loaded. `key` is a `coid`, or `ALL_COMPANIES`. @public */
  getError(key: string): Observable<unknown> {
    return this.store.select(createSelector(selectCompanies, ({ errors }) => errors[key] ?? null));
  }

  /** The user's company with this id. */
  getUserCompany(coid: string): Observable<CompanyRecord | null> {
    return this.store.select(Select.selectCompanyByCoid(coid));
  }

  getMyHomeCompany(): Observable<CompanyRecord | null> {
    return this.store.select(Select.selectHomeCompany);
  }

  getAllCompanies(): Observable<CompanyRecord[]> {
    return this.store.select(Select.selectAllCompanies);
  }

  /** Whether the user's companies are loading. @public */
  getCompaniesLoading(): Observable<boolean> {
    return this.store.select(createSelector(selectCompanies, ({ loading }) => loading));
  }
}
