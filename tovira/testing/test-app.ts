import { HTTP_INTERCEPTORS, HttpBackend } from '@angular/common/http';
import { provideLocationMocks } from '@angular/common/testing';
import { Component, type EnvironmentProviders, type Provider, type ProviderToken } from '@angular/core';
import { TestBed, type ComponentFixture } from '@angular/core/testing';
import { Router, provideRouter, type Routes } from '@angular/router';
import { authFeature } from '@session/auth/auth.slice';
import { provideTenantState } from '@session/tenant/provide-tenant-state';
import {
  AuthActions,
  LoggerService,
  SenderName,
  TenantActions,
  accessToken$,
  isLoggedIn$,
  onAppIsReady$,
  ShowToast,
} from '@frame/contracts';
import { FeatureFlagsService, type FeatureFlagId } from '@frame/feature-flags';
import { defaultRetryOptions } from '@frame/http';
import { SPLIT_VIEW_OUTLET } from '@frame/navigation';
import { WriteInterceptor } from '@frame/http/write.interceptor';
import { provideFrame } from '@frame/provide-frame';
import { provideNavigation } from '@frame/provide-navigation';
import { SecureStorageService, StorageService } from '@frame/storage';
import { ToastEffects } from '@frame/ui';
import { provideIonic } from '@frame/ui/provide-ionic';
import { ToastController } from '@frame/ui/overlays';
import { Actions, provideEffects } from '@ngrx/effects';
import { Store, provideState, type Action } from '@ngrx/store';
import { RecordingLogger } from '@shell/common/testing/recording-logger';
import { filter, firstValueFrom, of } from 'rxjs';
import { defineCustomElements } from 'tembra/loader';
import { BRANDING_PATH } from '../core/branding/branding-api';
import { environment } from '../core/environment';
import { EmployeePath, type ProfileAnswer } from '../core/people/employees-api';
import { MyselfDataService } from '../core/people/myself-data.service';
import { provideCore } from '../core/provide-core';
import { AppComponent } from '../core/root/app.component';
import { lookTimes } from '../core/http/record-writes';
import { pages } from '../pages';
import { texts as startTexts } from '../start-texts';
import { GATEWAY_URL, FakeGateway, refusal } from './fake-gateway';

/** Who is signed in. */
export const ME: ProfileAnswer = {
  eeid: 'E100',
  employeeId: 'E100',
  companyId: 'C1',
  homeCompanyId: 'C1',
  companyCountryCode: 'USA',
  firstName: 'Ida',
  lastName: 'Berg',
  jobTitle: 'Baker',
  directReports: 0,
  employmentStatus: 'A',
};

export interface Situation {
  /** The area's file: `import * as area from './pay.area'`. Without one, no screen is shown. */
  area?: { routes: Routes; provideArea: () => EnvironmentProviders };
  /** The feature flags that are on. */
  flags?: readonly FeatureFlagId[];
  /** What differs from `ME`. */
  myself?: Partial<ProfileAnswer>;
  /** Sets the answers that must be there from the start. */
  server?: (server: FakeGateway) => unknown;
  /** Such as `providePayRoot()`, or another area's store. */
  providers?: (Provider | EnvironmentProviders)[];
}

const isRealBrowser = !navigator.userAgent.includes('jsdom');
const PRESSABLE =
  'zuv-button, ion-button, zuv-list-item, zuv-image-button, button, a, [role=button], [role=tab], [role=radio]';
const textOf = (element: Element | null) => element?.textContent?.replace(/\s+/g, ' ').trim() ?? '';

@Component({ template: '' })
class OtherPage {}

/** The product app with a signed-in user: real store, effects, services, navigation and English texts. */
export class TestApp {
  readonly server = new FakeGateway();
  readonly logger = new RecordingLogger();
  readonly actions: Action[] = [];
  private fixture?: ComponentFixture<AppComponent>;

  get store(): Store {
    return this.get(Store);
  }

  /** The route that is open, such as "/pay/statements?year=2024"; also one of another area. */
  get url(): string {
    return this.get(Router).url;
  }

