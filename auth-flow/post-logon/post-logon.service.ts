import { Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  AuthActions,
  LoggerService,
  SenderName,
  TenantActions,
  accessToken$,
  pageWindow,
  type AuthTokens,
  type LumenoTenant,
  type VelquistAuthTokens,
} from '@frame/contracts';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { timeToRetry } from '@frame/http';
import { AuthDataService } from '@session/auth';
import { SignInProblem } from '@session/auth/auth-constants';
import { LumenoCommon } from '@shell/common';
import { LumenoPersistenceService } from '@shell/common/client';
import { DataKeys, Products } from '@shell/common/constants';
import type { ProductId } from '@shell/common/lumeno-tenant';
import { b64EncodeJSON } from '@shell/common/utilities';
import { filter, firstValueFrom, timeout } from 'rxjs';
import type { MainProductOutcome, MainProductSession, PrimaryAuthData } from './post-logon-records';
import { SecondaryAuthService } from './secondary-auth.service';
import { TovPostLogonService } from './tov-post-logon.service';
import { TovquistAuthService } from './tovquist-auth.service';
import { VelquistPostLogonService } from './velquist-post-logon.service';

const { APP_FLOW, DATA } = LumenoCommon;
/** How long to wait for new tokens, in milliseconds. The user can go on without them: the product app asks again. */
const RENEWAL_TIMEOUT = 10_000;
/** How long the user waits for the messaging product, in milliseconds. Afterwards, it signs in behind the app. */
const MESSAGING_PATIENCE = 2000;

/**
 * After the sign-in to the first product, signs the user in to the company's other products, tells the shell who has
 * signed in, and lets it take over. With a biometric unlock, this may start while the phone is still checking the user.
 */
@Injectable({ providedIn: 'root' })
export class PostLogonService {
  private readonly page = inject(pageWindow);
  private readonly store = inject(Store);
  private readonly logger = inject(LoggerService);
  private readonly auth = inject(AuthDataService);
  private readonly accessToken$ = inject(accessToken$);
  private readonly lumenoPersistenceService = inject(LumenoPersistenceService);
  private readonly secondaryAuth = inject(SecondaryAuthService);
  private readonly tovPostLogon = inject(TovPostLogonService);
  private readonly tovquistAuth = inject(TovquistAuthService);
  private readonly velquistPostLogon = inject(VelquistPostLogonService);

  activeProducts: ProductId[] = [];
  /** The biometric check of this run has failed, so the next one must start from the beginning. */
  needToRestartAuthFlow = false;
  preStartingBiometrics = false;
  /** Whether the shell has been told that this run is over. */
  authFlowDone = false;

  /** The number of the current run. */
  private run = 0;
  private isUserVerified = false;
  private isLogonComplete = false;
  /** Whether the result of the current run must be ignored. */
  private isAbandoned = false;
  /** The next run waits for this one, because they share their state. */
  private lastRun: Promise<void> = Promise.resolve();

  constructor() {
    // The shell must not open the products for a user who has been signed out meanwhile.
    inject(Actions)
      .pipe(ofType(AuthActions.Logout), takeUntilDestroyed())
      .subscribe(() => (this.isAbandoned = true));
  }

  /** The whole post-logon for the shell's current company, after a sign-in with a password. */
  executePostLogon(): Promise<void> {
    return this.startRun(() => {
      this.preStartingBiometrics = false;
      return this.executeAuth(session => this.tovPostLogon.executeTovPostLogon(session));
    });
  }

  /** Starts while the phone is still checking the user's fingerprint or face. */
  async executePreBiometricLogon(): Promise<void> {
    if (this.preStartingBiometrics && !this.needToRestartAuthFlow) return;
    this.needToRestartAuthFlow = false;
    this.preStartingBiometrics = true;
    this.isUserVerified = false;
    this.logger.info('[postLogon]: pre starting post logon while biometrics are in progress');
    await this.runAfterUnlock();
  }

