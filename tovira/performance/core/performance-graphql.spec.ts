/*
 * Runs the gateway's client, its links and the services on top of it in a started app whose server
 * is played by the test. `onGraphQl` sets the answer to an operation by its name, and a later call
 * for the same name replaces it. Most tests go through `getCurrentUser`, so they cover the links,
 * `dataOf` and the cache together.
 */
import { accessToken$, environment, tenantId$ } from '@frame/contracts';
import { GraphQlStores } from '@frame/http';
import { TenantDataService } from '@session/tenant/tenant-data.service';
import { environment as settings } from '@tovira/core/environment';
import { Reply, startApp } from '@tovira/testing';
import { gql } from 'apollo-angular';
import { BehaviorSubject, firstValueFrom, of } from 'rxjs';
import { CHECK_IN_PERMISSION } from './performance-api';
import { PerformanceGraphQlClient } from './performance-graphql-client';
import { PerformancePermissionService } from './performance-permission.service';
import { PerformanceUserService } from './performance-user.service';
import { safeGet } from './safe-get';
import { IDA, TOM, playPeople } from './testing';

test('an operation is sent with the user’s token, and its response is cleared with the stores', async () => {
  const app = await startApp({ server: playPeople });
  const currentId = async () => (await firstValueFrom(app.get(PerformanceUserService).getCurrentUser())).id;
  expect(await currentId()).toBe('ida');
  const [{ headers }] = app.server.requests('POST', '/performance/graphql');
  expect(['Authorization', 'X-Tenant', 'X-Application'].map(name => headers.get(name))).toEqual([
    expect.stringMatching(/^Bearer e30\./),
    'tenant-1',
    'PERF',
  ]);

  // The server now answers with Tom, but the cached Ida is returned until the stores are cleared.
  app.server.onGraphQl('currentUser', { currentUser: TOM });
  expect(await currentId()).toBe('ida');
  await app.get(GraphQlStores).clear();
  expect(await currentId()).toBe('tom');
});

test('lists come without the people whom the gateway couldn’t find', async () => {
  const app = await startApp();
  // The two nulls differ: `manager` is a plain field and stays null, while the null in `team` is
  // an entry of a list and is dropped, which leaves one of two.
  const currentUser = { ...IDA, manager: null, team: [TOM, null] };
  // Data and errors arrive together. The client's 'all' policy is what lets the data through.
  app.server.onGraphQl('currentUser', new Reply(200, { data: { currentUser }, errors: [{ message: 'Gone' }] }));
  const query = gql`
    query currentUser {
      currentUser {
        manager
        team {
          id
        }
      }
    }
  `;
  const answer$ = app.get(PerformanceGraphQlClient).query({ query, fetchPolicy: 'no-cache' });
  expect((await firstValueFrom(answer$)).data).toMatchObject({ currentUser: { manager: null, team: [{ id: 'tom' }] } });
});

test('a new hire has no rights until the gateway knows them', async () => {
  const app = await startApp({ server: playPeople });
  const mayMeet = () =>
    firstValueFrom(app.get(PerformancePermissionService).currentUserHasPermission(CHECK_IN_PERMISSION));
  // Null makes `getCurrentUser` evict the field and fail with 404, which the permission service
  // turns into false. Without the eviction, the second call would find the cached null and still
  // say no.
  app.server.onGraphQl('currentUser', { currentUser: null });
  expect(await mayMeet()).toBe(false);
  app.server.onGraphQl('currentUser', { currentUser: IDA });
  expect(await mayMeet()).toBe(true);
});

test('errors of the gateway are logged and reach the caller', async () => {
  const app = await startApp();
  // If the gateway refuses the whole operation, there is no path.
  const errors = [{ message: 'Not yours', extensions: { code: 'BAD_USER_INPUT' } }];
  app.server.onGraphQl('currentUser', new Reply(200, { errors }));
  const logged = vi.spyOn(app.logger, 'error');
  await expect(firstValueFrom(app.get(PerformanceUserService).getCurrentUser())).rejects.toThrow('Not yours');
  // The match is exact apart from undefined properties: the absent `path` passes, but a logged
  // message would fail the test.
  expect(logged).toHaveBeenCalledWith('PerformanceGraphQlMiddlewareService: GraphQL errors', {
    context: [{ operationName: 'currentUser', code: 'BAD_USER_INPUT' }],
  });
});

// The links wait in the order token, tenant, address, so each row gets past the earlier ones. In
// the last row, the empty tenant passes because only null and undefined are held back.
test.each([
  { token: '', tenant: 't', url: 'u', failure: 'Unable to get access token' },
  { token: 'a', tenant: null, url: 'u', failure: 'Unable to get tenant ID' },
  { token: 'a', tenant: '', url: '', failure: 'Unable to get Performance Gateway URL' },
])('nothing is sent without its prerequisites: $failure', async ({ token, tenant, url, failure }) => {
  const tenantId = new BehaviorSubject<string | null>('tenant-1');
  // A copy, so that the short timeout doesn't leak into the settings of other tests.
  const deadline = { ...settings };
  const app = await startApp({
    providers: [
      { provide: environment, useValue: deadline },
      { provide: tenantId$, useValue: tenantId },
      { provide: accessToken$, useValue: of({ value: token }) },
    ],
  });
  // The timeout and the address stream are read when the middleware is created, so both are
  // changed before the user service is first requested.
  deadline.defaultRequestTimeout = 1;
  tenantId.next(tenant);
  vi.spyOn(app.get(TenantDataService), 'getPerformanceGatewayUrl').mockReturnValue(of(url));
  await expect(firstValueFrom(app.get(PerformanceUserService).getCurrentUser())).rejects.toThrow(failure);
  expect(app.server.graphQlRequests('currentUser')).toEqual([]);
});

test('safeGet returns the default if the path can’t be read, and for falsy values only on request', () => {
  const missing = undefined as unknown as { count: number };
  expect([safeGet(() => missing.count), safeGet(() => missing.count, 5)]).toEqual([null, 5]);
  // 0 is a value that could be read, so it wins over the default 5 unless the third argument is
  // true.
  expect([safeGet(() => 0, 5), safeGet(() => 0, 5, true)]).toEqual([0, 5]);
});
