/*
 * Runs the session watch in a test app with a fake clock, and reads the outcome from the
 * dispatched actions and the recorded modals and alerts. Each test signs in first, because the
 * watch starts with the sign-in.
 */
import { AuthActions } from '@frame/contracts';
import { TestBed } from '@angular/core/testing';
import { ShellDialogService } from '@frame/ui/shell-dialog.service';
import { SessionTiming } from './auth-constants';
import { SessionManagementService } from './session-management.service';
import { AuthTestApp, eventually } from './testing/auth-test-app';

const { MINUTE, HOUR } = SessionTiming;
const TIMED_OUT = 'Your session has ended. Sign in again to continue. If you were filling in a form, it wasn’t sent.';
let app: AuthTestApp;

/**
 * Without an argument the app runs as in a browser; an empty object is enough to put it inside the
 * shell.
 */
async function signIn(shell?: Record<string, unknown>): Promise<void> {
  sessionStorage.clear();
  app = new AuthTestApp({ shell });
  await eventually(() => expect(app.types()).toContain(AuthActions.AuthStateRestored.type));
  // The fake clock starts after the restore but before the sign-in, so that the session's start
  // and timers follow it. Date is included because the service compares clock times.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] });
  app.dispatch(AuthActions.LoginSuccess());
}
afterEach(() => vi.useRealTimers());

const touch = () => document.dispatchEvent(new Event('pointerdown'));
const warnings = () => app.types().filter(type => type === AuthActions.SessionTimeoutWarning.type).length;

test('an idle user is warned three minutes before the session ends', async () => {
  await signIn();
  // The touch at minute 10 moves the warning from minute 17 to 27: none at 26, one at 27, with the
  // end at 30.
  vi.advanceTimersByTime(10 * MINUTE);
  touch();
  vi.advanceTimersByTime(16 * MINUTE);
  expect(warnings()).toBe(0);
  await vi.advanceTimersByTimeAsync(1 * MINUTE);
  expect(warnings()).toBe(1);
  expect(app.modals).toEqual([{ timeOutTime: Date.now() + 3 * MINUTE }]);

  // The watch stops after a warning, and this starts it anew. The embedded page then counts as
  // activity at minute 37, so at 53 there is still no second warning.
  app.dispatch(AuthActions.StaySignedIn(Date.now()));
  vi.advanceTimersByTime(10 * MINUTE);
  TestBed.inject(SessionManagementService).iframePageInView();
  vi.advanceTimersByTime(16 * MINUTE);
  expect(warnings()).toBe(1);
  app.dispatch(AuthActions.Logout());
  vi.advanceTimersByTime(HOUR);
  expect(warnings()).toBe(1);
});

test('a session that expired while the phone was asleep isn’t extended by a touch', async () => {
  await signIn();
  // Moves the clock without firing timers, as sleep does. The touch comes too late to count; the
  // visibility event makes the service look at the clock.
  vi.setSystemTime(Date.now() + 8 * HOUR);
  touch();
  document.dispatchEvent(new Event('visibilitychange'));
  await vi.advanceTimersByTimeAsync(0);
  expect(app.types()).toContain(AuthActions.Logout.type);
  expect(app.modals).toEqual([]);
});

test('inside the shell, the shell decides when the session is over', async () => {
  await signIn({});
  vi.advanceTimersByTime(HOUR);
  expect(warnings()).toBe(0);
  app.messages.next('onSessionTimeout');
  expect(app.types()).toContain(AuthActions.Logout.type);
});

test('several refused requests open one dialog, which the next sign-in closes', async () => {
  await signIn();
  app.dispatch(AuthActions.UnauthorizedRequestDetected());
  app.dispatch(AuthActions.UnauthorizedRequestDetected());
  // The dialog does not open at once; the refusals before it lead to a single one.
  expect(app.alerts).toHaveLength(0);
  await vi.advanceTimersByTimeAsync(250);
  expect(app.alerts.map(({ message }) => message)).toEqual([TIMED_OUT]);
  expect(app.dismissed).toBe(0);
  app.dispatch(AuthActions.LoginSuccess());
  await vi.advanceTimersByTimeAsync(0);
  expect(app.dismissed).toBe(1);
});

test('inside the shell, the shell shows why the user has to sign in, because its sign-in covers the page', async () => {
  await signIn({});
  const ask = vi.spyOn(TestBed.inject(ShellDialogService), 'ask');
  app.dispatch(AuthActions.UnauthorizedRequestDetected());
  await vi.advanceTimersByTimeAsync(250);
  expect(ask).toHaveBeenCalledExactlyOnceWith(TIMED_OUT, 'OK');
  expect(app.alerts).toHaveLength(0);
});