  /** The page on top of the stack, or the alert, sheet or modal above it. */
  get page(): HTMLElement {
    const overlays = document.querySelectorAll<HTMLElement>(
      ':is(ion-action-sheet, ion-alert, ion-modal):not(.overlay-hidden)',
    );
    const shown = document.querySelectorAll<HTMLElement>('ion-router-outlet > :not(.ion-page-hidden)');
    return [...shown, ...overlays].at(-1) ?? document.body;
  }

  /** Whether none of the area's pages is open. */
  get showsOtherPage(): boolean {
    let { root: route } = this.get(Router).routerState;
    while (route.firstChild) route = route.firstChild;
    return route.component === OtherPage;
  }

  /** The messages of the toasts so far, each after its header if it has one. */
  get toasts(): string[] {
    return this.actions.flatMap(action => {
      if (action.type !== ShowToast.type) return [];
      const { header, message } = (action as ReturnType<typeof ShowToast>).payload;
      return header ? `${header}: ${message}` : message;
    });
  }

  get<T>(token: ProviderToken<T>): T {
    return TestBed.inject(token);
  }

  async open(route: string): Promise<void> {
    this.fixture ??= TestBed.createComponent(AppComponent);
    await this.get(Router).navigateByUrl(route);
    await this.fixture.whenStable();
  }

  /** What the page, or its first element that matches, says now. */
  text(selector?: string): string {
    return textOf(selector ? this.page.querySelector(selector) : this.page);
  }

  /** Waits until the page says this. */
  async shows(text: string | RegExp): Promise<void> {
    await this.eventually(() => expect(this.text()).toMatch(text));
  }

  /** Waits for an element of the page. */
  find<Found extends HTMLElement>(selector: string): Promise<Found> {
    return this.eventually(() => this.page.querySelector<Found>(selector) ?? missing(selector));
  }

  /**
   * Clicks the button, row or link with this label, or else the innermost whose text contains it. A `zuv-*` element can
   * be pressed only in a "*.browser.spec.ts".
   */
  async press(label: string): Promise<void> {
    const pressable = await this.eventually(() => {
      const all = [...this.page.querySelectorAll<HTMLElement>(PRESSABLE)].reverse();
      const found =
        all.find(element => textOf(element) === label || element.getAttribute('aria-label') === label) ??
        all.find(element => textOf(element).includes(label));
      return found ?? missing(`"${label}" to press`);
    });
    if (pressable.localName.startsWith('zuv-')) needElements('press');
    await ready(pressable);
    // A button that has just been enabled takes clicks only once it has drawn itself again.
    const isLagging = () =>
      pressable.localName === 'zuv-button' &&
      !(pressable as HTMLButtonElement).disabled &&
      pressable.shadowRoot?.querySelector('button:disabled');
    await vi.waitUntil(() => !pressable.isConnected || !isLagging(), { interval: 20 });
    await this.eventually(() => expect(coverOf(pressable), `what covers "${label}"`).toBeNull());
    pressable.click();
  }

  /** Presses what opens a modal, and waits until that has opened. Only in a "*.browser.spec.ts". */
  async pressForModal(label: string): Promise<void> {
    needElements('pressForModal');
    const isOpen = new Promise(resolve => document.addEventListener('ionModalDidPresent', resolve, { once: true }));
    await this.press(label);
    await isOpen;
  }

  /** Types into the field that the selector finds, or the one inside it. Only in a "*.browser.spec.ts". */
  async fill(selector: string, value: string): Promise<void> {
    needElements('fill');
    const field = await this.find<HTMLInputElement>(
      `:is(${selector}):is(input, textarea), :is(${selector}) :is(input, textarea)`,
    );
    field.focus();
    field.value = value;
    for (const type of ['input', 'change']) field.dispatchEvent(new Event(type, { bubbles: true }));
    field.blur();
  }

  private async eventually<Result>(check: () => Result): Promise<Result> {
    try {
      return await vi.waitFor(check, { interval: 20 });
    } catch (error) {
      throw new Error(`${String(error)}\nAt ${this.url}.`, { cause: error });
    }
  }
}

