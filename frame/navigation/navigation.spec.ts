/*
 * Drives the navigation store, its effects and the real router over a mock `Location`, and checks
 * which address each command leads to. Each test first awaits `setup`, which builds the module,
 * fills the shared `nav` and `location` and opens '/home'. A test then gives a command, mostly
 * through `nav`, and waits for the result, because the router works asynchronously. The logger and
 * the session storage outlive a test, so `setup` clears them.
 */
import { Location } from '@angular/common';
import { provideLocationMocks } from '@angular/common/testing';
import { Component, importProvidersFrom } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { isLoggedIn$ } from '@frame/contracts/injection-tokens';
import { LoggerService } from '@frame/contracts/logger';
import { FeatureFlagsService } from '@frame/feature-flags';
import { TranslationService } from '@frame/language';
import { provideIonic } from '@frame/ui/provide-ionic';
import { Actions, provideEffects } from '@ngrx/effects';
import { provideStore, Store } from '@ngrx/store';
import { EMPTY, of, type Subject } from 'rxjs';
import * as Nav from '../contracts/navigation.actions';
import { REDIRECT_STATE_KEY } from '../contracts/storage-keys';
import {
  isSplitViewSupported$,
  navigatedToPage,
  NavigationDataService,
  NavigationStoreModule,
  pageRegistry,
  pageRoutes,
  type PageArrival,
} from './index';

/**
 * An empty component is enough for all routes: the tests look at addresses, route data and
 * arrivals, not at what a page renders.
 */
@Component({ template: '' })
class AnyPage {}

const page = { component: AnyPage };
const logger = { debug: vi.fn(), warn: vi.fn(), error: vi.fn() };

let nav: NavigationDataService;
let location: Location;

/**
 * Await it before using `nav` or `location`. Only the pages listed here get a route, and one test
 * relies on 'BusinessIntelligence' having none. Without `splitView`, the device is one that can't
 * show two pages side by side.
 */
async function setup({ splitView = false } = {}) {
  vi.clearAllMocks();
  sessionStorage.clear();
  TestBed.configureTestingModule({
    providers: [
      provideRouter(
        pageRoutes({
          HomePage: page,
          LoginPage: page,
          InboxPage: page,
          PersonHubPage: page,
          TopicFeedbackDetailsListPage: page,
          WorkforceContinuityFormByIdPage: page,
          WorkforceContinuityThanksPage: page,
        }),
      ),
      provideLocationMocks(),
      provideIonic(),
      provideStore(),
      provideEffects(),
      importProvidersFrom(NavigationStoreModule.forRoot(pageRegistry, { provide: isLoggedIn$, useValue: of(true) })),
      { provide: isSplitViewSupported$, useValue: of(splitView) },
      { provide: LoggerService, useValue: logger },
      { provide: FeatureFlagsService, useValue: {} },
      { provide: TranslationService, useValue: { currentLang$: EMPTY, onTranslationChange: EMPTY } },
    ],
  });
  nav = TestBed.inject(NavigationDataService);
  location = TestBed.inject(Location);
  // Gives each test a known page to start from. Addresses such as '/home?x=1' and
  // '/home(split-view:inbox)' build on it.
  await TestBed.inject(Router).navigateByUrl('/home');
}

/**
 * Commands return before the router has finished, so this repeats the check until it holds, or
 * fails when the time is up. Without `await`, a test could end before its check.
 */
const arrivesAt = (path: string) => vi.waitFor(() => expect(location.path()).toBe(path));

test('a page opens with its default parameters, or only with the caller’s', async () => {
  await setup();
  nav.forward('PersonHubPage');
  await arrivesAt('/person/myself');
  // The given parameters replace the defaults: `id: 123` takes the place of 'myself', and `tab`
  // goes into the query.
  nav.forward('PersonHubPage', { params: { id: 123 }, queryParams: { tab: 'pay' } });
  await arrivesAt('/person/123?tab=pay');
});

test('a value with a slash or a question mark stays one parameter', async () => {
  await setup();
  // Put into the path unencoded, the slash would start another segment, the question mark a query
  // and the hash a fragment.
  const topicName = 'Sales/Service? #1';
  const arrivals: PageArrival[] = [];
  // `navigatedToPage` holds arrivals back until the app is ready, so without this nothing would be
  // emitted.
  nav.ready();
  TestBed.inject(Actions)
    .pipe(navigatedToPage('TopicFeedbackDetailsListPage'))
    .subscribe(arrival => arrivals.push(arrival));
  nav.forward('TopicFeedbackDetailsListPage', { params: { topicId: '7', topicName } });
  // Compares the decoded parameters instead of the path, so that encoding and decoding are both
  // covered.
  await vi.waitFor(() => expect(arrivals.map(({ params }) => params)).toEqual([{ topicId: '7', topicName }]));
});

test('a fixed route is preferred to one with a parameter', async () => {
  await setup();
  // Angular takes the first route that matches, and `setup` lists the page with the parameter
  // before the fixed one. The order given there must therefore not decide.
  await TestBed.inject(Router).navigateByUrl('/workforce-continuity/thanks');
  const { routeConfig } = TestBed.inject(Router).routerState.snapshot.root.firstChild!;
  expect(routeConfig?.data).toEqual({ pageId: 'WorkforceContinuityThanksPage' });
});

