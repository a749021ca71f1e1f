import type { Route, Routes } from '@angular/router';

const loadOAuthCallbackPage = () => import('./oauth-callback.page').then(page => page.OauthCallbackPage);
const loadAuthNCallbackPage = () => import('./authn-callback.page').then(page => page.AuthNCallbackPage);

/** The pages to which identity servers return, for the routes of both apps. */
export function signInCallbackRoutes(options: Pick<Route, 'canActivate' | 'canActivateChild'> = {}): Routes {
  return [
    {
      path: 'oauth-callback',
      data: { pageId: 'OauthCallbackPage' },
      loadComponent: loadOAuthCallbackPage,
      ...options,
    },
    {
      path: 'authn-callback',
      data: { pageId: 'AuthNCallbackPage' },
      loadComponent: loadAuthNCallbackPage,
      ...options,
    },
  ];
}

/**
 * Loads these pages and their spinner in advance. Otherwise, users would see the sign-in button again when they return
 * from the identity server.
 */
export function preloadCallbackPages(document: Document): void {
  // If one fails, it is loaded again when it opens.
  void Promise.allSettled([loadOAuthCallbackPage(), loadAuthNCallbackPage()]);
  const spinner: HTMLElement & { componentOnReady?(): Promise<unknown> } =
    document.createElement('zuv-progress-circular');
  spinner.style.display = 'none';
  document.body.append(spinner);
  void spinner.componentOnReady?.().then(() => spinner.remove());
}
