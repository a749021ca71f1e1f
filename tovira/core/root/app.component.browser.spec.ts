/*
 * Starts the root component with small pages made for the purpose and checks what it does around
 * them: focus, document title, reports to the shell, the first spinner and the web view's version.
 * Each test calls setup first, which fills the shared app, fixture and shell spy, and most then
 * navigate with open. Some tests call stackEvent directly with a hand-made element, to control
 * exactly when a page appears and where the focus is at that moment.
 */
import { CUSTOM_ELEMENTS_SCHEMA, Component, ViewEncapsulation, makeEnvironmentProviders } from '@angular/core';
import { TestBed, type ComponentFixture } from '@angular/core/testing';
import { NavigationEnd, Router, RouterOutlet } from '@angular/router';
import { runningInLumeno } from '@frame/contracts';
import { NavigationDataService } from '@frame/navigation';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { Platform } from '@ionic/angular/platform';
import type { WebViewPackage } from '@plugins/phone-plugins';
import { EventBusService } from '@shell/common/client';
import { startApp, type TestApp } from '@tovira/testing';
import type { MockInstance } from 'vitest';
import { AppSetWebViewVersion, PageWithToolbarEntered, PageWithoutToolbarEntered } from '../state/app.actions';
import { AppComponent } from './app.component';

/**
 * The toolbar and the marked heading have different texts, so a test that finds "Ida" knows that
 * the heading was used and not the toolbar's title.
 */
@Component({
  imports: [IonHeader, IonTitle, IonToolbar],
  template:
    '<ion-header><ion-toolbar color="primary"><ion-title>Person</ion-title></ion-toolbar></ion-header><h1 data-page-title>Ida</h1>',
})
class PersonPage {}

@Component({ template: '<p>No title here</p>' })
class PlainPage {}

/**
 * Has an outlet of its own, so a move between its children replaces only a part of the page.
 */
@Component({ imports: [RouterOutlet], template: '<router-outlet />' })
class HubPage {}

/**
 * Without encapsulation, the rules from the kit's stylesheet also reach the spinner and the
 * button. The schema allows the spinner's tag although no component for it is imported.
 */
@Component({
  imports: [IonContent],
  template: '<ion-content><pla-list-spinner /><button>Below</button></ion-content>',
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  styleUrl: '../../ui/kit.css',
  encapsulation: ViewEncapsulation.None,
})
class LoadingHubPage {}

/**
 * The route "nameless" displays the same component as "plain" but has no pageId, so a difference
 * between the two comes from the route data alone.
 */
const area = {
  routes: [
    { path: 'loading', component: LoadingHubPage },
    { path: 'person/:id', component: PersonPage, data: { pageId: 'PersonHubPage' } },
    { path: 'plain', component: PlainPage, data: { pageId: 'PlainPage' } },
    { path: 'nameless', component: PlainPage },
    {
      path: 'hub',
      component: HubPage,
      children: [
        { path: 'start', component: PlainPage },
        { path: 'person', component: PersonPage },
      ],
    },
  ],
  provideArea: () => makeEnvironmentProviders([]),
};

/**
 * Without an Android version, the platform isn't reported as Android and the window has no device.
 */
interface Situation {
  inShell?: boolean;
  androidVersion?: string;
  webView?: WebViewPackage;
  systemWebView?: WebViewPackage;
}

let app: TestApp;
let fixture: ComponentFixture<AppComponent>;
let sentToShell: MockInstance<EventBusService['postMessageWithoutResponse']>;

/**
 * The order matters. The window's device and plugins are in place before the app starts, and the
 * platform is mocked before the component is created. The update modal can be replaced only
 * afterwards, on the instance, but still before the wait that lets pending work finish.
 */
async function setup({ inShell = true, androidVersion, webView, systemWebView }: Situation = {}) {
  vi.clearAllMocks();
  sessionStorage.clear();
  const webViewChecker = {
    getCurrentWebViewPackageInfo: vi.fn(async () => webView),
    getAndroidWebViewPackageInfo: vi.fn(async () => systemWebView),
  };
  const device = androidVersion && { version: androidVersion };
  Object.assign(window, { device, plugins: { webViewChecker } });
  app = await startApp({
    area,
    providers: [{ provide: runningInLumeno, useValue: inShell }],
  });
  sentToShell = vi.spyOn(app.get(EventBusService), 'postMessageWithoutResponse');
  vi.spyOn(app.get(Platform), 'is').mockImplementation(name => name === 'android' && !!androidVersion);
  fixture = TestBed.createComponent(AppComponent);
  vi.spyOn(fixture.componentInstance, 'showUpdateWebViewModal').mockResolvedValue();
  await fixture.whenStable();
  return { webViewChecker };
}

