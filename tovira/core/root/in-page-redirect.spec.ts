/*
 * Checks the way from a URL of the shell to a page of the app: the query moves into the route, and
 * the guard turns it into an address with the help of `PageAddresses`. `openedAt` goes the whole
 * way with a fake window and a real router. The last test asks `PageAddresses` directly.
 */
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter, type Routes } from '@angular/router';
import { Component } from '@angular/core';
import { LoggerService } from '@frame/contracts';
import { NavigationDataService } from '@frame/navigation';
import { InPageRedirectGuard, moveRedirectIntoRoute } from './in-page-redirect';
import { PageAddresses } from './page-addresses';

@Component({ template: '' })
class AnyPage {}

/**
 * The guard sits on the shared parent, so it runs for whichever child the query arrives on, and
 * again when only the query changes.
 */
const routes: Routes = [
  {
    path: '',
    canActivate: [InPageRedirectGuard],
    runGuardsAndResolvers: 'pathParamsOrQueryParamsChange',
    children: ['home', 'settings', 'support', 'pay/statements', 'person/:id', 'search', 'time-off'].map(path => ({
      path,
      component: AnyPage,
    })),
  },
];

let router: Router;

beforeEach(() => {
  // `TestBed` renews the injected services between tests, but not the browser's storage.
  sessionStorage.clear();
  TestBed.configureTestingModule({
    providers: [
      provideRouter(routes),
      { provide: LoggerService, useValue: { debug: vi.fn() } },
      { provide: NavigationDataService, useValue: { getRoute: (id: string) => id.replace('Page', '').toLowerCase() } },
    ],
  });
  router = TestBed.inject(Router);
});

/** The page on which the app ends up if the shell opens it at a URL. */
async function openedAt(query: string): Promise<string> {
  // Without a `requestedPage`, the redirect is read from `href`.
  const page = {
    location: { href: `https://localhost/tovira/index.html${query}` },
    history: { replaceState: vi.fn() },
  };
  moveRedirectIntoRoute(page as unknown as Window);
  // Without a redirect, `replaceState` isn't called, and the app starts at "#/home".
  const address = page.history.replaceState.mock.calls[0]?.[2] as URL | undefined;
  expect(address?.search ?? '').toBe('');
  // For example, "#/?inPageRedirect=pay%2Fstatements" becomes
  // "/home?inPageRedirect=pay%2Fstatements".
  await router.navigateByUrl((address?.hash ?? '#/home').slice(1).replace('/?', '/home?'));
  // The guard doesn't wait for the navigation that it starts, so the first one may settle before
  // the redirect has ended.
  await vi.waitFor(() => expect(router.getCurrentNavigation()).toBeNull());
  return router.url;
}

// A redirect wins over the page after "#". An unknown menu item, even one named like an inherited
// object property, opens nothing else.
test.each([
  ['?inPageRedirect=pay%2Fstatements', '/pay/statements'],
  ['?menuItemRedirect=settings', '/settings'],
  ['?menuItemRedirect=support#/pay/statements', '/support'],
  ['?menuItemRedirect=constructor', '/home?menuItemRedirect=constructor'],
  ['', '/home'],
])('the shell’s "%s" opens %s', async (query, address) => {
  expect(await openedAt(query)).toBe(address);
});

test('a page that the shell knows only by its route opens for the person whom it last showed', async () => {
  const addresses = TestBed.inject(PageAddresses);
  addresses.remember('/person/:id', '/person/4711');
  expect(await openedAt('?inPageRedirect=person%2F%3Aid')).toBe('/person/4711');
  addresses.forget();
  expect(addresses.addressOf('/person/:id')).toBe('/person/:id');
});

// At a start, the search text comes back, but the `eeid` of another person's page doesn't.
test.each([
  ['/search', '/search?q=anna'],
  ['/time-off', '/time-off'],
])('coming back from another product, the user finds %s as %s', async (route, address) => {
  const addresses = TestBed.inject(PageAddresses);
  addresses.remember('/time-off', '/time-off?eeid=4711');
  if (route === '/search') addresses.remember('/search', '/search?q=anna');
  expect(await openedAt(`?inPageRedirect=${route.slice(1)}`)).toBe(address);
});

test('Back returns to the same person’s page, and the menu opens the user’s own', () => {
  const addresses = TestBed.inject(PageAddresses);
  const [own, team, timeOff, request] = ['/time-off', '/team', '/time-off?eeid=4711', '/request'];
  addresses.remember('/time-off', own);
  addresses.remember('/team', team);
  addresses.remember('/time-off', timeOff);
  addresses.remember('/request', request);
  expect(addresses.addressOf('/time-off')).toBe(own);
  for (const [route, address] of [
    ['/time-off', timeOff],
    ['/team', team],
    ['/time-off', own],
  ]) {
    // Remembering each address after going back, as the app does for a page it has opened, must
    // not break the next step back.
    expect(addresses.addressBefore(route)).toBe(address);
    addresses.remember(route, address);
  }
});
