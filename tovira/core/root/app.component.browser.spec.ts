import { CUSTOM_ELEMENTS_SCHEMA, Component } from '@angular/core';
import { TestBed, type ComponentFixture } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { LoggerService, pageWindow, runningInLumeno } from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { TranslationService } from '@frame/language';
import { NavigationDataService, PagesService } from '@frame/navigation';
import { providePageKit } from '@frame/ui/provide-page-kit';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { Platform } from '@ionic/angular/platform';
import { Store, provideStore } from '@ngrx/store';
import type { WebViewPackage } from '@plugins/phone-plugins';
import { EventBusService } from '@shell/common/client';
import { NEVER, of } from 'rxjs';
import { CustomBrandingFacade } from '../branding';
import { PageWithToolbarEntered, PageWithoutToolbarEntered } from '../state/app.actions';
import { appFeature } from '../state/app.reducer';
import { AppComponent } from './app.component';

@Component({
  imports: [IonHeader, IonTitle, IonToolbar],
  template:
    '<ion-header><ion-toolbar color="primary"><ion-title>Person</ion-title></ion-toolbar></ion-header><h1 data-page-title>Ida</h1>',
})
class PersonPage {}

@Component({ template: '<p>No title here</p>' })
class PlainPage {}

const logger = { debug: vi.fn(), info: vi.fn(), warn: vi.fn(), error: vi.fn() };
const eventBus = { postMessageWithoutResponse: vi.fn(), fromMessage: () => NEVER };
const navigation = { shouldBlockSendNavComplete: false, getRoute: () => null };

interface Situation {
  inShell?: boolean;
  androidVersion?: string;
  webView?: WebViewPackage;
  systemWebView?: WebViewPackage;
}

let fixture: ComponentFixture<AppComponent>;
let dispatched: ReturnType<typeof vi.spyOn>;

async function setup({ inShell = true, androidVersion, webView, systemWebView }: Situation = {}) {
  vi.clearAllMocks();
  sessionStorage.clear();
  navigation.shouldBlockSendNavComplete = false;
  const webViewChecker = {
    getCurrentWebViewPackageInfo: vi.fn(async () => webView),
    getAndroidWebViewPackageInfo: vi.fn(async () => systemWebView),
  };
  TestBed.overrideComponent(AppComponent, {
    set: {
      imports: [IonRouterOutlet],
      schemas: [CUSTOM_ELEMENTS_SCHEMA],
      styleUrl: undefined,
      templateUrl: undefined,
      template: `<div style="position: relative; height: 600px"><ion-router-outlet #mainOutlet
        (stackWillChange)="routeActivated($event.enteringView.ref.instance)"
        (stackDidChange)="stackEvent($event)" /></div>`,
    },
  });
  TestBed.configureTestingModule({
    providers: [
      providePageKit({ animated: false }),
      provideRouter([
        { path: 'person/:id', component: PersonPage, data: { pageId: 'PersonHubPage' } },
        { path: 'plain', component: PlainPage, data: { pageId: 'PlainPage' } },
        { path: 'nameless', component: PlainPage },
      ]),
      provideStore({ app: appFeature.reducer }),
      { provide: LoggerService, useValue: logger },
      { provide: EventBusService, useValue: eventBus },
      { provide: NavigationDataService, useValue: navigation },
      { provide: PagesService, useValue: { getPageByPageName: () => null } },
      { provide: TranslationService, useValue: { currentLang$: of('en-US') } },
      { provide: CustomBrandingFacade, useValue: { getCustomBrandingColors: of(null) } },
      { provide: DeviceDetailsService, useValue: { deviceDetails: of({ version: androidVersion ?? null }) } },
      { provide: runningInLumeno, useValue: inShell },
      { provide: pageWindow, useValue: Object.assign(window, { plugins: androidVersion ? { webViewChecker } : {} }) },
    ],
  });
  vi.spyOn(TestBed.inject(Platform), 'is').mockImplementation(name => name === 'android' && !!androidVersion);
  dispatched = vi.spyOn(TestBed.inject(Store), 'dispatch');
  fixture = TestBed.createComponent(AppComponent);
  vi.spyOn(fixture.componentInstance, 'showUpdateWebViewModal').mockResolvedValue();
  await fixture.whenStable();
  return { webViewChecker };
}

/** Resolves when the page stack has shown the page. */
async function open(address: string) {
  const shown = vi.spyOn(fixture.componentInstance, 'stackEvent');
  await TestBed.inject(Router).navigateByUrl(address);
  await vi.waitFor(() => expect(shown).toHaveBeenCalled());
  shown.mockRestore();
}

const reports = () => eventBus.postMessageWithoutResponse.mock.calls.map(([action, , data]) => ({ action, data }));

test('a page change sets the toolbar, moves the focus to the title and tells the shell the page’s route', async () => {
  await setup();
  await open('/person/4711');
  expect(dispatched).toHaveBeenCalledWith(PageWithToolbarEntered());
  expect(document.activeElement?.textContent).toBe('Ida');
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
  expect(dispatched).toHaveBeenCalledWith(PageWithoutToolbarEntered());
});

test('a header that draws itself only after the page has come still gets the focus to its title', async () => {
  await setup();
  const page = document.body.appendChild(document.createElement('div'));
  page.innerHTML = '<button>Later</button><zuv-nav-header></zuv-nav-header>';
  const header = page.querySelector('zuv-nav-header')!;
  let draw = () => {};
  header.componentOnReady = () =>
    new Promise(resolve => {
      draw = () => {
        header.innerHTML = '<h1 id="header-title-0">News</h1>';
        header.classList.add('hydrated');
        resolve(header);
      };
    });
  const comesWithUserAt = async (element: HTMLElement | null) => {
    header.innerHTML = header.className = '';
    (document.activeElement as HTMLElement).blur();
    fixture.componentInstance.stackEvent({ enteringView: { element: page } });
    element?.focus();
    draw();
    await Promise.resolve();
    return document.activeElement?.textContent;
  };
  expect(await comesWithUserAt(null)).toBe('News');
  expect(await comesWithUserAt(page.querySelector('button'))).toBe('Later');
  page.remove();
});

test('a block holds back one report; pages without a name and pages outside the shell are not reported', async () => {
  await setup();
  navigation.shouldBlockSendNavComplete = true;
  await open('/plain');
  expect(reports()).toEqual([]);
  await open('/nameless');
  expect(reports()).toEqual([]);
  await open('/person/1');
  expect(reports()).toHaveLength(1);

  TestBed.resetTestingModule();
  await setup({ inShell: false });
  await open('/person/1');
  expect(reports()).toEqual([]);
});

const chrome = (versionName: string) => ({ packageName: 'com.android.chrome', versionName });
const system = (versionName: string) => ({ packageName: 'com.google.android.webview', versionName });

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
  await vi.waitFor(() => expect(dispatched).toHaveBeenCalled());
  const asked = vi.mocked(showUpdateWebViewModal).mock.calls.map(([{ packageName }]) => packageName);
  expect(asked).toEqual(situation.asksToUpdate ? [situation.asksToUpdate] : []);
});

test('a failed look at the web view is logged, and the app goes on', async () => {
  const { webViewChecker } = await setup({ androidVersion: '9', webView: chrome('90.0') });
  webViewChecker.getCurrentWebViewPackageInfo.mockRejectedValue(new Error('no package'));
  await fixture.componentInstance.checkWebViewCompatibility();
  await fixture.componentInstance.resolveWebViewKeyboardIssues();
  expect(logger.error).toHaveBeenCalledTimes(2);
});
