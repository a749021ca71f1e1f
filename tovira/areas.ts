import type { EnvironmentProviders } from '@angular/core';
import type { Route, Routes } from '@angular/router';
import * as home from './core/home/home.area';
import { AnyProductGuard } from './core/root/any-product.guard';
import { defineLaterElements } from './core/start/later-elements';
import { areaAt, type AreaName } from './pages';

/** What "<area>.area.ts" exports. */
export interface Area {
  /** The area's screens: `pageRoutes({ PayHubPage: { loadComponent: ... } })`. */
  routes: Routes;
  /** The store features and effects that they need. Run once, when the first of the screens opens. */
  provideArea: () => EnvironmentProviders;
}

/** Screens of the core. Their texts are there from the start. */
const coreAreas = {
  account: () => import('./core/account/account.area'),
  // Comes with the app: as files of its own the usual first screen would weigh more.
  home: () => Promise.resolve(home),
  search: () => import('./core/search/search.area'),
  settings: () => import('./core/settings/settings.area'),
};

/** The areas of the app. `npm run dev -- <area>` builds with a copy of this file that lacks the other areas' lines. */
export const areas: Record<AreaName, () => Promise<Area>> = {
  ...coreAreas,
  communication: () => import('./communication/communication.area'),
  pay: () => import('./pay/pay.area'),
  people: () => import('./people/people.area'),
  performance: () => import('./performance/performance.area'),
  playground: () => import('./playground/playground.area'),
  schedules: () => import('./schedules/schedules.area'),
  structure: () => import('./structure/structure.area'),
  time: () => import('./time/time.area'),
  timesheets: () => import('./timesheets/timesheets.area'),
};

/** Pages are for signed-in users, except those whose route says `data: { isPublic: true }`. */
const withGuard = (route: Route): Route =>
  route.data?.['isPublic'] ? route : { ...route, canActivate: [AnyProductGuard, ...(route.canActivate ?? [])] };

export const areaRoutes: Routes = Object.entries(areas).map(([area, load]) => ({
  path: '',
  canMatch: [(_route, segments) => areaAt(segments.map(({ path }) => path)) === area],
  loadChildren: async () => {
    const [{ routes, provideArea }] = await Promise.all([load(), area === 'home' || defineLaterElements()]);
    return [{ path: '', providers: [provideArea()], children: routes.map(withGuard) }];
  },
}));
