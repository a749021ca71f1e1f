import { Injectable, inject } from '@angular/core';
import { FeatureFlagsService, type FeatureFlagId } from '@frame/feature-flags';
import { MyselfDataService, type EmployeeId } from '@tovira/core/people';
import { combineLatest, defer, distinctUntilChanged, map, of, switchMap, withLatestFrom, type Observable } from 'rxjs';

/** With any of these, managers may open an employee’s employment page, and see its section "Payroll". */
export const JOB_FLAGS: readonly FeatureFlagId[] = [
  'CORE_TEAM_EMPLOYEE_JOB_AND_ORG_VIEW',
  'CORE_TEAM_EMPLOYEE_JOB_AND_SALARY_EDIT',
  'CORE_TEAM_SALARY_VIEW',
];

/** With any of these, users see personal information: their own, or that of somebody in their team. */
export const PERSONAL_INFO_FLAGS = {
  own: [
    'CORE_MYSELF_PROFILE_VIEW',
    'CORE_MYSELF_PROFILE_CHILD_VIEW',
    'CORE_MYSELF_PROFILE_EDIT',
    'CORE_MYSELF_PROFILE_CHILD_EDIT',
  ],
  team: ['CORE_TEAM_VIEW'],
} as const satisfies Record<string, readonly FeatureFlagId[]>;

/** What the user may do with one employee's records. Ids are complete ones. */
@Injectable({ providedIn: 'root' })
export class EmployeeRightsService {
  private readonly flags = inject(FeatureFlagsService);
  private readonly myself = inject(MyselfDataService);

  /** Whether any of the flags is on for the employee. Asks the gateway for those that are not known. */
  hasAnyFor(id: EmployeeId, flags: readonly FeatureFlagId[]): Observable<boolean> {
    if (!flags.length) return of(false);
    return defer(() => {
      this.flags.loadEmployeeFeatureFlags(id, flags);
      return combineLatest(flags.map(flag => this.flags.isOnForEmployee(flag, id)));
    }).pipe(
      map(values => values.includes(true)),
      distinctUntilChanged(),
    );
  }

  /**
   * Like `may`, but waits until the flag has been loaded. Use it before turning a user away. If the flag can't be
   * loaded, the user may see the record: the request for the record itself then says what is wrong.
   */
  mayView(
    id: EmployeeId,
    { own, team }: { own: readonly FeatureFlagId[] | boolean; team: FeatureFlagId },
  ): Observable<boolean> {
    return this.myself.isMyself(id).pipe(
      distinctUntilChanged(),
      switchMap(isMyself => {
        if (isMyself) return typeof own === 'boolean' ? of(own) : this.flags.hasAny(own);
        this.flags.loadEmployeeFeatureFlags(id, [team]);
        return this.flags.isOnForEmployee(team, id).pipe(
          withLatestFrom(this.flags.getIsQualifiedFeatureFlagByEmployeeIdLoaded(team, id)),
          map(([isOn, isKnown]) => isOn || !isKnown),
        );
      }),
      distinctUntilChanged(),
    );
  }

  /** @param own for the user's own record: flags of which one is enough, or simply true or false */
  may(
    id: EmployeeId,
    { own, team }: { own: readonly FeatureFlagId[] | boolean; team: readonly FeatureFlagId[] },
  ): Observable<boolean> {
    return this.myself.isMyself(id).pipe(
      distinctUntilChanged(),
      switchMap(isMyself => {
        if (!isMyself) return this.hasAnyFor(id, team);
        return typeof own === 'boolean' ? of(own) : this.flags.hasAny(own);
      }),
    );
  }
}