  /** Call it when the phone has recognised the user. */
  async executePostBiometricAuth(): Promise<void> {
    this.isUserVerified = true;
    this.logger.info('[postLogon]: Executing post biometric Auth');
    if (this.preStartingBiometrics && !this.needToRestartAuthFlow) {
      await this.finishUnlock();
      return this.lastRun;
    }
    this.logger.info('[postLogon]: no prepost logon process in progress...execute post logon');
    this.needToRestartAuthFlow = false;
    await this.runAfterUnlock();
  }

  /** Call it when the phone hasn't recognised the user. What was started for them must not let them in. */
  biometricCheckFailed(): void {
    this.isUserVerified = false;
    this.needToRestartAuthFlow = true;
    this.isAbandoned = true;
  }

  /** Call it after `LogonComplete`. The shell takes over as soon as the user is verified. */
  async logonCompleted(): Promise<void> {
    this.isLogonComplete = true;
    await this.finishUnlock();
  }

  /** Runs the main product's step, then signs in to the company's other products. */
  async executeAuth(mainProductStep: (session: MainProductSession) => Promise<MainProductOutcome>): Promise<void> {
    const tenant = await firstValueFrom(this.lumenoPersistenceService.getCurrentTenant());
    const products = tenant?.products ?? [];
    if (!products.length) {
      // The shell couldn't store the company, so the user has to enter it again.
      this.store.dispatch(TenantActions.TenantLoadAborted());
      throw new Error('The shell has no company.');
    }
    if (products.includes(Products.TOV)) {
      const { companyInfoStored } = await mainProductStep({ tenant, tokens: await this.currentTokens() });
      // Users may take long to decide about the unlock by fingerprint, so renew a token that has expired meanwhile.
      await firstValueFrom(this.accessToken$.pipe(timeout(RENEWAL_TIMEOUT))).catch(() => null);
      const tokens = await this.currentTokens();
      this.setActiveProducts(Products.TOV, true);
      if (products.includes(Products.VELQUIST)) await this.performTovquistsPostLogon(tenant, tokens);
      else await this.performTovPostLogon(tokens, tenant);
      await companyInfoStored;
    } else {
      await this.performVlqOnlyPostLogon(tenant);
    }
    if (this.authFlowDone || !this.activeProducts.length) return;
    // Don't wait for the answer: the shell stores them before it handles the message that follows.
    void this.setActiveProductsToUserData();
    await this.checkForBioMetricsandCompleteAuthflow();
  }

  async performTovquistsPostLogon(
    tenant: LumenoTenant,
    tokens: AuthTokens,
  ): Promise<{ vlqAccessToken?: VelquistAuthTokens; success: boolean }> {
    const outcome = await this.tovquistAuth.executeSecondaryAuth(tenant);
    const { vlqAccessToken, hasVocoraIntegration, success, errorMsg } = outcome;
    this.setActiveProducts(Products.VELQUIST, success);
    if (outcome.mayWorkLater) void this.signInToWorkforceLater(tenant);
    const hasVocoraTovIntegration = await this.secondaryAuth.hasVocoraTovIntegration();
    if (hasVocoraIntegration || hasVocoraTovIntegration) {
      await this.performVocoraAuthentication(
        hasVocoraIntegration,
        vlqAccessToken,
        hasVocoraTovIntegration,
        tokens,
        tenant,
      );
    } else {
      this.performVlqPlusTovAuth(tenant, tokens, vlqAccessToken, success, errorMsg);
    }
    return { vlqAccessToken, success };
  }

  async performTovPostLogon(tokens: AuthTokens, tenant: LumenoTenant): Promise<void> {
    if (!(await this.secondaryAuth.hasVocoraTovIntegration())) return;
    const data = this.secondaryAuth.getTovVocoraPrimaryAuthRequestPayload(tokens);
    this.logger.info('[postLogon]: Dispatch authentication for a TOV + VOCORA scenario');
    this.tellPrimaryAuthDone(data);
    await this.subscribeSecondaryAuth(tenant.products);
  }

