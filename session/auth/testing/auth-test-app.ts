/*
 * Puts the auth providers into an Angular test bed and lets a test play the user, the servers and
 * the shell around them. The constructor of `AuthTestApp` fills the fake storage and shell data
 * first, then configures the providers, and only then starts the router, so whatever the app
 * should find at its start has to be passed as an option. Afterwards a test dispatches actions,
 * answers HTTP requests and reads what the fakes have recorded. The token builders make strings in
 * the form of a JWT, whose claims the app can decode.
 */
import { HTTP_INTERCEPTORS } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { Location } from '@angular/common';
import { provideLocationMocks } from '@angular/common/testing';
import { Component, type EnvironmentProviders, type Provider } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import {
  LoggerService,
  apiBaseUrl$,
  currentTenant$,
  isPkceAuthFlow$,
  pageWindow,
  runningInLumeno,
  syncStorageKey,
  tenantId$,
  type AuthTokens,
  type TmsTenant,
} from '@frame/contracts';
import { PkceMockResponseInterceptor, getMobileGatewayUrl } from '@frame/http';
import { RequiresAuthGuard, authNCallbackPage, pageRegistry } from '@frame/navigation';
import { provideFrame } from '@frame/provide-frame';
import { provideNavigation } from '@frame/provide-navigation';
import { SecureStorageService, StorageService } from '@frame/storage';
import { AlertController, LoadingController, ModalController } from '@frame/ui/overlays';
import { provideIonic } from '@frame/ui/provide-ionic';
import { Actions } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { b64DecodeText, b64EncodeAnyJSON } from '@shell/common';
import { EventBusAction, EventBusService, LumenoCommonHelperService } from '@shell/common/client';
import { RecordingLogger } from '@shell/common/testing/recording-logger';
import { BehaviorSubject, NEVER, Subject, filter, map, of } from 'rxjs';
import texts from '../../texts.en.json';
import { provideAuth } from '../provide-auth';

/** Waits until the check succeeds, and returns its result. */
export const eventually = <Result>(check: () => Result | Promise<Result>): Promise<Result> =>
  vi.waitFor(check, { interval: 20 });

export const GATEWAY = 'https://gateway.example/bracken';
export const IDENTITY = 'https://identity.example';
/**
 * Ends in the id of `company`, but the two strings aren't linked: change them together.
 */
export const ISSUER = `${IDENTITY}/oauth2/t/tenant-1`;

export const company: TmsTenant = {
  id: 'tenant-1',
  activationCode: 'BRACKEN',
  pkceAuthFlow: true,
  instances: [
    { serviceCode: 'mobile.app.gateway', url: GATEWAY },
    { serviceCode: 'identity.server', url: IDENTITY },
  ],
};
/**
 * Keeps the id and the addresses of `company`, so that only the sign-in flow differs.
 * `isPkceAuthFlow$` emits false for it.
 */
export const authNCompany: TmsTenant = { ...company, pkceAuthFlow: false, authN: true };

/**
 * JWT times count whole seconds, while `Date.now()` counts milliseconds. Rounding down keeps `iat`
 * from lying in the future.
 */
const seconds = () => Math.floor(Date.now() / 1000);

