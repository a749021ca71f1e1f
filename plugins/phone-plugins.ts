/**
 * The phone's plug-ins on the window of a page inside the native app. Types only.
 * In a plain browser all of them are missing, so check for each before you use it.
 */

export type Succeed<T = void> = (result: T) => void;
export type Fail<E = unknown> = (error: E) => void;

/** Document events: "deviceready" (also for late listeners), "pause", "resume", "online", "offline". */
export interface PhoneWindow {
  /** Only on pages that run with the plug-in bridge. */
  cordova?: PluginBridge;
  device?: DeviceFacts;
  plugins?: {
    /** iOS only. */
    touchid?: TouchIdPlugin;
    webViewChecker?: WebViewCheckerPlugin;
    appConfig?: AppConfigPlugin;
    socialsharing?: SharingPlugin;
  };
  WifiWizard2?: WifiPlugin;
  /** The native web view of the workforce product. */
  ZuvWebView?: { clearSession(): void };
  morlekAppReview?: AppReviewPlugin;
  /** Android only. */
  FingerprintAuth?: FingerprintPlugin;
  PushNotification?: PushPlugin;
  appAvailability?: AppAvailabilityPlugin;
  StatusBar?: StatusBarPlugin;
  /**
   * Window events: "keyboardWillShow" and "keyboardDidShow", both with `keyboardHeight`, and "keyboardWillHide" and
   * "keyboardDidHide".
   */
  Keyboard?: KeyboardPlugin;
  cookies?: CookiePlugin;
  resolveLocalFileSystemURL?: (address: string, succeed: Succeed<PhoneEntry>, fail: Fail<FileFailure>) => void;
  /** Set by the app: called with the address when another app or the browser opens one of the app's own addresses. */
  handleOpenURL?: (address: string) => void;
}

interface PluginBridge {
  platformId: 'android' | 'ios';
  version: string;
  exec(succeed: Succeed<unknown> | null, fail: Fail | null, service: string, action: string, args?: unknown[]): void;
  file?: { cacheDirectory: string; externalCacheDirectory: string | null; dataDirectory: string };
  InAppBrowser?: { open(address: string, target?: '_self' | '_blank' | '_system', options?: string): BrowserWindow };
  plugins: {
    SecureStorage?: new (succeed: Succeed, fail: Fail, store: string) => SecureStore;
    /** Android only. */
    CheckSecureHardware?: { check(succeed: Succeed, fail: Fail): void };
    barcodeScanner?: BarcodeScannerPlugin;
    /**
     * Android: the identity browser. A sign-in returns through `handleOpenURL`. If the user closes it, there is only a
     * "resume" event.
     */
    browsertab?: BrowserTabPlugin;
    /** iOS: the system's authentication session. */
    ASWebAuthSession?: AuthenticationSessionPlugin;
    diagnostic?: DiagnosticPlugin;
    fileOpener2?: FileOpenerPlugin;
    /** Opens a page of the phone's settings, for example "application_details". */
    settings?: { open(page: string, succeed: Succeed, fail: Fail): void };
  };
}

/**
 * The phone's location settings. Statuses differ by platform and version: "GRANTED", "authorized" and
 * "authorized_when_in_use" allow the position, "NOT_REQUESTED" and "not_determined" mean that the user hasn't been asked.
 */
interface DiagnosticPlugin {
  isLocationEnabled(succeed: Succeed<boolean>, fail: Fail): void;
  getLocationAuthorizationStatus(succeed: Succeed<string>, fail: Fail): void;
  /** Asks the user, unless they have decided before, and gives the status. */
  requestLocationAuthorization(succeed: Succeed<string>, fail: Fail): void;
  /** Android only: "high_accuracy", "battery_saving", "device_only" or "location_off". */
  getLocationMode?(succeed: Succeed<string>, fail: Fail): void;
}

