import { openPageSession } from '@frame/contracts/page-session';
import { currentLogger } from '@frame/logging';

interface MakeRequestOptions {
  headers?: { name: string; value: string }[];
  body?: string;
}

/** For a path without a server: the page's own host. */
const DEFAULT_BASE_ADDRESS = '/';
/** Session storage key of a header value that the workforce product's servers expect. */
const SECURE_APP_HEADER = 'SECURE_APP_HEADER';

/**
 * Sends a plain `XMLHttpRequest`. Resolves with it for a status from 200 to 299, otherwise rejects with it. For code
 * outside Angular. Everything else uses `GatewayClient`.
 */
export function makeRequest(
  path: string,
  method = 'GET',
  options: MakeRequestOptions = {},
  server: string | null = null,
): Promise<XMLHttpRequest> {
  const address = server ? `${server}/${path}` : DEFAULT_BASE_ADDRESS + path;
  const log = (message: string) => currentLogger()?.info(message, { context: 'apiCalls' });
  log(`makeRequest URL: ${address}`);

  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open(method, address, true);
    for (const { name, value } of options.headers ?? []) request.setRequestHeader(name, value);
    const secureAppValue = openPageSession(window).getItem(SECURE_APP_HEADER);
    if (secureAppValue !== null) request.setRequestHeader('mobileapp', secureAppValue);
    request.onloadend = () => {
      log(`makeRequest result URL: ${address} Status: ${request.status}`);
      if (request.status >= 200 && request.status <= 299) resolve(request);
      else reject(request);
    };
    request.send(options.body ?? null);
  });
}
