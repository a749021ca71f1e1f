/*
 * Answers the router from the auth state in the store: a signed-in user passes, anybody else is
 * refused and sent to the login page.
 */
import { Injectable, inject } from '@angular/core';
import type { ActivatedRouteSnapshot, CanActivate, CanActivateChild } from '@angular/router';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { filter, map, take, type Observable } from 'rxjs';
import { authFeature } from './auth.reducer';

/** Opens a page only for a signed-in user. Everybody else signs in first, and then comes to the page he wanted. */
@Injectable({ providedIn: 'root' })
export class RequiresAuthGuard implements CanActivate, CanActivateChild {
  private readonly store = inject(Store);
  private readonly navigation = inject(NavigationDataService);

  canActivate(route: ActivatedRouteSnapshot): Observable<boolean> {
    // Before the state is restored, isLoggedIn does not count yet. One answer is taken, so a later
    // sign-out does not navigate from here.
    return this.store.select(authFeature.selectAuthState).pipe(
      filter(({ isRestored }) => isRestored),
      take(1),
      map(({ isLoggedIn }) => {
        if (isLoggedIn) return true;
        const component: unknown = route.data['pageId'];
        if (typeof component === 'string') {
          // Only a route with a string as pageId can be named as the page to return to.
          this.navigation.popToLoginRedirect({ component, params: route.params });
        } else {
          this.navigation.popToLogin();
        }
        return false;
      }),
    );
  }

  /**
   * The router passes the child's snapshot, so pageId and params are the child's.
   */
  canActivateChild(route: ActivatedRouteSnapshot): Observable<boolean> {
    return this.canActivate(route);
  }
}
