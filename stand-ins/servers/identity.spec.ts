/*
 * Exercises the sign-in through HTTP requests, from the authorisation and the password page to the
 * exchange, refresh and revocation of tokens. The tests share one server, but each begins with a
 * new client. Tests that alter a password, the token lifetime or the page origins start a server
 * of their own, because such a change would reach the others.
 */
import { AuthPath, type TokenAnswer } from '@frame/contracts/auth-paths';
import { CHANGE_PASSWORD_PATH } from '@tovira/core/account/change-password-api';
import { createServer, type RunningServer } from './server';
import { TestClient } from './testing';

const ZOE = ['zoe.marchetti', 'Maple-Window-71'] as const;
const FLAGS = '/api/v1/featureflags';

let server: RunningServer;
let app: TestClient;

beforeAll(async () => void (server = await createServer()));
beforeEach(async () => void (app = await TestClient.of(server.origin, 'BRACKEN')));
afterAll(() => server.close());

/** For a test that changes what the others rely on. */
async function useOwnServer(): Promise<TestClient> {
  const own = await createServer();
  // Runs whether the test passes or fails. It belongs to the test that is running, so call this
  // function from inside one.
  onTestFinished(() => own.close());
  return TestClient.of(own.origin, 'BRACKEN');
}

async function problemType(answer: Response): Promise<string> {
  return ((await answer.json()) as { type: string }).type;
}

test('the tokens from a sign-in are valid at the gateway until they are revoked', async () => {
  const returned = await app.authorise(...ZOE);
  expect(returned.get('iss')).toBe(app.issuer);
  const tokens = (await (await app.exchange(returned)).json()) as TokenAnswer;
  expect((await app.get(FLAGS, tokens.access_token)).status).toBe(200);

  // The answer says whether the token was still there, so the same call gives true and then false.
  const revoke = () => app.post(AuthPath.revoke, { token: tokens.access_token }).then(answer => answer.json());
  expect(await revoke()).toBe(true);
  expect((await app.get(FLAGS, tokens.access_token)).status).toBe(401);
  expect(await revoke()).toBe(false);
});

test('a wrong password shows the page again with the user name', async () => {
  // Without a session the redirects end at the sign-in page, whose form is sent to the address of
  // the page itself.
  const { address } = await app.browser.follow(app.authorisation(), app.redirectUri);
  const answer = await app.browser.request(address, { userName: 'zoe.marchetti', password: 'wrong' });
  expect(answer.status).toBe(400);
  const page = await answer.text();
  expect(page).toContain('The user name or password is wrong.');
  expect(page).toContain('value="zoe.marchetti"');
});

// PKCE asks for a verifier of at least 43 characters, so this one has a valid form and fails
// because it doesn't match the challenge.
test.each([
  ['another code verifier', { code_verifier: 'x'.repeat(43) }],
  ['another redirect address', { redirect_uri: 'http://localhost/elsewhere' }],
  ['another issuer', { iss: 'http://localhost/other' }],
])('a code is refused with %s', async (_, changes) => {
  expect((await app.exchange(await app.authorise(...ZOE), changes)).status).toBe(400);
});

test('a code can be used only once', async () => {
  const returned = await app.authorise(...ZOE);
  expect((await app.exchange(returned)).status).toBe(200);
  // The first exchange leaves the code in the store, marked as consumed, which is how the second
  // one is recognised.
  expect((await app.exchange(returned)).status).toBe(400);
});

test.each([
  ['without a code challenge', { code_challenge: '' }],
  ['for a foreign page', { redirect_uri: 'https://elsewhere.example/auth-flow/index.html' }],
  ['for a client that nobody knows', { client_id: 'unknown' }],
])('no sign-in page opens %s', async (_, changes) => {
  const { address, answer } = await app.browser.follow(app.authorisation(changes), app.redirectUri);
  // A wrong client or redirect address leads to an error page, because an error must not be sent
  // to an address that isn't known to belong to the client. Other errors return to the app's
  // address as `error` in the query.
  const refused = answer ? answer.status === 400 : new URL(address).searchParams.has('error');
  expect(refused).toBe(true);
});