export interface DeviceFacts {
  model: string;
  platform: 'Android' | 'iOS';
  uuid: string;
  /** Version of the operating system. */
  version: string;
  manufacturer: string;
  /** True on an emulator. */
  isVirtual: boolean;
}

/** A missing key fails a `get`. */
export interface SecureStore {
  get(succeed: Succeed<string>, fail: Fail, key: string): void;
  set(succeed: Succeed<string>, fail: Fail, key: string, value: string): void;
  remove(succeed: Succeed<string>, fail: Fail, key: string): void;
}

/** Fails with one of the iOS error codes, as a number (-1 no match, -2 and -128 cancelled, -6 and -8 unavailable). */
interface TouchIdPlugin {
  /** Gives "face" for Face ID, "touch" otherwise. */
  isAvailable(succeed: Succeed<string>, fail: Fail<number>): void;
  verifyFingerprintWithCustomPasswordFallbackAndEnterPasswordLabel(
    message: string,
    enterPasswordLabel: string,
    succeed: Succeed,
    fail: Fail<number>,
  ): void;
}

/** Fails with one of the texts of `errors`, which are the same as their names. */
interface FingerprintPlugin {
  errors?: Record<'FINGERPRINT_CANCELLED' | 'FINGERPRINT_ERROR' | 'INIT_CIPHER_FAILED', string>;
  isAvailable(
    succeed: Succeed<{ isAvailable: boolean; isHardwareDetected: boolean; hasEnrolledFingerprints: boolean }>,
    fail: Fail<string>,
  ): void;
  encrypt(
    options: { clientId: string; disableBackup?: boolean; dialogMessage?: string; locale?: string },
    succeed: Succeed<unknown>,
    fail: Fail<string>,
  ): void;
  delete(options: { clientId: string; username: string | null }, succeed: Succeed<unknown>, fail: Fail<string>): void;
}

interface BarcodeScannerPlugin {
  /** A cancelled scan succeeds with an empty text. */
  scan(
    succeed: Succeed<{ text: string; format: string; cancelled: boolean }>,
    fail: Fail<string>,
    options?: { formats?: string; prompt?: string },
  ): void;
}

interface BrowserTabPlugin {
  isAvailable(succeed: Succeed<boolean>, fail: Fail): void;
  openUrl(address: string, succeed: Succeed, fail: Fail): void;
  close(succeed: Succeed, fail: Fail): void;
}

interface AuthenticationSessionPlugin {
  /** Gives the address to which the identity server returned; fails when the user closes the browser. */
  start(callbackScheme: string, address: string, succeed: Succeed<string>, fail: Fail<string>): void;
}

/** Events: "loadstart", "loadstop", "exit". */
export interface BrowserWindow {
  addEventListener(event: string, listener: (event: { type: string; url?: string }) => void): void;
  removeEventListener(event: string, listener: (event: { type: string; url?: string }) => void): void;
  close(): void;
}

export interface WebViewPackage {
  packageName: string;
  versionName: string;
}

/** Android only. */
interface WebViewCheckerPlugin {
  getCurrentWebViewPackageInfo(): Promise<WebViewPackage>;
  getAndroidWebViewPackageInfo(): Promise<WebViewPackage>;
}

/** Settings that the company's device management gives the app. */
interface AppConfigPlugin {
  get(succeed: Succeed<Record<string, unknown>>, fail: Fail): void;
}

interface AppAvailabilityPlugin {
  /** Takes an address scheme on iOS, a package id on Android; fails when no such app is installed. */
  check(app: string, succeed: Succeed<unknown>, fail: Fail): void;
}

export interface PushPlugin {
  /** Asks for the permission to notify when the user has not decided yet, then registers. */
  init(options: Record<string, unknown>): PushRegistration;
  hasPermission(succeed: Succeed<{ isEnabled: boolean }>, fail?: Fail): void;
}

export interface PushRegistration {
  on(event: 'registration', listener: (registration: { registrationId: string }) => void): void;
  on(event: 'notification', listener: (notification: PushNotice) => void): void;
  on(event: 'error', listener: (error: Error) => void): void;
  unregister(succeed: Succeed, fail?: Fail): void;
}

