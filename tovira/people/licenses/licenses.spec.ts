/*
 * Tests the expiry rule by itself, and the page and service against a simulated server. The latter
 * cases open a route with `openPage` and set the server's answers, and several swap those answers
 * midway to imitate a lost response, a change still under way or a decision made elsewhere. They
 * then check the requests that were sent or what the user gets to see.
 */
import { Location } from '@angular/common';
import { Writes } from '@frame/http/writes';
import { provideCommunicationRoot } from '@tovira/communication/communication.root';
import { INBOX_PENDING_PATH } from '@tovira/core/workflow';
import { ME, openPage, refusal } from '@tovira/testing';
import * as area from '../people.area';
import { LicensePath } from './licenses-api';
import { LicensesService, expiryOf } from './licenses.service';

// The borders of the rule: the day before today has expired, today itself has not, 2 May is day 60
// and 3 May is day 61.
test.each([
  ['2025-03-02', 'expired'],
  ['2025-03-03', 'expiring'],
  ['2025-05-02', 'expiring'],
  ['2025-05-03', null],
  [null, null],
])('on 3 March 2025 a licence to be renewed on %s is %s', (dateRenewal, expiry) => {
  // The month counts from 0, so 2 is March. The hour is late on purpose: west of UTC it is already
  // 4 March in UTC, and taking that day would make the licence of 3 March expired.
  expect(expiryOf({ dateRenewal }, new Date(2025, 2, 3, 23))).toBe(expiry);
});

test('another employee’s licences are not requested without the right to see them', async () => {
  const flags = ['CORE_CROSSLINK_TO_PROFILE', 'CORE_LICENSES_AND_CERTS'] as const;
  // `%7C` is an encoded `|`, so the id consists of employee 7 and the user's own company.
  const app = await openPage(`licenses/7%7C${ME.companyId}`, {
    area,
    flags: [...flags],
    server: server =>
      server.on('GET', '/api/v1/featureflags', ({ headers }) => {
        // A request without the header gets both flags as active. One that names flags in the
        // header gets them all as inactive, which denies the rights over the other employee.
        const asked = headers.get('X-Feature-Flags')?.split(',');
        return (asked ?? flags).map(key => ({ key, active: !asked }));
      }),
  });
  await vi.waitFor(() => expect(JSON.stringify(app.toasts)).toMatch(/permission/i));
  // Checked after the toast, when the rights have been answered; earlier, an empty list of
  // requests would prove nothing.
  expect(app.server.requests('GET', LicensePath.list)).toEqual([]);
});

test('a licence was added if the server has it, although the response was lost', async () => {
  const app = await openPage('licenses/myself', {
    area,
    flags: ['CORE_LICENSES_AND_CERTS'],
    server: server => server.on('GET', LicensePath.list, []),
  });
  const licence = { typeCode: 'FL', number: '7', provider: '', dateReceived: null, dateRenewal: null };
  const stored = { ...licence, recordId: '1', type: { code: 'FL', description: 'Forklift' } };
  // The server stores the licence and only then answers with 504, as when a gateway gives up
  // waiting for work that does get done.
  app.server.on('POST', LicensePath.list, () => {
    app.server.on('GET', LicensePath.list, [stored]);
    return refusal(504);
  });
  const licenses = app.get(LicensesService);
  await licenses.add(ME.eeid, licence);
  // The list still has only number 7, so nothing equals this addition and its 504 remains an
  // error.
  await expect(licenses.add(ME.eeid, { ...licence, number: '8' })).rejects.toMatchObject({ status: 504 });
  // One POST for each addition: neither was sent twice.
  expect(app.server.requests('POST', LicensePath.list)).toHaveLength(2);
});

