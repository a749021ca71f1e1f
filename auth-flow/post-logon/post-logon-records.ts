import type { AuthTokens, LumenoTenant, VelquistAuthTokens } from '@frame/contracts';
import type { ProductId } from '@shell/common/lumeno-tenant';

/** What "primaryAuthDone" tells the shell: who is signed in, and with what the others can sign in. */
export interface PrimaryAuthData {
  products: ProductId[];
  tokens: Partial<Record<'tov' | 'velquist', { accessToken?: string }>>;
}

/** What "secondaryAuthDone" tells the shell, and the shell the app. */
export interface SecondaryAuthData {
  product: ProductId;
  success: boolean;
  error?: string;
}

/** How the sign-in to the workforce product ended. */
export interface SecondaryAuthOutcome {
  vlqAccessToken?: VelquistAuthTokens;
  /** The workforce product works together with the messaging product. */
  hasVocoraIntegration: boolean;
  success: boolean;
  errorMsg?: string;
}

/** What the main product's own step gets. */
export interface MainProductSession {
  tenant: LumenoTenant;
  tokens: AuthTokens;
}
