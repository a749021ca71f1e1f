/*
 * Checks which gateway address is picked, and how failed or finished requests are repeated, read
 * and reported. Retries run on fake timers, and plain requests on a fake `XMLHttpRequest` that
 * ends when the test says so. Timers, globals and session storage are shared by the tests, so they
 * are reset after each one.
 */
import { HttpErrorResponse, HttpHeaders } from '@angular/common/http';
import { Subject, defer, throwError } from 'rxjs';
import { getMobileGatewayUrl } from './gateway-url';
import { makeRequest } from './make-request';
import { toProblemDetail } from './problem-detail';
import { retryStrategy } from './retry-strategy';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  sessionStorage.clear();
});

test('the external gateway is preferred, and its name isn’t case-sensitive', () => {
  const inner = { serviceCode: 'MOBILE.APP.GATEWAY', url: 'A' };
  const outer = { serviceCode: 'mobile.app.gateway.external', url: 'B' };
  const urlOf = (...instances: (typeof inner)[]) => getMobileGatewayUrl({ id: '1', activationCode: 'X', instances });
  expect([urlOf(inner, outer), urlOf(inner), urlOf(), getMobileGatewayUrl(null)]).toEqual(['B', 'A', null, null]);
});

// The waits add up: 1, 2 and 3 seconds put the requests at 0, 1000, 3000 and 6000 ms, while equal
// waits put them at 0, 1000, 2000 and 3000.
test.each([
  ['growing waits', {}, [0, 1000, 3000, 6000]],
  ['equal waits', { scaleInterval: false }, [0, 1000, 2000, 3000]],
  ['fewer retries', { maxAttempts: 1 }, [0, 1000]],
  ['none for what will not get better', { retryIf: () => false }, [0]],
])('a failed request is repeated with %s', async (_, options, times) => {
  vi.useFakeTimers();
  const start = Date.now();
  const requests: number[] = [];
  const [onCatch, onRetry, failed] = [vi.fn(), vi.fn(), vi.fn()];
  // `retry` subscribes again for each try, and `defer` then runs its function again, so each
  // request notes its own time.
  defer(() => {
    requests.push(Date.now() - start);
    return throwError(() => 'down');
  })
    .pipe(retryStrategy({ ...options, onCatch, onRetry }))
    .subscribe({ error: failed });
  await vi.advanceTimersByTimeAsync(20_000);
  expect(requests).toEqual(times);
  // The last error reaches `onCatch` as well, but no wait follows it, so `onRetry` is called once
  // less.
  expect(onCatch).toHaveBeenCalledTimes(times.length);
  expect(onRetry).toHaveBeenCalledTimes(times.length - 1);
  expect(failed).toHaveBeenCalledExactlyOnceWith('down');
});

const PROBLEM = { type: '/error.expired', title: 'Expired', detail: 'Sign in again' };
// A body may arrive parsed or as JSON text. The third one has the right content type but no `type`
// field, so the result is null.
test.each([
  ['application/problem+json; charset=utf-8', PROBLEM, { ...PROBLEM, isProblemDetail: true, status: 400 }],
  ['application/problem+json', JSON.stringify(PROBLEM), { ...PROBLEM, isProblemDetail: true, status: 400 }],
  ['application/problem+json', { title: 'Expired' }, null],
  ['application/json', PROBLEM, null],
])('a failure of type "%s" with the body %o', (contentType, error, problem) => {
  const headers = new HttpHeaders({ 'Content-Type': contentType });
  const found = toProblemDetail(new HttpErrorResponse({ status: 400, headers, error }));
  if (problem) expect(found).toMatchObject(problem);
  else expect(found).toBeNull();
});

test.each([
  [204, 'resolves'],
  [404, 'rejects'],
  [0, 'rejects'],
])('a plain request that ends with status %i %s with the request', async (status, outcome) => {
  const sent = new Subject<void>();
  const calls: unknown[][] = [];
  class FakeRequest {
    status = status;
    onloadend = () => undefined;
    open = (...args: unknown[]) => calls.push(args);
    setRequestHeader = (...args: unknown[]) => calls.push(args);
    send(...args: unknown[]) {
      calls.push(args);
      // Looks up `onloadend` only when the request ends, because `makeRequest` replaces it after
      // the object is created.
      sent.subscribe(() => this.onloadend());
    }
  }
  vi.stubGlobal('XMLHttpRequest', FakeRequest);
  sessionStorage.setItem('SECURE_APP_HEADER', 'app-1');
  const options = { headers: [{ name: 'Accept', value: 'text/plain' }], body: 'in=1' };
  const request = makeRequest('punch', 'POST', options, 'https://workforce.example');
  // `makeRequest` has already called `send` here, as a promise runs its function at once. A
  // `Subject` doesn't repeat values for late subscribers, so the order matters.
  sent.next();
  const finished = await request.then(
    value => ['resolves', value],
    reason => ['rejects', reason],
  );
  expect(finished).toEqual([outcome, expect.any(FakeRequest)]);
  expect(calls).toEqual([
    ['POST', 'https://workforce.example/punch', true],
    ['Accept', 'text/plain'],
    ['mobileapp', 'app-1'],
    ['in=1'],
  ]);
});