  async performVlqOnlyPostLogon(tenant: LumenoTenant): Promise<{ vlqAccessToken?: VelquistAuthTokens }> {
    const { vlqAccessToken, hasVocoraIntegration, success } = await this.velquistPostLogon.executeVlqPostLogon(tenant);
    this.setActiveProducts(Products.VELQUIST, success);
    if (hasVocoraIntegration && vlqAccessToken) {
      this.logger.info('[postLogon]: Perform authentication for a VLQ + VOCORA scenario');
      const data = this.secondaryAuth.getVlqVocoraPrimaryAuthRequestPayload(vlqAccessToken);
      await APP_FLOW.primaryAuthDone(this.page, SenderName.ZUV_AUTH, data);
      await this.subscribeSecondaryAuth([...new Set([...tenant.products, Products.VOCORA])]);
    }
    return { vlqAccessToken };
  }

  performVlqPlusTovAuth(
    tenant: LumenoTenant,
    tokens: AuthTokens,
    vlqAccessToken: VelquistAuthTokens | undefined,
    success: boolean,
    errorMsg?: string,
  ): void {
    this.logger.info('[postLogon]: Dispatch authentication for a TOV + VLQ scenario');
    this.tellPrimaryAuthDone({
      products: tenant.products,
      tokens: {
        tov: { accessToken: tokens.accessToken?.value ?? undefined },
        velquist: { accessToken: vlqAccessToken?.accessToken },
      },
    });
    const data = { product: Products.VELQUIST, success, error: errorMsg };
    APP_FLOW.secondaryAuthDone(this.page, SenderName.ZUV_AUTH, data).catch(() => undefined);
  }

  async performVocoraAuthentication(
    hasVlqIntegration: boolean,
    vlqAccessToken: VelquistAuthTokens | undefined,
    hasTovIntegration: boolean,
    tokens: AuthTokens,
    tenant: LumenoTenant,
  ): Promise<void> {
    let data: PrimaryAuthData | undefined;
    if (hasVlqIntegration) {
      this.logger.info('[postLogon]: Prepare authentication payload when Vocora is integrated with VLQ');
      data = this.secondaryAuth.getVlqVocoraPrimaryAuthRequestPayload(vlqAccessToken);
    }
    if (hasTovIntegration) {
      this.logger.info('[postLogon]: Prepare authentication payload when Vocora is integrated with TOV');
      data = this.secondaryAuth.getTovVocoraPrimaryAuthRequestPayload(tokens);
    }
    this.logger.info('[postLogon]: Dispatch authentication for a TOV + VLQ + VOCORA scenario');
    this.tellPrimaryAuthDone(data);
    await this.subscribeSecondaryAuth(tenant.products);
  }

  /**
   * Waits for the messaging product, but not for long. If it fails, the flow ends with the products that are signed in so
   * far.
   */
  async subscribeSecondaryAuth(products: ProductId[]): Promise<void> {
    this.logger.info(`[postLogon]: SecondaryAuth initialised at: ${now()}`);
    const isCurrent = this.watchRun();
    const signedIn = this.secondaryAuth.subscribeSecondaryAuth(products).then(() => {
      if (!isCurrent()) return;
      this.setActiveProducts(Products.VOCORA, true);
      this.logger.info(`[postLogon]: SecondaryAuth completed at: ${now()}`);
      if (this.authFlowDone) void this.setActiveProductsToUserData();
    });
    try {
      await Promise.race([signedIn, new Promise(resolve => setTimeout(resolve, MESSAGING_PATIENCE))]);
    } catch (error) {
      await this.setActiveProductsToUserData();
      this.logger.warn(' [postLogon]: SecondaryAuth taking longer time to authenticate: ', { error });
      await this.checkForBioMetricsandCompleteAuthflow();
    }
  }

  /** Lets the shell take over, once per run. During a biometric check, only tells the store. */
  async checkForBioMetricsandCompleteAuthflow(): Promise<void> {
    if (this.isAbandoned || this.authFlowDone || this.isLogonComplete) return;
    if (this.preStartingBiometrics) {
      this.logger.info('post logon complete so dispatching logon complete');
      this.store.dispatch(AuthActions.LogonComplete());
    } else {
      await this.tellAuthFlowDone();
    }
  }

