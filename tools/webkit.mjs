import { findProgram } from './chromium.mjs';

/** Debian's packages for the journey in WebKit. */
export const WEBKIT_PACKAGES = ['webkit2gtk-driver', 'xvfb'];

/** WebKit's driver and the display for its browser, or undefined when one of them is missing. */
export function findWebKit() {
  const [driver, display] = [findProgram('WebKitWebDriver'), findProgram('Xvfb')];
  return driver && display ? { driver, display } : undefined;
}
