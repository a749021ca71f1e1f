import { Injectable, inject } from '@angular/core';
import {
  Router,
  type CanActivate,
  type CanActivateChild,
  type CanActivateFn,
  type GuardResult,
  type MaybeAsync,
} from '@angular/router';
import { isLoggedIn$, onAppIsReady$ } from '@frame/contracts';
import { combineLatest, map, take, type Observable } from 'rxjs';
import { AuthFlowRoute } from './auth-flow-route';

/** Holds a navigation until the app has started: a return from the identity server then waits instead of failing. */
@Injectable({ providedIn: 'root' })
export class AppReadyGuard implements CanActivate, CanActivateChild {
  private readonly onAppIsReady$ = inject(onAppIsReady$);

  canActivate(): Observable<boolean> {
    return this.onAppIsReady$.pipe(
      take(1),
      map(() => true),
    );
  }

  canActivateChild(): Observable<boolean> {
    return this.canActivate();
  }
}

/** Once the app has started, where a user belongs who is signed in, or who is not. */
const whenReady = (decide: (isLoggedIn: boolean, router: Router) => GuardResult): MaybeAsync<GuardResult> => {
  const router = inject(Router);
  return combineLatest([inject(isLoggedIn$), inject(onAppIsReady$)]).pipe(
    take(1),
    map(([isLoggedIn]) => decide(isLoggedIn, router)),
  );
};

/** Whoever is not signed in signs in first. */
export const homeGuard: CanActivateFn = () =>
  whenReady((isLoggedIn, router) => isLoggedIn || router.createUrlTree([AuthFlowRoute.Login]));

/** The way in for whoever opens the app without knowing whether somebody is signed in. */
export const contextGuard: CanActivateFn = () =>
  whenReady((isLoggedIn, router) => router.createUrlTree([isLoggedIn ? AuthFlowRoute.Home : AuthFlowRoute.Login]));