test('an unknown page, or one without a route, is logged and not opened', async () => {
  await setup();
  // The type argument lets an id through that the compiler would otherwise refuse.
  nav.forward<string>('NoSuchPage');
  nav.setRootPage('BusinessIntelligence');
  // Both errors must be in before the address is checked, or '/home' would prove nothing.
  await vi.waitFor(() => expect(logger.error).toHaveBeenCalledTimes(2));
  expect(logger.error.mock.calls.map(([message]) => message)).toEqual([
    'Navigation: Could not push page, route not found for NoSuchPage',
    'Navigation: Could not set root page, route not found for BusinessIntelligence',
  ]);
  expect(location.path()).toBe('/home');
});

test.each([
  ['/inbox', '/inbox'],
  [null, '/home'],
])('going back explicitly to %s arrives at %s', async (href, path) => {
  await setup();
  nav.forward('PersonHubPage');
  await arrivesAt('/person/myself');
  nav.explicitBack(href);
  await arrivesAt(path);
});

describe('beside the current page', () => {
  test('a page opens if the device supports it, and the next ordinary page closes it', async () => {
    await setup({ splitView: true });
    nav.forward('InboxPage', { inSplit: true });
    // Angular writes a page in a named outlet in brackets after the main one: 'home' stays, and
    // 'inbox' stands in the outlet 'split-view'.
    await arrivesAt('/home(split-view:inbox)');
    nav.forward('PersonHubPage');
    // The path has no brackets any more, which shows that the second outlet has been emptied.
    await arrivesAt('/person/myself');
  });

  test('a phone opens it instead of the current one', async () => {
    await setup();
    nav.forward('InboxPage', { inSplit: true });
    await arrivesAt('/inbox');
  });
});

test('the page that the user wanted is remembered on the way to the login page', async () => {
  await setup();
  nav.popToLoginRedirect({ component: 'InboxPage', params: {} });
  await arrivesAt('/login');
  expect(JSON.parse(sessionStorage.getItem(REDIRECT_STATE_KEY)!)).toEqual({ component: 'InboxPage', params: {} });
});

test('query parameters change with or without the router', async () => {
  await setup();
  nav.replaceQueryParams({ x: 1 });
  await arrivesAt('/home?x=1');
  const entered = vi.fn();
  // Subscribes only after '?x=1' has arrived, so that the events of that first change aren't
  // counted. The second change must cause no router event at all.
  TestBed.inject(Router).events.subscribe(entered);
  const change = { queryParams: { y: 2 }, toDelete: ['x'] };
  TestBed.inject(Store).dispatch(Nav.NavReplaceQueryParamsOutsideRouting(change));
  await arrivesAt('/home?y=2');
  expect(entered).not.toHaveBeenCalled();
});

test('dismissing overlays closes all except the logout alert', async () => {
  await setup();
  document.body.innerHTML =
    '<ion-modal></ion-modal><ion-alert></ion-alert><ion-alert class="logout-alert"></ion-alert>';
  // Collects the tag names in the order of closing. If the logout alert were closed too,
  // 'ion-alert' would be in it twice.
  const closed: string[] = [];
  for (const overlay of document.body.children) {
    Object.assign(overlay, { dismiss: () => closed.push(overlay.localName) });
    const kind = overlay.localName === 'ion-modal' ? 'Modal' : 'Alert';
    // Announces the overlay as Ionic does when it presents one. The event bubbles, so a listener
    // further up the document receives it.
    overlay.dispatchEvent(new Event(`ion${kind}WillPresent`, { bubbles: true }));
  }
  TestBed.inject(Store).dispatch(nav.createNavDismissAllOverlaysAction());
  // The modal was announced first but is closed last. The check follows the dispatch directly, so
  // the closing has to be synchronous.
  expect(closed).toEqual(['ion-alert', 'ion-modal']);
  // `setup` doesn't reset the document, so these elements would still be there in the next test.
  document.body.innerHTML = '';
});

describe('navigatedToPage', () => {
  test('waits until the app is ready, and then emits only the last page', async () => {
    await setup();
    const arrivals: string[] = [];
    TestBed.inject(Actions)
      .pipe(navigatedToPage(['InboxPage', 'PersonHubPage']))
      .subscribe(({ pageId }) => arrivals.push(pageId));
    nav.forward('PersonHubPage');
    await arrivesAt('/person/myself');
    nav.forward('InboxPage');
    await arrivesAt('/inbox');
    expect(arrivals).toEqual([]);
    nav.ready();
    // 'PersonHubPage' was opened earlier and is dropped. The emission comes within the call of
    // `ready`, with no waiting.
    expect(arrivals).toEqual(['InboxPage']);
  });

  test('prefers the first of the given pages if several are open', async () => {
    await setup({ splitView: true });
    nav.ready();
    const arrivals: string[] = [];
    TestBed.inject(Actions)
      .pipe(navigatedToPage(['InboxPage', 'HomePage']))
      .subscribe(({ pageId }) => arrivals.push(pageId));
    // Now 'HomePage' and 'InboxPage' are both open and both asked for. The order in the array
    // decides, not which outlet a page is in.
    nav.forward('InboxPage', { inSplit: true });
    await vi.waitFor(() => expect(arrivals).toEqual(['InboxPage']));
  });

  test('fails if the ready signal isn’t a boolean', async () => {
    await setup();
    const failure = vi.fn();
    // The cast passes a bare `true` where a subject is expected. The message names the value and
    // then its type, hence 'true: boolean'.
    TestBed.inject(Actions)
      .pipe(navigatedToPage('InboxPage', true as unknown as Subject<boolean>))
      .subscribe({ error: failure });
    nav.forward('InboxPage');
    await vi.waitFor(() => expect(failure).toHaveBeenCalled());
    expect(failure.mock.calls[0][0].message).toBe(
      'navigatedToPage operator: unexpected value for inNavIsReady$: true: boolean',
    );
  });
});
