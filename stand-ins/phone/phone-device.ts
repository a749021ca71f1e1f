import { encodeText } from './base64';
import type { MessageLog } from './message-log';
import type { Screen } from './screen';
import type { ShellStores } from './stores';
import type { Platform, ToWebView } from './wire';
import type { WebViewName } from './web-views';

/** The settings in the controls next to the phone. */
export interface PhoneSettings {
  platform: Platform;
  biometrics: 'none' | 'success' | 'fail' | 'cancel';
  online: boolean;
  /** Whether the workforce product's own app is installed. */
  workforceApp: boolean;
  /** Whether the drawer also gets the menu of the developer pages. */
  exampleHandler: boolean;
  /** The text that the barcode scanner reads. If it is empty, the phone asks for one. */
  scannedText: string;
  notifications: 'undecided' | 'allowed' | 'denied';
  /** The phone's position: inside or outside the workplace's geofence, without a signal, or faked by an app. */
  position: 'inside' | 'outside' | 'none' | 'mocked';
  locationPermission: 'undecided' | 'allowed' | 'denied';
  locationMode: 'high_accuracy' | 'battery_saving' | 'location_off';
}

const DEFAULT_SETTINGS: PhoneSettings = {
  platform: 'android',
  biometrics: 'none',
  online: true,
  workforceApp: false,
  exampleHandler: false,
  scannedText: '',
  notifications: 'undecided',
  position: 'inside',
  locationPermission: 'undecided',
  locationMode: 'high_accuracy',
};
const STORAGE_PREFIX = 'phone.';
const SETTINGS = 'settings';
const UUID = 'uuid';

/** The phone, as used by its plug-ins and the shell. */
export class Phone {
  settings: PhoneSettings;
  readonly uuid: string;
  readonly pushToken: string;

  constructor(
    readonly screen: Screen,
    readonly stores: ShellStores,
    readonly log: MessageLog,
    /** Sends a message to the page in a web view. Does nothing if the web view has no page. */
    readonly tell: (view: WebViewName, message: ToWebView) => void,
    private readonly settingsChanged: (changed: Partial<PhoneSettings>) => void,
  ) {
    this.settings = {
      ...DEFAULT_SETTINGS,
      ...(JSON.parse(this.storage.get(SETTINGS) ?? '{}') as Partial<PhoneSettings>),
    };
    this.uuid = this.storage.get(UUID) ?? crypto.randomUUID();
    this.storage.set(UUID, this.uuid);
    this.pushToken = `push-${this.uuid}`;
    const tokenKey = this.settings.platform === 'android' ? 'appFCMToken' : 'appAPNSToken';
    if (!stores.get('global', tokenKey)) stores.set('global', tokenKey, encodeText(this.pushToken));
  }

  /** Storage that persists when the phone's page is reloaded. */
  readonly storage = {
    get: (name: string): string | undefined => localStorage.getItem(STORAGE_PREFIX + name) ?? undefined,
    set: (name: string, value: string): void => localStorage.setItem(STORAGE_PREFIX + name, value),
    delete: (name: string): void => localStorage.removeItem(STORAGE_PREFIX + name),
  };

  change(settings: Partial<PhoneSettings>): void {
    this.settings = { ...this.settings, ...settings };
    this.storage.set(SETTINGS, JSON.stringify(this.settings));
    this.settingsChanged(settings);
  }

  /** Asks the user only the first time, like the operating system. */
  async permissionToNotify(): Promise<boolean> {
    if (this.settings.notifications === 'undecided') {
      const choice = await this.screen.ask({
        title: 'Notifications',
        message: 'Allow this app to send you notifications?',
        buttons: { allow: 'Allow', deny: 'Do not allow' },
      });
      this.change({ notifications: choice === 'allow' ? 'allowed' : 'denied' });
    }
    return this.settings.notifications === 'allowed';
  }
}
