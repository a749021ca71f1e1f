import { EnvironmentInjector, inject, runInInjectionContext } from '@angular/core';
import type { CanActivateFn } from '@angular/router';
import { appSenderName, isLoggedIn$, onAppIsReady$, pageWindow, runningInLumeno } from '@frame/contracts';
import { RequiresAuthGuard } from '@frame/navigation';
import { LumenoCommon } from '@shell/common';
import { catchError, defaultIfEmpty, filter, of, switchMap, take, type Observable } from 'rxjs';
import { TenantProductsService } from '../settings/tenant-products.service';

/** Route data for pages that users of the other products may open, too. */
export const FOR_ALL_PRODUCTS = { isForAllProducts: true };

/**
 * Opens a page only for signed-in users. If the company doesn't have the main product, its users can't sign in to this
 * app, but the shell has authenticated them already: they get the pages that are for all products, and Back returns
 * them to their own product.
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
