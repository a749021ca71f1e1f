/** The app's four web views. Each is an iframe with its own host name, and so with its own storage. */
export const WEB_VIEWS = {
  navbar: { id: 1, start: '/shell/chrome/navbar.html' },
  footer: { id: 2, start: '/shell/chrome/footer.html' },
  content: { id: 3, start: '/tovira/index.html' },
  authflow: { id: 4, start: '/auth-flow/index.html' },
} as const;

export type WebViewName = keyof typeof WEB_VIEWS;
export const WEB_VIEW_NAMES = Object.keys(WEB_VIEWS) as WebViewName[];

/** The web view that uses this host name, or null. */
export function webViewOfHost(host: string): WebViewName | null {
  const name = /^([a-z]+)\.localhost(:\d+)?$/i.exec(host)?.[1]?.toLowerCase();
  return WEB_VIEW_NAMES.find(view => view === name) ?? null;
}

/** The origin of a web view's local pages, based on the phone's own URL. */
export function webViewOrigin(name: WebViewName, phone: { protocol: string; port: string }): string {
  return `${phone.protocol}//${name}.localhost${phone.port && `:${phone.port}`}`;
}
