/*
 * Signs users in and out against real servers, and checks what happens when tokens expire, servers
 * refuse, tabs are copied or nobody is there. Each test gets a new page in the size of a phone;
 * `findCompany` leads to the sign-in button and `signIn` goes on from there, so it also works
 * alone once the company is known. Faults are set with `system.letHappen` before the step that
 * should meet them, and tests that need a working server again call `system.endFaults`. Waits for
 * a response are created before the action that causes it, so that a fast answer isn't missed.
 */
import type { Page } from 'playwright-core';
import { AuthPath } from '@frame/contracts/auth-paths';
import { giveCredentials, startSignIn, startSystem } from './system';

/**
 * The last test limits compressed sizes, so the servers must compress.
 */
const system = await startSystem({ compression: true });

/** The sign-in app in a plain browser, with the real identity server and gateway. */
const USER = system.user('zoe.marchetti');

let page: Page;

beforeEach(async () => {
  page = await system.newPage({ viewport: { width: 390, height: 844 } });
});

/**
 * Without `exact`, "Sign in with Fingerprint" would match as well, because names are otherwise
 * compared by part.
 */
const signInButton = () => page.getByRole('button', { name: 'Sign in', exact: true });

async function findCompany(): Promise<void> {
  await page.goto(new URL('/auth-flow/index.html', system.url).href);
  await page.getByRole('textbox').fill('BRACKEN');
  await page.getByRole('button', { name: 'Continue' }).click();
  await signInButton().waitFor();
}

async function signIn(): Promise<void> {
  await signInButton().click();
  await giveCredentials(page, USER);
}

test('a user signs in, stays signed in after a reload, and has to sign in again after signing out', async () => {
  await findCompany();
  await signIn();
  const leave = page.getByRole('button', { name: 'Log out' });
  await leave.waitFor();
  // The code from the sign-in must be gone from the address, where a reload or a bookmark would
  // use it again.
  expect(page.url()).not.toMatch(/[?&]code=/);
  await page.reload();

  const ended = page.waitForResponse(response => response.url().endsWith(AuthPath.endSession));
  await leave.click();
  expect((await ended).status()).toBe(204);
  // The company is still known after signing out, but the user must give the credentials again.
  await signIn();
  await leave.waitFor();
});

test('a duplicated tab does not share the session, and the first tab keeps it', async () => {
  await findCompany();
  await signIn();
  const leave = page.getByRole('button', { name: 'Log out' });
  await leave.waitFor();

  // A window that a page opens starts with a copy of its session storage, like a duplicated tab.
  const [copy] = await Promise.all([page.waitForEvent('popup'), page.evaluate(() => void window.open(location.href))]);
  await copy.getByRole('button', { name: 'Sign in', exact: true }).waitFor();
  // The first tab has to restore its session after the copy has started. If the copy had used up
  // or ended that session, it would show here.
  await page.reload();
  await leave.waitFor();
});

test('an expired token is renewed before the next request', async () => {
  // Short-lived tokens make the app renew them right after the sign-in, without a long wait.
  await system.letHappen({ tokenSeconds: 5 });
  // The new token must be valid until the request, however slow the machine is.
  await page.route(`**${AuthPath.refresh}`, async route => {
    await system.endFaults();
    await route.continue();
  });
  await findCompany();
  const renewed = page.waitForResponse(response => response.url().endsWith(AuthPath.refresh));
  const flags = page.waitForResponse(response => response.url().endsWith('/api/v1/featureflags'));
  await signIn();
  const { access_token: token } = (await (await renewed).json()) as { access_token: string };
  expect((await flags).status()).toBe(200);
  // Compares the header with the token from the renewal's answer. A request sent with the old
  // token would differ here, even if the server accepted it.
  expect((await flags).request().headers()['authorization']).toBe(`Bearer ${token}`);
});

test('if the server has ended the session, the login page opens and shows the reason', async () => {
  await system.letHappen({ tokenSeconds: 5 });
  // The short lifetime makes the app ask for a renewal, and this fault then refuses it.
  await system.letHappen({
    path: AuthPath.refresh,
    status: 401,
    problem: { type: '/error.mobile-gateway.invalid-refresh-token-error', title: 'Refused' },
  });
  await findCompany();
  await signIn();
  await page.getByText('couldn’t renew your session').waitFor();
  await page.getByRole('button', { name: 'OK' }).click();
  await signInButton().waitFor();
});

test('on the phone, a user who has signed out can sign in again with a fingerprint', async () => {
  // The phone's page shows several frames, which need more space than the narrow viewport from
  // `beforeEach`.
  await page.setViewportSize({ width: 1000, height: 900 });
  await page.goto(system.url);
  await page.getByLabel('Biometrics').selectOption('success');
  // Starts the phone again with the chosen fingerprint result in place.
  await page.reload();
  const signInView = page.frameLocator('iframe[name=authflow]');
  // Waits for `attached`, because an element that has been moved away may never count as visible.
  const isInside = () => page.locator('#sign-in.is-away').waitFor({ state: 'attached' });

  await signInView.getByRole('button', { name: 'Skip' }).first().click();
  await startSignIn(signInView, USER);
  // The credentials are given in the phone's browser, a different frame from the one with the
  // sign-in app.
  await giveCredentials(page.frameLocator('iframe[name=browser]'), USER);
  await signInView.getByRole('button', { name: 'Yes' }).click();
  await isInside();

  const reopened = page.waitForEvent('framenavigated', frame => /\/auth-flow\/index\.html$/.test(frame.url()));
  // The entry may be in a closed drawer. Sending the event directly works without the element
  // being visible.
  await page.frameLocator('iframe[name=navbar]').locator('[data-id="tov.signout"]').dispatchEvent('click');
  await reopened;
  await signInView.getByRole('button', { name: 'Sign in with Fingerprint' }).click();
  await isInside();
});

