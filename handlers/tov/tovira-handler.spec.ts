import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { ApplicationInitStatus } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { GATEWAY, company, heldTokens, tokenAnswer } from '@session/auth/testing/auth-test-app';
import { AuthPath, pageWindow, type AuthTokens } from '@frame/contracts';
import { pageRegistry } from '@frame/navigation/page-registry';
import { staticPages } from '@frame/navigation/page-inputs';
import type { MenuModule } from '@shell/chrome/menu-model';
import { LumenoCommon } from '@shell/common';
import type { ProductId } from '@shell/common/lumeno-tenant';
import { FakePhone } from '@shell/common/testing/fake-phone';
import type { EventBusMessage } from '@shell/common/types';
import { b64DecodeText, b64EncodeAnyJSON } from '@shell/common/utilities';
import { provideHandler } from './provide-handler';
import { ToviraHandler } from './tovira-handler';

const FLAGS = `${GATEWAY}/api/v1/featureflags`;
const REVOKE = `${GATEWAY}/${AuthPath.revoke}`;
const END_SESSION = `${GATEWAY}/${AuthPath.endSession}`;

/** A shell that stores user data and reports every change. */
class Shell extends FakePhone {
  readonly userData = new Map<string, string>();
  private readonly watches: EventBusMessage[] = [];

  constructor() {
    super();
    const { fireEvent } = this.page.ZUVEvent!;
    this.page.ZUVEvent = {
      fireEvent: text => {
        fireEvent(text);
        queueMicrotask(() => this.react(JSON.parse(text)));
      },
    };
  }

  read<Value>(key: string): Value {
    return JSON.parse(b64DecodeText(this.userData.get(key)!)) as Value;
  }

  store(key: string, value: unknown): void {
    this.userData.set(key, b64EncodeAnyJSON(value));
  }

  /** Stores a value and tells its subscribers. */
  write(key: string, value: unknown): void {
    this.store(key, value);
    this.watches.filter(({ data }) => (data as { key: string }).key === key).forEach(watch => this.tell(watch));
  }

  sentActions(action: string): EventBusMessage[] {
    return this.sent.filter(message => message.action === action);
  }

  private tell(request: EventBusMessage): void {
    const { key } = request.data as { key: string };
    this.answer({ success: true, key, value: this.userData.get(key) }, request);
  }

  private react(message: EventBusMessage): void {
    switch (message.action) {
      case 'getUserDataSubscription':
        this.watches.push(message);
        return this.tell(message);
      case 'getUserData':
        return this.tell(message);
      case 'setUserData': {
        const { key, value } = message.data as { key: string; value: string };
        this.write(key, JSON.parse(b64DecodeText(value)));
        this.tell(message);
      }
    }
  }
}

let shell: Shell;
let server: HttpTestingController;

beforeEach(() => {
  for (const method of ['info', 'warn', 'error'] as const) vi.spyOn(console, method).mockReturnValue();
  sessionStorage.clear();
  shell = new Shell();
  shell.store('tov.auth.tokens', heldTokens(1200));
});
afterEach(() => void vi.useRealTimers());

/** Starts the handler as the drawer's page does, as if every page of the product were built. */
async function start(): Promise<void> {
  const page = {
    ...shell.page,
    LumenoCommon,
    document,
    navigator,
    location: { origin: 'https://localhost' },
    localStorage,
    sessionStorage,
    addEventListener: window.addEventListener.bind(window),
    removeEventListener: window.removeEventListener.bind(window),
  };
  TestBed.configureTestingModule({
    providers: [
      provideHandler(),
      provideHttpClientTesting(),
      { provide: pageWindow, useValue: page },
      { provide: staticPages, useValue: pageRegistry },
    ],
  });
  await TestBed.inject(ApplicationInitStatus).donePromise;
  server = TestBed.inject(HttpTestingController);
  await TestBed.inject(ToviraHandler).start();
}

function askForMenu(products: ProductId[] = ['tov']): void {
  const attributes = products.includes('tov') ? { tov: { tmsTenant: company, companyAccessCode: 'BRACKEN' } } : {};
  const data = { name: 'BRACKEN', products, attributes: b64EncodeAnyJSON(attributes) };
  shell.deliver({ sender: 'navbar', action: 'getMenuItems', data });
}

const request = (url: string) => vi.waitFor(() => server.expectOne(url));
const menus = () => shell.sentActions('getMenuItemsResponse').map(({ data }) => data as MenuModule | undefined);
/** Lets a request and all its retries fail. */
async function failAll(url: string): Promise<void> {
  vi.useFakeTimers();
  for (const delay of [1000, 2000, 3000, 0]) {
    (await request(url)).flush(null, { status: 503, statusText: 'Unavailable' });
    vi.advanceTimersByTime(delay);
  }
}
const answered = () => vi.waitFor(() => expect(menus()).not.toEqual([]));

