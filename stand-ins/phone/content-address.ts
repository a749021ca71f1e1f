import { WEB_VIEW_NAMES, webViewOrigin } from './web-views';

/**
 * Converts a URL for the content view. The URLs of the app's own pages refer to the phone's local server or its assets
 * folder; here, both are the view's own origin. Paths from the workforce menu are URL-encoded as a whole.
 */
export function contentAddress(address: string, phone: { protocol: string; port: string }): string | null {
  const own = webViewOrigin('content', phone);
  const asset = /^file:\/\/\/android_asset\/www(\/.*)$/.exec(address);
  if (asset) return own + asset[1];
  let url = URL.parse(address, own);
  if (!url || /%2F/i.test(url.pathname)) {
    try {
      url = URL.parse(decodeURIComponent(address), own);
    } catch {
      return null;
    }
  }
  if (!url || !/^https?:$/.test(url.protocol)) return null;
  const isLocal =
    url.origin === 'https://localhost' || WEB_VIEW_NAMES.some(view => url.origin === webViewOrigin(view, phone));
  return isLocal ? own + url.pathname + url.search + url.hash : url.href;
}
