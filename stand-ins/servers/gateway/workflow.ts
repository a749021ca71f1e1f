import { type Company, fullName, isUser, managersOf, type Person, type User } from '@stand-ins/records';
import type { Approver, WorkflowAnswer, WorkflowJobCode } from '@tovira/core/workflow/workflow-api';
import type { Inbox, InboxRequest } from '../inbox';
import { badRequest, forbidden } from '../problem';

interface WorkflowChange<Result> extends Pick<
  InboxRequest,
  'description' | 'about' | 'comments' | 'changeGroups' | 'photo' | 'payload' | 'businessObjectId'
> {
  jobCode: WorkflowJobCode;
  /** The `approvers` from the request, unchecked. */
  approvers: unknown;
  /** Who must approve: nobody, the user's nearest manager (the default), or a manager whom the user selects. */
  approval?: 'none' | 'manager' | 'chosen';
  /**
   * Changes the record, either at once or when the request is approved. Validate the request before, not in this
   * function.
   */
  apply(): Result;
  /** Called if the request is denied or withdrawn. */
  onDropped?(): void;
}

/**
 * Applies a change, or adds it to its approver's inbox. If there is nobody who could approve it, as for administrators,
 * it is applied at once.
 */
export function submitChange<Result>(
  inbox: Inbox,
  { company, user }: { company: Company; user: User },
  { approvers, approval = 'manager', apply, onDropped, ...request }: WorkflowChange<Result>,
): WorkflowAnswer<Result> {
  if (!Array.isArray(approvers)) throw badRequest('The list "approvers" is missing.');
  const possible = approval === 'none' ? [] : possibleApprovers(company, user, request.about);
  const candidates = approval === 'chosen' ? possible : possible.slice(0, 1);
  if (!candidates.length) return { workflowStatus: 'applied', result: apply() };

  const asApprover = (person: Person): Approver => ({
    id: `${person.eeid}|${company.coid}`,
    fullName: fullName(person),
    jobTitle: person.jobTitle,
  });
  if (!approvers.length && candidates.length > 1) {
    return { workflowStatus: 'approverRequired', candidates: candidates.map(asApprover) };
  }
  const approver = approvers.length
    ? candidates.find(person => asApprover(person).id === approvers[0]?.id)
    : candidates[0];
  if (!approver) throw forbidden('This person cannot approve the request.');

  inbox.submit({
    ...request,
    company,
    by: user,
    approvers: [approver],
    onDecision: ({ outcome }) => void (outcome === 'approved' ? apply() : onDropped?.()),
  });
  return { workflowStatus: 'pending', approvers: [asApprover(approver)] };
}

/** The nearest manager comes first. Nobody can approve their own request, or one about themselves. */
function possibleApprovers(company: Company, user: User, about?: Person): User[] {
  const administrators = company.people.filter(isUser).filter(({ account }) => account.role === 'administrator');
  const all = new Set([...managersOf(company, user), ...administrators]);
  return [...all].filter(isUser).filter(person => person !== user && person !== about);
}
