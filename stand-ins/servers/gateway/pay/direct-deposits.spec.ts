/*
 * Checks over HTTP that the limit of 100 % is enforced again at approval. The employee requests
 * two accounts of 60 % each, and both requests are accepted as pending because neither counts the
 * other. The manager then approves both, and exactly one approval must fail.
 */
import type { InboxItem } from '@tovira/communication/inbox/inbox-api';
import { createServer } from '../../server';
import { TestClient } from '../../testing';

test('a split of more than 100 % can’t be approved, and the approver reads why', async () => {
  const server = await createServer();
  onTestFinished(() => server.close());
  // Signs a user in and returns a function that sends requests with their token, so that two
  // people can act in turn.
  const signIn = async (name: string, password: string) => {
    const app = await TestClient.of(server.origin, 'BRACKEN');
    const { access_token: token } = await app.signIn(name, password);
    return (method: string, path: string, body?: object) =>
      fetch(`${app.gateway}/api/v1/${path}`, {
        method,
        headers: { authorization: `Bearer ${token}`, 'high-risk-feature': 'true', 'content-type': 'application/json' },
        body: JSON.stringify(body),
      });
  };
  const [idris, gwen] = [
    await signIn('idris.kamara', 'Willow-Trumpet-26'),
    await signIn('gwen.thackeray', 'Pebble-Compass-45'),
  ];
  const account = { description: 'Trip', bankName: 'Harbour', accountType: 'Savings', routingNumber: '990000013' };
  for (const accountNumber of ['11111111', '22222222']) {
    const data = { ...account, accountNumber, allocation: { type: 'Percent', value: 60 } };
    const answer = await idris('POST', 'employees/myself/direct-deposits/companies/BVF01/accounts', {
      data,
      approvers: [],
    });
    // This employee is among those whose pay changes need a manager, so nothing is saved yet.
    expect(await answer.json()).toMatchObject({ workflowStatus: 'pending' });
  }
  // The item ids come from the list of pending changes, as the answers to the requests aren't used
  // for them.
  const pending = await gwen('GET', 'inbox/items/pending?eeid=410171&jobCode=DirectDeposit');
  const answers = ((await pending.json()) as InboxItem[]).map(({ _links }) =>
    gwen('POST', `inbox/items/${_links.self.href.split('/').at(-1)}/actions/APPROVE`, {}),
  );
  // The approvals are sent together, so either may come first. Whichever is second would bring the
  // sum to 120 %, and the test doesn't depend on which one that is.
  const refused = (await Promise.all(answers)).filter(({ ok }) => !ok);
  expect(await Promise.all(refused.map(answer => answer.json()))).toEqual([
    expect.objectContaining({ title: 'Sum of accounts cannot exceed 100%.' }),
  ]);
});
