/*
 * Checks what the store's selectors return and how the running app reacts to failures. The first
 * tests call functions directly or set up a bare store, so each decides which slices exist. The
 * later ones start the app with `startApp` and act on it from outside, through document events,
 * navigation or an unhandled rejection. What follows such an act may come later, so they wait for
 * the toast, address or selector value that they expect.
 */
import { Component, makeEnvironmentProviders } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { failed, loaded, loading, notLoaded } from '@frame/state/loadable';
import { injectSettle } from '@frame/state/settle';
import {
  Store,
  createActionGroup,
  createFeature,
  createReducer,
  on,
  props,
  provideState,
  provideStore,
} from '@ngrx/store';
import { startApp } from '@tovira/testing';
import { of } from 'rxjs';
import { initialAppState } from './app.reducer';
import { coreFeature, getModalOpen, getRootChannelBySubChannelCode, getUserPreferenceLanguages } from './core.slice';
import {
  SetEmployeePreferences,
  employeePreferencesFeature,
  getEmployeePreferences,
} from './employee-preferences.slice';

test('the app creates a support code only outside the shell', () => {
  const page = document.implementation.createHTMLDocument();
  expect(initialAppState(page).supportCode).toMatch(/^[0-9a-f-]{36}$/);
  // The same document is used for both calls, so this attribute alone accounts for the change from
  // a code to null.
  page.head.setAttribute('data-native-host', 'lumeno');
  expect(initialAppState(page).supportCode).toBeNull();
});

test('a sub-channel belongs to the first channel that has it', () => {
  const channel = (code: string, ...codes: string[]) => ({
    code,
    enabled: true,
    subChannels: codes.map(sub => ({ code: sub, enabled: true })),
  });
  const channels = [channel('pay'), channel('inbox', 'todo'), channel('other', 'todo')];
  expect(getRootChannelBySubChannelCode('todo').projector(channels)?.code).toBe('inbox');
  // "tod" is only the beginning of a code that exists. A search by prefix would find "inbox" here,
  // so codes must match as a whole.
  expect(getRootChannelBySubChannelCode('tod').projector(channels)).toBeNull();
});

test('preferences are empty before their part of the store exists, and are the same in all of a person’s companies', () => {
  TestBed.configureTestingModule({ providers: [provideStore(), provideState(employeePreferencesFeature)] });
  const store = TestBed.inject(Store);
  // The store has no core slice yet, so the selector must cope with a missing state instead of
  // reading a field of undefined.
  expect(store.selectSignal(getUserPreferenceLanguages)()).toEqual([]);
  TestBed.inject(Store).addReducer(coreFeature.name, coreFeature.reducer as never);
  expect(store.selectSignal(getUserPreferenceLanguages)()).toEqual([]);

  store.dispatch(SetEmployeePreferences({ employeeId: 'E1|C1', preferences: { view: 'list' } }));
  store.dispatch(SetEmployeePreferences({ employeeId: 'myself', preferences: { view: 'grid' } }));
  // Stored for "E1|C1" and read for "E1|C2": the part before the bar is enough to find the
  // preferences. "myself" has no bar and keeps its own entry, so the second dispatch doesn't
  // replace the first.
  expect(store.selectSignal(getEmployeePreferences('E1|C2'))()).toEqual({ view: 'list' });
  expect(store.selectSignal(getEmployeePreferences('myself'))()).toEqual({ view: 'grid' });
});

