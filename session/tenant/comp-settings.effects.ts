/*
 * Keeps the company's settings and information in the store in step with the current company, once
 * the session is restored. Two effects compare the current company's id with the id the data was
 * loaded for, and ask for a load or a clear. The load effects answer with the same id, the reducer
 * stores it, and the ids then match, which ends the cycle. Settings without an enabled mobile app
 * lead to an alert, after which the company is cleared.
 */
import { Injectable, inject } from '@angular/core';
import {
  AuthActions,
  LoggerService,
  LumenoStorageKey,
  TenantActions,
  isLoggedIn$,
  runningInLumeno,
} from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { navigatedToPage } from '@frame/navigation';
import { DialogService, TitleService } from '@frame/ui';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action, type Selector } from '@ngrx/store';
import { LumenoCommonHelperService } from '@shell/common/client';
import {
  EMPTY,
  catchError,
  combineLatest,
  exhaustMap,
  filter,
  first,
  map,
  mergeMap,
  of,
  switchMap,
  tap,
  withLatestFrom,
  type Observable,
} from 'rxjs';
import * as CompSettingsActions from './comp-settings.actions';
import { compSettingsFeature } from './comp-settings.slice';
import { CompSettingsService, defaultCompSettings } from './comp-settings.service';
import { tenantFeature } from './tenant.slice';

/** The settings as they are stored in the shell for later starts. */
interface CachedCompSettings {
  /** Missing in records of earlier versions. */
  tenantId?: string;
  /** Milliseconds since the epoch. */
  loadedOn: number;
  payload: CompSettingsActions.PreLoginCompSettings;
}

