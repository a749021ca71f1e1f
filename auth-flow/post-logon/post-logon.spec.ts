/*
 * Runs the real post-logon service and effects against a mocked shell, and judges them by the
 * messages sent, the values stored and the actions dispatched. `FakeShell` sets up the test bed;
 * what the code sends through the phone's bridge reaches `react`, which records it and answers on
 * a timer. The clock is mocked, so nothing is answered until `run`, `until` or the test itself
 * advances it. Tests set the shell's fields to choose what fails, comes late or is already stored.
 */
import { TestBed } from '@angular/core/testing';
import {
  AuthActions,
  LoggerService,
  TenantActions,
  WORKFORCE_SIGN_ON_KEY,
  accessToken$,
  appSenderName,
  currentTenant$,
  pageWindow,
  runningInLumeno,
  type LumenoTenant,
  type WorkforceSignOn,
} from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { StateSyncService } from '@frame/state';
import { AppLoadingService } from '@frame/ui';
import { AlertController, ModalController } from '@frame/ui/overlays';
import { Actions, provideEffects } from '@ngrx/effects';
import { Store, provideState, provideStore, type Action } from '@ngrx/store';
import { b64DecodeJSON, b64EncodeJSON } from '@shell/common';
import { EventBusService, LumenoCommonHelperService, LumenoPersistenceService } from '@shell/common/client';
import { RecordingLogger } from '@shell/common/testing/recording-logger';
import { FakePhone } from '@shell/common/testing/fake-phone';
import type { EventBusMessage } from '@shell/common/types';
import { of } from 'rxjs';
import { AuthDataService, BiometricsService, authFeature } from '@session/auth';
import { token } from '@session/auth/testing/auth-test-app';
import { CompSettingsService, TenantDataService } from '@session/tenant';
import { PostLogonEffects } from './post-logon.effects';
import { PostLogonService } from './post-logon.service';

const VLQ = 'https://acme.velquist.example';
const VOCORA = 'https://acme.vocora.example';
const tokens = { accessToken: { value: token() }, refreshToken: { value: 'tov-refresh' }, idToken: null };
/**
 * The tests pass the type in different spellings, such as 'NotRequired' and 'notrequired', hence
 * the cast. `extra` adds members to the start-up data.
 */
const signOn = (type = 'notrequired', extra = {}): WorkforceSignOn => ({
  tokens: { accessToken: 'vlq-access', refreshToken: 'vlq-refresh', expiresInSeconds: 60 },
  startupData: {
    userDetails: { userId: 7 },
    logonProfile: {
      localAuthenticationTypeForLogon: type as 'any',
      configuredForMobileExtendedAuthentication: false,
    },
    ...extra,
  },
});
/**
 * Called without products, it gives the company that `executeAuth` refuses to go on with.
 */
const tenantWith = (...products: LumenoTenant['products']): LumenoTenant => ({
  name: 'ACME',
  products,
  attributes: { velquist: { vanityUrl: VLQ } },
});

/** The real post-logon with a mocked shell, which answers every request and collects all messages. */
class FakeShell {
  readonly phone = new FakePhone();
  readonly userData = new Map<string, string>();
  readonly alerts: { message?: string }[] = [];
  readonly reached: string[] = [];
  /**
   * Read anew for each `httpRequest`, so a test can let the server recover between two attempts.
   */
  workforce: { responseCode: number; body: string } = { responseCode: 200, body: JSON.stringify(signOn()) };
  messagingSucceeds = true;
  /** In milliseconds. */
  messagingDelay = 0;
  /** The user that the shell has stored last. */
  user?: object;
  /** Whether the shell refuses every write. */
  isFull = false;

