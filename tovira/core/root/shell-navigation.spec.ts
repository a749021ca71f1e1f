/*
 * Runs the navigation service against a fake shell. A test plays the shell by putting requests
 * into `messages`, and what the app posts back collects in `told`. `setUp` fills the history with
 * three pages first, so that a back step has somewhere to lead. The stubbed redirect guard answers
 * `/settings` for each request, whatever its URL, so arriving there means that the app has
 * followed the request. Most tests call `start`, wait for a first navigation and only then send
 * requests.
 */
import { Component, inject } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { formClosed, formUsed } from '@bindings/open-overlays';
import { LoggerService, pageWindow } from '@frame/contracts';
import { NavController } from '@ionic/angular/nav-controller';
import { EventBusService } from '@shell/common/client';
import { RecordingLogger } from '@shell/common/testing/recording-logger';
import { openForm, openOverlay } from '@tovira/testing/test-overlay';
import { Subject } from 'rxjs';
import { InPageRedirectGuard } from './in-page-redirect';
import { ShellHistory } from './shell-history';
import { ShellNavigationService } from './shell-navigation.service';

@Component({ template: '' })
class EmptyPage {}

/** A page as the app reports it to the shell. */
const page = (id: string) => ({ id, type: 'WEB_CORDOVA', label: id, showToolbar: false, spa: 'tov', url: `/?${id}` });
/**
 * `clearPageStack` sets a tab apart from an entry of the menu. The URLs don't matter here, because
 * the stubbed guard doesn't read them.
 */
const TAB = { direction: 'forward', menu: { id: 'inbox', url: '/?x', clearPageStack: true } };
const ENTRY = { direction: 'forward', menu: { id: 'x', url: '/?x' } };
/**
 * `pay` is the page right below `statement` in the history that `setUp` reports, so this is a
 * single step back.
 */
const BACK = { direction: 'back', menu: { id: 'pay', url: '/?x' } };

function setUp() {
  const messages = new Subject<unknown>();
  const told: { action: string; data: unknown }[] = [];
  const shell = {
    fromMessage: () => messages,
    postMessageWithoutResponse: (action: string, _recipient: undefined, data: unknown) => told.push({ action, data }),
  };
  TestBed.configureTestingModule({
    providers: [
      provideRouter([
        { path: 'home', component: EmptyPage },
        { path: 'settings', component: EmptyPage },
      ]),
      { provide: LoggerService, useClass: RecordingLogger },
      { provide: pageWindow, useValue: window },
      { provide: NavController, useValue: { setDirection: () => undefined } },
      { provide: InPageRedirectGuard, useValue: { targetOf: () => '/settings' } },
      { provide: EventBusService, useValue: shell },
    ],
  });
  const history = TestBed.inject(ShellHistory);
  // The order matters: `statement` ends up on top, with `pay` and then `home` below it.
  for (const id of ['home', 'pay', 'statement']) history.report(page(id));
  // Forgets what these three reports posted. The array is emptied in place, because the fake shell
  // keeps pushing to this same one.
  told.length = 0;
  // The navigation service is first requested here, when the history is already filled.
  return { messages, told, navigation: TestBed.inject(ShellNavigationService) };
}

/** What the shell is told about the open pages. "back" removes the last one from its back stack. */
const pagesIn = (told: { data: unknown }[]) =>
  (told as { data?: { direction?: string; menu?: { id?: string } } }[]).flatMap(({ data }) =>
    data?.direction ? (data.direction === 'back' ? 'back' : (data.menu?.id ?? '')) : [],
  );

// After the request for `pay`, the history holds `home` and `pay`. Reporting `home` is then a step
// back, and `inbox`, which isn't in it, a step forward.
test('the shell’s requests are answered as they came, and steps in the app say where they lead', async () => {
  const { messages, told, navigation } = setUp();
  const history = TestBed.inject(ShellHistory);
  navigation.start(() => undefined);
  const router = TestBed.inject(Router);
  await router.navigateByUrl('/home');
  const answers = () => told.map(({ data }) => data);

  messages.next({ data: BACK });
  await vi.waitFor(() => expect(router.url).toBe('/settings'));
  // The shell asked for this page itself, so the report adds no second message to the answer.
  history.report(page('pay'));
  expect(answers()).toEqual([BACK]);
  history.report(page('home'));
  history.report(page('inbox'));
  expect(answers().slice(1)).toEqual([
    { direction: 'back', menu: page('home') },
    { direction: 'forward', menu: page('inbox') },
  ]);
});

