import type {} from '@shell/common/lumeno-common';
import type { EventBusMessage } from '@shell/common/types';

/** The shell's bridge for pages that do without the common library. */

export const BROWSER_ID = 7170;
export const BROWSER_NOTICE = 'This looks like a browser.  Will create dummy objects for browser testing.';

/** The page's name on the bus. */
export const fileNameOf = (page: Window): string => page.location.pathname.split('/').at(-1)!;

/** Lets a page load and log in a desktop browser. */
export function simulateBridge(page: Window): void {
  page.ZUVIdProvider = { getID: () => BROWSER_ID };
  page.ZUVEvent = { fireEvent: json => console.log(`fake fire: ${json}`) };
}

export function handOver(page: Window, json: string): void {
  const iosHandler = Object.hasOwn(page, 'ZuvPlatform') ? undefined : page.webkit?.messageHandlers?.['ZUVEvent'];
  if (iosHandler) iosHandler.postMessage(json);
  else page.ZUVEvent?.fireEvent(json);
}

/** A message that the page cannot handle is logged, and the next one is heard. */
export function listenToBus(page: Window, handle: (message: EventBusMessage) => void): void {
  const listener = (event: Event) => {
    try {
      handle((event as CustomEvent<EventBusMessage>).detail);
    } catch (error) {
      console.error('ohno:', error);
    }
  };
  page.addEventListener('ZUVEvent', listener, true);
}
