/*
 * Answers the commands of the product's scripts: offline sessions and punches, unlocking, tracing,
 * wireless location and maps. Most state is one JSON database in the phone's storage, which
 * `useDatabase` loads and saves around each piece of work; map chunks stay in memory until the map
 * is launched. Expected problems come back as answers with `status: false`, so the call itself
 * still succeeds. A session has to be set before punches or other per-person values can be written
 * or read.
 */
import {
  DatabaseCommand,
  UtilityAction,
  type NewOfflinePunch,
  type OfflinePunch,
  type OfflineSession,
  type ProductAnswer,
} from '@plugins/velquist/commands';
import type { Phone } from '../phone-device';
import { cookies } from './cookies';
import type { PluginPage, PluginService } from './plug-in';

/** The native part of the workforce product's plug-in. The page's part is the product's own scripts. */

interface Database {
  /**
   * Null when nobody is signed in.
   */
  session: OfflineSession | null;
  /**
   * Keeps people after their session has ended, so that they can still be listed by server.
   */
  people: OfflineSession[];
  /** By person. */
  punches: Record<string, OfflinePunch[]>;
  /** By command and person. */
  values: Record<string, string>;
}

const DATABASE = 'workforce.database';
/**
 * Server 'S' and person '7' give 'S 7'. `getValue` builds the same key by hand for its list of
 * people with punches, so both must change together.
 */
const personKey = ({ serverUrl, personId }: OfflineSession) => `${serverUrl} ${personId}`;
/**
 * The value travels as JSON text: false becomes 'false', while undefined stays undefined.
 */
const answer = (value?: unknown, msg = 'Done.'): ProductAnswer => ({
  status: true,
  value: value === undefined ? undefined : JSON.stringify(value),
  msg,
});
const refuse = (msg: string): ProductAnswer => ({ status: false, msg });

/** Runs `work` on the database, saves the changes, and returns the result. */
function useDatabase<T>(phone: Phone, work: (database: Database) => T): T {
  const kept = phone.storage.get(DATABASE);
  const database: Database = kept
    ? (JSON.parse(kept) as Database)
    : { session: null, people: [], punches: {}, values: {} };
  // `work` has to be synchronous, because the database is saved as soon as it returns. If it
  // throws, nothing is saved.
  const result = work(database);
  phone.storage.set(DATABASE, JSON.stringify(database));
  return result;
}

/** Callers pass records as JSON text or as objects. */
function readRecord<T>(value: unknown): Partial<T> | null {
  if (typeof value !== 'string') return value as Partial<T> | null;
  // Empty text means no record, as does the text 'null'.
  return value ? (JSON.parse(value) as Partial<T>) : null;
}

/**
 * Missing texts become empty, and a punch is valid unless its flag is exactly 'yes'. An empty
 * record therefore saves a valid punch with the current time.
 */
function savePunch(database: Database, { punchXferJson = '', punchLocationData = '', ...punch }: NewOfflinePunch) {
  if (!database.session) return refuse('There is no session.');
  (database.punches[personKey(database.session)] ??= []).push({
    punchValid: punch.punchXyzzyMorlInvalid !== 'yes',
    punchTime: Date.now(),
    punchXferJson,
    punchLocationData,
  });
  return answer(undefined, 'Punch saved.');
}

function setValue(database: Database, command: string, value: unknown): ProductAnswer {
  const { session } = database;
  if (command === DatabaseCommand.CURRENT_SESSION) {
    const next = readRecord<OfflineSession>(value);
    // A null record passes this check on purpose of the next line: it ends the session.
    if (next && (!next.serverUrl || !next.personId)) return refuse('A session needs a server and a person.');
    database.session = next as OfflineSession | null;
    if (database.session) {
      const key = personKey(database.session);
      // Removing the old entry first keeps one entry per person and moves the latest to the end.
      // With A and B stored, a new session for A gives B, A.
      database.people = [...database.people.filter(person => personKey(person) !== key), database.session];
    }
    return answer(undefined, database.session ? 'Session set.' : 'Session ended.');
  }
  // Setting the session is handled above, since it is the one command that works without a
  // session.
  if (!session) return refuse('There is no session.');
  if (command === DatabaseCommand.OFFLINE_PUNCHES) return savePunch(database, readRecord<NewOfflinePunch>(value) ?? {});
  // Deletes the punches of the current person only, whatever `value` holds.
  if (command === DatabaseCommand.DELETE_OFFLINE_PUNCHES) delete database.punches[personKey(session)];
  else database.values[`${command} ${personKey(session)}`] = JSON.stringify(value);
  return answer();
}

