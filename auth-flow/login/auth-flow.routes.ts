/*
 * Maps the sign-in app's addresses to guards and pages. The context address has no page of its
 * own: its guard answers with a redirect to home or login.
 */
import type { Routes } from '@angular/router';
import { signInCallbackRoutes } from '@session/auth';
import { AuthFlowRoute } from './auth-flow-route';
import { AppReadyGuard, contextGuard, homeGuard, loginGuard, postLogonGuard } from './guards';

/**
 * Shared by home and post-logon, which show the same component and differ in guard and pageId.
 */
const postLogon = () => import('../post-logon/post-logon.component').then(file => file.PostLogonComponent);

export const authFlowRoutes: Routes = [
  ...signInCallbackRoutes({ canActivate: [AppReadyGuard], canActivateChild: [AppReadyGuard] }),
  {
    path: AuthFlowRoute.Login,
    canActivate: [loginGuard],
    data: { pageId: 'LoginPage' },
    // Fetched only after loginGuard has let the navigation through, which spares users who are led
    // past it.
    loadComponent: () => import('./login.page').then(file => file.LoginPage),
  },
  { path: AuthFlowRoute.Context, canActivate: [contextGuard], children: [] },
  { path: '', pathMatch: 'full', redirectTo: AuthFlowRoute.Login },
  {
    path: AuthFlowRoute.Home,
    pathMatch: 'full',
    canActivate: [homeGuard],
    data: { pageId: 'HomePage' },
    loadComponent: postLogon,
  },
  {
    path: AuthFlowRoute.PostLogon,
    pathMatch: 'full',
    canActivate: [postLogonGuard],
    data: { pageId: 'PostLogonPage' },
    loadComponent: postLogon,
  },
];
