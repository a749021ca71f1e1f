import { runInInjectionContext, type EnvironmentInjector } from '@angular/core';
import { Router, type CanActivateFn } from '@angular/router';
import { PagesService } from '@frame/navigation/pages.service';
import {
  EMPTY,
  catchError,
  concatMap,
  debounceTime,
  filter,
  firstValueFrom,
  startWith,
  switchMap,
  take,
  takeUntil,
  type Observable,
} from 'rxjs';
import { areaAt, loadArea } from './areas';
import { QuickLinksService } from './core/home/quick-links.service';

/** How long the user must have stayed on a page, in milliseconds: its own requests come first. */
const IDLE_TIME = 1500;

/** Safari doesn't have it, so TypeScript doesn't know it. */
type Connection = { connection?: { saveData: boolean } };

/**
 * While the user stays on a page, loads the files of those to which the tabs and the home page's tiles lead, one after
 * another. If that fails, they are loaded when the page is opened.
 */
export function preloadPages(injector: EnvironmentInjector): void {
  if ((navigator as Connection).connection?.saveData) return;
  const { events } = injector.get(Router);
  const pages = injector.get(PagesService);
  const tiles$ = injector.get(QuickLinksService).shown$;
  const load = (id: string) =>
    pages.isPageEnabled(id).pipe(
      take(1),
      filter(Boolean),
      switchMap(() => preloadPage(id, pages.getRoute(id) ?? '', injector)),
      catchError(() => EMPTY),
    );
  events
    .pipe(
      startWith(null),
      debounceTime(IDLE_TIME),
      switchMap(() =>
        tiles$.pipe(
          take(1),
          switchMap(tiles => [...pages.getTabPages(), ...tiles]),
          concatMap(({ id }) => load(id)),
          takeUntil(events),
        ),
      ),
    )
    .subscribe();
}

/** Loads a page's files without starting its area, whose effects may send requests. */
export async function preloadPage(id: string, address: string, injector: EnvironmentInjector): Promise<void> {
  const area = areaAt(address.split('/'));
  if (!area) return;
  const route = (await loadArea(area)).routes.find(({ data }) => data?.['pageId'] === id);
  const { snapshot } = injector.get(Router).routerState;
  // The guards of an area's pages do no more than load code, such as the view of the user's time product.
  const guards = route?.canActivate as ((...args: Parameters<CanActivateFn>) => Observable<unknown>)[] | undefined;
  for (const guard of guards ?? []) {
    await firstValueFrom(runInInjectionContext(injector, () => guard(snapshot.root, snapshot)));
  }
  if (!guards) await route?.loadComponent?.();
}
