/*
 * Keeps values as JSON text under a key, in the phone's secure store, the session storage or
 * memory. The choice starts when the service is created, and its promise is what each public
 * method waits for before it touches a store. Choosing a driver also fills the field of the
 * matching store before the promise resolves, which is why the later code can use that field
 * without a check. If the choice fails, the promise stays rejected and all reads and writes fail
 * with the same error.
 */
import { Injectable, InjectionToken, inject } from '@angular/core';
import { LoggerService, environment, pageWindow } from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { Platform } from '@ionic/angular/platform';
import type { PhoneWindow, SecureStore } from '@plugins/phone-plugins';
import { firstValueFrom, type Observable } from 'rxjs';
import { SealedSessionStorage } from './sealed-session-storage';

export enum SecureStorageDriver {
  /** The phone's secure store. */
  SECURE_STORAGE = 'secure-storage',
  /** The web view's session storage, encrypted. */
  SESSION_STORAGE = 'session-storage',
  /** Lost when the page is closed. */
  MEMORY = 'simple-memory',
}

/** Lets a production build store secure values in a browser, until the tab is closed. */
export const forceUseSessionStorage$ = new InjectionToken<Observable<boolean>>('forceUseSessionStorage$');

const STORE_NAME = 'pellsecurestorage';

/** Stores tokens and other values that must be encrypted. Chooses a driver once. */
@Injectable({ providedIn: 'root' })
export class SecureStorageService {
  private readonly platform = inject(Platform);
  private readonly device = inject(DeviceDetailsService);
  private readonly logger = inject(LoggerService);
  private readonly environment = inject(environment);
  private readonly page = inject<Window & PhoneWindow>(pageWindow);
  private readonly forceUseSessionStorage$ = inject(forceUseSessionStorage$, { optional: true });

  /**
   * Separate from the driver: simulated biometrics sets it even if the values end up in memory.
   */
  private hasSecureStorage = false;
  private secureStore?: SecureStore;
  private sessionStore?: SealedSessionStorage;
  private memStorage?: Map<string, string>;
  /**
   * Waits for the platform, because Cordova's plug-ins can be used only once the device is ready.
   * Must stay below `platform`, since fields are set in order.
   */
  private readonly driverPromise: Promise<SecureStorageDriver> = this.platform
    .ready()
    .then(() => this.determineDriver());

  /**
   * The `catch` only prevents an unhandled rejection when nobody has called the service yet.
   * `driverPromise` itself still rejects for its callers.
   */
  constructor() {
    // Reads and writes report the error.
    this.driverPromise.catch(() => undefined);
  }

  /** Resolves with the chosen driver. */
  ready(): Promise<SecureStorageDriver> {
    return this.driverPromise;
  }

  /** Whether stored values are still there after the page is loaded again. */
  async outlivesPage(): Promise<boolean> {
    const driver = await this.ready();
    // Encrypted text is of no use without its key, so only the session store can tell whether both
    // will still be there.
    if (driver === SecureStorageDriver.SESSION_STORAGE) return this.sessionStore!.outlivesPage();
    return driver === SecureStorageDriver.SECURE_STORAGE;
  }

  /** Whether the device protects the stored values. */
  async isSecureDevice(): Promise<boolean> {
    // The flag may change while the driver is being chosen. Read too early, it would be false on a
    // secure phone.
    await this.ready();
    return this.hasSecureStorage;
  }

  /** A stored value, or null if there is none or the phone can't read it. */
  async get<T>(key: string): Promise<T | null> {
    return this.getWithDriver<T>(await this.ready(), key);
  }

  async set<T>(key: string, value: T): Promise<T> {
    // `JSON.stringify(undefined)` gives undefined instead of text, so undefined is stored as
    // "null" and read back as null. The caller still gets the original value returned.
    await this.setWithDriver(await this.ready(), key, JSON.stringify(value ?? null));
    return value;
  }

  async remove(key: string): Promise<unknown> {
    return this.removeKeyWithDriver(await this.ready(), key);
  }

  private async getWithDriver<T>(driver: SecureStorageDriver, key: string): Promise<T | null> {
    if (driver === SecureStorageDriver.SECURE_STORAGE) {
      // Covers parsing too, so damaged text is logged and read as null, just like a key that the
      // plug-in reports as failed.
      try {
        const text = await new Promise<string>((found, failed) => this.secureStore!.get(found, failed, key));
        return JSON.parse(text) as T;
      } catch (error) {
        this.logger.error(`SecureStorageService: Failed to get ${key} from secure store.`, { error });
        return null;
      }
    }
    const text =
      driver === SecureStorageDriver.SESSION_STORAGE
        ? await this.sessionStore!.get(key)
        : (this.memStorage!.get(key) ?? null);
    return text === null ? null : (JSON.parse(text) as T);
  }

  private async setWithDriver(driver: SecureStorageDriver, key: string, text: string): Promise<void> {
    if (driver === SecureStorageDriver.SECURE_STORAGE) {
      // Unlike a failed read, a failed write rejects, so the caller knows that the value wasn't
      // stored.
      await new Promise((stored, failed) => this.secureStore!.set(stored, failed, key, text));
    } else if (driver === SecureStorageDriver.SESSION_STORAGE) {
      await this.sessionStore!.set(key, text);
    } else {
      this.memStorage!.set(key, text);
    }
  }

