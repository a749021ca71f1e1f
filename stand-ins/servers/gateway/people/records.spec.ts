/*
 * Tests of the employee record routes, sent over HTTP to a running server. Signing in gives a
 * function that sends requests as that user, so a test can let one person ask for a change and
 * another approve it. All tests share one server, and what one of them changes stays changed for
 * the next; those that change records therefore read the current state first.
 */
import type { ProfileAnswer } from '@tovira/core/people/employees-api';
import type { InboxItem } from '@tovira/communication/inbox/inbox-api';
import type { License } from '@tovira/people/licenses/licenses-api';
import { createServer, type RunningServer } from '../../server';
import { TestClient } from '../../testing';

let server: RunningServer;
beforeAll(async () => void (server = await createServer()));
afterAll(() => server.close());

async function signIn(name = 'zoe.marchetti', password = 'Maple-Window-71') {
  const app = await TestClient.of(server.origin, 'BRACKEN');
  const { access_token: token } = await app.signIn(name, password);
  const headers = { authorization: `Bearer ${token}`, 'high-risk-feature': 'true' };
  // FormData is sent without a content type, because fetch has to add the one that names the
  // boundary. Without a body, JSON.stringify gives undefined and nothing is sent.
  return (method: string, path: string, body?: object) =>
    fetch(
      `${app.gateway}/api/${path}`,
      body instanceof FormData
        ? { method, headers, body }
        : {
            method,
            headers: { ...headers, ...(body && { 'content-type': 'application/json' }) },
            body: JSON.stringify(body),
          },
    );
}

// The bodies hold no complete record, so a route that validated them before checking the user
// could answer with another status than 403.
test('an employee can’t access a colleague’s records', async () => {
  const send = await signIn();
  const upload = new FormData();
  upload.append('file', new Blob(['x'], { type: 'image/png' }));
  upload.append('approvers', '[]');
  const change = { data: {}, approvers: [] };
  const answers = await Promise.all([
    ...['contacts', 'licenses', 'termination', 'document-categories'].map(record =>
      send('GET', `v1/employees/410119/${record}`),
    ),
    ...['profile', 'emergency-contacts', 'alternate-phones', 'licenses'].map(record =>
      send('POST', `v1/employees/410119/${record}`, change),
    ),
    ...['termination', 'name-pronunciation'].map(record => send('PUT', `v1/employees/410119/${record}`, change)),
    send('POST', 'v1/employees/410119/documents', upload),
    send('PUT', 'v1/employees/410119/photo', upload),
  ]);
  // Comparing URLs instead of statuses makes a failure name the routes concerned.
  expect(answers.filter(({ status }) => status !== 403).map(({ url }) => url)).toEqual([]);
});

test('a profile change keeps the alternate numbers, and one for a later date isn’t applied yet', async () => {
  const send = await signIn();
  const read = async () => (await (await send('GET', 'v2/employees/myself/profile')).json()) as ProfileAnswer;
  const before = await read();
  const change = (preferredName: string, effectiveDate: number) =>
    send('POST', 'v1/employees/myself/profile', {
      approvers: [],
      profile: { ...before, preferredName, effectiveDate, phoneNumbers: [] },
    });
  // A date one second ago is already due, while 86,400,000 ms ahead is a day from now: that change
  // is accepted, but the name must still be "Zee" afterwards.
  await change('Zee', Date.now() - 1000);
  expect((await change('Later', Date.now() + 86_400_000)).status).toBe(200);
  // toMatchObject compares the length of arrays too, so exactly one number must be left although
  // the change sent an empty list.
  expect(await read()).toMatchObject({ preferredName: 'Zee', phoneNumbers: [{ type: 'Cellular' }] });
});

test('an approved change doesn’t undo another one that was approved before', async () => {
  const [zoe, jose] = [await signIn(), await signIn('jose.alvarez', 'Copper-Kettle-38')];
  const read = async () => (await (await zoe('GET', 'v1/employees/myself/licenses')).json()) as License[];
  const [license] = await read();
  const data = { ...license, typeCode: license.type.code };
  // Both changes start from the same data, so the second still carries the old number. Writing it
  // as a whole on approval would undo "N-8".
  for (const change of [{ number: 'N-8' }, { provider: 'City' }])
    await zoe('PUT', 'v1/employees/myself/licenses/1', { data: { ...data, ...change }, approvers: [] });
  const pending = await jose('GET', 'v1/inbox/items/pending?eeid=410133&jobCode=License');
  const items = (await pending.json()) as InboxItem[];
  expect(items).toHaveLength(2);
  // The items are approved one after the other, and the id of each is the last segment of its own
  // link.
  for (const { _links } of items)
    await jose('POST', `v1/inbox/items/${_links.self.href.split('/').at(-1)}/actions/APPROVE`, {});
  expect((await read())[0]).toMatchObject({ number: 'N-8', provider: 'City' });
});

test('an approved address keeps the name that was approved before', async () => {
  const [zoe, jose] = [await signIn(), await signIn('jose.alvarez', 'Copper-Kettle-38')];
  const read = async () => (await (await zoe('GET', 'v2/employees/myself/profile')).json()) as ProfileAnswer;
  const before = await read();
  const addresses = before.addresses?.map(address => ({ ...address, city: 'Urbana' }));
  // The second profile repeats the old last name from the first reading, so its approval must
  // apply only what it really changed.
  for (const change of [{ lastName: 'Moss' }, { addresses }]) {
    const profile = { ...before, ...change, effectiveDate: Date.now() - 1000 };
    await zoe('POST', 'v1/employees/myself/profile', { approvers: [], profile });
  }
  const pending = await jose('GET', 'v1/inbox/items/pending?eeid=410133&jobCode=NameAddress');
  for (const { _links } of (await pending.json()) as InboxItem[])
    await jose('POST', `v1/inbox/items/${_links.self.href.split('/').at(-1)}/actions/APPROVE`, {});
  expect(await read()).toMatchObject({ lastName: 'Moss', addresses: [{ city: 'Urbana' }, { type: 'Work' }] });
});
