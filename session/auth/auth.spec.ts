/*
 * Plays the sign-in, renewal and sign-out flows in a simulated app and checks what reaches the
 * servers, the storage, the user and the auth state. A case normally begins with `start`, which
 * replaces the shared `app`, then dispatches actions or navigates, catches the resulting request
 * with `app.request` and answers or fails it. `authState` reads the state that the real reducer
 * has built from this. Effects finish later than the dispatch that causes them, so most
 * expectations after an answer wait in `eventually`. Inside the shell, tokens and the turn to
 * renew them are in user data, which the cases change directly to play another web view.
 */
import { HttpClient } from '@angular/common/http';
import type { TestRequest } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import {
  AuthActions,
  AuthPath,
  REDIRECT_STATE_KEY,
  SenderName,
  TenantActions,
  appSenderName,
  pageWindow,
  syncStorageKey,
} from '@frame/contracts';
import { FeatureFlagsActions } from '@frame/feature-flags';
import { GatewayClient } from '@frame/http';
import type { PhoneWindow } from '@plugins/phone-plugins';
import { ShellDialogService } from '@frame/ui/shell-dialog.service';
import { firstValueFrom } from 'rxjs';
import { authFeature } from './auth.slice';
import { GatewayRefreshTokenError } from './auth-constants';
import {
  GATEWAY,
  IDENTITY,
  ISSUER,
  AuthTestApp,
  authNCompany,
  company,
  heldTokens,
  token,
  tokenAnswer,
  type AuthTestAppOptions,
  eventually,
} from './testing/auth-test-app';

const EXCHANGE = `${GATEWAY}/${AuthPath.codeExchange}`;
const REFRESH = `${GATEWAY}/${AuthPath.refresh}`;
const REVOKE = `${GATEWAY}/${AuthPath.revoke}`;
const END_SESSION = `${GATEWAY}/${AuthPath.endSession}`;

/**
 * Shared by the tests and helpers, which read it at the moment they are called. After a second
 * `start` within one test, they therefore look at the new app, and a value needed from the old one
 * has to be read before.
 */
let app: AuthTestApp;

async function start(options?: AuthTestAppOptions): Promise<void> {
  // Removes what an earlier test or an earlier `start` has left, such as the page stored under
  // `REDIRECT_STATE_KEY`. What has to outlast a restart is passed in the options, as `stored` or
  // `shell`.
  sessionStorage.clear();
  app = new AuthTestApp(options);
  // Before this action, `isLoggedIn` still has its initial value false, even with good tokens in
  // the storage. Waiting for it lets a test read `authState()` directly after `start`.
  await eventually(() => expect(app.types()).toContain(AuthActions.AuthStateRestored.type));
}

/**
 * A lifetime of -1 gives tokens that have expired already, and 5 is short enough for the next
 * request to need a renewal first. The refresh token held at the start is `refresh-0`, while
 * `tokenAnswer(n)` brings `refresh-n`, so the value in the state tells which response it came
 * from.
 */
const signedInFor = (lifetime: number): AuthTestAppOptions => ({
  storedSecurely: { 'auth.tokens': heldTokens(lifetime) },
});
const authState = () => app.store.selectSignal(authFeature.selectAuthState)();

/**
 * The issuer has no slash at its end here. The first test sends `${ISSUER}/` back with the code
 * and still expects an exchange, so the comparison of issuers has to allow for that slash.
 */
async function holdDiscoveryDocument(): Promise<void> {
  const { answer } = await app.request(`${ISSUER}/.well-known/openid-configuration`);
  answer({ issuer: ISSUER, authorization_endpoint: `${ISSUER}/authorize` });
}

/**
 * Computes the PKCE challenge of a verifier: its SHA-256 digest in base64, with `-` and `_` in
 * place of `+` and `/`, and without padding. The 32 bytes of a digest give 44 characters of
 * base64, the last of which is `=`, so 43 remain.
 */
async function challengeOf(verifier: string | undefined): Promise<string> {
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(verifier));
  return btoa(String.fromCharCode(...new Uint8Array(digest)))
    .replace(/\+/g, '-')
    .replace(/\//g, '_')
    .replace(/=/g, '');
}

