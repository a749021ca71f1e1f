/*
 * Holds a navigation until the app is ready, then reads the sign-in state once. A signed-out
 * user's navigation is cancelled, and the store gets an action that describes the page to come
 * back to.
 */
import { inject } from '@angular/core';
import type { ActivatedRouteSnapshot, CanActivateFn } from '@angular/router';
import { isLoggedIn$, onAppIsReady$ } from '@frame/contracts/injection-tokens';
import { NavPopToLogin, NavPopToLoginRedirect } from '@frame/contracts/navigation.actions';
import { Store } from '@ngrx/store';
import { filter, map, switchMap, take } from 'rxjs';

/** Opens a page only for signed-in users. Others have to sign in first. */
export const RequiresAuthGuard: CanActivateFn = route => {
  // Injected up front, as the callbacks below run later, outside the injection context.
  const store = inject(Store);
  const loggedIn$ = inject(isLoggedIn$);
  return inject(onAppIsReady$).pipe(
    filter(Boolean),
    take(1),
    switchMap(() => loggedIn$.pipe(take(1))),
    map(isLoggedIn => {
      if (!isLoggedIn) store.dispatch(wayBackTo(route));
      return isLoggedIn;
    }),
  );
};

function wayBackTo(route: ActivatedRouteSnapshot) {
  const { data, params, queryParams } = route;
  const component = data['pageId'] as string | undefined;
  // Without a page id there is nothing to return to, so the login opens without a redirect.
  if (!component) return NavPopToLogin();
  return NavPopToLoginRedirect({ redirectState: { component, params, below: segmentsBelow(route), queryParams } });
}

/**
 * Follows the first child down to the last route: "details" above "tax" gives ['details', 'tax'],
 * and a route without children gives an empty list.
 */
function segmentsBelow({ firstChild }: ActivatedRouteSnapshot): string[] {
  return firstChild ? [...firstChild.url.map(({ path }) => path), ...segmentsBelow(firstChild)] : [];
}
