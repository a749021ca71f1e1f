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
  concatMap,
  defer,
  filter,
  first,
  firstValueFrom,
  fromEvent,
  map,
  merge,
  NEVER,
  ReplaySubject,
  Subject,
  switchMap,
  takeUntil,
  timeout,
  type Observable,
  type Subscription,
} from 'rxjs';
import { AppStateRestored, PersistedState, valueAt, type PersistedPath, type StateRecord } from './persisted-state';

/** How long changes are collected before they are stored, in milliseconds. */
const SAVE_DELAY = 500;
/** The shell's user-data keys of the two records. */
const NONSECURE_KEY = `${syncStorageKey}--nonsecure`;
const SECURE_KEY = `${syncStorageKey}--secure`;
/** How long the start waits for the shell, in milliseconds. */
const SHELL_TIMEOUT = 15_000;

/** One of the two records that hold the stored state. */
interface StoredRecord {
  /** Whether the value of this path is stored here. */
  holds(path: PersistedPath): boolean;
  read(): Promise<StateRecord>;
  write(values: StateRecord): Promise<unknown>;
  /** Logged if it can't be read when the app starts. */
  readError: string;
  /** Whether this app writes it anew after a sign-out, so that nothing of the last session remains. */
  startsAnewAfterSignOut?: true;
}

interface StoredRecords {
  nonsecure: StoredRecord;
  secure: StoredRecord;
}

interface PersistedValue {
  path: string;
  place: PersistedPath;
  value: unknown;
}

