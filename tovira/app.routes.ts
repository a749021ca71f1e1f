/*
 * Defines the route tree of the app: a guarded root with the start redirect, the sign-in, the
 * areas and a page for unknown addresses. The areas appear twice, in the main outlet and in that
 * of the split view, so that both can open the same pages.
 */
import type { Routes } from '@angular/router';
import { AppReadyGuard } from '@auth-flow/login/guards';
import { SPLIT_VIEW_OUTLET } from '@frame/navigation';
import { signInCallbackRoutes } from '@session/auth';
import { areaRoutes } from './areas';
import { InPageRedirectGuard } from './core/root/in-page-redirect';

/**
 * This matches every address, and the router takes the first route that fits, so it must stay the
 * last in each list.
 */
const pageNotFound = {
  path: '**',
  loadComponent: () => import('./core/root/page-not-found.page').then(({ PageNotFoundPage }) => PageNotFoundPage),
};

export const routes: Routes = [
  {
    path: '',
    canActivate: [InPageRedirectGuard],
    runGuardsAndResolvers: 'pathParamsOrQueryParamsChange',
    children: [
      {
        // Only for an address that names a page there: an empty path would open the view for every address.
        matcher: segments => (segments.length ? { consumed: [] } : null),
        outlet: SPLIT_VIEW_OUTLET,
        loadComponent: () => import('./core/root/split-view.page').then(({ SplitViewPage }) => SplitViewPage),
        children: [...areaRoutes, pageNotFound],
      },
      { path: '', pathMatch: 'full', redirectTo: 'home' },
      ...signInCallbackRoutes({ canActivate: [AppReadyGuard] }),
      {
        path: 'login',
        canActivate: [AppReadyGuard],
        data: { pageId: 'LoginPage' },
        loadComponent: () => import('@auth-flow/login/login.page').then(({ LoginPage }) => LoginPage),
      },
      ...areaRoutes,
      pageNotFound,
    ],
  },
];
