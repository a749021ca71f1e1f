/*
 * Tests the flags from the public service through store, effects and API service down to a
 * simulated HTTP backend. Each test calls `setup` first, which fills the shared `gateway`,
 * `server` and `flags`. Timers are simulated, so the bundling of employee loads and the waits
 * between retries happen when a test advances the clock. Streams are mostly followed from before
 * the load, so that the collected lists also show what was emitted too early or twice.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { importProvidersFrom } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { AppEnvironment } from '@frame/contracts/environment';
import { apiBaseUrl$, environment } from '@frame/contracts/injection-tokens';
import { LoggerService } from '@frame/contracts/logger';
import { provideEffects } from '@ngrx/effects';
import { provideStore } from '@ngrx/store';
import { BehaviorSubject, type Observable } from 'rxjs';
import { FeatureFlagSource } from './feature-flag';
import type { FeatureFlagId } from './feature-flag-directory';
import { FeatureFlagsApiService } from './feature-flags-api.service';
import { FeatureFlagsModule } from './feature-flags.module';
import { FeatureFlagsService } from './feature-flags.service';

const FLAGS_URL = 'https://gateway.example/api/v1/featureflags';
/**
 * Employee and company, divided by a bar. The request carries them as two separate parameters.
 */
const ANN = 'ANN|ACME';
const [A, B] = ['CORE_TEAM_VIEW', 'GOALS'] as const;

let gateway: BehaviorSubject<string | null>;
let server: HttpTestingController;
let flags: FeatureFlagsService;

/**
 * Needs to run before anything else in a test, as it configures the injector. `settings` override
 * the empty lists of flags that the build turns on or off.
 */
function setup(settings: Partial<AppEnvironment> = {}) {
  gateway = new BehaviorSubject<string | null>('https://gateway.example/');
  const logger = { debug: vi.fn(), info: vi.fn(), warn: vi.fn(), error: vi.fn() };
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      provideStore(),
      provideEffects(),
      { provide: environment, useValue: { enabledFeatureFlags: [], disabledFeatureFlags: [], ...settings } },
      { provide: apiBaseUrl$, useValue: gateway },
      { provide: LoggerService, useValue: logger },
      importProvidersFrom(FeatureFlagsModule),
    ],
  });
  server = TestBed.inject(HttpTestingController);
  flags = TestBed.inject(FeatureFlagsService);
  return logger;
}

// Has to precede the loads, so that their debounce and retry timers are created on the simulated
// clock.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Collects the values of a stream. */
function follow<T>(stream: Observable<T>): T[] {
  const given: T[] = [];
  // An error is recorded as the entry 'failed', so a test can compare values and failure in one
  // list.
  stream.subscribe({ next: value => given.push(value), error: () => given.push('failed' as T) });
  return given;
}

/** Lets a request and all its retries fail. */
function failAll(url: string, status = 503): void {
  // Four attempts: the first one and three retries, which follow after 1, 2 and 3 seconds. Nothing
  // is awaited after the last.
  for (const delay of [1000, 2000, 3000, 0]) {
    server.expectOne(url).flush(null, { status, statusText: 'Error' });
    vi.advanceTimersByTime(delay);
  }
}

const loadUserFlags = (answer: { key: string; active: boolean }[]) => {
  // Subscribing sends the request, so this has to come before `expectOne`.
  const outcome = follow(flags.loadPostLoginFeatureFlags());
  server.expectOne(FLAGS_URL).flush(answer);
  return outcome;
};

