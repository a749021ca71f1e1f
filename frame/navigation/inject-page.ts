import { Location } from '@angular/common';
import { DestroyRef, Injectable, computed, inject } from '@angular/core';
import { ActivatedRoute, NavigationEnd, NavigationStart, RouteReuseStrategy, Router } from '@angular/router';
import type { ActivatedRouteSnapshot } from '@angular/router';
import { SPLIT_VIEW_OUTLET } from './router-state';

const pathOf = (url: string) => url.split(/[?#]/)[0];

/** The URL before that of the open page in the browser's history. */
@Injectable({ providedIn: 'root' })
export class PageHistory {
  private readonly router = inject(Router);
  /** For each history entry, the URL before it. The keys are the router's navigation ids. */
  private readonly urlsBefore = new Map<number, string | undefined>();

  constructor() {
    let restoredId: number | undefined;
    this.router.events.subscribe(event => {
      if (event instanceof NavigationStart) restoredId = event.restoredState?.navigationId;
      if (!(event instanceof NavigationEnd)) return;
      const { extras, previousNavigation } = this.router.lastSuccessfulNavigation()!;
      const sameEntry = restoredId ?? (extras.replaceUrl ? previousNavigation?.id : undefined);
      const before = sameEntry ? this.urlsBefore.get(sameEntry) : previousNavigation?.finalUrl?.toString();
      this.urlsBefore.set(event.id, before);
    });
  }

  /** The URL that Back leads to. Undefined if the app was started on the open page, or another one is about to open. */
  previousUrl(): string | undefined {
    // During another navigation, the top entry of the history isn't the open page's.
    if (this.router.currentNavigation()) return undefined;
    return this.urlsBefore.get(this.router.lastSuccessfulNavigation()?.id ?? 0);
  }

  /** Whether Back leads to this URL, as the only page or beside another one. If it has no query, that page may have any. */
  leadsBackTo(url: string): boolean {
    const before = this.previousUrl();
    if (!before) return false;
    const beside = this.router.parseUrl(before).root.children[SPLIT_VIEW_OUTLET];
    return [before, pathOf(before), `/${beside}`].includes(this.router.parseUrl(url).toString());
  }
}

/** The page of a component, for what may happen only while the user sees that page. */
export interface OwnPage {
  /**
   * False as soon as the user has left the page or is leaving it, even if Ionic keeps it alive below the next one.
   * Reactive in templates, `computed` and `effect`.
   */
  isShown(): boolean;
  /**
   * Leaves the finished page for this URL, such as that of the list, if the page is still shown. Back then leads neither
   * to the finished page nor to the same URL again.
   */
  leave(url: string): void;
}

/**
 * For answers that may come late. After a write, only the page that has sent it is left, and only while it is shown:
 *
 * ```ts
 * private readonly page = injectPage();
 * // ...
 * if (await this.submission.send(...)) this.page.leave('/licenses/myself');
 * ```
 */
export function injectPage(): OwnPage {
  const lifetime = inject(DestroyRef);
  const router = inject(Router);
  const location = inject(Location);
  const history = inject(PageHistory);
  const isOpen = injectIsOpen();
  const isShown = () => !lifetime.destroyed && isOpen();
  return {
    isShown,
    leave: url => {
      if (!isShown()) return;
      if (history.leadsBackTo(url)) location.back();
      else void router.navigateByUrl(url, { replaceUrl: true });
    },
  };
}

/** Whether the component's page is the open one, and no other is about to open. */
export function injectIsOpen(): () => boolean {
  const router = inject(Router);
  const route = inject(ActivatedRoute);
  const reuse = inject(RouteReuseStrategy);
  const isOpenIn = (open: ActivatedRouteSnapshot): boolean =>
    reuse.shouldReuseRoute(open, route.snapshot) || open.children.some(isOpenIn);
  return computed(() => {
    router.lastSuccessfulNavigation();
    const next = router.currentNavigation()?.extractedUrl.toString();
    // A new query doesn't open another page.
    return (next === undefined || pathOf(next) === pathOf(router.url)) && isOpenIn(router.routerState.snapshot.root);
  });
}

/**
 * For services that open something on a tap, but only once its code or data has loaded. Call the function during the
 * tap. It returns another one, which tells whether the user is still on the same page:
 *
 * ```ts
 * private readonly rememberPage = injectRememberPage();
 * // ...
 * const isPageShown = this.rememberPage();
 * const component = await load();
 * if (!isPageShown()) return;
 * ```
 */
export function injectRememberPage(): () => () => boolean {
  const router = inject(Router);
  /** During a navigation, that of the page which is about to open. */
  const currentPath = () => pathOf(router.currentNavigation()?.extractedUrl.toString() ?? router.url);
  return () => {
    const path = currentPath();
    return () => currentPath() === path;
  };
}