describe('signing in', () => {
  test('a browser goes to the identity server and comes back to the page that the user wanted', async () => {
    await start();
    await holdDiscoveryDocument();
    // The wanted page is stored as a component with its parameters, not as an address.
    // `InboxPage`, the part `done` below it and the query `month=5` have to become
    // `/inbox/done?month=5` at the end.
    const wanted = { component: 'InboxPage', params: {}, below: ['done'], queryParams: { month: '5' } };
    sessionStorage.setItem(REDIRECT_STATE_KEY, JSON.stringify(wanted));
    const asked = await app.startSignIn(AuthActions.InitiateBrowserSignIn());
    expect(app.assign.mock.lastCall![0]).toMatch(`${ISSUER}/authorize?`);

    app.dispatch(AuthActions.OAuthCallbackReceived({ authorizationCode: 'c1', issuerUri: `${ISSUER}/` }));
    const { form, answer } = await app.request(EXCHANGE);
    expect(form).toMatchObject({ code: 'c1', redirect_uri: asked.get('redirect_uri') });
    // The identity server was given only the challenge when the sign-in began, and the verifier is
    // first sent with the code. As the verifier differs for each sign-in, the test hashes the one
    // it receives instead of expecting a fixed value.
    expect(await challengeOf(form['code_verifier'])).toBe(asked.get('code_challenge'));
    expect(app.path).toBe('/oauth-callback');

    answer(tokenAnswer(1));
    await eventually(() => expect(app.path).toBe('/inbox/done?month=5'));
    // The wanted page serves for one return only. With nothing stored any more, the repeated code
    // below leads to `/home` and not to the inbox again.
    expect(sessionStorage.getItem(REDIRECT_STATE_KEY)).toBeNull();
    // `legacyLanguageCode` isn't read from the response. `withTokens` searches
    // `pelloraToIsoCultureCodes` for the code whose tag is `fr-CA` and finds `fr`; a tag without
    // such a code would be kept as it is.
    expect(authState()).toMatchObject({
      isLoggedIn: true,
      userName: 'ida',
      userLanguageTag: 'fr-CA',
      legacyLanguageCode: 'fr',
    });

    // The same code again, as when the user goes back in the browser.
    app.dispatch(AuthActions.AuthorizeByCode({ authorizationCode: 'c1', issuerUri: ISSUER, gatewayUrl: GATEWAY }));
    // Waiting for the page first gives the app time to handle the repeated code. Directly after
    // the dispatch, `expectNone` could pass just because a request hadn't been sent yet.
    await eventually(() => expect(app.path).toBe('/home'));
    app.server.expectNone(EXCHANGE);
  });

  test('a code from another identity server, or one that this app hasn’t asked for, is ignored', async () => {
    await start();
    await holdDiscoveryDocument();
    const authorize = (issuerUri: string) =>
      app.dispatch(AuthActions.AuthorizeByCode({ authorizationCode: 'c1', issuerUri, gatewayUrl: GATEWAY }));
    // Both attempts fail with the same action, so its mere presence would prove nothing about the
    // second one. The count has to go from 1 to 2.
    const failures = () => app.types().filter(type => type === AuthActions.LoginFailure.type).length;

    authorize(ISSUER);
    await eventually(() => expect(failures()).toBe(1));
    // From here on a sign-in is under way, so the foreign issuer is the one thing left that can
    // make the app refuse the code. The first attempt was refused although its issuer was right.
    await app.startSignIn(AuthActions.InitiateBrowserSignIn());
    authorize('https://evil.example');
    await eventually(() => expect(failures()).toBe(2));
    app.server.expectNone(EXCHANGE);
    expect(app.alerts.at(-1)?.message).toMatch('We’re having trouble connecting to the sign in server.');
    await eventually(() => expect(app.path).toBe('/login'));
  });

  // Neither link belongs to a sign-in that was begun here. As the tokens are still good, the user
  // lands on `/home`, and the empty list of alerts shows that the link is dropped without a
  // message.
  test.each(['code=a&iss=x', 'error=access_denied'])('a link with %s doesn’t sign a user out', async link => {
    await start(signedInFor(1200));
    await TestBed.inject(Router).navigateByUrl(`/oauth-callback?${link}`);
    await eventually(() => expect(app.path).toBe('/home'));
    expect(app.alerts).toEqual([]);
  });

  test('with the AuthN service, a code with another state is refused', async () => {
    await start({ tenant: authNCompany });
    const url = `${IDENTITY}/token`;
    await app.startSignIn(AuthActions.InitiateBrowserSignIn());
    app.dispatch(AuthActions.AuthorizeByAuthNCode({ authorizationCode: 'c1', state: 'guessed', authNUrl: IDENTITY }));
    await eventually(() => expect(app.types()).toContain(AuthActions.LoginFailure.type));
    app.server.expectNone(url);

    // This sign-in has a state of its own, taken from the address that the app went to. The same
    // value has to come back in the callback address and then go to the token endpoint with the
    // code.
    const asked = await app.startSignIn(AuthActions.InitiateBrowserSignIn());
    await TestBed.inject(Router).navigateByUrl(`/authn-callback?code=c1&state=${asked.get('state')}`);
    const { form, answer } = await app.request(url);
    expect(form['state']).toBe(asked.get('state'));
    answer(tokenAnswer(1));
    await eventually(() => expect(authState().isLoggedIn).toBe(true));
  });

  // The server names its reason in `title`. `AccountOnHold` has a text of its own, while
  // `AccountLocked` falls back to the general one. When a `LoginFailure` has a message and nobody
  // is signed in, the reducer sets `userLoggedOut`, and from this the next sign-in gets
  // `prompt=login`.
  test.each([
    ['AccountOnHold', 'Your Tovira account is temporarily on hold.'],
    ['AccountLocked', 'We’re having trouble connecting to the sign in server.'],
  ])('a refusal for the reason %s is told, and the next user can enter a password', async (reason, text) => {
    await start();
    await app.startSignIn(AuthActions.InitiateBrowserSignIn());
    app.dispatch(AuthActions.AuthorizeByCode({ authorizationCode: 'c1', issuerUri: ISSUER, gatewayUrl: GATEWAY }));
    const { request } = await app.request(EXCHANGE);
    request.flush({ title: reason }, { status: 403, statusText: 'Forbidden' });
    await eventually(() => expect(app.alerts.at(-1)?.message).toMatch(text));
    expect(authState().isLoggedIn).toBe(false);
    expect((await app.startSignIn(AuthActions.InitiateBrowserSignIn())).get('prompt')).toBe('login');
  });

  // A password that was due has to be entered after the sign-in began. Begun 300 s ago and entered
  // 240 s ago is 60 s after the start, so the user gets in. Begun 10 s ago and entered 240 s ago
  // is 230 s before the start, so the old password doesn't count. A response that doesn't tell the
  // time of the password is refused too.
  test.each([
    { sinceStart: 0, sincePassword: 0, isIn: true },
    { sinceStart: 300, sincePassword: 240, isIn: true },
    // The clock has been set back.
    { sinceStart: -300, sincePassword: 1, isIn: true },
    { sinceStart: 10, sincePassword: 240, isIn: false },
    { sinceStart: 10, sincePassword: undefined, isIn: false },
  ])(
    'a password that was due and was entered $sincePassword s ago, in a sign-in begun $sinceStart s ago, lets the user in: $isIn',
    async ({ sinceStart, sincePassword, isIn }) => {
      await start({ stored: { 'auth.userLoggedOut': true } });
      expect((await app.startSignIn(AuthActions.InitiateBrowserSignIn())).get('max_age')).toBe('0');
      // Only `Date` is replaced, so timers go on running for the effects and for `eventually`. The
      // jump comes after the sign-in has begun, which makes `sinceStart` the age that the app
      // measures on its own clock.
      vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + sinceStart * 1000 });
      onTestFinished(() => void vi.useRealTimers());
      app.dispatch(AuthActions.AuthorizeByCode({ authorizationCode: 'c1', issuerUri: ISSUER, gatewayUrl: GATEWAY }));
      // The server's clock has nothing in common with the device's here. Only the difference of
      // its two times can be used: with `sincePassword` 240, `auth_time` is 999,760 and `iat`
      // 1,000,000, which makes 240 s. Comparing `auth_time` with the device's clock would refuse
      // even a password entered just now.
      const serverTime = 1_000_000;
      const enteredAt = sincePassword === undefined ? undefined : serverTime - sincePassword;
      (await app.request(EXCHANGE)).answer(tokenAnswer(1, { iat: serverTime, auth_time: enteredAt }));
      await eventually(() =>
        expect(app.types()).toContain((isIn ? AuthActions.LoginSuccess : AuthActions.LoginFailure).type),
      );
      // `signedIn` clears `userLoggedOut` on success. `LoginFailure` never clears it, so a user
      // who was refused here is asked for a password again at the next attempt.
      expect(authState()).toMatchObject({ isLoggedIn: isIn, userLoggedOut: !isIn });
      if (!isIn) expect(app.alerts.at(-1)?.message).toMatch('we ask that you re-enter your password');
    },
  );

  test('a browser that stores nothing doesn’t go to the identity server, and the user reads why', async () => {
    await start({ storesNothing: true });
    app.dispatch(AuthActions.InitiateBrowserSignIn());
    await eventually(() => expect(app.alerts).toHaveLength(1));
    expect(app.alerts[0]!.message).toMatch('Your browser doesn’t let this site store data');
    // The page is left during a sign-in, so what the return needs, such as the verifier, has to be
    // in the storage. Without it the code that comes back couldn't be exchanged, and the app has
    // to stop before it leaves.
    expect(app.assign).not.toHaveBeenCalled();
  });

  test('a user who confirms their identity with another account stays signed in and reads why it was refused', async () => {
    await start({
      ...signedInFor(60),
      page: { cordova: { plugins: { browsertab: { openUrl: vi.fn(), close: vi.fn() } } } },
    });
    app.dispatch(AuthActions.ReauthenticationBrowserSignIn());
    await eventually(() => expect(app.types()).toContain(AuthActions.OpenIdentityBrowser.type));
    app.dispatch(AuthActions.OAuthCallbackReceived({ authorizationCode: 'c1', issuerUri: ISSUER }));
    // The answer is for `eeid-2`, not for the user who is signed in. Its tokens mustn't reach the
    // state, so `refresh-0` has to be there still and not `refresh-1`. `LoginFailure` leaves
    // `isLoggedIn` as it was, which keeps the user in.
    (await app.request(EXCHANGE)).answer(tokenAnswer(1, { sub: 'eeid-2' }));
    await eventually(() => expect(app.alerts.at(-1)?.message).toMatch('You signed in with another account.'));
    expect(authState()).toMatchObject({ isLoggedIn: true, tokens: { refreshToken: { value: 'refresh-0' } } });
  });

  test('the page stores all changes before it goes to the identity server', async () => {
    await start();
    let stored: unknown;
    // Reads the storage at the very moment the page would be left. A look at it after the sign-in
    // has started couldn't tell whether the change was written before or after leaving, and in a
    // real browser a later write may be lost.
    app.assign.mockImplementation(() => (stored = app.storage.get(syncStorageKey)));
    app.dispatch(AuthActions.SkipBiometricEnrollment());
    await app.startSignIn(AuthActions.InitiateBrowserSignIn());
    expect(stored).toMatchObject({ 'auth.localAuth': { skippedLocalAuthEnrollment: true } });
  });

  test('a return without a known company leads to the login page', async () => {
    await start({ tenant: null });
    await TestBed.inject(Router).navigateByUrl('/oauth-callback?code=c1&iss=i');
    await eventually(() => expect(app.path).toBe('/login'));
    // The company becomes known only after the return has ended at the login page. The code from
    // that return mustn't be picked up again then.
    app.tenant.next(company);
    expect(app.types()).not.toContain(AuthActions.AuthorizeByCode.type);
  });

  // Without a code in the address there is nothing to exchange, so the restored state alone
  // decides where the user goes.
  test.each([
    ['home for a user who is signed in by then', signedInFor(1200), '/home'],
    ['to the login page for anybody else', {}, '/login'],
  ])('the page of the return, reloaded without its code, leads %s', async (_name, options, path) => {
    await start(options);
    await TestBed.inject(Router).navigateByUrl('/oauth-callback');
    await eventually(() => expect(app.path).toBe(path));
  });

  test('an error of the identity server shows one message on the login page', async () => {
    await start();
    app.dispatch(
      AuthActions.OAuthCallbackReceived({ authorizationCode: null, issuerUri: null, error: 'access_denied' }),
    );
    await eventually(() => expect(app.path).toBe('/login'));
    // Counts the messages, because `toContain` would also pass if the same error were shown twice.
    expect(app.types().filter(type => type === '[App Toast] Show Toast Localized')).toHaveLength(1);
    app.server.expectNone(EXCHANGE);
  });
});

