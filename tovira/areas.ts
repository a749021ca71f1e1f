import type { EnvironmentProviders } from '@angular/core';
import type { Route, Routes } from '@angular/router';
import type { PageId } from '@frame/navigation/page-registry';
import { communicationPages } from './communication/communication.pages';
import { accountPages, homePages, searchPages, settingsPages } from './core/core.pages';
import * as home from './core/home/home.area';
import { AnyProductGuard } from './core/root/any-product.guard';
import { forUsersOfProduct } from './core/root/time-product.guard';
import { defineLaterElements } from './core/start/later-elements';
import { pages } from './pages';
import { payPages } from './pay/pay.pages';
import { peoplePages } from './people/people.pages';
import { performancePages } from './performance/performance.pages';
import { playgroundPages } from './playground/playground.pages';
import { schedulesPages } from './schedules/schedules.pages';
import { structurePages } from './structure/structure.pages';
import { timePages } from './time/time.pages';
import { timesheetsPages } from './timesheets/timesheets.pages';

/** What "<area>.area.ts" exports. */
interface Area {
  /** The area's screens: `pageRoutes<typeof payPages>({ PayHubPage: { loadComponent: ... } })`. */
  routes: Routes;
  /** The store features and effects that they need. Run once, when the first of the screens opens. */
  provideArea: () => EnvironmentProviders;
}

interface AreaEntry {
  /** The pages that have their screens there: their addresses load that area alone. */
  pages: readonly PageId[];
  load: () => Promise<Area>;
}

/** Screens of the core. Their texts are there from the start. */
const coreAreas: Record<string, AreaEntry> = {
  account: { pages: accountPages, load: () => import('./core/account/account.area') },
  // Comes with the app: as files of its own the usual first screen would weigh more.
  home: { pages: homePages, load: () => Promise.resolve(home) },
  search: { pages: searchPages, load: () => import('./core/search/search.area') },
  settings: { pages: settingsPages, load: () => import('./core/settings/settings.area') },
};

/** The areas of the app. `npm run dev -- <area>` builds with a copy of this file without the other areas. */
export const areas: Record<string, AreaEntry> = {
  ...coreAreas,
  communication: { pages: communicationPages, load: () => import('./communication/communication.area') },
  pay: { pages: payPages, load: () => import('./pay/pay.area') },
  people: { pages: peoplePages, load: () => import('./people/people.area') },
  performance: { pages: performancePages, load: () => import('./performance/performance.area') },
  playground: { pages: playgroundPages, load: () => import('./playground/playground.area') },
  schedules: { pages: schedulesPages, load: () => import('./schedules/schedules.area') },
  structure: { pages: structurePages, load: () => import('./structure/structure.area') },
  time: { pages: timePages, load: () => import('./time/time.area') },
  timesheets: { pages: timesheetsPages, load: () => import('./timesheets/timesheets.area') },
};

const routeOf = (id: PageId): string => {
  const found = pages.find(page => page.id === id);
  if (!found) throw new Error(`The page ${id} is not registered.`);
  return found.route;
};

/** Area by route. Two pages may share one route, and then one screen. */
const areaByRoute = new Map(
  Object.entries(areas).flatMap(([area, { pages }]) =>
    pages.map(id => [routeOf(id), area] as const).filter(([route]) => route),
  ),
);

const isParameter = (segment: string) => segment.startsWith(':');
const countParameters = (route: readonly string[]) => route.filter(isParameter).length;

/** The area that shows an address, given as its path segments; also for addresses below a page's own. */
export function areaAt(path: readonly string[]): string | undefined {
  const matches = pages
    .map(({ route }) => route.split('/'))
    .filter(route => route.length <= path.length)
    .filter(route => route.every((segment, index) => isParameter(segment) || segment === path[index]));
  // The longest wins, then the one with fewer parameters: "forms/thanks" is not the form "thanks".
  matches.sort((a, b) => b.length - a.length || countParameters(a) - countParameters(b));
  return matches.length ? areaByRoute.get(matches[0].join('/')) : undefined;
}

/** Pages are for signed-in users, except those whose route says `data: { isPublic: true }`. */
const withGuards = (route: Route): Route[] => {
  if (route.data?.['isPublic']) return [route];
  const page = pages.find(({ id }) => id === route.data?.['pageId']);
  return (page ? forUsersOfProduct(route, page) : [route]).map(each => ({
    ...each,
    canActivate: [AnyProductGuard, ...(each.canActivate ?? [])],
  }));
};

/** Loads an area's files, and runs nothing of it. */
export const loadArea = async (area: string): Promise<Area> => {
  const [files] = await Promise.all([areas[area].load(), area === 'home' || defineLaterElements()]);
  return files;
};

export const areaRoutes: Routes = Object.keys(areas).map(area => ({
  path: '',
  canMatch: [(_route, segments) => areaAt(segments.map(({ path }) => path)) === area],
  loadChildren: async () => {
    const { routes, provideArea } = await loadArea(area);
    return [{ path: '', providers: [provideArea()], children: routes.flatMap(withGuards) }];
  },
}));
