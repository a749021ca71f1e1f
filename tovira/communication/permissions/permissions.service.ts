/*
 * Sends the two authorisation requests through the gateway client and logs a failure, which still
 * reaches the caller.
 */
import { Injectable, inject } from '@angular/core';
import { LoggerService } from '@frame/contracts';
import { GatewayClient } from '@frame/http';
import { tap, type Observable } from 'rxjs';
import { PERMISSIONS_PATH, QUALIFIED_ROLES_PATH, type PermissionEntry, type QualifiedRole } from './permissions-api';

@Injectable({ providedIn: 'root' })
export class PermissionsService {
  private readonly gateway = inject(GatewayClient);
  private readonly logger = inject(LoggerService);

  /**
   * The list may be missing or null in the answer, so callers need a default.
   */
  getPermissions(rerIds: readonly number[]): Observable<{ authz?: PermissionEntry[] | null }> {
    return this.gateway
      .post<{ authz?: PermissionEntry[] | null }>(PERMISSIONS_PATH, { authz: [...rerIds] }, { retry: true })
      .pipe(tap({ error: () => this.logger.error('Unable to retrieve permissions') }));
  }

  /**
   * The three ids fill the placeholders of the same names in the path, so the parameter keys must
   * match it.
   */
  getUserQualifiedRolesForEmployee(eeid: string, coid: string, rerId: number): Observable<QualifiedRole[]> {
    return this.gateway
      .getList<QualifiedRole>(QUALIFIED_ROLES_PATH, { params: { rerId, eeid, coid } })
      .pipe(tap({ error: () => this.logger.error('Unable to retrieve user qualified roles for employee') }));
  }
}