function getValue(database: Database, command: string, criteria: unknown): ProductAnswer {
  const { session, people, punches } = database;
  const { serverUrl } = readRecord<OfflineSession>(criteria) ?? {};
  // Leaves out the server's URL, which the caller has already given as the criterion.
  const peopleOf = (server?: string) =>
    people.filter(person => person.serverUrl === server).map(({ personId, personName }) => ({ personId, personName }));
  switch (command) {
    case DatabaseCommand.CURRENT_SESSION:
      return session ? answer(session) : refuse('There is no session.');
    case DatabaseCommand.ALL_SERVER_URLS:
      // The set reduces several people on one server to a single entry.
      return answer([...new Set(people.map(person => person.serverUrl))].map(url => ({ serverUrl: url })));
    case DatabaseCommand.ALL_USERNAMES:
      return answer(peopleOf(serverUrl));
    case DatabaseCommand.USERS_WITH_OFFLINE_PUNCHES:
      // People without a list and people with an empty one are both left out.
      return answer(peopleOf(serverUrl).filter(({ personId }) => punches[`${serverUrl} ${personId}`]?.length));
  }
  if (!session) return refuse('There is no session.');
  // No punches is a normal answer with an empty list, unlike the other values, which are refused
  // when nothing is stored.
  if (command === DatabaseCommand.OFFLINE_PUNCHES) return answer(punches[personKey(session)] ?? []);
  // Already JSON text since `setValue`, so it is returned directly; `answer` would encode it a
  // second time.
  const value = database.values[`${command} ${personKey(session)}`];
  return value === undefined ? refuse(`Nothing is stored under ${command}.`) : { status: true, value };
}

/**
 * Serves both the string and the object actions, because `readRecord` accepts either form.
 */
const setValues: PluginService[string] = ([command, value], { phone }) =>
  useDatabase(phone, database => setValue(database, String(command), value));
const getValues: PluginService[string] = ([command, criteria], { phone }) =>
  useDatabase(phone, database => getValue(database, String(command), criteria));

export const databaseAccess: PluginService = {
  setStringValues: setValues,
  getStringValues: getValues,
  setObjectValues: setValues,
  getObjectValues: getValues,
  // Properties are stored outside the database under their own paths, so they need no session and
  // aren't tied to a person.
  setStringPropertyValue([command, key, value], { phone }) {
    phone.storage.set(`workforce.${String(command)}.${String(key)}`, String(value));
    return { status: true, msg: 'Property set.' };
  },
  // A property that was never set reads as empty text, not as a refusal.
  getStringPropertyValue: ([command, key], { phone }) => ({
    status: true,
    value: phone.storage.get(`workforce.${String(command)}.${String(key)}`) ?? '',
  }),
};

export const offlinePunch: PluginService = {
  // The transfer is encoded here because `savePunch` keeps it as text.
  submitPunch: ([transfer], { phone }) =>
    useDatabase(phone, database => savePunch(database, { punchXferJson: JSON.stringify(transfer) })),
  /** Returns the person's punches and deletes them. */
  uploadPunches: (_, { phone }) =>
    useDatabase(phone, database => {
      // The answer holds the punches as text, so deleting them afterwards doesn't change it.
      // Without a session it is a refusal and nothing is deleted.
      const punches = getValue(database, DatabaseCommand.OFFLINE_PUNCHES, null);
      if (punches.status && database.session) delete database.punches[personKey(database.session)];
      return punches;
    }),
  getPunches: (_, { phone }) =>
    useDatabase(phone, database => getValue(database, DatabaseCommand.OFFLINE_PUNCHES, null)),
};

/**
 * Failure and cancellation both give `status: false`; the call doesn't throw.
 */
const proveByBiometrics: PluginService[string] = (_, { phone }): ProductAnswer =>
  phone.settings.biometrics === 'success' ? { status: true } : { status: false };

export const localAuth: PluginService = {
  bioAuth: proveByBiometrics,
  async anyAuth(args, call): Promise<unknown> {
    // The phone's code is offered only when there are no biometrics. A failed or cancelled
    // biometric check isn't followed by the question.
    if (call.phone.settings.biometrics !== 'none') return proveByBiometrics(args, call);
    const choice = await call.phone.screen.ask({
      title: 'Unlock with the code of this phone',
      message: String(args[0]),
      buttons: { right: 'Right code', wrong: 'Cancel' },
    });
    return { status: choice === 'right' };
  },
};

