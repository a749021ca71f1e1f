/*
 * Checks which way `StartEffects` takes for a user who is still signed in. Each case sets the
 * shell's answer about enrolment and whether the biometric is available, starts a test app with
 * held tokens, and looks for the first action that decides the way.
 */
import { AuthActions, NavPopToRoot } from '@frame/contracts';
import { provideEffects } from '@ngrx/effects';
import { BiometricTypes, BiometricsService } from '@session/auth';
import { AuthTestApp, eventually, heldTokens } from '@session/auth/testing/auth-test-app';
import { LumenoCommonHelperService } from '@shell/common/client';
import { of, throwError } from 'rxjs';
import { StartEffects } from './start.effects';

/**
 * Only these three types end the search below, so other actions of the start don't disturb it.
 */
const WAYS: string[] = [NavPopToRoot, AuthActions.LocalAuthByBiometric, AuthActions.Logout].map(({ type }) => type);

test.each([
  { name: 'never asked for the biometric', isEnrolled: of(null), isAvailable: true, way: NavPopToRoot },
  { name: 'unlocks by it', isEnrolled: of(true), isAvailable: true, way: AuthActions.LocalAuthByBiometric },
  { name: 'is locked out of it', isEnrolled: of(true), isAvailable: false, way: AuthActions.Logout },
  {
    name: 'may unlock by it, which the shell does not tell',
    isEnrolled: throwError(() => new Error('No answer')),
    isAvailable: true,
    way: AuthActions.LocalAuthByBiometric,
  },
])('the way in for a signed-in user who $name', async ({ isEnrolled, isAvailable, way }) => {
  const withdrawEnrollment = vi.fn();
  const biometrics = {
    isAvailable: () => of(isAvailable),
    getBiometricType: () => of(BiometricTypes.NONE),
    withdrawEnrollment,
  };
  const shellData = {
    // The failing case throws on each retry too, until `StartEffects` falls back to "enrolled".
    getUserData: () => isEnrolled,
    watchUserData: () => of(null),
    setUserData: () => undefined,
    signOut: () => undefined,
  };
  const app = new AuthTestApp({
    shell: { 'tov.auth.tokens': heldTokens(600) },
    providers: [
      provideEffects(StartEffects),
      { provide: BiometricsService, useValue: biometrics },
      { provide: LumenoCommonHelperService, useValue: shellData },
    ],
  });
  expect(await eventually(() => app.types().find(type => WAYS.includes(type)) ?? expect.fail())).toBe(way.type);
  // Enrolment is withdrawn just in the locked-out case, where `isAvailable` is false.
  expect(withdrawEnrollment).toHaveBeenCalledTimes(isAvailable ? 0 : 1);
});