// The access token decides alone. An expired id token doesn't matter, because a renewal may bring
// only a new access token, and the reducer then keeps the old id token.
test.each([
  ['none', null, null, false],
  ['good ones', 60, 60, true],
  ['an expired access token', -1, 60, false],
  ['an id token that the server hasn’t renewed', 60, -1, true],
])('the app starts with %s: signed in %s', async (_, access, id, isLoggedIn) => {
  await start(access === null ? {} : { storedSecurely: { 'auth.tokens': heldTokens(access, id!) } });
  expect(authState().isLoggedIn).toBe(isLoggedIn);
  // `Logout` is expected only where tokens were stored but can't be used, which is the third row.
  // In the first row there is no session to end, so the user is just not signed in.
  expect(app.types().includes(AuthActions.Logout.type)).toBe(access !== null && !isLoggedIn);
});

test('a page that was opened with expired tokens comes back after the sign-in', async () => {
  sessionStorage.clear();
  // Built without `start`, which would wait for `AuthStateRestored`. This way the first navigation
  // can reach the guard before it is known whether the user is signed in, as when a page is opened
  // by its address.
  app = new AuthTestApp(signedInFor(-1));
  await TestBed.inject(Router).navigateByUrl('/guarded?month=5');
  await eventually(() => expect(app.path).toBe('/login'));
  expect(JSON.parse(sessionStorage.getItem(REDIRECT_STATE_KEY)!)).toMatchObject({ queryParams: { month: '5' } });
});

