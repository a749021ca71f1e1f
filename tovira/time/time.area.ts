/*
 * Declares the routes of the time area and the providers that its screens run on. A page either
 * comes in with this file through `component` or is fetched by a dynamic import when the router
 * first needs it. Some shared pages also carry a guard, which runs before the page is created.
 * `provideArea` belongs in an environment injector that exists before these pages dispatch
 * actions, because an effect sees only the actions that follow its registration.
 */
import { inject, makeEnvironmentProviders } from '@angular/core';
import { Router } from '@angular/router';
import { NavigationDataService, pageRoutes } from '@frame/navigation';
import { provideEffects } from '@ngrx/effects';
import { withProductView } from '@tovira/core/root/product-view';
import { provideTexts } from '@tovira/ui/area-kit';
import { provideGeolocation } from './geolocation/geolocation.effects';
import { PtaMyStaffEffects } from './my-staff/pta-my-staff.effects';
import { providePta } from './pta/provide-pta';
import { providePtm } from './ptm/provide-ptm';
import texts from './texts.en.json';
import { PtaTimeClockTransferEffects } from './time-clock/pta/pta-time-clock.effects';
import { PtmTimeClockEffects } from './time-clock/ptm/ptm-time-clock.effects';
import { VaqTimeClockEffects } from './time-clock/vaq/vaq-time-clock.effects';
import { timeClockViews } from './time-clock/time-clock-views';
import { TimeClockPage } from './time-clock/time-clock.page';
import { CorePtoEffects } from './time-off/core/core-pto.effects';
import {
  TeamTimeOffDetailPage,
  TeamTimeOffPage,
  TeamTimeOffRequestsListPage,
} from './time-off/pages/team-time-off.pages';
import { TEAM_VIEWS, withTeamView, withTimeOffViews } from './time-off/pages/time-off-views';
import { TimeOffPage } from './time-off/pages/time-off.page';
import { PtaTimeOffEffects } from './time-off/pta/pta-time-off.effects';
import { PtmTeamRequestsEffects, PtmTeamTimeOffEffects } from './time-off/ptm-team/ptm-team-time-off.effects';
import { PtmTimeOffEffects } from './time-off/ptm/ptm-time-off.effects';
import timeOffTexts from './time-off/texts.en.json';
import { TimeProductEffects } from './time-off/time-product.effects';
import { VaqBalanceTransactionEffects } from './time-off/vaq/vaq-balance-transaction.effects';
import { VaqDisplayPreferenceEffects, VaqTeamsEffects, VaqTimeOffEffects } from './time-off/vaq/vaq-toa.effects';
import type { timePages } from './time.pages';
import { provideVaq } from './vaq/provide-vaq';

/**
 * A function, so the import starts only when a route calls it. The routes that share it get the
 * same module, because the loader keeps a module after its first import.
 */
const timeOffPages = () => import('./time-off/pages/time-off.pages');
/**
 * Shared by the recent activity and punch detail routes, so opening one after the other doesn't
 * load the module twice.
 */
const ptmClockPages = () => import('./time-clock/ptm/ptm-time-clock.pages');

export * from '@tovira/ui/area-kit';

/**
 * The page list is imported as a type only: it checks the keys of this map at compile time and
 * adds nothing at run time. Moving a page from `loadComponent` to `component` makes its code load
 * together with the area.
 */