describe('the menu', () => {
  test('has the pages that the user may open, and the footer its tabs', async () => {
    await start();
    askForMenu();
    const flags = await request(FLAGS);
    expect(flags.request.headers.get('Authorization')).toMatch(/^Bearer /);
    flags.flush([{ key: 'CORE_MYSELF_PAY_VIEW', active: true }]);
    await answered();
    const [menu] = menus();
    expect(menu!.moduleID).toBe('tov');
    expect(menu!.menuItems.map(({ id, location }) => [id, location])).toEqual([
      ['tov.HomePage', 'BottomToolbar'],
      ['tov.SearchPage', 'BottomToolbar'],
      ['tov.menu.HomePage', undefined],
      ['tov.menu.PayHubPage', undefined],
    ]);
    expect(menu!.menuItems.at(-1)).toMatchObject({
      label: 'Pay',
      url: 'https://localhost/tovira/index.html?inPageRedirect=pay',
      spa: 'tov',
    });
  });

  test('uses the last session’s feature flags while the gateway is down', async () => {
    shell.store('tov.state--nonsecure', { 'featureFlags.values': { CORE_TEAM_VIEW: true } });
    await start();
    askForMenu();
    await failAll(FLAGS);
    await answered();
    expect(menus()[0]!.menuItems.map(({ id }) => id)).toContain('tov.menu.TeamPage');
  });

  test('says if it is English because the user’s texts can’t be loaded, and tries to load them the next time', async () => {
    shell.store('common.i18n', { locale: 'fr_CA' });
    shell.store('tov.state--nonsecure', { 'featureFlags.values': {} });
    await start();
    const TEXTS = 'tovira/assets/translations/fr-CA.json';
    const answerFlags = async () => (await request(FLAGS)).flush([]);
    askForMenu();
    await answerFlags();
    await failAll(`/${TEXTS}`);
    (await request('/assets/translations/en.json')).flush({});
    vi.useRealTimers();
    await answered();
    expect(menus()[0]).toMatchObject({ isInEnglish: true });

    askForMenu();
    await answerFlags();
    (await request(`/${TEXTS}`)).flush({ 'pellora.Home': 'Accueil' });
    await vi.waitFor(() => expect(menus()).toHaveLength(2));
    expect(menus()[1]).not.toHaveProperty('isInEnglish');
  });

  test('request is answered even if the menu can’t be built', async () => {
    await start();
    askForMenu(['velquist']);
    await answered();
    askForMenu();
    await failAll(FLAGS);
    await vi.waitFor(() => expect(menus()).toEqual([undefined, undefined]));
  });
});

describe('the session', () => {
  async function startWithCompany(): Promise<void> {
    await start();
    askForMenu();
    (await request(FLAGS)).flush([]);
    await answered();
  }

  test('gets new tokens when the app resumes just before they expire, and shares them with all web views', async () => {
    vi.useFakeTimers({ toFake: ['Date'] });
    await startWithCompany();
    shell.deliver({ sender: 'shell', action: 'onResume' });
    vi.setSystemTime(Date.now() + 1190_000);
    shell.deliver({ sender: 'shell', action: 'onResume' });
    const renewal = await request(`${GATEWAY}/${AuthPath.refresh}`);
    expect(renewal.request.body).toContain('refresh_token=refresh-0');
    renewal.flush(tokenAnswer(1));
    await vi.waitFor(() =>
      expect(shell.read<AuthTokens>('tov.auth.tokens').refreshToken).toMatchObject({ value: 'refresh-1' }),
    );
  });

  test('gets new tokens if the clock was set back while the app was in the background', async () => {
    vi.useFakeTimers({ toFake: ['Date'] });
    await startWithCompany();
    vi.setSystemTime(Date.now() - 300_000);
    shell.deliver({ sender: 'shell', action: 'onResume' });
    await request(`${GATEWAY}/${AuthPath.refresh}`);
  });

  test('gets new tokens for a page that asks for them', async () => {
    vi.useFakeTimers({ toFake: ['Date'] });
    await startWithCompany();
    shell.write('tov.auth.refreshWanted', Date.now());
    (await request(`${GATEWAY}/${AuthPath.refresh}`)).flush(tokenAnswer(1));
    await vi.waitFor(() =>
      expect(shell.read<AuthTokens>('tov.auth.tokens').refreshToken).toMatchObject({ value: 'refresh-1' }),
    );
  });

  test('ends on a timeout; the tokens are deleted before the shell is told', async () => {
    await startWithCompany();
    shell.deliver({ sender: 'shell', action: 'onSessionTimeout' });
    await vi.waitFor(() => expect(shell.sentActions('signOut')).toHaveLength(1));
    const noTokens = { accessToken: null, refreshToken: null, idToken: null };
    expect(shell.read('tov.auth.tokens')).toEqual(noTokens);
    (await request(REVOKE)).flush(true);
    (await request(END_SESSION)).flush(null);

    // Another page was closed while it signed out.
    shell.write('tov.auth.tokens', { ...noTokens, refreshToken: { value: 'refresh-0' } });
    await vi.waitFor(() => expect(shell.read('tov.auth.tokens')).toEqual(noTokens));
  });

  test('a sign-out is answered after the servers’ responses, a second one at once', async () => {
    shell.store('tov.auth.localAuthEnabled', true);
    await startWithCompany();
    const signOut = () => shell.deliver({ sender: 'navbar', action: 'signOut' });
    signOut();
    const [revocation, end] = [await request(REVOKE), await request(END_SESSION)];
    expect(shell.sentActions('signOutResponse')).toEqual([]);
    revocation.flush(true);
    end.flush(null, { status: 500, statusText: 'Error' });
    await vi.waitFor(() => expect(shell.sentActions('signOutResponse')).toHaveLength(1));
    // Kept, so that the user can come back by fingerprint.
    expect(shell.read<AuthTokens>('tov.auth.tokens')).toMatchObject({
      accessToken: null,
      refreshToken: { value: 'refresh-0' },
    });
    signOut();
    await vi.waitFor(() => expect(shell.sentActions('signOutResponse')).toHaveLength(2));
    server.verify();
  });
});
