import { approverOf, type Company, type Day, type Person } from '@stand-ins/records';
import {
  COMMENT_ACTION_CODE,
  type CommunityBroadcast,
  type InboxAction,
  InboxStatus,
  WORKFLOW_SOURCE,
} from '@tovira/communication/inbox/inbox-api';
import { badRequest, Refusal } from './problem';

type Outcome = 'approved' | 'denied' | 'cancelled';

interface Decision {
  outcome: Outcome;
  by: Person;
  comments?: string;
}

/** An action that decides an item. */
export interface Choice extends Omit<InboxAction, '_links' | 'source'> {
  outcome: Outcome;
}

/**
 * A field of a request. Readers see a day ("2031-03-02") or an amount ("12.50 USD") in their own language, and anything
 * else unchanged unless it is one of the servers' own texts.
 */
export interface FieldChange {
  name: string;
  oldValue?: string | null;
  newValue?: string | null;
}

export interface InboxRequest {
  company: Company;
  /** The person who makes the request. */
  by: Person;
  /** The person whose record is concerned, if it isn't the requester's own. */
  about?: Person;
  /** The approvers, in order. Defaults to the requester's `approverOf`. */
  approvers?: Person[];
  /** A group, rather than a person, that has approved the request first. */
  checkedBy?: string;
  /** "{name}" stands for the person whose record is concerned. */
  description: string;
  /** The first and last day of the request, for lists. */
  days?: readonly [first: Day, last: Day];
  /** The feature to which the request belongs. Defaults to a change to an HR record. */
  source?: string;
  /** The kind of change to an HR record, used for counting pending changes. */
  jobCode?: string;
  businessObjectId?: string;
  payload?: Record<string, unknown>;
  comments?: string;
  changeGroups?: { name: string; changes: FieldChange[] }[];
  /** The new photo, or null to remove the old one. */
  photo?: { contentType: string; content: Buffer | string } | null;
  broadcast?: Pick<CommunityBroadcast, 'subject' | 'body' | 'acknowledgementRequested'>;
  /** The `source` of its actions: "VAQ" gives them the texts of time off. */
  actionSource?: string;
  /** The available actions. Defaults to approving and denying. */
  choices?: Choice[];
  /** Whether it is only a notice or a task: only its recipients can see it, and it has no comments. */
  isNotice?: boolean;
  submittedAt?: Date;
  /** The code of the outcome, if that isn't the code of the final action. */
  outcomeCode?(): string | undefined;
  /** Called after the last approval, a denial or a withdrawal. If it throws a `Refusal`, the item stays undecided. */
  onDecision?(decision: Decision): void;
  /** Whether the requester can ask to cancel the approved request. */
  canBeCancelled?(): boolean;
  onCancellationRequest?(comments?: string): void;
}

const APPROVAL_CHOICES: Choice[] = [
  { code: 'APPROVE', name: 'Approve', outcome: 'approved' },
  { code: 'DENY', name: 'Deny', outcome: 'denied', commentRequired: true },
];

/** Set for requests to cancel approved time off. */
export const CANCELLATION_CHOICES: Choice[] = [
  { code: 'APPROVE_CANCELLATION', name: 'Approve cancellation', outcome: 'approved' },
  { code: 'REJECT_CANCELLATION', name: 'Reject cancellation', outcome: 'denied' },
];

const WITHDRAW: Choice = { code: 'CANCL', name: 'Cancel', outcome: 'cancelled' };
const COMMENT: InboxAction = { code: COMMENT_ACTION_CODE, name: 'Comment', commentRequired: true };
const ASK_TO_CANCEL: InboxAction = { code: 'SUBMIT_CANCELLATION', name: 'Cancel time off' };
const OUTCOME_CODES: Record<Outcome, string> = { approved: 'APPROVE', denied: 'DENY', cancelled: 'CANCL' };

interface Activity {
  by: Person;
  code: string;
  at: Date;
  comments?: string;
}

/** A request with its current state. */
export class InboxEntry {
  readonly source: string;
  readonly about: Person;
  readonly approvers: Person[];
  readonly activity: Activity[] = [];
  modified: Date;
  outcome?: Outcome;
  /** The code of the final action. */
  outcomeCode?: string;
  private approvals = 0;

