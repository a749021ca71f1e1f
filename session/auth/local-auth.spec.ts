/*
 * Runs the biometric check, the offer to unlock, the password dialog and the re-authentication
 * before sensitive work against a test app with imitated phone plugins. `start` builds that app
 * from a phone, or null for a browser, and from stored data, then waits until the session is
 * restored. The tests call a service or dispatch an action and read the outcome from the store,
 * the alerts and the mocks. Much of this happens asynchronously, hence the many `eventually`
 * calls. `app` is shared and replaced by each test that builds one.
 */
import { TestBed } from '@angular/core/testing';
import { AuthActions } from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { firstValueFrom } from 'rxjs';
import { AuthManagementService } from './auth-management.service';
import { SessionTiming } from './auth-constants';
import { authFeature } from './auth.slice';
import { BiometricErrors, BiometricTypes, BiometricsService } from './biometrics.service';
import { LocalAuthService } from './local-auth.service';
import {
  GATEWAY,
  ISSUER,
  AuthTestApp,
  heldTokens,
  tokenAnswer,
  type AuthTestAppOptions,
  eventually,
} from './testing/auth-test-app';

const cordova = { plugins: {}, file: {} };
/**
 * The plugin's own codes. Its FINGERPRINT_ERROR is expected to come out of the service as
 * FINGERPRINT_FAILED, as the row for a wrong fingerprint shows.
 */
const errors = {
  FINGERPRINT_CANCELLED: 'FINGERPRINT_CANCELLED',
  FINGERPRINT_ERROR: 'FINGERPRINT_ERROR',
  INIT_CIPHER_FAILED: 'INIT_CIPHER_FAILED',
};
type Callback = (result?: unknown) => void;

/** A phone whose biometric check fails with `reason`, or succeeds without one. */
function iphone(reason?: unknown, kind = 'face') {
  // Only `undefined` means success, so any other reason, whatever its type, reaches the failure
  // callback. The mock also records the message for the test of an empty one.
  const verify = vi.fn((_message: string, _label: string, verified: Callback, failed: Callback) =>
    reason === undefined ? verified() : failed(reason),
  );
  const touchid = {
    isAvailable: (found: Callback) => found(kind),
    verifyFingerprintWithCustomPasswordFallbackAndEnterPasswordLabel: verify,
  };
  return { page: { cordova, plugins: { touchid } }, platform: 'ios', verify };
}

/**
 * Follows the same convention as `iphone`: without a reason, the check succeeds. `remove` stands
 * for the plugin's `delete` and finishes at once, so that code waiting for it can go on.
 */
function android(reason?: unknown) {
  const remove = vi.fn((_options: object, finished: Callback) => finished());
  const FingerprintAuth = {
    errors,
    // The sensor is present and has enrolled fingers, so a failure can come only from `encrypt`.
    isAvailable: (found: Callback) =>
      found({ isAvailable: true, isHardwareDetected: true, hasEnrolledFingerprints: true }),
    encrypt: (_options: object, verified: Callback, failed: Callback) =>
      reason === undefined ? verified({}) : failed(reason),
    delete: remove,
  };
  return { page: { cordova, FingerprintAuth }, platform: 'android', remove };
}

let app: AuthTestApp;

/**
 * The options are spread last, so a `page` among them replaces that of the phone. Clearing the
 * session storage keeps the dialog key of an earlier test from blocking a dialog in this one.
 */
async function start(phone: { page: object; platform: string } | null, options: AuthTestAppOptions = {}) {
  sessionStorage.clear();
  const device = {
    isCordova: () => phone !== null,
    isAndroid: () => phone?.platform === 'android',
    isIOS: () => phone?.platform === 'ios',
  };
  const providers = [{ provide: DeviceDetailsService, useValue: device }];
  app = new AuthTestApp({ page: phone?.page, providers, ...options });
  // Until the state is restored, a test could run before the stored tokens have reached the store.
  await eventually(() => expect(app.types()).toContain(AuthActions.AuthStateRestored.type));
}

/**
 * The user name is needed later: the sign-in page gets it as its `login_hint`.
 */
const signedIn: AuthTestAppOptions = {
  storedSecurely: { 'auth.tokens': heldTokens(600), 'auth.userName': 'ida' },
};
/**
 * For use outside the shell. Inside it, the same setting is the single value
 * `tov.auth.localAuthEnabled`.
 */
