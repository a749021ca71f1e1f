/*
 * Tests over HTTP who may see and change jobs and pay: a colleague, the employee, a manager and an
 * administrator. signIn gives each test a client that carries one user's token, with helpers for
 * reading and for submitting raises. All tests use one server, started once, so changes made by
 * one test can be met by the next; several of them work on employee 410135.
 */
import { addDays, today } from '@stand-ins/records';
import type { InboxItem } from '@tovira/communication/inbox/inbox-api';
import type { EmploymentAnswer, ProfileAnswer } from '@tovira/core/people/employees-api';
import type { JobHistoryRecord } from '@tovira/people/history/history-api';
import type { JobChange } from '@tovira/people/job/job-api';
import { createServer, type RunningServer } from '../../server';
import { TestClient } from '../../testing';

let server: RunningServer;
beforeAll(async () => void (server = await createServer()));
afterAll(() => server.close());

async function signIn(name: string, password: string) {
  const app = await TestClient.of(server.origin, 'BRACKEN');
  const { access_token: token } = await app.signIn(name, password);
  const headers = { authorization: `Bearer ${token}`, 'content-type': 'application/json', 'high-risk-feature': 'true' };
  const post = (path: string, body: object) =>
    fetch(app.gateway + path, { method: 'POST', headers, body: JSON.stringify(body) });
  return {
    post,
    // Returns the raw response, for tests that look at the status; read parses the body and takes
    // its type on trust from the caller.
    get: (path: string) => app.get(path, token),
    read: async <T>(path: string) => (await (await app.get(path, token)).json()) as T,
    // The defaults describe a complete merit raise that is effective today. As more is spread
    // last, it replaces whole keys: a salary passed there discards the rate argument.
    raise: (eeid: string, rate: number, more: Partial<JobChange> = {}) =>
      post(`/api/v1/employees/${eeid}/job-changes`, {
        approvers: [],
        data: {
          effectiveDate: today(),
          reasonCode: 'MERIT',
          comments: '',
          payroll: { payGroupCode: 'OPS', scheduledHours: 80 },
          salary: { rate, frequency: 'hourly' },
          ...more,
        },
      }),
  };
}

test('a colleague can’t see private data or change anything', async () => {
  const zoe = await signIn('zoe.marchetti', 'Maple-Window-71');
  // The profile itself is open to colleagues, so the test looks at what is left in it: just the
  // work entries.
  const profile = await zoe.read<ProfileAnswer>('/api/v2/employees/410135/profile');
  for (const entries of [profile.addresses, profile.phoneNumbers])
    expect(entries?.map(({ type }) => type)).toEqual(['Work']);
  const answers = await Promise.all([
    zoe.get('/api/v2/employees/410135/employment'),
    zoe.get('/api/v1/history/410135'),
    zoe.raise('410135', 99),
    zoe.raise('myself', 99),
  ]);
  // Reading and changing are refused alike, and so is a raise for oneself, through the 'myself'
  // path.
  expect(answers.map(({ status }) => status)).toEqual([403, 403, 403, 403]);
});

test('an employee can’t see a raise that is waiting for approval', async () => {
  const [jose, zoe] = [
    await signIn('jose.alvarez', 'Copper-Kettle-38'),
    await signIn('zoe.marchetti', 'Maple-Window-71'),
  ];
  expect(await (await jose.raise('410133', 41)).json()).toMatchObject({ workflowStatus: 'pending' });
  const pending = (client: typeof zoe) => client.read<InboxItem[]>('/api/v1/inbox/items/pending?eeid=410133');
  // Both ask for the same items. The manager sees the one that is waiting, while the employee gets
  // an empty list instead of an error that would give the raise away.
  expect([(await pending(jose)).length, await pending(zoe)]).toEqual([1, []]);
});

test('a raise by a manager needs approval; one by an administrator takes effect on its date', async () => {
  const [jose, priya] = [
    await signIn('jose.alvarez', 'Copper-Kettle-38'),
    await signIn('priya.raman', 'Walnut-Ladder-52'),
  ];
  // Fetches the rate anew on each call, so that it can be compared before and after a step. The
  // first entry of the history is taken as the current one.
  const hourly = async () =>
    (await jose.read<EmploymentAnswer>('/api/v2/employees/410135/employment')).salaryInfo?.historicalSalaryInfo?.at(0)
      ?.rates.hourly;
  expect(await (await jose.raise('410135', 41)).json()).toMatchObject({ workflowStatus: 'pending' });
  expect(await hourly()).not.toBe(41);
  // While one raise is waiting, a second one for the same person is a conflict.
  expect((await jose.raise('410135', 42)).status).toBe(409);

  const [{ _links }] = await priya.read<[InboxItem]>('/api/v1/inbox/items/pending?eeid=410135&jobCode=Salary');
  // The item's id is the last segment of its self link. Only after this approval does the rate
  // become 41.
  await priya.post(`/api/v1/inbox/items/${_links.self.href.split('/').at(-1)}/actions/APPROVE`, {});
  expect(await hourly()).toBe(41);

  // 'applied' means that no approval is awaited, not that the raise is in force: it is dated 30
  // days ahead, so today's rate is still 41 although the history already lists 45.
  const later = await priya.raise('410135', 45, { effectiveDate: addDays(today(), 30) });
  expect([await later.json(), await hourly()]).toEqual([{ workflowStatus: 'applied' }, 41]);
  const [newest] = await jose.read<JobHistoryRecord[]>('/api/v1/history/410135');
  expect(newest?.salaryHistoryDetail?.rates).toMatchObject({ oldValue: { hourly: 41 }, newValue: { hourly: 45 } });

  // By the hour, this is $29.8077, from which no round salary would follow.
  const salary = { rate: 62000, frequency: 'annual' } as const;
  // The rate of 0 is unused, because salary replaces it. Being 60 days ahead puts this change
  // before the one at 30 days in the history. Multiplied back by 2080 hours, 29.8077 would give
  // 62000.016, so the annual amount has to survive as it was entered.
  await priya.raise('410135', 0, { effectiveDate: addDays(today(), 60), salary });
  const [round] = await jose.read<JobHistoryRecord[]>('/api/v1/history/410135');
  expect(round?.salaryHistoryDetail?.rates?.newValue).toMatchObject({ hourly: 29.8077, annual: 62000 });
});

test('a term that is planned stays planned when another one is changed for a later day', async () => {
  const priya = await signIn('priya.raman', 'Walnut-Ladder-52');
  const terms = [{ alternateTitle: 'Night baker' }, { employeeNumber: '77' }];
  // The changes are sent one after the other: the title for day 30, then the employee number for
  // day 60, when the title is already planned.
  for (const [index, job] of terms.entries()) {
    const data = {
      effectiveDate: addDays(today(), 30 * (index + 1)),
      reasonCode: 'PROMO',
      comments: '',
      payroll: {},
      job,
    };
    const answer = await priya.post('/api/v1/employees/410135/job-changes', { approvers: [], data });
    expect(await answer.json()).toEqual({ workflowStatus: 'applied' });
  }
  const [newest] = await priya.read<JobHistoryRecord[]>('/api/v1/history/410135');
  // The newest entry is the one for day 60. Its title must count as unchanged from day 30; had the
  // second change started from today's terms, it would have undone the planned title and shown up
  // here.
  expect(newest?.jobHistoryDetail?.altJobTitle).toEqual({ changed: false });
});
