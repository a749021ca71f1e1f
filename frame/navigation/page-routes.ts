import type { Route, Routes } from '@angular/router';
import { pageRegistry, type PageId } from './page-registry';
import { SPLIT_VIEW_OUTLET } from './router-state';

/** Sorts fixed segments before parameters, so that "forms/thanks" doesn't open the form "thanks". */
const order = (path: string) =>
  path
    .split('/')
    .map(segment => (segment.startsWith(':') ? '1' : '0'))
    .join('');

type PageScreen = Omit<Route, 'path' | 'outlet'>;

/**
 * Screens by page id, for the pages of a list: `PageScreens<typeof payPages>`. A screen that the list lacks doesn't
 * compile; its address would lead nowhere.
 */
export type PageScreens<Listed extends readonly PageId[]> = Partial<Record<Listed[number], PageScreen>>;

/**
 * The router's table for pages of the registry, by page id. Each page can be shown in the main outlet and beside it.
 * Routes stay flat, as the page stack keeps one page per route.
 */
export function pageRoutes<Listed extends readonly PageId[]>(screens: PageScreens<Listed>): Routes {
  const routes = (Object.entries(screens) as [string, PageScreen][]).map(([pageId, route]) => {
    const page = pageRegistry.find(({ id }) => id === pageId);
    if (!page?.route) throw new Error(`The page ${pageId} has no route in the registry.`);
    return { ...route, path: page.route, data: { ...route.data, pageId } };
  });
  routes.sort((a, b) => (order(a.path) < order(b.path) ? -1 : Number(order(a.path) > order(b.path))));
  return [...routes, ...routes.map(route => ({ ...route, outlet: SPLIT_VIEW_OUTLET }))];
}
