import type { PluginPage } from './plug-in';

/** Browsers block this port, so requests to it fail at once, like requests without a network. */
const NOWHERE = 'http://localhost:1/';

/** The network state. Without a network, only the app's own pages and files can be loaded. */
export function installNetwork({ window }: PluginPage) {
  let online = true;
  const connection = Object.assign(new EventTarget(), { type: 'wifi' });
  Object.defineProperty(window.navigator, 'connection', { value: connection, configurable: true });
  Object.defineProperty(window.navigator, 'onLine', { get: () => online, configurable: true });

  const reachable = (address: string | URL) => {
    const url = new URL(address, window.document.baseURI);
    return online || !/^(https?|wss?):$/.test(url.protocol) || url.origin === window.location.origin ? url : NOWHERE;
  };
  const { fetch } = window;
  window.fetch = (input, init) => {
    const address = input instanceof Request ? input.url : input;
    return reachable(address) === NOWHERE ? fetch(NOWHERE) : fetch(input, init);
  };
  const open = XMLHttpRequest.prototype.open as (...args: unknown[]) => void;
  XMLHttpRequest.prototype.open = function (
    this: XMLHttpRequest,
    method: string,
    url: string | URL,
    ...rest: unknown[]
  ) {
    open.call(this, method, reachable(url), ...(rest.length ? rest : [true]));
  };

  return {
    setOnline(value: boolean): void {
      if (online === value) return;
      online = value;
      connection.type = online ? 'wifi' : 'none';
      connection.dispatchEvent(new Event('change'));
      window.dispatchEvent(new Event(online ? 'online' : 'offline'));
    },
  };
}
