/*
 * Answers questions about permission and position from the phone's settings. The page's
 * `navigator.geolocation` is replaced by functions that ask the phone, and watching a position
 * means asking again every second. Both services share `isPermitted`, so the user's decision in
 * one also holds for the other.
 */
import { POSITIONS } from '../../records/workplace';
import type { Phone } from '../phone-device';
import type { Platform } from '../wire';
import { PluginFailure, type PluginPage, type PluginService } from './plug-in';

const DIAGNOSTIC = 'Diagnostic';
const GEOLOCATION = 'Geolocation';
const WATCH_INTERVAL = 1000;

/** The location settings, and the web view's geolocation functions, which return the position set in the controls. */
export function installLocation({ window, platform, exec }: PluginPage): void {
  window.cordova!.plugins.diagnostic = {
    isLocationEnabled: (succeed, fail) => exec(succeed, fail, DIAGNOSTIC, 'isLocationEnabled'),
    // The platform goes along as an argument, because the service needs it to pick the right
    // status words.
    getLocationAuthorizationStatus: (succeed, fail) =>
      exec(succeed, fail, DIAGNOSTIC, 'getAuthorizationStatus', [platform]),
    requestLocationAuthorization: (succeed, fail) =>
      exec(succeed, fail, DIAGNOSTIC, 'requestAuthorization', [platform]),
    getLocationMode:
      platform === 'android' ? (succeed, fail) => exec(succeed, fail, DIAGNOSTIC, 'getLocationMode') : undefined,
  };

  const getCurrentPosition = (succeed: PositionCallback, fail?: PositionErrorCallback | null) =>
    exec(succeed, fail, GEOLOCATION, 'getPosition');
  // Holds the watches that are still running. An answer that arrives after `clearWatch` no longer
  // finds its id here and is dropped.
  const watches = new Set<number>();
  const geolocation: Geolocation = {
    getCurrentPosition,
    watchPosition(succeed, fail) {
      let last = '';
      // Compares and stores in one step: the left `last` is read before the assignment changes it.
      // The answers A, A, B therefore reach the page as A and B. Errors go through the same
      // variable, so a lasting one is reported once.
      const isNews = (answer: unknown) => watches.has(id) && last !== (last = JSON.stringify(answer));
      // Only the coordinates are compared, because the timestamp differs in each answer and would
      // make every position look new.
      const look = () =>
        getCurrentPosition(
          position => isNews(position.coords) && succeed(position),
          error => isNews(error) && fail?.(error),
        );
      const id = window.setInterval(look, WATCH_INTERVAL);
      // Must come before answers arrive, since `isNews` rejects an id that isn't in the set.
      watches.add(id);
      // The interval first fires after a second, so the first position is requested here.
      look();
      return id;
    },
    clearWatch(id) {
      watches.delete(id);
      window.clearInterval(id);
    },
  };
  Object.defineProperty(window.navigator, 'geolocation', { value: geolocation, configurable: true });
}

const STATUS = {
  android: { undecided: 'NOT_REQUESTED', allowed: 'authorized_when_in_use', denied: 'DENIED_ALWAYS' },
  ios: { undecided: 'not_determined', allowed: 'authorized_when_in_use', denied: 'denied_always' },
};

/** Asks the user only the first time, like the operating system. */
async function isPermitted(phone: Phone): Promise<boolean> {
  if (phone.settings.locationPermission === 'undecided') {
    const choice = await phone.screen.ask({
      title: 'Location',
      message: 'Allow this app to use your location?',
      buttons: { allow: 'Allow', deny: 'Do not allow' },
    });
    // Every answer but "allow" counts as a refusal. Storing it ends the "undecided" state, so
    // later calls don't ask again.
    phone.change({ locationPermission: choice === 'allow' ? 'allowed' : 'denied' });
  }
  return phone.settings.locationPermission === 'allowed';
}

export const diagnostic: PluginService = {
  isLocationEnabled: (_, { phone }) => phone.settings.locationMode !== 'location_off',
  getLocationMode: (_, { phone }) => phone.settings.locationMode,
  getAuthorizationStatus: ([platform], { phone }) => STATUS[platform as Platform][phone.settings.locationPermission],
  requestAuthorization: async ([platform], { phone }) =>
    STATUS[platform as Platform][(await isPermitted(phone)) ? 'allowed' : 'denied'],
};

export const geolocation: PluginService = {
  async getPermission(_, { phone }) {
    if (!(await isPermitted(phone))) throw new PluginFailure('Illegal Access');
  },
  isAnyLocationProviderMocked: (_, { phone }) => phone.settings.position === 'mocked',
  async getPosition(_, { phone }) {
    // Checked before the signal, so a refusal gives code 1 even with the location switched off.
    // Codes 1 and 2 are those of the web's geolocation errors: permission denied and position
    // unavailable.
    if (!(await isPermitted(phone))) throw new PluginFailure({ code: 1, message: 'The user refused.' });
    // Read after the question, because the settings may change while the user decides.
    const { position, locationMode } = phone.settings;
    if (position === 'none' || locationMode === 'location_off') {
      throw new PluginFailure({ code: 2, message: 'There is no signal.' });
    }
    // Only "outside" gives the outside coordinates; "mocked" gets the inside ones.
    return {
      coords: { ...POSITIONS[position === 'outside' ? 'outside' : 'inside'], accuracy: 10 },
      timestamp: Date.now(),
    };
  },
};
