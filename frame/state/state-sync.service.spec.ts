/*
 * Runs the state sync service against a real NgRx store, with maps in place of the browser's
 * storages and the shell's user data. A test calls `setup` with what an earlier session has left,
 * then `restore`, which fills the store and, in a browser or the product app, starts the saving.
 * It then dispatches actions, lets the fake time pass with `settle`, and compares the maps with
 * what should be stored. The maps, the store and the service are shared variables that `setup`
 * replaces, so nothing may use them before it.
 */
import {
  createEnvironmentInjector,
  EnvironmentInjector,
  type EnvironmentProviders,
  type Provider,
} from '@angular/core';
import { TestBed } from '@angular/core/testing';
import {
  AuthActions,
  LoggerService,
  SenderName,
  appSenderName,
  persistedStatePaths,
  runningInLumeno,
  syncStorageKey,
} from '@frame/contracts';
import { SecureStorageService, StorageService } from '@frame/storage';
import { provideEffects } from '@ngrx/effects';
import { META_REDUCERS, Store, createAction, createReducer, on, provideState, provideStore } from '@ngrx/store';
import { LumenoCommon, b64DecodeJSON, b64EncodeAnyJSON, b64EncodeStr } from '@shell/common';
import { EventBusService } from '@shell/common/client';
import { RecordingLogger } from '@shell/common/testing/recording-logger';
import { BehaviorSubject, of } from 'rxjs';
import { PersistedState, persist, persistedStateMetaReducer } from './persisted-state';
import { forgetPersistedState } from './clear-user-data.effects';
import { StateSyncService } from './state-sync.service';
import { UserDataFeatures, holdsUserData, signOutMetaReducer } from './user-data-features';

/**
 * The reducers of all three features handle this, so one dispatch changes `auth.name`, `news.name`
 * and `company.name` together. That shows which record each path goes to.
 */
const renamed = createAction('[Test] Renamed', (name: string) => ({ name }));
const asked = createAction('[Test] Asked');
const issued = createAction('[Test] Issued', (tokens: unknown) => ({ tokens }));
/**
 * The actions may add keys that the initial state lacks: `company.asked` is undefined until
 * `asked` is dispatched.
 */
const feature = (initial: Record<string, unknown>) =>
  createReducer(
    initial,
    on(renamed, (state, { name }) => ({ ...state, name })),
    on(issued, (state, { tokens }) => ({ ...state, tokens })),
    on(asked, state => ({ ...state, asked: true })),
  );

let allTabs: Map<string, unknown>;
let tab: Map<string, unknown>;
let shell: Map<string, string>;
let storageReady: BehaviorSubject<boolean>;
let logger: RecordingLogger;
/**
 * Must return a promise, since the service calls `catch` on the result. The spy outlives the
 * single test, so `beforeEach` clears its calls; `mockClear` keeps the resolved value.
 */
const fatalError = vi.spyOn(LumenoCommon.UI, 'fatalError').mockResolvedValue({ status: true, msg: '', data: '' });
let store: Store<Record<string, Record<string, unknown>>>;
let sync: StateSyncService;

/**
 * `set` stores a JSON copy, as a real storage would: later changes to the object don't reach the
 * map, and keys whose value is undefined disappear.
 */
const storageOver = (values: Map<string, unknown>) => ({
  storageReady,
  // Never settles, so `storageReady` alone decides when the service may read.
  init: () => new Promise(() => undefined),
  get: async (key: string) => values.get(key) ?? null,
  set: async (key: string, value: unknown) => values.set(key, JSON.parse(JSON.stringify(value))),
});

/**
 * Each part is optional, but an empty `record` differs from none: `{}` means inside the shell with
 * nothing stored, undefined means in a browser.
 */
interface Setup {
  /** The app's name on the shell's event bus. */
  sender?: string;
  /** What the shell has in the user's record. If given, the app runs inside the shell. */
  record?: { secure?: object; nonsecure?: object };
  /** What the browser has for all tabs. */
  forAllTabs?: object;
  /** What the browser has for this tab. */
  ofTab?: object;
}

const recordPart = (part: string) => `${syncStorageKey}--${part}`;
/**
 * Decodes what the app has written, so the tests compare values and not Base64 text. The part must
 * exist in `shell`.
 */
