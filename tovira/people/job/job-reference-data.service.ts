/*
 * Gathers the lists for the job and salary form from the store. Each list pairs a selector with a
 * load action: the action is dispatched only if the store holds no value yet, and the answer is
 * then awaited in the store, where the reducers put it. The lists are requested side by side and
 * handed over together, so the slowest one decides when the form gets its data.
 */
import { Injectable, inject } from '@angular/core';
import { Store, type Action, type Selector } from '@ngrx/store';
import { selectCountryOf, type Code, type EmployeeProfile } from '@tovira/core/people';
import { defer, filter, forkJoin, map, take, type Observable } from 'rxjs';
import { GenericCodeType, type JobGroup, type JobRecord, type OrgLevel, type PayGroup, type PayScale } from './job-api';
import * as Reference from './job-reference.slice';

/** The lists that the job and salary form offers. */
export interface JobReferenceData {
  reasons: Code[];
  jobGroups: JobGroup[];
  jobs: JobRecord[];
  orgLevels: OrgLevel[];
  payGroups: PayGroup[];
  payScales: PayScale[];
  hourlySalariedList: Code[];
  fullPartTimeList: Code[];
  employeeTypes: Code[];
}

@Injectable({ providedIn: 'root' })
export class JobReferenceDataService {
  private readonly store = inject<Store<object>>(Store);

  /** Emits all lists of the employee's company once, loading the missing ones. Fails as soon as one of them fails. */
  getReferenceData$(profile: EmployeeProfile): Observable<JobReferenceData> {
    const coid = profile.companyId;
    // Read once, at the time of the call; a later change of the country in the store isn't
    // followed.
    const countryCode = this.store.selectSignal(selectCountryOf(profile))();
    const codes = (codeType: GenericCodeType) =>
      this.list(Reference.selectGenericCodes({ codeType }), Reference.LoadGenericCodes(codeType));
    return forkJoin({
      reasons: this.list(Reference.getJobReasonsState, Reference.LoadJobReasons()),
      jobGroups: this.list(
        Reference.selectJobGroupsByCountryCode({ countryCode }),
        Reference.LoadJobGroups(countryCode),
      ),
      jobs: this.list(Reference.selectJobsByCountryCode({ countryCode }), Reference.LoadJobsByCountry(countryCode)),
      orgLevels: this.list(Reference.selectOrgLevels, Reference.LoadOrgLevels()),
      payGroups: this.list(Reference.selectPayGroupsByCoid({ coid }), Reference.LoadPayGroups(coid)),
      payScales: this.list(Reference.selectPayScales, Reference.LoadPayScales()),
      hourlySalariedList: codes(GenericCodeType.SalaryOrHourly),
      fullPartTimeList: codes(GenericCodeType.FullOrPartTime),
      employeeTypes: codes(GenericCodeType.EmployeeType),
    });
  }

  /**
   * defer puts the check off until someone subscribes, so a list that was loaded in the meantime
   * isn't requested again. take(1) is needed because a store selection doesn't complete by itself,
   * and forkJoin emits only after its sources have completed.
   */
  private list<Item>(selector: Selector<object, Reference.List<Item> | null>, load: Action): Observable<Item[]> {
    return defer(() => {
      if (!this.store.selectSignal(selector)()?.value) this.store.dispatch(load);
      return this.store.select(selector);
    }).pipe(
      filter(list => !!(list?.value ?? list?.error)),
      take(1),
      map(list => {
        // An empty array is truthy, so a loaded list without items is a valid result and isn't
        // loaded again.
        if (list?.value) return list.value;
        throw list?.error;
      }),
    );
  }
}
