import { Injectable, inject } from '@angular/core';
import {
  LoggerService,
  NavPopToLogin,
  SenderName,
  TenantActions,
  WORKFORCE_SIGN_ON_KEY,
  WorkforcePath,
  pageWindow,
  type LumenoTenant,
  type VelquistAuthTokens,
  type WorkforceLocalAuthentication,
  type WorkforceSignOn,
  type WorkforceStartupData,
} from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { AlertController } from '@frame/ui/overlays';
import { Store } from '@ngrx/store';
import type { ProductPlugins } from '@plugins/install';
import type { PhoneWindow } from '@plugins/phone-plugins';
import { ShellLanguageService } from '@session/auth/shell-language.service';
import { LumenoCommon } from '@shell/common';
import { LumenoCommonHelperService, LumenoPersistenceService } from '@shell/common/client';
import { DataKeys, Products } from '@shell/common/constants';
import { outlineForLog } from '@shell/common/log-outline';
import { b64EncodeAnyJSON } from '@shell/common/utilities';
import { firstValueFrom } from 'rxjs';
import { toMobileDeviceInfo, type MobileDeviceInfo, type ShellDeviceInfo } from './mobile-device-info';
import type { SecondaryAuthOutcome } from './post-logon-records';
import { VlqLocalAuthService } from './vlq-local-auth.service';
import { initSession, type WorkforceSessionRecord } from './workforce-session';

const { DATA, UTIL } = LumenoCommon;
const SENDER = SenderName.ZUV_AUTH_FLOW;

/** User-data key that tells the workforce product's pages whether the company requires extended authentication. */
const EXTENDED_AUTHENTICATION_KEY = 'velquist.extendedAuthentication';
const LOGON_PROFILE_KEY = 'lumeno.logonProfile';

/** What the workforce product requires after it has signed its user on. */
@Injectable({ providedIn: 'root' })
export class VelquistPostLogonService {
  private readonly page = inject<Window & PhoneWindow & ProductPlugins>(pageWindow);
  private readonly store = inject(Store);
  private readonly logger = inject(LoggerService);
  private readonly translation = inject(TranslationService);
  private readonly alertController = inject(AlertController);
  private readonly vlqLocalAuth = inject(VlqLocalAuthService);
  private readonly shellLanguage = inject(ShellLanguageService);
  private readonly lumenoPersistenceService = inject(LumenoPersistenceService);
  private readonly lumenoCommonHelperService = inject(LumenoCommonHelperService);

  /** For companies with only the workforce product, after the user has signed on at the product's own page. */
  async executeVlqPostLogon(tenant: LumenoTenant): Promise<SecondaryAuthOutcome> {
    const refused = { hasVocoraIntegration: false, success: false };
    const signOn = await this.takeSignOn();
    if (!signOn) {
      this.signOnAgain();
      return refused;
    }
    const { tokens, startupData } = signOn;
    if (!(await this.localAuth(startupData))) return refused;

    const velquistID = String(startupData.userDetails.userId);
    // Must be first, because the shell stores all later values for this user.
    await firstValueFrom(
      this.lumenoPersistenceService.upsertUser({ velquistID, tenantName: tenant.name, loginTimeMS: Date.now() }),
    );
    const changedTenant = this.updateCurrentTenantWithVocora(startupData, tenant);
    if (changedTenant) {
      await firstValueFrom(this.lumenoPersistenceService.upsertTenant(changedTenant)).catch((error: unknown) =>
        this.logger.warn('[vlqPostLogon]: the company’s messaging product is not stored', { error }),
      );
    }
    await Promise.all([this.shellLanguage.store(), this.openSession(tenant, signOn, velquistID)]);
    return { vlqAccessToken: tokens, hasVocoraIntegration: Boolean(startupData.communicationsConfig), success: true };
  }

  /** Stores what the shell's other pages and the phone need to know of a workforce session. */
  async openSession(tenant: LumenoTenant, { tokens, startupData }: WorkforceSignOn, personName: string): Promise<void> {
    const server = tenant.attributes.velquist?.vanityUrl ?? '';
    const personId = String(startupData.userDetails.userId);
    // Don't wait: nothing else depends on the registration.
    void this.sendMobileDeviceInfo(server, startupData);
    await Promise.all([
      this.upsertUserData(tokens, startupData),
      this.initSession(server, { name: 'Lumeno' }, { personId, personName }),
    ]);
  }

