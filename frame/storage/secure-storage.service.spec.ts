/*
 * Runs the service on simulated browsers and phones, and checks which driver it picks and whether
 * values survive writing, reading and removal. `setup` puts together a page, a platform and an
 * environment, then creates a new service from them. The tests share one mocked logger and the
 * real session storage, so both are cleared before each test.
 */
import { TestBed } from '@angular/core/testing';
import { LoggerService, environment, pageSession, pageWindow } from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { Platform } from '@ionic/angular/platform';
import type { PhoneWindow, SecureStore } from '@plugins/phone-plugins';
import { of } from 'rxjs';
import { SecureStorageService, forceUseSessionStorage$ } from './secure-storage.service';

const TOKENS = { accessToken: { value: 'a-secret' } };

interface Situation {
  /** If missing, the app runs in a browser. */
  phone?: { system: 'android' | 'ios'; plugins?: object; isVirtual?: boolean };
  production?: boolean;
  mockBiometrics?: boolean;
  /**
   * If left out, the token isn't provided at all, which is a different case for the service than a
   * stream that emits false.
   */
  forceSession?: boolean;
}

const logger = { debug: vi.fn(), info: vi.fn(), warn: vi.fn(), error: vi.fn() };

/**
 * Without arguments this is a production build in a browser. The default page is a new object for
 * each call, so the phone properties added below don't reach the next test. Resetting the test bed
 * lets a second call in one test act like a reload: a new service, but the same session storage.
 */
function setup(
  { phone, production = true, mockBiometrics = false, forceSession }: Situation,
  page: Partial<Window> & PhoneWindow = { sessionStorage, crypto, addEventListener },
): SecureStorageService {
  if (phone) {
    page.cordova = { plugins: phone.plugins ?? {} } as PhoneWindow['cordova'];
    page.device = { isVirtual: phone.isVirtual ?? false } as PhoneWindow['device'];
  }
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      { provide: pageWindow, useValue: page },
      { provide: Platform, useValue: { ready: async () => 'ready' } },
      {
        provide: DeviceDetailsService,
        useValue: {
          isCordova: () => Boolean(phone),
          isAndroid: () => phone?.system === 'android',
          isIOS: () => phone?.system === 'ios',
        },
      },
      { provide: environment, useValue: { production, mockBiometrics } },
      { provide: LoggerService, useValue: logger },
      ...(forceSession === undefined ? [] : [{ provide: forceUseSessionStorage$, useValue: of(forceSession) }]),
    ],
  });
  // Creating the service already starts the choice of a driver, so the page must be complete by
  // now.
  return TestBed.inject(SecureStorageService);
}

/** The phone's plug-in, whose store may fail to open. */
function secureStorePlugin(opens: boolean) {
  const values = new Map<string, string>();
  const store: SecureStore = {
    // A missing key is reported as a failure, which the service has to turn into null.
    get: (found, failed, key) => (values.has(key) ? found(values.get(key)!) : failed(new Error(`No ${key}`))),
    set: (stored, _, key, text) => (values.set(key, text), stored(key)),
    remove: (removed, _, key) => (values.delete(key), removed(key)),
  };
  return {
    // The service calls this with `new`, so it can't be an arrow function. The returned object
    // takes the place of the new instance.
    SecureStorage: function (opened: () => void, failed: (error: unknown) => void) {
      // Calls back before the constructor has returned the store, the hardest order for the
      // service to handle.
      (opens ? opened : failed)(new Error('No screen lock'));
      return store;
    },
  };
}
const secureHardware = { CheckSecureHardware: { check: (secure: () => void) => secure() } };

beforeEach(() => {
  sessionStorage.clear();
  vi.clearAllMocks();
});

// The columns are the title, the situation, the expected driver and the expected answer of
// `isSecureDevice`. Simulated biometrics shows that the last two are independent: the values are
// in memory, yet the device counts as secure.
test.each<[string, Situation, string, boolean]>([
  ['a development build in a browser', { production: false }, 'session-storage', false],
  ['a production build in a browser', {}, 'simple-memory', false],
  ['the same when told to keep values', { forceSession: true }, 'session-storage', false],
  ['simulated biometrics', { mockBiometrics: true }, 'simple-memory', true],
  ['an emulator', { phone: { system: 'android', isVirtual: true } }, 'session-storage', false],
  [
    'Android without the hardware check',
    { phone: { system: 'android', plugins: secureStorePlugin(true) } },
    'simple-memory',
    false,
  ],
  [
    'Android with secure hardware',
    { phone: { system: 'android', plugins: { ...secureHardware, ...secureStorePlugin(true) } } },
    'secure-storage',
    true,
  ],
  ['an iPhone', { phone: { system: 'ios', plugins: secureStorePlugin(true) } }, 'secure-storage', true],
  [
    'an iPhone without a screen lock',
    { phone: { system: 'ios', plugins: secureStorePlugin(false) } },
    'simple-memory',
    false,
  ],
])('%s', async (_, situation, driver, isSecure) => {
  const storage = setup(situation);
  expect(await storage.ready()).toBe(driver);
  expect(await storage.isSecureDevice()).toBe(isSecure);

  expect(await storage.get('tokens')).toBeNull();
  await storage.set('tokens', TOKENS);
  expect(await storage.get('tokens')).toEqual(TOKENS);
  await storage.remove('tokens');
  expect(await storage.get('tokens')).toBeNull();
});

test('session storage has no readable values', async () => {
  const storage = setup({ forceSession: true });
  await storage.set('tokens', TOKENS);
  const stored = sessionStorage.getItem('tokens')!;
  expect(stored.length).toBeGreaterThan(0);
  // `atob` throws if the text isn't Base64. Checking the decoded text as well shows that the value
  // isn't merely encoded.
  expect(stored + atob(stored)).not.toMatch(/secret|accessToken/);
});

test('a value that can’t be decrypted is treated as missing, and can be replaced', async () => {
  await setup({ forceSession: true }).set('tokens', TOKENS);
  // Without IndexedDB, as here, the key is lost with the page.
  const storage = setup({ forceSession: true });
  expect(await storage.get('tokens')).toBeNull();
  await storage.set('tokens', TOKENS);
  expect(await storage.get('tokens')).toEqual(TOKENS);
});

test('if the browser blocks its storage, values are kept until the page is closed', async () => {
  // The window itself is passed as the page below, so that the service reads the storage through
  // this getter.
  const refused = vi.spyOn(window, 'sessionStorage', 'get').mockImplementation(() => {
    throw new DOMException('Access is denied for this document.', 'SecurityError');
  });
  // Also runs if the test fails. Otherwise the getter would still throw in later tests.
  onTestFinished(() => refused.mockRestore());
  const storage = setup({ forceSession: true }, window);
  await storage.set('tokens', TOKENS);
  expect(await storage.get('tokens')).toEqual(TOKENS);
  TestBed.inject(pageSession).setItem('flag', 'true');
  expect(TestBed.inject(pageSession).getItem('flag')).toBe('true');
});

test('a phone without the plug-in fails to store secrets', async () => {
  // Unlike a phone without a screen lock, which falls back to memory, a missing plug-in makes the
  // choice of a driver fail, and `set` passes that error on.
  const storage = setup({ phone: { system: 'ios' } });
  await expect(storage.set('tokens', TOKENS)).rejects.toThrow('Could not setup secure storage.');
  expect(logger.error).toHaveBeenCalledWith('Could not setup secure storage driver', expect.anything());
});
