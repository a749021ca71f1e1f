/** What the app and the workforce product's framed pages agree on. Plain data, shared with the stand-in server. */

export const PZR_IFRAME_SOURCE = 'tovira';
export const PZR_FILE_EXPORT_ACTION = 'exportFile';
export const PZR_UNIVERSAL_LINK_ACTION = 'launchUniversalLink';
/** Stands in the history for a layer that the frame opened without an address. */
export const LAYER_WITHOUT_URL = 'navigation-to-layer-without-url';
/** A capability in "handlerReady": the frame keeps track of its layers itself. */
export const FULL_BACK_NAVIGATION = 'fullBackNavigation';
/** Query parameter with which a page leaves its header to the app, and talks to it. */
export const EMBEDDED_PARAMETER = 'embedded';

export const FramePath = {
  /** A page without content that needs no session: it signs in and out, and relays API calls. */
  session: '/embedded/session',
  /** GET `PzrSignInAnswer` */
  startup: '/embedded/startup',
  /** GET {`menus`} */
  menu: '/embedded/getMenuItems',
  /** GET `PzrPunchSetup` */
  punchSetup: '/embedded/punchSetup',
  /** GET `PzrTimeZone` */
  timeZone: '/embedded/timeZone',
  /** POST {`punches`: `PzrUploadedPunch`[]}, answers `PzrUploadAnswer`. A punch that comes again is taken once. */
  offlinePunches: '/embedded/offlinePunches',
} as const;

export interface PzrIframeMessage {
  action?: string;
  requestId?: unknown;
  source?: string;
  [field: string]: unknown;
}

export interface PzrReply<Result = unknown> extends PzrIframeMessage {
  result?: Result;
}

/** Of "goBack" and "doUnload". `atStart`: there was no step left to go back. */
export type PzrNavigationReply = PzrReply<{ cancel?: unknown; atStart?: unknown } | null>;

export interface PzrFileExport extends PzrIframeMessage {
  /** `content` is Base64. */
  data?: { fileName?: string; mimeType?: string; content?: string };
}

export interface PzrMapMessage extends PzrIframeMessage {
  data?: { type?: string; mapData?: unknown };
}

export interface PzrLinkMessage extends PzrIframeMessage {
  /** With `auth` the user is only signed in to the messaging product; without a `deeplink` its start page opens. */
  data?: { deeplink?: string; tenantId?: string; vanityUrl?: string; auth?: Record<string, unknown> };
}

export interface PzrPermission {
  name: string;
  actions: string[];
}

export interface PzrSignInAnswer {
  userName: string;
  serverTime: string | number;
  userDetails: { userId: number | string; firstName: string; lastName: string };
  logonProfile: { configuredForMobileExtendedAuthentication: boolean; localAuthenticationTypeForPunch: string };
  facps: { permissions: PzrPermission[] };
  communicationsConfig?: { tenantId: string; vanityUrl: string };
  hasPunchTile?: boolean;
  knownPlacesInMap?: boolean;
  xsrf?: string;
}

export interface PzrPunch {
  /** The wall clock of the place of work. */
  punchDtm: string;
  timeZone?: { name: string };
  transferString?: string;
  orgJob?: { name: string };
  comments?: unknown[];
  edits?: unknown[];
  exceptions?: unknown[];
  geoLocation?: {
    geoLocationData?: { latitude?: number; longitude?: number; knownPlace?: string; wifi?: string };
  };
}

export interface PzrTransfer {
  transferString: string;
  displayName?: string;
}

export interface PzrPunchSetup {
  lastPunch: PzrPunch | null;
  /** Milliseconds since 1970. */
  lastPunchTime: number | null;
  transfers: PzrTransfer[];
}

export interface PzrOffsetTransition {
  dateTimeBefore: string;
  dateTimeAfter: string;
  offsetBefore: { totalSeconds: number };
  offsetAfter: { totalSeconds: number };
}

export interface PzrTimeZone {
  serverTime: string | number;
  offsetSeconds: number;
  transitions: PzrOffsetTransition[];
}

export interface PzrUploadedPunch {
  /** When the phone stored it, in milliseconds since 1970. */
  id: number;
  punchDtm: string;
  isClockTrusted: boolean;
  transferString?: string;
  cancelDeductions?: boolean;
  location?: { latitude: number; longitude: number } | { unavailable: true };
}

export interface PzrUploadAnswer {
  /** `errorCode` is there when some punches were not taken; `accepted` holds the ids of the others. */
  offlineSyncResult?: { accepted?: number[]; errorCode?: string | null };
}
