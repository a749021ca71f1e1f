import { Injectable, inject } from '@angular/core';
import { Router, type ActivatedRouteSnapshot } from '@angular/router';
import { LoggerService } from '@frame/contracts';
import { NavigationDataService, type PageId } from '@frame/navigation';
import type { EventBusMessage } from '@shell/common/types';
import { PageAddresses } from './page-addresses';
import type { ShellNavigation } from './shell-history';

declare global {
  interface Window {
    /** The last page that the shell has requested. Set by `index.html`, also before the app's script has loaded. */
    requestedPage?: EventBusMessage<ShellNavigation>;
  }
}

/** Query parameters with which the shell opens a certain page of the app. */
const REDIRECTS = ['inPageRedirect', 'menuItemRedirect'];

/** Pages that the drawer's built-in entries open. */
const MENU_PAGES: Record<string, PageId> = { settings: 'SettingsPage', support: 'SupportPage' };

/** The query of a menu item's URL. */
export const queryOf = ({ url }: ShellNavigation['menu']) => new URLSearchParams(/\?([^#]*)/.exec(url ?? '')?.[1]);

/**
 * The shell puts the requested page into the query of the host page's URL, but the router reads only the part after
 * "#". If the user has tapped a tab since, the app starts with that page. Call this right before the app starts.
 */
export function moveRedirectIntoRoute(page: Window): void {
  const address = new URL(page.location.href);
  const { menu } = page.requestedPage?.data ?? {};
  const query = menu ? queryOf(menu) : new URLSearchParams(address.search);
  const wanted = new URLSearchParams();
  for (const name of REDIRECTS) {
    const value = query.get(name);
    if (value !== null) wanted.set(name, value);
    address.searchParams.delete(name);
  }
  if (!wanted.size) return;
  address.hash = `/?${wanted}`;
  page.history.replaceState(page.history.state, '', address);
}

/**
 * Opens the page that a route's query asks for. Add it to a parent route without a component, because guards don't run
 * on redirects.
 */
@Injectable({ providedIn: 'root' })
export class InPageRedirectGuard {
  private readonly router = inject(Router);
  private readonly logger = inject(LoggerService);
  private readonly navigation = inject(NavigationDataService);
  private readonly addresses = inject(PageAddresses);

  canActivate(route: ActivatedRouteSnapshot): boolean {
    const target = this.targetOf(route.queryParamMap, this.router.navigated ? 'forward' : 'start');
    if (target !== null) void this.router.navigateByUrl(target);
    return true;
  }

  /** For routes that open the page from any of their children. */
  canActivateChild(route: ActivatedRouteSnapshot): boolean {
    return this.canActivate(route);
  }

  /** The URL in the app that the query asks for, or null. */
  targetOf(query: { get(name: string): string | null }, direction: 'start' | 'forward' | 'back'): string | null {
    const path = query.get('inPageRedirect');
    if (path) {
      const redirectUrl = decode(path);
      this.logger.debug('inPageRedirectGuard parsing url', { context: { redirectUrl } });
      const route = `/${redirectUrl.replace(/^\/+/, '')}`;
      if (direction === 'back') return this.addresses.addressBefore(route);
      return direction === 'start' ? this.addresses.addressAtStart(route) : this.addresses.addressOf(route);
    }
    const menuItem = query.get('menuItemRedirect') ?? '';
    const route = Object.hasOwn(MENU_PAGES, menuItem) ? this.navigation.getRoute(MENU_PAGES[menuItem]) : null;
    return route && `/${route}`;
  }
}

/** The query has already been decoded once, so the path may contain a literal "%" that can't be decoded again. */
function decode(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
