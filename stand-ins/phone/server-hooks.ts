import type { WebViewName } from './web-views';

/** The server's part of the phone simulation. These functions depend on neither the server nor a page. */

/** Adds the phone's bridge to a page, before all other scripts and styles. */
export function injectBridge(html: string, frameName: WebViewName): string {
  const script = `<script src="/stand-ins/phone/bridge.js?view=${frameName}"></script>`;
  const head = /<head(\s[^>]*)?>/i.exec(html) ?? /<html(\s[^>]*)?>/i.exec(html) ?? /<!doctype[^>]*>/i.exec(html);
  const start = head ? head.index + head[0].length : 0;
  return html.slice(0, start) + script + html.slice(start);
}

/** Whether a URL opens an app instead of a web page ("lumeno://oauth-callback?code=..."). */
export const isAppAddress = (address: string): boolean => /^(?!https?:|data:|blob:)[a-z][a-z\d+.-]*:/i.test(address);

/**
 * The response that replaces a redirect to an app's URL. A browser passes such a URL to the operating system, but an
 * iframe can't. Inside the phone's browser, this page sends the URL to the phone; elsewhere, it opens it.
 */
export function handOverPage(address: string): string {
  const text = JSON.stringify(address).replace(/</g, '\\u003c');
  return `<!doctype html><html lang="en"><head><meta charset="utf-8"><title>Returning to the app</title></head><body><p>Returning to the app…</p><script>
const address = ${text};
if (parent === window) location.href = address;
else parent.postMessage({ kind: 'openAddress', address }, location.protocol + '//localhost' + (location.port && ':' + location.port));
</script></body></html>`;
}

/**
 * The path that the phone requests to clear the web views' cookies, and the header that the response must have. The
 * response lists the other origins with cookies, which have the same path.
 */
export const CLEAR_COOKIES_PATH = '/stand-ins/phone/clear-cookies';
export const CLEAR_COOKIES_HEADER = { 'clear-site-data': '"cookies"' };
