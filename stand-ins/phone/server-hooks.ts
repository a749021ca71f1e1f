import type { WebViewName } from './web-views';

/**
 * What the server does for the phone. Plain functions without a server or a page in them.
 */

/** Puts the phone's bridge into a page of a web view, before everything else that the page loads. */
export function injectBridge(html: string, frameName: WebViewName): string {
  const script = `<script src="/stand-ins/phone/bridge.js?view=${frameName}"></script>`;
  const head = /<head(\s[^>]*)?>/i.exec(html) ?? /<html(\s[^>]*)?>/i.exec(html) ?? /<!doctype[^>]*>/i.exec(html);
  const start = head ? head.index + head[0].length : 0;
  return html.slice(0, start) + script + html.slice(start);
}

/** Whether an address leads to an app rather than to a web page ("lumeno://oauth-callback?code=..."). */
export const isAppAddress = (address: string): boolean => /^(?!https?:|data:|blob:)[a-z][a-z\d+.-]*:/i.test(address);

/**
 * The answer in place of a redirect to an app's address. A browser hands such an address to the operating system,
 * which a frame cannot do: inside the phone's browser this page hands it to the phone, elsewhere it follows it.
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
 * Path that the phone asks for to clear the web views' cookies, and the header that the answer must carry. The answer
 * lists the other origins that set cookies; each has the same path.
 */
export const CLEAR_COOKIES_PATH = '/stand-ins/phone/clear-cookies';
export const CLEAR_COOKIES_HEADER = { 'clear-site-data': '"cookies"' };
