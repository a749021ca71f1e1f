/*
 * Checks what `GatewayClient` sends and what its callers get back, with a fake server behind the
 * real interceptors for HTTP 426 and timeouts. `setup` builds a new injector and returns the
 * client, the server and the subject that holds the gateway's address. A test starts a call,
 * answers the request through the server, then looks at the outcome. Tests about retries or
 * timeouts switch to fake timers before they call `setup`.
 */
import { HTTP_INTERCEPTORS, HttpErrorResponse, provideHttpClient, withInterceptorsFromDi } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { LoggerService, apiBaseUrl$, environment } from '@frame/contracts';
import { provideStore } from '@ngrx/store';
import { BehaviorSubject, firstValueFrom, type Observable } from 'rxjs';
import { AppVersionInterceptor } from './failure.interceptors';
import { GatewayClient, type GatewayAddress } from './gateway-client';
import type { GatewayPath } from './paths';
import { RequestTimeoutInterceptor } from './request-timeout.interceptor';

/**
 * Ends with a slash while the paths begin with one. The expected addresses, such as
 * `${GATEWAY}pay`, hold just one between them.
 */
const GATEWAY = 'https://gateway.example/acme/';

/**
 * With null, the client has no address yet, and the test delivers it later through the returned
 * `address`.
 */
function setup(gatewayUrl: string | null = GATEWAY) {
  const address = new BehaviorSubject(gatewayUrl);
  TestBed.configureTestingModule({
    providers: [
      provideStore(),
      provideHttpClient(withInterceptorsFromDi()),
      provideHttpClientTesting(),
      { provide: HTTP_INTERCEPTORS, multi: true, useClass: AppVersionInterceptor },
      { provide: HTTP_INTERCEPTORS, multi: true, useClass: RequestTimeoutInterceptor },
      { provide: environment, useValue: { defaultRequestTimeout: 60_000 } },
      { provide: LoggerService, useValue: { warn: vi.fn() } },
      { provide: apiBaseUrl$, useValue: address },
    ],
  });
  return { address, gateway: TestBed.inject(GatewayClient), server: TestBed.inject(HttpTestingController) };
}

afterEach(() => vi.useRealTimers());

test('a request waits for the gateway’s address, and its values are encoded', async () => {
  const { address, gateway, server } = setup(null);
  const answer = firstValueFrom(
    gateway.get('/api/v1/people/:id/notes', { params: { id: 'a/?b' }, query: { text: 'x&y', page: undefined } }),
  );
  // `firstValueFrom` has already subscribed, but the client filters out the null address. This
  // value releases the request, which `expectOne` then finds at once. `page` is undefined and so
  // isn't in the query.
  address.next(GATEWAY);
  server.expectOne(`${GATEWAY}api/v1/people/a%2F%3Fb/notes?text=x%26y`).flush(['note']);
  expect(await answer).toEqual(['note']);
});

// Values and paths that would lead to another place on the gateway, or leave ":id" unfilled.
// "%2e%2E" is an encoded "..", which URL parsers treat alike.
test.each<[GatewayPath, GatewayAddress]>([
  ['/people/:id', { params: { id: '..' } }],
  ['/people/:id', { params: { id: '../admin' } }],
  ['/people/:id', { params: { id: '' } }],
  ['/people/:id', {}],
  ['/people/../admin', {}],
  ['/people/%2e%2E/admin', {}],
])('nothing is sent for %s with %o', async (path, address) => {
  const { gateway, server } = setup();
  // The path is filled inside the stream, so a refusal comes as an error of the observable, not as
  // an exception from `get`.
  await expect(firstValueFrom(gateway.get(path, address))).rejects.toThrow();
  server.verify();
});

// The number counts the first try as well: three retries by default make 4 requests, and
// `maxAttempts: 1` makes 2. Status 403 isn't temporary, so a read gives up at once. Status 0 is,
// but a write isn't repeated even then.
test.each<[string, number, number, (gateway: GatewayClient) => Observable<unknown>]>([
  ['a read', 503, 4, gateway => gateway.get('/pay')],
  ['a read', 403, 1, gateway => gateway.get('/pay')],
  ['a read', 426, 1, gateway => gateway.get('/pay')],
  ['a search by POST', 503, 2, gateway => gateway.post('/pay', {}, { retry: { maxAttempts: 1 } })],
  ['a write', 503, 1, gateway => gateway.post('/pay', {})],
  ['a write', 0, 1, gateway => gateway.delete('/pay')],
  ['a write', 426, 1, gateway => gateway.put('/pay', {})],
])('%s that meets status %i is sent %i times and fails', async (_kind, status, times, send) => {
  vi.useFakeTimers();
  const { gateway, server } = setup();
  const [answered, failed] = [vi.fn(), vi.fn()];
  send(gateway).subscribe({ next: answered, error: failed });
  for (let sent = 0; sent < times; sent++) {
    server.expectOne(`${GATEWAY}pay`).error(new ProgressEvent('error'), { status });
    // Long enough for the pause before the next try, and well below the timeout of 60 seconds.
    await vi.advanceTimersByTimeAsync(10_000);
  }
  // Fails if there was one more try than expected. `expectOne` in the loop has already failed if
  // there was one less.
  server.verify();
  // Matters for 426: without `FAILS_WHEN_OUTDATED`, which the client sets, the interceptor would
  // turn it into a successful empty response.
  expect(answered).not.toHaveBeenCalled();
  expect(failed).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ status }));
});