/** A token like those of the servers, without a valid signature. */
export function token(claims: object = {}, lifetime = 1200): string {
  // One reading of the clock for all times, so `exp - iat` is exactly the lifetime: 1200 here
  // becomes 1,200,000 ms in `lifetimeOf`. A negative lifetime gives a token that has already
  // expired.
  const now = seconds();
  // `claims` comes last and so replaces any default, even `exp`. A claim set to `undefined` is
  // left out of the JSON, which makes a token that doesn't say when it expires.
  const payload = { sub: 'eeid-1', username: 'ida', iat: now, auth_time: now, exp: now + lifetime, ...claims };
  // JWTs use the URL-safe alphabet without padding, and `claimsOf` reverses the two replacements.
  // Keep the claims to ASCII: `btoa` writes one byte per character, but the reader decodes the
  // bytes as UTF-8.
  const part = (value: object) => btoa(JSON.stringify(value)).replace(/\+/g, '-').replace(/\//g, '_').replace(/=/g, '');
  return `${part({ alg: 'RS256' })}.${part(payload)}.signature`;
}

/**
 * The number keeps the answers apart: two tokens issued within the same second would otherwise be
 * equal strings, and a renewal couldn't be told from the old token. `jti` follows `claims`, so a
 * test can't replace it by accident.
 */
export const tokenAnswer = (number: number, claims: object = {}) => ({
  access_token: token({ ...claims, jti: `access-${number}` }),
  refresh_token: `refresh-${number}`,
  id_token: token({ ...claims, jti: `id-${number}`, locale: 'fr-CA' }),
});

/**
 * Tokens in the form of the store, not of a server's answer. They have no `expiresAt`, so
 * `isExpired` falls back on the `exp` claim. For example, `heldTokens(600, -1)` has a usable
 * access token beside an expired id token.
 */
export const heldTokens = (lifetime: number, idLifetime = lifetime): AuthTokens => ({
  accessToken: { value: token({}, lifetime) },
  refreshToken: { value: 'refresh-0' },
  idToken: { value: token({}, idLifetime) },
});

@Component({ template: '' })
class AnyPage {}

export interface AuthTestAppOptions {
  /**
   * Null starts the app without a tenant. Leaving it out gives `company`, since defaults replace
   * only `undefined`.
   */
  tenant?: TmsTenant | null;
  /** State that is stored on the device. */
  stored?: Record<string, unknown>;
  storedSecurely?: Record<string, unknown>;
  /** The browser blocks the site's storage. */
  storesNothing?: boolean;
  /** The shell's user data. If given, the app runs inside the shell. */
  shell?: Record<string, unknown>;
  /** Members of the page's window, such as the phone's plug-ins. */
  page?: object;
  /**
   * Added at the end of the provider list, where they win over the fakes for the same token.
   */
  providers?: (Provider | EnvironmentProviders)[];
}

/** The whole app with its real store, effects and services. Only the servers, the phone and the storage are mocks. */
export class AuthTestApp {
  /**
   * The gateway address, tenant id and flow are derived from this subject, so emitting another
   * tenant changes all of them together.
   */
  readonly tenant: BehaviorSubject<TmsTenant | null>;
  /**
   * In the order of dispatch, from the moment the constructor subscribes. Earlier actions are
   * missing.
   */
  readonly actions: Action[] = [];
  readonly alerts: { message?: string; buttons: { text: string; role?: string; handler?: () => void }[] }[] = [];
  /**
   * Settles `onDidDismiss` of the latest alert. Each new alert replaces it, so an older alert can
   * no longer be closed through `tapAlert`.
   */
  private closeAlert?: (dismissal: { role: string }) => void;
  /** How many alerts the app has closed by itself. */
  dismissed = 0;
  /** Inputs of the modals that were opened. */
  readonly modals: Record<string, unknown>[] = [];
  /** The messages without an answer that were sent to the shell. */
  readonly sent: string[] = [];
  /**
   * Receives the tokens that the shell held at the moment of the sign-out.
   */
  readonly signedOutAtShell = vi.fn();
  /**
   * Only records the address: the page stays where it is, and `startSignIn` reads the query from
   * the call.
   */
  readonly assign = vi.fn<(address: string) => void>();
  /** Replaces the page, also by itself. */
  readonly replace = vi.fn<(address: URL) => void>();
  readonly shell = new Map<string, BehaviorSubject<unknown>>();
  /** The device's storage, without the secure one. */
  readonly storage = new Map<string, unknown>();
  readonly logger = new RecordingLogger();
  /** Messages of the shell, by their action. */
  readonly messages = new Subject<string>();

  constructor({
    tenant = company,
    stored = {},
    storedSecurely = {},
    storesNothing = false,
    shell,
    page = {},
    providers = [],
  }: AuthTestAppOptions = {}) {
    this.tenant = new BehaviorSubject(tenant);
    // The map itself is handed to the fake service, not a copy, so a test sees here what the app
    // writes later.
    this.storage.set(syncStorageKey, stored);
    // Filled before any service exists, so the first read of the shell's data already finds these
    // values.
    Object.entries(shell ?? {}).forEach(([key, value]) => this.userData(key).next(value));
    const alert = {
      create: async (options: (typeof this.alerts)[number]) => {
        this.alerts.push(options);
        // The executor runs at once, so `closeAlert` is set before the app gets the alert. The
        // promise stays pending until `tapAlert`; `dismiss` only counts.
        const dismissal = new Promise(resolve => (this.closeAlert = resolve));
        return {
          present: async () => undefined,
          dismiss: async () => void this.dismissed++,
          onDidDismiss: () => dismissal,
        };
      },
    };
    const modal = {
      getTop: async () => undefined,
      create: async ({ componentProps }: { componentProps: Record<string, unknown> }) => {
        this.modals.push(componentProps);
        return { present: async () => undefined };
      },
    };
    // The reset allows a second app within one test, such as for a reload: a test bed that is in
    // use refuses new configuration.
    TestBed.resetTestingModule().configureTestingModule({
      providers: [
        provideRouter([
          ...['home', 'login', 'inbox', 'oauth-callback', 'authn-callback'].map(path => ({
            path,
            component: AnyPage,
            data: { pageId: [...pageRegistry, authNCallbackPage].find(({ route }) => route === path)!.id },
            ...(path === 'inbox' && { children: [{ path: 'done', component: AnyPage }] }),
          })),
          { path: 'guarded', component: AnyPage, canActivate: [RequiresAuthGuard], data: { pageId: 'InboxPage' } },
        ]),
        provideIonic(),
        provideFrame(ENVIRONMENT, { senderName: 'test', texts }),
        provideNavigation([...pageRegistry, authNCallbackPage]),
        provideAuth(),
        provideLocationMocks(),
        provideHttpClientTesting(),
        { provide: HTTP_INTERCEPTORS, multi: true, useClass: PkceMockResponseInterceptor },
        { provide: LoggerService, useValue: this.logger },
        { provide: pageWindow, useValue: this.fakeWindow(page) },
        { provide: runningInLumeno, useValue: shell !== undefined },
        { provide: currentTenant$, useValue: this.tenant },
        { provide: apiBaseUrl$, useValue: this.tenant.pipe(map(getMobileGatewayUrl)) },
        { provide: tenantId$, useValue: this.tenant.pipe(map(current => current?.id ?? null)) },
        { provide: isPkceAuthFlow$, useValue: this.tenant.pipe(map(current => current?.pkceAuthFlow === true)) },
        { provide: StorageService, useValue: storageOver(this.storage) },
        {
          provide: SecureStorageService,
          useValue: {
            ...storageOver(new Map([[syncStorageKey, storedSecurely]])),
            // Changes only this answer. Reading and writing still work when `storesNothing` is
            // set.
            outlivesPage: async () => !storesNothing,
          },
        },
        { provide: AlertController, useValue: alert },
        { provide: ModalController, useValue: modal },
        // The real overlay would still be closing when the test's document no longer exists.
        { provide: LoadingController, useValue: { create: async () => ({ present: vi.fn(), dismiss: vi.fn() }) } },
        { provide: LumenoCommonHelperService, useValue: this.fakeShell() },
        { provide: EventBusService, useValue: this.fakeEventBus(shell !== undefined) },
        ...providers,
      ],
    });
    // The first `inject` creates the services and fixes the configuration. Subscribing before the
    // navigation also records the actions that it causes.
    TestBed.inject(Actions).subscribe(action => this.actions.push(action));
    // The test bed bootstraps no root component, so the router wouldn't start by itself.
    TestBed.inject(Router).initialNavigation();
  }

  /**
   * Looked up at each access, as are the server and the path: after a second `AuthTestApp` is
   * created, the first one's getters return the services of the second.
   */
  get store(): Store {
    return TestBed.inject(Store);
  }

  get server(): HttpTestingController {
    return TestBed.inject(HttpTestingController);
  }

  get path(): string {
    return TestBed.inject(Location).path();
  }

  dispatch(action: Action): void {
    this.store.dispatch(action);
  }

  /** Taps a button of the alert that opened last. */
  tapAlert(role: string): void {
    // Throws if no alert was opened or none of its buttons has this role, so a wrong expectation
    // fails here.
    this.alerts
      .at(-1)!
      .buttons.find(button => button.role === role)!
      .handler?.();
    // After the handler, and with the role, for code that waits for `onDidDismiss` instead of
    // using a handler.
    this.closeAlert?.({ role });
  }

  types(): string[] {
    return this.actions.map(({ type }) => type);
  }

  /** Waits for a request to a server, and returns it with the fields of its form. */
  async request(url: string) {
    // `expectOne` throws until the request is sent, hence the retries. It also takes the request
    // off the open list, so a second call for the same address waits for the next request.
    const request = await eventually(() => this.server.expectOne(url));
    // A body of `refresh_token=refresh-0&username=ida` becomes an object with these two fields,
    // and a missing body an empty object.
    const form = Object.fromEntries(new URLSearchParams(String(request.request.body ?? '')));
    return { request, form, answer: (body: object | boolean | null) => request.flush(body) };
  }

  /** Starts a sign-in, and returns the query that the page sends to the identity server. */
  async startSignIn(start: Action): Promise<URLSearchParams> {
    // Counted before the dispatch, so the address of an earlier sign-in isn't taken for this one.
    const before = this.assign.mock.calls.length;
    this.dispatch(start);
    await eventually(() => expect(this.assign.mock.calls.length).toBe(before + 1));
    return new URL(this.assign.mock.lastCall![0]).searchParams;
  }

  /**
   * Returns the same subject for a key each time, so the shell, the event bus and the test share
   * one value. Null means that nothing is stored.
   */
  userData(key: string): BehaviorSubject<unknown> {
    let value = this.shell.get(key);
    if (!value) this.shell.set(key, (value = new BehaviorSubject<unknown>(null)));
    return value;
  }

  private fakeShell() {
    return {
      getUserData: (key: string) => of(this.userData(key).value),
      watchUserData: (key: string) => this.userData(key),
      setUserData: ({ key, value }: { key: string; value: unknown }) => this.userData(key).next(value),
      // Neither emits nor completes, so no token ever comes from this call.
      getCurrentUserAuthToken: () => NEVER,
      signOut: () => this.signedOutAtShell(this.userData('tov.auth.tokens').value),
    };
  }

  private fakeEventBus(isInShell: boolean) {
    return {
      isReady: new BehaviorSubject(isInShell),
      init: () => undefined,
      // `messages` replays nothing: a message sent before the app listens is lost.
      fromMessage: (action: string) => this.messages.pipe(filter(sent => sent === action)),
      postMessageWithoutResponse: (action: string) => void this.sent.push(action),
      // Answers with the current value for every action; only `SetUserData` writes first.
      postSuccessResponseMessage: (action: string, { key, value }: { key: string; value?: string }) => {
        const data = this.userData(key);
        // Values cross the bus as encoded JSON but are kept decoded, so `watchUserData` emits
        // plain objects.
        if (action === EventBusAction.SetUserData) data.next(JSON.parse(b64DecodeText(value!)));
        return of({ success: true, value: data.value === null ? undefined : b64EncodeAnyJSON(data.value) });
      },
    };
  }

  private fakeWindow(page: object): unknown {
    const location = {
      origin: 'https://app.example',
      pathname: '/auth-flow/index.html',
      hash: '',
      assign: this.assign,
      replace: this.replace,
    };
    // `page` comes last, so a test can replace `location` or `crypto`. A replaced `location` loses
    // the two spies unless the test adds them.
    const own: Record<PropertyKey, unknown> = {
      location: { ...location, href: location.origin + location.pathname },
      crypto: globalThis.crypto,
      ...page,
    };
    return new Proxy(window, {
      has: (target, name) => name in own || name in target,
      // Own members are returned unbound, so spies keep their identity. The rest is read with the
      // real window as receiver, because DOM getters reject a proxy as `this`.
      get: (target, name) => {
        if (name in own) return own[name];
        const value: unknown = Reflect.get(target, name, target);
        // Methods such as `setTimeout` need the real window as `this`. Capitalized names are
        // constructors, such as `URL`, and binding would hide their static members.
        return typeof value === 'function' && !/^[A-Z]/.test(String(name)) ? value.bind(target) : value;
      },
      // Writes stay in `own`, so the real window isn't changed for later tests.
      set: (_, name, value) => {
        own[name] = value;
        return true;
      },
    });
  }
}

const ENVIRONMENT = {
  appName: 'test',
  version: '1',
  production: true,
  logging: { level: 'info', defaultUrl: '' },
  mockBiometrics: false,
  enabledFeatureFlags: [],
  disabledFeatureFlags: [],
  // A request that a test leaves unanswered would otherwise fail during a later test.
  defaultRequestTimeout: 2 ** 30,
};

function storageOver(values: Map<string, unknown>) {
  return {
    storageReady: of(true),
    // Never settles, so code that awaits it hangs; `storageReady` reports readiness instead.
    init: () => new Promise(() => undefined),
    isSecureDevice: async () => true,
    get: async (key: string) => values.get(key) ?? null,
    // The round trip through JSON acts like a device that stores text: members that are
    // `undefined` vanish, and later changes to the object don't reach the stored copy.
    set: async (key: string, value: unknown) => void values.set(key, JSON.parse(JSON.stringify(value))),
    remove: async (key: string) => values.delete(key),
  };
}
