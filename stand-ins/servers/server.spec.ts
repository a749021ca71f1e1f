/*
 * Runs one real server over HTTP against a small temporary site, and checks what a browser, a web
 * view or an app would get from it. The tests share the server and its folder. Faults are deleted
 * after each test, so that one test's fault can't fail the next. Some requests use `ask` instead
 * of `fetch`, because they need a chosen host name or an unchanged path. The last test needs no
 * server: it builds its own app and injects requests.
 */
import { mkdtemp, mkdir, rm, writeFile } from 'node:fs/promises';
import { request } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { brotliDecompressSync } from 'node:zlib';
import Fastify from 'fastify';
import { problemFor, refuseForgottenAnswers } from './problem';
import { createServer, type RunningServer } from './server';
import { TestClient } from './testing';

let site: string;
let server: RunningServer;

beforeAll(async () => {
  site = await mkdtemp(join(tmpdir(), 'site-'));
  // The long script has 21 + 500 × 5 + 2 = 2523 characters, so that compressing it pays off. The
  // eight characters after the dash in its name count as a content hash. The bridge has to exist
  // as a file, because the server reads it to work out its version whenever it adds it to a page.
  const files = {
    'auth-flow/index.html': '<!doctype html><html><head><title>Sign in</title></head></html>',
    'auth-flow/main-5VQW3KTA.js': `export const text = '${'long '.repeat(500)}';`,
    'shell/common/lumeno-common.js': 'window.LumenoCommon = {};',
    'stand-ins/phone/bridge.js': 'window.ZUVEvent = {};',
  };
  for (const [name, content] of Object.entries(files)) {
    // The ".." removes the file name: "auth-flow/index.html/.." is "auth-flow". With `recursive`,
    // a folder that already exists, as for the second file in "auth-flow", is no error.
    await mkdir(join(site, name, '..'), { recursive: true });
    await writeFile(join(site, name), content);
  }
  // Without a port, the server takes a free one, so the tests have to read the address from
  // `server.origin`.
  server = await createServer({ site });
});
afterEach(() => fetch(`${server.origin}/stand-ins/faults`, { method: 'DELETE' }));
afterAll(async () => {
  // The server stops before the folder that it reads from is deleted.
  await server.close();
  await rm(site, { recursive: true });
});

/** Sends a request with another host name, or with a path that `fetch` would normalise. */
function ask(path: string, host = 'localhost', options: { method?: string; headers?: object; body?: string } = {}) {
  const { port } = new URL(server.origin);
  return new Promise<{ status: number; body: string }>((resolve, reject) => {
    // Only the header names the other host. The connection itself goes to localhost, so names such
    // as "authflow.localhost" needn't be resolved.
    const headers = { host: `${host}:${port}`, ...options.headers };
    const asked = request({ host: 'localhost', port, path, method: options.method, headers }, answer => {
      void text(answer).then(body => resolve({ status: answer.statusCode!, body }), reject);
    });
    // A connection that is cut before the answer emits "error". Without this listener, the promise
    // would stay pending and the error would be thrown outside the test.
    asked.on('error', reject).end(options.body);
  });
}

/**
 * Returns the response unchecked, so that a test can also expect a refusal.
 */
function addFault(fault: object): Promise<Response> {
  return fetch(`${server.origin}/stand-ins/faults`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(fault),
  });
}

describe('the site', () => {
  test('only pages in web views get the bridge, before all other scripts', async () => {
    const inView = await ask('/auth-flow/', 'authflow.localhost');
    // The script has to follow the opening tag directly. The pattern stops before the closing
    // quote, because a version is added to the address.
    expect(inView.body).toMatch(/<head><script src="\/stand-ins\/phone\/bridge\.js/);
    expect((await ask('/auth-flow/')).body).not.toContain('bridge.js');
  });

  test('files with a hash in their address are cached, others are revalidated', async () => {
    const hashed = await fetch(`${server.origin}/auth-flow/main-5VQW3KTA.js`);
    expect(hashed.headers.get('cache-control')).toContain('immutable');
    const script = await fetch(`${server.origin}/shell/common/lumeno-common.js`);
    // With "no-cache", a browser may keep the file but has to ask before each use. The ETag below
    // makes that question cheap.
    expect(script.headers.get('cache-control')).toBe('no-cache');
    // The bridge has no hash in its file name. It is cached for its "version" parameter, which the
    // server adds to the page, so the address is taken from there.
    const [, bridge] = /src="([^"]+)"/.exec((await ask('/auth-flow/', 'authflow.localhost')).body)!;
    expect((await fetch(server.origin + bridge)).headers.get('cache-control')).toContain('immutable');
    const headers = { 'if-none-match': script.headers.get('etag')! };
    expect((await fetch(script.url, { headers })).status).toBe(304);
  });

  test('scripts arrive compressed', async () => {
    const { port } = new URL(server.origin);
    const headers = { 'accept-encoding': 'gzip, br' };
    // `fetch` would decompress the body itself. The plain request leaves the bytes as they were
    // sent.
    const content = await new Promise<Buffer>(resolve => {
      request({ host: 'localhost', port, path: '/auth-flow/main-5VQW3KTA.js', headers }, async answer => {
        expect(answer.headers['content-encoding']).toBe('br');
        resolve(Buffer.concat(await answer.toArray()));
      }).end();
    });
    expect(brotliDecompressSync(content).toString()).toContain('long long');
  });

  // Dots, encoded dots, encoded slashes, a null character and a malformed escape. They are stopped
  // at different steps, so either status is accepted.
  test.each(['/../package.json', '/%2e%2e/%2e%2e/etc/passwd', '/..%2f..%2fetc/passwd', '/%00', '/%zz'])(
    'nothing outside its folder is found at %s',
    async path => expect([400, 404]).toContain((await ask(path)).status),
  );
});