describe('an expired access token', () => {
  const get = (path: string) => TestBed.inject(HttpClient).get(GATEWAY + path);

  test('is renewed once for all waiting requests, with the newest refresh token', async () => {
    await start({ ...signedInFor(5), tenant: { ...authNCompany, authN: false } });
    // `HttpClient` sends nothing before it is subscribed to. All three requests begin while the
    // token needs a renewal, so they have to wait for the same one.
    ['/a', '/b', '/c'].forEach(path => get(path).subscribe());
    const { form, answer } = await app.request(REFRESH);
    expect(form['refresh_token']).toBe('refresh-0');
    const renewed = tokenAnswer(1);
    // The new access token is short-lived again, so the request for `/d` needs another renewal at
    // once. That one has to send `refresh-1` from this answer and not `refresh-0`, with which the
    // test began.
    answer({ ...renewed, access_token: token({ jti: 'short' }, 5) });
    for (const path of ['/a', '/b', '/c']) {
      const { request } = await app.request(GATEWAY + path);
      expect(request.request.headers.get('Authorization')).toMatch(/^Bearer /);
    }
    get('/d').subscribe();
    expect((await app.request(REFRESH)).form['refresh_token']).toBe('refresh-1');
  });

  test.each([
    [GatewayRefreshTokenError.INVALID_REFRESH_TOKEN_ERROR, 'We couldn’t renew your session'],
    [GatewayRefreshTokenError.EXPIRED_REFRESH_TOKEN_ERROR, 'we ask that you re-enter your password every 30 days.'],
    ['AccountOnHold', 'Your Tovira account is temporarily on hold.'],
    ['an unknown reason', 'We’re having trouble connecting to the sign in server.'],
  ])(
    'leads to the login page if its renewal fails with %s; a message says why, and to check forms',
    async (type, text) => {
      await start({ ...signedInFor(5), tenant: { ...authNCompany, authN: false } });
      // The request fails together with the renewal. Without an error handler, RxJS would throw
      // the error outside the test, where no expectation catches it.
      get('/a').subscribe({ error: () => undefined });
      const { request } = await app.request(REFRESH);
      request.flush({ type, title: 'Refused' }, { status: 401, statusText: 'Unauthorized' });
      await eventually(() => expect(app.path).toBe('/login'));
      // Comparing the whole list checks the text and also that there is just one message, although
      // both the renewal and the waiting request have failed.
      expect(app.alerts.map(({ message }) => message)).toEqual([expect.stringContaining(text)]);
      expect(app.alerts[0]!.message).toMatch(/filling in a form, check whether it was sent\.$/);
      expect(authState()).toMatchObject({ isLoggedIn: false, tokens: { accessToken: null, refreshToken: null } });
    },
  );
});

test('after the clock was set back, a token whose end nobody knows is renewed before the next request', async () => {
  await start({ ...signedInFor(5), tenant: { ...authNCompany, authN: false } });
  const get = () => TestBed.inject(HttpClient).get(`${GATEWAY}/a`).subscribe();
  get();
  (await app.request(REFRESH)).answer(tokenAnswer(1));
  (await app.request(`${GATEWAY}/a`)).answer(null);
  // Sets the clock back by 3,600,000 ms, which is one hour. Measured on it, the token would seem
  // to live an hour longer than it does, so the app has to renew it with `refresh-1` although it
  // has only just been issued.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - 3_600_000 });
  onTestFinished(() => void vi.useRealTimers());
  get();
  expect((await app.request(REFRESH)).form['refresh_token']).toBe('refresh-1');
});

