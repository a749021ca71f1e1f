import { DOCUMENT, DestroyRef, Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  AuthActions,
  LoggerService,
  appSenderName,
  pageWindow,
  runningInLumeno,
  syncStorageKey,
} from '@frame/contracts';
import { SecureStorageService, StorageService } from '@frame/storage';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { LumenoCommon, b64DecodeText, b64EncodeAnyJSON, type ValueAnswerData } from '@shell/common';
import { EventBusAction, EventBusService } from '@shell/common/client';
import {
  auditTime,
  catchError,
  concatMap,
  filter,
  first,
  firstValueFrom,
  from,
  fromEvent,
  ignoreElements,
  map,
  merge,
  of,
  ReplaySubject,
  Subject,
  switchMap,
  take,
  throwError,
  timeout,
  type Observable,
  type Subscription,
} from 'rxjs';
import { AppStateRestored, PersistedState, valueAt, type StateRecord } from './persisted-state';

/** How long changes are collected before they are stored, in milliseconds. */
const SAVE_DELAY = 500;
/** How long the start waits for the shell, in milliseconds. */
const SHELL_TIMEOUT = 15_000;

/**
 * Saves parts of the store for the app's next start: inside the shell in its user data, outside in the device's storage
 * and secure storage. Two apps share one record, so each reads it before it writes, and changes only its own paths.
 */
@Injectable({ providedIn: 'root' })
export class StateSyncService {
  private readonly store = inject<Store<object>>(Store);
  private readonly actions = inject(Actions);
  private readonly persisted = inject(PersistedState);
  private readonly storage = inject(StorageService);
  private readonly secureStorage = inject(SecureStorageService);
  private readonly page = inject(pageWindow);
  private readonly sender = inject(appSenderName);
  private readonly eventBusService = inject(EventBusService);
  private readonly logger = inject(LoggerService);
  private readonly document = inject(DOCUMENT);
  private readonly runningInLumeno = inject(runningInLumeno, { optional: true }) ?? false;
  private readonly syncStorageKey = syncStorageKey;
  private readonly state = this.store.selectSignal(state => state);
  private readonly restored = new ReplaySubject<true>(1);
  private readonly saveRequests = new Subject<() => void>();
  private saving?: Subscription;

  /** Emits once the stored state is in the store. */
  readonly stateRestored$: Observable<true> = this.restored.asObservable();

  constructor() {
    this.store.pipe(takeUntilDestroyed()).subscribe(state => this.persisted.noteFirstValues(state));
    inject(DestroyRef).onDestroy(() => this.saving?.unsubscribe());
  }

  /** Puts the stored state into the store, then stores all changes. Call it once at the start. */
  async restore(): Promise<void> {
    const [state, secureState, overrides] = await Promise.all([
      firstValueFrom(this.fetchState()),
      this.fetchSecureState(),
      this.getLumenoStateOverrides(),
    ]);
    this.persisted.restore({ ...state, ...secureState, ...overrides });
    this.store.dispatch(AppStateRestored());
    this.saveChanges();
    this.restored.next(true);
  }

  /** Stores all changes at once. Wait for it before you leave the page. */
  async storeChanges(): Promise<void> {
    if (this.saving) await new Promise<void>(done => this.saveRequests.next(done));
  }

  /** The stored state without its secure part. Never fails: if it can't be read, it is empty. */
  fetchState(): Observable<StateRecord> {
    if (this.runningInLumeno) {
      return this.fetchStateForLumeno().pipe(
        catchError(error => {
          this.reportToLumeno('Error fetching synced nonsecure state from Lumeno persistence', error);
          return of({});
        }),
      );
    }
    // Without any storage, `storageReady` would never emit.
    const storageFails = from(this.storage.init()).pipe(ignoreElements());
    return merge(this.storage.storageReady.pipe(first(Boolean)), storageFails).pipe(
      take(1),
      switchMap(() => this.storage.get<StateRecord>(this.syncStorageKey)),
      map(stored => stored ?? {}),
      catchError(error => {
        this.logger.error('Error fetching synced state storage', { error });
        return of({});
      }),
    );
  }

  /** The secure part of the stored state. Never fails, either. */
  async fetchSecureState(): Promise<StateRecord> {
    if (this.runningInLumeno) {
      try {
        return await this.fetchSecureStateForLumeno();
      } catch (error) {
        this.reportToLumeno('Error fetching synced state from Lumeno persistence', error);
        return {};
      }
    }
    try {
      return (await this.secureStorage.get<StateRecord>(this.syncStorageKey)) ?? {};
    } catch (error) {
      this.logger.error('Error fetching synced state from secure storage', { error });
      return {};
    }
  }

  fetchStateForLumeno(): Observable<StateRecord> {
    return this.readRecordFromLumeno(`${this.syncStorageKey}--nonsecure`);
  }

  fetchSecureStateForLumeno(): Promise<StateRecord> {
    return firstValueFrom(this.readRecordFromLumeno(`${this.syncStorageKey}--secure`));
  }