test('a page of another origin can sign users in if the settings name it', async () => {
  const own = await createServer({ pageOrigins: ['https://trial.example'] });
  onTestFinished(() => own.close());
  const client = await TestClient.of(own.origin, 'BRACKEN');
  const question = client.authorisation({ redirect_uri: 'https://trial.example/tovira/' });
  const { answer } = await client.browser.follow(question, client.redirectUri);
  expect(answer?.status).toBe(200);
});

test('a refresh token is replaced each time it is used, and using it again revokes all of them', async () => {
  const first = await app.signIn(...ZOE);
  const second = (await (await app.refresh(first.refresh_token, ZOE[0])).json()) as TokenAnswer;
  expect(second.refresh_token).not.toBe(first.refresh_token);
  expect((await app.get(FLAGS, second.access_token)).status).toBe(200);

  // Reuse revokes the grant that both refresh tokens belong to, so the second is refused below
  // although it was unused.
  const reused = await app.refresh(first.refresh_token);
  expect(reused.status).toBe(401);
  expect(await problemType(reused)).toBe('/error.mobile-gateway.invalid-refresh-token-error');
  expect((await app.refresh(second.refresh_token!)).status).toBe(401);
});

test('the refresh token outlives the session, so that a biometric unlock can use it', async () => {
  const tokens = await app.signIn(...ZOE);
  const signInAgain = () => app.browser.follow(app.authorisation(), app.redirectUri);
  // With a session the redirects go straight through to the app with a code; once it has ended
  // they stop at the sign-in page.
  expect((await signInAgain()).address).toContain('code=');

  expect((await app.post(AuthPath.endSession, { id_token_hint: tokens.id_token })).status).toBe(204);
  expect((await signInAgain()).address).toContain('/interaction/');
  expect((await app.refresh(tokens.refresh_token)).status).toBe(200);
});

test('an expired access token is refused', async () => {
  const app = await useOwnServer();
  const body = JSON.stringify({ tokenSeconds: 1 });
  const headers = { 'content-type': 'application/json' };
  // The lifetime is fixed when a token is issued, so this must come before the sign-in.
  await fetch(`${app.origin}/stand-ins/faults`, { method: 'POST', headers, body });
  const { access_token: token } = await app.signIn(...ZOE);
  // Timers stay real, so requests still finish. One second on, a token that lasts one second has
  // an `expiresAt` no later than now and is refused.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 1000 });
  try {
    const answer = await app.get(FLAGS, token);
    expect(answer.status).toBe(401);
    expect(await problemType(answer)).toBe('/error.mobile-gateway.invalid-access-token-error');
  } finally {
    vi.useRealTimers();
  }
});

test('a new password ends every session of the user', async () => {
  const app = await useOwnServer();
  const tokens = await app.signIn(...ZOE);
  const change = (newPassword: string) =>
    fetch(`${app.gateway}${CHANGE_PASSWORD_PATH}`, {
      method: 'POST',
      headers: { authorization: `Bearer ${tokens.access_token}`, 'content-type': 'application/json' },
      body: JSON.stringify({ oldPassword: ZOE[1], newPassword }),
    });
  // A refused password ends no session, so the same access token serves for the next attempt.
  expect(await (await change('short-1')).json()).toEqual({ code: 118039, token: '8' });
  expect((await change('Birch-Teapot-19')).status).toBe(204);
  expect((await app.get(FLAGS, tokens.access_token)).status).toBe(401);
  expect((await app.refresh(tokens.refresh_token)).status).toBe(401);
  await expect(app.signIn(...ZOE)).rejects.toThrow('400');
  await expect(app.signIn(ZOE[0], 'Birch-Teapot-19')).resolves.toHaveProperty('access_token');
});
