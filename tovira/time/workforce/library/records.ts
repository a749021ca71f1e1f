import type { PzrPermission, PzrPunch, PzrSignInAnswer, PzrTransfer } from '../workforce-frame-api';

export interface PzrSessionInfo {
  serverUrl: string;
  fullURL: string;
  personId: string;
  personName: string;
  userName: string;
  serverTime: string | number;
  offlineUser: boolean;
  mobileExtras: {
    extendedAuth: boolean;
    punchLocalAuth: string;
    hasPunchTile?: boolean;
    vocora?: { tenantId?: string; vanityUrl?: string };
    xsrf?: string;
    knownPlacesInMap?: boolean;
  };
}

export interface PzrOfflineData {
  canPunchOffline: boolean;
  canCancelDeductions: boolean;
  mustShareLocation: boolean;
  localAuthType: string;
  lastUserPunch: {
    localTime: string;
    localTimeFormatted: string;
    timeZone?: string;
    transferString?: string;
    epochTimeMS: number | null;
  } | null;
  mruTransfers: { value: string; label: string }[];
}

export interface PzrOfflinePerson {
  personId: string;
  userName: string;
  personName: string;
  offlineData: PzrOfflineData;
}

export interface PzrPunchSummary {
  dateTime: string;
  dateMilliseconds: number;
  timeZone: string;
  transfer: string;
  location: { latitude: number; longitude: number } | null;
  hasComments: boolean;
  commentsCount: number;
  hasEdits: boolean;
  hasExceptions: boolean;
  exceptionsCount: number;
  geofenceMethod: 'WIFI' | 'KNOWN_PLACE' | 'GPS' | 'NONE';
  jobName: string;
  knownPlaceName: string;
}

const OFFLINE_PUNCH = 'EMPLOYEE_OFFLINE_MOBILE_PUNCH';

/** Formats a wall-clock time unchanged, whatever the device's time zone. */
export function formatUtcDateAndTime(dateTime: string, locales: string[] = []): { date: string; time: string } {
  const instant = new Date(`${dateTime}Z`);
  if (Number.isNaN(instant.getTime())) return { date: dateTime, time: '' };
  const format = (parts: Intl.DateTimeFormatOptions) => {
    const options = { ...parts, timeZone: 'UTC' };
    try {
      return instant.toLocaleString(locales, options);
    } catch {
      return instant.toLocaleString([], options); // The locale is not a valid language tag.
    }
  };
  return {
    date: format({ year: 'numeric', month: 'numeric', day: 'numeric' }),
    time: format({ hour: 'numeric', minute: 'numeric' }),
  };
}

/** If several entries have the same name, the last one counts. */
export function isAllowed(permissions: readonly PzrPermission[], name: string): boolean {
  const named = permissions.filter(permission => permission.name === name);
  return named.at(-1)?.actions.includes('ALLOWED') ?? false;
}

export function buildPzrSessionInfo(answer: PzrSignInAnswer, serverUrl: string): PzrSessionInfo {
  const { userDetails, logonProfile, facps, serverTime, userName } = answer;
  return {
    serverUrl,
    fullURL: serverUrl,
    personId: String(userDetails.userId),
    personName: `${userDetails.lastName}, ${userDetails.firstName}`,
    userName,
    serverTime,
    offlineUser: isAllowed(facps.permissions, OFFLINE_PUNCH),
    mobileExtras: {
      extendedAuth: logonProfile.configuredForMobileExtendedAuthentication,
      punchLocalAuth: logonProfile.localAuthenticationTypeForPunch ?? 'notrequired',
    },
  };
}

export function buildOfflinePerson(
  { personId, userName, personName, mobileExtras }: PzrSessionInfo,
  transfers: readonly PzrTransfer[],
  permissions: readonly PzrPermission[],
  lastPunch: PzrPunch | null,
  localAuthType: string,
  epochTimeMS: number | null,
  localTimeFormatted: string,
): PzrOfflinePerson {
  const offlineData: PzrOfflineData = {
    canPunchOffline: isAllowed(permissions, OFFLINE_PUNCH) && mobileExtras.hasPunchTile !== false,
    canCancelDeductions: isAllowed(permissions, 'TS_CANCEL_MEAL_DEDUCTS'),
    mustShareLocation: isAllowed(permissions, 'EMPLOYEE_LOCATION_RECORD_DATA'),
    localAuthType,
    lastUserPunch: lastPunch && {
      localTime: lastPunch.punchDtm,
      localTimeFormatted,
      timeZone: lastPunch.timeZone?.name,
      transferString: lastPunch.transferString,
      epochTimeMS,
    },
    mruTransfers: transfers.map(({ transferString, displayName }) => ({
      value: transferString,
      label: displayName ?? transferString,
    })),
  };
  return { personId, userName, personName, offlineData };
}

export function buildPunchSummary(punch: PzrPunch): PzrPunchSummary {
  const { punchDtm, comments = [], edits = [], exceptions = [] } = punch;
  const [day, clock] = punchDtm.split('T');
  const { latitude, longitude, knownPlace = '', wifi } = punch.geoLocation?.geoLocationData ?? {};
  const location = latitude === undefined || longitude === undefined ? null : { latitude, longitude };
  const { date, time } = formatUtcDateAndTime(`${day}T${clock?.replace(/[Z+-].*/, '') ?? '00:00'}`);
  return {
    dateTime: clock ? `${date} ${time}` : date,
    dateMilliseconds: Date.parse(clock && !/[Z+-]/.test(clock) ? `${punchDtm}Z` : punchDtm),
    timeZone: punch.timeZone?.name ?? '',
    transfer: punch.transferString ?? '',
    location,
    hasComments: comments.length > 0,
    commentsCount: comments.length,
    hasEdits: edits.length > 0,
    hasExceptions: exceptions.length > 0,
    exceptionsCount: exceptions.length,
    geofenceMethod: wifi ? 'WIFI' : knownPlace ? 'KNOWN_PLACE' : location ? 'GPS' : 'NONE',
    jobName: punch.orgJob?.name ?? '',
    knownPlaceName: knownPlace,
  };
}
