/*
 * Tests the gateway over HTTP on one server, with an employee and a manager of the same company
 * signed in once for all tests. The tests check who is let in, and how flags, push channels,
 * searches, GraphQL and the user menu answer. They share the server's state, so a device that one
 * test registers is still there for the next.
 */
import type { TokenAnswer } from '@frame/contracts/auth-paths';
import { type ChannelConfiguration, PUSH_CHANNELS_PATH, PUSH_DEVICES_PATH } from '@tovira/core/push/push-api';
import type { EmployeePageAnswer } from '@tovira/core/people/employees-api';
import { createServer, type RunningServer } from '../server';
import { TestClient } from '../testing';

let server: RunningServer;
let app: TestClient;
let employee: TokenAnswer;
let manager: TokenAnswer;

beforeAll(async () => {
  server = await createServer();
  app = await TestClient.of(server.origin, 'BRACKEN');
  employee = await app.signIn('zoe.marchetti', 'Maple-Window-71');
  const other = await TestClient.of(server.origin, 'BRACKEN');
  manager = await other.signIn('jose.alvarez', 'Copper-Kettle-38');
});
afterAll(() => server.close());

/**
 * Turns the list into an object by key, so that a test can name just the flags it cares about. It
 * expects a successful answer, because an error has no list to map.
 */
async function flags(token: string, query = '', headers?: Record<string, string>): Promise<Record<string, boolean>> {
  const answer = await app.get(`/api/v1/featureflags${query}`, token, headers);
  const items = (await answer.json()) as { key: string; active: boolean }[];
  return Object.fromEntries(items.map(({ key, active }) => [key, active]));
}

test('flags follow the role', async () => {
  expect(await flags(employee.access_token)).toMatchObject({ CORE_MYSELF_PAY_VIEW: true, CORE_TEAM_VIEW: false });
  expect(await flags(manager.access_token)).toMatchObject({ CORE_MYSELF_PAY_VIEW: true, CORE_TEAM_VIEW: true });
});

test('flags for another employee are on only for those who report to the user', async () => {
  const asked = { 'X-Feature-Flags': 'CORE_TEAM_SALARY_VIEW,CORE_MYSELF_PAY_VIEW' };
  const about = (eeid: string) => `?qualifiedForEeid=${eeid}&qualifiedForCoid=BVF01`;
  // The manager has the pay flag too, but it concerns only one's own data, so it is off when the
  // question is about somebody else.
  const own = { CORE_TEAM_SALARY_VIEW: true, CORE_MYSELF_PAY_VIEW: false };
  expect(await flags(manager.access_token, about('410133'), asked)).toEqual(own);
  // An existing employee who doesn't report to the manager gives an answer with the flag off, not
  // an error.
  expect((await flags(manager.access_token, about('410014'), asked))['CORE_TEAM_SALARY_VIEW']).toBe(false);
  expect((await app.get(`/api/v1/featureflags${about('410133')}`, manager.access_token)).status).toBe(400);
});

test.each([
  ['no token', 'BRACKEN', undefined, {}, 401],
  ['the token of another company', 'HAUTRIVE', 'own', {}, 401],
  ['another tenant id', 'BRACKEN', 'own', { 'X-Tenant-Id': 'other' }, 403],
])('a request with %s is refused', async (_, accessCode, token, headers, status) => {
  const gateway = await TestClient.of(server.origin, accessCode);
  // An undefined token stays undefined, and “own” stands for the employee's token. In the second
  // row that token is valid, but for another company than the one whose gateway is asked.
  const answer = await gateway.get('/api/v1/companies/current/info', token && employee.access_token, headers);
  expect(answer.status).toBe(status);
  expect(answer.headers.get('content-type')).toContain('application/problem+json');
});

