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
import { forgetPersistedState } from './sign-out.effects';
import { StateSyncService } from './state-sync.service';
import { UserDataFeatures, holdsUserData, signOutMetaReducer } from './user-data-features';

const renamed = createAction('[Test] Renamed', (name: string) => ({ name }));
const issued = createAction('[Test] Issued', (tokens: unknown) => ({ tokens }));
const feature = (initial: Record<string, unknown>) =>
  createReducer(
    initial,
    on(renamed, (state, { name }) => ({ ...state, name })),
    on(issued, (state, { tokens }) => ({ ...state, tokens })),
  );

let device: Map<string, unknown>;
let secureDevice: Map<string, unknown>;
let shell: Map<string, string>;
let storageReady: BehaviorSubject<boolean>;
let logger: RecordingLogger;
const fatalError = vi.spyOn(LumenoCommon.UI, 'fatalError').mockResolvedValue({ status: true, msg: '', data: '' });
let store: Store<Record<string, Record<string, unknown>>>;
let sync: StateSyncService;

const storageOver = (values: Map<string, unknown>) => ({
  storageReady,
  init: () => new Promise(() => undefined),
  get: async (key: string) => values.get(key) ?? null,
  set: async (key: string, value: unknown) => values.set(key, JSON.parse(JSON.stringify(value))),
});

/** An app with the features "auth", whose tokens are secret, and "news". */
function setup({
  inShell = false,
  stored = {},
  storedSecurely = {},
}: { inShell?: boolean; stored?: object; storedSecurely?: object } = {}) {
  device = new Map([[syncStorageKey, stored]]);
  secureDevice = new Map([[syncStorageKey, storedSecurely]]);
  shell = new Map();
  storageReady = new BehaviorSubject(true);
  logger = new RecordingLogger();
  const postSuccessResponseMessage = (action: string, { key, value }: { key: string; value: string }) => {
    if (action === 'setUserData') shell.set(key, value);
    return of({ success: true, value: shell.get(key) });
  };
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      provideStore(),
      { provide: META_REDUCERS, multi: true, useFactory: signOutMetaReducer, deps: [UserDataFeatures] },
      { provide: META_REDUCERS, multi: true, useFactory: persistedStateMetaReducer, deps: [PersistedState] },
      provideState('auth', feature({ tokens: null, name: null })),
      provideState('news', feature({ name: null, search: '' })),
      persist({
        persist: ['auth.name'],
        persistSecurely: ['auth.tokens'],
        keptByLumeno: { 'auth.tokens': 'tov.auth.tokens' },
      }),
      holdsUserData('news', 'time'),
      provideEffects({ forgetPersistedState }),
      { provide: persistedStatePaths, multi: true, useValue: ['news.name'] },
      { provide: StorageService, useValue: storageOver(device) },
      { provide: SecureStorageService, useValue: storageOver(secureDevice) },
      { provide: runningInLumeno, useValue: inShell },
      { provide: LoggerService, useValue: logger },
      { provide: EventBusService, useValue: { isReady: new BehaviorSubject(true), postSuccessResponseMessage } },
      { provide: appSenderName, useValue: 'test' },
    ],
  });
  store = TestBed.inject(Store);
  sync = TestBed.inject(StateSyncService);
}

const state = () => store.selectSignal(all => all)();
/** Like opening a page that adds a feature. */
const openPage = (...providers: (Provider | EnvironmentProviders)[]) =>
  createEnvironmentInjector(providers, TestBed.inject(EnvironmentInjector));
const settle = () => vi.advanceTimersByTimeAsync(1000);

beforeEach(() => {
  vi.useFakeTimers();
  fatalError.mockClear();
});
afterEach(() => void vi.useRealTimers());

test('stored values are put into the store at the start, and changes are stored', async () => {
  setup({ stored: { 'news.name': 'A', 'other.app': 1 }, storedSecurely: { 'auth.tokens': { value: 't' } } });
  await sync.restore();
  expect(state()).toMatchObject({ auth: { tokens: { value: 't' }, name: null }, news: { name: 'A', search: '' } });

  await settle();
  store.dispatch(renamed('B'));
  await settle();
  expect(device.get(syncStorageKey)).toEqual({ 'news.name': 'B', 'auth.name': 'B', 'other.app': 1 });
  expect(secureDevice.get(syncStorageKey)).toEqual({ 'auth.tokens': { value: 't' } });
});

test('`storeChanges` stores changes without a delay', async () => {
  setup();
  await sync.restore();
  store.dispatch(renamed('Ida'));
  await sync.storeChanges();
  expect(device.get(syncStorageKey)).toMatchObject({ 'auth.name': 'Ida' });
});

