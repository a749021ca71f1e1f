import { EnvironmentInjector, inject, runInInjectionContext } from '@angular/core';
import type { CanActivateFn } from '@angular/router';
import { appSenderName, isLoggedIn$, onAppIsReady$, pageWindow, runningInLumeno } from '@frame/contracts';
import { RequiresAuthGuard } from '@frame/navigation';
import { LumenoCommon } from '@shell/common';
import { catchError, defaultIfEmpty, filter, of, switchMap, take, type Observable } from 'rxjs';
import { TenantProductsService } from '../settings/tenant-products.service';

/** Data of the routes that users of the other products open, too. */
export const FOR_ALL_PRODUCTS = { isForAllProducts: true };

/**
 * Opens a page only for signed-in users. Where the company does not have the main product, nobody can sign in to it, and
 * the shell has seen to who is there: he gets the pages for all products, and the way back leads him to his own one.
 */
export const AnyProductGuard: CanActivateFn = (route, state) => {
  const injector = inject(EnvironmentInjector);
  const requireAuth = () =>
    runInInjectionContext(injector, () => RequiresAuthGuard(route, state)) as Observable<boolean>;
  if (!inject(runningInLumeno)) return requireAuth();

  const loggedIn$ = inject(isLoggedIn$);
  const products = inject(TenantProductsService);
  const [page, sender] = [inject(pageWindow), inject(appSenderName)];
  return inject(onAppIsReady$).pipe(
    filter(Boolean),
    take(1),
    switchMap(() => loggedIn$.pipe(take(1))),
    switchMap(isLoggedIn => (isLoggedIn ? of(null) : products.get().pipe(catchError(() => of(null))))),
    defaultIfEmpty(null),
    switchMap(company => {
      if (company?.hasTov !== false) return requireAuth();
      const isOpen = route.data['isForAllProducts'] === true;
      if (!isOpen) void LumenoCommon.NAV.back(page, sender);
      return of(isOpen);
    }),
  );
};
