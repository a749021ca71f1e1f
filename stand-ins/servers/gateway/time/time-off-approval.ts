import { approverOf, type Company, dayInWords, type Person } from '@stand-ins/records';
import { CANCELLATION_CHOICES, type Inbox, type InboxEntry, type InboxRequest } from '../../inbox';
import { decide, statusOf, sumOfHours, TIME_OFF_PLANS, timeOffOf, type TimeOffRequest } from './time-off';

const entries = new WeakMap<TimeOffRequest, InboxEntry>();

/** Puts a request, or its cancellation, into the approver's inbox, whose decision settles it. `own` is the product's say. */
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
    { name: 'First day', newValue: dayInWords(days[0].day) },
    { name: 'Last day', newValue: dayInWords(days.at(-1)!.day) },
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
    changeGroups: [{ name: 'Time off', changes }],
    submittedAt,
    ...(isCancellation && { choices: CANCELLATION_CHOICES }),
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

/** The same for what a person's made-up past has left waiting. */
export function sendWaitingForApproval(inbox: Inbox, company: Company, person: Person): void {
  if (!approverOf(company, person)) return;
  for (const request of timeOffOf(person).requests) {
    if (statusOf(request).endsWith('pending')) sendForApproval(inbox, company, person, request);
  }
}

/** No day waits any more: closes the request's item in the inbox. */
export function settleInInbox(request: TimeOffRequest, outcome: 'approved' | 'denied' | 'cancelled', by: Person): void {
  entries.get(request)?.settle(outcome, by);
}

/** A manager decides on a page of the product: the inbox follows. */
export function decideOnPage(request: TimeOffRequest, approve: boolean, by: Person): void {
  decide(request.days, approve);
  entries.get(request)?.settle(approve ? 'approved' : 'denied', by);
}
