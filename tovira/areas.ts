import type { EnvironmentProviders } from '@angular/core';
import type { Route, Routes } from '@angular/router';
import { RequiresAuthGuard } from '@frame/navigation';
import { areaAt, type AreaName } from './pages';

/** What "<area>.area.ts" exports. */
export interface Area {
  /** The area's screens: `pageRoutes({ PayHubPage: { loadComponent: ... } })`. */
  routes: Routes;
  /** The store features and effects that they need. Run once, when the first of the screens opens. */
  provideArea: () => EnvironmentProviders;
}

/** The areas of the app. A new one adds a line here, and its pages in "pages.ts". */
export const areas: Record<AreaName, () => Promise<Area>> = {
  account: () => import('./core/account/account.area'),
};

/** Pages are for signed-in users, except those whose route says `data: { isPublic: true }`. */
const withGuard = (route: Route): Route =>
  route.data?.['isPublic'] ? route : { ...route, canActivate: [RequiresAuthGuard, ...(route.canActivate ?? [])] };

export const areaRoutes: Routes = Object.entries(areas).map(([area, load]) => ({
  path: '',
  canMatch: [(_route, segments) => areaAt(segments.map(({ path }) => path)) === area],
  loadChildren: async () => {
    const { routes, provideArea } = await load();
    return [{ path: '', providers: [provideArea()], children: routes.map(withGuard) }];
  },
}));
