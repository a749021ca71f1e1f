import { Injectable, InjectionToken } from '@angular/core';
import type { ActivatedRoute } from '@angular/router';
import { BehaviorSubject, filter, map, of, shareReplay, type Observable } from 'rxjs';

export interface ActivatedPage {
  component: unknown;
  activatedRoute: ActivatedRoute;
}

/** What a page's own outlet tells of its route. */
export interface PageOutlet {
  isActivated: boolean;
  activatedRoute: ActivatedRoute;
  activateEvents: Observable<unknown>;
}

/** The outlet of a page that is shown beside another one. Inject it as optional: elsewhere there is none. */
export const splitViewOutlet = new InjectionToken<PageOutlet>('splitViewOutlet');

/** Tells a page its own route, also when the page is shown again later. */
@Injectable({ providedIn: 'root' })
export class IonActivatedRouteService {
  private readonly currentActivated$ = new BehaviorSubject<ActivatedPage | null>(null);

  update(component: unknown, activatedRoute: ActivatedRoute): void {
    this.currentActivated$.next({ component, activatedRoute });
  }

  getCurrentState(): Observable<ActivatedPage> {
    return this.currentActivated$.pipe(filter(page => page !== null));
  }

  /** Without an outlet the route comes when this very component is activated, and each time it is so anew. */
  getActivatedRoute(component: unknown, outlet?: PageOutlet | null): Observable<ActivatedRoute> {
    if (outlet?.isActivated) return of(outlet.activatedRoute);
    if (outlet) return outlet.activateEvents.pipe(map(() => outlet.activatedRoute));
    return this.getCurrentState().pipe(
      filter(page => page.component === component),
      map(({ activatedRoute }) => activatedRoute),
      shareReplay({ bufferSize: 1, refCount: true }),
    );
  }
}