const record = (part: 'secure' | 'nonsecure') => b64DecodeJSON(shell.get(recordPart(part))!);

/** An app with the features "auth", whose tokens are secret, "news" and "company". */
function setup({ sender = SenderName.ZUV_TOV, record, forAllTabs = {}, ofTab = {} }: Setup = {}) {
  allTabs = new Map([[syncStorageKey, forAllTabs]]);
  tab = new Map([[syncStorageKey, ofTab]]);
  shell = new Map(Object.entries(record ?? {}).map(([part, values]) => [recordPart(part), b64EncodeAnyJSON(values)]));
  storageReady = new BehaviorSubject(true);
  logger = new RecordingLogger();
  // Stands for both directions of the event bus: `setUserData` writes, other actions just read. A
  // missing key gives an undefined value, which the service turns into null.
  const postSuccessResponseMessage = (action: string, { key, value }: { key: string; value: string }) => {
    if (action === 'setUserData') shell.set(key, value);
    return of({ success: true, value: shell.get(key) });
  };
  // The reset lets a test call `setup` twice, like closing the app and starting it again.
  // `company.name` is registered both for the session and for all tabs, so it is stored in two
  // places; `news.name` comes in through `persistedStatePaths` instead of `persist`.
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      provideStore(),
      { provide: META_REDUCERS, multi: true, useFactory: signOutMetaReducer, deps: [UserDataFeatures] },
      { provide: META_REDUCERS, multi: true, useFactory: persistedStateMetaReducer, deps: [PersistedState] },
      provideState('auth', feature({ tokens: null, name: null })),
      provideState('news', feature({ name: null, search: '' })),
      provideState('company', feature({ name: null })),
      persist({
        persist: ['auth.name'],
        persistSecurely: ['auth.tokens'],
        keptByLumeno: { 'auth.tokens': 'tov.auth.tokens' },
      }),
      persist({ persist: ['company.name'], persistForAllTabs: ['company.name', 'company.asked'] }),
      holdsUserData('news', 'time'),
      provideEffects({ forgetPersistedState }),
      { provide: persistedStatePaths, multi: true, useValue: ['news.name'] },
      { provide: StorageService, useValue: storageOver(allTabs) },
      { provide: SecureStorageService, useValue: storageOver(tab) },
      { provide: runningInLumeno, useValue: record !== undefined },
      { provide: LoggerService, useValue: logger },
      { provide: EventBusService, useValue: { isReady: new BehaviorSubject(true), postSuccessResponseMessage } },
      { provide: appSenderName, useValue: sender },
    ],
  });
  store = TestBed.inject(Store);
  sync = TestBed.inject(StateSyncService);
}

const state = () => store.selectSignal(all => all)();
/** Like opening a page that adds a feature. */
const openPage = (...providers: (Provider | EnvironmentProviders)[]) =>
  createEnvironmentInjector(providers, TestBed.inject(EnvironmentInjector));
/**
 * Longer than the 500 ms for which the service collects changes. The async variant also lets the
 * promises of reading and writing finish between timers.
 */
const settle = () => vi.advanceTimersByTimeAsync(1000);

// The fake clock has to be there before `restore` starts the service's timers, otherwise `settle`
// couldn't move them.
beforeEach(() => {
  vi.useFakeTimers();
  fatalError.mockClear();
});
afterEach(() => void vi.useRealTimers());

