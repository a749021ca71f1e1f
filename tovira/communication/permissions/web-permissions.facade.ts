import { Injectable, inject } from '@angular/core';
import { Store, createSelector } from '@ngrx/store';
import { makeUniqueId } from '@tovira/core/people/employee-id';
import type { Observable } from 'rxjs';
import type { PermissionEntry, QualifiedRole, WebPermissionType } from './permissions-api';
import { LoadPermissions, LoadUserQualifiedRolesForEmployee, webPermissionsFeature } from './web-permissions.slice';

/**
 * What the unified authorisation service allows the signed-in user. Screens read `getPermissions$`. The other methods
 * are for screens that depend on the user's roles for a single employee.
 */
export abstract class WebPermissionsFacade {
  /** Replaces the whole list of permissions. */
  abstract loadPermissions(rerIds: readonly number[]): void;
  abstract getPermissions$(): Observable<PermissionEntry[] | undefined>;
  abstract loadUserQualifiedRolesForEmployee(eeid: string, coid: string, rerId: number): void;
  abstract getUserQualifiedRolesForEmployee$(eeid: string, coid: string): Observable<QualifiedRole[] | undefined>;
  /** Whether a role of the user that covers this employee carries the permission. */
  abstract getEmployeeQualifiedForUserRole$(
    eeid: string,
    coid: string,
    permission: WebPermissionType,
  ): Observable<boolean>;
}

const selectRoles = (eeid: string, coid: string) =>
  createSelector(webPermissionsFeature.selectRoles, roles => roles[makeUniqueId(eeid, coid)]);

@Injectable()
export class StoreWebPermissionsFacade implements WebPermissionsFacade {
  private readonly store = inject(Store);

  loadPermissions(rerIds: readonly number[]): void {
    this.store.dispatch(LoadPermissions({ rerIds }));
  }

  getPermissions$() {
    return this.store.select(webPermissionsFeature.selectPermissions);
  }

  loadUserQualifiedRolesForEmployee(eeid: string, coid: string, rerId: number): void {
    this.store.dispatch(LoadUserQualifiedRolesForEmployee({ eeid, coid, rerId }));
  }

  getUserQualifiedRolesForEmployee$(eeid: string, coid: string) {
    return this.store.select(selectRoles(eeid, coid));
  }

  getEmployeeQualifiedForUserRole$(eeid: string, coid: string, permission: WebPermissionType) {
    return this.store.select(
      createSelector(selectRoles(eeid, coid), roles => roles?.some(role => role.permissions[permission]) ?? false),
    );
  }
}