test('profiles that are opened from other profiles are pages of their own for the back key', () => {
  const { told } = setUp();
  const history = TestBed.inject(ShellHistory);
  // Only the parameters tell these pages apart. The second `bob` matches the profile below `cas`,
  // so it is a step back and not a fourth page.
  for (const id of ['ann', 'bob', 'cas', 'bob']) history.report(page('person'), { id });
  expect(pagesIn(told)).toEqual(['person', 'person', 'person', 'back']);
});

test('a page that the user chose while the app was starting opens after the first one', async () => {
  const { messages, navigation } = setUp();
  // A `Subject` doesn't replay, so this request is lost unless something is subscribed before
  // `start` is called.
  messages.next({ data: ENTRY });

  navigation.start(() => undefined);
  const router = TestBed.inject(Router);
  await router.navigateByUrl('/home');
  await vi.waitFor(() => expect(router.url).toBe('/settings'));
});

test.each([
  ['tab', TAB],
  ['back key', BACK],
])('the %s that leads to the open page stops another one that is still opening', async (_, request) => {
  const { messages, navigation } = setUp();
  const report = vi.fn();
  const router = TestBed.inject(Router);
  // The route's code arrives only when the test emits it, which keeps the navigation to
  // `/schedule` pending for as long as needed.
  const code = new Subject<typeof EmptyPage>();
  router.resetConfig([
    { path: 'settings', component: EmptyPage },
    { path: 'schedule', loadComponent: () => code },
  ]);
  navigation.start(report);
  await router.navigateByUrl('/settings');
  // Not awaited, because it can't finish before `code` emits.
  const opening = router.navigateByUrl('/schedule');

  messages.next({ data: request });
  // The request leads to the page that is already open, so the URL can't show that it was handled.
  // The callback given to `start` does.
  await vi.waitFor(() => expect(report).toHaveBeenCalledOnce());
  // The code comes after the request. A navigation that had not been cancelled would now open
  // `/schedule`; the router resolves a cancelled one to false.
  code.next(EmptyPage);
  code.complete();
  expect(await opening).toBe(false);
  expect(router.url).toBe('/settings');
});

test.each([
  ['a tab', TAB],
  ['an entry of the menu', ENTRY],
])('%s keeps history until the user has answered, and then leads to its page', async (_, request) => {
  const { messages, told, navigation } = setUp();
  const { answer } = openForm();
  navigation.start(() => undefined);
  const router = TestBed.inject(Router);
  await router.navigateByUrl('/home');

  messages.next({ data: request });
  // While the question is open, the shell must not drop its back stack, so the step is confirmed
  // with `clearPageStack: false`, even for an entry that came without it.
  const step = { direction: 'forward', menu: { ...request.menu, clearPageStack: false } };
  // The step forward is followed at once by one back to `statement`, which leaves the shell on the
  // page that is still open.
  expect(told.map(({ data }) => data)).toEqual([step, { direction: 'back', menu: page('statement') }]);
  await answer(true);
  // The answer only hands the original request back to the shell, with its own `clearPageStack`.
  // The app stays on `/home` until the request arrives again.
  await vi.waitFor(() => expect(told.at(-1)).toEqual({ action: 'navigateForward', data: request.menu }));
  expect(router.url).toBe('/home');
  messages.next({ data: request });
  await vi.waitFor(() => expect(router.url).toBe('/settings'));
});

test('a page with a form that the user keeps stays open, and so does the way back', async () => {
  const { messages, told, navigation } = setUp();
  const form = document.body.appendChild(document.createElement('form'));
  // The form is in the document's body, outside of what `TestBed` creates, so the test has to
  // remove it.
  onTestFinished(() => (form.remove(), formClosed(form)));
  // The user keeps the form the first time and gives it up the second time. Each question takes
  // one answer off the list.
  const answers = [false, true];
  formUsed(form, async () => answers.shift()!);
  navigation.start(() => undefined);
  const router = TestBed.inject(Router);
  await router.navigateByUrl('/home');

  messages.next({ data: BACK });
  await vi.waitFor(() => expect(answers).toEqual([true]));
  // The shell has already removed `statement` from its stack, so after confirming the step, the
  // app adds that page again.
  expect(pagesIn(told)).toEqual(['back', 'statement']);
  // The next answer is "Discard".
  await vi.waitFor(() => {
    // `waitFor` repeats the whole block, so the request may be sent more than once. The form
    // answers asynchronously, which makes the check after the first one too early.
    messages.next({ data: BACK });
    expect(told.at(-1)?.action).toBe('navigateBack');
  });
  messages.next({ data: BACK });
  await vi.waitFor(() => expect(router.url).toBe('/settings'));
});