test('channels belong to a registered device and keep their state', async () => {
  const device = {
    tenantId: app.tenant.id,
    eeid: '410133',
    registrationToken: 'token-1',
    deviceId: 'phone-1',
    languageTag: 'en-US',
  };
  // The content type is sent only with a body, because Fastify refuses an empty body that is
  // declared as JSON.
  const send = (method: string, path: string, body?: object) =>
    fetch(app.gateway + path, {
      method,
      headers: {
        authorization: `Bearer ${employee.access_token}`,
        ...(body && { 'content-type': 'application/json' }),
      },
      body: body && JSON.stringify(body),
    });
  const channels = `${PUSH_CHANNELS_PATH}?registrationToken=token-1&eeid=410133`;
  // Has to run before the device is registered below, because the 404 depends on the token being
  // unknown.
  expect((await send('GET', channels)).status).toBe(404);
  expect((await send('POST', PUSH_DEVICES_PATH, { ...device, registrationToken: '' })).status).toBe(400);
  expect((await send('POST', PUSH_DEVICES_PATH, device)).status).toBe(201);

  await send('DELETE', channels.replace('?', '/inbox.todo.myself?'));
  const [inbox] = (await (await send('GET', channels)).json()) as ChannelConfiguration[];
  expect(inbox!.subChannels).toEqual([
    { code: 'inbox.todo', enabled: true },
    { code: 'inbox.todo.myself', enabled: false },
  ]);
});

test('a search ignores accents in names, and includes former employees only on request', async () => {
  const search = async (query: string, base = '/api/v2/employees') => {
    const answer = await app.get(`${base}/search?query=${encodeURIComponent(query)}`, manager.access_token);
    return ((await answer.json()) as EmployeePageAnswer).employees?.map(({ fullName }) => fullName);
  };
  expect(await search('zura')).toEqual(['Tomasz Żurawski']);
  expect(await search('nunez jose')).toEqual(['José Álvarez Núñez']);
  expect(await search('Colette')).toEqual([]);
  expect(await search('Colette', '/api/v2/employees/all')).toEqual(['Colette Dubois']);
});

test('GraphQL needs a token, and the performance gateway also the company and the application', async () => {
  // Gives the data of a successful answer, or else the status code, so that one helper serves both
  // kinds of expectation. The caller's headers come last and can replace the token.
  const ask = async (path: string, query: string, headers: Record<string, string> = {}) => {
    const answer = await fetch(app.gateway + path, {
      method: 'POST',
      headers: { 'content-type': 'application/json', authorization: `Bearer ${employee.access_token}`, ...headers },
      body: JSON.stringify({ query }),
    });
    return answer.ok ? ((await answer.json()) as { data: unknown }).data : answer.status;
  };
  expect(await ask('/graphql', '{ companyName }')).toEqual({ companyName: 'Bracken Vale Foods' });
  expect(await ask('/graphql', '{ companyName }', { authorization: '' })).toBe(401);

  const person = '{ userByEeidAndCoid(eeid: "410133", coid: "BVF01") { name { firstName } } }';
  const headers = { 'X-Tenant': app.tenant.id, 'X-Application': 'PERF' };
  expect(await ask('/performance/graphql', person, headers)).toEqual({
    userByEeidAndCoid: { name: { firstName: 'Zoë' } },
  });
  // The token and the company are the same as before; the missing X-Application alone causes the
  // 400.
  expect(await ask('/performance/graphql', person, { 'X-Tenant': app.tenant.id })).toBe(400);
});

test('the user menu needs a token, is in the requested language and has a team entry only for managers', async () => {
  const path = '/nav/navigation/v1/user-menu/tovira';
  // The labels show two things at once: their language follows Accept-Language, and their number
  // follows the user's role.
  const tabs = async (token: string, language: string) => {
    const answer = await app.get(path, token, { 'Accept-Language': language });
    const [menu] = (await answer.json()) as { tabMenus: { label: string }[] }[];
    return menu.tabMenus.map(({ label }) => label);
  };
  expect(await tabs(employee.access_token, 'fr-CA')).toEqual(['Moi']);
  expect(await tabs(manager.access_token, 'en-US')).toEqual(['Myself', 'My team']);
  expect((await app.get(path)).status).toBe(401);
});
