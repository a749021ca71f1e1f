/*
 * Starts the complete frame with a fake HTTP backend and a page object that plays a browser tab or
 * a web view of the shell, then checks the behaviour that an app relies on. Each test switches to
 * fake timers before it calls `start`, so that log uploads and the search for the bridge proceed
 * only when the test moves the clock. The tests then take services from the injector that `start`
 * has set up.
 */
import { HttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { ApplicationInitStatus, ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import {
  AuthActions,
  LoggerService,
  accessToken$,
  apiBaseUrl$,
  onAppIsReady$,
  pageWindow,
  runningInLumeno,
  type AppEnvironment,
} from '@frame/contracts';
import { LumenoCommonHelperService } from '@shell/common/client';
import { FakePhone } from '@shell/common/testing/fake-phone';
import { createAction, createFeature, createReducer, on, props, Store } from '@ngrx/store';
import { firstValueFrom, of } from 'rxjs';
import { provideFrame } from './provide-frame';

const environment: AppEnvironment = {
  appName: 'Tovira',
  version: '1.0.0',
  production: true,
  logging: { level: 'info', defaultUrl: '/logs' },
  mockBiometrics: false,
  enabledFeatureFlags: [],
  disabledFeatureFlags: [],
  defaultRequestTimeout: 60_000,
};

/**
 * The providers after `provideFrame` replace its own: without them, the base URL and the token
 * would stay null. The HTTP backend for tests must also follow the real client's providers to take
 * their place.
 */
function start(page: object) {
  // Like an app that knows the company and the user.
  TestBed.configureTestingModule({
    providers: [
      provideFrame(environment, { senderName: 'TEST' }),
      provideHttpClientTesting(),
      { provide: pageWindow, useValue: page },
      { provide: apiBaseUrl$, useValue: of('https://gateway.example') },
      { provide: accessToken$, useValue: of({ value: 'at-1' }) },
    ],
  });
  // Resolves when the app initializers are done. They don't wait for the stored state, so the app
  // may not be ready yet.
  return TestBed.inject(ApplicationInitStatus).donePromise;
}

beforeEach(() => {
  for (const method of ['info', 'warn'] as const) vi.spyOn(console, method).mockReturnValue();
  // Also removes the mark `lumeno.inShell`, which alone would make the next test's page count as
  // one in the shell.
  localStorage.clear();
});
afterEach(() => void vi.useRealTimers());

test('a page in a browser becomes ready, sends requests with the user’s token, and uploads its log', async () => {
  vi.useFakeTimers();
  await start(window);
  expect(await firstValueFrom(TestBed.inject(onAppIsReady$))).toBe(true);

  const server = TestBed.inject(HttpTestingController);
  TestBed.inject(HttpClient).get('https://gateway.example/settings').subscribe();
  const { headers } = server.expectOne('https://gateway.example/settings').request;
  expect(headers.get('Authorization')).toBe('Bearer at-1');

  // Spied on only now, so that actions from the start don't count in the check for exactly one
  // call.
  const dispatch = vi.spyOn(TestBed.inject(Store), 'dispatch');
  TestBed.inject(HttpClient)
    .get('https://gateway.example/api/v1/people')
    .subscribe({ error: () => undefined });
  server.expectOne('https://gateway.example/api/v1/people').flush(null, { status: 401, statusText: 'Unauthorized' });
  const refusal = AuthActions.UnauthorizedRequestDetected({ authorization: 'Bearer at-1' });
  expect(dispatch).toHaveBeenCalledExactlyOnceWith(refusal);

  TestBed.inject(LoggerService).warn('noted');
  vi.spyOn(console, 'error').mockReturnValue();
  // Errors reach the log in two ways: through Angular's handler, and as error events of the
  // window.
  TestBed.inject(ErrorHandler).handleError(new Error('No amounts'));
  window.dispatchEvent(new ErrorEvent('error', { error: new Error('No total') }));
  await vi.advanceTimersByTimeAsync(20_000);
  // Lines may be spread over several uploads, each with one JSON object per line. The check below
  // allows other lines and any order.
  const lines = server.match('/logs/bulk/').flatMap(({ request }) => (request.body as string).split('\n'));
  expect(lines.map(line => JSON.parse(line))).toEqual(
    expect.arrayContaining([
      expect.objectContaining({ msg: 'noted', app: 'Tovira', version: '1.0.0' }),
      expect.objectContaining({ log_context: { error: expect.stringContaining('No amounts') } }),
      expect.objectContaining({ log_context: { error: expect.stringContaining('No total') } }),
    ]),
  );
});

test('a page in the shell reads its state from the shell before it is ready', async () => {
  vi.useFakeTimers();
  const phone = new FakePhone();
  // A page of its own with the fake's bridge, so the real window never looks like one in the
  // shell.
  await start({ ...phone.page, document, navigator, localStorage });
  const ready = vi.fn();
  TestBed.inject(onAppIsReady$).subscribe(ready);
  await vi.advanceTimersByTimeAsync(200);
  const reads = phone.sent.filter(({ action }) => action === 'getUserData');
  expect(reads.map(({ data }) => data)).toEqual([{ key: 'tov.state--nonsecure' }, { key: 'tov.state--secure' }]);
  // Neither read has been answered yet, so the app must still be waiting.
  expect(ready).not.toHaveBeenCalled();
  reads.forEach(request => phone.answer({ success: true }, request));
  await vi.advanceTimersByTimeAsync(0);
  expect(ready).toHaveBeenCalledWith(true);

  TestBed.inject(LumenoCommonHelperService).signOut();
  expect(phone.lastSent.action).toBe('signOut');
});

test('a page knows that it is in the shell even if the bridge arrives late', async () => {
  vi.useFakeTimers();
  const { page: bridge } = new FakePhone();
  const replace = vi.fn();
  const location = { pathname: '/tovira/', search: '', hash: '#/login', replace };
  const page = { document, navigator, localStorage, location };
  await start({ ...page, cordova: {} });
  expect(TestBed.inject(runningInLumeno)).toBe(true);

  // A new injector is needed, because `runningInLumeno` is worked out once for each.
  TestBed.resetTestingModule();
  // A copy, because the bridge is added to it below, and `page` must stay without one for the last
  // start.
  const withoutPlugins = { ...page };
  await start(withoutPlugins);
  expect(TestBed.inject(runningInLumeno)).toBe(false);
  await vi.advanceTimersByTimeAsync(400);
  Object.assign(withoutPlugins, bridge);
  await vi.advanceTimersByTimeAsync(200);
  // The path and the empty search give "/tovira/". The hash is dropped, so the app doesn't reopen
  // the login page.
  expect(replace).toHaveBeenCalledExactlyOnceWith('/tovira/');

  // This page has neither plug-ins nor a bridge. It counts as in the shell only through the mark
  // that the previous start left in `localStorage`.
  TestBed.resetTestingModule();
  await start(page);
  expect(TestBed.inject(runningInLumeno)).toBe(true);
});

test('if a reducer throws, the state stays the same and the next action works', async () => {
  vi.useFakeTimers();
  const listLoaded = createAction('[Test] List loaded', props<{ items: string[] }>());
  const feature = createFeature({
    name: 'test',
    reducer: createReducer(
      { count: 0 },
      on(listLoaded, (_, { items }) => ({ count: items.length })),
    ),
  });
  const logged = vi.spyOn(console, 'error').mockReturnValue();
  await start(window);
  const store = TestBed.inject(Store);
  store.addReducer(feature.name, feature.reducer);

  store.dispatch(listLoaded({ items: ['A', 'B'] }));
  // Reading `length` of null throws in the reducer, so the count stays 2 from the action before.
  store.dispatch(listLoaded({ items: null as never }));
  expect(store.selectSignal(feature.selectCount)()).toBe(2);
  expect(JSON.stringify(logged.mock.calls)).toContain('[Test] List loaded');
  // Had the error ended the store's stream, the count would still be 2.
  store.dispatch(listLoaded({ items: ['A'] }));
  expect(store.selectSignal(feature.selectCount)()).toBe(1);
});