export const routes = pageRoutes<typeof timePages>({
  // Shared by the products
  TimeOffPage: { component: TimeOffPage, canActivate: [withTimeOffViews] },
  BalancesPage: { loadComponent: () => timeOffPages().then(file => file.BalancesPage) },
  RequestsListPage: { loadComponent: () => timeOffPages().then(file => file.RequestsListPage) },
  RequestsDetailPage: {
    // This page shows no request: each product has a page of its own for them.
    canActivate: [() => inject(Router).createUrlTree([inject(NavigationDataService).getRoute('TimeOffPage')])],
    // The guard above answers with a UrlTree on each visit, and the router runs guards before it
    // loads a lazy component. The navigation therefore ends at the TimeOffPage route without
    // fetching this page.
    loadComponent: () => timeOffPages().then(file => file.RequestsDetailPage),
  },
  TeamTimeOffPage: { component: TeamTimeOffPage, canActivate: [withTeamView(TEAM_VIEWS.overview)] },
  TeamTimeOffRequestsListPage: {
    component: TeamTimeOffRequestsListPage,
    canActivate: [withTeamView(TEAM_VIEWS.requests)],
  },
  TeamTimeOffDetailPage: { component: TeamTimeOffDetailPage, canActivate: [withTeamView(TEAM_VIEWS.detail)] },
  TimeClockPage: { component: TimeClockPage, canActivate: [withProductView(timeClockViews)] },

  // Core
  CoreTimeOffAccrualsPage: {
    loadComponent: () => import('./time-off/core/core-time-off-lists').then(file => file.CoreTimeOffAccrualsPage),
  },

  // Vaq
  BalanceTransactionsPage: {
    loadComponent: () => import('./time-off/vaq/vaq-balance-transactions').then(file => file.BalanceTransactionsPage),
  },
  EmployeeTeamTimeOffPage: {
    loadComponent: () => import('./time-off/vaq/vaq-team-time-off').then(file => file.EmployeeTeamTimeOffPage),
  },

  // Pta
  PtaMyStaffPage: { loadComponent: () => import('./my-staff/pta-my-staff.page').then(file => file.PtaMyStaffPage) },
  PtaRequestsDetailUserPage: {
    // The user's and the manager's detail pages are in separate modules, so opening one doesn't
    // request the other.
    loadComponent: () =>
      import('./time-off/pta/pta-requests-detail-user.page').then(file => file.PtaRequestsDetailUserPage),
  },
  PtaRequestsDetailManagerPage: {
    loadComponent: () =>
      import('./time-off/pta/pta-requests-detail-manager.page').then(file => file.PtaRequestsDetailManagerPage),
  },

  // Ptm
  PtmTimeOffHubPage: {
    loadComponent: () => import('./time-off/ptm/ptm-time-off-hub.page').then(file => file.PtmTimeOffHubPage),
  },
  PtmTimeOffPage: { loadComponent: () => import('./time-off/ptm/ptm-time-off.page').then(file => file.PtmTimeOffPage) },
  TimeClockRecentActivityPage: { loadComponent: () => ptmClockPages().then(file => file.TimeClockRecentActivityPage) },
  TimeClockPunchDetailPage: { loadComponent: () => ptmClockPages().then(file => file.TimeClockPunchDetailPage) },
});

// Not in the registry: its pages are the features in the workforce product's menu.
routes.push({
  path: 'pzr/:symbolicId',
  data: { pageId: 'PzrAppContainerPage' },
  // One route serves many features, told apart by the path: `pzr/abc` opens this page with the
  // `symbolicId` parameter `abc`. The push runs while this module is evaluated, so importers of
  // `routes` already find the entry at the end.
  loadComponent: () => import('./workforce/container/pzr-app-container.page').then(file => file.PzrAppContainerPage),
});

/**
 * Returns environment providers, which Angular accepts in a route or an application but not in a
 * component's `providers`. NgRx runs an effects class once even if it is registered again, so the
 * overlap with the NgModules in `time.modules.ts` doesn't make an effect answer an action twice. A
 * new effects class has to be added to one of these calls, or its effects never start with the
 * area.
 */
export const provideArea = () =>
  makeEnvironmentProviders([
    provideTexts(texts, timeOffTexts),
    provideGeolocation(),

    providePta(),
    provideEffects(PtaTimeOffEffects, PtaTimeClockTransferEffects, PtaMyStaffEffects),

    providePtm(),
    provideEffects(PtmTimeOffEffects, PtmTeamRequestsEffects, PtmTeamTimeOffEffects, PtmTimeClockEffects),

    provideVaq(),
    provideEffects(
      VaqTimeOffEffects,
      VaqDisplayPreferenceEffects,
      VaqBalanceTransactionEffects,
      VaqTeamsEffects,
      VaqTimeClockEffects,
    ),

    provideEffects(TimeProductEffects, CorePtoEffects),
  ]);