export interface PushNotice {
  title?: string;
  message?: string;
  /** `foreground`: it arrived while the app was in use; otherwise the user has tapped it. */
  additionalData: { foreground: boolean; [field: string]: unknown };
}

interface StatusBarPlugin {
  isVisible: boolean;
  show(): void;
  hide(): void;
  backgroundColorByHexString(colour: string): void;
  /** Dark icons, for light backgrounds. */
  styleDefault(): void;
  styleLightContent(): void;
}

interface KeyboardPlugin {
  isVisible: boolean;
  hide(): void;
}

interface CookiePlugin {
  clear(succeed: Succeed, fail?: Fail): void;
}

export interface FileFailure {
  code: number;
  message?: string;
}

export interface PhoneEntry {
  isFile: boolean;
  isDirectory: boolean;
  name: string;
  /** Path within its file system. */
  fullPath: string;
  toURL(): string;
  toInternalURL(): string;
  remove(succeed: Succeed, fail: Fail<FileFailure>): void;
}

export interface PhoneDirectory extends PhoneEntry {
  removeRecursively(succeed: Succeed, fail: Fail<FileFailure>): void;
  createReader(): { readEntries(succeed: Succeed<PhoneEntry[]>, fail: Fail<FileFailure>): void };
  getFile(
    name: string,
    options: { create?: boolean; exclusive?: boolean },
    succeed: Succeed<PhoneFile>,
    fail: Fail<FileFailure>,
  ): void;
}

export interface PhoneFile extends PhoneEntry {
  createWriter(succeed: Succeed<PhoneFileWriter>, fail: Fail<FileFailure>): void;
}

/** Writes from its position on and keeps what comes after, so truncate the file first to replace it. */
export interface PhoneFileWriter {
  onwriteend: (() => void) | null;
  onerror: ((error: FileFailure) => void) | null;
  write(data: Blob): void;
  truncate(size: number): void;
}

/** Shows the phone's own dialog; found at `navigator.notification`. */
interface NotificationPlugin {
  alert(message: string, closed: () => void, title?: string, button?: string): void;
}

/** Found at `navigator.camera`. */
interface CameraPlugin {
  /** Gives a JPEG as Base64, without the leading "data:" part. Fails if the user takes no picture. */
  getPicture(succeed: Succeed<string>, fail: Fail<string>, options?: CameraOptions): void;
}

export interface CameraOptions {
  quality?: number;
  /** 0: Base64. */
  destinationType?: number;
  /** 0: photo library, 1: camera. */
  sourceType?: number;
  [option: string]: unknown;
}

/** The functions fail if there is no wireless network. */
interface WifiPlugin {
  isWifiEnabled(): Promise<boolean>;
  getConnectedSSID(): Promise<string>;
  getConnectedBSSID(): Promise<string>;
}

interface SharingPlugin {
  /** A file is given by its URL, or as "df:NAME;" followed by a data URL. */
  shareWithOptions(
    options: { message?: string; subject?: string; files?: string[]; url?: string },
    succeed: Succeed<{ completed: boolean; app: string }>,
    fail: Fail<string>,
  ): void;
}

interface FileOpenerPlugin {
  open(
    file: string,
    type: string,
    callbacks: { success?: Succeed; error?: Fail<{ status: number; message: string }> },
  ): void;
}

/** When the app asks its users for a review. */
export interface AppReviewPlugin {
  saveEvent(event: unknown, succeed: Succeed<unknown>, fail: Fail): void;
  saveConfig(config: unknown, succeed: Succeed<unknown>, fail: Fail): void;
  readConfig(succeed: Succeed<unknown>, fail: Fail): void;
}

declare global {
  interface Navigator {
    notification?: NotificationPlugin;
    camera?: CameraPlugin;
  }
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type -- adds the members to the page's window
  interface Window extends PhoneWindow {}
}