describe('while tokens can’t be renewed', () => {
  const get = () => firstValueFrom(TestBed.inject(GatewayClient).get('/a'));

  // Fails the first try and three more, and moves the clock 5 s after each so that the next one is
  // sent. `match` doesn't wait and takes the requests it finds out of the queue, so fake timers
  // must be on and each round has to find exactly one new request.
  async function failRenewal(fail: (request: TestRequest) => void): Promise<void> {
    for (let tries = 0; tries < 4; tries++) {
      const refresh = app.server.match(REFRESH);
      expect(refresh).toHaveLength(1);
      fail(refresh[0]!);
      await vi.advanceTimersByTimeAsync(5000);
    }
  }

  test.each<[outage: string, fail: (request: TestRequest) => void]>([
    ['no network', request => request.error(new ProgressEvent('error'))],
    ['a server’s fault', request => request.flush(null, { status: 503, statusText: 'Unavailable' })],
  ])('a request fails as without a network, and the user stays signed in: %s', async (_outage, fail) => {
    await start({ ...signedInFor(5), tenant: { ...authNCompany, authN: false } });
    await TestBed.inject(Router).navigateByUrl('/inbox');
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    // The expectation is attached before the renewal fails. The request is rejected while
    // `failRenewal` moves the clock, and a promise that nobody handles by then would be reported
    // as an unhandled rejection. Status 0 is what `HttpClient` gives when no response has arrived.
    const failed = expect(get()).rejects.toMatchObject({ status: 0 });
    await failRenewal(fail);
    await failed;
    expect([app.path, app.alerts, authState().isLoggedIn]).toEqual(['/inbox', [], true]);
    vi.useRealTimers();

    const next = get();
    (await app.request(REFRESH)).answer(tokenAnswer(1));
    (await app.request(`${GATEWAY}/a`)).answer({ id: 1 });
    expect(await next).toEqual({ id: 1 });
  });

  test('the expired token isn’t sent when the device is offline', async () => {
    await start({ ...signedInFor(5), page: { navigator: { onLine: false } } });
    const failed = vi.fn();
    TestBed.inject(HttpClient).get(`${GATEWAY}/a`).subscribe({ error: failed });
    // Checked without waiting, so the request has to fail while it is being subscribed to.
    expect(failed).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ status: 0 }));
    app.server.expectNone(`${GATEWAY}/a`);
  });
});

test('new tokens of a company that has been cleared don’t sign the user in', async () => {
  await start({ ...signedInFor(5), tenant: { ...authNCompany, authN: false } });
  app.dispatch(AuthActions.RefreshAccessToken({ isLogin: true }));
  const { request } = await app.request(REFRESH);
  app.dispatch(TenantActions.ClearTenant());
  expect(request.cancelled).toBe(true);

  // This renewal isn't a sign-in. The reducer takes over its tokens, but leaves `isLoggedIn` at
  // the false that `ClearTenant` has set.
  app.dispatch(AuthActions.KeepSessionAlive());
  (await app.request(REFRESH)).answer(tokenAnswer(1));
  await eventually(() => expect(app.types()).toContain(AuthActions.RefreshAccessTokenSuccess.type));
  expect(authState().isLoggedIn).toBe(false);
});

test('a short network failure during a renewal doesn’t end the session', async () => {
  await start({ ...signedInFor(5), tenant: { ...authNCompany, authN: false } });
  app.dispatch(AuthActions.KeepSessionAlive());
  (await app.request(REFRESH)).request.error(new ProgressEvent('error'));
  // No action was dispatched in between, so this second request is the renewal's own repetition
  // after the network error.
  (await app.request(REFRESH)).answer(tokenAnswer(1));
  await eventually(() => expect(app.types()).toContain(AuthActions.RefreshAccessTokenSuccess.type));
  expect(authState()).toMatchObject({ isLoggedIn: true, tokens: { refreshToken: { value: 'refresh-1' } } });
});

test('a user whose feature flags can’t be renewed stays signed in, on their page', async () => {
  await start(signedInFor(60));
  await TestBed.inject(Router).navigateByUrl('/inbox');
  // This failure comes from loading the flags. The reducer ends the session only on
  // `AuthActions.PostLoginFeatureFlagsFailure`, so for a user who is already in, the one mustn't
  // lead to the other.
  app.dispatch(FeatureFlagsActions.LoadPostLoginFeatureFlagsFailure(new Error('503')));
  await TestBed.inject(Router).navigateByUrl('/inbox');
  expect(app.path).toBe('/inbox');
  expect(app.alerts).toEqual([]);
  expect(authState().isLoggedIn).toBe(true);
});

test('on a phone, an unexpected return address doesn’t interrupt a signed-in user', async () => {
  // The phone's plug-ins load after the app has started.
  await start({ ...signedInFor(60), page: {} });
  const phone = TestBed.inject<Window & PhoneWindow>(pageWindow);
  phone.handleOpenURL!('lumeno://oauth-callback?code=c1&iss=https://evil.example');
  app.dispatch(AuthActions.Logout());
  phone.handleOpenURL!('lumeno://oauth-callback?error=access_denied');
  await eventually(() => expect(app.types()).toContain(AuthActions.OAuthCallbackReceived.type));
  // Two addresses were opened, but only the one after the sign-out may become an action. The first
  // came while the user was signed in and has to be dropped.
  expect(app.types().filter(type => type === AuthActions.OAuthCallbackReceived.type)).toHaveLength(1);
});