  constructor(
    readonly tenant: LumenoTenant,
    { hasMessaging = false, page = {} }: { hasMessaging?: boolean; page?: object } = {},
  ) {
    const { ZUVEvent } = this.phone.page;
    // Kept before the member is replaced, otherwise the new function would call itself.
    const fireEvent = ZUVEvent!.fireEvent;
    ZUVEvent!.fireEvent = text => {
      fireEvent(text);
      // The delay lets the sender finish its own step before the answer arrives, as with a real
      // shell. It also puts the answer under the control of the mocked clock.
      setTimeout(() => this.react(JSON.parse(text) as EventBusMessage));
    };
    const target = new EventTarget();
    // Bound, because these functions become members of the page, and an `EventTarget` method fails
    // when called on another object.
    const listen = { addEventListener: target.addEventListener.bind(target), removeEventListener: () => undefined };
    // `page` comes last, so a test can add or replace members. They are replaced whole: with `{
    // navigator: { language: 'en-US' } }`, `onLine` is gone.
    const parts = { document, navigator: { onLine: true }, ...listen, ...page };
    // Extends the phone's own page instead of copying it, so the services and `FakePhone` work on
    // the same object.
    const window = Object.assign(this.phone.page, parts) as unknown as Window;
    const logger = new RecordingLogger();
    const bus = new EventBusService(window, logger, 'test');
    bus.init();
    const persistence = new LumenoPersistenceService(bus, logger);
    const create = async (options: (typeof this.alerts)[number]) => {
      this.alerts.push(options);
      // The dismissal never comes, so code that waited for the user to close the alert would stay
      // pending.
      return { present: async () => undefined, onDidDismiss: () => new Promise(() => undefined) };
    };
    // A second `FakeShell` replaces the injector that `postLogon` and `dispatch` use, so create
    // only one per test.
    TestBed.resetTestingModule().configureTestingModule({
      providers: [
        provideStore(),
        provideState(authFeature),
        provideEffects(PostLogonEffects),
        { provide: pageWindow, useValue: window },
        { provide: runningInLumeno, useValue: true },
        { provide: appSenderName, useValue: 'test' },
        { provide: accessToken$, useValue: of(tokens.accessToken) },
        { provide: currentTenant$, useValue: of(null) },
        { provide: LoggerService, useValue: logger },
        { provide: EventBusService, useValue: bus },
        { provide: LumenoPersistenceService, useValue: persistence },
        {
          provide: LumenoCommonHelperService,
          useValue: new LumenoCommonHelperService(window, bus, persistence, logger),
        },
        { provide: AppLoadingService, useValue: { watchObservable: (work: unknown) => work } },
        { provide: AlertController, useValue: { create } },
        { provide: ModalController, useValue: {} },
        { provide: StateSyncService, useValue: { beginRecord: async () => undefined } },
        { provide: TranslationService, useValue: { instant: (key: string) => key } },
        { provide: BiometricsService, useValue: { isAvailable: () => of(false) } },
        { provide: CompSettingsService, useValue: { getCompanyInfo: () => of({ companyName: 'Łódź' }) } },
        {
          provide: TenantDataService,
          useValue: { getCurrentTenantVocoraVanityUrl: () => of(hasMessaging ? VOCORA : null) },
        },
        {
          provide: AuthDataService,
          useValue: {
            getTokens: () => of(tokens),
            getAccessToken: () => of(tokens.accessToken),
            // The user who signs in. Tests use 'eeid-2' for somebody else's data.
            getAccessTokenSubject: () => of('eeid-1'),
            getUserLanguageTag: () => of(tenant.products.includes('tov') ? 'fr-CA' : null),
          },
        },
      ],
    });
    // Subscribed before a test can dispatch, because `Actions` doesn't repeat earlier actions for
    // late subscribers.
    TestBed.inject(Actions).subscribe(({ type }) => this.reached.push(type));
  }

  /**
   * The same instance that the effects get from the injector, so its state carries over from an
   * unlock to a later `run` in the same test.
   */
  get postLogon(): PostLogonService {
    return TestBed.inject(PostLogonService);
  }

  dispatch(action: Action): void {
    TestBed.inject(Store).dispatch(action);
  }

  /** Data of the messages of one name. */
  sent(action: string): unknown[] {
    return this.phone.sent.filter(message => message.action === action).map(({ data }) => data);
  }

  stored(key: string): unknown {
    // The shell holds base64 of JSON. A missing key gives `undefined`, so tests can poll before
    // anything is stored.
    const value = this.userData.get(key);
    return value && b64DecodeJSON(value);
  }