test('changes of one licence are sent in order, and the later one keeps what the earlier one changed', async () => {
  const form = { typeCode: 'FL', number: '7', provider: 'Red Cross', dateReceived: null, dateRenewal: null };
  const stored = { ...form, recordId: '1', type: { code: 'FL', description: 'Forklift' } };
  const app = await openPage('licenses/myself', {
    area,
    flags: ['CORE_LICENSES_AND_CERTS'],
    server: server => server.on('GET', LicensePath.list, [stored]),
  });
  // Keeps the resolver of each PUT, so that the test decides when a response arrives.
  const answers: ((reply: unknown) => void)[] = [];
  app.server.on('PUT', LicensePath.one, () => new Promise(resolve => answers.push(resolve)));
  const sent = () => app.server.requests<{ data: object }>('PUT', LicensePath.one).map(({ body }) => body.data);
  const licenses = app.get(LicensesService);
  // Both forms opened before the first change was saved.
  const first = licenses.update(ME.eeid, stored, { ...form, number: '8' }, form);
  const second = licenses.update(ME.eeid, stored, { ...form, provider: 'City' }, form);
  // As long as the first PUT has no answer, the second must not have been sent.
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  // Set before the first answer is released, because the second change reads the list when its
  // turn comes.
  app.server.on('GET', LicensePath.list, [{ ...stored, number: '8' }]);
  answers[0]({ workflowStatus: 'applied' });
  await first;
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  answers[1]({ workflowStatus: 'applied' });
  await second;
  // The second form still showed number 7, yet its request has number 8: only the provider
  // differed from the values it opened with.
  expect(sent()).toEqual([
    { ...form, number: '8' },
    { ...form, number: '8', provider: 'City' },
  ]);
  expect(app.toasts).toContain('Forklift: You updated a license/certification');
});

// The list and the details each show their own sign of the reload: the count of waiting changes,
// and the new provider.
test.each([
  ['licenses/myself', '1 change is waiting for approval'],
  ['licenses/myself/1', 'New provider'],
])('after a change without a response, %s shows what the server has', async (route, news) => {
  const stored = { recordId: '1', type: { code: 'FL', description: 'Forklift' }, provider: 'Old provider' };
  const app = await openPage(route, {
    area,
    flags: ['CORE_LICENSES_AND_CERTS', 'INBOX_COUNTS_PELLORA'],
    providers: [provideCommunicationRoot()],
    server: server => server.on('GET', LicensePath.list, [stored]).on('GET', INBOX_PENDING_PATH, []),
  });
  await app.shows('Forklift');
  app.server.on('GET', LicensePath.list, [{ ...stored, provider: 'New provider' }]);
  app.server.on('GET', INBOX_PENDING_PATH, [{ _links: { self: { href: '/7' } } }]);
  // Both answers must be swapped before this line, as it is what makes the page read again.
  app.get(Writes).reloads.set(1);
  await app.shows(news);
});

test('a change that was decided while the user looked at a licence no longer waits when they return to the list', async () => {
  const stored = { recordId: '1', type: { code: 'FL', description: 'Forklift' } };
  const app = await openPage('licenses/myself', {
    area,
    flags: ['CORE_LICENSES_AND_CERTS', 'INBOX_COUNTS_PELLORA'],
    providers: [provideCommunicationRoot()],
    server: server =>
      server
        .on('GET', LicensePath.list, [stored])
        .on('GET', INBOX_PENDING_PATH, [{ _links: { self: { href: '/7' } } }]),
  });
  await app.shows('1 change is waiting for approval');
  await app.open('licenses/myself/1');
  const count = () => app.server.requests('GET', INBOX_PENDING_PATH).length;
  // Requests up to here came from the earlier views; only a higher count proves that returning to
  // the list asked again.
  const before = count();
  app.server.on('GET', INBOX_PENDING_PATH, []);
  app.get(Location).back();
  await vi.waitFor(() => expect(count()).toBeGreaterThan(before));
  // Waited for separately, since the text changes only after the new response has been handled.
  await vi.waitFor(() => expect(app.text()).not.toContain('waiting for approval'));
});
