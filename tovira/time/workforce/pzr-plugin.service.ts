/*
 * Runs offline punches, the native map and messaging links, and logs how each one ended. Whatever
 * needs the framed page goes through `call`, which takes the session from `_currentSession$`,
 * waits for a limited time and returns a cold observable. The other offline methods ask the punch
 * wrapper directly and need no session. Reading users or a person turns a failure into an empty
 * list or null, while creating or listing punches passes the error on. The service never fills
 * `_currentSession$` itself: until a session is put there, `call` fails and the Vocora functions
 * are null.
 */
import { Injectable, inject } from '@angular/core';
import { LoggerService } from '@frame/contracts';
import { OpenUrlWindowService } from '@frame/navigation/open-url-window.service';
import { outlineForLog } from '@shell/common/log-outline';
import {
  BehaviorSubject,
  EMPTY,
  TimeoutError,
  catchError,
  defer,
  distinctUntilChanged,
  map,
  tap,
  timeout,
  type Observable,
} from 'rxjs';
import { abandonApiCalls } from './library/api-calls';
import { MapWrapper } from './library/map-wrapper';
import { OfflinePunchWrapper, type PzrOfflineUser, type PzrServerPunches } from './library/offline-punch-wrapper';
import type { PzrOfflineData, PzrOfflinePerson, PzrSessionInfo } from './library/records';
import { librarySettings } from './library/session';
import { authVocora, launchTileLink, type LinkAnswer } from './library/vocora-links';

interface PzrPluginSession {
  iframe: Window;
  pzrSessionInfo: PzrSessionInfo;
}

/**
 * In milliseconds, so one minute. When it runs out, only the observable fails; the promise behind
 * it isn't cancelled.
 */
const PLUGIN_TIMEOUT = 60_000;
const APP_ID = 'tovira';
const NAME = 'PzrPluginService:';

/** The workforce product's native plug-in: offline punches, the punch map and links into the messaging product. */
@Injectable({ providedIn: 'root' })
export class PzrPluginService {
  private readonly logger = inject(LoggerService);
  private readonly offline = new OfflinePunchWrapper();
  private readonly map = new MapWrapper();

  /**
   * Null means that there is no frame to talk to. It is a `BehaviorSubject` because `call` needs
   * the current value at once, without subscribing.
   */
  readonly _currentSession$ = new BehaviorSubject<PzrPluginSession | null>(null);
  /**
   * Sessions are compared by reference and before the mapping. A new session object therefore
   * emits even if it holds the same `pzrSessionInfo`, and setting the same object twice emits
   * once.
   */
  readonly currentPzrSession$ = this._currentSession$.pipe(
    distinctUntilChanged(),
    map(session => session?.pzrSessionInfo ?? null),
  );

  /**
   * Has to stay below `currentPzrSession$`, which `vocoraOperation` reads as soon as this field is
   * initialized. The vanity URL also serves as the deep link.
   */
  readonly openVocoraAppFn$ = this.vocoraOperation((tenantId, vanityUrl) =>
    this.openUniversalLink(vanityUrl, tenantId, vanityUrl),
  );

  constructor() {
    const windows = inject(OpenUrlWindowService);
    // `librarySettings` is a shared object outside dependency injection. The handler is in place
    // only once this service has been created.
    librarySettings.openPage = address => windows.openInSystemBrowser(address);
  }

  /**
   * The payload is kept in the emitted function and sent each time that is called. The function is
   * null unless the session has both a tenant and a vanity URL, although only the payload is sent.
   */
  authVocoraAppFn$(payload: Record<string, unknown>): Observable<(() => void) | null> {
    return this.vocoraOperation(() => this.authVocora(payload));
  }

  /**
   * Callers can't tell a failed read from a phone without offline users: both give an empty list.
   * Only the log shows the difference.
   */
  async getOfflineUsers(serverUrl: string): Promise<PzrOfflineUser[]> {
    try {
      const users = await this.offline.getOfflineUsers(serverUrl);
      this.logger.info(`${NAME} Get Offline Users Success! Users: ${users.length}`);
      return users;
    } catch (error) {
      this.logger.error(`${NAME} Get Offline Users Error! ServerURL: '${serverUrl}'`, { error });
      return [];
    }
  }

  async getOfflineUserOrNull(personId: string, serverUrl: string): Promise<PzrOfflineUser | null> {
    try {
      // The stored ID is converted first, so that a numeric 17 matches the person ID '17'.
      const user = (await this.getOfflineUsers(serverUrl)).find(user => String(user.personId) === personId) ?? null;
      const outcome = user ? 'found!' : 'is not an offline user!';
      this.logger.info(`${NAME} Get Offline User: Person ID '${personId}' ${outcome} `);
      return user;
    } catch (error) {
      this.logger.error(`${NAME} Get Offline User Error! PersonID: '${personId}'`, { error });
      return null;
    }
  }

  async setOfflineSessionOrNull(personId: string): Promise<PzrOfflinePerson | null> {
    try {
      const session = await this.offline.setOfflineSession(personId);
      this.logger.info(`${NAME} Set Offline Session Success! PersonID: '${personId}'`);
      return session;
    } catch (error) {
      this.logger.error(`${NAME} Set Offline Session Error! PersonID: '${personId}'`, { error });
      return null;
    }
  }

