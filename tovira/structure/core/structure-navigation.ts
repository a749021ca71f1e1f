import { Location } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { Router, type NavigationBehaviorOptions } from '@angular/router';
import type { PathParams } from '@frame/http';
import { bsUrl } from './route-names';

@Injectable({ providedIn: 'root' })
export class StructureNavigation {
  private readonly router = inject(Router);
  private readonly location = inject(Location);

  go(route: string, params?: PathParams, options?: NavigationBehaviorOptions): void {
    void this.router.navigateByUrl(bsUrl(route, params), options);
  }

  /** Goes to the previous page, or to this route if the app was opened on the current page. */
  back(route: string, params?: PathParams): void {
    const { navigationId = 1 } = (this.location.getState() ?? {}) as { navigationId?: number };
    if (navigationId > 1) this.location.back();
    else this.go(route, params, { replaceUrl: true });
  }
}