test('merging prefers local flags, drops unknown ones and sorts by id', () => {
  const logger = setup({ enabledFeatureFlags: [B, 'QA_AUTOMATION'], disabledFeatureFlags: ['QA_AUTOMATION'] });
  const merged = follow(TestBed.inject(FeatureFlagsApiService).get());
  // B is off on the server but on locally, so it ends up on. A comes twice and its first entry
  // counts. QA_AUTOMATION is both enabled and disabled locally, and being disabled wins.
  server.expectOne(FLAGS_URL).flush([
    { key: 'NOT_IN_THE_DIRECTORY', active: true },
    { key: B, active: false },
    { key: A, active: true },
    { key: A, active: false },
  ]);
  expect(merged).toEqual([
    [
      { id: A, value: true, source: FeatureFlagSource.SERVER },
      { id: B, value: true, source: FeatureFlagSource.LOCAL },
      { id: 'QA_AUTOMATION', value: false, source: FeatureFlagSource.LOCAL },
    ],
  ]);
  expect(logger.warn).toHaveBeenCalledExactlyOnceWith(
    'Check environment file. Flag "QA_AUTOMATION" is enabled & disabled at the same time.',
  );
});

test('the streams emit when flags are loaded', () => {
  setup();
  const answers = {
    isOn: follow(flags.isOn([A, B])),
    isOnOfNothing: follow(flags.isOn([])),
    isOnWithout: follow(flags.isOn()),
    hasAny: follow(flags.hasAny([A, B])),
    hasAnyOfNothing: follow(flags.hasAny([])),
    containing: follow(flags.hasAnyContaining('TEAM')),
    enabled: follow(flags.getEnabledFlags([B, A])),
  };
  loadUserFlags([
    { key: A, active: true },
    { key: B, active: false },
  ]);
  flags.setFeatureFlagValues({ [A]: true, [B]: true });
  // `isOn` stays false after the load because B is still off, and the repeated false isn't
  // emitted. `hasAny` turns true with A alone. The last two wait for values, so they have no entry
  // from before the load, and `enabled` keeps the order [B, A] of the question.
  expect(answers).toEqual({
    isOn: [false, true],
    isOnOfNothing: [true],
    isOnWithout: [false],
    hasAny: [false, true],
    hasAnyOfNothing: [false],
    containing: [true],
    enabled: [[A], [B, A]],
  });
});

test('flags turned on by the build are on before any load', () => {
  setup({ enabledFeatureFlags: [A] });
  expect(follow(flags.isOn(A))).toEqual([true]);
});

test('a single failure is retried and doesn’t end the sign-in', () => {
  setup();
  const outcome = follow(flags.loadPostLoginFeatureFlags());
  // One failed attempt leads to a retry after a second, and the caller sees just the success.
  server.expectOne(FLAGS_URL).flush(null, { status: 503, statusText: 'Unavailable' });
  vi.advanceTimersByTime(1000);
  server.expectOne(FLAGS_URL).flush([{ key: A, active: true }]);
  expect(outcome).toEqual([undefined]);
});

test('flags requested before the sign-in don’t replace the user’s if they come later', () => {
  setup();
  flags.loadPreLoginFeatureFlags();
  // The request is already open when the user's flags arrive. Their success action cancels it.
  const late = server.expectOne(`${FLAGS_URL}/pre-login`);
  loadUserFlags([{ key: A, active: true }]);
  // Flushing a cancelled request throws, hence the check. If it were still open, its answer would
  // turn A off and the test would fail.
  if (!late.cancelled) late.flush([{ key: A, active: false }]);
  expect(follow(flags.isOn(A))).toEqual([true]);
});

test('a failed load after the sign-in is reported to the caller and the store', () => {
  setup();
  const failures = follow(flags.onPostLoginFeatureFlagsLoadFailure());
  const outcome = follow(flags.loadPostLoginFeatureFlags());
  failAll(FLAGS_URL);
  expect(outcome).toEqual(['failed']);
  expect(failures).toHaveLength(1);
  expect(follow(flags.getFeatureFlagsIsLoading())).toEqual([false]);
});

