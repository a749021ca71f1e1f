/*
 * Defines the actions and the state behind the permissions facade. The two load actions have no
 * reducer case, so the state changes when an answer arrives as PermissionsLoaded or
 * UserQualifiedRolesLoaded. The failure actions have none either, so a failed reload leaves the
 * previous data in place.
 */
import { withPayload } from '@frame/contracts';
import { createAction, createFeature, createReducer, on, props } from '@ngrx/store';
import { makeUniqueId } from '@tovira/core/people/employee-id';
import type { PermissionEntry, QualifiedRole } from './permissions-api';

export const LoadPermissions = createAction(
  '[Web Permissions] Load Permissions',
  props<{ rerIds: readonly number[] }>(),
);
export const PermissionsLoaded = createAction(
  '[Web Permissions API] Permissions Loaded',
  props<{ featurePermissions: PermissionEntry[] }>(),
);
export const PermissionsFailed = createAction('[Web Permissions API] Permissions Failed', withPayload<unknown>());
export const LoadUserQualifiedRolesForEmployee = createAction(
  '[Web Permissions] Load User Qualified Roles For Employee',
  props<{ eeid: string; coid: string; rerId: number }>(),
);
export const UserQualifiedRolesLoaded = createAction(
  '[Web Permissions API] User Qualified Roles Loaded',
  props<{ eeid: string; coid: string; roles: QualifiedRole[] }>(),
);
export const UserQualifiedRolesFailed = createAction(
  '[Web Permissions API] User Qualified Roles Failed',
  withPayload<unknown>(),
);

interface WebPermissionsState {
  /**
   * Empty before the first load as well as when the answer lists nothing.
   */
  permissions: PermissionEntry[];
  /** By employee id. */
  roles: Record<string, QualifiedRole[] | undefined>;
}

/**
 * Roles are stored under makeUniqueId(eeid, coid), the same key that the facade's selector builds.
 * Loading one employee's roles leaves those of the others untouched.
 */
export const webPermissionsFeature = createFeature({
  name: 'webPermissions',
  reducer: createReducer<WebPermissionsState>(
    { permissions: [], roles: {} },
    on(PermissionsLoaded, (state, { featurePermissions }) => ({ ...state, permissions: featurePermissions })),
    on(UserQualifiedRolesLoaded, (state, { eeid, coid, roles }) => ({
      ...state,
      roles: { ...state.roles, [makeUniqueId(eeid, coid)]: roles },
    })),
  ),
});
