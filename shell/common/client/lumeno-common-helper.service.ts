import { filter, finalize, fromEvent, map, merge, Observable, ReplaySubject, share } from 'rxjs';
import { FireEvents } from '../constants';
import { LumenoStorageKey } from '../storage-keys';
import type { EventBusMessage, ValueAnswerData } from '../types';
import { b64DecodeText, b64EncodeAnyJSON } from '../utilities';
import { EventBusAction } from './event-bus-action';
import type { EventBusService } from './event-bus.service';
import type { ClientLogger } from './logger';
import type { LumenoPersistenceService } from './lumeno-persistence.service';

/** The claims of the signed-in user's access or id token. */
export interface UserAuthToken {
  username: string;
  [claim: string]: unknown;
}

interface DataNotice {
  key: string;
  value?: string;
}

/** Reads, writes and watches the values stored in the shell. */
export class LumenoCommonHelperService {
  private readonly watches = new Map<string, Observable<unknown>>();

  constructor(
    private readonly window: Window,
    private readonly eventBusService: EventBusService,
    private readonly lumenoPersistenceService: LumenoPersistenceService,
    private readonly logger: ClientLogger,
  ) {}

  /** A value of the signed-in user, or null if nothing is stored. */
  getUserData<Value>(key: string): Observable<Value | null> {
    return this.lumenoPersistenceService.getUserData<Value>(key);
  }

  /** The current value, and the new one after every change by any web view. Null if nothing is stored. */
  watchUserData<Value>(key: string): Observable<Value | null> {
    let watch = this.watches.get(key);
    if (!watch) this.watches.set(key, (watch = this.openWatch(key)));
    return watch as Observable<Value | null>;
  }

  /** Stores a value of the signed-in user. */
  setUserData({ key, value }: { key: string; value: unknown }): void {
    const data = { key, value: b64EncodeAnyJSON(value ?? null) };
    this.eventBusService.postSuccessResponseMessage<ValueAnswerData>(EventBusAction.SetUserData, data).subscribe({
      error: error => this.logger.error(`LumenoCommonHelperService: could not store the user data "${key}"`, { error }),
    });
  }

  /** A value for all users, or null if nothing is stored. */
  getGlobalData<Value>(key: string): Observable<Value | null> {
    return this.lumenoPersistenceService.getGlobalData<Value>(key);
  }

  /** Stores a value for all users. */
  setGlobalData({ key, value }: { key: string; value: unknown }): void {
    // The persistence service has already logged the error.
    this.lumenoPersistenceService.setGlobalData(key, value ?? null).subscribe({ error: () => undefined });
  }

  /** What the stored tokens say about the user, again after every new token. */
  getCurrentUserAuthToken(): Observable<UserAuthToken> {
    type StoredToken = { value?: string | null } | null;
    type StoredTokens = { accessToken?: StoredToken; idToken?: StoredToken };
    const tokens = [LumenoStorageKey.TOV_AUTH_TOKENS, LumenoStorageKey.COMMON_ZUV_AUTHN_TOKENS];
    return merge(...tokens.map(key => this.watchUserData<StoredTokens>(key))).pipe(
      // Not every access token can be read.
      map(stored => userOf(stored?.accessToken?.value) ?? userOf(stored?.idToken?.value)),
      filter(user => user !== null),
    );
  }

  /** Tells the shell that the user is signing out. */
  signOut(): void {
    this.eventBusService.postMessageWithoutResponse(EventBusAction.SignOut);
  }

  /** All subscribers of a key share one subscription in the shell, which ends with the last of them. */
  private openWatch(key: string): Observable<unknown> {
    const notices = fromEvent<CustomEvent<EventBusMessage<DataNotice> | null>>(this.window.document, 'ZUVEvent').pipe(
      // Not through the event bus, which could take a notice for the answer to the request that opened the watch.
      map(event => event.detail),
      filter(message => message?.action === FireEvents.GET_USER_DATA_SUB_RESPONSE && message.data?.key === key),
      map(message => this.decode(key, message?.data?.value)),
    );
    return new Observable(subscriber => {
      const subscription = notices.subscribe(subscriber);
      this.eventBusService.postMessageWithoutResponse(FireEvents.GET_USER_DATA_SUB, undefined, { key });
      return subscription;
    }).pipe(
      finalize(() =>
        this.eventBusService.postMessageWithoutResponse(FireEvents.CANCEL_USER_DATA_SUB, undefined, { key }),
      ),
      share({ connector: () => new ReplaySubject(1) }),
    );
  }

  private decode(key: string, value: string | undefined): unknown {
    if (!value) return null;
    try {
      return JSON.parse(b64DecodeText(value));
    } catch (error) {
      this.logger.error(`LumenoCommonHelperService: the user data "${key}" cannot be read`, { error });
      return null;
    }
  }
}

function userOf(token: string | null | undefined): UserAuthToken | null {
  const payload = token?.split('.')[1];
  if (!payload) return null;
  try {
    const claims = JSON.parse(b64DecodeText(payload.replaceAll('-', '+').replaceAll('_', '/')));
    return claims.sub ? { ...claims, username: claims.username ?? claims.preferred_username ?? claims.sub } : null;
  } catch {
    return null;
  }
}
