/*
 * Tests the GraphQL client against a simulated HTTP backend, with the address, tenant and token
 * given as subjects that a test can change. The client does some work asynchronously before it
 * sends a request, so requests and answers are awaited with `vi.waitFor` instead of being expected
 * at once. Covered are watched queries, both ways of reporting errors, a missing token and the
 * clearing of caches.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { LoggerService, accessToken$, apiBaseUrl$, environment, tenantId$, type TokenEntry } from '@frame/contracts';
import { GraphQlStores } from '@frame/http';
import { gql } from 'apollo-angular';
import { BehaviorSubject } from 'rxjs';
import { GatewayGraphQlClient, answersOf } from './graphql-client';
import { GraphQlClientError } from './graphql-client-error';

const PEOPLE = gql`
  query people($filter: Filter) {
    people(filter: $filter) {
      id
      name
    }
  }
`;
/**
 * Type name and id together form the key in Apollo's cache, here "Person:1".
 */
const ANN = { __typename: 'Person', id: '1', name: 'Ann' };

const logger = { error: vi.fn() };
let token: BehaviorSubject<TokenEntry | null>;
let server: HttpTestingController;
let client: GatewayGraphQlClient;

beforeEach(() => {
  // Created anew for each test, so a token that one test removes is back in the next.
  token = new BehaviorSubject<TokenEntry | null>({ value: 'at-1' });
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: environment, useValue: { production: true, defaultRequestTimeout: 100 } },
      { provide: apiBaseUrl$, useValue: new BehaviorSubject('https://gateway.example') },
      { provide: tenantId$, useValue: new BehaviorSubject('tenant-1') },
      { provide: accessToken$, useValue: token },
      { provide: LoggerService, useValue: logger },
    ],
  });
  server = TestBed.inject(HttpTestingController);
  client = TestBed.inject(GatewayGraphQlClient);
});

/** Waits until the client has the gateway's address and the token. */
const nextRequest = () => vi.waitFor(() => server.expectOne('https://gateway.example/graphql'));

test('a watched query emits its data and later changes, and is sent with the user’s token', async () => {
  const answers: unknown[] = [];
  const query = client.watchQuery<{ people: { id: string; name: string }[] }>({
    query: PEOPLE,
    variables: { filter: { __typename: 'Filter', team: 'A' } },
  });
  answersOf(query).subscribe(({ data }) => answers.push(data.people[0]!.name));
  const request = await nextRequest();
  expect(request.request.headers.get('Authorization')).toBe('Bearer at-1');
  // The `__typename` given in the filter is gone from the variables that are sent.
  expect(request.request.body.variables).toEqual({ filter: { team: 'A' } });
  // Nothing may be emitted while the answer is outstanding, since the subscriber reads
  // `data.people` without a check.
  expect(answers).toEqual([]);
  request.flush({ data: { people: [ANN] } });
  await vi.waitFor(() => expect(answers).toEqual(['Ann']));

  // The refetch returns the same person under another name, and the existing subscription receives
  // it as a second value.
  void query.refetch();
  (await nextRequest()).flush({ data: { people: [{ ...ANN, name: 'Anna' }] } });
  await vi.waitFor(() => expect(answers).toEqual(['Ann', 'Anna']));
});

test('an error ends a watched query; with the policy "all", errors come with the data', async () => {
  const errors = [{ message: 'Not yours' }];
  const failed = vi.fn();
  // No error policy is given here, so the error in the answer ends the stream.
  answersOf(client.watchQuery({ query: PEOPLE })).subscribe({ error: failed });
  (await nextRequest()).flush({ data: null, errors });
  await vi.waitFor(() => expect(failed).toHaveBeenCalledWith(expect.objectContaining({ message: 'Not yours' })));

  const answered = vi.fn();
  // With `no-cache` the answer isn't read from or written to the cache, so this query is
  // independent of the one before.
  answersOf(client.watchQuery({ query: PEOPLE, errorPolicy: 'all', fetchPolicy: 'no-cache' })).subscribe(answered);
  (await nextRequest()).flush({ data: { people: [ANN] }, errors });
  await vi.waitFor(() =>
    expect(answered).toHaveBeenCalledWith({
      data: { people: [ANN] },
      error: expect.objectContaining({ message: 'Not yours' }),
    }),
  );
  // Errors that the server reports in its answer reach the subscriber and aren't logged as errors.
  expect(logger.error).not.toHaveBeenCalled();
});

test('without a token nothing is sent', async () => {
  token.next({ value: null });
  const failed = vi.fn();
  client.query({ query: PEOPLE }).subscribe({ error: failed });
  // Once the error has arrived the operation is over, so the check below can't miss a request that
  // is merely late.
  await vi.waitFor(() => expect(failed).toHaveBeenCalledWith(expect.any(GraphQlClientError)));
  server.expectNone('https://gateway.example/graphql');
});

test('after the caches were cleared, the request is sent again', async () => {
  client.query({ query: PEOPLE }).subscribe();
  (await nextRequest()).flush({ data: { people: [ANN] } });
  // Waits until the answer is in the cache. Otherwise there might be nothing to clear yet, and the
  // test would prove nothing.
  await vi.waitFor(() => expect(Object.keys(client.client.extract() as object)).toContain('Person:1'));
  await TestBed.inject(GraphQlStores).clear();
  client.query({ query: PEOPLE }).subscribe();
  // This finds a request only if the query wasn't answered from what the first one had stored.
  (await nextRequest()).flush({ data: { people: [] } });
});
