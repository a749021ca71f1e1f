/*
 * Runs `PageKeepingLocationStrategy` with a real router on the browser's own history. `start()`
 * builds the app on whatever hash is current, and `setUp()` then opens `/home` and `/settings`, so
 * that Back has a page to return to. History steps and their reversals arrive later as `popstate`
 * events, hence the waiting between them. The comments below number the entries from 0, with
 * `/home` as 1 and `/settings` as 2.
 */
import { BrowserPlatformLocation, Location, LocationStrategy, PlatformLocation } from '@angular/common';
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { formClosed, formUsed } from '@bindings/open-overlays';
import { pageWindow, runningInLumeno } from '@frame/contracts';
import { openOverlay } from '@tovira/testing/test-overlay';
import { NEVER } from 'rxjs';
import { PageKeepingLocationStrategy } from './page-keeping-location';

@Component({ template: '' })
class EmptyPage {}

/** A browser without the Navigation API, in which the user has already tapped something. */
function start(): Router {
  // Without an earlier interaction, the strategy would mark pushed entries as "first". The
  // property must be configurable, because the next test defines it again.
  Object.defineProperty(navigator, 'userActivation', { value: { hasBeenActive: true }, configurable: true });
  TestBed.configureTestingModule({
    providers: [
      provideRouter([
        ...['home', 'settings', 'inbox'].map(path => ({ path, component: EmptyPage })),
        { path: 'slow', component: EmptyPage, canActivate: [() => NEVER] },
      ]),
      { provide: PlatformLocation, useClass: BrowserPlatformLocation },
      { provide: LocationStrategy, useClass: PageKeepingLocationStrategy },
      { provide: pageWindow, useValue: window },
      { provide: runningInLumeno, useValue: false },
    ],
  });
  const router = TestBed.inject(Router);
  router.initialNavigation();
  return router;
}

/** Starts with two open pages. */
async function setUp(): Promise<Router> {
  const router = start();
  // Awaited one by one: a navigation that is overtaken by another adds no entry, and Back would
  // miss `/home`.
  await router.navigateByUrl('/home');
  await router.navigateByUrl('/settings');
  return router;
}

test('the browser’s Back closes overlays one at a time, and only then leaves the page', async () => {
  const router = await setUp();
  const form = openOverlay();
  const menu = openOverlay();
  // As the design system's popovers do.
  const close = () => form.remove();
  // The strategy has added its listener to the window before this one, so its
  // `stopImmediatePropagation()` keeps the event from `close`. Otherwise the first Back would
  // remove `form` together with `menu`.
  window.addEventListener('popstate', close);
  onTestFinished(() => window.removeEventListener('popstate', close));

  history.back();
  await vi.waitFor(() => expect(menu.isConnected).toBe(false));
  expect([form.isConnected, router.url, location.hash]).toEqual([true, '/settings', '#/settings']);
  // The user presses Back twice before the first step is undone.
  history.back();
  history.back();
  // Both presses count as one, because `undone` is already set when the second arrives. Entry 1 is
  // answered with `go(1)` and entry 0 with `go(2)`, until the browser is at 2 again.
  await vi.waitFor(() => expect(form.isConnected).toBe(false));
  expect([router.url, location.hash]).toEqual(['/settings', '#/settings']);
  history.back();
  await vi.waitFor(() => expect(router.url).toBe('/home'));
  history.forward();
  await vi.waitFor(() => expect(router.url).toBe('/settings'));
});

test('on the first page, the browser’s Back closes overlays, and then leaves the app', async () => {
  // These entries exist before the app starts: `#/inbox` stands for another site, `#/home` for the
  // app's first page. Their state is null, so the strategy starts at number 0 and place "first".
  history.pushState(null, '', '#/inbox');
  history.pushState(null, '', '#/home');
  const router = start();
  await vi.waitFor(() => expect(router.url).toBe('/home'));
  const menu = openOverlay();
  history.back();
  await vi.waitFor(() => expect([menu.isConnected, location.hash]).toEqual([false, '#/home']));
  await router.navigateByUrl('/settings');
  history.back();
  await vi.waitFor(() => expect(router.url).toBe('/home'));
  // The first page now has entries 0 and 1. Arriving at 0 with nothing open, the strategy adds
  // `go(-1 - 0)`, so a single press reaches `#/inbox`.
  history.back();
  await vi.waitFor(() => expect(location.hash).toBe('#/inbox'));
});

