/*
 * Runs `WorkflowService` in a started test app, with the approver dialog replaced by a stub that
 * answers at once and with functions in place of a feature's request. The first tests check which
 * handler's actions an answer leads to, and which approvers each request carries. The later ones
 * lose a response, then run the same change again and compare the requests sent or waiting with
 * the statuses that `run` emits.
 */
import { AlertController } from '@frame/ui/overlays';
import { ME, refusal, startApp } from '@tovira/testing';
import { EMPTY, defer, lastValueFrom, of, throwError, toArray, type Observable } from 'rxjs';
import { findable } from '../http/record-writes';
import {
  INBOX_PENDING_PATH,
  WorkflowCancelled,
  WorkflowJobCode,
  WorkflowService,
  type Approver,
  type PendingRequest,
  type WorkflowAnswer,
  type WorkflowSender,
} from './index';

/**
 * Two are needed for a dialog: a single candidate is taken without asking.
 */
const candidates = [
  { id: '1|C', fullName: 'Ada' },
  { id: '2|C', fullName: 'Bo' },
];
/**
 * Shared by repeated runs, since a second try is recognised by employee, kind and data.
 */
const change = { employeeId: 'myself', jobCode: WorkflowJobCode.License, data: { number: '7' } };

/**
 * Without a choice the stub gives no role, so a dialog would end as `WorkflowCancelled`. With one,
 * each dialog in the test gets the same answer.
 */
async function start(choice: object = {}) {
  const alert = { present: async () => undefined, onWillDismiss: async () => choice };
  const app = await startApp({ providers: [{ provide: AlertController, useValue: { create: async () => alert } }] });
  return { app, workflow: app.get(WorkflowService) };
}

/**
 * Returns the action types in the order emitted, which shows the handler that ran. The handlers
 * return both single actions and arrays, as `submit` flattens either.
 */
async function submit(send: WorkflowSender, choice?: object) {
  const { workflow } = await start(choice);
  const handlers = {
    onSuccess: () => [{ type: 'saved' }, { type: 'reload' }],
    onPending: () => ({ type: 'pending' }),
    reload: () => [{ type: 'reload' }],
    onFail: (error: unknown) => ({ type: error instanceof WorkflowCancelled ? 'cancelled' : 'failed' }),
  };
  const actions = await lastValueFrom(workflow.submit(send, handlers, change).pipe(toArray()));
  return actions.map(({ type }) => type);
}

// `null` and an answer without a status both count as accepted, so `onPending` is followed by
// `reload`. `EMPTY` fails because `last()` needs at least one value.
test.each<[string, Observable<unknown>, string[]]>([
  ['applied', of({ workflowStatus: 'applied' }), ['saved', 'reload']],
  ['pending', of({ workflowStatus: 'pending' }), ['pending']],
  ['refused', throwError(() => new Error('403')), ['failed']],
  ['empty', of(null), ['pending', 'reload']],
  ['without a status', of({ contactId: 7 }), ['pending', 'reload']],
  ['missing', EMPTY, ['failed']],
])('an answer that is %s', async (_name, answer, expected) => {
  expect(await submit(() => findable(answer as Observable<WorkflowAnswer>))).toEqual(expected);
});

// Each row has the dialog's result, the approvers of each request, and the actions. A role other
// than `confirm` cancels, so no second request follows the first.
test.each([
  [{ role: 'confirm', data: { values: '2|C' } }, [[], [candidates[1]]], ['pending']],
  [{ role: 'backdrop' }, [[]], ['cancelled']],
])('asked for an approver, the user answers %j', async (choice, sent, expected) => {
  const send = vi.fn<WorkflowSender>(approvers =>
    findable(
      of(
        approvers.length
          ? { workflowStatus: 'pending', approvers }
          : { workflowStatus: 'approverRequired', candidates },
      ),
    ),
  );
  expect(await submit(send, choice)).toEqual(expected);
  expect(send.mock.calls.map(([approvers]) => approvers)).toEqual(sent);
});