const enrolled = { 'auth.localAuth': { enrolledInLocalAuth: true, localAuthMethod: 'biometric' } };

describe('the phone’s biometric', () => {
  const { FACE_ID, TOUCH_ID, ANDROID_FINGERPRINT, NONE } = BiometricTypes;
  const { FINGERPRINT_CANCELLED, FINGERPRINT_FAILED, FINGERPRINT_ERROR, TOUCHID_NOT_AVAILABLE } = BiometricErrors;

  // The locked sensor and the code given as text differ only in type: the number -8 is recognized,
  // while the text '-8' ends as the general FINGERPRINT_ERROR.
  test.each([
    ['a face that is known', iphone(), { biometricType: FACE_ID, success: true }],
    ['a finger that is known', iphone(undefined, 'touch'), { biometricType: TOUCH_ID, success: true }],
    ['a cancelled check', iphone(-128), { biometricType: FACE_ID, success: false, error: FINGERPRINT_CANCELLED }],
    ['a locked sensor', iphone(-8), { biometricType: FACE_ID, success: false, error: TOUCHID_NOT_AVAILABLE }],
    ['a code given as text', iphone('-8'), { biometricType: FACE_ID, success: false, error: FINGERPRINT_ERROR }],
    ['a fingerprint', android(), { biometricType: ANDROID_FINGERPRINT, success: true }],
    [
      'a wrong fingerprint',
      android('FINGERPRINT_ERROR'),
      { biometricType: ANDROID_FINGERPRINT, success: false, error: FINGERPRINT_FAILED },
    ],
    ['no phone', null, { biometricType: NONE, success: false, error: 'Biometrics unavailable on browser.' }],
  ])('%s', async (_, phone, outcome) => {
    await start(phone);
    expect(await TestBed.inject(BiometricsService).verify('')).toEqual(outcome);
    // The empty message passed to `verify` has to reach the iOS plugin as a single space.
    if (phone && 'verify' in phone) expect(phone.verify.mock.lastCall?.[0]).toBe(' ');
  });

  test('if the phone has lost the key, the user has to turn the fingerprint on again', async () => {
    const phone = android('INIT_CIPHER_FAILED');
    await start(phone, { ...signedIn, stored: enrolled });
    expect(await TestBed.inject(BiometricsService).verify('Scan')).toMatchObject({ success: false });
    // The lost key leads to two steps: the plugin's entry is deleted, and the enrolment in the
    // store is turned off.
    expect(phone.remove).toHaveBeenCalledOnce();
    expect(app.store.selectSignal(authFeature.selectIsEnrolledInLocalAuth)()).toBe(false);
  });

  // The phone makes a new key for the second try, so that a finger added by somebody else would pass.
  test.each(['inside', 'outside'])(
    '%s the shell, a signed-out user needs their password once the phone’s fingers have changed',
    async place => {
      // With a refresh token but no access token, the user is signed out and can still unlock the
      // app.
      const tokens = { accessToken: null, idToken: null, refreshToken: heldTokens(600).refreshToken };
      // The same tokens and setting are put where each place reads them: in the shell's user data,
      // or in the app's own storage.
      const stored =
        place === 'inside'
          ? { shell: { 'tov.auth.tokens': tokens, 'tov.auth.localAuthEnabled': true } }
          : { stored: enrolled, storedSecurely: { 'auth.tokens': tokens } };
      await start(android('INIT_CIPHER_FAILED'), stored);
      let canLogin = false;
      TestBed.inject(LocalAuthService)
        .canLoginWithBiometrics()
        .subscribe(can => (canLogin = can));
      // Seeing true first proves that the later false comes from the failed check and not from the
      // initial value.
      await eventually(() => expect(canLogin).toBe(true));
      app.dispatch(AuthActions.LoginWithBiometricsClicked());
      await eventually(() => expect(app.types()).toContain(AuthActions.LocalAuthByBiometricFailure.type));
      expect(canLogin).toBe(false);
      expect(app.store.selectSignal(authFeature.selectRefreshToken)()).toBeNull();
      // The shell's copy has to lose the token too, because inside the shell the offer depends on
      // that copy and not on the store.
      if (place === 'inside') expect(app.userData('tov.auth.tokens').value).toMatchObject({ refreshToken: null });
    },
  );

  test('the unlock is no longer offered once another web view has turned it off', async () => {
    await start(android(), {
      shell: { 'tov.auth.tokens': heldTokens(600), 'tov.auth.localAuthEnabled': true },
    });
    const offers: boolean[] = [];
    TestBed.inject(LocalAuthService)
      .canLoginWithBiometrics()
      .subscribe(can => offers.push(can));
    await eventually(() => expect(offers.at(-1)).toBe(true));
    // Imitates the other web view. The value arrives through the watch that follows the first read
    // in `settings()`, and the offer changes without any waiting.
    app.userData('tov.auth.localAuthEnabled').next(false);
    expect(offers.at(-1)).toBe(false);
  });
});