/** Starts the app and signs in. Enough for tests of a store or a service; `openPage` goes on to a screen. */
export async function startApp({ area, flags = [], myself, server, providers = [] }: Situation = {}): Promise<TestApp> {
  if (isRealBrowser) await defineCustomElements();
  else completeJsdom();
  // A failed read is still repeated, but nobody waits for it.
  const { interval } = defaultRetryOptions;
  defaultRetryOptions.interval = 0;
  onTestFinished(() => void (defaultRetryOptions.interval = interval));
  // The same for a change whose response was lost.
  const times = lookTimes.splice(1);
  onTestFinished(() => void lookTimes.push(...times));

  const app = new TestApp();
  onTestFailed(() => app.server.tellUnanswered());
  const me = { ...ME, ...myself };
  const flagList = flags.map(key => ({ key, active: true }));
  app.server
    .on('GET', 'assets/config/app.config.json', {
      termsOfUseUrl: 'https://tovira.example/terms',
      privacyUrl: 'https://tovira.example/privacy',
    })
    .on('GET', 'api/v1/featureflags', flagList)
    .on('GET', EmployeePath.profile.replace(':eeid', 'myself'), me)
    .on('GET', EmployeePath.profile.replace(':eeid', me.eeid), me)
    .on('GET', EmployeePath.company, {
      companyId: me.companyId,
      companyName: 'Bracken',
      country: me.companyCountryCode,
    })
    .on('GET', BRANDING_PATH, refusal(404))
    .on('GET', EmployeePath.photo, refusal(404));
  server?.(app.server);

  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      // Before all other interceptors.
      { provide: HTTP_INTERCEPTORS, multi: true, useClass: WriteInterceptor },
      provideFrame(
        { ...environment, logging: { level: 'info', defaultUrl: '' } },
        { senderName: SenderName.ZUV_TOV, texts: startTexts },
      ),
      provideIonic({ animated: false }),
      provideRouter([
        ...(area?.routes ?? []),
        {
          matcher: consumed => (consumed.length ? { consumed } : null),
          outlet: SPLIT_VIEW_OUTLET,
          component: OtherPage,
        },
        { path: '**', component: OtherPage },
      ]),
      provideLocationMocks(),
      provideNavigation(pages),
      provideSession(),
      provideCore(),
      area?.provideArea() ?? [],
      { provide: HttpBackend, useValue: app.server },
      { provide: LoggerService, useValue: app.logger },
      { provide: StorageService, useValue: memoryStorage() },
      { provide: SecureStorageService, useValue: memoryStorage() },
      providers,
    ],
  });
  // Else the page would not hear of the way back.
  app.get(Router).setUpLocationChangeListener();
  app.get(Actions).subscribe(action => app.actions.push(action));
  app.get(FeatureFlagsService).setFeatureFlagValues(Object.fromEntries(flags.map(id => [id, true])));
  endToastsWithTest(app.get(ToastController));
  await signIn(app);
  onTestFinished(() =>
    document
      .querySelectorAll('ion-action-sheet, ion-alert, ion-modal, ion-popover, ion-toast')
      .forEach(overlay => overlay.remove()),
  );
  return app;
}

/** A toast whose files load until after the test would cover the buttons of the next one. */
function endToastsWithTest(toasts: ToastController): void {
  const create = toasts.create.bind(toasts);
  let isOver = false;
  onTestFinished(() => void (isOver = true));
  toasts.create = async options => {
    // The timer would outlive the test, too, and fail once the simulated page is gone.
    const toast = await create(isRealBrowser ? options : { ...options, duration: 0 });
    if (isOver) toast.remove();
    return toast;
  };
}

/**
 * Opens a route of an area. In a "*.browser.spec.ts" the `zuv-*` elements work; in any other they are plain tags that
 * show their content, which is faster and enough for what a page says.
 */
export async function openPage(route: string, situation: Situation): Promise<TestApp> {
  const app = await startApp(situation);
  await app.open(route);
  if (situation.area && app.showsOtherPage && !isRoute(route)) throw new Error(`No page has the route "${route}".`);
  return app;
}

