import { TestBed } from '@angular/core/testing';
import {
  provideRouter,
  type ActivatedRouteSnapshot,
  type GuardResult,
  type RouterStateSnapshot,
} from '@angular/router';
import { isLoggedIn$, onAppIsReady$, runningInLumeno } from '@frame/contracts';
import { firstValueFrom, of, type Observable } from 'rxjs';
import { postLogonGuard } from './guards';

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
  const guard = () => postLogonGuard({} as ActivatedRouteSnapshot, {} as RouterStateSnapshot);
  const outcome = TestBed.runInInjectionContext(guard) as Observable<GuardResult>;
  expect(String(await firstValueFrom(outcome))).toBe(result);
});