  private react(request: EventBusMessage): void {
    const data = request.data as { key: string; value: string; products?: string[] } | undefined;
    // Comes before the recording below, so a refused write leaves `user` and `userData` as they
    // were. Reads and deletions still work on a full phone.
    if (this.isFull && /^(set|upsert)/.test(request.action)) return this.phone.answer({ success: false }, request);
    const success = true;
    if (request.action === 'upsertUser') this.user = request.data as object;
    if (request.action === 'setUserData') this.userData.set(data!.key, data!.value);
    if (request.action === 'deleteUserData') this.userData.delete(data!.key);
    // Plays the messaging product, which reports only if the message names it.
    if (request.action === 'primaryAuthDone' && data?.products?.includes('vocora')) {
      const outcome = { product: 'vocora', success: this.messagingSucceeds };
      // A message of its own, not the answer to the request, because the product may report long
      // after it was asked.
      const message = { action: 'secondaryAuthDone', sender: 'shell', requestID: 0, data: outcome };
      setTimeout(() => this.phone.deliver(message), this.messagingDelay);
    }
    // Built per request, so it reflects what was stored just above. The company stays the one from
    // the constructor: `upsertTenant` is answered, but doesn't change it.
    const answers: Record<string, unknown> = {
      getCurrentTenant: { success, value: { ...this.tenant, attributes: b64EncodeJSON(this.tenant.attributes) } },
      getCurrentUser: { success, value: this.user },
      getUserData: { success, value: this.userData.get(data?.key ?? '') },
      getDeviceInfo: { success, app: { appInstanceId: 'phone-1' }, device: { description: {} } },
      httpRequest: b64EncodeJSON(this.workforce),
    };
    // `primaryAuthDone`, `secondaryAuthDone` and `authFlowDone` get no answer. A run that needed
    // one would hang here, and `until` would report it.
    if (/Done$/.test(request.action)) return;
    // Requests without an entry, such as `setUserData`, get a bare success.
    this.phone.answer(answers[request.action] ?? { success }, request);
  }
}

/** Advances the clock until the check succeeds, for a minute at most. */
async function until(check: () => boolean): Promise<void> {
  // `Date.now()` is mocked too, so this is a minute of the mocked clock: at most 600 steps of 100
  // ms, which take little real time.
  const end = Date.now() + 60_000;
  while (!check()) {
    expect(Date.now(), check.toString()).toBeLessThan(end);
    // The async variant also lets promise callbacks run between the timers. Without them, the next
    // request would never be sent.
    await vi.advanceTimersByTimeAsync(100);
  }
}

// The effects load it with `import()`, which takes real time, while the tests use a mocked clock.
beforeAll(() => import('./post-logon.service'));
beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

async function run(shell: FakeShell): Promise<void> {
  let isOver = false;
  // Not awaited, because its timers only fire while `until` advances the clock. A failed run
  // resolves as well, so tests must check the outcome themselves.
  void shell.postLogon.executePostLogon().then(() => (isOver = true));
  await until(() => isOver);
}

test('with the main and the workforce product, both are signed in and the shell takes over once', async () => {
  const shell = new FakeShell(tenantWith('tov', 'velquist'));
  await run(shell);
  expect(shell.sent('primaryAuthDone')).toEqual([
    {
      products: ['tov', 'velquist'],
      tokens: { tov: { accessToken: tokens.accessToken.value }, velquist: { accessToken: 'vlq-access' } },
    },
  ]);
  expect(shell.sent('secondaryAuthDone')).toEqual([{ product: 'velquist', success: true }]);
  // One message without data. An empty array would mean that the shell was never told.
  expect(shell.sent('authFlowDone')).toEqual([undefined]);
  // The service doesn't wait until the products are stored, so the shell knows them in time only
  // if they are sent right before the take-over.
  const [products, takeOver] = shell.phone.sent.slice(-2);
  expect(products).toMatchObject({ action: 'setUserData', data: { key: 'common.activeProducts' } });
  expect(takeOver).toMatchObject({ action: 'authFlowDone' });
  expect(shell.stored('common.activeProducts')).toEqual(['tov', 'velquist']);
  expect(shell.stored('common.i18n')).toEqual({ locale: 'fr_CA', isUsersOwn: true });
  // 'Ł' is character 321, beyond the 255 that `btoa` accepts, so this also proves that the
  // encoding handles such names.
  expect(shell.stored('tov.companyInfo')).toEqual({ companyName: 'Łódź' });
});