/**
 * Saves parts of the store for the app's next start.
 *
 * In a browser, the values of a session are in the secure storage, of which each tab has its own, and the device's values
 * in the storage that all tabs share.
 *
 * Inside the shell, all web views share both records, which are in the user data. The sign-in app writes them anew for
 * each session (`beginRecord`), then the product app stores its changes until the user signs out. Other pages only read.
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
  private readonly records = this.runningInLumeno ? this.recordsInLumeno() : this.recordsInBrowser();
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
    const values = this.currentValues().filter(({ path }) => paths.includes(path));
    try {
      await Promise.all(Object.values(this.records).map(record => record.write(partOf(record, values))));
    } catch (error) {
      this.logger.error('StateSyncService: could not replace the user’s record', { error });
    }
  }

  /** The stored state without its secure part. Never fails: if it can't be read, it is empty. */
  fetchState(): Observable<StateRecord> {
    return defer(() => this.readOrEmpty(this.records.nonsecure));
  }

  /** The secure part of the stored state. Never fails, either. */
  fetchSecureState(): Promise<StateRecord> {
    return this.readOrEmpty(this.records.secure);
  }

  fetchStateForLumeno(): Observable<StateRecord> {
    return this.readRecordFromLumeno(NONSECURE_KEY);
  }

  fetchSecureStateForLumeno(): Promise<StateRecord> {
    return firstValueFrom(this.readRecordFromLumeno(SECURE_KEY));
  }

  /** Inside the shell, the values that the shell stores under their own keys. */
  async getLumenoStateOverrides(): Promise<StateRecord> {
    if (!this.runningInLumeno) return {};
    const kept = [...this.persisted.paths].flatMap(([path, { lumenoKey }]) => (lumenoKey ? [{ path, lumenoKey }] : []));
    const values = await Promise.all(
      kept.map(({ lumenoKey }) =>
        firstValueFrom(this.readFromLumeno(lumenoKey)).catch((error: unknown) => {
          this.reportReadError('Error fetching synced state from Lumeno persistence', error);
          return null;
        }),
      ),
    );
    return Object.fromEntries(kept.flatMap(({ path }, index) => (values[index] ? [[path, values[index]]] : [])));
  }

  /** The shell itself stores the values that have a `lumenoKey`. */
  private recordsInLumeno(): StoredRecords {
    return {
      nonsecure: {
        holds: ({ isOfSession, isSecure, lumenoKey }) => isOfSession && !isSecure && !lumenoKey,
        read: () => firstValueFrom(this.fetchStateForLumeno()),
        write: values => this.writeToLumeno(NONSECURE_KEY, values),
        readError: 'Error fetching synced nonsecure state from Lumeno persistence',
      },
      secure: {
        holds: ({ isOfSession, isSecure, lumenoKey }) => isOfSession && isSecure && !lumenoKey,
        read: () => this.fetchSecureStateForLumeno(),
        write: values => this.writeToLumeno(SECURE_KEY, values),
        readError: 'Error fetching synced state from Lumeno persistence',
      },
    };
  }

  private recordsInBrowser(): StoredRecords {
    return {
      nonsecure: {
        holds: ({ isForAllTabs }) => isForAllTabs,
        read: async () => {
          await this.storageIsReady();
          return (await this.storage.get<StateRecord>(syncStorageKey)) ?? {};
        },
        write: values => this.storage.set(syncStorageKey, values),
        readError: 'Error fetching synced state storage',
      },
      secure: {
        holds: ({ isOfSession }) => isOfSession,
        read: async () => (await this.secureStorage.get<StateRecord>(syncStorageKey)) ?? {},
        write: values => this.secureStorage.set(syncStorageKey, values),
        readError: 'Error fetching synced state from secure storage',
        startsAnewAfterSignOut: true,
      },
    };
  }

  /** Waits for the storage. Fails if the device has none: `storageReady` would never emit then. */
  private async storageIsReady(): Promise<void> {
    const isReady = firstValueFrom(this.storage.storageReady.pipe(filter(Boolean)));
    await Promise.race([isReady, this.storage.init().then(() => isReady)]);
  }

  private async readOrEmpty(record: StoredRecord): Promise<StateRecord> {
    try {
      return await record.read();
    } catch (error) {
      this.reportReadError(record.readError, error);
      return {};
    }
  }

  private reportReadError(message: string, error: unknown): void {
    this.logger.error(message, { error });
    if (!this.runningInLumeno) return;
    const details = error instanceof Error ? error.message : error;
    LumenoCommon.UI.fatalError(this.page, this.sender, details).catch(() => undefined);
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

  private writeToLumeno(key: string, values: StateRecord): Promise<unknown> {
    const data = { key, value: b64EncodeAnyJSON(values) };
    return firstValueFrom(this.eventBusService.postSuccessResponseMessage(EventBusAction.SetUserData, data));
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
    const { persisted } = this;
    const hasSignedOut = persisted.hasForgotten;
    const known = this.currentValues().filter(({ path }) => persisted.saved.has(path));
    const changed = known.filter(({ path, value }) => persisted.saved.get(path) !== value);
    const notSaved = new Set<string>();
    for (const record of Object.values(this.records)) {
      const startsAnew = hasSignedOut && record.startsAnewAfterSignOut;
      const values = partOf(record, startsAnew ? known : changed);
      if (!Object.keys(values).length) continue;
      try {
        await record.write(startsAnew ? values : { ...(await readForChange(record)), ...values });
        if (startsAnew) persisted.hasForgotten = false;
      } catch (error) {
        // Go on with the other record, which may work. The next change tries again.
        this.logger.error('StateSyncService: could not store the state', { error });
        Object.keys(values).forEach(path => notSaved.add(path));
      }
    }
    for (const { path, value } of changed) if (!notSaved.has(path)) persisted.saved.set(path, value);
  }

  private currentValues(): PersistedValue[] {
    const state = this.state();
    return [...this.persisted.paths].map(([path, place]) => ({ path, place, value: valueAt(state, place.keys) }));
  }
}

/** Those of the values that are stored in this record. */
const partOf = (record: StoredRecord, values: readonly PersistedValue[]): StateRecord =>
  Object.fromEntries(values.filter(({ place }) => record.holds(place)).map(({ path, value }) => [path, value]));

/** A damaged record is replaced, otherwise the state would never be stored again. */
async function readForChange(record: StoredRecord): Promise<StateRecord> {
  try {
    return await record.read();
  } catch (error) {
    if (isDamaged(error)) return {};
    throw error;
  }
}

/** Whether the stored text isn't JSON or Base64. Other errors don't mean that it is damaged. */
const isDamaged = (error: unknown): boolean =>
  error instanceof SyntaxError || (error instanceof DOMException && error.name === 'InvalidCharacterError');