describe('signing out', () => {
  test('ends the session at the servers and deletes the user’s data', async () => {
    await start(signedInFor(60));
    // Read before the sign-out, because the tokens are gone from the state at the end. `Logout`
    // itself leaves them there, since the two requests below have to send them;
    // `DiscardAuthTokens` removes them later.
    const { accessToken, idToken } = authState().tokens;
    app.dispatch(AuthActions.Logout());
    const revoke = await app.request(REVOKE);
    expect(revoke.form['token']).toBe(accessToken?.value);
    revoke.answer(true);
    expect((await app.request(END_SESSION)).form['id_token_hint']).toBe(idToken?.value);
    expect(app.types()).toContain(AuthActions.RevokeAuthTokenSuccess.type);
    await eventually(() => expect(app.path).toBe('/login'));
    expect(authState()).toMatchObject({
      isLoggedIn: false,
      tokens: { accessToken: null, refreshToken: null, idToken: null },
      userName: null,
    });
  });

  test.each([
    ['in a browser', undefined],
    ['in another web view', { 'tov.auth.tokens': { accessToken: null, refreshToken: null, idToken: null } }],
  ])('%s makes the identity server ask for a password, even if it still has a session', async (_, shell) => {
    await start({ shell });
    // In a browser with nothing stored, the first sign-in has no `prompt`. Empty tokens in the
    // shell's user data count as a sign-out, so there even the first sign-in asks for a password.
    expect((await app.startSignIn(AuthActions.InitiateBrowserSignIn())).get('prompt')).toBe(shell ? 'login' : null);
    app.dispatch(AuthActions.Logout());
    expect((await app.startSignIn(AuthActions.InitiateBrowserSignIn())).get('prompt')).toBe('login');
  });

  test('still counts in a tab that was open before, if the identity server missed it', async () => {
    await start();
    // Written to the storage directly, as if by another tab. The state of this tab was restored
    // earlier and knows nothing of that sign-out, so the app has to notice the stored value before
    // it signs in.
    app.storage.set(syncStorageKey, { 'auth.userLoggedOut': true });
    expect((await app.startSignIn(AuthActions.InitiateBrowserSignIn())).get('prompt')).toBe('login');
  });

  test('still counts after a reload if the identity server missed it', async () => {
    await start(signedInFor(60));
    app.dispatch(AuthActions.Logout());
    (await app.request(END_SESSION)).request.error(new ProgressEvent('error'));
    const stored = () => app.storage.get(syncStorageKey) as Record<string, unknown>;
    await eventually(() => expect(stored()).toMatchObject({ 'auth.userLoggedOut': true }));
    // The new app gets nothing but what the old one has stored. `auth.userLoggedOut` is among the
    // `persistForAllTabs` paths, and without it the identity server could let the user in again by
    // the session it still has.
    await start({ stored: stored() });
    expect((await app.startSignIn(AuthActions.InitiateBrowserSignIn())).get('prompt')).toBe('login');
  });

  test('keeps the refresh token of users who unlock the app by fingerprint or face', async () => {
    await start({ ...signedInFor(60), stored: { 'auth.localAuth': { enrolledInLocalAuth: true } } });
    app.dispatch(AuthActions.Logout());
    expect(authState().tokens).toMatchObject({ accessToken: null, refreshToken: { value: 'refresh-0' } });

    // The unlock renews the tokens with the refresh token that was kept. This renewal counts as a
    // sign-in, so the reducer sets `isLoggedIn` although the user had signed out.
    app.dispatch(AuthActions.LocalAuthByBiometricSuccess());
    (await app.request(REFRESH)).answer(tokenAnswer(1));
    await eventually(() => expect(authState().isLoggedIn).toBe(true));
  });

  test('is sent to the gateway of a company that was cleared', async () => {
    await start(signedInFor(60));
    // The company is gone before the tokens are revoked, so the app must still know the gateway's
    // address from before. `ClearTenant` takes only the refresh token out of the state, which
    // leaves the access token and the id token for the two requests.
    app.tenant.next(null);
    app.dispatch(TenantActions.ClearTenant());
    app.dispatch(AuthActions.RevokeAccessToken());
    await app.request(REVOKE);
    await app.request(END_SESSION);
    expect(authState().tokens).toEqual({ accessToken: null, refreshToken: null, idToken: null });
  });

  test('isn’t undone by new tokens that arrive later', async () => {
    await start(signedInFor(60));
    app.dispatch(AuthActions.KeepSessionAlive());
    const refresh = await app.request(REFRESH);
    app.dispatch(AuthActions.Logout());
    // The reducer finds `userLoggedOut` set and passes the new tokens through `withoutSession`.
    // That keeps the new refresh token only if the state still held one; here it had been
    // discarded, so nothing remains.
    refresh.answer(tokenAnswer(1));
    await app.request(END_SESSION);
    expect(authState()).toMatchObject({ isLoggedIn: false, tokens: { accessToken: null, refreshToken: null } });
  });
});

