import type { AuthTokens, LumenoTenant, VelquistAuthTokens } from '@frame/contracts';
import type { ProductId } from '@shell/common/lumeno-tenant';

/** The data of "primaryAuthDone": who has signed in, and the tokens with which the other products can sign in. */
export interface PrimaryAuthData {
  products: ProductId[];
  tokens: Partial<Record<'tov' | 'velquist', { accessToken?: string }>>;
}

/** The data of "secondaryAuthDone", to and from the shell. */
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
  /** The product hasn't refused the user, but couldn't be reached. */
  mayWorkLater?: boolean;
}

/** What the main product's own step needs. */
export interface MainProductSession {
  tenant: LumenoTenant;
  tokens: AuthTokens;
}

export interface MainProductOutcome {
  /**
   * The sign-in to other products needn't wait for it, but the shell must: it stores values for its current user. Never
   * fails.
   */
  companyInfoStored: Promise<unknown>;
}