test('a URL that the user enters opens once all overlays have closed', async () => {
  const router = await setUp();
  const question = openOverlay(false);
  const menu = openOverlay();
  // This adds an entry without a number, which counts as 2 + 1 = 3, so the strategy goes back by
  // one. `question` then still prevents the repetition.
  location.hash = '/inbox';
  await vi.waitFor(() => expect([menu.isConnected, location.hash]).toEqual([false, '#/settings']));
  question.remove();
  location.hash = '/inbox';
  await vi.waitFor(() => expect(router.url).toBe('/inbox'));
  history.back();
  await vi.waitFor(() => expect(router.url).toBe('/settings'));
});

test('a URL that the user enters opens even if the page before is still loading under a spinner', async () => {
  const router = await setUp();
  location.hash = '/slow';
  // The guard never answers, so the router hasn't numbered this entry, but `numberEntry()` has.
  // Without a number, returning to it would count as one step too far, and the strategy would go
  // back once more.
  await vi.waitFor(() => expect(router.currentNavigation()?.extractedUrl.toString()).toBe('/slow'));
  openOverlay();
  location.hash = '/inbox';
  await vi.waitFor(() => expect(router.url).toBe('/inbox'));
});

test('a URL that the user enters opens even if closing an overlay has opened another page', async () => {
  const router = await setUp();
  const pledge = openOverlay();
  // The new `/home` entry can replace the one for `/inbox`, so `go(1)` wouldn't find it. That is
  // why `repeat()` sets the hash again.
  Object.assign(pledge, { dismiss: () => (pledge.remove(), void router.navigateByUrl('/home')) });
  location.hash = '/inbox';
  await vi.waitFor(() => expect(router.url).toBe('/inbox'));
});

test('Back and Forward leave a page with a form only if the user discards what they have entered', async () => {
  const router = await setUp();
  const form = document.body.appendChild(document.createElement('form'));
  onTestFinished(() => (form.remove(), formClosed(form)));
  const answers = [false, true];
  formUsed(form, async () => answers.shift()!);
  history.back();
  // One answer is left, so the user was asked exactly once.
  await vi.waitFor(() => expect(answers).toEqual([true]));
  expect([router.url, location.hash]).toEqual(['/settings', '#/settings']);
  history.back();
  await vi.waitFor(() => expect(router.url).toBe('/home'));

  // The user comes back to the form and uses it again.
  formUsed(form, async () => true);
  // Going from 1 to 2 gives `steps` = 1: the strategy returns to 1, asks, and repeats the step
  // with `historyGo(1)`.
  history.forward();
  await vi.waitFor(() => expect(router.url).toBe('/settings'));
  formUsed(form, async () => true);
  location.hash = '/inbox';
  await vi.waitFor(() => expect(router.url).toBe('/inbox'));
});

test('Back goes back in the page’s frame as long as it can', async () => {
  const router = await setUp();
  const page = document.body.appendChild(document.createElement('div'));
  onTestFinished(() => page.remove());
  page.className = 'ion-page';
  page.innerHTML = '<wr2-page data-frame-steps="1"><zuv-nav-header></zuv-nav-header></wr2-page>';
  // Once the attribute is gone, the strategy's selector finds no frame, and the second Back leaves
  // the page.
  const goBackInFrame = vi.fn(() => page.firstElementChild!.removeAttribute('data-frame-steps'));
  page.querySelector('zuv-nav-header')!.addEventListener('zuvNavBackButtonSelected', goBackInFrame);
  history.back();
  await vi.waitFor(() => expect(goBackInFrame).toHaveBeenCalledOnce());
  expect([router.url, location.hash]).toEqual(['/settings', '#/settings']);
  history.back();
  await vi.waitFor(() => expect(router.url).toBe('/home'));
});

test('the app’s own back button leaves the page, even with open overlays', async () => {
  const router = await setUp();
  const form = openOverlay();
  // The strategy's own `back()` sets `isOwnStep`, which lets the step pass. `history.back()` would
  // close `form` instead.
  TestBed.inject(Location).back();
  await vi.waitFor(() => expect(router.url).toBe('/home'));
  expect(form.isConnected).toBe(true);
});
