/*
 * Makes a page believe that it runs on the chosen platform, through the user agent, a media query
 * and `window.device`. The uuid stays empty until the returned `fill` gets the phone's facts.
 */
import type { DeviceFacts } from '@plugins/phone-plugins';
import type { PhoneFacts, Platform } from '../wire';
import type { PluginPage } from './plug-in';

/** The properties by which Ionic and the apps recognise a phone's web view. */
const USER_AGENT: Record<Platform, string> = {
  android:
    'Mozilla/5.0 (Linux; Android 13; Standin 7; wv) AppleWebKit/537.36 (KHTML, like Gecko) Version/4.0 Chrome/124.0.0.0 Mobile Safari/537.36',
  ios: 'Mozilla/5.0 (iPhone; CPU iPhone OS 17_4 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Mobile/15E148',
};

export const DEVICE: Record<Platform, Omit<DeviceFacts, 'uuid'>> = {
  android: { model: 'Standin 7', platform: 'Android', version: '13', manufacturer: 'Standin', isVirtual: false },
  ios: { model: 'iPhone15,4', platform: 'iOS', version: '17.4', manufacturer: 'Apple', isVirtual: false },
};

export function installDevice({ window, platform }: PluginPage) {
  Object.defineProperty(window.navigator, 'userAgent', { value: USER_AGENT[platform], configurable: true });
  // Bound to the window, because the browser's function fails when it is called without it.
  const matchMedia = window.matchMedia.bind(window);
  // "all" matches on any screen, so the page finds a touch screen even on a computer with a mouse.
  window.matchMedia = query => matchMedia(/^\(any-pointer:\s*coarse\)$/.test(query) ? 'all' : query);
  const device: DeviceFacts = { ...DEVICE[platform], uuid: '' };
  window.device = device;
  return {
    fill(facts: PhoneFacts): void {
      // Changes the published object itself, so a page that kept a reference to it sees the uuid
      // too.
      device.uuid = facts.uuid;
    },
  };
}