test.each([
  ['a refused request', 'https://gateway.example/'],
  ['no gateway', ''],
])('the load before sign-in fails on %s, and a later one still works', (_name, url) => {
  setup();
  // An empty address fails without any request, so there is nothing to flush in that case.
  gateway.next(url);
  flags.loadPreLoginFeatureFlags();
  if (url) failAll(`${FLAGS_URL}/pre-login`);
  expect(follow(flags.getFeatureFlagPreloginError())).toEqual([true]);

  // Without the final slash the request still goes to the same address. That it is sent at all
  // shows that the effect outlived the failure.
  gateway.next('https://gateway.example');
  flags.loadPreLoginFeatureFlags();
  server.expectOne(`${FLAGS_URL}/pre-login`).flush([{ key: A, active: true }]);
  expect(follow(flags.getFeatureFlagPreloginError())).toEqual([false]);
  expect(follow(flags.isOn(A))).toEqual([true]);
});

describe('flags for one employee', () => {
  const qualifiedUrl = `${FLAGS_URL}?qualifiedForEeid=ANN&qualifiedForCoid=ACME`;
  const load = (id: string, ids: FeatureFlagId[]) => {
    flags.loadEmployeeFeatureFlags(id, ids);
    // Zero milliseconds are enough to fire the debounce that releases the collected loads.
    vi.advanceTimersByTime(0);
  };

  test('are loaded once, in one request, and again after they were cleared', () => {
    setup();
    const isOn = follow(flags.isOnForEmployee(A, ANN));
    // The clock isn't advanced here, so this load and the next one are still collected together. A
    // is asked for twice but appears once in the header.
    flags.loadEmployeeFeatureFlags(ANN, [A]);
    load(ANN, [A, B]);
    expect(isOn).toEqual([]);
    const request = server.expectOne(qualifiedUrl);
    expect(request.request.headers.get('X-Feature-Flags')).toBe(`${A},${B}`);
    request.flush([{ key: A, active: true }]);
    expect(isOn).toEqual([true]);
    // The answer didn't mention B, which therefore counts as loaded and off.
    expect(follow(flags.isOnForEmployee(B, ANN))).toEqual([false]);

    // Both flags are loaded by now, so nothing is left to request until they are cleared.
    load(ANN, [A, B]);
    server.expectNone(qualifiedUrl);
    flags.clearEmployeeFeatureFlags();
    load(ANN, [A]);
    server.expectOne(qualifiedUrl);
  });

  test('are off while the server fails, and are loaded again', () => {
    setup();
    const isOn = follow(flags.isOnForEmployee(A, ANN));
    load(ANN, [A]);
    failAll(qualifiedUrl);
    // The failure ends the waiting with false but leaves the flag without a load time, so the next
    // call requests it again.
    expect(isOn).toEqual([false]);
    load(ANN, [A]);
    server.expectOne(qualifiedUrl).flush([{ key: A, active: true }]);
    expect(isOn).toEqual([false, true]);
  });

  test('a response that arrives after the sign-out is ignored', () => {
    setup();
    load(ANN, [A]);
    const request = server.expectOne(qualifiedUrl);
    flags.clearEmployeeFeatureFlags();
    expect(request.cancelled).toBe(true);
  });

  // In turn: no company, a blank company, no employee, and no bar at all.
  test.each(['ANN', 'ANN| ', '|ACME', 'myself'])('need a complete employee id: "%s"', id => {
    setup();
    load(id, [A]);
    server.verify();
    // The API service refuses such an id itself, even when it is called without the store.
    expect(follow(TestBed.inject(FeatureFlagsApiService).getQualifiedFeatureFlags(id, [A]))).toEqual(['failed']);
  });
});

test('an employee without a company has no flags, and nobody waits for them', () => {
  setup();
  const answers = follow(flags.isOnForEmployee(A, 'ANN'));
  flags.loadEmployeeFeatureFlags('ANN', [A]);
  vi.advanceTimersByTime(0);
  // The reducer stores the flag as off and not loading, so the stream emits although nothing was
  // requested.
  expect(answers).toEqual([false]);
  server.verify();
});
