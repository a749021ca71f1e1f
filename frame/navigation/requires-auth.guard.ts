import { inject } from '@angular/core';
import type { ActivatedRouteSnapshot, CanActivateFn } from '@angular/router';
import { isLoggedIn$, onAppIsReady$ } from '@frame/contracts/injection-tokens';
import { NavPopToLogin, NavPopToLoginRedirect } from '@frame/contracts/navigation.actions';
import { Store } from '@ngrx/store';
import { filter, map, switchMap, take } from 'rxjs';

/** Opens a page only for signed-in users. Others have to sign in first. */
export const RequiresAuthGuard: CanActivateFn = route => {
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

function wayBackTo({ data, params }: ActivatedRouteSnapshot) {
  const component = data['pageId'] as string | undefined;
  return component ? NavPopToLoginRedirect({ redirectState: { component, params } }) : NavPopToLogin();
}
