import type { PhoneWindow } from './phone-plugins';
import { morlekDatabase, morlekLocalAuth, morlekUtilities, pzrPunchMap } from './velquist/faces';
import { TrustedGeolocation } from './velquist/geolocation';
import { VXHelper } from './vocora/vx-helper';

/** The products' plug-ins on a page's window. In a plain browser all of them are missing. */
export interface ProductPlugins {
  morlekDatabase?: typeof morlekDatabase;
  morlekLocalAuth?: typeof morlekLocalAuth;
  morlekUtilities?: typeof morlekUtilities;
  pzrPunchMap?: typeof pzrPunchMap;
  VXHelper?: typeof VXHelper;
}

declare global {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type -- adds the members to the page's window
  interface Window extends ProductPlugins {}
}

/** Puts the products' plug-ins on a page of the native app, after the platform's own plug-in call. */
export function installProductPlugins(page: Window): void {
  Object.assign(page, { morlekDatabase, morlekLocalAuth, morlekUtilities, pzrPunchMap, VXHelper });
  if ((page as PhoneWindow).cordova?.platformId !== 'android') return;
  const { geolocation } = page.navigator;
  const native = {
    getCurrentPosition: geolocation.getCurrentPosition.bind(geolocation),
    watchPosition: geolocation.watchPosition.bind(geolocation),
    clearWatch: geolocation.clearWatch.bind(geolocation),
  };
  const { getCurrentPosition, watchPosition, clearWatch } = new TrustedGeolocation(native);
  Object.assign(geolocation, { getCurrentPosition, watchPosition, clearWatch });
}