/** The last access code that the company page has sent, after the failed ones. */
const enterCompany = async (code: string) => {
  // `fill` replaces the whole text, so a rejected code doesn't stay in front of the next one.
  await page.getByRole('textbox').fill(code);
  await page.getByRole('button', { name: 'Continue' }).click();
};

test.each([
  { name: 'a code that is too short', code: 'abcd', text: 'Please enter a valid Access Code.' },
  { name: 'a code that nobody knows', code: 'NOBODY', text: 'Please enter a valid Access Code.' },
  {
    name: 'a server that does not answer',
    fault: { path: '/tms', status: 0 },
    text: "We're experiencing a network issue right now.",
  },
  {
    name: 'a company that has switched the app off',
    fault: { accessCode: 'BRACKEN', mobileAppEnabled: false },
    text: 'Your company has not enabled access to the Tovira mobile app.',
  },
])('after $name the next try works', async ({ code = 'BRACKEN', fault, text }) => {
  // Cases without a fault fail through their code alone. The others use the default code, which is
  // valid.
  if (fault) await system.letHappen(fault);
  await page.goto(new URL('/auth-flow/index.html', system.url).href);
  await enterCompany(code);
  await page.getByText(text).waitFor();
  await system.endFaults();
  // Only the case with `accessCode` shows a dialog, which has to be closed before the field can be
  // used.
  if (fault?.accessCode) await page.getByRole('button', { name: 'OK' }).click();
  await enterCompany('BRACKEN');
  await signInButton().waitFor();
});

test('after a refused sign-in the next one works, with a password', async () => {
  const problem = { type: '/error.account', title: 'Refused', message: 'AccountOnHold' };
  await system.letHappen({ path: AuthPath.codeExchange, status: 403, problem });
  await findCompany();
  await signIn();
  await page.getByText('Your Tovira account is temporarily on hold.').waitFor();
  // The fault would otherwise also refuse the second attempt.
  await system.endFaults();
  await page.getByRole('button', { name: 'OK' }).click();
  await signIn();
  await page.getByRole('button', { name: 'Log out' }).waitFor();
});

test('an inactive user is asked whether they are still there, and then signed out', async () => {
  // Comes before the app is opened, so that the app's timers run on the controlled clock.
  await page.clock.install();
  await findCompany();
  await signIn();
  await page.getByRole('button', { name: 'Log out' }).waitFor();
  // The text means minutes and seconds, so this is 18 minutes without any input.
  await page.clock.fastForward('18:00');
  await page.getByRole('button', { name: 'Stay logged in' }).click();
  await page.getByText('Are you still there?').waitFor({ state: 'detached' });

  // Answering must have restarted the count: the question returns only after another 18 minutes.
  await page.clock.fastForward('18:00');
  await page.getByText('Are you still there?').waitFor();
  // Nobody answers this time. 21 minutes after the last input, the user is signed out.
  await page.clock.fastForward('03:00');
  await signInButton().waitFor();
  // A reload must not bring the session back.
  await page.reload();
  await signInButton().waitFor();
});

test('the files that the app needs to start are small enough for a slow connection', async () => {
  const start = new URL('/auth-flow/index.html', system.url);
  const html = await (await fetch(start)).text();
  // Takes the scripts and style sheets that the page names itself. The pattern allows no colon, so
  // complete addresses on other hosts are left out.
  const files = [...html.matchAll(/(?:src|href)="([^":]+\.(?:js|css))"/g)].map(
    ([, file]) => new URL(file!, start).href,
  );
  const sizes = new Map<string, Promise<number>>();
  // Registered before the page opens, so that the first files are measured too. The map keeps
  // promises, as a size is only read after its request has finished.
  page.on('requestfinished', request =>
    sizes.set(
      request.url(),
      request.sizes().then(({ responseBodySize }) => responseBodySize),
    ),
  );
  await page.goto(start.href);
  await page.getByRole('button', { name: 'Continue' }).waitFor();
  // A file that was never requested gives `undefined`. The sum then becomes `NaN`, which fails the
  // comparison, so a missing file can't pass as small.
  const compressed = await Promise.all([start.href, ...files].map(file => sizes.get(file)!));
  // Makes sure that the pattern has found files. Otherwise the size of the HTML alone would meet
  // the limit.
  expect(files.length).toBeGreaterThan(1);
  expect(compressed.reduce((sum, size) => sum + size)).toBeLessThanOrEqual(264_000);
});