  /** False if the user had to confirm their identity and didn't. */
  async localAuth({ logonProfile }: WorkforceStartupData): Promise<boolean> {
    const type = logonProfile?.localAuthenticationTypeForLogon?.toLowerCase() as WorkforceLocalAuthentication;
    let result: unknown;
    if (type === 'biometric') result = await this.vlqLocalAuth.executeLocalAuthBio();
    else if (type === 'any') result = await this.vlqLocalAuth.executeLocalAuthAny();
    else return true;

    const { status, msg } = (result ?? {}) as { status?: unknown; msg?: string };
    if (status === true) return true;
    void this.handleAlertDialogPrompt({
      header: this.translation.instant('mobile.lumeno.velquist.biometricsFailHeader'),
      message: msg ?? this.translation.instant('mobile.lumeno.velquist.biometricsFailMessage'),
      button: this.translation.instant('pellora.OK'),
    });
    return false;
  }

  async handleAlertDialogPrompt({ header, message, button }: Record<'header' | 'message' | 'button', string>) {
    const handler = () => this.page.ZuvWebView?.clearSession();
    const alert = await this.alertController.create({ header, message, buttons: [{ text: button, handler }] });
    await alert.present();
    await alert.onDidDismiss();
    this.signOnAgain();
  }

  async upsertUserData(tokens: VelquistAuthTokens, { userDetails, logonProfile }: WorkforceStartupData) {
    const { accessToken, refreshToken, expiresInSeconds } = tokens;
    const values = {
      [DataKeys.VLQ.tokens]: { accessToken, refreshToken, expiresInSeconds },
      [EXTENDED_AUTHENTICATION_KEY]: { enabled: logonProfile?.configuredForMobileExtendedAuthentication },
      [LOGON_PROFILE_KEY]: { userId: String(userDetails.userId), logonProfile },
    };
    try {
      await Promise.all(
        Object.entries(values).map(([key, value]) =>
          DATA.setUserData(this.page, SENDER, { key, value: b64EncodeAnyJSON(value) }),
        ),
      );
    } catch (error) {
      this.logger.error('[vlqPostLogon]: Failed to set user data via LumenoCommon ', { context: { error } });
    }
  }

  /** The company, with the messaging product that its workforce product works with. Null if there is none. */
  updateCurrentTenantWithVocora({ communicationsConfig }: WorkforceStartupData, tenant: LumenoTenant) {
    if (!communicationsConfig) return null;
    this.logger.info('[vlqPostLogon]: Communication config with startup data', {
      context: outlineForLog(communicationsConfig),
    });
    const { tenantId, vanityUrl } = communicationsConfig;
    const changed: LumenoTenant = structuredClone(tenant);
    changed.products = [...new Set([...changed.products, Products.VOCORA])];
    changed.attributes.vocora = { tenantId, vanityUrl };
    return changed;
  }

  async initSession(
    server: string,
    mobileAppData: WorkforceSessionRecord['mobileAppData'],
    credentialsData: WorkforceSessionRecord['credentialsData'],
  ): Promise<void> {
    try {
      const isOrganizationalDevice = false;
      await initSession(this.page, {
        appID: 'ZuvLumeno',
        server,
        isOrganizationalDevice,
        mobileAppData,
        credentialsData,
      });
      this.logger.info('[vlqPostLogon]: Init Session Success!');
    } catch (error) {
      this.logger.error('[vlqPostLogon]: InitSession call failed. Context: ', { error });
    }
  }

  async sendMobileDeviceInfo(server: string, { userDetails }: WorkforceStartupData): Promise<void> {
    try {
      const { data } = await UTIL.getDeviceInfo(this.page, SENDER);
      const body = JSON.stringify(this.transformDeviceInfoDataFormat(data as ShellDeviceInfo, userDetails.userId));
      const url = server + WorkforcePath.deviceInfo;
      const response = await DATA.httpRequest(this.page, SENDER, { url, method: 'PUT', configData: { body } });
      this.logger.debug('[vlqPostLogon]: Device info response: ', { context: outlineForLog(response) });
    } catch (error) {
      this.logger.error('[vlqPostLogon]: Device info error. Context: ', { context: { error } });
    }
  }

  transformDeviceInfoDataFormat(deviceInfo: ShellDeviceInfo, personId: number): MobileDeviceInfo {
    return toMobileDeviceInfo(deviceInfo, personId);
  }

  /** Reads and deletes what the product's sign-on page has stored in the shell, because it has tokens in it. */
  private async takeSignOn(): Promise<WorkforceSignOn | null> {
    const signOn = await firstValueFrom(
      this.lumenoCommonHelperService.getUserData<WorkforceSignOn>(WORKFORCE_SIGN_ON_KEY),
    );
    if (signOn) await DATA.deleteUserData(this.page, SENDER, { key: WORKFORCE_SIGN_ON_KEY });
    return signOn;
  }

  /** Users of such a company sign on at the product's own page. */
  private signOnAgain(): void {
    // With the address of this page, `TenantAssociationEffects` would think that they have just signed on.
    this.page.history.replaceState(null, '', this.page.location.pathname);
    this.store.dispatch(NavPopToLogin());
    this.store.dispatch(TenantActions.LoadCurrentTenantLumeno());
  }
}
