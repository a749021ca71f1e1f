/**
 * What our pages and the workforce product's server agree on. Paths follow the company's workforce address directly.
 * Plain data, shared with the server that answers it: no framework imports in this file.
 */
export const WorkforcePath = {
  /**
   * POST `WorkforceSignOnRequest`; answers `WorkforceSignOn` and opens the web session that the product's pages and
   * its other addresses need. 401 when the main product's token does not count.
   */
  signOn: '/mobileapp/signon',
  /** Where a sign-in at the workforce product itself ends; the page hands `WorkforceSignOn` to the shell. */
  signOnDone: '/mobileapp/authdone',
  deviceInfo: '/mobileapp/deviceinfo',
} as const;

export interface WorkforceSignOnRequest {
  /** Access token of the main product. */
  accessToken: string;
}

export interface VelquistAuthTokens {
  accessToken: string;
  refreshToken: string;
  expiresInSeconds: number;
}

export interface WorkforceSignOn {
  tokens: VelquistAuthTokens;
  startupData: WorkforceStartupData;
}

export interface WorkforceStartupData {
  userDetails: { userId: number };
  logonProfile?: {
    localAuthenticationTypeForLogon: WorkforceLocalAuthentication;
    configuredForMobileExtendedAuthentication: boolean;
    [member: string]: unknown;
  };
  /** Present when the company's workforce product works together with the messaging product. */
  communicationsConfig?: { tenantId: string; vanityUrl: string };
}

/** The window message with which the page at `signOnDone` tells the shell that it can go on. */
export interface WorkforceSignOnMessage {
  source: 'velquist';
  action: 'signOnDone';
  /** Name and address for the shell's tenant record. */
  name: string;
  vanityUrl: string;
  signOn: WorkforceSignOn;
}

/** Shell user data under which the sign-in app finds the `WorkforceSignOn` that such a page has handed over. */
export const WORKFORCE_SIGN_ON_KEY = 'velquist.signOn';

/** Whether the user has to unlock the phone to go on; compared in lower case. */
export type WorkforceLocalAuthentication = 'notrequired' | 'biometric' | 'any';
