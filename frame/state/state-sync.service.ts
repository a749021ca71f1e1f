import { DOCUMENT, DestroyRef, Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  AuthActions,
  LoggerService,
  SenderName,
  TenantActions,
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
  NEVER,
  ReplaySubject,
  Subject,
  switchMap,
  take,
  takeUntil,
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
 * Saves parts of the store for the app's next start.
 *
 * In a browser, the values of a session are in the secure storage, of which each tab has its own, and the device's values
 * in the storage that all tabs share.
 *
 * Inside the shell, all web views share one record in the user data. The sign-in app writes it anew for each session
 * (`beginRecord`), then the product app stores its changes until the user signs out. Other pages only read it.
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
  private readonly isProductApp = this.sender === SenderName.ZUV_TOV;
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
    if (this.runningInLumeno) this.persisted.restore({ ...state, ...secureState, ...overrides });
    else this.persisted.restore(secureState, state);
    this.store.dispatch(AppStateRestored());
    if (!this.runningInLumeno || this.isProductApp) this.saveChanges();
    this.restored.next(true);
  }

  /** Outside the shell, stores all changes at once. Wait for it before you leave the page. */
  async storeChanges(): Promise<void> {
    if (this.saving && !this.runningInLumeno) await new Promise<void>(done => this.saveRequests.next(done));
  }

  /**
   * For the sign-in app inside the shell, once the shell knows the user: a new session begins with these paths' values
   * alone. If the last session goes on, as after a restart, its record stays.
   */
  async beginRecord(paths: readonly string[]): Promise<void> {
    if (this.persisted.hasForgotten) await this.replaceRecord(paths);
  }

  /** For the sign-in app inside the shell: deletes everything in the user's record but these paths' values. */
  async replaceRecord(paths: readonly string[]): Promise<void> {
    if (!this.runningInLumeno) return;
    const state = this.state();
    const write = (secure: boolean) => {
      const part = paths.filter(path => this.persisted.paths.get(path)?.isSecure === secure);
      const values = part.map(path => [path, valueAt(state, path.split('.'))]);
      return this.setInLumeno(Object.fromEntries(values) as StateRecord, secure);
    };
    try {
      await Promise.all([write(false), write(true)]);
    } catch (error) {
      this.logger.error('StateSyncService: could not replace the user’s record', { error });
    }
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
    return this.readRecordFromLumeno(recordKey(false));
  }

  fetchSecureStateForLumeno(): Promise<StateRecord> {
    return firstValueFrom(this.readRecordFromLumeno(recordKey(true)));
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
    // Inside the shell, the record may be that of the next user as soon as this one has signed out.
    const sessionEnds = this.runningInLumeno
      ? this.actions.pipe(ofType(AuthActions.Logout, AuthActions.NoSessionAfterRestore, TenantActions.ClearTenant))
      : NEVER;
    this.saving = merge(changes.pipe(map(() => undefined)), this.saveRequests)
      .pipe(
        takeUntil(sessionEnds),
        concatMap(done => this.save().then(done)),
      )
      .subscribe();
  }

  private async save(): Promise<void> {
    const { persisted, runningInLumeno } = this;
    const startsAnew = persisted.hasForgotten;
    const state = this.state();
    const values = [...persisted.paths].flatMap(([path, place]) => {
      const value = valueAt(state, place.keys);
      const isKnown = persisted.saved.has(path) && !(runningInLumeno && place.lumenoKey);
      return isKnown ? [{ path, value, hasChanged: persisted.saved.get(path) !== value, ...place }] : [];
    });
    const changes = values.filter(({ hasChanged }) => hasChanged);
    const store = async (part: typeof values, write: (record: StateRecord) => Promise<unknown>) => {
      if (!part.length) return true;
      try {
        await write(Object.fromEntries(part.map(({ path, value }) => [path, value])));
        return true;
      } catch (error) {
        // Go on with the rest, which may work. The next change tries again.
        this.logger.error('StateSyncService: could not store the state', { error });
        return false;
      }
    };
    const noteSaved = (part: typeof values) => part.forEach(({ path, value }) => persisted.saved.set(path, value));

    if (runningInLumeno) {
      for (const secure of [false, true]) {
        const part = changes.filter(({ isOfSession, isSecure }) => isOfSession && isSecure === secure);
        if (await store(part, record => this.changeInLumeno(record, secure))) noteSaved(part);
      }
      return;
    }
    const forAllTabs = changes.filter(({ isForAllTabs }) => isForAllTabs);
    if (await store(forAllTabs, record => changeIn(this.storage, record))) {
      noteSaved(forAllTabs.filter(({ isOfSession }) => !isOfSession));
    }
    const ofSession = (startsAnew ? values : changes).filter(({ isOfSession }) => isOfSession);
    const write = (record: StateRecord) =>
      startsAnew ? this.secureStorage.set(this.syncStorageKey, record) : changeIn(this.secureStorage, record);
    if (!(await store(ofSession, write))) return;
    noteSaved(ofSession);
    if (startsAnew) persisted.hasForgotten = false;
  }

  private async changeInLumeno(values: StateRecord, isSecure: boolean): Promise<void> {
    const stored = await firstValueFrom(
      // Replace a record that can't be read, otherwise the state would never be stored again.
      this.readRecordFromLumeno(recordKey(isSecure)).pipe(
        catchError(error => (isUnreadable(error) ? of({}) : throwError(() => error))),
      ),
    );
    await this.setInLumeno({ ...stored, ...values }, isSecure);
  }

  private setInLumeno(record: StateRecord, isSecure: boolean): Promise<unknown> {
    const data = { key: recordKey(isSecure), value: b64EncodeAnyJSON(record) };
    return firstValueFrom(this.eventBusService.postSuccessResponseMessage(EventBusAction.SetUserData, data));
  }
}

/** The shell's user-data key of one part of the record. */
const recordKey = (isSecure: boolean): string => `${syncStorageKey}--${isSecure ? 'secure' : 'nonsecure'}`;

async function changeIn(storage: StorageService | SecureStorageService, values: StateRecord): Promise<void> {
  await storage.set(syncStorageKey, { ...(await storage.get<StateRecord>(syncStorageKey)), ...values });
}

/** Whether the stored text isn't JSON or Base64. Other errors don't mean that it is damaged. */
const isUnreadable = (error: unknown): boolean => error instanceof SyntaxError || error instanceof DOMException;