  private async removeKeyWithDriver(driver: SecureStorageDriver, key: string): Promise<unknown> {
    if (driver === SecureStorageDriver.SECURE_STORAGE) {
      return new Promise((removed, failed) => this.secureStore!.remove(removed, failed, key));
    }
    if (driver === SecureStorageDriver.SESSION_STORAGE) this.sessionStore!.remove(key);
    else this.memStorage!.delete(key);
    return key;
  }

  private async determineDriver(): Promise<SecureStorageDriver> {
    // Sets only the flag. The choice goes on below, so a production browser still uses memory.
    if (this.environment.mockBiometrics) {
      this.logger.debug('SecureStorageService: Mocking biometrics, forcing hasSecureStorage to true.');
      this.hasSecureStorage = true;
    }
    if (!this.device.isCordova()) return this.determineBrowserDriver();

    // Comes before the hardware check, so an emulator needs neither of the plug-ins.
    if (this.page.device?.isVirtual) {
      this.logger.debug('SecureStorageService: detected emulator environment, using session storage.');
      return this.setSessionStorageDriver();
    }
    try {
      if (!(await this.checkSecureHardware())) return this.setMemoryStorageDriver();
      // Called outside the inner `try` on purpose: a missing plug-in throws here and reaches the
      // outer `catch`, which makes the choice fail. Only a store that refuses to open is caught
      // below and replaced by memory.
      const opening = this.openSecureStore();
      try {
        this.secureStore = await opening;
      } catch {
        this.logger.warn(
          'SecureStorageService: could not create secure storage, device potentially has no screen lock.',
        );
        return this.setMemoryStorageDriver();
      }
      this.hasSecureStorage = true;
      this.logger.debug('SecureStorageService: using Secure Storage plugin (on device).');
      return SecureStorageDriver.SECURE_STORAGE;
    } catch (error) {
      this.logger.error('Could not setup secure storage driver', { error });
      throw new Error('Could not setup secure storage.');
    }
  }

  private async determineBrowserDriver(): Promise<SecureStorageDriver> {
    if (!this.environment.production) {
      this.logger.debug('SecureStorageService: using session storage (on browser in development).');
      return this.setSessionStorageDriver();
    }
    if (!this.forceUseSessionStorage$) {
      this.logger.debug(
        'SecureStorageService: using in memory storage (on browser in production). forceUseSessionStorage$ is missing.',
      );
      return this.setMemoryStorageDriver();
    }
    // Waits for the first value only, and reads and writes wait with it. The default covers a
    // stream that completes without a value, for which `firstValueFrom` would otherwise reject.
    if ((await firstValueFrom(this.forceUseSessionStorage$, { defaultValue: false })) === true) {
      this.logger.debug(
        'SecureStorageService: using session storage (on browser in development). forceUseSessionStorage is true.',
      );
      return this.setSessionStorageDriver();
    }
    this.logger.debug(
      'SecureStorageService: using in memory storage (on browser in production). forceUseSessionStorage is false.',
    );
    return this.setMemoryStorageDriver();
  }

  /** Throws if the plug-in is missing. Rejects if it can't open the store. */
  private openSecureStore(): Promise<SecureStore> {
    const Plugin = this.page.cordova?.plugins.SecureStorage;
    if (!Plugin) throw new Error('The phone has no secure-storage plug-in.');
    return new Promise((resolve, reject) => {
      // The plug-in may call back before `new` has returned, when reading `store` would still
      // throw. The microtask runs after the assignment. `reject` doesn't need the store, so it's
      // passed directly.
      const store = new Plugin(() => queueMicrotask(() => resolve(store)), reject, STORE_NAME);
    });
  }

  private async setSessionStorageDriver(): Promise<SecureStorageDriver> {
    // A page that can't encrypt or can't reach its session storage falls back to memory instead of
    // failing.
    if (!SealedSessionStorage.isOffered(this.page)) {
      this.logger.debug('SecureStorageService: the page cannot keep anything encrypted in session storage.');
      return this.setMemoryStorageDriver();
    }
    this.sessionStore = new SealedSessionStorage(this.page);
    return SecureStorageDriver.SESSION_STORAGE;
  }

  private setMemoryStorageDriver(): SecureStorageDriver {
    this.memStorage ??= new Map();
    this.logger.debug('SecureStorageService: using memory storage.');
    return SecureStorageDriver.MEMORY;
  }

  /**
   * Android must pass the plug-in's check, iOS is accepted without one, and other systems are
   * refused. A refusal never rejects; it leads to memory storage.
   */
  private async checkSecureHardware(): Promise<boolean> {
    if (this.device.isAndroid()) {
      const plugin = this.page.cordova?.plugins.CheckSecureHardware;
      if (!plugin) {
        this.logger.warn('SecureStorageService: Could not find CheckSecureHardware plugin on android device');
        return false;
      }
      try {
        // The plug-in answers by the callback it chooses: the first means secure, the second ends
        // in the `catch`, as does an error thrown by `check` itself.
        await new Promise<void>((secure, failed) => plugin.check(secure, failed));
        this.logger.info('SecureStorageService: Device has hardware backed storage');
        return true;
      } catch (error) {
        this.logger.warn(`SecureStorageService: Failed checking secure hardware: ${error}`);
        return false;
      }
    }
    if (this.device.isIOS()) return true;
    this.logger.warn('SecureStorageService: Unsupported device on checkSecureHardware() check');
    return false;
  }
}
