import { Injectable, InjectionToken } from '@angular/core';
import type { ActivatedRoute } from '@angular/router';
import { BehaviorSubject, filter, map, of, shareReplay, type Observable } from 'rxjs';

interface ActivatedPage {
  component: unknown;
  activatedRoute: ActivatedRoute;
}

/** The parts of a router outlet that tell a page its route. */
interface PageOutlet {
  isActivated: boolean;
  activatedRoute: ActivatedRoute;
  activateEvents: Observable<unknown>;
}

/** The outlet of a page that is shown next to another one. Inject it as optional: there is none elsewhere. */
export const splitViewOutlet = new InjectionToken<PageOutlet>('splitViewOutlet');

/** Tells a page its own route, and again each time the page is shown. */
@Injectable({ providedIn: 'root' })
export class IonActivatedRouteService {
  private readonly currentActivated$ = new BehaviorSubject<ActivatedPage | null>(null);

  update(component: unknown, activatedRoute: ActivatedRoute): void {
    this.currentActivated$.next({ component, activatedRoute });
  }

  getCurrentState(): Observable<ActivatedPage> {
    return this.currentActivated$.pipe(filter(page => page !== null));
  }

  /**
   * The route of a component that Ionic keeps alive. Without an outlet, emits each time the component is activated.
   * @public
   */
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
