import { DatabaseCommand, type OfflinePunch } from '@plugins/velquist/commands';
import { answerOf } from '@plugins/velquist/database';
import { FramePath, PZR_IFRAME_SOURCE, type PzrTimeZone } from '../workforce-frame-api';
import { getThroughFrame } from './api-calls';
import type { PzrOfflinePerson } from './records';
import { saveOfflinePunches, type PunchChoices, type SaveResult } from './save-punches';
import { database, getCurrentSession, librarySettings, valueOf } from './session';
import { getOfflinePunches, storePunch } from './stored-punches';

export interface PzrOfflineUser {
  personId: string | number;
  personName: string;
}

export interface PzrServerPunches {
  serverUrl: string;
  punches: OfflinePunch[];
}

/** The plug-in sets a punch's time when it stores it, so we can't wait long for the position. */
const POSITION_OPTIONS: PositionOptions = { enableHighAccuracy: true, maximumAge: 60_000, timeout: 5000 };

async function proveIdentity(authType: string): Promise<void> {
  const type = authType.toLowerCase();
  if (type === 'notrequired') return;
  const action = type === 'biometric' ? 'bioAuth' : 'anyAuth';
  const answer = await answerOf((...callbacks) =>
    window.morlekLocalAuth![action](librarySettings.punchPrompt(), ...callbacks),
  );
  if (!answer.status) throw answer;
}

const readPosition = () =>
  new Promise<{ latitude: number; longitude: number } | null>(resolve =>
    navigator.geolocation.getCurrentPosition(
      ({ coords: { latitude, longitude } }) => resolve({ latitude, longitude }),
      () => resolve(null),
      POSITION_OPTIONS,
    ),
  );

/** Stores punches in the plug-in's database while there is no network. */
export class OfflinePunchWrapper {
  private frameWindow?: Window;
  private appId = PZR_IFRAME_SOURCE;
  /** Person ids are only unique per server: this is the server whose users were listed last. */
  private serverUrl = '';

  setIframeWindow(frameWindow: Window): void {
    this.frameWindow = frameWindow;
  }

  setAppID(appId: string): void {
    this.appId = appId;
  }

  async getOfflineUsers(serverUrl: string): Promise<PzrOfflineUser[]> {
    this.serverUrl = serverUrl;
    return valueOf(await database.getAllUsersByServer(serverUrl));
  }

  /** Stores what the session's person needs to punch while the server can't be reached. */
  async saveOfflinePerson(person: PzrOfflinePerson): Promise<void> {
    valueOf(await database.set(DatabaseCommand.OFFLINE_DATA, person));
  }

  async setOfflineSession(personId: string): Promise<PzrOfflinePerson> {
    const current = await getCurrentSession().catch(() => null);
    const serverUrl = this.serverUrl || (current?.serverUrl ?? '');
    if (current?.personId !== personId || current.serverUrl !== serverUrl) {
      const user = (await this.getOfflineUsers(serverUrl)).find(user => String(user.personId) === personId);
      if (!user) throw new Error('The person has never signed in on this phone.');
      valueOf(await database.setCurrentSession({ serverUrl, personId, personName: user.personName }));
    }
    return valueOf(await database.get(DatabaseCommand.OFFLINE_DATA));
  }

  /** The punch is stored even without a position. If one is required, the server is told that there was none. */
  async doOfflinePunch(
    cancelDeductions: boolean,
    transfer: string | null | undefined,
    readsLocation: boolean,
    expectsLocation: boolean,
    authType: string,
  ): Promise<unknown> {
    await proveIdentity(authType);
    const location = (readsLocation && (await readPosition())) || (expectsLocation && { unavailable: true });
    const choices: PunchChoices = { transferString: transfer ?? undefined, cancelDeductions };
    const answer = await storePunch({
      punchXferJson: JSON.stringify(choices),
      punchLocationData: location ? JSON.stringify(location) : '',
    });
    if (!answer.status) throw answer;
    return answer;
  }

  async submitOfflinePunches(): Promise<SaveResult> {
    const { frameWindow, appId } = this;
    if (!frameWindow) throw new Error('There is no frame to upload through.');
    const { serverUrl } = await getCurrentSession();
    const zone = await getThroughFrame<PzrTimeZone>(frameWindow, serverUrl, FramePath.timeZone);
    const { serverTime, transitions, offsetSeconds } = zone;
    return saveOfflinePunches(serverTime, frameWindow, appId, navigator.language, transitions, offsetSeconds);
  }

  /** Only returns the punches of the session's person: the plug-in never returns those of others. */
  async getAllOfflinePunches(): Promise<PzrServerPunches[]> {
    const { serverUrl } = await getCurrentSession();
    const punches = valueOf<OfflinePunch[]>(await getOfflinePunches({ serverTime: Date.now() }));
    return punches.length ? [{ serverUrl, punches }] : [];
  }
}
