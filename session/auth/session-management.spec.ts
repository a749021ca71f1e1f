/*
 * Drives the idle timeout and the handling of refused requests through the store, the effects and
 * the dialogs together, on a fake clock. Each test first calls `signIn`, which replaces the shared
 * `app`, then moves the time or dispatches actions. What it checks is what `app` has recorded:
 * actions, modals, alerts and messages to the shell.
 */
import { AuthActions, SenderName, appSenderName } from '@frame/contracts';
import { TestBed } from '@angular/core/testing';
import { ShellDialogService } from '@frame/ui/shell-dialog.service';
import { SessionTiming } from './auth-constants';
import { SessionManagementService } from './session-management.service';
import { AuthTestApp, eventually, heldTokens } from './testing/auth-test-app';

const { MINUTE, HOUR } = SessionTiming;
/**
 * The text of `timedOutMessage` set into that of `checkForm`. The alert and the shell's dialog get
 * the same message.
 */
const TIMED_OUT =
  'Your session has ended. Sign in again to continue. If you were filling in a form, check whether it was sent.';
let app: AuthTestApp;

async function signIn(shell?: Record<string, unknown>, name = 'test'): Promise<void> {
  sessionStorage.clear();
  app = new AuthTestApp({ shell, providers: [{ provide: appSenderName, useValue: name }] });
  await eventually(() => expect(app.types()).toContain(AuthActions.AuthStateRestored.type));
  // Before the login, because that starts `watchUser`: its start time and its timer must come from
  // the fake clock.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] });
  app.dispatch(AuthActions.LoginSuccess());
}
afterEach(() => vi.useRealTimers());

/**
 * A count, because a test must also see that no second warning follows the first.
 */
const warnings = () => app.types().filter(type => type === AuthActions.SessionTimeoutWarning.type).length;

test('an idle user is warned three minutes before the session ends', async () => {
  await signIn();
  for (const event of ['pointerdown', 'input']) {
    vi.advanceTimersByTime(10 * MINUTE);
    document.dispatchEvent(new Event(event));
  }
  // The `input` event at minute 20 restarted the wait. The warning is due 17 minutes later, at 37,
  // so at 36 there is none.
  vi.advanceTimersByTime(16 * MINUTE);
  expect(warnings()).toBe(0);
  await vi.advanceTimersByTimeAsync(1 * MINUTE);
  expect(warnings()).toBe(1);
  await vi.dynamicImportSettled();
  expect(app.modals).toEqual([{ timeOutTime: Date.now() + 3 * MINUTE }]);

  app.dispatch(AuthActions.StaySignedIn(Date.now()));
  vi.advanceTimersByTime(10 * MINUTE);
  // Without this call, the second warning would be due 17 minutes after `StaySignedIn`, within the
  // 26 that pass here.
  TestBed.inject(SessionManagementService).iframePageInView();
  vi.advanceTimersByTime(16 * MINUTE);
  expect(warnings()).toBe(1);
  app.dispatch(AuthActions.Logout());
  // The sign-out switches the watch to `EMPTY`, which also cancels the timer that was still
  // running.
  vi.advanceTimersByTime(HOUR);
  expect(warnings()).toBe(1);
});

test.each([
  ['a touch', 'pointerdown'],
  ['the return to the page', 'visibilitychange'],
])('a session that expired while the device was asleep ends with %s', async (_, event) => {
  await signIn();
  // The last touch was right before.
  document.dispatchEvent(new Event('pointerdown'));
  // Moves the date without firing timers, as sleep does.
  vi.setSystemTime(Date.now() + 8 * HOUR);
  // The throttle still holds back a second touch, but the check for a late return listens to the
  // unthrottled events. The warning then finds the end of the session already passed, and
  // dispatches `SessionTimedOut` instead of opening a modal.
  document.dispatchEvent(new Event(event));
  await vi.advanceTimersByTimeAsync(0);
  expect(app.types()).toContain(AuthActions.Logout.type);
  expect(app.modals).toEqual([]);
});

test.each([
  ['the product app', 'test'],
  ['the hidden sign-in app', SenderName.ZUV_AUTH_FLOW],
])('inside the shell, the shell decides when the session is over, and %s opens the sign-in', async (_, name) => {
  await signIn({}, name);
  vi.advanceTimersByTime(HOUR);
  expect(warnings()).toBe(0);
  app.messages.next('onSessionTimeout');
  // First it is the turn of the drawer's handler.
  await vi.advanceTimersByTimeAsync(1000);
  expect(app.types()).toContain(AuthActions.Logout.type);
  // Exactly one, from a different effect in each app: `authLogout$` in the product app,
  // `returnToSignIn$` in the sign-in app.
  expect(app.sent.filter(action => action === 'gotoAuthFlow')).toHaveLength(1);
});

test('several refused requests open one dialog, which the next sign-in closes', async () => {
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

test.each([
  { request: 'with the session’s token', isEarlier: false, isSignedIn: true, signsOut: true },
  { request: 'of an earlier session', isEarlier: true, isSignedIn: true, signsOut: false },
  { request: 'that comes after the sign-out', isEarlier: false, isSignedIn: false, signsOut: false },
])('a refused request $request signs the user out: $signsOut', async ({ isEarlier, isSignedIn, signsOut }) => {
  await signIn();
  const tokens = heldTokens(60);
  const response = { ...tokens, subject: 'eeid-1', userName: 'ida', languageTag: null };
  app.dispatch(AuthActions.AuthTokensIssued({ response, currentTime: Date.now() }));
  if (!isSignedIn) app.dispatch(AuthActions.Logout());
  // Drops the `Logout` dispatched above, which would otherwise look like the effect of the refused
  // request.
  app.actions.length = 0;
  const authorization = `Bearer ${isEarlier ? 'earlier' : tokens.accessToken!.value}`;
  app.dispatch(AuthActions.UnauthorizedRequestDetected({ authorization }));
  // Waits out the dialog's delay, so that an unwanted alert would have opened by now.
  await vi.advanceTimersByTimeAsync(250);
  expect(app.types().includes(AuthActions.Logout.type)).toBe(signsOut);
  expect(app.alerts).toHaveLength(signsOut ? 1 : 0);
});

test('inside the shell, the shell shows why the user has to sign in, because its sign-in covers the page', async () => {
  await signIn({});
  // Only after `signIn`, which sets up the injector that this service comes from.
  const ask = vi.spyOn(TestBed.inject(ShellDialogService), 'ask');
  app.dispatch(AuthActions.UnauthorizedRequestDetected());
  await vi.advanceTimersByTimeAsync(250);
  expect(ask).toHaveBeenCalledExactlyOnceWith(TIMED_OUT, 'OK');
  expect(app.alerts).toHaveLength(0);
});
