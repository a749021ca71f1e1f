import { Injectable, inject } from '@angular/core';
import { LoggerService, LumenoStorageKey, type AuthTokens } from '@frame/contracts';
import { StateSyncService } from '@frame/state';
import { ModalController } from '@frame/ui/overlays';
import { AuthDataService, BiometricsService } from '@session/auth';
import { persistedNamePaths } from '@session/auth/auth.slice';
import { LumenoTokensService } from '@session/auth/lumeno-tokens.service';
import { ShellLanguageService } from '@session/auth/shell-language.service';
import { identityOf } from '@session/auth/token-entry';
import { CompSettingsService } from '@session/tenant';
import {
  EventBusAction,
  EventBusService,
  LumenoCommonHelperService,
  LumenoPersistenceService,
} from '@shell/common/client';
import { b64EncodeAnyJSON } from '@shell/common/utilities';
import { firstValueFrom } from 'rxjs';
import type { MainProductOutcome, MainProductSession } from './post-logon-records';

/** How long to wait for the company's information, in milliseconds. Without it, the product app loads it later. */
const COMPANY_INFO_TIMEOUT = 4000;

/** The main product's own step: tells the shell who has signed in, and stores what the product's pages need first. */
@Injectable({ providedIn: 'root' })
export class TovPostLogonService {
  private readonly eventBus = inject(EventBusService);
  private readonly logger = inject(LoggerService);
  private readonly auth = inject(AuthDataService);
  private readonly biometrics = inject(BiometricsService);
  private readonly compSettings = inject(CompSettingsService);
  private readonly modalController = inject(ModalController);
  private readonly shellLanguage = inject(ShellLanguageService);
  private readonly stateSync = inject(StateSyncService);
  private readonly lumenoTokens = inject(LumenoTokensService);
  private readonly lumenoPersistenceService = inject(LumenoPersistenceService);
  private readonly lumenoCommonHelperService = inject(LumenoCommonHelperService);

  /** After a sign-in with a password. */
  async executeTovPostLogon(session: MainProductSession): Promise<MainProductOutcome> {
    const outcome = await this.recordSignIn(session);
    await this.offerBiometricSignIn();
    return outcome;
  }

  /** After, or during, a biometric unlock. */
  executeTovPostBiometricLogon(session: MainProductSession): Promise<MainProductOutcome> {
    return this.recordSignIn(session);
  }

  private async recordSignIn({ tenant, tokens }: MainProductSession): Promise<MainProductOutcome> {
    const tovID = (await firstValueFrom(this.auth.getAccessTokenSubject())) ?? '';
    // Must be first, because the shell stores all later values for this user.
    await firstValueFrom(
      this.lumenoPersistenceService.upsertUser({ tovID, tenantName: tenant.name, loginTimeMS: Date.now() }),
    );
    const timeout = new Promise<void>(resolve => setTimeout(resolve, COMPANY_INFO_TIMEOUT));
    const companyInfoStored = Promise.race([this.storeCompanyInfo(), timeout]);
    await Promise.all([
      this.storeTokens(tokens, tovID),
      this.stateSync.beginRecord(persistedNamePaths),
      this.shellLanguage.store(),
    ]);
    return { companyInfoStored };
  }

  /**
   * If the app was closed right after the tokens arrived, the shell has stored them for its last user. Otherwise, it has
   * them, and maybe newer ones already.
   */
  private async storeTokens(tokens: AuthTokens, tovID: string): Promise<void> {
    const stored = await firstValueFrom(this.lumenoTokens.read()).catch(() => undefined);
    if (stored === undefined) return;
    const theirs = identityOf(stored);
    if (theirs.sub === tovID && (theirs.iat ?? 0) >= (identityOf(tokens).iat ?? 0)) return;
    const data = { key: this.lumenoTokens.key(), value: b64EncodeAnyJSON(tokens) };
    await firstValueFrom(this.eventBus.postSuccessResponseMessage(EventBusAction.SetUserData, data));
  }

  private async storeCompanyInfo(): Promise<void> {
    try {
      const value = b64EncodeAnyJSON(await firstValueFrom(this.compSettings.getCompanyInfo()));
      const data = { key: LumenoStorageKey.TOV_COMPANY_INFO, value };
      await firstValueFrom(this.eventBus.postSuccessResponseMessage(EventBusAction.SetUserData, data));
    } catch (error) {
      this.logger.warn('TovPostLogonService: the shell has no company information', { error });
    }
  }

  /** Offers it once, if the phone has a fingerprint or face check. */
  private async offerBiometricSignIn(): Promise<void> {
    if (!(await firstValueFrom(this.biometrics.isAvailable()))) return;
    const choices = await Promise.all(
      [LumenoStorageKey.LOCAL_AUTH_ENABLED, LumenoStorageKey.LOCAL_AUTH_SKIPPED].map(key =>
        firstValueFrom(this.lumenoCommonHelperService.getUserData<boolean>(key)),
      ),
    );
    if (choices.includes(true)) return;
    const { LocalAuthEnrollmentPage } = await import('../login/local-auth-enrollment.page');
    const modal = await this.modalController.create({ component: LocalAuthEnrollmentPage, backdropDismiss: false });
    await modal.present();
    await modal.onDidDismiss();
  }
}