test('a request fails if a reducer can’t use its response', async () => {
  const Api = createActionGroup({
    source: 'Names',
    events: { Loaded: props<{ names: string[] }>(), Failed: props<{ error: unknown }>() },
  });
  const feature = createFeature({
    name: 'names',
    reducer: createReducer(
      loading(notLoaded<string[]>([])),
      on(Api.loaded, (_, { names }) => loaded(names.map(name => name.trim()))),
      on(Api.failed, (state, { error }) => failed(state, error)),
    ),
  });
  const { store } = await startApp({ providers: [provideState(feature)] });
  // The answer is an object without `map`, so creating the action succeeds and `names.map` throws
  // a TypeError in the reducer. The state must end up with that error and must not stay loading.
  TestBed.runInInjectionContext(injectSettle)(
    of({} as string[]),
    names => Api.loaded({ names }),
    error => Api.failed({ error }),
  ).subscribe(action => store.dispatch(action));
  expect(store.selectSignal(feature.selectNamesState)()).toMatchObject({
    loading: false,
    error: expect.any(TypeError),
  });
});

test('a closed modal counts as closed, even if it stays in its page’s template', async () => {
  const isOpen = (await startApp()).store.selectSignal(getModalOpen);
  const modal = document.body.appendChild(document.createElement('ion-modal'));
  const tell = (event: string) => modal.dispatchEvent(new CustomEvent(event, { bubbles: true }));
  tell('ionModalWillPresent');
  modal.className = 'show-modal';
  expect(isOpen()).toBe(true);

  // Ionic sends the event before it hides the modal; it removes "show-modal" in the next frame.
  tell('ionModalDidDismiss');
  // From here the modal has both classes, as "show-modal" is never removed in this test. It must
  // count as closed all the same.
  modal.classList.add('overlay-hidden');
  await vi.waitFor(() => expect(isOpen()).toBe(false));
});

@Component({ template: 'The far page' })
class FarPage {}

test.each([
  ['/settings', '/settings'],
  // It would be the first page.
  [undefined, '/home'],
])(
  'from %s, a page that can’t be loaded shows an error and leaves the user at %s, and another tap opens it',
  async (before, stays) => {
    // Read at each call of `loadComponent`, so the same route first fails and later loads.
    let isOffline = true;
    const loadComponent = () => (isOffline ? Promise.reject(new Error('offline')) : Promise.resolve(FarPage));
    const app = await startApp({
      area: { routes: [{ path: 'far', loadComponent }], provideArea: () => makeEnvironmentProviders([]) },
    });
    if (before) await app.open(before);
    await expect(app.open('far')).rejects.toThrow('offline');
    await vi.waitFor(() => expect(app.url).toBe(stays));
    await vi.waitFor(() => expect(app.toasts).toEqual(['Something went wrong. Please try again later.']));

    isOffline = false;
    // This works only if the failed load isn't remembered: the router has to call `loadComponent`
    // again.
    await app.open('far');
    await app.shows('The far page');
  },
);

// The page runs main-old.js. A server that names main-new.js has moved on, one that names
// main-old.js hasn't, and an Error stands for a server without an answer.
test.each([
  {
    server: 'has a newer version',
    answer: new Response('<script src="main-new.js">'),
    text: /^The app has been updated/,
  },
  { server: 'has this version', answer: new Response('<script src="main-old.js">'), text: /^Something went wrong/ },
  { server: 'can’t be reached', answer: new TypeError('Failed to fetch'), text: /communication hiccup/ },
])('if the file of a dialog is missing and the server $server, the user is told so', async ({ answer, text }) => {
  const script = document.createElement('script');
  Object.assign(script, { type: 'module', src: 'main-old.js' });
  document.head.append(script);
  // A throw in an async function becomes a rejected promise, which is how `fetch` reports a
  // network failure.
  const fetched = vi.spyOn(window, 'fetch').mockImplementation(async () => {
    if (answer instanceof Error) throw answer;
    return answer;
  });
  // Registered before the app starts, so the script and the spy are also removed if a later step
  // fails.
  onTestFinished(() => (script.remove(), fetched.mockRestore()));
  const app = await startApp();
  const reason = new TypeError('Failed to fetch dynamically imported module: https://app.example/chunk-old.js');
  window.dispatchEvent(Object.assign(new Event('unhandledrejection'), { reason }));
  await vi.waitFor(() => expect(app.toasts).toEqual([expect.stringMatching(text)]));
});
