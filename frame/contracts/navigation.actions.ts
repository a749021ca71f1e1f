import type { Params, QueryParamsHandling } from '@angular/router';
import { createAction } from '@ngrx/store';
import { withPayload } from './action-payload';

export interface NavigationOptions {
  /** Values for the route's ":name" segments. They are encoded later. */
  params?: Record<string, unknown>;
  /** Further segments, for a page with pages of its own below its route. */
  below?: readonly string[];
  queryParams?: Params | null;
  /** If missing, the given query parameters replace the current ones. */
  queryParamsHandling?: QueryParamsHandling | null;
  replaceUrl?: boolean;
  /** Open beside the current page where the device supports it. */
  inSplit?: boolean;
}

/** The page that the user wanted before they had to sign in. */
export interface RedirectState extends Pick<NavigationOptions, 'params' | 'below' | 'queryParams'> {
  component: string;
}

interface PageNavigation {
  /** Id of a page of the registry. */
  page: string;
  options?: NavigationOptions;
}

export const NavBack = createAction(
  '[Navigation] Back',
  withPayload<{ canGoBack: boolean; defaultHref: string | null }>(),
);
export const NavHistoryBack = createAction('[Navigation] History Back');
export const NavExplicitBack = createAction(
  '[Navigation] Explicitly Back',
  withPayload<{ defaultHref: string | null | undefined }>(),
);
export const NavSetRootPage = createAction('[Navigation] Set Root Page', withPayload<PageNavigation>());
export const NavPushPage = createAction('[Navigation] Push Page', withPayload<PageNavigation>());
export const NavPopPage = createAction('[Navigation] Pop Page');
export const NavPopToRoot = createAction('[Navigation] Pop To Root');
export const NavPopToLogin = createAction('[Navigation] Pop To Login');
export const NavPopToLoginRedirect = createAction(
  '[Navigation] Pop to Login with Register Redirect',
  withPayload<{ redirectState: RedirectState }>(),
);
export const NavDismissAllOverlays = createAction('[Navigation] Dismiss all overlays');
export const NavReplaceQueryParams = createAction(
  '[Navigation] Replace Query Params',
  withPayload<{ queryParams: Params; replaceUrl?: boolean }>(),
);
/** Changes the address without a navigation. */
export const NavReplaceQueryParamsOutsideRouting = createAction(
  '[Navigation] Replace Query Params Outside Angular Routing',
  withPayload<{ queryParams: Params; toDelete?: string[] }>(),
);
/** Opens the app's menu in a narrow window, where it is hidden. */
export const AppShellMenuOpened = createAction('[App Shell] Menu Opened');
export const NavigationReady = createAction('[App] Navigation Ready');
