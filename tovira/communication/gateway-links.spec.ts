/*
 * Covers what becomes of a request when its caller leaves, and how a link from a record is turned
 * into an address at the gateway. The first test sends through the service to Angular's HTTP test
 * backend; the others call `addressAtGateway` directly, with a gateway that has a path of its own.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { apiBaseUrl$ } from '@frame/contracts';
import { addressAtGateway } from '@frame/http';
import { of, type Observable } from 'rxjs';
import { GatewayLinksService } from './gateway-links.service';

const LINK = 'https://gateway.example/inbox/7/actions/APPROVE';

test.each<[string, boolean, (links: GatewayLinksService) => Observable<unknown>]>([
  ['an item', true, links => links.get(LINK)],
  ['a decision', false, links => links.post(LINK, {})],
])('%s whose page is left is aborted: %s', (_kind, isAborted, send) => {
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: apiBaseUrl$, useValue: of('https://gateway.example/') },
    ],
  });
  // `of` gives the base URL synchronously, so the request is sent within `subscribe`, before
  // `unsubscribe` runs. With a later base URL there would be no request to find.
  send(TestBed.inject(GatewayLinksService)).subscribe().unsubscribe();
  expect(TestBed.inject(HttpTestingController).expectOne(LINK).cancelled).toBe(isAborted);
});

// `%2f` is an encoded slash. A URL parser keeps `..%2ftheirs` as one segment below `/ours`, but a
// server that decodes it first arrives at `/theirs`.
test('a link that a proxy may resolve to another company’s gateway is refused', () => {
  const link = 'https://gateway.example/ours/..%2ftheirs/api/items/7';
  expect(() => addressAtGateway(link, 'https://gateway.example/ours')).toThrow();
});

// The gateway's `/ours` is added once and not doubled, a foreign host, port or leading `/svc` is
// dropped, and a double slash doesn't turn the next segment into a host.
test.each([
  ['/api/items/7?x=1', 'https://gateway.example/ours/api/items/7?x=1'],
  ['/ours/api/items/7', 'https://gateway.example/ours/api/items/7'],
  ['http://behind.proxy:8080/api/items/7', 'https://gateway.example/ours/api/items/7'],
  ['http://behind.proxy/svc/api/items/7', 'https://gateway.example/ours/api/items/7'],
  ['https://gateway.example//evil.example/items/7', 'https://gateway.example/ours/evil.example/items/7'],
])('the link %s leads to %s', (link, address) => {
  expect(addressAtGateway(link, 'https://gateway.example/ours')).toBe(address);
});
