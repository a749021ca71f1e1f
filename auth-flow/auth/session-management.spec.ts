import { AuthActions } from '@frame/contracts';
import { TestBed } from '@angular/core/testing';
import { ShellDialogService } from '@frame/ui/shell-dialog.service';
import { SessionTiming } from './auth-constants';
import { SessionManagementService } from './session-management.service';
import { PlayedApp, eventually } from './testing/played-app';

const { MINUTE, HOUR } = SessionTiming;
const TIMED_OUT = 'Your session has ended. Sign in again to continue. If you were filling in a form, it wasn’t sent.';
let app: PlayedApp;

async function signIn(shell?: Record<string, unknown>): Promise<void> {
  sessionStorage.clear();
  app = new PlayedApp({ shell });
  await eventually(() => expect(app.types()).toContain(AuthActions.AuthStateRestored.type));
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] });
  app.dispatch(AuthActions.LoginSuccess());
}
afterEach(() => vi.useRealTimers());

const touch = () => document.dispatchEvent(new Event('pointerdown'));
const warnings = () => app.types().filter(type => type === AuthActions.SessionTimeoutWarning.type).length;

test('a user who leaves the app alone is warned three minutes before his session ends', async () => {
  await signIn();
  vi.advanceTimersByTime(10 * MINUTE);
  touch();
  vi.advanceTimersByTime(16 * MINUTE);
  expect(warnings()).toBe(0);
  await vi.advanceTimersByTimeAsync(1 * MINUTE);
  expect(warnings()).toBe(1);
  expect(app.modals).toEqual([{ timeOutTime: Date.now() + 3 * MINUTE }]);

  app.dispatch(AuthActions.StaySignedIn(Date.now()));
  vi.advanceTimersByTime(10 * MINUTE);
  TestBed.inject(SessionManagementService).iframePageInView();
  vi.advanceTimersByTime(16 * MINUTE);
  expect(warnings()).toBe(1);
  app.dispatch(AuthActions.Logout());
  vi.advanceTimersByTime(HOUR);
  expect(warnings()).toBe(1);
});

test('a session that ran out while the phone slept does not revive at the first touch', async () => {
  await signIn();
  vi.setSystemTime(Date.now() + 8 * HOUR);
  touch();
  document.dispatchEvent(new Event('visibilitychange'));
  await vi.advanceTimersByTimeAsync(0);
  expect(app.types()).toContain(AuthActions.Logout.type);
  expect(app.modals).toEqual([]);
});

test('inside the shell, the shell says when the session is over', async () => {
  await signIn({});
  vi.advanceTimersByTime(HOUR);
  expect(warnings()).toBe(0);
  app.messages.next('onSessionTimeout');
  expect(app.types()).toContain(AuthActions.Logout.type);
});

test('requests that are refused together bring one dialog, which goes with the next sign-in', async () => {
  await signIn();
  app.dispatch(AuthActions.UnauthorizedRequestDetected());
  app.dispatch(AuthActions.UnauthorizedRequestDetected());
  expect(app.alerts).toHaveLength(0);
  await vi.advanceTimersByTimeAsync(250);
  expect(app.alerts.map(({ message }) => message)).toEqual([TIMED_OUT]);
  expect(app.dismissed).toBe(0);
  app.dispatch(AuthActions.LoginSuccess());
  await vi.advanceTimersByTimeAsync(0);
  expect(app.dismissed).toBe(1);
});

test('inside the shell, whose sign-in covers the page, the shell tells why the user has to sign in', async () => {
  await signIn({});
  const ask = vi.spyOn(TestBed.inject(ShellDialogService), 'ask');
  app.dispatch(AuthActions.UnauthorizedRequestDetected());
  await vi.advanceTimersByTimeAsync(250);
  expect(ask).toHaveBeenCalledExactlyOnceWith(TIMED_OUT, 'OK');
  expect(app.alerts).toHaveLength(0);
});