test('a user who is signed out meanwhile isn’t let in', async () => {
  const shell = new FakeShell(tenantWith('tov'));
  const done = shell.postLogon.executePostLogon();
  // Goes from timer to timer, so that the logout falls in the middle of the run, neither before
  // nor after it.
  while (!shell.sent('upsertUser').length) await vi.advanceTimersToNextTimerAsync();
  shell.dispatch(AuthActions.Logout());
  // The logout doesn't cancel the run, which only finds itself abandoned at its next check. So let
  // everything finish before looking for a take-over.
  await Promise.all([done, vi.runAllTimersAsync()]);
  expect(shell.sent('authFlowDone')).toHaveLength(0);
});

test('a workforce product that refuses the user is reported and left out', async () => {
  const shell = new FakeShell(tenantWith('tov', 'velquist'));
  // An answer that refuses the user, unlike the 503 below, after which the service tries again.
  shell.workforce = { responseCode: 401, body: '' };
  await run(shell);
  expect(shell.sent('secondaryAuthDone')).toEqual([
    { product: 'velquist', success: false, error: 'The workforce product answered 401.' },
  ]);
  expect(shell.stored('common.activeProducts')).toEqual(['tov']);
  // The main product's sign-in still counts, so the user gets in with 'tov' alone.
  expect(shell.sent('authFlowDone')).toHaveLength(1);
});

test.each([
  { messagingSucceeds: true, active: ['tov', 'vocora'] },
  { messagingSucceeds: false, active: ['tov'] },
])('the messaging product is active only when it has signed in ($messagingSucceeds)', async ({ active, ...rest }) => {
  const shell = Object.assign(new FakeShell(tenantWith('tov', 'vocora'), { hasMessaging: true }), rest);
  await run(shell);
  const [data] = shell.sent('primaryAuthDone') as { products: string[]; tokens: { tov: { accessToken: string } } }[];
  expect(data!.products).toEqual(['vocora']);
  // For the messaging product, this member holds the encoded access and refresh tokens together,
  // not a bare token as in the first test. The ID token is left out.
  expect(b64DecodeJSON(data!.tokens.tov.accessToken)).toEqual({
    accessToken: tokens.accessToken,
    refreshToken: tokens.refreshToken,
  });
  expect(shell.stored('common.activeProducts')).toEqual(active);
  // Holds even if the wait for the messaging product rejects: `subscribeSecondaryAuth` then ends
  // the flow itself, and `executeAuth` returns early because `authFlowDone` is set.
  expect(shell.sent('authFlowDone')).toHaveLength(1);
});

test('a workforce product whose server was down becomes active as soon as it answers', async () => {
  const shell = new FakeShell(tenantWith('tov', 'velquist'));
  const { workforce } = shell;
  shell.workforce = { responseCode: 503, body: '' };
  await run(shell);
  expect(shell.stored('common.activeProducts')).toEqual(['tov']);
  // The run is over, but `signInToWorkforceLater` still retries on the mocked clock and meets the
  // good answer next time.
  shell.workforce = workforce;
  // `String` joins the array with commas, and turns a value that isn't stored yet into
  // 'undefined', which doesn't match.
  await until(() => String(shell.stored('common.activeProducts')) === 'tov,velquist');
  expect(shell.sent('authFlowDone')).toHaveLength(1);
});

test('the user doesn’t wait for a slow messaging product, which becomes active later', async () => {
  const shell = new FakeShell(tenantWith('tov', 'vocora'), { hasMessaging: true });
  // Longer than the 2 seconds of `MESSAGING_PATIENCE`: the run ends without the product, whose
  // report after 10 seconds makes the service store the list again.
  shell.messagingDelay = 10_000;
  await run(shell);
  expect(shell.sent('authFlowDone')).toHaveLength(1);
  expect(shell.stored('common.activeProducts')).toEqual(['tov']);
  await until(() => String(shell.stored('common.activeProducts')) === 'tov,vocora');
});