  /** What the phone has stored for punches without a connection, or null. @public */
  async getOfflineDataOrNull(personId: string): Promise<PzrOfflineData | null> {
    try {
      // This is the same wrapper call as in `setOfflineSessionOrNull`. Reading the data therefore
      // also sets the offline session to this person.
      const { offlineData } = await this.offline.setOfflineSession(personId);
      this.logger.info(`${NAME} Get Offline Data Success! PersonID: '${personId}'`);
      return offlineData;
    } catch (error) {
      this.logger.error(`${NAME} Get Offline Data Error! PersonID: '${personId}'`, { error });
      return null;
    }
  }

  /**
   * Nothing is caught or logged here, so the caller has to handle a rejected promise.
   */
  saveOfflinePerson(person: PzrOfflinePerson): Promise<void> {
    return this.offline.saveOfflinePerson(person);
  }

  async createOfflinePunch(
    cancelDeduct: boolean,
    transfer: string | null | undefined,
    mustShareLocation = false,
    authType = 'notrequired',
  ): Promise<void> {
    try {
      await this.offline.doOfflinePunch(cancelDeduct, transfer, mustShareLocation, mustShareLocation, authType);
      this.logger.info(`${NAME} Offline Punch Created!`);
    } catch (error) {
      this.logger.error(`${NAME} Create Offline Punch Error!`, { error });
      // Passed on, unlike in the methods that return null: a punch that wasn't created must not
      // look like one that was.
      throw error;
    }
  }

  async getOfflinePunches(): Promise<PzrServerPunches[]> {
    try {
      const servers = await this.offline.getAllOfflinePunches();
      this.logger.info(`${NAME} Get Offline Punches Success! Servers: ${servers.length}`);
      return servers;
    } catch (error) {
      this.logger.error(`${NAME} Get Offline Punches Error!`, { error });
      // An empty list would look as if no punches were waiting, so the caller gets the error.
      throw error;
    }
  }

  /**
   * Does nothing until it is subscribed to, and uploads again with each subscription. The count
   * may arrive as a number or as text: '3' becomes 3, and anything that doesn't parse becomes 0.
   * After a timeout the pending API calls are abandoned, but the subscriber still gets the error.
   */
  uploadOfflinePunches(): Observable<{ partialResult: boolean; count: number }> {
    return this.call('Upload Offline Punches', ({ iframe }) => {
      // Set before each upload, because the session may have a different frame by now than at the
      // last one.
      this.offline.setIframeWindow(iframe);
      this.offline.setAppID(APP_ID);
      return this.offline.submitOfflinePunches();
    }).pipe(
      // A call to a frame that doesn't respond would block every later upload.
      tap({ error: (error: unknown) => error instanceof TimeoutError && abandonApiCalls() }),
      map(({ is207, count }) => ({ partialResult: Boolean(is207), count: parseInt(String(count), 10) || 0 })),
    );
  }

  launchNativeMap(dataType: string, data: unknown): Observable<unknown> {
    return this.call('Launch Native Map', ({ iframe }) => {
      this.map.setMapVariables(iframe, false, APP_ID);
      return this.map.launchMapPlugin(dataType, data);
    });
  }

  openUniversalLink(deeplink: string, tenantId: string, vanityUrl: string): Observable<LinkAnswer> {
    this.logger.info(`${NAME} Opening Universal Link`);
    // The link doesn't use the session, but `call` still demands one and otherwise fails with
    // "Iframe not available".
    return this.call('Open Universal Link', () => launchTileLink(deeplink, tenantId, vanityUrl));
  }

  authVocora(payload: Record<string, unknown>): Observable<LinkAnswer> {
    this.logger.info(`${NAME} Auth Vocora`, { context: outlineForLog(payload) });
    // Without `this`, `authVocora` is the imported library function, not this method. After a
    // failure, which `call` has logged, the observable completes without a value, so subscribers
    // can't count on an answer.
    return this.call('Auth Vocora', () => authVocora(payload), '🎙 ').pipe(catchError(() => EMPTY));
  }

  private call<Answer>(
    name: string,
    run: (session: PzrPluginSession) => Promise<Answer>,
    successSign = '',
  ): Observable<Answer> {
    // Deferred so that the session is the one at the time of subscription, and a repeated
    // subscription runs the operation again. The error thrown for a missing session reaches the
    // subscriber, and the log, like any other failure.
    return defer(() => {
      const session = this._currentSession$.value;
      if (!session) throw new Error('Iframe not available');
      return run(session);
    }).pipe(
      timeout(PLUGIN_TIMEOUT),
      tap({
        next: answer => this.logger.info(`${NAME} ${successSign}${name} Success!`, { context: outlineForLog(answer) }),
        error: (error: unknown) => this.logger.error(`${NAME} ${name} Error!`, { error }),
      }),
    );
  }

  /**
   * Turns each session into a function that is ready to call, or null if there is nothing to open.
   * The tenant and vanity URL are fixed in that function, so callers should use the latest one
   * emitted.
   */
  private vocoraOperation(
    open: (tenantId: string, vanityUrl: string) => Observable<unknown>,
  ): Observable<(() => void) | null> {
    return this.currentPzrSession$.pipe(
      map(session => {
        if (!session) return null;
        const { tenantId, vanityUrl } = session.mobileExtras.vocora ?? {};
        // `JSON.stringify` leaves out undefined fields, so the log shows which part is missing:
        // `{}` means both.
        const link = JSON.stringify({ tenantId, vanityUrl });
        if (!tenantId || !vanityUrl) {
          this.logger.info(`${NAME} PzrSession does not have Vocora universal link: ${link}`);
          return null;
        }
        this.logger.info(`${NAME} Vocora universal link: ${link}`);
        // Failures are already logged.
        return () => void open(tenantId, vanityUrl).subscribe({ error: () => undefined });
      }),
    );
  }
}
