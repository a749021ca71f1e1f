import { Injectable, inject } from '@angular/core';
import {
  LoggerService,
  WorkforcePath,
  type LumenoTenant,
  type WorkforceSignOn,
  type WorkforceSignOnRequest,
} from '@frame/contracts';
import { joinUrl } from '@frame/http';
import { AuthDataService } from '@session/auth';
import { EventBusAction, EventBusService, LumenoPersistenceService } from '@shell/common/client';
import type { ShellHttpRequest, ShellHttpResponse } from '@shell/common/types';
import { b64DecodeText } from '@shell/common/utilities';
import { firstValueFrom } from 'rxjs';
import type { SecondaryAuthOutcome } from './post-logon-records';
import { VelquistPostLogonService } from './velquist-post-logon.service';

/** How long to wait for the workforce product's answer, in milliseconds. */
const SIGN_ON_TIMEOUT = 15_000;

class SignOnRefused extends Error {}

const answered = (status: number) => `The workforce product answered ${status}.`;

/** Signs a user of the main product in to the company's workforce product. */
@Injectable({ providedIn: 'root' })
export class TovquistAuthService {
  private readonly logger = inject(LoggerService);
  private readonly auth = inject(AuthDataService);
  private readonly eventBus = inject(EventBusService);
  private readonly velquistPostLogon = inject(VelquistPostLogonService);
  private readonly lumenoPersistenceService = inject(LumenoPersistenceService);

  /** Never fails: the user can still use the other products. */
  async executeSecondaryAuth(tenant: LumenoTenant): Promise<SecondaryAuthOutcome> {
    try {
      const signOn = await this.signOn(tenant.attributes.velquist?.vanityUrl);
      const { tokens, startupData } = signOn;
      const tovID = (await firstValueFrom(this.auth.getAccessTokenSubject())) ?? '';
      const velquistID = String(startupData.userDetails.userId);
      const user = { tovID, velquistID, tenantName: tenant.name, loginTimeMS: Date.now() };
      await firstValueFrom(this.lumenoPersistenceService.upsertUser(user));
      // Don't wait for the answers: the shell stores these values before it handles the messages that follow.
      void this.velquistPostLogon.openSession(tenant, signOn, tovID);
      return { vlqAccessToken: tokens, hasVocoraIntegration: Boolean(startupData.communicationsConfig), success: true };
    } catch (error) {
      this.logger.warn('TovquistAuthService: the workforce product did not sign the user in', { error });
      const { message, msg = message } = error as { message?: string; msg?: string };
      const mayWorkLater = !(error instanceof SignOnRefused);
      return { hasVocoraIntegration: false, success: false, errorMsg: msg, mayWorkLater };
    }
  }

  /** Sent through the shell, so that all web views share the product's session. */
  private async signOn(vanityUrl: string | undefined): Promise<WorkforceSignOn> {
    if (!vanityUrl) throw new Error('The company has no workforce address.');
    // An expired one has just been renewed, if that was possible.
    const accessToken = (await firstValueFrom(this.auth.getTokens())).accessToken?.value ?? '';
    const request: WorkforceSignOnRequest = { accessToken };
    const httpRequest: ShellHttpRequest = {
      url: joinUrl(vanityUrl, WorkforcePath.signOn),
      method: 'POST',
      configData: {
        headers: [{ name: 'Content-Type', value: 'application/json' }],
        body: JSON.stringify(request),
      },
    };
    const { data } = await firstValueFrom(
      this.eventBus.postMessageWithSingleResponse<string>(
        EventBusAction.HttpRequest,
        httpRequest,
        undefined,
        SIGN_ON_TIMEOUT,
      ),
    );
    const { responseCode, body } = JSON.parse(b64DecodeText(data ?? '')) as ShellHttpResponse;
    if (responseCode >= 400 && responseCode < 500) throw new SignOnRefused(answered(responseCode));
    if (responseCode !== 200) throw new Error(answered(responseCode));
    return JSON.parse(body) as WorkforceSignOn;
  }
}