const TRACING = 'workforce.tracing';

export const utilities: PluginService = {
  performCommand([command], { phone }) {
    // A missing command leaves `action` undefined, which ends in the refusal at the bottom.
    const { action } = readRecord<{ action: string }>(command) ?? {};
    switch (action) {
      case UtilityAction.EXTENDED_AUTH_CHECK:
        return answer(false, 'No extended authentication is needed.');
      case UtilityAction.CLEAR_ALL_TOKENS:
        return answer(undefined, 'Tokens cleared.');
      case UtilityAction.OPTIN_DIALOG:
        return answer({
          canShowOptinDialog: phone.settings.notifications === 'undecided',
          currentPermissionSetting: phone.settings.notifications,
          notificationOptinCounter: 0,
        });
      case UtilityAction.TRACE_MENU_OPTIONS:
        // Offers only what fits the stored state: stopping and sharing while tracing is on,
        // otherwise starting.
        return answer(phone.storage.get(TRACING) ? ['STOP_TRACE', 'SHARE_TRACE'] : ['START_TRACE']);
      case UtilityAction.START_TRACE:
        phone.storage.set(TRACING, 'on');
        return answer(undefined, 'Tracing started.');
      case UtilityAction.STOP_TRACE:
        phone.storage.delete(TRACING);
        return answer(undefined, 'Tracing stopped.');
      case UtilityAction.SHARE_TRACE:
        return answer(undefined, 'Trace shared.');
      default:
        return refuse(`There is no command ${String(action)}.`);
    }
  },
};

/**
 * Shared with the Wi-Fi plug-in, so both report the same network.
 */
export const WIFI = { ssid: 'Standin Office', bssid: '02:00:00:00:00:01' };

export const wifiLocation: PluginService = {
  performCommand([command], { phone }) {
    const { action, value } = readRecord<{ action: string; value: string }>(command) ?? {};
    if (action === 'ADDR_FORMAT') {
      // Kept in the phone's storage, where later 'WIFI_LOC' commands look it up.
      phone.storage.set('workforce.addressFormat', String(value));
      return answer();
    }
    if (action !== 'WIFI_LOC') return refuse(`There is no command ${String(action)}.`);
    if (!phone.settings.online) return refuse('There is no wireless network.');
    // With 'AF_DASH', a part such as 02:00 is sent as 02-00; any other format, or none, keeps the
    // colons.
    const hasDashes = phone.storage.get('workforce.addressFormat') === 'AF_DASH';
    return answer({ ssid: WIFI.ssid, bssid: hasDashes ? WIFI.bssid.replaceAll(':', '-') : WIFI.bssid });
  },
};

/** Chunks of map data, by map id and position. */
const mapData = new Map<string, string[]>();

export const punchMap: PluginService = {
  saveDataChunk([mapId, sequenceId, , chunk]) {
    const pieces = mapData.get(String(mapId)) ?? [];
    // Placed by position, so chunks may arrive in any order: 'b' at 1 and then 'a' at 0 join to
    // 'ab'. A repeated position replaces the earlier chunk.
    pieces[Number(sequenceId)] = String(chunk);
    mapData.set(String(mapId), pieces);
    return answer();
  },
  async launchMap([mapId], { phone }) {
    const data = mapData.get(String(mapId))?.join('');
    if (data === undefined) return refuse('There is no data for this map.');
    // The chunks are used up before they are parsed, so each launch needs them to be sent again,
    // even after a failure.
    mapData.delete(String(mapId));
    JSON.parse(data); // The call fails if the chunks aren't valid JSON.
    await phone.screen.ask({
      title: 'Punch map',
      message: `The phone would now draw a map from ${data.length} characters of data.`,
      buttons: { close: 'Close' },
    });
    return answer();
  },
};

/** The workforce product's web pages keep their session in cookies. */
export function installWorkforceWebView({ window, exec }: PluginPage): void {
  window.ZuvWebView = { clearSession: () => exec(null, null, 'ZuvWebView', 'clearSession') };
}

/**
 * Clears the cookies through the shared `cookies` object, not through the page that made the call.
 */
export const workforceWebView: PluginService = { clearSession: () => cookies.clear() };