describe('faults', () => {
  const activation = () => ask('/tms/v2/activation', 'localhost', { headers: { 'Activation-Code': 'BRACKEN' } });

  test('a request fails as many times as configured, and the page can read the response', async () => {
    const problem = { type: '/error.upkeep', title: 'Back soon' };
    // With `times: 1` the fault is used up by the first request, and the second one below
    // succeeds.
    await addFault({ path: '/tms/', status: 503, problem, times: 1 });
    const headers = { origin: 'http://authflow.localhost:8100' };
    // This request has no access code, which the route itself would answer with 400. The 503 shows
    // that the fault comes first.
    const refused = await fetch(`${server.origin}/tms/v2/activation`, { headers });
    expect(refused.status).toBe(503);
    // Without this header, the browser would hide the response from a page of another origin.
    expect(refused.headers.get('access-control-allow-origin')).toBe(headers.origin);
    expect(await refused.json()).toEqual(problem);
    expect((await activation()).status).toBe(200);
  });

  test('a connection can be cut', async () => {
    // Status 0 stands for no answer at all.
    await addFault({ path: '/tms/', status: 0 });
    await expect(activation()).rejects.toThrow();
  });

  test('a company can switch its mobile app off', async () => {
    const app = await TestClient.of(server.origin, 'BRACKEN');
    const settings = async () => (await app.get('/api/v1/companies/master/settings/pre-login')).json();
    // This kind of fault is chosen by a company's access code instead of a path.
    await addFault({ accessCode: 'BRACKEN', mobileAppEnabled: false });
    expect(await settings()).toMatchObject({ mobileAppEnabled: false });
    await fetch(`${server.origin}/stand-ins/faults`, { method: 'DELETE' });
    expect(await settings()).toMatchObject({ mobileAppEnabled: true });
  });

  // A status that is no failure, a misspelt property, and an access code that belongs to no
  // company.
  test.each([
    { path: '/tms/', status: 200 },
    { path: '/tms/', statuss: 500 },
    { accessCode: 'NOBODY', mobileAppEnabled: false },
  ])('an unknown fault is refused: %j', async fault => expect((await addFault(fault)).status).toBe(400));
});

describe('the workforce product', () => {
  // The server turns this host name into a path: "/mobileapp/signon" becomes
  // "/workforce/bracken/mobileapp/signon".
  const host = 'bracken.velquist.localhost';
  const post = (path: string, body: object) =>
    ask(path, host, { method: 'POST', headers: { 'content-type': 'application/json' }, body: JSON.stringify(body) });

  test('its menu needs a session, which can be started with the main product’s token', async () => {
    const app = await TestClient.of(server.origin, 'BRACKEN');
    const { access_token: accessToken } = await app.signIn('zoe.marchetti', 'Maple-Window-71');
    expect((await ask('/embedded/getMenuItems?isAll=true', host)).status).toBe(401);
    // One additional character makes the main product's token invalid.
    expect((await post('/mobileapp/signon', { accessToken: `${accessToken}x` })).status).toBe(401);

    const { tokens } = JSON.parse((await post('/mobileapp/signon', { accessToken })).body);
    const headers = { authorization: `Bearer ${tokens.accessToken}` };
    const menu = JSON.parse((await ask('/embedded/getMenuItems?isAll=true', host, { headers })).body);
    expect(menu.menus[0].symbolicId).toBe('TILES');
    // A session holds for its own company only. The same token is refused under another company's
    // host name.
    expect((await ask('/get/UserInfo', 'calder.velquist.localhost', { headers })).status).toBe(401);
  });

  test('a company without the main product sees its records on plain pages', async () => {
    // The path prefix also works directly, without the company's host name.
    const site = `${server.origin}/workforce/calder`;
    const signedIn = await fetch(`${site}/mobileapp/login`, {
      method: 'POST',
      body: new URLSearchParams({ userName: 'sian.pritchard', password: 'Thistle-Wagon-56' }),
      redirect: 'manual',
    });
    // `fetch` stores no cookies, so the test passes the cookie on. Only the part before the first
    // semicolon is sent back, as the rest are attributes.
    const [cookie] = signedIn.headers.getSetCookie()[0]!.split(';');
    const timecard = await fetch(`${site}/timekeeping/timecard`, { headers: { cookie: cookie! } });
    // Matches a line such as "2 March 2026, 16:30: out", with the day first and 24 hours.
    expect(await timecard.text()).toMatch(/\d \w+ \d{4}, \d\d:\d\d: out/);
  });

  test('its sign-in redirects only to its own pages', async () => {
    const form = 'userName=zoe.marchetti&password=Maple-Window-71';
    // An address with two slashes in front starts like a path, but a browser reads it as another
    // host.
    const answer = await fetch(`${server.origin}/workforce/bracken/mobileapp/login?to=//elsewhere.example/`, {
      method: 'POST',
      body: new URLSearchParams(form),
      redirect: 'manual',
    });
    expect(answer.headers.get('location')).toBe('/pzr/home');
  });
});

