import { COMPANIES, demoUser } from '@stand-ins/records';
import { Inbox, type InboxRequest } from './inbox';
import { badRequest } from './problem';

const { company, user: employee } = demoUser(COMPANIES, 'zoe.marchetti');
const { user: manager } = demoUser(COMPANIES, 'jose.alvarez');
const { user: administrator } = demoUser(COMPANIES, 'priya.raman');

function submit(changes: Partial<InboxRequest> = {}) {
  const onDecision = vi.fn();
  const entry = new Inbox().submit({ company, by: employee, description: 'New address', onDecision, ...changes });
  const lists = () => [employee, manager, administrator].map(person => entry.statusFor(person));
  return { entry, onDecision, lists };
}

test('a request goes from approver to approver, and only the last approval is reported to its area', () => {
  const { entry, onDecision, lists } = submit({ approvers: [manager, administrator] });
  expect(lists()).toEqual(['waiting', 'todo', undefined]);
  expect(() => entry.act(employee, 'APPROVE')).toThrow();
  entry.act(manager, 'APPROVE');
  expect(lists()).toEqual(['waiting', 'waiting', 'todo']);
  entry.act(administrator, 'APPROVE');
  expect(lists()).toEqual(['done', 'done', 'done']);
  expect(() => entry.act(administrator, 'APPROVE')).toThrow();
  expect(onDecision.mock.calls).toEqual([[{ outcome: 'approved', by: administrator }]]);
});

test('a denial needs a comment, and a decision that the area rejects changes nothing', () => {
  const { entry, onDecision, lists } = submit();
  expect(() => entry.act(manager, 'DENY')).toThrow('comment');
  onDecision.mockImplementation(() => {
    throw badRequest('The balance is too low.');
  });
  expect(() => entry.act(manager, 'APPROVE')).toThrow('balance');
  expect(lists()).toEqual(['waiting', 'todo', undefined]);
});

test('a request that needs no approval is approved at once', () => {
  expect(submit({ by: administrator }).onDecision).toHaveBeenCalledWith({ outcome: 'approved', by: administrator });
});
