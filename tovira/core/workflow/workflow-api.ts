/**
 * What the app and the gateway agree on for changes that may need approval. Plain data, shared with the server.
 * Such a request carries `approvers` and is answered with a `WorkflowAnswer`, or refused with a problem.
 */

/** The kinds of requests; an inbox item's `jobCode`. */
export enum WorkflowJobCode {
  Picture = 'Picture',
  Contacts = 'Contacts',
  JobPosition = 'JobPosition',
  EEOtherPhone = 'EEOtherPhone',
  Salary = 'Salary',
  Termination = 'Termination',
  NameAddress = 'NameAddress',
  Document = 'Document',
  License = 'License',
  DirectDeposit = 'DirectDeposit',
  WithholdingForm = 'WithholdingForm',
  Retirement = 'Retirement',
}

/** GET with `eeid` and, to narrow it, `jobCode` answers the undecided requests about that employee. */
export const INBOX_PENDING_PATH = '/api/v1/inbox/items/pending';

/** As much as the workflow reads of an inbox item. */
export interface PendingRequest {
  _links: { self: { href: string } };
  jobCode?: string;
  /** Who asked for the change. */
  byEmployeeId: string;
}

export interface Approver {
  /** "<eeid>|<coid>" */
  id: string;
  fullName: string;
  jobTitle?: string;
}

export interface WorkflowRequest<Data> {
  data: Data;
  approvers: Approver[];
}

export type WorkflowAnswer<Result = unknown> =
  | { workflowStatus: 'applied'; result?: Result }
  | { workflowStatus: 'pending'; approvers: Approver[] }
  /** Nothing has been stored: the request is to be sent again with one of the candidates. */
  | { workflowStatus: 'approverRequired'; candidates: Approver[] };