test('chat preferences need the messaging product’s own token', async () => {
  const host = 'bracken.vocora.localhost';
  const app = await TestClient.of(server.origin, 'BRACKEN');
  const { access_token: accessToken } = await app.signIn('zoe.marchetti', 'Maple-Window-71');
  const post = (path: string, body: object, token = '') =>
    ask(path, host, {
      method: 'POST',
      headers: { 'content-type': 'application/json', 'x-zuv-auth-access': `Bearer ${token}` },
      body: JSON.stringify(body),
    });
  const preferences = (token?: string) =>
    post('/core-svc/user/chat/preferences', { employeeId: '410162|BVF01' }, token);
  // The main product's token is valid, but it first has to be exchanged for one of this product.
  expect((await preferences(accessToken)).status).toBe(401);
  const { token } = JSON.parse((await post('/core-svc/auth/token', { accessToken })).body);
  expect(JSON.parse((await preferences(token)).body)).toMatchObject({
    success: true,
    result: { preferences: { chat_enabled: true, one_1_chat_disbled: true }, blocked: false },
  });
});

test('log lines have to be JSON', async () => {
  const log = (body: string) =>
    fetch(`${server.origin}/logs/bulk/`, { method: 'POST', headers: { 'content-type': 'text/plain' }, body });
  expect((await log('{"msg":"one"}\n{"msg":"two"}')).status).toBe(204);
  expect((await log('{"msg":"one"}\n\n')).status).toBe(400);
  // The refused lines left nothing behind, not even the valid first one. Otherwise there would be
  // three entries.
  expect(await (await fetch(`${server.origin}/logs/bulk/`)).json()).toEqual([{ msg: 'one' }, { msg: 'two' }]);
});

test('a path with two slashes does not redirect to another host, and a form on another site can’t set faults', async () => {
  const redirect = await new Promise<string | undefined>(resolve => {
    const { port } = new URL(server.origin);
    // The URL parser drops the dot, which leaves "//auth-flow". `fetch` would do that before
    // sending. `resume` discards the body, so that the connection is released.
    request({ port, path: '/.//auth-flow' }, answer => resolve(answer.resume().headers.location)).end();
  });
  expect(redirect).toBe('/auth-flow/');
  // A browser sends such a form to another origin without a preflight request, unlike JSON.
  const body = new URLSearchParams({ path: '/gateway', status: '500' });
  expect((await fetch(`${server.origin}/stand-ins/faults`, { method: 'POST', body })).status).toBe(415);
});

test('a route that returns nothing is named', async () => {
  const app = Fastify();
  const told = vi.spyOn(console, 'error').mockReturnValue();
  // Restores `console.error` even if an expectation fails.
  onTestFinished(() => told.mockRestore());
  refuseForgottenAnswers(app);
  app.setErrorHandler(problemFor);
  // Fastify takes `undefined` from a plain function to mean that the reply follows later, so by
  // itself it would leave this request waiting.
  app.get('/contacts', () => undefined);
  app.get('/later', async () => undefined);
  // `null` is an intended empty answer, and is let through.
  app.get('/empty', () => null);
  for (const path of ['/contacts', '/later']) {
    expect((await app.inject(path)).statusCode).toBe(500);
    expect(String(told.mock.lastCall?.[1])).toContain(`GET ${path} returns nothing`);
  }
  expect((await app.inject('/empty')).statusCode).toBe(200);
});