test('if a change needs two approvers, the user is asked for each, and the second request has both', async () => {
  const sent: Approver[][] = [];
  // A second dialog would get Bo again, who is no longer on offer by then, and the run would end
  // as cancelled.
  const { workflow } = await start({ role: 'confirm', data: { values: '2|C' } });
  const send: WorkflowSender = approvers => {
    sent.push(approvers);
    return findable(
      of(approvers.length < 2 ? { workflowStatus: 'approverRequired', candidates } : { workflowStatus: 'pending' }),
    );
  };
  expect((await lastValueFrom(workflow.run(send, change))).status).toBe('pending');
  // Only one candidate is left the second time, so there is nothing to choose.
  expect(sent).toEqual([[], [candidates[1]], [candidates[1], candidates[0]]]);
});

test('a change whose response was lost can be sent again if the gateway has no list of pending requests', async () => {
  const { app, workflow } = await start();
  // A 404 counts as an empty list, so the check for a waiting request doesn't stop the second try.
  app.server.on('GET', INBOX_PENDING_PATH, refusal(404));
  const run = async (answer: Observable<WorkflowAnswer>) =>
    (await lastValueFrom(workflow.run(() => findable(answer), change))).status;
  expect(await run(throwError(() => new Error('The connection was reset.')))).toBe('failed');
  expect(await run(of({ workflowStatus: 'applied' }))).toBe('applied');
});

// The last two columns are the statuses of successive runs and how many requests these runs leave
// at the gateway.
test.each([
  ['its own request waits for approval', ME.eeid, ['pending'], 1],
  ['only somebody else’s does', 'E200', ['failed', 'pending'], 2],
])('a change whose response was lost: %s', async (_situation, byEmployeeId, expected, requests) => {
  const { app, workflow } = await start();
  const requestBy = (id: string, href: string): PendingRequest => ({
    _links: { self: { href } },
    byEmployeeId: id,
  });
  // This request has the right employee and kind but was there before the change, so it mustn't
  // pass for it: in the second row the first run still fails.
  const waiting = [requestBy(ME.eeid, 'earlier')];
  app.server.on('GET', INBOX_PENDING_PATH, () => waiting);
  // The request is stored before the error, as when only the response is lost. The length is 2
  // just after the first send, because `earlier` counts too.
  const send$ = defer(() => {
    waiting.push(requestBy(byEmployeeId, `new ${waiting.length}`));
    return waiting.length === 2
      ? throwError(() => new Error('The connection was reset.'))
      : of({ workflowStatus: 'pending' as const });
  });
  const run = async () => (await lastValueFrom(workflow.run(() => findable(send$), change))).status;
  for (const status of expected) expect(await run()).toBe(status);
  expect(waiting).toHaveLength(1 + requests);
  // Once the first change is saved, sending the same one again is intentional.
  expect(await run()).toBe('pending');
  expect(waiting).toHaveLength(2 + requests);
});

test('if the response to a change with a chosen approver was lost, the next try asks for no approver', async () => {
  const { app, workflow } = await start({ role: 'confirm', data: { values: '2|C' } });
  const waiting: PendingRequest[] = [];
  let isDown = false;
  // A 503, unlike a 404, isn't taken for an empty list. The first run therefore can't find out
  // what became of its request.
  app.server.on('GET', INBOX_PENDING_PATH, () => (isDown ? refusal(503) : waiting));
  const sent: Approver[][] = [];
  const send: WorkflowSender = approvers => {
    // Recorded on subscription, because `send` is called even when the waiting request makes
    // sending needless.
    const request$ = defer(() => {
      sent.push(approvers);
      if (!approvers.length) return of({ workflowStatus: 'approverRequired' as const, candidates });
      waiting.push({ _links: { self: { href: 'new' } }, byEmployeeId: ME.eeid });
      isDown = true;
      return throwError(() => new Error('The connection was reset.'));
    });
    return findable(request$);
  };
  const run = async () => (await lastValueFrom(workflow.run(send, change))).status;
  expect(await run()).toBe('failed');
  isDown = false;
  expect(await run()).toBe('pending');
  // Both entries stem from the first run. The second finds the waiting request, although it starts
  // without the approver chosen before.
  expect(sent).toEqual([[], [candidates[1]]]);
});
