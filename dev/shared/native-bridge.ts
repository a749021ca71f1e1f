import type {} from '@shell/common/lumeno-common';
import type { EventBusMessage } from '@shell/common/types';

/** Connects pages that don't use the common library to the shell. */

export const BROWSER_ID = 7170;
export const BROWSER_NOTICE = 'This looks like a browser.  Will create dummy objects for browser testing.';

/** The page's name on the bus. */
export const fileNameOf = (page: Window): string => page.location.pathname.split('/').at(-1)!;

/** In a desktop browser, logs messages instead of sending them. */
export function simulateBridge(page: Window): void {
  page.ZUVIdProvider = { getID: () => BROWSER_ID };
  page.ZUVEvent = { fireEvent: json => console.log(`fake fire: ${json}`) };
}

export function handOver(page: Window, json: string): void {
  const iosHandler = Object.hasOwn(page, 'ZuvPlatform') ? undefined : page.webkit?.messageHandlers?.['ZUVEvent'];
  if (iosHandler) iosHandler.postMessage(json);
  else page.ZUVEvent?.fireEvent(json);
}

/** If the page fails to handle a message, logs the error and continues with the next one. */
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
