/** What the app and the unified authorisation service agree on. Plain data, shared with the server that answers it. */

/** POST {`authz`: resource ids} returns {`authz`: `PermissionEntry` list}. */
export const PERMISSIONS_PATH = '/services/unified/v1/authz/permissions';
/** GET returns a list of `QualifiedRole`. */
export const QUALIFIED_ROLES_PATH = '/services/unified/v1/authz/rerids/:rerId/employees/:eeid/companies/:coid/roles';

/** The resource "News & Information". */
export const NEWS_RER_ID = 4559;

export enum WebPermissionType {
  read = 'read',
  add = 'add',
  edit = 'edit',
  delete = 'delete',
}

type Permissions = Partial<Record<WebPermissionType, boolean>>;

export interface PermissionEntry {
  rerId: number;
  permissions: Permissions;
}

/** A role of the user that covers an employee. */
export interface QualifiedRole {
  name: string;
  permissions: Permissions;
}