  /** Inside the shell, the values that the shell stores under their own keys. */
  async getLumenoStateOverrides(): Promise<StateRecord> {
    if (!this.runningInLumeno) return {};
    const kept = [...this.persisted.paths].flatMap(([path, { lumenoKey }]) => (lumenoKey ? [{ path, lumenoKey }] : []));
    const values = await Promise.all(
      kept.map(({ lumenoKey }) =>
        firstValueFrom(this.readFromLumeno(lumenoKey)).catch((error: unknown) => {
          this.reportToLumeno('Error fetching synced state from Lumeno persistence', error);
          return null;
        }),
      ),
    );
    return Object.fromEntries(kept.flatMap(({ path }, index) => (values[index] ? [[path, values[index]]] : [])));
  }

  private readRecordFromLumeno(key: string): Observable<StateRecord> {
    return this.readFromLumeno(key).pipe(map(stored => (stored ?? {}) as StateRecord));
  }

  /** A stored value or null. Has a long timeout, because the shell is slow while it starts all web views. */
  private readFromLumeno(key: string): Observable<unknown> {
    return this.eventBusService.isReady.pipe(
      first(Boolean),
      switchMap(() =>
        this.eventBusService.postSuccessResponseMessage<ValueAnswerData>(
          EventBusAction.GetUserData,
          { key },
          undefined,
          SHELL_TIMEOUT,
        ),
      ),
      timeout(SHELL_TIMEOUT),
      map(({ value }) => (value ? JSON.parse(b64DecodeText(value)) : null)),
    );
  }

  private reportToLumeno(message: string, error: unknown): void {
    this.logger.error(message, { error });
    const details = error instanceof Error ? error.message : error;
    LumenoCommon.UI.fatalError(this.page, this.sender, details).catch(() => undefined);
  }

  private saveChanges(): void {
    const pageIsLeft = fromEvent(this.document, 'visibilitychange').pipe(filter(() => this.document.hidden));
    // Store new tokens at once: if the page is reloaded now, it must find them, and not those of a user who has signed
    // out. When the page is being closed, it is too late.
    const tokensHaveChanged = this.actions.pipe(
      ofType(AuthActions.AuthTokensIssued, AuthActions.RefreshAccessTokenSuccess, AuthActions.DiscardAuthTokens),
    );
    const changes = merge(this.store.pipe(auditTime(SAVE_DELAY)), pageIsLeft, tokensHaveChanged);
    this.saving = merge(changes.pipe(map(() => undefined)), this.saveRequests)
      .pipe(concatMap(done => this.save().then(done)))
      .subscribe();
  }

  private async save(): Promise<void> {
    const startsAnew = this.persisted.hasForgotten && !this.runningInLumeno;
    const state = this.state();
    const changes = [...this.persisted.paths].flatMap(([path, { keys, isSecure, lumenoKey }]) => {
      const value = valueAt(state, keys);
      const { saved } = this.persisted;
      const hasChanged = saved.has(path) && (startsAnew || saved.get(path) !== value);
      return hasChanged && !(lumenoKey && this.runningInLumeno) ? [{ path, value, isSecure }] : [];
    });
    let isComplete = true;
    for (const secure of [false, true]) {
      const part = changes.filter(({ isSecure }) => isSecure === secure);
      if (!part.length && !startsAnew) continue;
      const values = Object.fromEntries(part.map(({ path, value }) => [path, value]));
      try {
        if (this.runningInLumeno) await this.writeToLumeno(values, secure);
        else await this.writeToDevice(values, secure ? this.secureStorage : this.storage, startsAnew);
        part.forEach(({ path, value }) => this.persisted.saved.set(path, value));
      } catch (error) {
        // Go on with the secure storage, which may work. The next change tries again.
        isComplete = false;
        this.logger.error('StateSyncService: could not store the state', { error });
      }
    }
    if (startsAnew && isComplete) this.persisted.hasForgotten = false;
  }

  private async writeToLumeno(values: StateRecord, isSecure: boolean): Promise<void> {
    const key = `${this.syncStorageKey}--${isSecure ? 'secure' : 'nonsecure'}`;
    const stored = await firstValueFrom(
      // Replace a record that can't be read, otherwise the state would never be stored again.
      this.readRecordFromLumeno(key).pipe(
        catchError(error => (isUnreadable(error) ? of({}) : throwError(() => error))),
      ),
    );
    const value = b64EncodeAnyJSON({ ...stored, ...values });
    await firstValueFrom(this.eventBusService.postSuccessResponseMessage(EventBusAction.SetUserData, { key, value }));
  }

  /** @param startsAnew true: also deletes what other parts of the apps have stored for the last user */
  private async writeToDevice(
    values: StateRecord,
    storage: StorageService | SecureStorageService,
    startsAnew: boolean,
  ): Promise<void> {
    const stored = startsAnew ? {} : await storage.get<StateRecord>(this.syncStorageKey);
    await storage.set(this.syncStorageKey, { ...stored, ...values });
  }
}

/** Whether the stored text isn't JSON or Base64. Other errors don't mean that it is damaged. */
const isUnreadable = (error: unknown): boolean => error instanceof SyntaxError || error instanceof DOMException;
