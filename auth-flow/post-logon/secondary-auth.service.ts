import { Injectable, inject } from '@angular/core';
import { type AuthTokens, type VelquistAuthTokens } from '@frame/contracts';
import { TenantDataService } from '@session/tenant';
import { EventBusAction, EventBusService } from '@shell/common/client';
import { Products } from '@shell/common/constants';
import type { ProductId } from '@shell/common/lumeno-tenant';
import { b64EncodeJSON } from '@shell/common/utilities';
import { filter, firstValueFrom, timeout } from 'rxjs';
import type { PrimaryAuthData, SecondaryAuthData } from './post-logon-records';

/** The longest that the sign-in waits for the messaging product, in milliseconds. */
const MESSAGING_TIMEOUT = 15_000;

/** Waits for the messaging product, which signs in by itself with the shell's tokens and reports through the shell. */
@Injectable({ providedIn: 'root' })
export class SecondaryAuthService {
  private readonly tenants = inject(TenantDataService);
  private readonly eventBusService = inject(EventBusService);

  /** Whether the main product works together with the messaging product. */
  async hasVocoraTovIntegration(): Promise<boolean> {
    return Boolean(await firstValueFrom(this.tenants.getCurrentTenantVocoraVanityUrl()));
  }

  getTovVocoraPrimaryAuthRequestPayload({ accessToken, refreshToken }: AuthTokens): PrimaryAuthData {
    return messagingRequest('tov', { accessToken, refreshToken });
  }

  getVlqVocoraPrimaryAuthRequestPayload(tokens: VelquistAuthTokens | undefined): PrimaryAuthData {
    return messagingRequest('velquist', { accessToken: tokens?.accessToken, refreshToken: tokens?.refreshToken });
  }

  /** Resolves once the messaging product is signed in. Rejects if that fails or it doesn't answer. */
  async subscribeSecondaryAuth(products: readonly ProductId[]): Promise<void> {
    if (!products.includes(Products.VOCORA)) throw new Error('The company has no messaging product.');
    const { data } = await firstValueFrom(
      this.eventBusService.fromMessage<SecondaryAuthData>(EventBusAction.SecondaryAuthDone).pipe(
        filter(message => message.data?.product === Products.VOCORA),
        timeout(MESSAGING_TIMEOUT),
      ),
    );
    if (!data?.success) throw new Error(data?.error || 'The messaging product refused the sign-in.');
  }
}

/** The messaging product expects both tokens in one string. */
const messagingRequest = (product: 'tov' | 'velquist', tokens: object): PrimaryAuthData => ({
  products: [Products.VOCORA],
  tokens: { [product]: { accessToken: b64EncodeJSON(tokens) } },
});