/** Loads the settings and the information of the current company. */
@Injectable()
export class CompSettingsEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly compSettings = inject(CompSettingsService);
  private readonly dialog = inject(DialogService);
  private readonly title = inject(TitleService);
  private readonly translation = inject(TranslationService);
  private readonly isLoggedIn$ = inject(isLoggedIn$);
  private readonly runningInLumeno = inject(runningInLumeno);
  /**
   * Null if not provided. The data is then requested from the server, even inside the shell.
   */
  private readonly lumenoCommonHelperService = inject(LumenoCommonHelperService, { optional: true });
  private readonly logger = inject(LoggerService, { optional: true });

  readonly settingsNavigation$ = createEffect(
    () =>
      this.actions.pipe(
        navigatedToPage('SettingsPage'),
        tap(() => this.title.setTitleByKey('pellora.Settings')),
      ),
    { dispatch: false },
  );

  readonly searchNavigation$ = createEffect(
    () =>
      this.actions.pipe(
        navigatedToPage('SearchPage'),
        tap(() => this.title.setTitleByKey('pellora.Search')),
      ),
    { dispatch: false },
  );

  /**
   * For company acme with nothing loaded, the ids are acme and null, so a load starts. Its success
   * or failure stores acme, and the next comparison finds nothing to do. After a change to another
   * company, the old settings stay until the new ones arrive. If a sign-out clears the settings
   * while the company remains, they are loaded again here.
   */
  readonly maintainCompSettingsState$ = createEffect(() =>
    this.whileRestored(compSettingsFeature.selectSettingsTenantId, (tenantId, heldId) => {
      if (tenantId === heldId) return EMPTY;
      return of(
        tenantId ? CompSettingsActions.loadCompSettings({ tenantId }) : CompSettingsActions.clearCompSettings(),
      );
    }),
  );

  readonly maintainUnifiedCompanyInfoState$ = createEffect(() =>
    this.whileRestored(compSettingsFeature.selectCompanyInfoTenantId, (tenantId, heldId) => {
      if (tenantId === heldId) return EMPTY;
      // A change from acme to other takes two rounds: acme's information is cleared first, the
      // held id becomes null, and this function runs again to load.
      if (heldId || !tenantId) return of(CompSettingsActions.clearUnifiedCompanyInfo());
      // Waits for the sign-in. If the company changes meanwhile, the switchMap in whileRestored
      // drops this wait.
      return this.isLoggedIn$.pipe(
        first(Boolean),
        map(() => CompSettingsActions.loadUnifiedCompanyInfo({ tenantId })),
      );
    }),
  );

  readonly clearCompSettingsState$ = createEffect(() =>
    this.actions.pipe(
      ofType(TenantActions.ClearTenant),
      mergeMap(() => [CompSettingsActions.clearCompSettings(), CompSettingsActions.clearUnifiedCompanyInfo()]),
    ),
  );

  /**
   * A newer load drops the one in progress, so a late answer can't replace it. Errors are caught
   * inside the switchMap, so that the effect goes on with later loads. A refused request still
   * gives a success with the defaults, but a failed read of the shell's storage gives a fail.
   */
  readonly loadCompSettings$ = createEffect(() =>
    this.actions.pipe(
      ofType(CompSettingsActions.loadCompSettings),
      switchMap(({ payload: { tenantId } }) =>
        (this.runningInLumeno && this.lumenoCommonHelperService
          ? this.setCompanySettingsForLumeno(tenantId, this.lumenoCommonHelperService)
          : this.compSettings.getPreLoginCompSettings()
        ).pipe(
          map(value => CompSettingsActions.loadCompSettingsSuccess({ tenantId, value })),
          catchError((error: unknown) => of(CompSettingsActions.loadCompSettingsFail({ tenantId, error }))),
        ),
      ),
    ),
  );

  /** Only signed-in users may see the company's information. */
  readonly clearCompSettings$ = createEffect(() =>
    combineLatest([this.isLoggedIn$, this.store.select(compSettingsFeature.selectHasCompanyInfo)]).pipe(
      filter(([isLoggedIn, hasCompanyInfo]) => !isLoggedIn && hasCompanyInfo),
      map(() => CompSettingsActions.clearCompSettings()),
    ),
  );

  /**
   * A missing flag counts as disabled, so {} or an empty answer raises the alert. The defaults
   * used after a failed request have the flag set to true and don't.
   */
  readonly mobileAppDisabled$ = createEffect(() =>
    this.actions.pipe(
      ofType(CompSettingsActions.loadCompSettingsSuccess),
      filter(({ payload: { value } }) => !value?.mobileAppEnabled),
      map(() => CompSettingsActions.mobileAppDisabled()),
    ),
  );

  /**
   * While the alert is open, exhaustMap ignores further reports, so alerts don't pile up. The
   * login state is read when the alert is closed, not when it opens.
   */
  readonly alertUserWhenMobileAppIsDisabled$ = createEffect(() =>
    this.actions.pipe(
      ofType(CompSettingsActions.mobileAppDisabled),
      exhaustMap(() => this.dialog.show$(this.translation.instant('mobile.login.noAccessErrorMessage'))),
      withLatestFrom(this.isLoggedIn$),
      mergeMap(([, isLoggedIn]) => [
        CompSettingsActions.mobileAppDisabledAlertClosed(),
        TenantActions.ClearTenant(),
        // Leads to the login page. Inside the shell, the sign-in must find the company cleared.
        ...(isLoggedIn ? [AuthActions.Logout()] : []),
      ]),
    ),
  );

  readonly unifiedAPICompanyInfoLoading$ = createEffect(() =>
    this.actions.pipe(
      ofType(CompSettingsActions.loadUnifiedCompanyInfo),
      switchMap(({ payload: { tenantId } }) =>
        this.companyInfo().pipe(
          map(response => CompSettingsActions.loadUnifiedCompanyInfoSuccess({ tenantId, response })),
          catchError((error: unknown) => of(CompSettingsActions.loadUnifiedCompanyInfoFail({ tenantId, error }))),
        ),
      ),
    ),
  );

  /** Uses the settings stored in the shell, or loads and stores them. */
  private setCompanySettingsForLumeno(
    tenantId: string,
    lumeno: LumenoCommonHelperService,
  ): Observable<CompSettingsActions.PreLoginCompSettings> {
    const key = LumenoStorageKey.TOV_COMPANY_SETTINGS;
    return lumeno.getGlobalData<CachedCompSettings>(key).pipe(
      catchError((error: unknown) => {
        const text = "[compSettingsEffects]: Couldn't fetch the company settings info info from global data key: ";
        this.logger?.warn(text + key, { error });
        // Passed on to loadCompSettings$, which turns it into a fail action. The server isn't
        // asked in this case.
        throw error;
      }),
      switchMap(cached => {
        // The age in loadedOn doesn't matter. A record without an id counts as this company's: for
        // acme, undefined becomes acme and matches. A record of other doesn't match and leads to a
        // request.
        if (cached?.payload && (cached.tenantId ?? tenantId) === tenantId) return of(cached.payload);
        // After a failure the service returns the defaultCompSettings object itself, so the
        // comparison by identity below recognizes it. A copy would have the flag set to true and
        // would be stored.
        return this.compSettings.getPreLoginCompSettings().pipe(
          tap(payload => {
            // Don't store a failure or a disabled app, because that may change.
            if (payload === defaultCompSettings || payload.mobileAppEnabled !== true) return;
            lumeno.setGlobalData({ key, value: { tenantId, loadedOn: Date.now(), payload } });
          }),
        );
      }),
    );
  }

  private companyInfo(): Observable<unknown> {
    if (!this.runningInLumeno || !this.lumenoCommonHelperService) return this.compSettings.getCompanyInfo();
    const key = LumenoStorageKey.TOV_COMPANY_INFO;
    // Inside the shell, the information comes from the user data alone. If that fails, no request
    // to the server follows.
    return this.lumenoCommonHelperService.getUserData(key).pipe(
      catchError((error: unknown) => {
        this.logger?.warn(`[compSettingsEffects]: Couldn't fetch the company info from user data key: ${key}`, {
          error,
        });
        throw error;
      }),
    );
  }

  /** Waits until the session is restored, then compares the current company with the one whose data is loaded. */
  private whileRestored(
    selectHeldId: Selector<object, string | null>,
    react: (tenantId: string | null, heldId: string | null) => Observable<Action>,
  ): Observable<Action> {
    // The store emits an id when it has changed, so a load in progress isn't started twice. A
    // change of either id drops what react was still waiting for.
    return this.actions.pipe(
      ofType(AuthActions.AuthStateRestored),
      switchMap(() =>
        combineLatest([this.store.select(tenantFeature.selectTenantId), this.store.select(selectHeldId)]).pipe(
          switchMap(([tenantId, heldId]) => react(tenantId, heldId)),
        ),
      ),
    );
  }
}