describe('inside the shell', () => {
  const TOKENS = 'tov.auth.tokens';
  // Holds which web view is renewing the tokens and until when. Null means that nobody is.
  const TURN = 'tov.auth.refreshTurn';

  test('new tokens are stored in the shell for the other web views, and the next renewal uses the stored ones', async () => {
    await start({ shell: {} });
    await app.startSignIn(AuthActions.InitiateBrowserSignIn());
    app.dispatch(AuthActions.AuthorizeByCode({ authorizationCode: 'c1', issuerUri: ISSUER, gatewayUrl: GATEWAY }));
    (await app.request(EXCHANGE)).answer(tokenAnswer(1));
    await eventually(() => expect(app.userData(TOKENS).value).toMatchObject({ refreshToken: { value: 'refresh-1' } }));

    const other = tokenAnswer(2);
    // Plays another web view that has renewed the tokens in the meantime. The state has to follow
    // without waiting, and the next renewal has to send `refresh-2`, because `refresh-1` has been
    // replaced.
    app.userData(TOKENS).next({
      accessToken: { value: other.access_token },
      refreshToken: { value: other.refresh_token },
      idToken: { value: other.id_token },
    });
    expect(authState().tokens.accessToken?.value).toBe(other.access_token);
    app.dispatch(AuthActions.KeepSessionAlive());
    const refresh = await app.request(REFRESH);
    expect(refresh.form).toMatchObject({ refresh_token: 'refresh-2', username: 'ida' });
    refresh.answer(tokenAnswer(3));
    await eventually(() => expect(app.userData(TOKENS).value).toMatchObject({ refreshToken: { value: 'refresh-3' } }));
  });

  test('while another web view renews the tokens, this one waits for them', async () => {
    await start({ shell: { [TOKENS]: heldTokens(600), [TURN]: { by: 'other', until: Date.now() + 10_000 } } });
    app.dispatch(AuthActions.KeepSessionAlive());
    const theirs = tokenAnswer(2);
    app.userData(TOKENS).next({
      accessToken: { value: theirs.access_token },
      refreshToken: { value: theirs.refresh_token },
      idToken: { value: theirs.id_token },
    });
    // The turn is given back after the tokens were written, so this web view finds them when its
    // wait ends. It then reports success with those tokens and sends no request of its own.
    app.userData(TURN).next(null);
    await eventually(() => expect(app.types()).toContain(AuthActions.RefreshAccessTokenSuccess.type));
    app.server.expectNone(REFRESH);
    expect(authState().tokens.accessToken?.value).toBe(theirs.access_token);
    expect(app.userData(TURN).value).toBeNull();
  });

  test('a page that is loaded again with expired tokens goes on with the session, and its next request renews them', async () => {
    await start({ shell: { [TOKENS]: heldTokens(-1) }, tenant: { ...authNCompany, authN: false } });
    // In a browser, an expired access token at the start leads to a sign-out. Inside the shell the
    // session goes on, and the renewal is left to the next request.
    expect(authState().isLoggedIn).toBe(true);
    TestBed.inject(HttpClient).get(`${GATEWAY}/a`).subscribe();
    const renewed = tokenAnswer(1);
    (await app.request(REFRESH)).answer(renewed);
    const { request } = await app.request(`${GATEWAY}/a`);
    expect(request.request.headers.get('Authorization')).toBe(`Bearer ${renewed.access_token}`);
  });

  test('the sign-in app asks for the password if the tokens have expired', async () => {
    const providers = [{ provide: appSenderName, useValue: SenderName.ZUV_AUTH_FLOW }];
    await start({ shell: { [TOKENS]: heldTokens(-1) }, providers });
    expect(authState().isLoggedIn).toBe(false);
  });

  /** Another user signs in above this page. */
  function signInAnother() {
    // `eeid-2` is another user than the one of `heldTokens`, and `refresh-7` makes the tokens easy
    // to recognise. Only the user data changes here; messages such as `signOut` or `authFlowDone`
    // are left to the tests.
    const next = tokenAnswer(7, { sub: 'eeid-2' });
    app.userData(TOKENS).next({
      accessToken: { value: next.access_token },
      refreshToken: { value: next.refresh_token },
      idToken: { value: next.id_token },
    });
  }

  test.each([
    { name: 'after a sign-out', signOut: () => app.messages.next('signOut') },
    { name: 'without having heard of a sign-out', signOut: () => undefined },
  ])('$name, a page doesn’t take the tokens of the next session, but is loaded again after the sign-in', async page => {
    await start({ shell: { [TOKENS]: heldTokens(600) } });
    page.signOut();
    signInAnother();
    expect(authState().tokens.refreshToken?.value).not.toBe('refresh-7');
    expect(document.documentElement.hidden).toBe(true);
    // The attribute is on the document that the tests share, so it would still be set in the next
    // one.
    document.documentElement.hidden = false;

    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    await vi.advanceTimersByTimeAsync(60_000);
    expect(app.replace).not.toHaveBeenCalled();
    // The new tokens alone don't load the page again, even after 60 s. This message, which tells
    // that the sign-in is finished, does so within a second, and the address then has neither
    // query nor hash.
    app.messages.next('authFlowDone');
    await vi.advanceTimersByTimeAsync(1000);
    expect(app.replace.mock.calls).toEqual([[expect.objectContaining({ hash: '', search: '' })]]);
  });

  test('the sign-in app goes on with the tokens of the next session', async () => {
    const providers = [{ provide: appSenderName, useValue: SenderName.ZUV_AUTH_FLOW }];
    await start({ shell: { [TOKENS]: heldTokens(600) }, providers });
    app.dispatch(AuthActions.Logout());
    signInAnother();
    // Unlike the pages in the test above, the sign-in app takes over the tokens of another user
    // and stays visible, even after its own sign-out.
    expect(authState()).toMatchObject({ isLoggedIn: true, tokens: { refreshToken: { value: 'refresh-7' } } });
    expect(document.documentElement.hidden).toBe(false);
  });

  test.each(['tokens', 'refusal'])(
    'a late response to a renewal (%s) changes nothing for the next user',
    async answer => {
      await start({ shell: { [TOKENS]: heldTokens(600) } });
      app.dispatch(AuthActions.KeepSessionAlive());
      const refresh = await app.request(REFRESH);
      app.dispatch(AuthActions.Logout());
      signInAnother();

      if (answer === 'tokens') refresh.answer(tokenAnswer(1));
      else refresh.request.flush(null, { status: 400, statusText: 'Bad Request' });
      // The turn is given back whether the renewal succeeded or was refused, so null means that
      // the late response has been dealt with. Checking earlier could miss a change that it still
      // makes.
      await eventually(() => expect(app.userData(TURN).value).toBeNull());
      expect(authState()).toMatchObject({ isLoggedIn: false, tokens: { accessToken: null } });
      // `refresh-7` shows both that the late tokens weren't written over those of the next user
      // and that the late refusal didn't delete them.
      expect(app.userData(TOKENS).value).toMatchObject({ refreshToken: { value: 'refresh-7' } });
    },
  );

  test('during a slow renewal, no other web view uses the refresh token', async () => {
    await start({ shell: { [TOKENS]: heldTokens(600) } });
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    app.dispatch(AuthActions.KeepSessionAlive());
    await vi.advanceTimersByTimeAsync(45_000);
    expect(app.userData('tov.auth.refreshWanted').value).not.toBeNull();
    app.server.expectOne(REFRESH);
    // `Date.now()` is faked too and has moved on by 45 s. A turn that ended 30 s after it began
    // would fail here, and another web view could then use the same refresh token while the
    // request is still running.
    expect((app.userData(TURN).value as { until: number }).until).toBeGreaterThan(Date.now());
  });

  test('a web view that was closed during its turn doesn’t block the others if the clock is set back', async () => {
    // The turn seems to last another hour, as it can if the clock was set back after it was taken.
    // The app waits for a turn that ends in 10 s, but mustn't wait for one that ends so far ahead.
    await start({ shell: { [TOKENS]: heldTokens(600), [TURN]: { by: 'other', until: Date.now() + 3_600_000 } } });
    app.dispatch(AuthActions.KeepSessionAlive());
    await app.request(REFRESH);
  });

  test('the tokens are deleted before the shell is told of the sign-out', async () => {
    await start({ shell: { [TOKENS]: heldTokens(60) } });
    expect(authState().isLoggedIn).toBe(true);
    app.dispatch(AuthActions.Logout());
    // Nothing is awaited after `Logout`, so the order is fixed within the dispatch: when the shell
    // hears of the sign-out, the access token and the id token are already null.
    expect(app.signedOutAtShell).toHaveBeenCalledExactlyOnceWith(
      expect.objectContaining({ accessToken: null, idToken: null }),
    );
    expect(app.userData(TOKENS).value).toEqual({ accessToken: null, refreshToken: null, idToken: null });
  });

  test('the shell shows why a renewal was refused, because its sign-in covers this page', async () => {
    await start({ shell: { [TOKENS]: heldTokens(60) } });
    // Replaces the shell's dialog before the renewal is refused and answers it at once. The
    // message has to go there and not to the alerts of the page, which stay empty.
    const ask = vi.spyOn(TestBed.inject(ShellDialogService), 'ask').mockResolvedValue(true);
    app.dispatch(AuthActions.KeepSessionAlive());
    const { request } = await app.request(REFRESH);
    const type = GatewayRefreshTokenError.INVALID_REFRESH_TOKEN_ERROR;
    request.flush({ type, title: 'Refused' }, { status: 401, statusText: 'Unauthorized' });
    await eventually(() => expect(authState().isLoggedIn).toBe(false));
    expect(ask).toHaveBeenCalledExactlyOnceWith(expect.stringMatching('renew your session'), 'OK', 'Cancel');
    expect(app.alerts).toEqual([]);
  });

  test('after a refused sign-in, the next one asks for a password, even if the app is started again', async () => {
    await start({ shell: {}, providers: [{ provide: appSenderName, useValue: SenderName.ZUV_AUTH_FLOW }] });
    await app.startSignIn(AuthActions.InitiateBrowserSignIn());
    app.dispatch(AuthActions.AuthorizeByCode({ authorizationCode: 'c1', issuerUri: ISSUER, gatewayUrl: GATEWAY }));
    const { request } = await app.request(EXCHANGE);
    request.flush({ title: 'AccountOnHold' }, { status: 403, statusText: 'Forbidden' });
    await eventually(() => expect(app.userData(TOKENS).value).toMatchObject({ accessToken: null }));
    // The restarted app gets only the tokens entry from the shell and no stored `userLoggedOut`.
    // An entry without tokens is therefore enough to make the next sign-in ask for a password.
    await start({ shell: { [TOKENS]: app.userData(TOKENS).value } });
    expect((await app.startSignIn(AuthActions.InitiateBrowserSignIn())).get('prompt')).toBe('login');
  });

  test('a refused refresh token isn’t kept for the next unlock', async () => {
    // What a sign-out leaves for a user who unlocks the app by fingerprint or face: just the
    // refresh token.
    await start({ shell: { [TOKENS]: { ...heldTokens(60), accessToken: null, idToken: null } } });
    app.dispatch(AuthActions.LocalAuthByBiometricSuccess());
    const { request } = await app.request(REFRESH);
    const type = GatewayRefreshTokenError.EXPIRED_REFRESH_TOKEN_ERROR;
    request.flush({ type, title: 'Refused' }, { status: 401, statusText: 'Unauthorized' });
    // On this refusal the reducer sets the refresh token to null, and the change has to reach the
    // shell's user data. Otherwise the next unlock would read the refused token there and fail
    // again.
    await eventually(() => expect(app.userData(TOKENS).value).toMatchObject({ refreshToken: null }));
  });

  test('a sign-out in another web view ends the session without telling the shell again', async () => {
    await start({ shell: { [TOKENS]: heldTokens(60) } });
    app.messages.next('signOut');
    expect(authState().isLoggedIn).toBe(false);
    // The sign-out came from the shell, so it already knows of it. Only a `Logout` that begins in
    // this web view is reported to it.
    expect(app.signedOutAtShell).not.toHaveBeenCalled();
  });
});
