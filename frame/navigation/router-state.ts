import { Injectable } from '@angular/core';
import { PRIMARY_OUTLET, type ActivatedRouteSnapshot, type Params, type RouterStateSnapshot } from '@angular/router';
import type { RouterStateSerializer } from '@ngrx/router-store';

export const SPLIT_VIEW_OUTLET = 'split-view';

/** An open page: its id from the route's `data: { pageId }`, and the route's parameters. */
export interface RoutedPage {
  component: string;
  params: Params;
}

export interface AppRouterState {
  url: string;
  params: Params;
  queryParams: Params;
  /** The open pages, starting with those in the main outlet. */
  componentTree: RoutedPage[];
  primaryRoute: RoutedPage | null;
  splitViewRoute: RoutedPage | null;
  /** Whether the last route had `data: { overlay: true }`, which is shown over another page. */
  navigatingFromOverlay: boolean;
  navigatingToOverlay: boolean;
}

function activatedRoutes(route: ActivatedRouteSnapshot): ActivatedRouteSnapshot[] {
  const children = [...route.children].sort(
    (a, b) => Number(b.outlet === PRIMARY_OUTLET) - Number(a.outlet === PRIMARY_OUTLET),
  );
  return [route, ...children.flatMap(activatedRoutes)];
}

/** The pages of routes. Uses only a route's own page id, because routes without a path inherit their parent's data. */
const pagesOf = (routes: ActivatedRouteSnapshot[]): RoutedPage[] =>
  routes
    .filter(route => route.routeConfig?.data?.['pageId'])
    .map(route => ({ component: route.routeConfig?.data?.['pageId'], params: route.params }));

@Injectable()
export class AppRouterStateSerializer implements RouterStateSerializer<AppRouterState> {
  private previous = { url: '', overlay: false };
  private current = { url: '', overlay: false };

  serialize({ url, root }: RouterStateSnapshot): AppRouterState {
    const routes = activatedRoutes(root);
    const main = routes.filter(route => !route.pathFromRoot.some(({ outlet }) => outlet === SPLIT_VIEW_OUTLET));
    const leaf = main[main.length - 1];
    const inSplitView = routes.filter(route => !main.includes(route));
    // Called several times during a navigation.
    if (url !== this.current.url) {
      this.previous = this.current;
      this.current = { url, overlay: leaf.data['overlay'] === true };
    }
    return {
      url,
      params: leaf.params,
      queryParams: root.queryParams,
      componentTree: pagesOf(routes),
      primaryRoute: pagesOf(main).at(-1) ?? null,
      splitViewRoute: pagesOf(inSplitView).at(-1) ?? null,
      navigatingFromOverlay: this.previous.overlay,
      navigatingToOverlay: this.current.overlay,
    };
  }
}
