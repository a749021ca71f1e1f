/*
 * Checks what is left of a list of phones when several requests, made independently of each other,
 * are approved in turn. Each case starts from one phone, number 1 with extension 5, and takes its
 * changes through `entryOf`, `submitChange` and the inbox.
 */
import { COMPANIES, demoUser } from '@stand-ins/records';
import { WorkflowJobCode } from '@tovira/core/workflow/workflow-api';
import { Inbox } from '../inbox';
import { entryOf, submitChange } from './workflow';

interface Phone {
  number: string;
  extension?: string;
}

/** Submits changes to a list of phones, which the manager approves afterwards. */
function approved(phones: Phone[], ...changes: ((phone: Phone) => [before?: Phone, after?: Phone])[]): Phone[] {
  const { company, user } = demoUser(structuredClone(COMPANIES), 'zoe.marchetti');
  const inbox = new Inbox();
  // Two phones with number 2 give a set of size 1 for a list of length 2, so `entryOf` leaves the
  // list as it was.
  const isPossible = (all: Phone[]) => new Set(all.map(({ number }) => number)).size === all.length;
  for (const change of changes) {
    // Taken from the list itself, not from a copy, since `entryOf` finds a record by identity.
    const [before, after] = change(phones[0]!);
    submitChange(
      inbox,
      { company, user },
      {
        jobCode: WorkflowJobCode.EEOtherPhone,
        approvers: [],
        description: '',
        record: entryOf(phones, before, isPossible),
        after,
      },
    );
  }
  for (const entry of inbox.of(company).reverse()) entry.act(entry.waitingFor[0]!, 'APPROVE');
  return phones;
}

// In the second case the other request still carries extension 5, but that equals its own
// `before`, so it doesn't undo the clearing.
test.each<[string, Phone[], ...Parameters<typeof approved>[1][]]>([
  [
    'both changes of a record are kept',
    [{ number: '2', extension: '7' }],
    phone => [phone, { number: '2' }],
    phone => [phone, { ...phone, extension: '7' }],
  ],
  [
    'a cleared field stays empty',
    [{ number: '2' }],
    phone => [phone, { number: '1' }],
    phone => [phone, { ...phone, number: '2' }],
  ],
  ['a removed record doesn’t come back', [], phone => [phone], phone => [phone, { number: '2' }]],
  [
    'the same new record isn’t added twice',
    [{ number: '1', extension: '5' }, { number: '2' }],
    () => [undefined, { number: '2' }],
    () => [undefined, { number: '2' }],
  ],
])('after two approvals, %s', (_title, expected, ...changes) => {
  expect(approved([{ number: '1', extension: '5' }], ...changes)).toEqual(expected);
});