describe('on a full phone', () => {
  const reached = (shell: FakeShell, { type }: { type: string }) => shell.reached.includes(type);

  test('a session goes on after a restart', async () => {
    const shell = new FakeShell(tenantWith('tov'));
    // Fills the shell with this user's data, which the second run can use although its writes are
    // refused.
    await run(shell);
    shell.isFull = true;
    await run(shell);
    // One per run, since the messages of both are collected.
    expect(shell.sent('authFlowDone')).toHaveLength(2);
    expect(shell.sent('fatalError')).toEqual([]);
  });

  test('a new user isn’t let in, because the shell would use the last user’s data for them', async () => {
    const shell = new FakeShell(tenantWith('tov'));
    // The shell holds another user and refuses to replace them, so going on would mix the two
    // users' data.
    shell.user = { tovID: 'eeid-2', tenantName: 'ACME' };
    shell.isFull = true;
    await run(shell);
    expect(shell.sent('authFlowDone')).toEqual([]);
    expect(reached(shell, AuthActions.Logout)).toBe(true);
  });

  test('a user whose company couldn’t be stored has to enter it again', async () => {
    // `isFull` isn't needed here: without products, `executeAuth` dispatches `TenantLoadAborted`
    // and throws, and `runFailed` adds the logout and the login failure.
    const shell = new FakeShell(tenantWith());
    await run(shell);
    expect(shell.sent('authFlowDone')).toEqual([]);
    expect([TenantActions.TenantLoadAborted, AuthActions.LoginFailure].map(action => reached(shell, action))).toEqual([
      true,
      true,
    ]);
  });
});

test('tokens that the shell has stored for another user are stored again', async () => {
  const shell = new FakeShell(tenantWith('tov'));
  shell.userData.set('tov.auth.tokens', b64EncodeJSON({ accessToken: { value: token({ sub: 'eeid-2' }) } }));
  await run(shell);
  expect(shell.stored('tov.auth.tokens')).toEqual(tokens);
  // This time without another `sub`, so the shell's tokens must survive the run although they
  // differ from the ones held here.
  shell.userData.set('tov.auth.tokens', b64EncodeJSON({ accessToken: { value: token({ iat: Date.now() }) } }));
  await run(shell);
  expect(shell.stored('tov.auth.tokens')).not.toEqual(tokens);
});

describe('during a biometric unlock', () => {
  // `startDuringCheck$` ignores the start of a check unless the user is logged in.
  const signedIn = AuthActions.AuthStateRestored({ isLoggedIn: true });
  // Returns a function, because `until` calls it repeatedly. It compares for equality, so a
  // surplus `LogonComplete` fails too.
  const isComplete =
    (shell: FakeShell, times = 1) =>
    () =>
      shell.reached.filter(type => type === AuthActions.LogonComplete.type).length === times;

  test('the shell takes over only after the user was recognised', async () => {
    const shell = new FakeShell(tenantWith('tov'));
    shell.dispatch(signedIn);
    shell.dispatch(AuthActions.LocalAuthByBiometric());
    await until(isComplete(shell));
    // The run is finished, but `finishUnlock` holds the take-over back until the user is verified.
    expect(shell.sent('authFlowDone')).toHaveLength(0);
    shell.dispatch(AuthActions.LumenoBiometricAuthSuccess());
    await until(() => shell.sent('authFlowDone').length === 1);
  });

  test('a failed check doesn’t let the user in; the next one, or the password, does so once', async () => {
    const shell = new FakeShell(tenantWith('tov'));
    shell.dispatch(signedIn);
    shell.dispatch(AuthActions.LocalAuthByBiometric());
    // The check has to fail while a run is under way and still waits for the shell.
    await until(() => shell.sent('getCurrentTenant').length === 1);
    shell.dispatch(AuthActions.LocalAuthByBiometricFailure({ biometricType: 'FACE_ID' }));
    // `lockOnFailedCheck$` works synchronously, so the clock needn't advance first.
    expect(shell.reached).toContain(AuthActions.Logout.type);

    shell.dispatch(AuthActions.LocalAuthByBiometric());
    // The first run's requests are still open. `lastRun` makes the next run wait for it, so the
    // two don't overwrite each other's state.
    shell.dispatch(AuthActions.LumenoBiometricAuthSuccess());
    await until(() => shell.sent('authFlowDone').length > 0);
    // Exactly one, from the new run: the abandoned one must not report its end.
    expect(isComplete(shell)()).toBe(true);

    await run(shell);
    // One take-over from the unlock and one from the password.
    expect(shell.sent('authFlowDone')).toHaveLength(2);
  });
});