describe('in a browser', () => {
  test('a tab’s values are put into the store at the start, and its changes are stored', async () => {
    setup({ ofTab: { 'news.name': 'A', 'other.app': 1, 'auth.tokens': { value: 't' } } });
    await sync.restore();
    expect(state()).toMatchObject({ auth: { tokens: { value: 't' }, name: null }, news: { name: 'A', search: '' } });

    // Ends the collecting period that began with the restored state, so that "B" is stored by a
    // save of its own. That save reads the record first and merges into it, which is why
    // `other.app`, a path unknown here, survives.
    await settle();
    store.dispatch(renamed('B'));
    await settle();
    expect(tab.get(syncStorageKey)).toEqual({
      'news.name': 'B',
      'auth.name': 'B',
      'company.name': 'B',
      'other.app': 1,
      'auth.tokens': { value: 't' },
    });
    expect(allTabs.get(syncStorageKey)).toEqual({ 'company.name': 'B' });
  });

  test('a new tab starts with the last tab’s company, and keeps it when another tab changes or clears it', async () => {
    setup({ forAllTabs: { 'company.name': 'ACME', 'news.name': 'another user’s' } });
    await sync.restore();
    expect(state()).toMatchObject({ company: { name: 'ACME' }, news: { name: null } });
    // Gives the tab time to store "ACME" in its own record. Without this, the second start would
    // find no company in either place.
    await settle();

    // The argument is evaluated before `setup` replaces `tab`, so the second app gets the record
    // that the first one has left.
    setup({ forAllTabs: { 'company.name': null }, ofTab: tab.get(syncStorageKey) as object });
    await sync.restore();
    expect(state()['company']!['name']).toBe('ACME');
  });

  test('a sign-out deletes the user’s stored values in this tab, and leaves those of all tabs', async () => {
    const forAllTabs = { 'company.name': 'chosen elsewhere', 'company.asked': true };
    setup({ forAllTabs, ofTab: { 'company.name': 'ACME', 'news.name': 'A', 'time.product': 'pta' } });
    await sync.restore();
    store.dispatch(AuthActions.Logout());
    expect(state()['news']!['name']).toBeNull();
    // "time" wasn't in the store at the sign-out, so no reducer could reset it. Its stored "pta"
    // must be forgotten as well, or the next user would get it when the page opens.
    openPage(persist({ persist: ['time.product'] }), provideState('time', feature({ product: null })));
    expect(state()['time']!['product']).toBeNull();
    await settle();
    expect(tab.get(syncStorageKey)).toEqual({
      'company.name': 'ACME',
      'news.name': null,
      'auth.name': null,
      'auth.tokens': null,
      'time.product': null,
    });
    // This tab has "ACME", but it hasn't changed the company since the start, so the shared record
    // isn't written and the other tab's choice stays.
    expect(allTabs.get(syncStorageKey)).toEqual(forAllTabs);
  });

  test('`storeChanges` stores changes without a delay', async () => {
    setup();
    await sync.restore();
    store.dispatch(renamed('Ida'));
    // No fake time passes here, so the value can't have come from the delayed save. The promise
    // resolves after the write.
    await sync.storeChanges();
    expect(tab.get(syncStorageKey)).toMatchObject({ 'auth.name': 'Ida' });
  });

  test('new tokens are stored at once, because the page may be closed at any time', async () => {
    setup();
    await sync.restore();
    store.dispatch(renamed('B'));
    await vi.advanceTimersByTimeAsync(0);
    expect(tab.get(syncStorageKey)).toEqual({});
    const tokens = { accessToken: { value: 't' }, refreshToken: null, idToken: null };
    const response = { ...tokens, subject: null, userName: null, languageTag: null };
    // The features' reducer ignores this action; it just triggers a save. That "B" is stored after
    // 0 ms instead of 500 shows that the save took place.
    store.dispatch(AuthActions.AuthTokensIssued({ response, currentTime: 0 }));
    await vi.advanceTimersByTimeAsync(0);
    expect(tab.get(syncStorageKey)).toMatchObject({ 'news.name': 'B' });
  });

  test('if the storage is full, new tokens are still stored securely, and the rest is tried again', async () => {
    setup();
    await sync.restore();
    // Only the shared storage fails. It is written first, so the test also shows that its error
    // doesn't keep the tokens from the secure one.
    const set = vi.spyOn(TestBed.inject(StorageService), 'set').mockRejectedValue(new Error('full'));
    store.dispatch(issued({ value: 't' }));
    store.dispatch(asked());
    await settle();
    expect(tab.get(syncStorageKey)).toEqual({ 'auth.tokens': { value: 't' } });
    expect(allTabs.get(syncStorageKey)).toEqual({});

    set.mockRestore();
    // A failed write isn't retried by itself; the next change starts a save. `company.asked` was
    // not noted as saved, so it still counts as changed and is written along with the name.
    store.dispatch(renamed('C'));
    await settle();
    expect(allTabs.get(syncStorageKey)).toEqual({ 'company.name': 'C', 'company.asked': true });
  });

  test('the state is read when the storage is ready', async () => {
    setup({ forAllTabs: { 'company.name': 'A' } });
    // Comes before the subscription, as `fetchState` starts to read only when subscribed to.
    storageReady.next(false);
    const fetched = vi.fn();
    sync.fetchState().subscribe(fetched);
    await settle();
    expect(fetched).not.toHaveBeenCalled();
    storageReady.next(true);
    await settle();
    expect(fetched).toHaveBeenCalledWith({ 'company.name': 'A' });
  });
});

