/*
 * Opens an address in the phone's browser and gives the page an object to follow and close it. A
 * single `open` call yields several events: "loadstart", "loadstop" once the browser calls back,
 * and "exit" as the final result.
 */
import type { BrowserWindow } from '@plugins/phone-plugins';
import type { PluginPage, PluginService } from './plug-in';

const SERVICE = 'InAppBrowser';
type BrowserEvent = { type: string; url?: string };

export function installInAppBrowser({ window, exec }: PluginPage): void {
  window.cordova!.InAppBrowser = {
    open(address, target = '_self', options = ''): BrowserWindow {
      const events = new EventTarget();
      const listeners = new Map<(event: BrowserEvent) => void, EventListener>();
      // Serves as the call's success callback, so it runs for each interim report and again for
      // the final result.
      const report = (event: BrowserEvent) => events.dispatchEvent(new CustomEvent(event.type, { detail: event }));
      // Made absolute here, because a relative address has a meaning only on the page.
      exec(report, null, SERVICE, 'open', [new URL(address, window.location.href).href, target, options]);
      return {
        addEventListener(type, listener) {
          const forward = (event: Event) => listener((event as CustomEvent<BrowserEvent>).detail);
          // Removal needs the very function that was added, so the wrapper is kept under the
          // caller's listener.
          listeners.set(listener, forward);
          events.addEventListener(type, forward);
        },
        removeEventListener(type, listener) {
          const forward = listeners.get(listener);
          if (forward) events.removeEventListener(type, forward);
        },
        close: () => exec(null, null, SERVICE, 'close'),
      };
    },
  };
}

export const inAppBrowser: PluginService = {
  async open([address, target], { phone, report }) {
    const url = String(address);
    report({ type: 'loadstart', url });
    await phone.screen.browse(url, target === '_system' ? 'Browser' : 'In the app', () =>
      report({ type: 'loadstop', url }),
    );
    return { type: 'exit' };
  },
  close: (_, { phone }) => phone.screen.closeBrowser(),
};