describe('with the workforce product only', () => {
  const start = (handed: WorkforceSignOn, page?: object) => {
    const shell = new FakeShell(tenantWith('velquist'), { page });
    // Must be stored before the run, which takes the sign-on from the shell's user data.
    shell.userData.set(WORKFORCE_SIGN_ON_KEY, b64EncodeJSON(handed));
    return shell;
  };
  // Calls the success callback even for a failed check, so only `status` tells the outcome, and a
  // missing result must not count as a success.
  const plugin = (result: unknown) => ({
    morlekLocalAuth: { bioAuth: (_: string, succeed: (result: unknown) => void) => succeed(result) },
  });

  test('the user’s data and the company’s messaging product are stored, and the sign-on’s tokens deleted', async () => {
    const shell = start(signOn('NotRequired', { communicationsConfig: { tenantId: 't', vanityUrl: VOCORA } }));
    await run(shell);
    expect(shell.sent('upsertUser')).toMatchObject([{ velquistID: '7', tenantName: 'ACME' }]);
    expect(shell.stored('lumeno.logonProfile')).toMatchObject({ userId: '7' });
    // The entry holds tokens, so it must not outlive the run.
    expect(shell.userData.has(WORKFORCE_SIGN_ON_KEY)).toBe(false);
    const [tenant] = shell.sent('upsertTenant') as { products: string[]; attributes: string }[];
    // The company started with 'velquist' only; 'vocora' comes from the sign-on's
    // `communicationsConfig`.
    expect(tenant!.products).toEqual(['velquist', 'vocora']);
    expect(b64DecodeJSON(tenant!.attributes)).toMatchObject({ vocora: { tenantId: 't', vanityUrl: VOCORA } });
    expect(shell.stored('common.activeProducts')).toEqual(['velquist', 'vocora']);
    expect(shell.sent('authFlowDone')).toHaveLength(1);
  });

  test.each([
    [true, 'fr_CA'],
    [false, 'en_US'],
  ])('if the user chose a language: %s, the shell’s pages are in %s', async (isUsersOwn, locale) => {
    // The browser's language differs from the stored one, so the result shows which of them won:
    // the stored 'fr_CA' only if the user chose it, else 'en_US'.
    const shell = start(signOn('NotRequired'), { navigator: { language: 'en-US' } });
    shell.userData.set('common.i18n', b64EncodeJSON({ locale: 'fr_CA', isUsersOwn }));
    await run(shell);
    expect(shell.stored('common.i18n')).toEqual({ locale, isUsersOwn });
  });

  test.each([
    { result: { status: false, msg: 'Locked' }, message: 'Locked' },
    { result: { status: false, msg: '' }, message: '' },
    { result: undefined, message: 'mobile.lumeno.velquist.biometricsFailMessage' },
  ])('a user who has to confirm their identity and doesn’t isn’t let in ($message)', async ({ result, message }) => {
    const shell = start(signOn('BIOMETRIC'), plugin(result));
    await run(shell);
    // An empty message is shown as it is. Only the missing result leads to the default text, whose
    // key the mocked translation returns unchanged.
    expect(shell.alerts).toMatchObject([{ message }]);
    expect(shell.sent('authFlowDone')).toHaveLength(0);
    // The user's data must not reach the shell before they have confirmed their identity.
    expect(shell.sent('upsertUser')).toHaveLength(0);
  });

  test('a user who confirms their identity is let in', async () => {
    const shell = start(signOn('biometric'), plugin({ status: true }));
    await run(shell);
    expect(shell.sent('authFlowDone')).toHaveLength(1);
  });
});
