import { Injectable, inject } from '@angular/core';
import {
  Router,
  type CanActivate,
  type CanActivateChild,
  type CanActivateFn,
  type GuardResult,
  type MaybeAsync,
} from '@angular/router';
import { isLoggedIn$, onAppIsReady$, runningInLumeno } from '@frame/contracts';
import { combineLatest, delay, map, take, type Observable } from 'rxjs';
import { AuthFlowRoute } from './auth-flow-route';

/** Delays navigation until the app has started, so that a return from the identity server doesn't fail. */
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

/**
 * Waits until the app has started. At that moment, users who are still signed in are led past the login page, so wait a
 * little longer: then its code isn't loaded for them.
 */
export const loginGuard: CanActivateFn = () => inject(AppReadyGuard).canActivate().pipe(delay(0));

/** Waits until the app has started, then decides by whether a user is signed in. */
const whenReady = (decide: (isLoggedIn: boolean, router: Router) => GuardResult): MaybeAsync<GuardResult> => {
  const router = inject(Router);
  return combineLatest([inject(isLoggedIn$), inject(onAppIsReady$)]).pipe(
    take(1),
    map(([isLoggedIn]) => decide(isLoggedIn, router)),
  );
};

/** Opens the login page if no user is signed in. */
export const homeGuard: CanActivateFn = () =>
  whenReady((isLoggedIn, router) => isLoggedIn || router.createUrlTree([AuthFlowRoute.Login]));

/**
 * Inside the shell, the page after the sign-on also signs the user in, such as to the workforce product. In a browser, it
 * only says that they are signed in.
 */
export const postLogonGuard: CanActivateFn = (route, state) =>
  inject(runningInLumeno) ? inject(AppReadyGuard).canActivate() : homeGuard(route, state);

/** For links into the app: opens the home page or the login page. */
export const contextGuard: CanActivateFn = () =>
  whenReady((isLoggedIn, router) => router.createUrlTree([isLoggedIn ? AuthFlowRoute.Home : AuthFlowRoute.Login]));
