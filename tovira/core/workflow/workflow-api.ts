/**
 * The gateway's API for changes that may need approval. Plain data, shared with the stand-in server. Such a request
 * contains `approvers`; the response is a `WorkflowAnswer`, or a problem if the change is refused.
 */

/** Kinds of requests: the `jobCode` of an inbox item. */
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

/** GET with `eeid` returns the pending requests about that employee. `jobCode` limits them to one kind. */
export const INBOX_PENDING_PATH = '/api/v1/inbox/items/pending';

/** The fields of an inbox item that the workflow needs. */
export interface PendingRequest {
  _links: { self: { href: string } };
  jobCode?: string;
  /** The employee who requested the change. */
  byEmployeeId?: string;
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
  | { workflowStatus: 'pending'; approvers?: Approver[] }
  /**
   * Nothing has been saved: send the request again with one of the candidates, in addition to the approvers in it. Some
   * changes need several.
   */
  | { workflowStatus: 'approverRequired'; candidates: Approver[] }
  /** The change is accepted, but the gateway doesn't say whether it is applied or waits for approval. */
  | { workflowStatus?: undefined }
  | null;
