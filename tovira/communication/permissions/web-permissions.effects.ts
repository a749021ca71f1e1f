/*
 * Loads permissions and roles into the store. Signing in or regaining the network dispatches
 * LoadPermissions with the ids from the flag mapping, and a second effect answers that action
 * through the service. Roles are loaded only when their own action asks for them.
 */
import { Injectable, inject } from '@angular/core';
import { isLoggedIn$ } from '@frame/contracts';
import { injectLoadOn } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { AppSetOffline } from '@tovira/core/state/app.actions';
import { EMPTY, distinctUntilChanged, filter, map, startWith, switchMap } from 'rxjs';
import { rerIdMapping$ } from './permission-flags';
import { PermissionsService } from './permissions.service';
import * as Web from './web-permissions.slice';

@Injectable()
export class WebPermissionsEffects {
  private readonly actions$ = inject(Actions);
  private readonly permissionsService = inject(PermissionsService);
  private readonly isLoggedIn$ = inject(isLoggedIn$);
  private readonly rerIdMapping$ = inject(rerIdMapping$);
  private readonly loadOn = injectLoadOn();

  /** Loads the permissions that flags depend on after each sign-in, and when the network is back. */
  readonly loadMappedPermissions$ = createEffect(() => {
    // Starting with true loads right after sign-in without waiting for a network event. If that
    // attempt fails offline, the next isOffline: false brings another.
    const online$ = this.actions$.pipe(
      ofType(AppSetOffline),
      map(({ payload }) => !payload.isOffline),
      startWith(true),
      filter(Boolean),
    );
    // A repeated true would restart online$ and load again. Signing out switches to EMPTY, so a
    // returning network then loads nothing.
    return this.isLoggedIn$.pipe(
      distinctUntilChanged(),
      switchMap(isLoggedIn => (isLoggedIn ? online$ : EMPTY)),
      switchMap(() => this.rerIdMapping$),
      map(mapping => Web.LoadPermissions({ rerIds: [...mapping.keys()].map(({ rerId }) => rerId) })),
    );
  });

  readonly loadWebPermissions$ = this.loadOn(
    Web.LoadPermissions,
    ({ rerIds }) => this.permissionsService.getPermissions(rerIds),
    ({ authz }) => Web.PermissionsLoaded({ featurePermissions: authz ?? [] }),
    Web.PermissionsFailed,
  );

  /**
   * The roles in the answer do not say whose they are, so the ids are taken from the request.
   */
  readonly loadUserQualifiedRolesForEmployee$ = this.loadOn(
    Web.LoadUserQualifiedRolesForEmployee,
    ({ eeid, coid, rerId }) => this.permissionsService.getUserQualifiedRolesForEmployee(eeid, coid, rerId),
    (roles, { eeid, coid }) => Web.UserQualifiedRolesLoaded({ eeid, coid, roles }),
    Web.UserQualifiedRolesFailed,
  );
}