  setActiveProducts(product: ProductId, success: boolean): void {
    if (success && !this.activeProducts.includes(product)) this.activeProducts = [...this.activeProducts, product];
  }

  /** The drawer shows the menus of exactly these products. If the phone is full, it uses those of the last session. */
  async setActiveProductsToUserData(): Promise<void> {
    const value = b64EncodeJSON(this.activeProducts);
    try {
      await DATA.setUserData(this.page, SenderName.ZUV_AUTH_FLOW, { key: DataKeys.COMMON.activeProducts, value });
    } catch (error) {
      this.logger.warn('[postLogon]: the shell has not stored the active products', { error });
    }
  }

  /** Fails if the user has signed out meanwhile: the next tokens may be those of another company. */
  private async currentTokens(): Promise<AuthTokens> {
    const tokens = await firstValueFrom(this.auth.getTokens().pipe(filter(held => Boolean(held.accessToken?.value))));
    if (this.isAbandoned) throw new Error('The user has signed out.');
    return tokens;
  }

  private runAfterUnlock(): Promise<void> {
    return this.startRun(() => this.executeAuth(session => this.tovPostLogon.executeTovPostBiometricLogon(session)));
  }

  /**
   * The workforce product's server was down, or the phone had no network. The drawer adds the product's entries once it is
   * among the active products.
   */
  private async signInToWorkforceLater(tenant: LumenoTenant): Promise<void> {
    const isCurrent = this.watchRun();
    for (let failures = 0; ; failures++) {
      await firstValueFrom(timeToRetry(this.page, failures));
      if (!isCurrent()) return;
      const { success, mayWorkLater } = await this.tovquistAuth.executeSecondaryAuth(tenant);
      if (!isCurrent() || (!success && !mayWorkLater)) return;
      if (!success) continue;
      this.setActiveProducts(Products.VELQUIST, true);
      return this.setActiveProductsToUserData();
    }
  }

  /** Returns a function that tells whether the user is still signed in, and hasn't signed in again. */
  private watchRun(): () => boolean {
    const { run } = this;
    return () => run === this.run && !this.isAbandoned;
  }

  private startRun(run: () => Promise<void>): Promise<void> {
    this.isAbandoned = true; // Its requests may still be running.
    this.lastRun = this.lastRun.then(async () => {
      this.run++;
      this.activeProducts = [];
      this.authFlowDone = false;
      this.isLogonComplete = false;
      this.isAbandoned = false;
      try {
        await run();
      } catch (error) {
        this.runFailed(error);
      }
    });
    return this.lastRun;
  }

  /** Leads the user to the login page and tells them so. During a biometric check, that starts the next run. */
  private runFailed(error: unknown): void {
    this.logger.error('[postLogon]: the sign-in could not be completed', { error });
    if (this.isAbandoned) return;
    this.needToRestartAuthFlow = true;
    if (this.preStartingBiometrics && !this.isUserVerified) return;
    this.store.dispatch(AuthActions.Logout());
    this.store.dispatch(AuthActions.LoginFailure({ message: SignInProblem.NotStored }));
  }

  private async finishUnlock(): Promise<void> {
    if (!this.isUserVerified || !this.isLogonComplete || this.isAbandoned || this.authFlowDone) return;
    this.preStartingBiometrics = false;
    await this.tellAuthFlowDone();
  }

  private async tellAuthFlowDone(): Promise<void> {
    this.authFlowDone = true;
    await APP_FLOW.authFlowDone(this.page, SenderName.ZUV_AUTH_FLOW, null);
    this.logger.info(`[postLogon]: Auth Flow Done completed : ${now()}`);
  }

  /** Doesn't wait for an answer: the other products report by themselves. */
  private tellPrimaryAuthDone(data: PrimaryAuthData | undefined): void {
    APP_FLOW.primaryAuthDone(this.page, SenderName.ZUV_AUTH, data).catch(() => undefined);
  }
}

const now = () => new Date().toLocaleString();
