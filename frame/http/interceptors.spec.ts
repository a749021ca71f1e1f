/*
 * Tests the HTTP interceptors one at a time, each as the only one between `HttpClient` and a fake
 * server. `setup` must run first in a test, because it fills the shared `http` and `server`; a
 * test that needs other values passes its own providers. The download test does without `setup`,
 * since it needs a response body that arrives in pieces. Timers, globals and the calls of
 * `trackError` are reset after each test.
 */
import { HTTP_INTERCEPTORS, HttpClient, provideHttpClient, withInterceptorsFromDi } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import type { Provider, Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import {
  AuthActions,
  LoggerService,
  accessToken$,
  apiBaseUrl$,
  environment,
  isPkceAuthFlow$,
  tenantId$,
} from '@frame/contracts';
import { Store, provideStore } from '@ngrx/store';
import { BehaviorSubject, of } from 'rxjs';
import { AccessTokenInterceptor } from './access-token.interceptor';
import {
  AppVersionInterceptor,
  AppVersionNotSupported,
  UnauthorizedInterceptor,
  trackHttpError,
} from './failure.interceptors';
import { NoCacheInterceptor, NoCachePaths } from './no-cache.interceptor';
import { PkceMockResponseInterceptor } from './pkce-mock-response.interceptor';
import { REQUEST_TIMEOUT_HEADER, RequestTimeoutInterceptor } from './request-timeout.interceptor';

/**
 * Has a path, so that the tests can tell it from "/base-2" on the same host.
 */
const GATEWAY = 'https://gateway.example/base';

let http: HttpClient;
let server: HttpTestingController;
/**
 * Created once for the whole file, so its calls must be cleared after each test.
 */
const trackError = vi.fn();

/**
 * The extra providers come last, because the last one for a token wins. This is how a test
 * replaces a default such as `apiBaseUrl$`.
 */
function setup(interceptor: Type<unknown>, ...providers: Provider[]): void {
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptorsFromDi()),
      provideHttpClientTesting(),
      provideStore(),
      { provide: HTTP_INTERCEPTORS, multi: true, useClass: interceptor },
      { provide: environment, useValue: { defaultRequestTimeout: 60_000 } },
      { provide: apiBaseUrl$, useValue: of(GATEWAY) },
      { provide: tenantId$, useValue: of('tenant-1') },
      { provide: accessToken$, useValue: of({ value: 'at-1' }) },
      { provide: LoggerService, useValue: { warn: vi.fn() } },
      { provide: trackHttpError, useValue: trackError },
      ...providers,
    ],
  });
  http = TestBed.inject(HttpClient);
  server = TestBed.inject(HttpTestingController);
}

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  trackError.mockClear();
});

// The origin must be equal, including the port, and the path must begin with "/base/". So
// "/base-2/api/v1/people" is refused, and so is "/base/../base-2/api", which the URL parser
// shortens to "/base-2/api". The relative address is resolved against the document's base address
// first.
test.each([
  ['the gateway', `${GATEWAY}/api/v1/people`, 'Bearer at-1'],
  ['another company’s gateway on the same host', 'https://gateway.example/base-2/api/v1/people', null],
  ['a path that leads out of the gateway', `${GATEWAY}/../base-2/api`, null],
  ['a server whose name begins alike', 'https://gateway.example.evil.example/base/api', null],
  ['the gateway named in another server’s address', `https://evil.example/?to=${GATEWAY}`, null],
  ['another port', 'https://gateway.example:8443/base/api', null],
  ['the app’s own files', 'assets/translations/fr.json', null],
])('the access token goes to %s: %s', (_, url, header) => {
  setup(AccessTokenInterceptor);
  http.get(url).subscribe();
  expect(server.expectOne(url).request.headers.get('Authorization')).toBe(header);
});

// A number in the header replaces the default of 60,000 ms. "soon" isn't a number, so the default
// stays.
test.each([
  [undefined, 60_000],
  ['5000', 5_000],
  ['soon', 60_000],
])('a request with the time-out %s fails after %i ms without an answer', (header, milliseconds) => {
  vi.useFakeTimers();
  setup(RequestTimeoutInterceptor);
  const failed = vi.fn();
  http.get('/slow', { headers: header ? { [REQUEST_TIMEOUT_HEADER]: header } : {} }).subscribe({ error: failed });
  const request = server.expectOne('/slow');
  // The header is meant for the interceptor and must not reach the server.
  expect(request.request.headers.keys()).toEqual([]);
  // Stops one millisecond early, so that the next step proves the exact limit.
  vi.advanceTimersByTime(milliseconds - 1);
  expect(failed).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(failed).toHaveBeenCalledWith(expect.objectContaining({ name: 'TimeoutError' }));
  // The timeout must also abort the request, not just report an error.
  expect(request.cancelled).toBe(true);
});

test('a request with the timeout "none" waits for its response', () => {
  vi.useFakeTimers();
  setup(RequestTimeoutInterceptor);
  const answered = vi.fn();
  http.get('/slow', { headers: { [REQUEST_TIMEOUT_HEADER]: 'none' } }).subscribe(answered);
  // Ten times the default timeout.
  vi.advanceTimersByTime(600_000);
  server.expectOne('/slow').flush('late');
  expect(answered).toHaveBeenCalledWith('late');
});