// In the second case, the guard redirects to the page that is already open. Its empty `children`
// are there because Angular rejects a route that has neither a component, a redirect nor children.
test.each([
  ['can’t be had', { loadComponent: () => Promise.reject(new Error('offline')) }],
  ['leads back to the one that is open', { canActivate: [() => inject(Router).parseUrl('/home')], children: [] }],
])('the shell hears of a page that %s, and does not load the app anew', async (_, settings) => {
  const { messages, told, navigation } = setUp();
  const router = TestBed.inject(Router);
  router.resetConfig([
    { path: 'home', component: EmptyPage },
    { path: 'settings', ...settings },
  ]);
  navigation.start(() => undefined);
  await router.navigateByUrl('/home');
  messages.next({ data: ENTRY });
  // The step to `x` is confirmed before the page turns out not to open, and `back` then takes it
  // off the shell's stack again.
  await vi.waitFor(() => expect(pagesIn(told)).toEqual(['x', 'back']));
  expect(router.url).toBe('/home');
});

test('the back key closes the form on top and leaves the page under it open', async () => {
  const { messages, told, navigation } = setUp();
  // From bottom to top: a question without a button, a form with one, a menu that can be
  // dismissed, and an overlay that is already closing.
  const question = openOverlay(false);
  const form = openOverlay(false);
  form.innerHTML = '<ion-header><ion-buttons slot="start"><button></button></ion-buttons></ion-header>';
  form.querySelector('button')!.onclick = () => form.remove();
  const menu = openOverlay();
  const closing = openOverlay();
  closing.style.pointerEvents = 'none';
  // This overlay is on top but has announced its dismissal, so the back key must pass over it and
  // close the menu.
  closing.dispatchEvent(new Event('ionModalWillDismiss', { bubbles: true }));
  navigation.start(() => undefined);
  const router = TestBed.inject(Router);
  await router.navigateByUrl('/home');
  const goBack = () => messages.next({ data: BACK });

  goBack();
  await vi.waitFor(() => expect(pagesIn(told)).toEqual(['back', 'statement']));
  expect([menu.isConnected, form.isConnected]).toEqual([false, true]);
  goBack();
  await vi.waitFor(() => expect(form.isConnected).toBe(false));
  goBack();
  // Each press that opens no page posts two messages, `back` and the page that stays. Three
  // presses make six, and the question is still there after the third.
  await vi.waitFor(() => expect(told).toHaveLength(6));
  expect([question.isConnected, router.url]).toEqual([true, '/home']);

  question.remove();
  goBack();
  await vi.waitFor(() => expect(router.url).toBe('/settings'));
});

test('the back key opens a page’s own parent, if it has one', async () => {
  const { messages, navigation } = setUp();
  const child = document.body.appendChild(document.createElement('div'));
  onTestFinished(() => child.remove());
  child.className = 'ion-page';
  child.innerHTML = '<wr2-page data-has-parent="true"><zuv-nav-header></zuv-nav-header></wr2-page>';
  const openParent = vi.fn();
  // With `capture`, the outer element also hears events from the header inside it that don't
  // bubble.
  child.addEventListener('zuvNavBackButtonSelected', openParent, { capture: true });
  navigation.start(() => undefined);
  await TestBed.inject(Router).navigateByUrl('/home');

  messages.next({ data: BACK });
  await vi.waitFor(() => expect(openParent).toHaveBeenCalledOnce());
  // The request itself would have led to `/settings`, so the URL shows that it was left to the
  // page.
  expect(TestBed.inject(Router).url).toBe('/home');
});

test('the back key closes a preview and returns to the form under it', async () => {
  const { messages, navigation } = setUp();
  const pressed: (string | null)[] = [];
  const form = openOverlay(false);
  const bar = (button: string) =>
    `<ion-header><ion-buttons slot="start"><button>${button}</button></ion-buttons></ion-header>`;
  // Both bars have a button in the same slot, and the one in the inert form comes first in the
  // document. It must be skipped.
  form.innerHTML = `<pla-form inert>${bar('Close')}</pla-form><section>${bar('Back to the form')}</section>`;
  form.addEventListener('click', ({ target }) => pressed.push((target as HTMLElement).textContent));
  navigation.start(() => undefined);
  await TestBed.inject(Router).navigateByUrl('/home');
  messages.next({ data: BACK });
  await vi.waitFor(() => expect(pressed).toEqual(['Back to the form']));
});
