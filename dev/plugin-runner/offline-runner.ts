import { DatabaseCommand, type OfflinePunch, type OfflineSession } from '@plugins/velquist/commands';
import { byId } from '../shared/dom';
import { DevServers } from '../shared/servers';
import { mlkDatabase, show, showMessage, showValue, valueOf } from './faces';

/** The selected index of a list without a selection. */
const NONE = 99;
const FROM_DATABASE = 'Response From Database';
const BOGUS_PATH = 'bogus/path-fail';

const testServer = (url: string, serverID: string) => ({ url, serverID, path: `${new URL(url).host}/offline` });
const SERVERS = new Map([
  ['S1', testServer(DevServers.workforce, 'Server01')],
  ['S2', testServer(DevServers.secondWorkforce, 'Server02')],
  ['99', { url: DevServers.unanswered, serverID: 'Server99', path: BOGUS_PATH }],
]);

type User = Pick<OfflineSession, 'personName' | 'personId'>;

const write = (id: string, text: string) => (byId(id).textContent = text);
const yesOrNo = (isOn: boolean) => (isOn ? 'YES' : 'NO');
const showLines = (lines: string[]) => show(lines.join('\n') || '(none)', FROM_DATABASE);
const lineOf = ({ personName, personId }: User) => `${personName} : ${personId}`;
const nextIndex = (index: number, list: unknown[]) => (index === NONE ? 0 : (index + 1) % list.length);

/** Tests the plug-in's database, which stores sessions, punches and values for working offline. */
export class OfflineRunner {
  private server = SERVERS.get('S1')!;
  /** Whether the server was found in the database. */
  private isDatabaseMode = false;
  private isOfflineSession = false;
  private wasDeviceReset = false;
  private clearsProperty = false;
  private punchCount = 0;
  private personName = '';
  private servers = { dburls: [] as string[], index: NONE };
  private users = { dbusers: [] as User[], index: NONE };

  /** @param key "S1", "S2", "99", or an address from the database */
  chooseServer(key: string): void {
    this.isDatabaseMode = !SERVERS.has(key);
    this.server = SERVERS.get(key) ?? { url: key, serverID: 'ServerDB', path: BOGUS_PATH };
    if (!this.isDatabaseMode) this.forgetUsers();
    for (const id of ['curr-server-01', 'curr-server-02', 'curr-server-03']) write(id, this.server.url);
  }

  toggleOffline(): void {
    write('offline-session', yesOrNo((this.isOfflineSession = !this.isOfflineSession)));
  }

  setDeviceReset(wasReset: boolean): void {
    write('device-reset', yesOrNo((this.wasDeviceReset = wasReset)));
  }

  async setSession(serverKey: string, personName: string, personId: string): Promise<void> {
    this.chooseServer(serverKey);
    if (!this.isOfflineSession) this.setDeviceReset(false);
    this.personName = personName;
    const answer = await mlkDatabase.setCurrentSession({
      serverUrl: this.server.url,
      personName,
      personId,
      offlineUser: 'true',
      serverTime: this.isOfflineSession ? '' : Date.now(),
    });
    if (answer.status) write('sess-user', personName);
    showMessage(answer);
  }

  async clearSession(): Promise<void> {
    const answer = await mlkDatabase.setCurrentSession(null);
    if (answer.status) write('sess-user', 'none');
    showMessage(answer);
  }

  async listServers(): Promise<void> {
    this.servers = { dburls: [], index: NONE };
    const records = valueOf<{ serverUrl: string }[]>(await mlkDatabase.getAllServerUrls());
    if (!records) return;
    this.servers.dburls = records.map(({ serverUrl }) => serverUrl);
    showLines(this.servers.dburls.map(url => `URL: ${url}`));
  }

  async listUsers(): Promise<void> {
    this.forgetUsers();
    const records = valueOf<User[]>(await mlkDatabase.getAllUsersByServer(this.server.url));
    if (!records) return;
    this.users.dbusers = records;
    showLines(records.map(lineOf));
  }

