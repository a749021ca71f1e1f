/**
 * The requests to the workforce product's server. Paths follow the company's workforce address.
 * Plain data without framework imports, because the stand-in server uses this file, too.
 */
export const WorkforcePath = {
  /**
   * POST `WorkforceSignOnRequest`, returns `WorkforceSignOn`. Opens the web session for the product's pages and its
   * other endpoints. 401 if the main product's token isn't valid.
   */
  signOn: '/mobileapp/signon',
  /** The last page of a sign-in at the workforce product itself. It passes `WorkforceSignOn` to the shell. */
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
  /** Only if the company's workforce product works together with the messaging product. */
  communicationsConfig?: { tenantId: string; vanityUrl: string };
}

/** The window message from the page at `signOnDone` to the shell. */
export interface WorkforceSignOnMessage {
  source: 'velquist';
  action: 'signOnDone';
  /** For the shell's tenant record. */
  name: string;
  vanityUrl: string;
  signOn: WorkforceSignOn;
}

/** The shell's user-data key for this `WorkforceSignOn`, which the sign-in app reads. */
export const WORKFORCE_SIGN_ON_KEY = 'velquist.signOn';

/** Whether the user has to unlock the phone first. Not case-sensitive. */
export type WorkforceLocalAuthentication = 'notrequired' | 'biometric' | 'any';