test('a download may take longer than the timeout, as long as data arrives', async () => {
  vi.useFakeTimers();
  // The stream calls `start` inside its constructor, so `body` is set before it is first used.
  let body!: ReadableStreamDefaultController<Uint8Array>;
  const stream = new ReadableStream<Uint8Array>({ start: controller => void (body = controller) });
  // Replaces the network instead of the backend, so that `HttpClient` itself reads the stream bit
  // by bit.
  vi.stubGlobal('fetch', async () => new Response(stream));
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptorsFromDi()),
      { provide: HTTP_INTERCEPTORS, multi: true, useClass: RequestTimeoutInterceptor },
      { provide: environment, useValue: { defaultRequestTimeout: 60_000 } },
    ],
  });
  const [received, failed] = [vi.fn(), vi.fn()];
  TestBed.inject(HttpClient).get('/report', { responseType: 'text' }).subscribe({ next: received, error: failed });
  // Each pause of 50 seconds is below the limit of 60, but the whole download takes 200. A timer
  // that ran from the start without a reset would end it during the second pause.
  for (const part of ['a', 'b', 'c']) {
    await vi.advanceTimersByTimeAsync(50_000);
    body.enqueue(new TextEncoder().encode(part));
  }
  await vi.advanceTimersByTimeAsync(50_000);
  body.close();
  // Lets the pending promises run, so that the end of the stream reaches the subscriber.
  await vi.advanceTimersByTimeAsync(0);
  expect(failed).not.toHaveBeenCalled();
  // The parts arrive as one value, since the caller asked for the body and not for progress
  // events.
  expect(received.mock.calls).toEqual([['abc']]);
});

test('only reads of the listed paths disable caching', () => {
  setup(NoCacheInterceptor, { provide: NoCachePaths, useValue: ['/settings'] });
  http.get('/api/settings', { headers: { Pragma: 'old' } }).subscribe();
  http.post('/api/settings', {}).subscribe();
  http.get('/api/people').subscribe();
  const caching = server
    .match(() => true)
    .map(({ request }) => [request.headers.get('Cache-Control'), request.headers.get('Pragma')]);
  expect(caching).toEqual([
    ['no-cache', 'no-cache'],
    [null, null],
    [null, null],
  ]);
});

// The interceptor answers by itself only if three things hold: the company uses PKCE, its id is
// known, and the address is at the gateway. Each of the other rows breaks one of them.
test.each([
  ['its gateway', `${GATEWAY}/api/v1/featureflags`, true, 'tenant-1', true],
  ['its gateway, without PKCE', `${GATEWAY}/api/v1/featureflags`, false, 'tenant-1', false],
  ['its gateway, before a company is known', `${GATEWAY}/api/v1/featureflags`, true, null, false],
  ['another server', 'https://tenants.example/activation', true, 'tenant-1', false],
])('a PKCE company’s request to %s', (_, url, isPkce, tenantId, isAnsweredHere) => {
  setup(
    PkceMockResponseInterceptor,
    { provide: isPkceAuthFlow$, useValue: of(isPkce) },
    { provide: tenantId$, useValue: of(tenantId) },
  );
  const answered = vi.fn();
  http.get(url).subscribe(answered);
  // No request at the server means that the answer came from the interceptor.
  expect(server.match(url)).toHaveLength(isAnsweredHere ? 0 : 1);
  if (isAnsweredHere) expect(answered).toHaveBeenCalledWith({ mobileAppEnabled: true, oneMobileAppEnabled: true });
});

test('if the server asks for a newer app, the user is signed out and the request returns nothing', () => {
  setup(AppVersionInterceptor);
  const dispatch = vi.spyOn(TestBed.inject(Store), 'dispatch');
  const answered = vi.fn();
  // Doesn't set `FAILS_WHEN_OUTDATED`, so the 426 becomes a response with a null body.
  http.get('/api').subscribe(answered);
  server.expectOne('/api').flush(null, { status: 426, statusText: 'Upgrade Required' });
  expect(dispatch.mock.calls.flat()).toEqual([AuthActions.Logout(), AppVersionNotSupported()]);
  expect(answered).toHaveBeenCalledWith(null);
});

// "/v12/" fits the pattern for API versions, but "/vX/" doesn't, so that 401 is only tracked, like
// one from another server. A 503 is tracked wherever it comes from, and a 404 causes neither.
test.each([
  [401, `${GATEWAY}/api/v12/people`, 'signs out'],
  [401, `${GATEWAY}/api/vX/people`, 'is tracked'],
  [401, 'https://other.example/api/v1/people', 'is tracked'],
  [503, `${GATEWAY}/api/v1/people`, 'is tracked'],
  [404, `${GATEWAY}/api/v1/people`, 'is left to the caller'],
])('a %i from %s %s', (status, url, outcome) => {
  const gateway = new BehaviorSubject<string | null>(null);
  setup(UnauthorizedInterceptor, { provide: apiBaseUrl$, useValue: gateway });
  const dispatch = vi.spyOn(TestBed.inject(Store), 'dispatch');
  const failed = vi.fn();
  http.get(url, { headers: { Authorization: 'Bearer at-1' } }).subscribe({ error: failed });
  server.expectOne(url).flush(null, { status, statusText: 'No' });
  // The address becomes known only after the failure. A 401 is sorted out at this point, while the
  // caller has had its error already.
  gateway.next(GATEWAY);
  expect(failed).toHaveBeenCalledWith(expect.objectContaining({ status }));
  // The action carries the header that was refused, so that its receiver can tell which token it
  // was.
  const refused = [AuthActions.UnauthorizedRequestDetected({ authorization: 'Bearer at-1' })];
  expect(dispatch.mock.calls).toEqual(outcome === 'signs out' ? [refused] : []);
  expect(trackError).toHaveBeenCalledTimes(outcome === 'is tracked' ? 1 : 0);
});
