import { type Company, fullName, isUser, managersOf, type Person, type User } from '@stand-ins/records';
import type { Approver, WorkflowAnswer, WorkflowJobCode } from '@tovira/core/workflow/workflow-api';
import { mergeChanges, type EntryKeys, type Together } from '@tovira/core/http/merge-changes';
import type { Inbox, InboxRequest } from '../inbox';
import { badRequest, forbidden } from '../problem';

/** Where a record is kept. */
export interface StoredRecord<Value> {
  /** Undefined if there is no such record, or none yet. */
  read(): Value | undefined;
  /** Undefined removes it. */
  write(value: Value | undefined): void;
}

interface WorkflowChange<Value extends object, Result> extends Pick<
  InboxRequest,
  'description' | 'about' | 'comments' | 'changeGroups' | 'photo' | 'payload' | 'businessObjectId'
> {
  jobCode: WorkflowJobCode;
  /** The `approvers` from the request, unchecked. */
  approvers: unknown;
  /**
   * Who must approve: nobody, the user's nearest manager (the default), one whom the user selects, or two selected from
   * all managers of the company.
   */
  approval?: 'none' | 'manager' | 'chosen' | 'two chosen';
  /** The record that the request adds, changes or removes. */
  record?: StoredRecord<Value>;
  /** The record as requested, undefined for a removal. */
  after?: Value;
  /** Fields that are approved together, such as a bank with its numbers. */
  together?: Together<Value>;
  /**
   * Called when the request is approved, or at once if nobody has to approve it. Returns the `result` for the response.
   * Without a `record`, it makes the change itself. Validate the request before, not in this function.
   */
  apply?(): Result;
  /** Called if the request is denied or withdrawn. */
  onDropped?(): void;
}

/**
 * Applies a change, or adds it to its approver's inbox. If there is nobody who could approve it, as for administrators,
 * it is applied at once.
 */
export function submitChange<Value extends object, Result = void>(
  inbox: Inbox,
  { company, user }: { company: Company; user: User },
  {
    approvers,
    approval = 'manager',
    record,
    after,
    together,
    apply,
    onDropped,
    ...request
  }: WorkflowChange<Value, Result>,
): WorkflowAnswer<Result> {
  if (!Array.isArray(approvers)) throw badRequest('The list "approvers" is missing.');
  const change = record && changeOf(record, after, undefined, together);
  const approve = () => {
    change?.();
    return apply?.();
  };
  const possible =
    approval === 'none' ? [] : possibleApprovers(company, user, request.about, approval === 'two chosen');
  const candidates = approval === 'manager' ? possible.slice(0, 1) : possible;
  if (!candidates.length) return { workflowStatus: 'applied', result: approve() };

  const asApprover = (person: Person): Approver => ({
    id: `${person.eeid}|${company.coid}`,
    fullName: fullName(person),
    jobTitle: person.jobTitle,
  });
  const personOf = (id: unknown) => {
    const person = candidates.find(candidate => asApprover(candidate).id === id);
    if (!person) throw forbidden('This person cannot approve the request.');
    return person;
  };
  const needed = Math.min(candidates.length, approval === 'two chosen' ? 2 : 1);
  const chosen =
    candidates.length === needed ? candidates : [...new Set(approvers.map(approver => personOf(approver?.id)))];
  if (chosen.length < needed) {
    return { workflowStatus: 'approverRequired', candidates: candidates.map(asApprover) };
  }

  inbox.submit({
    ...request,
    company,
    by: user,
    approvers: chosen,
    onDecision: ({ outcome }) => void (outcome === 'approved' ? approve() : onDropped?.()),
  });
  return { workflowStatus: 'pending', approvers: chosen.map(asApprover) };
}

/**
 * Makes the function that changes a record once the request is approved. Others may be approved before, so it changes
 * only the fields that this request is about, and nothing if the record has been removed.
 */
export function changeOf<Value extends object>(
  record: StoredRecord<Value>,
  after: Value | undefined,
  keys?: EntryKeys<Value>,
  together: Together<Value> = [],
): () => void {
  const before = structuredClone(record.read());
  return () => {
    const latest = record.read();
    if (before && !latest) return;
    record.write(after && mergeChanges(latest, before, after, keys, [together]));
  };
}

/**
 * An entry of a list, or a new one. It stays the same object, so it is found again whatever has changed.
 *
 * @param accepts whether the changed list is possible: other changes may have been approved in the meantime
 */
export function entryOf<Entry extends object>(
  list: Entry[],
  entry?: Entry,
  accepts: (changed: Entry[]) => boolean = () => true,
): StoredRecord<Entry> {
  return {
    read: () => list.find(one => one === entry),
    write(after) {
      const changed = entry ? list.flatMap(one => (one === entry ? (after ?? []) : one)) : [...list, after!];
      if (!accepts(changed)) return;
      if (entry && after) {
        for (const name of Object.keys(entry)) Reflect.deleteProperty(entry, name);
        Object.assign(entry, after);
      } else list.splice(0, list.length, ...changed);
    },
  };
}

/** The nearest manager comes first. Nobody can approve their own request, or one about themselves. */
function possibleApprovers(company: Company, user: User, about: Person | undefined, fromAll: boolean): User[] {
  const others = company.people
    .filter(isUser)
    .filter(({ account: { role } }) => role === 'administrator' || (fromAll && role === 'manager'));
  const all = new Set([...managersOf(company, user), ...others]);
  return [...all].filter(isUser).filter(person => person !== user && person !== about);
}
