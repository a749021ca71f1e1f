/** The four web views of the app, each a frame with a host name, and so with storage, of its own. */
export const WEB_VIEWS = {
  navbar: { id: 1, start: '/shell/chrome/navbar.html' },
  footer: { id: 2, start: '/shell/chrome/footer.html' },
  content: { id: 3, start: '/tovira/index.html' },
  authflow: { id: 4, start: '/auth-flow/index.html' },
} as const;

export type WebViewName = keyof typeof WEB_VIEWS;
export const WEB_VIEW_NAMES = Object.keys(WEB_VIEWS) as WebViewName[];

/** The web view that a host name belongs to, or null for every other host. */
export function webViewOfHost(host: string): WebViewName | null {
  const name = /^([a-z]+)\.localhost(:\d+)?$/i.exec(host)?.[1]?.toLowerCase();
  return WEB_VIEW_NAMES.find(view => view === name) ?? null;
}

/** Where a web view's local pages come from, given the phone's own address. */
export function webViewOrigin(name: WebViewName, phone: { protocol: string; port: string }): string {
  return `${phone.protocol}//${name}.localhost${phone.port && `:${phone.port}`}`;
}
