/*
 * Finds out the user's employee number in ptm, whether the user has manager access, and how groups
 * are linked. The employee number is requested as soon as both an employee id and a flag
 * containing PTM_ are there, and again whenever either source emits while both hold. Manager
 * access waits until the team page is opened, and group linkage until its action is dispatched.
 * Each request ends in a Success or Fail action for the settings slice, and a logout clears the
 * settings.
 */
import { Injectable, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AuthActions, LoggerService } from '@frame/contracts';
import { FeatureFlagsService } from '@frame/feature-flags';
import { navigatedToPage } from '@frame/navigation';
import { injectLoadOn } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { EmployeeDataService } from '@tovira/core/people';
import { combineLatest, filter, map, mergeMap } from 'rxjs';
import { LoadPtmPendingRequestCount } from '../../time-off/ptm-team/ptm-team-time-off.slice';
import { PtmSettingsService } from './ptm-settings.service';
import * as Settings from './ptm-settings.slice';

/** Loads who the user is in ptm. */
@Injectable()
export class PtmSettingsEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly flags = inject(FeatureFlagsService);
  private readonly employees = inject(EmployeeDataService);
  private readonly ptmSettings = inject(PtmSettingsService);
  private readonly logger = inject(LoggerService);
  /**
   * Class fields are initialised from top to bottom, so this and the injected services must stay
   * above the effects that use them.
   */
  private readonly loadOn = injectLoadOn();
  /**
   * Undefined until the flag has its first value, which the team page effect treats as not leading
   * a team.
   */
  private readonly leadsTeam = toSignal(this.flags.isOn('PTM_TEAM_VIEW'));
  private readonly hasManagerAccess = this.store.selectSignal(Settings.selectHasManagerAccess);

  readonly onLogout = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.Logout),
      map(() => Settings.ClearPtmSettings()),
    ),
  );

  /**
   * Translates the employee id known to the rest of the app into the `empId` that ptm's own
   * requests use.
   */
  readonly loadMyEmpId$ = this.loadOn(
    Settings.LoadMyEmpId,
    ({ payload }) => this.ptmSettings.getEmpIdByEeid(payload.employeeId),
    empId => Settings.LoadMyEmpIdSuccess({ empId }),
    error => {
      this.logger.error('[ptm-settings.effects:loadMyEmpId$]: Unable to load EmpId', { error });
      return Settings.LoadMyEmpIdFail({ error });
    },
  );

  /**
   * Must stay below `loadMyEmpId$`, which has to be subscribed first: this effect may dispatch at once. These effects
   * also run for users of the other time products, who have no employee number in this one.
   */
  readonly employeeIdReady$ = createEffect(() =>
    combineLatest([this.employees.getMyDefaultEmployeeId(), this.flags.hasAnyContaining('PTM_')]).pipe(
      filter(([employeeId, usesProduct]) => !!employeeId && usesProduct),
      map(([employeeId]) => Settings.LoadMyEmpId({ employeeId })),
    ),
  );

  /**
   * Both conditions are read at the moment of navigation: a flag that turns on later takes effect
   * only on the next visit to the page. Once manager access is known, further visits load neither
   * the settings nor the count of pending requests from here.
   */
  readonly loadManagerOnTeamPage$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('TeamPage'),
      filter(() => !!this.leadsTeam() && !this.hasManagerAccess()),
      mergeMap(() => [Settings.LoadManagerAccessSettings(), LoadPtmPendingRequestCount()]),
    ),
  );

  readonly loadManagerAccessSettings$ = this.loadOn(
    Settings.LoadManagerAccessSettings,
    () => this.ptmSettings.getManagerAccessSettings(),
    settings => Settings.LoadManagerAccessSettingsSuccess({ settings }),
    error => {
      this.logger.error('[ptm-settings.effects:loadManagerAccessSettings$]: Unable to load Manager Access Settings', {
        error,
      });
      return Settings.LoadManagerAccessSettingsFail({ error });
    },
  );

  /**
   * The settings themselves are the payload of the success action, not wrapped in a `settings`
   * field as for manager access. A failure is passed on in the Fail action without a log entry of
   * its own here.
   */
  readonly loadingGroupLinkageSettings$ = this.loadOn(
    Settings.LoadGroupLinkageSettings,
    () => this.ptmSettings.getGroupLinkageSettings(),
    settings => Settings.LoadGroupLinkageSettingsSuccess(settings),
    error => Settings.LoadGroupLinkageSettingsFail({ error }),
  );
}