// A call with `retry` counts as a read, so a POST needs a body then, too. `mayBeEmpty` lifts this.
test.each<[string, string, (gateway: GatewayClient) => Observable<unknown>]>([
  ['a read', 'fails', gateway => gateway.get('/pay')],
  ['a search by POST', 'fails', gateway => gateway.post('/pay', {}, { retry: true })],
  ['a read that may be empty', 'succeeds', gateway => gateway.get('/pay', { mayBeEmpty: true })],
  ['a write', 'succeeds', gateway => gateway.post('/pay', {})],
])('%s that is answered with nothing %s', async (_kind, outcome, send) => {
  const { gateway, server } = setup();
  const answer = firstValueFrom(send(gateway)).then(
    () => 'succeeds',
    () => 'fails',
  );
  server.expectOne(`${GATEWAY}pay`).flush(null, { status: 204, statusText: 'No Content' });
  expect(await answer).toBe(outcome);
});

test.each([
  ['text/plain', 'succeeds'],
  ['text/html; charset=utf-8', 'fails'],
])('a write that is answered with %s instead of JSON %s', async (type, outcome) => {
  const { gateway, server } = setup();
  const answer = firstValueFrom(gateway.post('/pay', {})).then(
    () => 'succeeds',
    () => 'fails',
  );
  // What `HttpClient` makes of it.
  const notJson = new SyntaxError() as never;
  // The status is 200 and the cause a `SyntaxError`, so `acceptText` lets the write pass unless
  // the content type contains "text/html". The charset after it makes no difference.
  server.expectOne(`${GATEWAY}pay`).error(notJson, { status: 200, headers: { 'Content-Type': type } });
  expect(await answer).toBe(outcome);
});

test('a list may be empty without a body, but a read of one fails if the response is something else', async () => {
  const { gateway, server } = setup();
  const [empty, broken] = [1, 2].map(() => firstValueFrom(gateway.getList('/pay')));
  // Both requests have the same address, so `expectOne` would fail here.
  const [first, second] = server.match(`${GATEWAY}pay`);
  first.flush(null, { status: 204, statusText: 'No Content' });
  // The list is checked after the retry operator, so this response fails at once and isn't
  // requested again.
  second.flush({});
  expect(await empty).toEqual([]);
  await expect(broken).rejects.toBeInstanceOf(HttpErrorResponse);
});

test.each<[string, boolean, (gateway: GatewayClient) => Observable<unknown>]>([
  ['a read', true, gateway => gateway.get('/pay')],
  ['a search by POST', true, gateway => gateway.post('/pay', {}, { retry: true })],
  ['a write', false, gateway => gateway.post('/pay', {})],
])('%s whose subscriber leaves is aborted: %s', (_kind, isAborted, send) => {
  const { gateway, server } = setup();
  // The address is known, so `subscribe` sends the request before `unsubscribe` runs. The write
  // goes on because `toItsEnd` holds a subscription of its own.
  send(gateway).subscribe().unsubscribe();
  expect(server.expectOne(`${GATEWAY}pay`).cancelled).toBe(isAborted);
});

// For `FormData`, the client sets the timeout header to "none". The other body gets the default of
// 60,000 ms, which has passed after 120,000. The title's "$2" prints the last column.
test.each<[string, unknown, boolean]>([
  ['an upload of a file', new FormData(), false],
  ['another write', {}, true],
])('%s that takes two minutes times out: $2', (_kind, body, timesOut) => {
  vi.useFakeTimers();
  const { gateway, server } = setup();
  const failed = vi.fn();
  gateway.post('/documents', body).subscribe({ error: failed });
  vi.advanceTimersByTime(120_000);
  expect(server.expectOne(`${GATEWAY}documents`).cancelled).toBe(timesOut);
  expect(failed).toHaveBeenCalledTimes(timesOut ? 1 : 0);
});
