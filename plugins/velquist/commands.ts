/**
 * Commands of the workforce product's services on the phone. Every answer is a `ProductAnswer`, and values are JSON.
 */

export interface ProductAnswer {
  status: boolean;
  /** JSON text, on success. */
  value?: string;
  msg?: string;
}

/**
 * For `setObjectValues` and `getObjectValues` of `morlekDatabase`. The value or the criteria is the JSON of a record.
 */
export const DatabaseCommand = {
  /** Set and get the `OfflineSession` in use; an empty value ends it. */
  CURRENT_SESSION: 'CURRENT_SESSION',
  /** Get: [{`serverUrl`}], every server that a user of this phone had a session with. */
  ALL_SERVER_URLS: 'ALL_SERVER_URLS',
  /** Get, by {`serverUrl`}: [{`personId`, `personName`}]. */
  ALL_USERNAMES: 'ALL_USERNAMES',
  /** Set: add a `NewOfflinePunch` for the session's person. Get, by {`serverTime`}: their `OfflinePunch` list. */
  OFFLINE_PUNCHES: 'OFFLINE_PUNCHES',
  /** Set: remove the punches of the session's person. */
  DELETE_OFFLINE_PUNCHES: 'DELETE_OFFLINE_PUNCHES',
  /** Get, by {`serverUrl`}: [{`personId`, `personName`}]. */
  USERS_WITH_OFFLINE_PUNCHES: 'USERS_WITH_OFFLINE_PUNCHES',
  /** Set and get any value of the session's person. */
  OFFLINE_DATA: 'OFFLINE_DATA',
  OFFLINE_PATH: 'OFFLINE_PATH',
  FACP: 'FACP',
  MRU_TRANSFERS: 'MRU_TRANSFERS',
  LAST_PUNCH_TS: 'LAST_PUNCH_TS',
} as const;

/** For `setStringPropertyValue` and `getStringPropertyValue`: texts shared by all users of the phone. */
export const GLOBAL_PROPERTY = 'GLOBAL_PROPERTY';

export interface OfflineSession {
  serverUrl: string;
  personId: string;
  personName: string;
  [field: string]: unknown;
}

export interface NewOfflinePunch {
  punchXferJson?: string;
  punchLocationData?: string;
  /** "yes" when the phone's clock cannot be trusted. */
  punchXyzzyMorlInvalid?: string;
}

export interface OfflinePunch {
  punchValid: boolean;
  /** Milliseconds since the epoch. */
  punchTime: number;
  punchXferJson: string;
  punchLocationData: string;
}

/** `action` of the "Utilities" commands that read. */
export const UtilityAction = {
  EXTENDED_AUTH_CHECK: 'EXTENDED_AUTH_CHECK',
  CLEAR_ALL_TOKENS: 'CLEAR_ALL_TOKENS',
  /** {`canShowOptinDialog`, `currentPermissionSetting`, `notificationOptinCounter`} */
  OPTIN_DIALOG: 'OPTIN_DIALOG',
  /** Names of the trace actions that are possible now. */
  TRACE_MENU_OPTIONS: 'TRACE_MENU_OPTIONS',
  START_TRACE: 'START_TRACE',
  STOP_TRACE: 'STOP_TRACE',
  SHARE_TRACE: 'SHARE_TRACE',
} as const;