/** Resolves when the page stack has displayed the page. */
async function open(address: string) {
  // Watches before navigating, so that a quick event isn't missed. Restoring the spy afterwards
  // makes the next call wait for its own event.
  const shown = vi.spyOn(fixture.componentInstance, 'stackEvent');
  await TestBed.inject(Router).navigateByUrl(address);
  await vi.waitFor(() => expect(shown).toHaveBeenCalled());
  shown.mockRestore();
}

const reports = () => sentToShell.mock.calls.map(([action, , data]) => ({ action, data }));

test('a page change sets the toolbar, moves the focus to the title and tells the shell the page’s route', async () => {
  await setup();
  await open('/person/4711');
  expect(app.actions).toContainEqual(PageWithToolbarEntered());
  await expect.poll(() => document.activeElement?.textContent).toBe('Ida');
  // The address holds the route's pattern, not the actual one: "person/:id" is encoded as
  // "person%2F%3Aid", and 4711 doesn't appear in the report.
  expect(reports()).toEqual([
    {
      action: 'navigationComplete',
      data: {
        direction: 'forward',
        menu: {
          id: 'tov.PersonHubPage',
          type: 'WEB_CORDOVA',
          label: 'PersonHubPage',
          showToolbar: false,
          spa: 'tov',
          url: 'https://localhost/tovira/index.html?inPageRedirect=person%2F%3Aid',
        },
      },
    },
  ]);
  await open('/plain');
  expect(app.actions).toContainEqual(PageWithoutToolbarEntered());
});

test('a spinner covers the page area until the first page has opened', async () => {
  await setup();
  expect(document.querySelector('pla-loading-page')).not.toBeNull();
  await open('/plain');
  await expect.poll(() => document.querySelector('pla-loading-page')).toBeNull();
});

test('on a new page, everything below a spinner is hidden until the user does something', async () => {
  await setup();
  await open('/loading');
  const below = document.querySelector('ion-content button')!;
  // The animation's name tells whether the hiding rule applies, without waiting for the animation
  // to run.
  await expect.poll(() => getComputedStyle(below).animationName).toBe('pla-wait');
  document.querySelector('pla-list-spinner')!.dispatchEvent(new MouseEvent('click', { bubbles: true }));
  expect(getComputedStyle(below).animationName).toBe('none');
});

test('when only a part of the page on screen is replaced, its new title gets the focus', async () => {
  await setup();
  await open('/hub/start');
  // Uses the router directly, because open would wait for an event from the page stack, and this
  // test is about a change inside the page.
  await TestBed.inject(Router).navigateByUrl('/hub/person');
  await expect.poll(() => document.activeElement?.textContent).toBe('Ida');
  await expect.poll(() => document.title).toBe('Ida | Tovira');
});

test('a page without a name in the registry is named after its heading, even if that appears later', async () => {
  await setup();
  await open('/nameless');
  await expect.poll(() => document.title).toBe('Tovira');
  const heading = document.querySelector('p')!.parentElement!.appendChild(document.createElement('h1'));
  heading.dataset['pageTitle'] = '';
  // The first name tests a heading that is added late, the second a heading whose text changes
  // while the page stays.
  for (const name of ['Harvest bonus', 'Winter bonus']) {
    heading.textContent = name;
    await expect.poll(() => document.title).toBe(`${name} | Tovira`);
  }
  // This page has no heading, so the title must drop the previous page's name.
  await open('/plain');
  await expect.poll(() => document.title).toBe('Tovira');
});

test('the title gets the focus when a page changes to another person and the focused element is removed', async () => {
  await setup();
  await open('/person/1');
  const row = document.querySelector('h1')!.parentElement!.appendChild(document.createElement('button'));
  row.focus();
  const router = TestBed.inject(Router);
  // Removing the focused button as the navigation ends leaves the focus on no element of the page,
  // so the title is free to take it.
  const turns = router.events.subscribe(event => event instanceof NavigationEnd && row.remove());
  await router.navigateByUrl('/person/2');
  turns.unsubscribe();
  await expect.poll(() => document.activeElement?.textContent).toBe('Ida');
});

