import { Injectable, inject } from '@angular/core';
import { isLoggedIn$ } from '@frame/contracts';
import { injectSettle } from '@frame/state/settle';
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
  private readonly settle = injectSettle();

  /** Loads the permissions that flags depend on after each sign-in, and when the network is back. */
  readonly loadMappedPermissions$ = createEffect(() => {
    const online$ = this.actions$.pipe(
      ofType(AppSetOffline),
      map(({ payload }) => !payload.isOffline),
      startWith(true),
      distinctUntilChanged(),
      filter(Boolean),
    );
    return this.isLoggedIn$.pipe(
      distinctUntilChanged(),
      switchMap(isLoggedIn => (isLoggedIn ? online$ : EMPTY)),
      switchMap(() => this.rerIdMapping$),
      map(mapping => Web.LoadPermissions({ rerIds: [...mapping.keys()].map(({ rerId }) => rerId) })),
    );
  });

  readonly loadWebPermissions$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Web.LoadPermissions),
      switchMap(({ rerIds }) =>
        this.settle(
          this.permissionsService.getPermissions(rerIds),
          ({ authz }) => Web.PermissionsLoaded({ featurePermissions: authz ?? [] }),
          Web.PermissionsFailed,
        ),
      ),
    ),
  );

  readonly loadUserQualifiedRolesForEmployee$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Web.LoadUserQualifiedRolesForEmployee),
      switchMap(({ eeid, coid, rerId }) =>
        this.settle(
          this.permissionsService.getUserQualifiedRolesForEmployee(eeid, coid, rerId),
          roles => Web.UserQualifiedRolesLoaded({ eeid, coid, roles }),
          Web.UserQualifiedRolesFailed,
        ),
      ),
    ),
  );
}
