/*
 * Runs the guard in a real router whose start signal is held back, to show that the navigation
 * waits and then either reaches the page or stays at "/" with a redirect dispatched.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { isLoggedIn$, onAppIsReady$ } from '@frame/contracts/injection-tokens';
import { NavPopToLoginRedirect } from '@frame/contracts/navigation.actions';
import { Store } from '@ngrx/store';
import { BehaviorSubject, of } from 'rxjs';
import { RequiresAuthGuard } from './requires-auth.guard';

@Component({ template: '' })
class PayPage {}

// In the redirect, `id` comes from the guarded route and `below` from the child routes' segments.
// The component is the route's `pageId`, not its class.
test.each([
  [true, '/pay/7/details/tax?year=2031', []],
  [
    false,
    '/',
    [
      NavPopToLoginRedirect({
        redirectState: {
          component: 'PayPage',
          params: { id: '7' },
          below: ['details', 'tax'],
          queryParams: { year: '2031' },
        },
      }),
    ],
  ],
])('signed in %s: the page waits for the app, then shows %s', async (isLoggedIn, url, dispatched) => {
  const appIsReady = new BehaviorSubject(false);
  const dispatch = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      provideRouter([
        {
          path: 'pay/:id',
          component: PayPage,
          canActivate: [RequiresAuthGuard],
          data: { pageId: 'PayPage' },
          children: [{ path: 'details', children: [{ path: ':kind', component: PayPage }] }],
        },
      ]),
      { provide: onAppIsReady$, useValue: appIsReady },
      { provide: isLoggedIn$, useValue: of(isLoggedIn) },
      { provide: Store, useValue: { dispatch } },
    ],
  });
  const router = TestBed.inject(Router);
  const navigation = router.navigateByUrl('/pay/7/details/tax?year=2031');
  // Lets pending work run, so that the check sees a navigation that is held back and not one that
  // hasn't started.
  await Promise.resolve();
  expect(router.url).toBe('/');
  appIsReady.next(true);
  await navigation;
  expect(router.url).toBe(url);
  // Each call has one argument, so flattening the calls gives the list of actions.
  expect(dispatch.mock.calls.flat()).toEqual(dispatched);
});
