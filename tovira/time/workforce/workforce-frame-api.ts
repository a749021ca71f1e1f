/** What the app and the workforce product's framed pages agree on. Plain data, shared with the stand-in server. */

export const PZR_IFRAME_SOURCE = 'tovira';
export const PZR_FILE_EXPORT_ACTION = 'exportFile';
export const PZR_UNIVERSAL_LINK_ACTION = 'launchUniversalLink';
/** The history entry for a layer that the frame opened without an address. */
export const LAYER_WITHOUT_URL = 'navigation-to-layer-without-url';
/** A capability in "handlerReady": the frame keeps track of its layers itself. */
export const FULL_BACK_NAVIGATION = 'fullBackNavigation';
/** With this query parameter, a page lets the app show its header and exchanges messages with it. */
export const EMBEDDED_PARAMETER = 'embedded';

export const FramePath = {
  /** An empty page that needs no session. It signs the user in and out, and relays API calls. */
  session: '/embedded/session',
  /** GET `PzrSignInAnswer` */
  startup: '/embedded/startup',
  /** GET {`menus`} */
  menu: '/embedded/getMenuItems',
  /** GET `PzrPunchSetup` */
  punchSetup: '/embedded/punchSetup',
  /** GET `PzrTimeZone` */
  timeZone: '/embedded/timeZone',
  /** POST {`punches`: `PzrUploadedPunch`[]}; returns `PzrUploadAnswer`. After a lost answer, punches are sent again. */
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

/** The reply to "goBack" and "doUnload". */
export type PzrNavigationReply = PzrReply<{ cancel?: unknown } | null>;

export interface PzrFileExport extends PzrIframeMessage {
  /** `content` is Base64. */
  data?: { fileName?: string; mimeType?: string; content?: string };
}

export interface PzrMapMessage extends PzrIframeMessage {
  data?: { type?: string; mapData?: unknown };
}

export interface PzrLinkMessage extends PzrIframeMessage {
  /** `auth` only signs the user in to the messaging product. Without a `deeplink`, its start page opens. */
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
  logonProfile: { configuredForMobileExtendedAuthentication: boolean; localAuthenticationTypeForPunch: string | null };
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
  /** `errorCode` is there, even if it is null, if some of the punches were refused. */
  offlineSyncResult?: { errorCode?: string | null } | null;
}
