import { PARTLY_APPROVED_CODE } from '@tovira/communication/inbox/inbox-api';
import { approverOf, type Company, type Person } from '@stand-ins/records';
import { CANCELLATION_CHOICES, type Inbox, type InboxEntry, type InboxRequest } from '../../inbox';
import { decide, isGranted, statusOf, sumOfHours, TIME_OFF_PLANS, timeOffOf, type TimeOffRequest } from './time-off';

const entries = new WeakMap<TimeOffRequest, InboxEntry>();

/**
 * Adds a request, or its cancellation, to the approver's inbox and applies the decision. `own` contains the product's
 * own texts and rules.
 */
export function sendForApproval(
  inbox: Inbox,
  company: Company,
  by: Person,
  request: TimeOffRequest,
  own: Partial<InboxRequest> = {},
): void {
  const { days, planCode, comment, submittedAt } = request;
  const isCancellation = statusOf(request) === 'cancel-pending';
  const changes = [
    { name: 'Plan', newValue: TIME_OFF_PLANS.find(({ code }) => code === planCode)?.name ?? planCode },
    { name: 'First day', newValue: days[0].day },
    { name: 'Last day', newValue: days.at(-1)!.day },
    { name: 'Hours', newValue: String(sumOfHours(days)) },
  ];
  const entry = inbox.submit({
    company,
    by,
    source: 'time-off',
    description: isCancellation ? 'Time off cancellation' : 'Time off request',
    days: [days[0].day, days.at(-1)!.day],
    businessObjectId: String(request.id),
    comments: comment,
    checkedBy: 'HR administrators',
    changeGroups: [{ name: 'Time off', changes }],
    submittedAt,
    ...(isCancellation && { choices: CANCELLATION_CHOICES }),
    outcomeCode: () =>
      !isCancellation && days.some(isGranted) && days.some(({ status }) => status === 'denied')
        ? PARTLY_APPROVED_CODE
        : undefined,
    onDecision({ outcome, comments }) {
      const withdrawn = outcome === 'cancelled' ? days.filter(({ status }) => status === 'pending') : [];
      for (const day of withdrawn) day.status = 'cancelled';
      decide(days, outcome === 'approved');
      if (outcome !== 'cancelled') request.decisionComment = comments;
    },
    ...own,
  });
  entries.set(request, entry);
}

/** The same for pending requests in a person's made-up history. */
export function sendWaitingForApproval(inbox: Inbox, company: Company, person: Person): void {
  if (!approverOf(company, person)) return;
  for (const request of timeOffOf(person).requests) {
    if (statusOf(request).endsWith('pending')) sendForApproval(inbox, company, person, request);
  }
}

/** Closes the request's inbox item when none of its days is pending any more. */
export function settleInInbox(request: TimeOffRequest, outcome: 'approved' | 'denied' | 'cancelled', by: Person): void {
  entries.get(request)?.settle(outcome, by);
}

/** Updates the inbox when a manager decides on one of the product's own pages. */
export function decideOnPage(request: TimeOffRequest, approve: boolean, by: Person): void {
  decide(request.days, approve);
  entries.get(request)?.settle(approve ? 'approved' : 'denied', by);
}