// Token and enrolment are both needed. The token in these rows has no expiry, and the first row
// shows that it then counts as valid.
test.each([
  ['enrolled', enrolled, 'refresh-0', true],
  ['not enrolled', {}, 'refresh-0', false],
  ['enrolled, but without a refresh token', enrolled, null, false],
])('a user who is %s', async (_, stored, value, canLogin) => {
  const tokens = { accessToken: null, idToken: null, refreshToken: { value } };
  await start(iphone(), { stored, storedSecurely: { 'auth.tokens': tokens } });
  const localAuth = TestBed.inject(LocalAuthService);
  await eventually(async () => expect(await firstValueFrom(localAuth.canLoginWithBiometrics())).toBe(canLogin));
});

test('only one dialog asks for the password, even if the page was reloaded while it was open', async () => {
  // Set before the app is built, as after a reload. `start` can't be used here, because it would
  // clear the key.
  sessionStorage.setItem('tov.passwordRequiredDialog', 'true');
  app = new AuthTestApp();
  const localAuth = TestBed.inject(LocalAuthService);
  // One unit less than 30 days is cut to 29, the number expected in the message. The call after it
  // finds the key set, so the list holds a single alert.
  localAuth.showPasswordRequiredDueToExpiredRefreshToken(30 * SessionTiming.DAY - 1);
  localAuth.showPasswordRequiredDialog();
  await eventually(() =>
    expect(app.alerts.map(({ message }) => message)).toEqual([expect.stringMatching(/ 29 days\.$/)]),
  );
  // The first button is Cancel. Its handler removes the key, and so the next request opens a
  // second alert.
  app.alerts[0]!.buttons[0]!.handler!();
  localAuth.showPasswordRequiredDialog();
  await eventually(() => expect(app.alerts).toHaveLength(2));
});

