/*
 * Turns the router store's "navigated" actions into arrivals at chosen pages. Navigations from or
 * to an overlay are skipped, the rest are matched against the component tree, and a match is held
 * back until the app is ready to navigate. Without a second argument, readiness comes from the
 * app-wide subject.
 */
import type { Params } from '@angular/router';
import { ofType } from '@ngrx/effects';
import { ROUTER_NAVIGATED, type RouterNavigatedAction } from '@ngrx/router-store';
import type { Action } from '@ngrx/store';
import { filter, isObservable, map, switchMap, take, type Observable, type OperatorFunction } from 'rxjs';
import { appNavIsReady } from './nav-is-ready';
import type { PageId } from './page-registry';
import type { AppRouterState, RoutedPage } from './router-state';

export interface PageArrival {
  pageId: string;
  params: Params;
  queryParams: Params;
  url: string;
  components: RoutedPage[];
  primaryRoute: RoutedPage | null;
  splitViewRoute: RoutedPage | null;
  navigationId: number;
}

/**
 * Returns an array with one arrival or none, so that the operator can filter out the misses. The
 * order of `pageIds` decides, not that of the tree: for ['A', 'B'] with both in the tree, the
 * arrival is at A.
 */
function arrivalAt(pageIds: readonly string[], { payload }: RouterNavigatedAction<AppRouterState>): PageArrival[] {
  const { componentTree, queryParams, url, primaryRoute, splitViewRoute } = payload.routerState;
  for (const pageId of pageIds) {
    const page = componentTree.find(({ component }) => component === pageId);
    if (!page) continue;
    return [
      {
        pageId,
        params: page.params,
        queryParams,
        url,
        components: componentTree,
        primaryRoute,
        splitViewRoute,
        navigationId: payload.event.id,
      },
    ];
  }
  return [];
}

/** An operator for the store's actions. Emits each time one of the pages has been opened. */
export function navigatedToPage(
  pages: PageId | readonly PageId[],
  inNavIsReady$: Observable<boolean> = appNavIsReady,
): OperatorFunction<Action, PageArrival> {
  const pageIds = typeof pages === 'string' ? [pages] : pages;
  return actions =>
    actions.pipe(
      ofType<RouterNavigatedAction<AppRouterState>>(ROUTER_NAVIGATED),
      filter(({ payload: { routerState } }) => !routerState.navigatingFromOverlay && !routerState.navigatingToOverlay),
      map(action => arrivalAt(pageIds, action)),
      filter(arrivals => arrivals.length > 0),
      switchMap(([arrival]) => {
        // Checked at the first matching arrival, not when the operator is created. The error then
        // goes to the subscriber of the stream.
        if (!isObservable(inNavIsReady$)) {
          const given = `${String(inNavIsReady$)}: ${typeof inNavIsReady$}`;
          throw new Error(`navigatedToPage operator: unexpected value for inNavIsReady$: ${given}`);
        }
        // Taking one value means that a later change of readiness doesn't emit the same arrival
        // again. While this waits, a newer arrival replaces it through `switchMap`.
        return inNavIsReady$.pipe(
          filter(isReady => isReady),
          take(1),
          map(() => arrival),
        );
      }),
    );
}