/** Whether a page of any area has this address. */
const isRoute = (address: string) =>
  pages.some(({ route }) => new RegExp(`^/?${route.replace(/:\w+/g, '[^/?]+')}(\\?|$)`).test(address));

/** The session's state without the sign-in's effects, which would talk to the identity server. */
const provideSession = () => [
  provideTenantState(),
  provideState(authFeature),
  provideEffects(ToastEffects),
  { provide: onAppIsReady$, useValue: of(true) },
  { provide: isLoggedIn$, deps: [Store], useFactory: (store: Store) => store.select(authFeature.selectIsLoggedIn) },
  { provide: accessToken$, deps: [Store], useFactory: (store: Store) => store.select(authFeature.selectAccessToken) },
];

async function signIn(app: TestApp): Promise<void> {
  const instances = [
    { serviceCode: 'mobile.app.gateway', url: GATEWAY_URL },
    { serviceCode: 'performance.gateway', url: `${GATEWAY_URL}/performance` },
  ];
  const tmsTenant = { id: 'tenant-1', activationCode: 'BRACKEN', alias: 'bracken', instances };
  const token = { value: `e30.${btoa(JSON.stringify({ sub: ME.eeid }))}.signature` };
  const response = {
    accessToken: token,
    idToken: token,
    refreshToken: token,
    subject: ME.eeid,
    userName: 'ida',
    languageTag: 'en-US',
  };
  app.store.dispatch(
    TenantActions.LoadTenantSuccess({ tmsTenant, companyAccessCode: 'BRACKEN', timestamp: Date.now() }),
  );
  app.store.dispatch(AuthActions.AuthTokensIssued({ response, currentTime: Date.now() }));
  app.store.dispatch(AuthActions.AuthStateRestored({ isLoggedIn: true }));
  await firstValueFrom(app.get(MyselfDataService).getMyDefaultId().pipe(filter(Boolean)));
}

function memoryStorage() {
  const values = new Map<string, unknown>();
  return {
    storageReady: of(true),
    init: async () => undefined,
    isSecureDevice: async () => true,
    get: async (key: string) => values.get(key) ?? null,
    set: async (key: string, value: unknown) => void values.set(key, JSON.parse(JSON.stringify(value))),
    remove: async (key: string) => values.delete(key),
  };
}

/** What Ionic and the kit expect of a window, as on a phone of 390 px. */
function completeJsdom(): void {
  class NoObserver {
    observe() {}
    unobserve() {}
    disconnect() {}
  }
  const noListener = { addListener() {}, removeListener() {}, addEventListener() {}, removeEventListener() {} };
  const matchMedia = (media: string) => ({
    ...noListener,
    media,
    matches: Number(/max-width: ?(\d+)/.exec(media)?.[1]) >= 390 && !media.includes('min-'),
  });
  Object.assign(window, { innerWidth: 390, matchMedia, ResizeObserver: NoObserver, IntersectionObserver: NoObserver });
  // What `ion-app` puts off until then, its keyboard and focus rings, could still be loading when the test's page is gone.
  Object.assign(window, { requestIdleCallback: () => 0 });
  Object.assign(Element.prototype, { scrollIntoView() {}, scrollTo() {} });
}

/** In jsdom the `zuv-*` elements are plain tags: a click on one would change nothing, without a word. */
function needElements(method: string): void {
  if (isRealBrowser) return;
  throw new Error(`${method}() needs working zuv-* elements: rename this test to "*.browser.spec.ts".`);
}

/** The element that covers the middle of this one, and would get the user's click. Only a real browser knows it. */
function coverOf(element: HTMLElement): Element | null {
  if (!isRealBrowser || !element.isConnected) return null;
  element.scrollIntoView({ block: 'nearest', behavior: 'instant' });
  const { left, top, width, height } = element.getBoundingClientRect();
  const found = document.elementFromPoint(left + width / 2, top + height / 2);
  return element.contains(found) ? null : found;
}

const ready = (element: Element & { componentOnReady?(): Promise<unknown> }) => element.componentOnReady?.();

function missing(what: string): never {
  throw new Error(`The page has no ${what}.`);
}
