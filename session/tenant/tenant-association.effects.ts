import { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import {
  AuthActions,
  LoggerService,
  LumenoStorageKey,
  SenderName,
  TenantActions,
  TenantLookupErrorType,
  appSenderName,
  isLoggedIn$,
  pageWindow,
  runningInLumeno,
  syncStorageKey,
  type LumenoTenant,
  type TmsTenant,
} from '@frame/contracts';
import { WorkforcePath } from '@frame/contracts/workforce-api';
import { FeatureFlagsActions } from '@frame/feature-flags';
import { joinUrl } from '@frame/http';
import { TranslationService } from '@frame/language';
import { AppStateRestored } from '@frame/state';
import { FileSystemService } from '@frame/storage';
import { AlertController } from '@frame/ui/overlays';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { WORKFORCE_SIGNED_OUT_KEY, clearCookies } from '@plugins/web-session';
import { LumenoCommon } from '@shell/common';
import { EventBusAction, EventBusService, LumenoPersistenceService } from '@shell/common/client';
import type { ValueAnswerData } from '@shell/common/types';
import {
  EMPTY,
  catchError,
  defer,
  exhaustMap,
  filter,
  firstValueFrom,
  forkJoin,
  from,
  map,
  mergeMap,
  of,
  switchMap,
  take,
  takeUntil,
  tap,
  withLatestFrom,
  type Observable,
} from 'rxjs';
import { CompSettingsService } from './comp-settings.service';
import { tenantConfiguration } from './tenant-configuration';
import { TenantDataService } from './tenant-data.service';
import { TenantService } from './tenant.service';
import { tenantFeature } from './tenant.slice';

const NAME = '[tenant-association-effects]';
const POST_LOGON_ROUTE = '#/post-logon';
/** Key of a global value in the shell, which is set while the shell's company is one that the user has cleared. */
const COMPANY_CLEARED_KEY = 'tov.company.cleared';
/** How long to wait for the shell, which is slow while it starts all web views. In milliseconds. */
const SHELL_TIMEOUT = 15_000;
const { CORDOVA, DATA, UTIL } = LumenoCommon;

/** Finds the user's company, stores it in the shell, and clears it. */
@Injectable()
export class TenantAssociationEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly tenants = inject(TenantService);
  private readonly tenantData = inject(TenantDataService);
  private readonly compSettings = inject(CompSettingsService);
  private readonly configuration = inject(tenantConfiguration);
  private readonly eventBus = inject(EventBusService);
  private readonly lumenoPersistence = inject(LumenoPersistenceService);
  private readonly fileSystem = inject(FileSystemService);
  private readonly alertController = inject(AlertController);
  private readonly translation = inject(TranslationService);
  private readonly logger = inject(LoggerService);
  private readonly page = inject(pageWindow);
  private readonly isLoggedIn$ = inject(isLoggedIn$);
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly appSenderName = inject(appSenderName);

  /**
   * Asked while the app still reads its stored state, because the first requests to the company's servers wait for it.
   * Used once, and only if the shell answers: later, it may have another company.
   */
  private firstAnswer = this.runningInLumeno
    ? firstValueFrom(this.askForCompany()).catch(() => undefined)
    : Promise.resolve(undefined);

  readonly restoreTenantInLumeno$ = createEffect(() =>
    this.actions.pipe(
      ofType(AppStateRestored),
      filter(() => this.runningInLumeno),
      map(() => TenantActions.LoadCurrentTenantLumeno()),
    ),
  );

  readonly loadTenant$ = createEffect(() =>
    this.actions.pipe(
      ofType(TenantActions.LoadTenant),
      exhaustMap(({ payload: { companyAccessCode } }) =>
        this.tenants.lookupTenantByAccessCode(companyAccessCode).pipe(
          switchMap(tmsTenant => this.allowsThisApp(tmsTenant).pipe(map(isAllowed => ({ tmsTenant, isAllowed })))),
          mergeMap(({ tmsTenant, isAllowed }): Action[] => {
            if (isAllowed) {
              return [
                TenantActions.LoadTenantSuccess({ tmsTenant, companyAccessCode, timestamp: Date.now() }),
                TenantActions.TenantAssociated({ tmsTenant, companyAccessCode }),
              ];
            }
            void this.tellNotEnabled();
            return [TenantActions.TenantLoadAborted()];
          }),
          catchError((error: unknown) => {
            this.logger.info('loadTenant$ effect: error looking up tenant by access code.', { error });
            const errorType = isUnknownCode(error) ? TenantLookupErrorType.INVALID : TenantLookupErrorType.OTHER;
            return of(TenantActions.LoadTenantFail({ companyAccessCode, errorType }));
          }),
        ),
      ),
    ),
  );

  /**
   * The company's servers may have moved, or it may have another product, since its code was entered. If the code now
   * belongs to another company, the user has to enter theirs again: the other one must not get their refresh token.
   */
  readonly refreshTenant$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.BrowserLoginContainerInit),
      withLatestFrom(this.store.select(tenantFeature.selectHeld)),
      switchMap(([, held]) =>
        (held ? this.tenants.lookupTenantByAccessCode(held.companyAccessCode) : EMPTY).pipe(
          filter(tmsTenant => JSON.stringify(tmsTenant) !== JSON.stringify(held?.tmsTenant)),
          withLatestFrom(this.isLoggedIn$),
          mergeMap(([tmsTenant, isLoggedIn]): Action[] => {
            if (tmsTenant.id !== held!.tmsTenant.id) {
              // Users who have unlocked the app meanwhile go on with the company of their session.
              return isLoggedIn ? [] : [TenantActions.ClearTenant()];
            }
            return [
              TenantActions.LoadTenantSuccess({ ...held!, tmsTenant, timestamp: Date.now() }),
              TenantActions.TenantAssociated({ ...held!, tmsTenant }),
            ];
          }),
          takeUntil(this.actions.pipe(ofType(TenantActions.ClearTenant, TenantActions.LoadTenant))),
          // The old record may still be right. The service has logged the error.
          catchError(() => EMPTY),
        ),
      ),
    ),
  );

  readonly loadCurrentTenantLumeno$ = createEffect(() =>
    this.actions.pipe(
      ofType(TenantActions.LoadCurrentTenantLumeno),
      exhaustMap(() =>
        from(this.takeFirstAnswer()).pipe(
          switchMap(answer => (answer ? of(answer) : this.askForCompany())),
          mergeMap(([tenant, isCleared]) => this.takeOver(isCleared ? undefined : tenant)),
          catchError((error: unknown) => {
            this.logger.warn('loadCurrentTenantLumeno$: error getting current tenant from event bus', { error });
            this.lumenoPersistence.handleFatalError(error);
            return of(TenantActions.TenantLoadAborted());
          }),
        ),
      ),
    ),
  );

  readonly upsertTenant$ = createEffect(() =>
    this.actions.pipe(
      ofType(TenantActions.TenantAssociated),
      filter(() => this.runningInLumeno),
      switchMap(({ payload }) =>
        this.orNone(this.tenantData.getPzrVanityUrl(), 'pzrVanityUrl').pipe(
          withLatestFrom(
            this.tenantData.getCurrentTenant(),
            this.orNone(this.tenantData.getCurrentTenantVocoraVanityUrl(), 'vocoraVanityUrl'),
          ),
          take(1),
          mergeMap(([pzrVanityUrl, currentTenant, vocoraVanityUrl]) => {
            if (!currentTenant) return [];
            const tenant = this.lumenoTenant(payload, currentTenant.id, pzrVanityUrl, vocoraVanityUrl);
            this.lumenoPersistence.upsertTenant(tenant);
            return [TenantActions.TenantUpserted()];
          }),
        ),
      ),
    ),
  );

  /** Once the user has entered a company, the mark on the last one isn't needed any more. */
  readonly forgetLastCompany$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(TenantActions.TenantAssociated, TenantActions.SetVelquistTenant),
        // Not for a web address: whether the user belongs to that company is only known after the sign-on.
        filter(({ type }) => this.runningInLumeno && (type === TenantActions.TenantAssociated.type || this.isSignedOn)),
        tap(() => {
          for (const key of [COMPANY_CLEARED_KEY, WORKFORCE_SIGNED_OUT_KEY]) {
            DATA.deleteGlobalData(this.page, SenderName.ZUV_AUTH_FLOW, { key }).catch((error: unknown) =>
              this.logger.warn(`${NAME} the next start may ask for the company again`, { error }),
            );
          }
        }),
      ),
    { dispatch: false },
  );

  readonly clearTenant$ = createEffect(() =>
    this.actions.pipe(
      ofType(TenantActions.ClearTenant),
      mergeMap(() => {
        void this.takeFirstAnswer();
        // The store doesn't wait for the shell.
        if (this.runningInLumeno) void this.clearLumenoData();
        return [
          AuthActions.ClearLocalAuthEnrollment(),
          AuthActions.RevokeAccessToken(),
          FeatureFlagsActions.ClearFeatureFlags(),
        ];
      }),
    ),
  );

  /**
   * For a company with only the workforce product: signs the user on again with the tokens stored on the phone, and
   * opens the product's page. False if the tokens are no longer valid, because the user may want another company.
   */
  async performExtendedAuth(tenant: LumenoTenant): Promise<boolean> {
    const vanityUrl = tenant.attributes.velquist?.vanityUrl ?? '';
    try {
      const check = (await CORDOVA.checkForEA(this.page, vanityUrl)) as { status?: boolean } | undefined;
      const isSignedOn = check?.status === true;
      const { SUCCESS, FORCE_LOGON } = CORDOVA.EA_Statuses;
      await CORDOVA.setGlobalEAStatus(this.page, isSignedOn ? SUCCESS : FORCE_LOGON);
      if (isSignedOn) this.page.location.assign(joinUrl(vanityUrl, WorkforcePath.signOnDone));
      return isSignedOn;
    } catch (error) {
      this.logger.warn(`${NAME} Extended Auth check failed`, { error });
      return false;
    }
  }

  private allowsThisApp(tmsTenant: TmsTenant): Observable<boolean> {
    if (!this.runningInLumeno) return of(true);
    return this.compSettings.getPreLoginCompSettingsFor(tmsTenant).pipe(
      take(1),
      map(({ oneMobileAppEnabled }) => oneMobileAppEnabled === true),
    );
  }

  private async tellNotEnabled(): Promise<void> {
    const alert = await this.alertController.create({
      header: this.translation.instant('mobile.lumeno.authentication.lumenoNotEnabledHeader'),
      message: this.translation.instant('mobile.lumeno.authentication.lumenoNotEnabledMessage'),
      buttons: [{ text: this.translation.instant('pellora.CloseButton'), role: 'cancel' }],
    });
    await alert.present();
  }

  /** Uses the shell's company in this app. */
  private takeOver(tenant: LumenoTenant | undefined): Observable<Action> {
    const products = tenant?.products ?? [];
    const tov = tenant?.attributes.tov;
    if (products.includes('tov') && tov) {
      const { tmsTenant, companyAccessCode } = tov;
      const tovquists = products.includes('velquist');
      return of(TenantActions.LoadTenantSuccess({ tmsTenant, companyAccessCode, tovquists, timestamp: Date.now() }));
    }
    // Only the sign-in app may open the workforce product's page. The other web views have no company then.
    const isSignIn = this.appSenderName === SenderName.ZUV_AUTH_FLOW;
    const velquistTenant = tenant?.attributes.velquist;
    if (tenant && products.includes('velquist') && velquistTenant?.vanityUrl && isSignIn) {
      // The user has just signed on there, and comes back to the app.
      if (this.isSignedOn) {
        return of(TenantActions.SetVelquistTenant({ velquistTenant }));
      }
      const { vanityUrl } = velquistTenant;
      return from(this.signOnToWorkforceProduct(tenant)).pipe(
        filter(isSignedOn => !isSignedOn),
        map(() => TenantActions.CompanyAddressKnown({ vanityUrl })),
      );
    }
    this.logger.debug(`${NAME} Extended Auth No current Tenant so skipping extended auth`);
    return of(TenantActions.TenantLoadAborted());
  }

  private async signOnToWorkforceProduct(tenant: LumenoTenant): Promise<boolean> {
    const vanityUrl = tenant.attributes.velquist?.vanityUrl ?? '';
    this.logger.debug(`${NAME} Extended Auth android so checking for sign out tokens`);
    try {
      const key = WORKFORCE_SIGNED_OUT_KEY;
      const { data } = await DATA.getGlobalData(this.page, SenderName.ZUV_AUTH_FLOW, { key });
      const marker = data?.value ? UTIL.b64DecodeStr(data.value) : null;
      this.logger.debug(`${NAME} Extended Auth clear tokens value ${marker}`);
      if (marker === key) {
        this.logger.debug(`${NAME} Extended Auth clear tokens because user signed out`);
        await clearCookies(this.page);
        await CORDOVA.clearAllTokens(this.page, vanityUrl);
        return false;
      }
      this.logger.debug(`${NAME} Extended Auth Not clearing tokens no signout`);
    } catch (error) {
      this.logger.debug(`${NAME} Extended Auth Vlq tokens did not succeed with error: ${describe(error)}`);
      return false;
    }
    return this.performExtendedAuth(tenant);
  }

  /** Whether the user has just signed on at the workforce product. */
  private get isSignedOn(): boolean {
    return this.page.location.hash.startsWith(POST_LOGON_ROUTE);
  }

  private askForCompany() {
    return forkJoin([this.lumenoPersistence.getCurrentTenant().pipe(take(1)), this.hasClearedCompany()]);
  }

  private takeFirstAnswer() {
    const answer = this.firstAnswer;
    this.firstAnswer = Promise.resolve(undefined);
    return answer;
  }

  private async hasClearedCompany(): Promise<boolean> {
    if (this.isSignedOn) return false;
    try {
      const key = COMPANY_CLEARED_KEY;
      const { value } = await firstValueFrom(
        this.eventBus.postSuccessResponseMessage<ValueAnswerData>(
          EventBusAction.GetGlobalData,
          { key },
          undefined,
          SHELL_TIMEOUT,
        ),
      );
      return Boolean(value);
    } catch {
      return false;
    }
  }

  private lumenoTenant(
    { tmsTenant, companyAccessCode }: { tmsTenant: TmsTenant; companyAccessCode: string },
    tenantId: string,
    pzrVanityUrl: string | null,
    vocoraVanityUrl: string | null,
  ): LumenoTenant {
    const prod = this.tenants.isProductionTenant(companyAccessCode);
    const { production, development } = this.configuration.homeHub;
    return {
      name: tmsTenant.activationCode,
      products: [
        'tov',
        ...(pzrVanityUrl ? ['velquist' as const] : []),
        ...(vocoraVanityUrl ? ['vocora' as const] : []),
      ],
      attributes: {
        tov: { tmsTenant, companyAccessCode, prod, homeHubUrl: prod ? production : development },
        parentProduct: 'tov',
        ...(pzrVanityUrl && { velquist: { vanityUrl: pzrVanityUrl } }),
        ...(vocoraVanityUrl && { vocora: { tenantId, vanityUrl: vocoraVanityUrl } }),
      },
    };
  }

  /** Emits null after an error. */
  private orNone(url: Observable<string | null>, name: string): Observable<string | null> {
    return defer(() => url).pipe(
      catchError((error: unknown) => {
        this.logger.error(`[AUTH] TenantAssociationEffects error getting ${name} from tenant`, { error });
        return of(null);
      }),
    );
  }

  /** Deletes the user's data of the main product. The shell's record of the company stays, with a mark. */
  private async clearLumenoData(): Promise<void> {
    const set = (key: string, value: string) => DATA.setUserData(this.page, SenderName.ZUV_TOV, { key, value });
    const remove = (key: string) => DATA.deleteUserData(this.page, SenderName.ZUV_TOV, { key });
    const mark = { key: COMPANY_CLEARED_KEY, value: UTIL.b64EncodeStr('true') };
    const outcomes = await Promise.allSettled([
      DATA.setGlobalData(this.page, SenderName.ZUV_AUTH_FLOW, mark),
      set(LumenoStorageKey.LOCAL_AUTH_ENABLED, UTIL.b64EncodeStr('false')),
      set(LumenoStorageKey.LOCAL_AUTH_SKIPPED, UTIL.b64EncodeStr('false')),
      set(
        LumenoStorageKey.TOV_AUTH_TOKENS,
        UTIL.b64EncodeJSON({ refreshToken: null, accessToken: null, idToken: null }),
      ),
      remove(LumenoStorageKey.TOV_FEATURE_FLAGS),
      remove(`${syncStorageKey}--secure`),
      remove(`${syncStorageKey}--nonsecure`),
      this.fileSystem.lumenoClearCacheDirectory(),
    ]);
    const errors = outcomes.flatMap(outcome => (outcome.status === 'rejected' ? [describe(outcome.reason)] : []));
    if (errors.length) {
      this.logger.error(`${NAME} clearTenant$ error during delete user data`, { context: { errors } });
    }
  }
}

const isUnknownCode = (error: unknown) => error instanceof HttpErrorResponse && [400, 404].includes(error.status);

function describe(failure: unknown): string {
  if (failure instanceof Error) return failure.message;
  return typeof failure === 'string' ? failure : JSON.stringify(failure);
}
