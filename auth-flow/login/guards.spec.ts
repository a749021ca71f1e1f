/*
 * Checks where the post-logon guard leads, and that the login page's code is loaded only when the
 * login page really opens.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import {
  Router,
  provideRouter,
  type ActivatedRouteSnapshot,
  type GuardResult,
  type RouterStateSnapshot,
} from '@angular/router';
import { isLoggedIn$, onAppIsReady$, runningInLumeno } from '@frame/contracts';
import { Subject, firstValueFrom, of, type Observable } from 'rxjs';
import { loginGuard, postLogonGuard } from './guards';

test.each([
  { place: 'a browser', inShell: false, isLoggedIn: true, result: 'true' },
  { place: 'a browser', inShell: false, isLoggedIn: false, result: '/login' },
  // The user may just have signed on to the workforce product.
  { place: 'the shell', inShell: true, isLoggedIn: false, result: 'true' },
])('the page after the sign-on in $place, signed in $isLoggedIn: $result', async ({ inShell, isLoggedIn, result }) => {
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      { provide: runningInLumeno, useValue: inShell },
      { provide: isLoggedIn$, useValue: of(isLoggedIn) },
      { provide: onAppIsReady$, useValue: of(true) },
    ],
  });
  // Empty stubs will do, as neither postLogonGuard nor homeGuard reads its arguments.
  const guard = () => postLogonGuard({} as ActivatedRouteSnapshot, {} as RouterStateSnapshot);
  const outcome = TestBed.runInInjectionContext(guard) as Observable<GuardResult>;
  // As text, a plain true and a UrlTree compare alike: the tree for the login page becomes
  // "/login".
  expect(String(await firstValueFrom(outcome))).toBe(result);
});

test('the login page isn’t loaded for a user who is led past it when the app is ready', async () => {
  @Component({ template: '' })
  class Page {}
  const loadLogin = vi.fn(async () => Page);
  const isReady = new Subject<boolean>();
  TestBed.configureTestingModule({
    providers: [
      provideRouter([
        { path: 'login', canActivate: [loginGuard], loadComponent: loadLogin },
        { path: 'home', component: Page },
      ]),
      { provide: onAppIsReady$, useValue: isReady },
    ],
  });
  const router = TestBed.inject(Router);
  // Resolves once the guard waits for the app. The navigation's promise is wrapped in an object,
  // because a bare one would be awaited too, and it cannot settle before isReady emits.
  const openLogin = () => {
    const opened = router.navigateByUrl('/login');
    return vi.waitFor(() => expect(isReady.observed).toBe(true)).then(() => ({ opened }));
  };
  const { opened } = await openLogin();
  isReady.next(true);
  // Lets microtasks run but no timer, so the guard's delay(0) is still pending when the next
  // navigation replaces this one.
  await Promise.resolve();
  await router.navigateByUrl('/home');
  expect(await opened).toBe(false);
  expect(loadLogin).not.toHaveBeenCalled();

  // The guard took one value and unsubscribed, so isReady is observed again only when this
  // navigation waits. Nothing interrupts it now, and the page loads.
  const second = await openLogin();
  isReady.next(true);
  expect(await second.opened).toBe(true);
  expect(loadLogin).toHaveBeenCalledOnce();
});
