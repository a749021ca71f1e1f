import { Location } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { NavigationEnd, NavigationStart, Router, type NavigationBehaviorOptions } from '@angular/router';
import type { PathParams } from '@frame/http';
import { bsUrl } from './route-names';

@Injectable({ providedIn: 'root' })
export class StructureNavigation {
  private readonly router = inject(Router);
  private readonly location = inject(Location);
  /** For each entry of the browser's history, the URL before it. The keys are the router's navigation ids. */
  private readonly addressesBefore = new Map<number, string | undefined>();

  constructor() {
    let restoredId: number | undefined;
    this.router.events.subscribe(event => {
      if (event instanceof NavigationStart) restoredId = event.restoredState?.navigationId;
      if (!(event instanceof NavigationEnd)) return;
      const { extras, previousNavigation } = this.router.lastSuccessfulNavigation()!;
      const sameEntry = restoredId ?? (extras.replaceUrl ? previousNavigation?.id : undefined);
      const before = sameEntry ? this.addressesBefore.get(sameEntry) : previousNavigation?.finalUrl?.toString();
      this.addressesBefore.set(event.id, before);
    });
  }

  go(route: string, params?: PathParams, options?: NavigationBehaviorOptions): void {
    void this.router.navigateByUrl(bsUrl(route, params), options);
  }

  /** Goes to the previous page, or to this route if the app was opened on the current page. */
  back(route: string, params?: PathParams): void {
    const { navigationId = 1 } = (this.location.getState() ?? {}) as { navigationId?: number };
    if (navigationId > 1) this.location.back();
    else this.go(route, params, { replaceUrl: true });
  }

  /**
   * Leaves a finished page for this route, so that Back leads neither to the finished page nor to the same route again.
   */
  finishAt(route: string, params?: PathParams): void {
    const id = this.router.lastSuccessfulNavigation()?.id ?? 0;
    const isBefore = this.addressesBefore.get(id) === bsUrl(route, params);
    // During another navigation, the top entry of the history isn't the current page's.
    if (isBefore && !this.router.currentNavigation()) this.location.back();
    else this.go(route, params, { replaceUrl: true });
  }
}