test('the title gets the focus even if its header renders after the page has appeared', async () => {
  await setup();
  const page = document.body.appendChild(document.createElement('div'));
  page.innerHTML = '<button>Later</button><zuv-nav-header></zuv-nav-header>';
  const header = page.querySelector('zuv-nav-header')!;
  await header.componentOnReady();
  // Replaced as soon as someone waits for the header. Calling it then renders the title and ends
  // that wait, so the test chooses when the header is ready.
  let draw = () => {};
  header.componentOnReady = () =>
    new Promise(resolve => {
      draw = () => {
        header.innerHTML = '<h1 id="header-title-0">News</h1>';
        header.classList.add('hydrated');
        resolve(header);
      };
    });
  // Each run empties the header and clears the focus, then announces the page. The user's focus is
  // set between that and the drawing, which is the moment under test: with no element the title
  // gets the focus, with the button it stays there.
  const comesWithUserAt = async (element: HTMLElement | null) => {
    header.innerHTML = header.className = '';
    (document.activeElement as HTMLElement).blur();
    fixture.componentInstance.stackEvent({ enteringView: { element: page } });
    element?.focus();
    draw();
    // Gives the code that waits for the header a turn to continue before the focus is read.
    await Promise.resolve();
    return document.activeElement?.textContent;
  };
  expect(await comesWithUserAt(null)).toBe('News');
  expect(await comesWithUserAt(page.querySelector('button'))).toBe('Later');
  page.remove();
});

test('the title doesn’t take the focus from a field in which the user is already typing', async () => {
  await setup();
  const page = document.body.appendChild(document.createElement('div'));
  page.innerHTML = '<h1 data-page-title>Search</h1><input />';
  page.querySelector('input')!.focus();
  fixture.componentInstance.stackEvent({ enteringView: { element: page } });
  expect(document.activeElement?.localName).toBe('input');
  // The same page is announced again without a focused field, which shows that the field alone had
  // kept the title from getting the focus.
  page.querySelector('input')!.blur();
  fixture.componentInstance.stackEvent({ enteringView: { element: page } });
  expect(document.activeElement?.textContent).toBe('Search');
  page.remove();
});

test('a block suppresses one report; pages without a name and pages outside the shell are never reported', async () => {
  await setup();
  // One navigation uses up the block: "/plain" isn't reported, and the later "/person/1" is,
  // without anything being reset here. "/nameless" in between is silent because it has no pageId.
  app.get(NavigationDataService).shouldBlockSendNavComplete = true;
  await open('/plain');
  expect(reports()).toEqual([]);
  await open('/nameless');
  expect(reports()).toEqual([]);
  await open('/person/1');
  expect(reports()).toHaveLength(1);

  // The providers can't be changed once the app has started, so the case outside the shell needs a
  // fresh test module.
  TestBed.resetTestingModule();
  await setup({ inShell: false });
  await open('/person/1');
  expect(reports()).toEqual([]);
});

const chrome = (versionName: string) => ({ packageName: 'com.android.chrome', versionName });
const system = (versionName: string) => ({ packageName: 'com.google.android.webview', versionName });

// With Chrome on Android 9, 48.0.1 leads to a question, while 49.0 and a bare "48" without a dot
// don't. On 7.1, the current web view is at 90.0, but the system's package at 44.2 still leads to
// one. On 6.0 there is no current package at all, and the system's is used.
test.each([
  { androidVersion: '9', webView: chrome('48.0.1'), asksToUpdate: 'com.android.chrome' },
  { androidVersion: '9', webView: chrome('49.0'), asksToUpdate: undefined },
  { androidVersion: '9', webView: chrome('48'), asksToUpdate: undefined },
  {
    androidVersion: '7.1',
    webView: system('90.0'),
    systemWebView: system('44.2'),
    asksToUpdate: system('').packageName,
  },
  { androidVersion: '6.0', systemWebView: system('44.2'), asksToUpdate: system('').packageName },
])('Android $androidVersion with $webView.versionName asks to update $asksToUpdate', async situation => {
  await setup(situation);
  const { showUpdateWebViewModal } = fixture.componentInstance;
  // The version action shows that the check has got far enough. Without this wait, the rows that
  // expect no question could pass before anything was checked.
  await vi.waitFor(() => expect(app.actions.map(({ type }) => type)).toContain(AppSetWebViewVersion.type));
  const asked = vi.mocked(showUpdateWebViewModal).mock.calls.map(([{ packageName }]) => packageName);
  // Comparing the whole list also proves that the question is asked no more than once.
  expect(asked).toEqual(situation.asksToUpdate ? [situation.asksToUpdate] : []);
});

test('a failed check of the web view’s version is logged, and the app continues', async () => {
  const { webViewChecker } = await setup({ androidVersion: '9', webView: chrome('90.0') });
  // The lookup works during setup and fails from here on, so the two errors come from the two
  // calls below, one each. Both are awaited, so a rejection that wasn't caught would fail the
  // test.
  webViewChecker.getCurrentWebViewPackageInfo.mockRejectedValue(new Error('no package'));
  await fixture.componentInstance.checkWebViewCompatibility();
  await fixture.componentInstance.resolveWebViewKeyboardIssues();
  expect(app.logger.lines('error')).toHaveLength(2);
});