describe('sensitive work', () => {
  const task = vi.fn();
  const perform = (isExpected = true) => TestBed.inject(AuthManagementService).performHighRiskTask(task, isExpected);
  beforeEach(() => task.mockClear());

  // This action also ends a cancelled or failed attempt, so it says nothing about success. Whether
  // the task ran has to be checked separately.
  const completed = () =>
    eventually(() => expect(app.types()).toContain(AuthActions.ReauthenticationAttemptCompleted.type));

  // The reason is what the phone's check fails with: undefined lets it succeed, and -128 is the
  // code of a cancelled check.
  test.each([
    ['is done for the user whom the phone knows', undefined, 1],
    ['is not done when the user cancels', -128, 0],
    ['is not done for another user', -1, 0],
  ])('%s', async (_, reason, times) => {
    const phone = iphone(reason);
    await start(phone, { ...signedIn, stored: enrolled });
    // The offer starts as false, so the test waits until the biometric can be used before it asks
    // for the task.
    await eventually(async () =>
      expect(await firstValueFrom(TestBed.inject(LocalAuthService).canLoginWithBiometrics())).toBe(true),
    );
    perform();
    await completed();
    await eventually(() => expect(task).toHaveBeenCalledTimes(times));
  });

  test.each([
    ['the same user', 'eeid-1', 1],
    ['another user', 'eeid-2', 0],
  ])('without a biometric it waits for the sign-in page, where %s signs in', async (_, sub, times) => {
    const replace = vi.fn<(address: string) => void>();
    // The window opens without an address, which is set later through `location.replace`.
    const open = vi.fn(() => ({ closed: false, close: vi.fn(), location: { replace } }));
    await start(null, { ...signedIn, page: { open } });
    const before = app.path;
    perform();
    // Safari would block a window that opens after the tap.
    expect(open).toHaveBeenCalledOnce();
    await eventually(() => expect(replace).toHaveBeenCalledOnce());
    const [address] = replace.mock.lastCall!;
    // In OpenID Connect, `prompt=login` asks the server to authenticate the user again even if it
    // still has a session for them.
    expect(Object.fromEntries(new URL(address).searchParams)).toMatchObject({ prompt: 'login', login_hint: 'ida' });

    app.dispatch(AuthActions.OAuthCallbackReceived({ authorizationCode: 'c1', issuerUri: ISSUER }));
    // The `sub` in the answer tells who has signed in, and it decides whether the task runs.
    (await app.request(`${GATEWAY}/api/v1/auth/token`)).answer(tokenAnswer(1, { sub }));
    await completed();
    await eventually(() => expect(task).toHaveBeenCalledTimes(times));
    expect(app.path).toBe(before);
    // The tokens of another user must not take over the session that is open in the app.
    expect(app.store.selectSignal(authFeature.selectAccessTokenSubject)()).not.toBe('eeid-2');
  });

  test.each([
    ['confirm', 1],
    ['cancel', 0],
  ])('a user who doesn’t expect the sign-in page is asked first; after "%s", %i windows open', async (role, times) => {
    // The window counts as closed from the start, so after "confirm" the attempt ends without a
    // sign-in.
    const open = vi.fn(() => ({ closed: true, close: vi.fn() }));
    await start(null, { ...signedIn, page: { open } });
    perform(false);
    await eventually(() => expect(app.alerts).toMatchObject([{ header: 'Confirm that it’s you to continue' }]));
    expect(open).not.toHaveBeenCalled();
    app.tapAlert(role);
    // Checked without waiting: the window has to open within the tap on the alert, for the same
    // reason as above.
    expect(open).toHaveBeenCalledTimes(times);
    await completed();
  });

  test('a tap on something else while the sign-in page is behind shows that page again, and is what then runs', async () => {
    // Each call of `open` returns this one object, so `focus` shows that the existing window was
    // brought to the front.
    const popup = { closed: false, focus: vi.fn(), close: vi.fn(), location: { replace: vi.fn() } };
    await start(null, { ...signedIn, page: { open: () => popup } });
    const forgotten = vi.fn();
    TestBed.inject(AuthManagementService).performHighRiskTask(forgotten, true);
    await eventually(() => expect(popup.location.replace).toHaveBeenCalledOnce());
    perform();
    expect(popup.focus).toHaveBeenCalledOnce();
    app.dispatch(AuthActions.OAuthCallbackReceived({ authorizationCode: 'c1', issuerUri: ISSUER }));
    (await app.request(`${GATEWAY}/api/v1/auth/token`)).answer(tokenAnswer(1, { sub: 'eeid-1' }));
    await eventually(() => expect(task).toHaveBeenCalledOnce());
    // The second request replaces the first task, so one sign-in runs one task, the latest.
    expect(forgotten).not.toHaveBeenCalled();
  });

  test('without a connection, the user reads why it isn’t done, and no sign-in page opens', async () => {
    const popup = { closed: false, close: vi.fn(), location: { replace: vi.fn() } };
    await start(null, { ...signedIn, page: { open: () => popup, navigator: { onLine: false } } });
    perform();
    await completed();
    await eventually(() => expect(app.alerts).toMatchObject([{ message: expect.stringContaining('connection') }]));
    // The window opens with the tap, before the missing connection ends the attempt, so it has to
    // be closed again.
    expect(popup.close).toHaveBeenCalled();
    expect(popup.location.replace).not.toHaveBeenCalled();
    expect(task).not.toHaveBeenCalled();
  });

  test('doesn’t run if the user closes the sign-in page', async () => {
    const popup = { closed: false, close: vi.fn(), location: { replace: vi.fn() } };
    await start(null, { ...signedIn, page: { open: () => popup } });
    perform();
    await eventually(() => expect(app.types()).toContain(AuthActions.OpenIdentityBrowser.type));
    // The imitated window sends no event, so its closing can be noticed only by reading `closed`.
    popup.closed = true;
    await eventually(() => expect(app.types()).toContain(AuthActions.ReauthenticationAttemptCompleted.type));
    expect(task).not.toHaveBeenCalled();
  });
});
