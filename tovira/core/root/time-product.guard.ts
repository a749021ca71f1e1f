import { inject } from '@angular/core';
import type { CanMatchFn, Route } from '@angular/router';
import { isLoggedIn$, onAppIsReady$ } from '@frame/contracts';
import type { PageRegistryEntry } from '@frame/contracts/page-registry-entry';
import { FeatureFlagsDataService } from '@frame/feature-flags/feature-flags-data.service';
import { FeatureFlagsService } from '@frame/feature-flags/feature-flags.service';
import { filter, map, of, switchMap, take } from 'rxjs';

/** The only flag of a time product whose name doesn't begin with the product. */
const VAQ_TEAM_CALENDAR = 'EMPLOYEE_TEAM_CALENDAR';

const productOf = (flag: string) => (flag === VAQ_TEAM_CALENDAR ? 'VAQ_' : /^(PTA|PTM|VAQ)_/.exec(flag)?.[0]);

/**
 * The route of a page, followed by one that says that the user has no permission. That one is used for the pages of the
 * time products if the user has none of these products. One flag alone doesn't decide: which one a page needs depends on
 * how it was opened, and the server checks it.
 */
export function forUsersOfProduct(route: Route, { featureFlags }: Pick<PageRegistryEntry, 'featureFlags'>): Route[] {
  const products = [featureFlags?.required ?? [], featureFlags?.hasAny ?? []].flat().map(productOf);
  if (!products.length || products.includes(undefined)) return [route];
  const { path, outlet, data } = route;
  const loadComponent = () => import('./no-permission.component').then(file => file.NoPermissionComponent);
  return [
    { ...route, canMatch: [hasOneOf(products)] },
    { path, outlet, data, loadComponent },
  ];
}

const hasOneOf =
  (products: readonly (string | undefined)[]): CanMatchFn =>
  () => {
    const loggedIn$ = inject(isLoggedIn$);
    const flags = inject(FeatureFlagsDataService);
    const whenLoaded$ = inject(FeatureFlagsService).whenLoaded();
    const hasProduct$ = whenLoaded$.pipe(
      switchMap(() => flags.getFeatureFlagValues$()),
      // Null if they couldn't be loaded.
      map(values => !values || Object.entries(values).some(([id, isOn]) => isOn && products.includes(productOf(id)))),
    );
    return inject(onAppIsReady$).pipe(
      filter(Boolean),
      switchMap(() => loggedIn$),
      take(1),
      // The route's `canActivate` asks all others to sign in.
      switchMap(isLoggedIn => (isLoggedIn ? hasProduct$ : of(true))),
      take(1),
    );
  };
