import type { Route, Routes } from '@angular/router';

/** The pages to which identity servers return, for the routes of both apps. */
export function signInCallbackRoutes(options: Pick<Route, 'canActivate' | 'canActivateChild'> = {}): Routes {
  return [
    {
      path: 'oauth-callback',
      data: { pageId: 'OauthCallbackPage' },
      loadComponent: () => import('./oauth-callback.page').then(page => page.OauthCallbackPage),
      ...options,
    },
    {
      path: 'authn-callback',
      data: { pageId: 'AuthNCallbackPage' },
      loadComponent: () => import('./authn-callback.page').then(page => page.AuthNCallbackPage),
      ...options,
    },
  ];
}
