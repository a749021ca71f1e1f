import { findProgram } from './chromium.mjs';

/** Debian's packages for the journey in WebKit. */
export const WEBKIT_PACKAGES = ['webkit2gtk-driver', 'xvfb'];

/** Paths of WebKit's driver and of the virtual display for its browser, or undefined if one of them is missing. */
export function findWebKit() {
  const [driver, display] = [findProgram('WebKitWebDriver'), findProgram('Xvfb')];
  return driver && display ? { driver, display } : undefined;
}