test('a feature that is added later has its stored value from the beginning', async () => {
  setup({ ofTab: { 'time.product': 'pta' } });
  await sync.restore();
  const seen: unknown[] = [];
  store.select(all => all['time']?.['product']).subscribe(product => seen.push(product));
  openPage(persist({ persist: ['time.product'] }), provideState('time', feature({ product: null })));
  // A null between the two would mean that subscribers had seen the reducer's initial value before
  // the stored one.
  expect(seen).toEqual([undefined, 'pta']);
});

describe('inside the shell', () => {
  // `auth.language` and `time.filter` are no paths of this app, so they show whether a write keeps
  // what it doesn't know. "Ł" lies outside Latin-1, which `btoa` alone can't encode.
  const lastSession = {
    secure: { 'auth.language': 'fr' },
    nonsecure: { 'news.name': 'Zoë', 'auth.name': 'zoe', 'time.filter': 'her team' },
  };

  test('the product app stores its changes in the user’s record until they sign out; tokens are only read', async () => {
    setup({ record: lastSession });
    shell.set('tov.auth.tokens', b64EncodeAnyJSON({ value: 't' }));
    await sync.restore();
    expect(state()).toMatchObject({ auth: { tokens: { value: 't' } }, news: { name: 'Zoë' } });

    store.dispatch(renamed('Łukasz'));
    await settle();
    const changed = {
      'news.name': 'Łukasz',
      'auth.name': 'Łukasz',
      'company.name': 'Łukasz',
      'time.filter': 'her team',
    };
    expect(record('nonsecure')).toEqual(changed);
    // Tokens have a key of their own in the shell, so they belong to neither record, and the
    // secure one has nothing to write.
    expect(record('secure')).toEqual(lastSession.secure);

    store.dispatch(AuthActions.Logout());
    store.dispatch(renamed('late'));
    await settle();
    // Neither "late" nor the reset of "news" by the sign-out arrives: saving ends with `Logout`,
    // as the record may soon be the next user's.
    expect(record('nonsecure')).toEqual(changed);
  });

  test('the sign-in app begins the record of a new session with its own values alone', async () => {
    setup({ sender: SenderName.ZUV_AUTH_FLOW, record: lastSession });
    await sync.restore();
    store.dispatch(renamed('Łukasz'));
    await settle();
    await sync.beginRecord(['auth.name']);
    // This sender doesn't store changes by itself, and without a sign-out `beginRecord` leaves the
    // record of the running session alone.
    expect([record('secure'), record('nonsecure')]).toEqual([lastSession.secure, lastSession.nonsecure]);

    store.dispatch(AuthActions.NoSessionAfterRestore());
    await sync.beginRecord(['auth.name']);
    // Both parts are replaced without merging, so "news" and "time" are gone. The secure part
    // becomes empty because `auth.name` isn't secret.
    expect([record('secure'), record('nonsecure')]).toEqual([{}, { 'auth.name': 'Łukasz' }]);
  });

  test('the app starts without stored values; if they can’t be read, it reports this and still starts', async () => {
    setup({ record: {} });
    await sync.restore();
    expect([logger.entries, fatalError.mock.calls]).toEqual([[], []]);

    // Valid Base64 around text that isn't JSON: decoding works, then `JSON.parse` throws a
    // `SyntaxError`.
    shell.set(recordPart('nonsecure'), b64EncodeStr('no JSON'));
    shell.set(recordPart('secure'), b64EncodeStr('no JSON'));
    await sync.restore();
    expect(logger.lines('error')).toEqual([
      'Error fetching synced nonsecure state from Lumeno persistence',
      'Error fetching synced state from Lumeno persistence',
    ]);
    expect(fatalError).toHaveBeenCalledTimes(2);

    // A save has to read the record before it merges. It takes the `SyntaxError` as a sign of
    // damage and starts from an empty record, so "B" can be stored.
    store.dispatch(renamed('B'));
    await settle();
    expect(record('nonsecure')).toMatchObject({ 'auth.name': 'B' });
  });
});