test('new tokens are stored at once, because the page may be closed at any time', async () => {
  setup();
  await sync.restore();
  store.dispatch(renamed('B'));
  await vi.advanceTimersByTimeAsync(0);
  expect(device.get(syncStorageKey)).toEqual({});
  const tokens = { accessToken: { value: 't' }, refreshToken: null, idToken: null };
  const response = { ...tokens, subject: null, userName: null, languageTag: null };
  store.dispatch(AuthActions.AuthTokensIssued({ response, currentTime: 0 }));
  await vi.advanceTimersByTimeAsync(0);
  expect(device.get(syncStorageKey)).toMatchObject({ 'news.name': 'B' });
});

test('only this app’s changes overwrite what another app has stored meanwhile', async () => {
  setup({ stored: { 'news.name': 'A' } });
  await sync.restore();
  device.set(syncStorageKey, { 'news.name': 'changed elsewhere' });
  store.dispatch({ type: 'nothing changes' });
  await settle();
  expect(device.get(syncStorageKey)).toEqual({ 'news.name': 'changed elsewhere' });
});

test('a feature that is added later has its stored value from the beginning', async () => {
  setup({ stored: { 'time.product': 'pta' } });
  await sync.restore();
  const seen: unknown[] = [];
  store.select(all => all['time']?.['product']).subscribe(product => seen.push(product));
  openPage(persist({ persist: ['time.product'] }), provideState('time', feature({ product: null })));
  expect(seen).toEqual([undefined, 'pta']);
});

test('a sign-out deletes the user’s stored values', async () => {
  setup({ stored: { 'news.name': 'A', 'time.product': 'pta' } });
  await sync.restore();
  store.dispatch(AuthActions.Logout());
  expect(state()['news']!['name']).toBeNull();
  openPage(persist({ persist: ['time.product'] }), provideState('time', feature({ product: null })));
  expect(state()['time']!['product']).toBeNull();
  await settle();
  expect(device.get(syncStorageKey)).toEqual({ 'news.name': null, 'auth.name': null, 'time.product': null });
});

test('inside the shell, the state is stored in its user data; tokens are only read, from their own key', async () => {
  setup({ inShell: true });
  shell.set(`${syncStorageKey}--nonsecure`, b64EncodeAnyJSON({ 'news.name': 'Zoë', 'other.app': 1 }));
  shell.set('tov.auth.tokens', b64EncodeAnyJSON({ value: 't' }));
  await sync.restore();
  expect(state()).toMatchObject({ auth: { tokens: { value: 't' } }, news: { name: 'Zoë' } });

  store.dispatch(renamed('Łukasz'));
  await settle();
  expect(b64DecodeJSON(shell.get(`${syncStorageKey}--nonsecure`)!)).toEqual({
    'news.name': 'Łukasz',
    'auth.name': 'Łukasz',
    'other.app': 1,
  });
  expect([...shell.keys()]).toEqual([`${syncStorageKey}--nonsecure`, 'tov.auth.tokens']);
});

test('the app starts without stored values; if they can’t be read, it reports this and still starts', async () => {
  setup({ inShell: true });
  await sync.restore();
  expect([logger.entries, fatalError.mock.calls]).toEqual([[], []]);

  shell.set(`${syncStorageKey}--nonsecure`, b64EncodeStr('no JSON'));
  shell.set(`${syncStorageKey}--secure`, b64EncodeStr('no JSON'));
  await sync.restore();
  expect(logger.lines('error')).toEqual([
    'Error fetching synced nonsecure state from Lumeno persistence',
    'Error fetching synced state from Lumeno persistence',
  ]);
  expect(fatalError).toHaveBeenCalledTimes(2);

  store.dispatch(renamed('B'));
  await settle();
  expect(b64DecodeJSON(shell.get(`${syncStorageKey}--nonsecure`)!)).toMatchObject({ 'auth.name': 'B' });
});

test('if the storage is full, new tokens are still stored securely, and the rest is tried again', async () => {
  setup();
  await sync.restore();
  const set = vi.spyOn(TestBed.inject(StorageService), 'set').mockRejectedValue(new Error('full'));
  store.dispatch(issued({ value: 't' }));
  store.dispatch(renamed('B'));
  await settle();
  expect(secureDevice.get(syncStorageKey)).toEqual({ 'auth.tokens': { value: 't' } });
  expect(device.get(syncStorageKey)).toEqual({});

  set.mockRestore();
  store.dispatch(renamed('C'));
  await settle();
  expect(device.get(syncStorageKey)).toMatchObject({ 'auth.name': 'C' });
});

test('outside the shell, the state is read when the storage is ready', async () => {
  setup({ stored: { 'news.name': 'A' } });
  storageReady.next(false);
  const fetched = vi.fn();
  sync.fetchState().subscribe(fetched);
  await settle();
  expect(fetched).not.toHaveBeenCalled();
  storageReady.next(true);
  await settle();
  expect(fetched).toHaveBeenCalledWith({ 'news.name': 'A' });
});