  toggleDbServer(): void {
    const { dburls, index } = this.servers;
    if (!dburls.length) return show('use GET_ALL_SERVER_URLS first', 'try again');
    this.servers.index = nextIndex(index, dburls);
    this.forgetUsers();
    this.chooseServer(dburls[this.servers.index]!);
  }

  toggleDbUser(): void {
    const { dbusers, index } = this.users;
    if (!dbusers.length) return show('use GET_ALL_USERNAMES first', 'try again');
    this.users.index = nextIndex(index, dbusers);
    write('db-user', dbusers[this.users.index]!.personName);
  }

  async setDbSession(): Promise<void> {
    const url = this.servers.dburls[this.servers.index];
    const user = this.users.dbusers[this.users.index];
    if (!url || !user) return show('choose a DB server and a DB user first', 'try again');
    await this.setSession(url, user.personName, user.personId);
  }

  async savePunch(): Promise<void> {
    if (this.isDatabaseMode) return show('no save with DB session', 'try again');
    if (!this.isOfflineSession) return show('no save with ONLINE session', 'try again');
    const label = `${this.server.serverID}-${this.personName}-${++this.punchCount}`;
    showMessage(
      await mlkDatabase.saveOfflinePunch({
        punchLocationData: `p-LOC-${label}`,
        punchXferJson: `p-XFER-${label}`,
        punchXyzzyMorlInvalid: this.wasDeviceReset ? 'yes' : '',
      }),
    );
  }

  async listPunches(): Promise<void> {
    const serverTime = this.wasDeviceReset ? 'punchUploadNoRevalidate' : Date.now();
    const punches = valueOf<OfflinePunch[]>(await mlkDatabase.getOfflinePunches({ serverTime }));
    if (!punches) return;
    this.punchCount = punches.length;
    showLines(
      punches.map(
        punch =>
          `valid: ${punch.punchValid}, time: ${punch.punchTime}\n` +
          `xfer: ${punch.punchXferJson}\nloc: ${punch.punchLocationData}\n`,
      ),
    );
  }

  async deletePunches(): Promise<void> {
    const answer = await mlkDatabase.deleteOfflinePunches();
    if (answer.status) this.punchCount = 0;
    showMessage(answer);
  }

  async listUsersWithPunches(): Promise<void> {
    const users = valueOf<User[]>(await mlkDatabase.getUsersWithOfflinePunchesForServer(this.server.url));
    if (users) showLines(users.map(lineOf));
  }

  /** Saves a sample value for one of the session's commands. */
  async setValue(command: string): Promise<void> {
    const samples: Record<string, object> = {
      [DatabaseCommand.OFFLINE_PATH]: { path: this.server.path },
      [DatabaseCommand.FACP]: { EMPLOYEE_OFFLINE_MOBILE_PUNCH: true, EMPLOYEE_LOCATION_RECORD_DATA: true },
      [DatabaseCommand.MRU_TRANSFERS]: { transfers: [`xfer-${this.server.serverID}-${this.personName}`] },
      [DatabaseCommand.LAST_PUNCH_TS]: { time: Date.now() },
    };
    showMessage(await mlkDatabase.set(command, { user: this.personName, ...samples[command] }));
  }

  async getValue(command: string): Promise<void> {
    showValue(await mlkDatabase.get(command, { user: this.personName }));
  }

  toggleClearProperty(): void {
    write('clear-prop', yesOrNo((this.clearsProperty = !this.clearsProperty)));
  }

  async setProperty(key: string): Promise<void> {
    const samples: Record<string, string> = {
      GLOBAL_LOCALE: navigator.language.replace('-', '_'),
      GLOBAL_SERVER_URL: this.server.url,
      GLOBAL_TENANT_ID: this.server.serverID,
    };
    showMessage(await mlkDatabase.setGlobalProperty(key, this.clearsProperty ? '' : samples[key]!));
  }

  private forgetUsers(): void {
    this.users = { dbusers: [], index: NONE };
    write('db-user', 'none');
  }
}
