import { Location } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { NavigationEnd, NavigationStart, Router, type NavigationBehaviorOptions } from '@angular/router';
import { fillPath, type PathParams } from '@frame/http';

/** The feature's routes, relative to its hub. */
export const BS_HOME = '';
export const BS_STRUCTURES_LIST = 'structures';
export const BS_STRUCTURE_SETTINGS = 'structures/:id/settings';
export const BS_TREE_STRUCTURE = 'structures/:structureId/tree';
export const BS_ALL_POSITIONS = 'positions';
/** The positions of a job node. */
export const BS_POSITIONS = 'structures/:structureId/nodes/:parentStructureNodeId/:structureNodeId/positions';
export const BS_POSITIONS_ADD = 'structures/:structureId/nodes/:structureNodeId/add-position/:jobOrgUnitId';
export const BS_POSITIONS_EDIT = `${BS_POSITIONS}/:positionId/edit`;
export const BS_POSITIONS_EDIT_EFFECTIVE_DATE = `${BS_POSITIONS_EDIT}/:effectiveFromDate`;
export const BS_POSITIONS_HISTORY = `${BS_POSITIONS}/:positionId/history/:effectiveDate`;
export const BS_POSITIONS_MOVE = `${BS_POSITIONS}/:positionId/move`;

/** The `id` of the settings of a structure that does not exist yet. */
export const NEW_STRUCTURE_ID = 'new';

/** The URL of a route name, for `Router.navigateByUrl`. */
export const bsUrl = (route: string, params?: PathParams): string =>
  fillPath(route ? `/bss-hub/${route}` : '/bss-hub', params);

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