  constructor(
    readonly id: string,
    readonly request: InboxRequest,
  ) {
    const { company, by, about = by, source = WORKFLOW_SOURCE, submittedAt = new Date() } = request;
    const approver = approverOf(company, by);
    this.source = source;
    this.about = about;
    this.approvers = request.approvers ?? (approver ? [approver] : []);
    this.modified = submittedAt;
  }

  /** The approvers who haven't decided yet, starting with the next one. */
  get waitingFor(): Person[] {
    return this.outcome ? [] : this.approvers.slice(this.approvals);
  }

  /** The list that contains the item for this person. Undefined if they can't see it yet. */
  statusFor(person: Person): InboxStatus | undefined {
    if (this.waitingFor[0] === person) return InboxStatus.Todo;
    const isAsker = person === this.request.by && !this.request.isNotice;
    if (!isAsker && !this.approvers.slice(0, this.approvals + 1).includes(person)) return undefined;
    return this.outcome ? InboxStatus.Done : InboxStatus.Waiting;
  }

  actionsFor(person: Person): (InboxAction | Choice)[] {
    const { by, choices = APPROVAL_CHOICES, isNotice } = this.request;
    switch (this.statusFor(person)) {
      case InboxStatus.Todo:
        return isNotice ? choices : [...choices, COMMENT];
      case InboxStatus.Waiting:
        return person === by ? [WITHDRAW, COMMENT] : [COMMENT];
      default:
        return person === by && this.outcome === 'approved' && this.request.canBeCancelled?.() ? [ASK_TO_CANCEL] : [];
    }
  }

  /** Applies an action that somebody takes in the inbox. */
  act(by: Person, code: string, comments?: string): void {
    const action = this.actionsFor(by).find(offered => offered.code === code);
    if (!action) throw new Refusal(409, { type: '/error.conflict', title: 'This action is not possible any more.' });
    if (action.commentRequired && !comments) throw badRequest('This action needs a comment.');

    if (action === ASK_TO_CANCEL) this.request.onCancellationRequest?.(comments);
    if ('outcome' in action) {
      const { outcome } = action;
      if (outcome === 'approved' && this.waitingFor.length > 1) this.approvals++;
      else {
        this.request.onDecision?.({ outcome, by, comments });
        [this.outcome, this.outcomeCode] = [outcome, code];
      }
    }
    this.record({ by, code, comments, at: new Date() });
  }

  /**
   * Records a decision that was made on the feature's own page or in the made-up history. Doesn't call `onDecision`.
   */
  settle(outcome: Outcome, by: Person, comments?: string, at = new Date()): this {
    if (this.outcome) return this;
    const code = this.request.choices?.find(choice => choice.outcome === outcome)?.code ?? OUTCOME_CODES[outcome];
    [this.outcome, this.outcomeCode] = [outcome, code];
    this.record({ by, code, comments, at });
    return this;
  }

  private record(activity: Activity): void {
    this.activity.push(activity);
    this.modified = activity.at;
  }
}

/** The inbox that all gateways share. Areas submit requests that need a decision, and are notified of it. */
export class Inbox {
  private readonly entries: InboxEntry[] = [];

  /** A request that nobody has to approve, such as an administrator's own, is approved before this returns. */
  submit(request: InboxRequest): InboxEntry {
    const entry = new InboxEntry(String(this.entries.length + 1), request);
    if (entry.approvers.length === 0) {
      request.onDecision?.({ outcome: 'approved', by: request.by });
      entry.settle('approved', request.by, undefined, entry.modified);
    }
    this.entries.push(entry);
    return entry;
  }

  /** A company's entries, starting with the last changed one. */
  of(company: Company): InboxEntry[] {
    return this.entries
      .filter(({ request }) => request.company === company)
      .reverse()
      .sort((one, other) => other.modified.getTime() - one.modified.getTime());
  }

  /** The pending changes to a person's HR record. */
  pending(company: Company, about: Person, jobCode?: string): InboxEntry[] {
    return this.of(company).filter(
      ({ request, ...entry }) =>
        entry.about === about && !entry.outcome && request.jobCode && request.jobCode === (jobCode ?? request.jobCode),
    );
  }
}
