import { Injectable, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AuthActions, LoggerService } from '@frame/contracts';
import { FeatureFlagsService } from '@frame/feature-flags';
import { navigatedToPage } from '@frame/navigation';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { EmployeeDataService } from '@tovira/core/people';
import { catchError, combineLatest, filter, map, mergeMap, of, switchMap, takeUntil } from 'rxjs';
import { LoadPtmPendingRequestCount } from '../../time-off/ptm-team/ptm-team-time-off.slice';
import { PtmSettingsService } from './ptm-settings.service';
import * as Settings from './ptm-settings.slice';

/** Loads who the user is in the time-management product. */
@Injectable()
export class PtmSettingsEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly flags = inject(FeatureFlagsService);
  private readonly employees = inject(EmployeeDataService);
  private readonly ptmSettings = inject(PtmSettingsService);
  private readonly logger = inject(LoggerService);
  private readonly leadsTeam = toSignal(this.flags.isOn('PTM_TEAM_VIEW'));
  private readonly hasManagerAccess = this.store.selectSignal(Settings.selectHasManagerAccess);
  private readonly logout$ = this.actions.pipe(ofType(AuthActions.Logout));

  readonly onLogout = createEffect(() => this.logout$.pipe(map(() => Settings.ClearPtmSettings())));

  readonly loadMyEmpId$ = createEffect(() =>
    this.actions.pipe(
      ofType(Settings.LoadMyEmpId),
      switchMap(({ payload }) =>
        this.ptmSettings.getEmpIdByEeid(payload.employeeId).pipe(
          map(empId => Settings.LoadMyEmpIdSuccess({ empId })),
          catchError((error: unknown) => {
            this.logger.error('[ptm-settings.effects:loadMyEmpId$]: Unable to load EmpId', { error });
            return of(Settings.LoadMyEmpIdFail({ error }));
          }),
          takeUntil(this.logout$),
        ),
      ),
    ),
  );

  /**
   * Below `loadMyEmpId$`, which must listen already: this one may dispatch as soon as it is subscribed. These effects
   * also run for users of the other time products, who have no number in this one.
   */
  readonly employeeIdReady$ = createEffect(() =>
    combineLatest([this.employees.getMyDefaultEmployeeId(), this.flags.hasAnyContaining('PTM_')]).pipe(
      filter(([employeeId, usesProduct]) => !!employeeId && usesProduct),
      map(([employeeId]) => Settings.LoadMyEmpId({ employeeId })),
    ),
  );

  readonly loadManagerOnTeamPage$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('TeamPage'),
      filter(() => !!this.leadsTeam() && !this.hasManagerAccess()),
      mergeMap(() => [Settings.LoadManagerAccessSettings(), LoadPtmPendingRequestCount()]),
    ),
  );

  readonly loadManagerAccessSettings$ = createEffect(() =>
    this.actions.pipe(
      ofType(Settings.LoadManagerAccessSettings),
      switchMap(() =>
        this.ptmSettings.getManagerAccessSettings().pipe(
          map(settings => Settings.LoadManagerAccessSettingsSuccess({ settings })),
          catchError((error: unknown) => {
            this.logger.error(
              '[ptm-settings.effects:loadManagerAccessSettings$]: Unable to load Manager Access Settings',
              { error },
            );
            return of(Settings.LoadManagerAccessSettingsFail({ error }));
          }),
          takeUntil(this.logout$),
        ),
      ),
    ),
  );

  readonly loadingGroupLinkageSettings$ = createEffect(() =>
    this.actions.pipe(
      ofType(Settings.LoadGroupLinkageSettings),
      switchMap(() =>
        this.ptmSettings.getGroupLinkageSettings().pipe(
          map(settings => Settings.LoadGroupLinkageSettingsSuccess(settings)),
          catchError((error: unknown) => of(Settings.LoadGroupLinkageSettingsFail({ error }))),
          takeUntil(this.logout$),
        ),
      ),
    ),
  );
}
